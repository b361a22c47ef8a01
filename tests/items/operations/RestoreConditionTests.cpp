/*
 * Restores the condition of a worn weapon with a kit, at once between raids and over time in
 * battles. Each restore lifts the rifle and its magazine by one and takes one of the kit's two
 * charges; the last charge removes the kit. The client acts before the server has answered, so
 * some tests make the two sides differ first and check that the client ends with its old state or
 * with the server's.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"

namespace items {

namespace {

// A worn rifle with a worn magazine, and a kit that takes 4 seconds for each segment.
class RestoreConditionTest : public OperationsTest {
 protected:
  RestoreConditionTest() {
    for (TestSide* side : {&client, &server}) {
      for (const core::UniqueId& id : {rifle, magazine}) {
        side->Items.Find(id)->AddComponent(
            std::make_unique<ConditionComponent>(ConditionComponentData{.RepairsBeforeDegradation = 9}));
        // A new component starts out fully repaired, so the value is lowered to give the kit
        // something to restore.
        side->Items.Find(id)->GetComponent<ConditionComponent>()->SetValue(1);
      }
      Item& kitItem = *side->Items.Find(kit);
      kitItem.AddComponent(std::make_unique<ConditionRestoreKitComponent>(
          ConditionRestoreKitComponentData{.RestorePower = 1, .RestoreDuration = 4}));
      kitItem.AddComponent(std::make_unique<DurabilityComponent>(DurabilityComponentData{.MaxDurability = 2}));
    }
  }

  float Condition(const TestSide& side, const core::UniqueId& id) const {
    return side.Items.Find(id)->GetComponent<ConditionComponent>()->Value();
  }
  void SetCharges(TestSide& side, float charges) const {
    side.Items.Find(kit)->GetComponent<DurabilityComponent>()->SetDurability(charges);
  }

  engine::LogCapture log;
  // The order of these fields matters: each later item is put into one declared above it.
  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId rifle = Put(Rifle, bag, {0, 0});
  const core::UniqueId magazine = Put(Magazine, rifle, {0, 0});
  const core::UniqueId kit = Put(Plank, bag, {0, 2});
};

}  // namespace

TEST_F(RestoreConditionTest, RestoresWeaponsWithTheirModulesUntilTheKitIsUsedUp) {
  world.IsBattleSession = false;
  const auto restore = [&] { return Execute(std::make_shared<RestoreConditionOperation>(rifle, kit)).Success; };
  EXPECT_TRUE(restore());
  EXPECT_TRUE(restore());
  EXPECT_EQ(Condition(client, rifle), 3);
  EXPECT_EQ(Condition(client, magazine), 3);
  EXPECT_FALSE(client.Items.Has(kit));
  // The kit is gone after its second charge, so a third attempt must fail.
  EXPECT_FALSE(restore());
  ExpectSameItems();
}

TEST_F(RestoreConditionTest, RefusalsGiveAnErrorCode) {
  // Each call also checks that a refusal sets an error code and that a success leaves it at None.
  const auto errorOf = [&](const core::UniqueId& target) {
    RestoreConditionOperation operation(target, kit);
    const bool canExecute = operation.CanExecute(client.Context, nullptr);
    EXPECT_EQ(canExecute, operation.ErrorCode == ErrorCodes::None);
    return operation.ErrorCode;
  };
  EXPECT_EQ(errorOf(rifle), ErrorCodes::None);
  EXPECT_EQ(errorOf(bag), ErrorCodes::NotCompatibleItems);
  auto& condition = *client.Items.Find(rifle)->GetComponent<ConditionComponent>();
  // At 4 there is nothing left to restore, and at 0, set below, the rifle is beyond repair.
  condition.SetValue(4);
  EXPECT_EQ(errorOf(rifle), ErrorCodes::ItemIsFullyRepaired);
  condition.SetValue(0);
  EXPECT_EQ(errorOf(rifle), ErrorCodes::ItemIsIrreparable);
}

TEST_F(RestoreConditionTest, BringsTheUsedUpKitBackWhenRefused) {
  // With one charge left the client removes the kit at once, but the server refuses because its
  // own rifle is at 0. The refusal must undo both the removal and the restored condition.
  SetCharges(client, 1);
  server.Items.Find(rifle)->GetComponent<ConditionComponent>()->SetValue(0);
  const Cell place = client.Items.Find(bag)->Container()->GetItemPosition(*client.Items.Find(kit));
  EXPECT_FALSE(Execute(std::make_shared<RestoreConditionOperation>(rifle, kit)).Success);
  EXPECT_EQ(Condition(client, rifle), 1);
  EXPECT_EQ(Condition(client, magazine), 1);
  ASSERT_TRUE(client.Items.Has(kit));
  EXPECT_EQ(client.Items.Find(bag)->Container()->GetItemPosition(*client.Items.Find(kit)), place);
}

TEST_F(RestoreConditionTest, TakesTheTimeOfTheKitInBattles) {
  SetDelay(0.3f);
  const int32_t version = server.Player(kMe).Loadout->Version();
  bool isDone = false;
  const auto operation = std::make_shared<RestoreConditionContinuousOperation>(rifle, kit);
  clientProcessor.Execute(operation, [&](const Result& result) { isDone = result.Success; });
  // The kit needs 4 s, so after 3.7 s nothing is restored yet and the items are still locked. Two
  // more seconds cover the rest and the delay of the messages.
  Pass(3.7f);
  EXPECT_EQ(Condition(client, rifle), 1);
  EXPECT_TRUE(client.Items.Find(rifle)->IsLocked());
  EXPECT_TRUE(server.Items.Find(kit)->IsLocked());
  Pass(2);
  EXPECT_TRUE(isDone);
  EXPECT_EQ(Condition(client, rifle), 2);
  EXPECT_FALSE(client.Items.Find(rifle)->IsLocked());
  EXPECT_NE(server.Player(kMe).Loadout->Version(), version);
  ExpectSameItems();

  EXPECT_TRUE(Execute(std::make_shared<RestoreConditionContinuousOperation>(rifle, kit)).Success);
  EXPECT_FALSE(client.Items.Has(kit));
  ExpectSameItems();
}

TEST_F(RestoreConditionTest, ChangesNothingWhenItIsCancelled) {
  const auto operation = std::make_shared<RestoreConditionContinuousOperation>(rifle, kit);
  clientProcessor.Execute(operation, {});
  Pass(2);
  clientProcessor.Cancel(operation->OperationId, client.Player(kMe).Connection);
  // Together with the 2 s before, this runs past the kit's 4 s, so a restore that went on in spite
  // of the cancel would show.
  Pass(4);
  EXPECT_EQ(Condition(client, rifle), 1);
  EXPECT_FALSE(client.Items.Find(kit)->IsLocked());
  ExpectSameItems();
}

// The client has used up the kit's last charge, but the server knows of a further charge.
TEST_F(RestoreConditionTest, KitIsRestoredFromTheServersState) {
  // The server goes from two charges to one, so the client has to bring back the kit it removed.
  SetCharges(client, 1);
  EXPECT_TRUE(Execute(std::make_shared<RestoreConditionContinuousOperation>(rifle, kit)).Success);
  ASSERT_TRUE(client.Items.Has(kit));
  EXPECT_FALSE(client.Items.Find(kit)->IsLocked());
  ExpectSameItems();
}

}  // namespace items
