/*
 * Plays one request to move items from the loadout to the stash on two accounts with equal
 * contents. The meta side executes it and returns an operation, which the client then runs on its
 * own account. Both must end in the same state, although only one of the two items still fits.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"
#include "metatest/TestAccountContext.h"

namespace meta {

// The stash has room for a single item more.
TEST(MoveItemsToInventory, ClientRepeatsTheMovesOfTheMetaSide) {
  engine::LogCapture log;
  // Both accounts create their items under these shared ids, so the operation from one side can
  // find its items on the other.
  const core::UniqueId first = core::UniqueId::New(), second = core::UniqueId::New();
  TestAccount metaSide, client;
  for (TestAccount* side : {&metaSide, &client}) {
    const items::Item& backpack = side->Equip(Backpack, items::EquipmentSlotType::Backpack);
    for (const core::UniqueId& id : {first, second})
      backpack.Container()->AddItem(*side->Items.Create(id, IdOf(Rubbish)));
    for (int i = 0; i < 99; ++i) side->StashItem->Container()->AddItem(*side->Items.Create(IdOf(Rubbish)));
  }
  const auto accountContext = metaSide.MakeContext(), clientAccountContext = client.MakeContext();
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  const auto clientContext = ItemsOperationContextFactory::Create(*clientAccountContext, TestDesignData::Get());
  accountContext->SetMoveItemsToInventoryAfterSessionIds({{first, second}});

  // The middle id belongs to no item; it must not stop the move of the items around it.
  MoveItemsToInventoryOperationRequest request({first, core::UniqueId::New(), second});
  const items::ItemOperationPtr response = request.ExecuteAuthoritative(*context, nullptr);
  // Executing the request has used up the ids that were set above.
  EXPECT_FALSE(accountContext->GetMoveItemsToInventoryAfterSessionIds());
  ASSERT_TRUE(response->ExecuteLocally(*clientContext, nullptr));
  for (const TestAccount* side : {&metaSide, &client}) {
    EXPECT_EQ(side->Items.Find(first)->Parent(), side->StashItem.get());
    EXPECT_TRUE(side->Loadout.ContainsItem(second));
  }

  EXPECT_TRUE(items::IsRefusal(request.ExecuteAuthoritative(*context, nullptr).get()));  // the stash has no room left
}

}  // namespace meta
