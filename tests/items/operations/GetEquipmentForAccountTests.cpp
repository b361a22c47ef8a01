/*
 * Checks what one account may see of another's equipment. The test stores a loadout in a fake
 * equipment manager, hands that to an operation context and runs the request on it directly,
 * without channels or processors.
 */
#include "OperationsFixture.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/IMetaEquipmentManager.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"

namespace items {

namespace {

class OneEquipment final : public IMetaEquipmentManager {
 public:
  core::UniqueId AccountId = core::UniqueId::New();
  EquipmentDto Equipment;

  // Only a single account is known; other ids give nullopt, which the last check of the test
  // relies on.
  engine::Task<std::optional<EquipmentDto>> GetEquipmentFromDatabase(core::UniqueId accountId) override {
    co_return accountId == AccountId ? std::optional(Equipment) : std::nullopt;
  }
};

}  // namespace

TEST_F(OperationsTest, OtherAccountsSeeEquipmentWithoutBagContents) {
  const core::UniqueId rifle = Equip(Rifle, kOther, WeaponSlot);
  const core::UniqueId magazine = Put(Magazine, rifle, {0, 0});
  const core::UniqueId bag = Equip(Bag, kOther, BackpackSlot);
  Put(Plank, bag, {0, 0});
  OneEquipment equipments;
  equipments.Equipment = EquipmentFactory::CreateDtoFrom(*server.Player(kOther).Loadout);
  // The stored data includes the plank, so if it is missing from the answer, the operation has
  // removed it.
  ASSERT_EQ(equipments.Equipment.Items->size(), 4U);
  ItemsOperationContext context(server, server.Items, serverChannel, server.Events,
                                {.MetaEquipmentManager = &equipments});

  const auto ask = [&](const core::UniqueId& accountId) {
    GetEquipmentForAccountOperationRequest request(accountId);
    const engine::Task<ItemOperationPtr> task = request.ExecuteAuthoritativeAsync(context, nullptr);
    // Returns a copy, because the response belongs to the task, which ends with this lambda.
    return static_cast<const GetEquipmentForAccountOperationResponse&>(*task.Result()).EquipmentDto;
  };
  const std::optional<EquipmentDto> seen = ask(equipments.AccountId);
  ASSERT_TRUE(seen);
  std::vector<core::UniqueId> ids;
  for (const ItemDto& item : *seen->Items) ids.push_back(item.Id);
  EXPECT_EQ(ids, (std::vector{rifle, magazine, bag}));
  EXPECT_FALSE(ask(core::UniqueId::New()));
}

}  // namespace items
