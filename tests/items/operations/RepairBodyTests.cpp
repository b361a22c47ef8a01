/*
 * Runs body repairs on a simulated client and server and checks that health, kit charges and items
 * come out as expected. The fixture gives both sides the same torso, bag and two kits, and wires a
 * health provider and a scheduler to each player. The server's repair events feed SetHealth, which
 * writes the health to both bodies; GetHealth reads it back from the server's. Battle repairs run
 * over time as continuous operations, while the requests used between raids finish at once.
 */
#include "OperationsFixture.h"
#include "items/account/AccountHealthDataProvider.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/RepairComponents.h"
#include "items/damage/RepairScheduler.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/body/RepairBodyContinuousOperation.h"
#include "items/operations/body/RepairBodyPartItemOperation.h"
#include "items/operations/body/RepairFullBodyOperation.h"

namespace items {

namespace {

constexpr int32_t kTorso = 1;

// The torso has lost 50 health. Two kits restore 10 health at a time: the small kit 3 times in 1.5 s each, the large
// kit 9 times in 2 s each.
class RepairBodyTest : public OperationsTest {
 protected:
  RepairBodyTest() {
    world.Attributes.Values[AttributeId::RepairKitDurationMultiplier] = 1;
    // One repetition lasts this base times the kit's own multiplier: 1.5 * 1 = 1.5 s for the small
    // kit and 1.5 * 4/3 = 2 s for the large one.
    settings.RepairStatusBaseDurations = {{BodyPartStatus::Damaged, 1.5f}};
    settings.BodyPartsRepairOrderByStatus = {{BodyPartStatus::Damaged, {{kTorso}}}};
    settings.BodyPartsRemoveStatusOrder = {BodyPartStatus::Damaged};
    settings.UsableEquipmentSlotTypes = {EquipmentSlotType::Backpack};
    for (TestSide* side : {&client, &server}) {
      side->Items.Find(torso)->AddComponent(
          std::make_unique<BodyPartComponent>(BodyPartComponentData{.BodyPartId = kTorso, .MaxHealth = 100}));
      AddKit(*side, smallKit, 3, 1);
      AddKit(*side, largeKit, 9, 4.0f / 3);
      TestPlayer& player = side->Player(kMe);
      player.Statuses.Inspected = {bag};
      // The client comes first in the loop, so bodies.front() is its health and bodies.back() the
      // server's.
      player.Health = &bodies.emplace_back(player.GetItemsProvider());
      player.Repairs =
          &schedulers.emplace_back(settings, player.GetItemsProvider(), *player.Health, world.Attributes, side->Items);
    }
    SetHealth(50);
    // The battle server sends restored health to the client with the character.
    server.Events.Subscribe<RepairBodyPartEventArgs>(
        [this](const RepairBodyPartEventArgs& e) { SetHealth(GetHealth() + e.RepairTask.Health); }, this);
    client.Events.Subscribe<ContinuousOperationStartedEventArgs>([this](const auto& e) { started = e; }, this);
    client.Events.Subscribe<ContinuousOperationChangedEventArgs>([this](const auto& e) { changed.push_back(e); }, this);
  }

  static void AddKit(const TestSide& side, const core::UniqueId& itemId, float charges, float durationMultiplier,
                     float chargesCost = 1) {
    Item& item = *side.Items.Find(itemId);
    item.AddComponent(std::make_unique<RepairKitComponent>(
        RepairKitComponentData{.RepairOptions = {{BodyPartStatus::Damaged, 10, chargesCost, durationMultiplier}}}));
    item.AddComponent(std::make_unique<DurabilityComponent>(DurabilityComponentData{.MaxDurability = charges}));
  }

  float GetHealth() const { return bodies.back().GetHealth(); }
  // Writes one state to both bodies, after its status has been brought in line with the health.
  // The 100 has to match the MaxHealth of the torso's component.
  void SetHealth(float health) {
    BodyPartState state{health, 100};
    state.CheckHealthStatus();
    for (AccountHealthDataProvider& body : bodies) body.SetBodyPartState(kTorso, state);
  }
  // Asks for a repair by status and names neither a kit nor a body part; the operation has to plan
  // both itself.
  static std::shared_ptr<RepairBodyContinuousOperation> Repair() {
    return std::make_shared<RepairBodyContinuousOperation>(RepairStrategyType::BodyStatus, BodyPartStatus::Damaged,
                                                           core::UniqueId::Empty, 0, false);
  }

  const core::UniqueId bag = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId torso = Equip(Plank, kMe, TorsoSlot);
  const core::UniqueId smallKit = Put(Plank, bag, {0, 0});
  const core::UniqueId largeKit = Put(Plank, bag, {1, 0});
  RepairSettingsData settings;
  // A deque, because emplace_back leaves existing elements where they are. The players point to
  // them and each scheduler is given a reference to a body, which would dangle if a vector grew.
  std::deque<AccountHealthDataProvider> bodies;
  std::deque<RepairScheduler> schedulers;
  ContinuousOperationStartedEventArgs started;
  std::vector<ContinuousOperationChangedEventArgs> changed;
};

}  // namespace

TEST_F(RepairBodyTest, WorksThroughThePlanWithOneKitAfterTheOther) {
  // Only the client's kit gets this component, and the repair has to remove it once the kit has
  // lost charges.
  client.Items.Find(largeKit)->AddComponent(std::make_unique<CommodityComponent>());
  EXPECT_TRUE(Execute(Repair()).Success);
  EXPECT_EQ(GetHealth(), 100);
  EXPECT_FALSE(client.Items.Has(smallKit));
  // Five repetitions of 10 make up the lost 50: three empty the small kit and two come from the
  // large one, so 9 - 2 = 7 charges remain.
  EXPECT_EQ(client.Items.Find(largeKit)->GetComponent<DurabilityComponent>()->Durability(), 7);
  EXPECT_FALSE(client.Items.Find(largeKit)->HasComponent<CommodityComponent>()) << "it is worth less now";
  EXPECT_FALSE(client.Items.Find(largeKit)->IsLocked());
  ExpectSameItems();

  EXPECT_EQ(started.ActionsCount, 5);
  // The mean over both kits: (3 * 1.5 + 2 * 2) / 5 = 8.5 / 5 = 1.7 s.
  EXPECT_FLOAT_EQ(started.ActionDuration, 1.7f);
  EXPECT_FLOAT_EQ(started.OperationDuration, 8.5f);
  EXPECT_EQ(started.InteractionAnimationParam1, kTorso);
  // The switch from the small to the large kit is the one change reported.
  ASSERT_EQ(changed.size(), 1u);
  EXPECT_EQ(changed[0].MainItemId, largeKit);
}

TEST_F(RepairBodyTest, TheServerSaysHowFarACancelledRepairCame) {
  // A repetition takes 1.5 s, so the cancel after 0.5 s comes before a charge is spent and the
  // second pass starts with full kits. The small kit lasts for 3 * 1.5 = 4.5 s, so at 4.6 s the
  // client can be ahead of the server.
  for (const float seconds : {0.5f, 4.6f}) {  // 4.6 s is just before the server has used the small kit up
    SetDelay(0.3f);
    const auto repair = Repair();
    clientProcessor.Execute(repair, {}, client.Player(kMe).Connection);
    Pass(seconds);
    clientProcessor.Cancel(repair->OperationId, client.Player(kMe).Connection);
    Pass(2);
    ExpectSameItems();
  }
}

TEST_F(RepairBodyTest, ComesBackAfterARefusal) {
  const auto before = client.Describe();
  const auto repair = Repair();
  ASSERT_TRUE(repair->ExecuteLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_TRUE(client.Items.Find(smallKit)->IsLocked());
  // After 7 s the small kit is used up (4.5 s) and the large one has finished one repetition (6.5
  // s) and begun another, so the revert has to undo work done with both.
  repair->UpdateLocally(7, client.Context, client.Player(kMe).Connection);
  EXPECT_FALSE(client.Items.Has(smallKit));
  EXPECT_TRUE(repair->RevertLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Describe(), before);
}

// --- Between raids

TEST_F(RepairBodyTest, OneKitRepairsAtOnce) {
  world.IsBattleSession = false;
  const auto before = client.Describe();
  RepairBodyPartItemOperationRequest reverted(smallKit, kTorso);
  ASSERT_TRUE(reverted.ExecuteLocally(client.Context, client.Player(kMe).Connection));
  // Three charges of 10 health: 50 + 30 = 80. This reads the client's body, since the server
  // hasn't run this request.
  EXPECT_EQ(bodies.front().GetHealth(), 80);
  EXPECT_TRUE(reverted.RevertLocally(client.Context, client.Player(kMe).Connection));
  EXPECT_EQ(client.Describe(), before);

  // The small kit lifts the health from 50 to 80; the large one then needs only two of its nine
  // charges to reach 100.
  for (const core::UniqueId& kit : {smallKit, largeKit}) {
    EXPECT_TRUE(Execute(std::make_shared<RepairBodyPartItemOperationRequest>(kit, kTorso)).Success);
    ExpectSameItems();
  }
  EXPECT_EQ(GetHealth(), 100);
  EXPECT_FALSE(server.Items.Has(smallKit));
  EXPECT_EQ(server.Items.Find(largeKit)->GetComponent<DurabilityComponent>()->Durability(), 7);
}

// Three charges, two for each repetition.
TEST_F(RepairBodyTest, TheLastChargeIsEnoughForARepetition) {
  for (const bool isBattle : {true, false}) {
    SCOPED_TRACE(isBattle);
    world.IsBattleSession = isBattle;
    SetHealth(50);
    const core::UniqueId kit = Put(Plank, bag, {2, 0});
    for (TestSide* side : {&client, &server}) AddKit(*side, kit, 3, 1, 2);
    ItemOperationPtr repair = std::make_shared<RepairBodyPartItemOperationRequest>(kit, kTorso);
    if (isBattle) {
      // Here the kit and the torso are named, so the other two kits in the bag stay out of the
      // repair.
      repair = std::make_shared<RepairBodyContinuousOperation>(RepairStrategyType::BodyPart, BodyPartStatus::Normal,
                                                               kit, kTorso, false);
    }
    EXPECT_TRUE(Execute(repair).Success);
    // The first repetition takes two charges and the second the one that is left: 50 + 2 * 10 =
    // 70.
    EXPECT_EQ(GetHealth(), 70);
    EXPECT_FALSE(server.Items.Has(kit));
    ExpectSameItems();
  }
}

TEST_F(RepairBodyTest, MoneyRepairsAsFarAsItGoes) {
  world.IsBattleSession = false;
  const core::UniqueId stash = PutIntoWorld(Bag);
  const core::UniqueId coins = Put(Coins, stash, {0, 0}, 20), more = Put(Coins, stash, {1, 0}, 7);
  for (TestSide* side : {&client, &server}) side->Player(kMe).Inventory = side->Items.Find(stash);
  settings.FullRepairBaseOptions = {{BodyPartStatus::Damaged, 10, 1, 1}};
  settings.RepairStatusBasePrices = {{BodyPartStatus::Damaged, {{{IdOf(Coins), 10}}}}};
  RepairFullBodyOperationRequest request;
  const core::ConnectionIdPtr& me = client.Player(kMe).Connection;
  ASSERT_TRUE(request.ExecuteLocally(client.Context, me));
  // The server's answer is itself an operation, which the client runs on top of its own local
  // attempt.
  EXPECT_TRUE(request.ExecuteAuthoritative(server.Context, me)->ExecuteLocally(client.Context, me));
  EXPECT_EQ(GetHealth(), 70);  // 27 coins pay two repairs of 10 health, at 10 coins each
  EXPECT_FALSE(client.Items.Has(coins) || server.Items.Has(coins));
  // The price of 2 * 10 = 20 coins uses up the first stack and leaves the second untouched.
  EXPECT_EQ(ItemUtils::GetQuantity(*client.Items.Find(more)), 7);
  ExpectSameItems();
}

}  // namespace items
