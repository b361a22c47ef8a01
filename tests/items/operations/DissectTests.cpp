/*
 * Checks how a player cuts a crate open with an angle grinder, segment by segment, and what this
 * costs in disks. The fixture equips the grinder and a backpack for spare disks and makes the
 * crate dissectable on both sides. A cut takes time, uses up disk durability and hands out the
 * loot after the last segment, while an interrupted cut keeps its progress in the crate. The tests
 * follow this through changes of disks, late messages, two players and refusals, and the last one
 * checks the arithmetic of the disks alone.
 */
#include "OperationsFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/attributes/AttributeId.h"
#include "items/components/DissectableComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/RepairComponents.h"
#include "items/components/UsageComponents.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/InspectItemContainerEventArgs.h"
#include "items/interactions/DissectResults.h"
#include "items/operations/dissect/AngleGrinderState.h"
#include "items/operations/dissect/DissectItemContinuousOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

namespace {

// Counts how often the loot is handed out.
struct CountedResult final : IProcessResult {
  // The class has no type information of its own and answers with that of the interface.
  const engine::TypeInfo& GetType() const override { return IProcessResult::StaticType(); }
  ItemOperationPtr CreateItemOperation(ItemsOperationContext&, int32_t, const Item*) const override {
    // The method is const, so the counter has to be mutable. The null result means that no
    // operation follows from the loot.
    ++count;
    return nullptr;
  }
  mutable int count = 0;
};

// A crate of 5 segments, of 2 s each, that can be cut open twice.
class DissectTest : public OperationsTest {
 protected:
  DissectTest() {
    world.Attributes.Values[AttributeId::DissectionAbility] = 1;
    for (const core::UniqueId& id : {crate, grinder, backpack}) server.Player(kMe).Statuses.SetIsInspected(id, true);
    Add<SupportWeaponReloadComponent>(backpack, SupportWeaponReloadComponentData());
    Add<DissectableComponent>(
        crate,
        DissectableComponentData{
            .MaxDissectsCount = 2, .MaxSegmentsCount = 5, .OneSegmentDissectDuration = 2, .ProcessResult = loot});
  }

  template <class Component, class Data>
  void Add(const core::UniqueId& id, const Data& data) {
    // Each side gets its own component, but pointers in the data are shared between the two.
    for (TestSide* side : {&client, &server}) side->Items.Find(id)->AddComponent(std::make_unique<Component>(data));
  }
  core::UniqueId AddDisk(float durability, const core::UniqueId& container) {
    // Disks in the backpack go into column 0, each one row below the last. In a grinder the cell
    // is {0, 0}, so there is room for one disk.
    const core::UniqueId id = Put(FrameTorso, container, {0, container == backpack ? _disksInBackpack++ : 0});
    // A multiplier of 1 keeps the 2 s per segment, on which the times in the tests are based.
    Add<AngleGrinderDiskComponent>(id, AngleGrinderDiskComponentData{.DissectSpeedMultiplier = 1});
    Add<DurabilityComponent>(id, DurabilityComponentData{.MaxDurability = durability});
    return id;
  }
  std::shared_ptr<DissectItemContinuousOperation> Dissect(const core::UniqueId& target) {
    return std::make_shared<DissectItemContinuousOperation>(target, true);
  }
  // The progress is read from the server. ExpectSameItems then shows whether the client agrees.
  const DissectableComponent& Crate() const { return *server.Items.Find(crate)->GetComponent<DissectableComponent>(); }
  float DurabilityOf(const core::UniqueId& disk) const {
    return server.Items.Find(disk)->GetComponent<DurabilityComponent>()->Durability();
  }

  engine::LogCapture log;
  // The components of both sides point to this one object, so its count would also show a second
  // handout by the other side.
  const std::shared_ptr<CountedResult> loot = std::make_shared<CountedResult>();
  const core::UniqueId grinder = Equip(Grinder, kMe, ToolSlot);
  const core::UniqueId backpack = Equip(Bag, kMe, BackpackSlot);
  const core::UniqueId crate = PutIntoWorld(Bag);

 private:
  int _disksInBackpack = 0;
};

}  // namespace

TEST_F(DissectTest, EachSegmentCostsAPointOfADisk) {
  const core::UniqueId small = AddDisk(3, grinder), large = AddDisk(10, backpack);
  bool isDone = false;
  ASSERT_TRUE(clientProcessor.Execute(Dissect(crate), [&](const Result& result) { isDone = result.Success; }));
  // Five segments take 10 s. After 9.8 s four are cut and one is left, and the extra 0.8 s then
  // also covers the messages.
  Pass(9.8f);
  EXPECT_FALSE(isDone);
  EXPECT_EQ(Crate().CurrentSegmentsCount(), 1);
  Pass(0.8f);
  EXPECT_TRUE(isDone) << log.Text();
  // The small disk pays for 3 segments and is used up. The large one moves from the backpack into
  // the grinder and pays for the other 2, so 10 - 2 = 8.
  EXPECT_FALSE(server.Items.Find(small));
  EXPECT_EQ(DurabilityOf(large), 8);
  EXPECT_EQ(server.Items.Find(large)->Parent()->Id(), grinder);
  EXPECT_EQ(loot->count, 1);
  EXPECT_EQ(Crate().CurrentSegmentsCount(), 5) << "after a dissection, the crate has all segments for the next";
  ExpectSameItems();

  // The second dissection costs 5 more points, which leaves 8 - 5 = 3 on the large disk.
  EXPECT_TRUE(Execute(Dissect(crate)).Success);
  EXPECT_FALSE(Execute(Dissect(crate)).Success) << "the crate can be cut open only twice";
  EXPECT_EQ(loot->count, 2);
  EXPECT_EQ(DurabilityOf(large), 3);
  ExpectSameItems();
}

TEST_F(DissectTest, NextCutContinuesTheLast) {
  AddDisk(2, backpack);
  ErrorCodes reason{};
  client.Events.Subscribe<ContinuousOperationFinishedEventArgs>([&](const auto& e) { reason = e.ErrorCode; }, this);
  // A disk with 2 points cuts 2 of the 5 segments. Running out of disks ends the cut early, but it
  // still counts as a success and leaves 3 segments.
  EXPECT_TRUE(Execute(Dissect(crate)).Success) << log.Text();
  EXPECT_EQ(reason, ErrorCodes::NoAngleGrinderDisk) << "the player has to know why the cut has ended";
  EXPECT_EQ(Crate().CurrentSegmentsCount(), 3);
  EXPECT_EQ(loot->count, 0);
  ExpectSameItems();

  // The player stops the cut, but hears late how many segments the server has cut until then.
  const core::UniqueId disk = AddDisk(10, backpack);
  SetDelay(0.3f);
  const auto stopped = Dissect(crate);
  ASSERT_TRUE(clientProcessor.Execute(stopped));
  // In 3 s, one segment is finished and a second one has begun, so 3 - 1 = 2 segments are left
  // after the stop.
  Pass(3);
  clientProcessor.Cancel(stopped->OperationId, client.Player(kMe).Connection);
  Pass(3);
  EXPECT_EQ(Crate().CurrentSegmentsCount(), 2);
  EXPECT_EQ(reason, ErrorCodes::None);
  EXPECT_EQ(loot->count, 0);
  ExpectSameItems();
  // The disk has paid for 1 finished and 1 begun segment, and now pays for the last 2, so 10 - 4 =
  // 6.
  EXPECT_TRUE(Execute(Dissect(crate)).Success);
  EXPECT_EQ(loot->count, 1);
  EXPECT_EQ(DurabilityOf(disk), 6) << "the segment that was begun before the stop costs a point, too";
  ExpectSameItems();
  // The handler writes to a local variable and must be removed before that variable is gone.
  client.Events.UnsubscribeByKey(this);
}

TEST_F(DissectTest, TwoPlayersGetTheLootOfOneCrateOnce) {
  AddDisk(10, grinder);
  AddDisk(10, Equip(Grinder, kOther, ToolSlot));
  ASSERT_TRUE(clientProcessor.Execute(Dissect(crate)));
  Pass(0.1f);
  // The second player works on the server directly, 0.1 s behind the first.
  ASSERT_TRUE(serverProcessor.Execute(Dissect(crate), {}, server.Player(kOther).Connection)) << log.Text();
  // One player alone would have cut just 3 segments in this time.
  Pass(6.1f);  // together, the two players have cut all 5 segments
  EXPECT_EQ(loot->count, 1);
  // The crate allows two dissections, so a segment cut at nearly the same moment must not count as
  // another one.
  EXPECT_EQ(Crate().CurrentDissectNumber(), 1);
}

TEST_F(DissectTest, ALockedBoxBreaksOpen) {
  AddDisk(10, grinder);
  const core::UniqueId box = PutIntoWorld(Bag);
  server.Player(kMe).Statuses.SetIsInspected(box, true);
  Add<LockComponent>(box, LockComponentData());
  Add<DissectableComponent>(box, DissectableComponentData{.MaxDissectsCount = 1,
                                                          .MaxSegmentsCount = 1,
                                                          .InspectAfterDissection = true,
                                                          .ProcessResult = std::make_shared<BreakLockDissectResult>()});
  // The box is inspected by itself after the cut, and this has to happen once, not once per side.
  int inspections = 0;
  client.Events.Subscribe<InspectItemContainerEventArgs>([&](const auto&) { ++inspections; }, this);
  EXPECT_TRUE(Execute(Dissect(box)).Success);
  Pass(0.1f);
  EXPECT_TRUE(client.Items.Find(box)->GetComponent<LockComponent>()->IsBroken()) << log.Text();
  EXPECT_EQ(inspections, 1);
  ExpectSameItems();
  client.Events.UnsubscribeByKey(this);
}

TEST_F(DissectTest, RefusalsChangeNothing) {
  const auto refuse = [&](const core::UniqueId& target, ErrorCodes error) {
    const auto operation = Dissect(target);
    EXPECT_FALSE(clientProcessor.CanExecute(*operation));
    EXPECT_EQ(operation->ErrorCode, error);
    // The operation never passes through the client's Execute, so the test has to give it an id
    // before sending it. This way the server must refuse without the client's check.
    operation->OperationId = 1000;
    EXPECT_TRUE(IsRefusal(SendToServer(*operation).get()));
    ExpectSameItems();
  };
  refuse(crate, ErrorCodes::NoAngleGrinderDisk);
  AddDisk(0.4f, backpack);
  refuse(crate, ErrorCodes::NoAngleGrinderDisk);  // the rest of this disk isn't enough for a segment
  // From here on a good disk is at hand, so the refusals below must have different reasons.
  AddDisk(10, backpack);
  refuse(backpack, ErrorCodes::CantDissectItemFromSlot);
  world.Distances[crate] = 50;
  refuse(crate, ErrorCodes::None);
  world.Distances.clear();
  // The grinder is still in its slot, but without the ability it doesn't count as one.
  world.Attributes.Values.clear();
  refuse(crate, ErrorCodes::NoAngleGrinderInToolSlot);
  world.Attributes.Values[AttributeId::DissectionAbility] = 1;

  const core::UniqueId ownTorso = Equip(PlainTorso, kMe, TorsoSlot);
  Add<DissectableComponent>(ownTorso, DissectableComponentData{.MaxDissectsCount = 1, .MaxSegmentsCount = 1});
  refuse(ownTorso, ErrorCodes::CantDissectItemFromSlot);

  // A different player has just cut the crate open, and the client doesn't know yet.
  auto& onServer = *server.Items.Find(crate)->GetComponent<DissectableComponent>();
  while (onServer.CurrentSegmentsCount() > 0) onServer.Decrease();
  // The client's own check passes, so the operation starts there and must be undone after the
  // server's refusal.
  EXPECT_FALSE(Execute(Dissect(crate)).Success);
  // The server's crate gets its first state back, so that the comparison shows whether the
  // client's crate has stayed as it was.
  onServer.ResetSegmentsCount();
  onServer.SetDissectNumber(0);
  ExpectSameItems();
}

TEST(AngleGrinder, DisksPayForWholeSegments) {
  // Durability is rounded to a whole number, with halves going to the even one: 2.5 pays for 2
  // segments, but 3.5 for 4. The result is limited by the segments that are left, so 10 points pay
  // for just 3 of 3.
  const std::tuple<float, int32_t, int32_t> cases[] = {{2.5f, 5, 2}, {3.5f, 5, 4}, {10, 3, 3}, {0.4f, 5, 0}};
  for (const auto& [durability, segments, paid] : cases) {
    AngleGrinderState::SegmentsData data{.LeftSegmentsToDissect = segments};
    EXPECT_EQ(data.WithdrawSegments(durability), paid) << durability;
    // The call also subtracts the paid segments, so the rest can be charged to the next disk.
    EXPECT_EQ(data.LeftSegmentsToDissect, segments - paid);
  }
}

}  // namespace items
