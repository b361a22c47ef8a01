/*
 * Calls TryRestoreWith directly on the client's items, without an operation around it, to check
 * how a kit loses its charges and what happens to it at the last one.
 */
#include "OperationsFixture.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/repair/ConditionRestoring.h"
#include "tests/items/MakeItem.h"

namespace items {

TEST_F(OperationsTest, ARestoreKitEndsWithItsLastCharge) {
  const ItemPtr weapon = MakeItem({}, ConditionComponent({.RepairsBeforeDegradation = 9}));
  // The tests below still read this reference after the kit has left Items, so the removed item
  // has to stay alive until it is restored.
  Item& kit = *client.Items.Find(Put(Stones, PutIntoWorld(Bag), {0, 0}));
  kit.AddComponent(std::make_unique<ConditionRestoreKitComponent>(ConditionRestoreKitComponentData{.RestorePower = 1}));
  kit.AddComponent(std::make_unique<DurabilityComponent>(DurabilityComponentData{.MaxDurability = 2}));
  auto& condition = *weapon->GetComponent<ConditionComponent>();
  std::optional<Utils::RemovedItem> usedUpKit;
  auto restore = [&] { return ItemUtils::TryRestoreWith(*weapon, kit, client.Context, usedUpKit); };

  // A refused restore costs no charge: the first success below takes the kit from 2 to 1.
  EXPECT_FALSE(restore());  // the weapon is as good as new
  condition.SetValue(1);
  EXPECT_TRUE(restore());
  EXPECT_EQ(condition.Value(), 2);
  EXPECT_EQ(kit.GetComponent<DurabilityComponent>()->Durability(), 1);
  EXPECT_FALSE(usedUpKit);
  EXPECT_TRUE(restore());
  ASSERT_TRUE(usedUpKit);
  EXPECT_EQ(condition.Value(), 3);
  EXPECT_FALSE(client.Items.Has(kit.Id()));
  EXPECT_TRUE(usedUpKit->Restore(client.Context));
  EXPECT_TRUE(kit.HasParent());
}

}  // namespace items
