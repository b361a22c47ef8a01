/*
 * Checks how repairs of body parts are planned and then applied. RepairScheduler turns a strategy
 * request into a list of RepairTask steps, and AccountHealthDataProvider carries steps out,
 * changing the health of the part and the charges of the kit. The fixture connects both to one
 * Equipment that holds a bag of kits and two body parts. Tests set the damage, put kits into the
 * bag, adjust the settings where needed, and then compare the plan or the resulting state.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/testing/LogCapture.h"
#include "items/account/AccountHealthDataProvider.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/RepairComponents.h"
#include "items/damage/RepairScheduler.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/model/MetaItemsManager.h"
#include "operations/OperationsFixture.h"

namespace items {

namespace {

using enum BodyPartStatus;

constexpr int32_t kTorso = 1;
constexpr int32_t kArm = 2;

// The player has a torso and an arm of 100 health each, and a backpack for kits.
class RepairTest : public testing::Test {
 protected:
  RepairTest() {
    // The scheduler already exists when this body runs. It must see settings and attributes filled
    // in here, and those that single tests change later.
    attributes.Values = {{AttributeId::RepairKitDurationMultiplier, 1.0f},
                         {AttributeId::AutoRepairDurationMultiplier_Damaged, 1.0f},
                         {AttributeId::AutoRepairDurationMultiplier_Jammed, 1.0f}};
    settings.RepairStatusBaseDurations = {{Damaged, 1.5f}, {Jammed, 4.0f}, {Leaking, 4.0f}};
    settings.BodyPartsRepairOrderByStatus = {{Damaged, {{kTorso, kArm}}}, {Jammed, {{kTorso, kArm}}}};
    settings.BodyPartsRemoveStatusOrder = {Jammed, Damaged};
    settings.AutoRepairBaseOptions = {{Damaged, 10, 1, 1}, {Jammed, 0, 1, 1}};
    settings.UsableEquipmentSlotTypes = {EquipmentSlotType::Backpack};
    // Slots go by their index in MakeLayout: the bag takes 2, the torso 0 and the arm 1. The arm
    // thus sits in the slot of type BodyPartHead, and its BodyPartId alone makes it the arm.
    equipment.EquipItem(*bag, 2);
    bag->Container()->SetInspected(true);
    for (const int32_t id : {kTorso, kArm}) {
      const ItemPtr part = MakeItem({}, BodyPartComponent({.BodyPartId = id, .MaxHealth = 100}),
                                    ConditionComponent(ConditionComponentData()));
      // This is a raw pointer, so it relies on the equipment to keep the part alive after the
      // local ItemPtr is gone.
      parts[id] = part.get();
      equipment.EquipItem(*part, id - 1);
    }
  }

  void Damage(int32_t bodyPartId, float health, BodyPartStatus status = Normal) {
    BodyPartState state{health, 100, status};
    // Adds the flags that follow from the health to the given status: 50 of 100 health with
    // Leaking becomes Damaged | Leaking. Tests therefore needn't pass Damaged themselves.
    state.CheckHealthStatus();
    body.SetBodyPartState(bodyPartId, state);
  }

  // Charges are the durability of the kit. The bag keeps the kit, and callers find it again by the
  // returned id.
  core::UniqueId PutKit(float charges, std::vector<RepairKitOption> options) {
    const ItemPtr kit =
        MakeItem({}, RepairKitComponent({std::move(options)}), DurabilityComponent({.MaxDurability = charges}));
    EXPECT_TRUE(bag->Container()->AddItem(*kit));
    return kit->Id();
  }

  static EquipmentSettingsData MakeLayout() {
    EquipmentSettingsData layout;
    for (const EquipmentSlotType type :
         {EquipmentSlotType::BodyPartTorso, EquipmentSlotType::BodyPartHead, EquipmentSlotType::Backpack})
      layout.ItemSlots.emplace_back(static_cast<int32_t>(type));
    layout.BodyPartSlots = {EquipmentSlotType::BodyPartTorso, EquipmentSlotType::BodyPartHead};
    return layout;
  }

  // Members are built in the order of their declaration, and later ones take earlier ones as
  // arguments: layout, equipment, items, body and last the scheduler. Reordering them would hand
  // over objects that aren't built yet.
  engine::LogCapture log;
  const EquipmentSettingsData layout = MakeLayout();
  Equipment equipment{core::UniqueId::New(), layout};
  ItemPtr bag = MakeBag(9, 9);
  std::map<int32_t, Item*> parts;
  ItemTemplatesRepository templates;
  MetaItemsManager itemsManager{templates};
  TestStatuses statuses;
  MetaAccountItemsProvider items{statuses, &equipment, nullptr};
  AccountHealthDataProvider body{items};
  TestAttributes attributes;
  RepairSettingsData settings;
  RepairScheduler scheduler{settings, items, body, attributes, itemsManager};
};

}  // namespace

TEST_F(RepairTest, RepeatsAsOftenAsHealthAndChargesAllow) {
  struct Case {
    float health, charges;
    int32_t repeats;
  };
  // At 60 health 40 are missing, which takes 4 repairs of 10. Two charges cut that to 2. At 65
  // health the missing 35 round up to 4 repairs, and the result of 105 is capped at 100. Kits of
  // earlier cases stay in the bag, but each request names its own kit.
  for (const auto& [health, charges, repeats] : {Case{60, 25, 4}, {60, 2, 2}, {65, 25, 4}}) {
    const core::UniqueId kit = PutKit(charges, {{Damaged, 10, 1, 2}});
    Damage(kArm, health);
    const std::vector<RepairTask> plan =
        scheduler.BuildRepairStrategy({RepairStrategyType::BodyPart, Normal, kit, kArm});
    ASSERT_EQ(plan.size(), 1u);
    EXPECT_EQ(plan[0].RepeatCount, repeats);
    // The base duration of 1.5 times the option's 2 times the multiplier 1. It covers one repeat,
    // since it is the same for 2 and 4 repeats.
    EXPECT_EQ(plan[0].Duration, 3);
    EXPECT_EQ(body.TryGetBodyPartState(kArm)->Health, health);  // a plan changes no health

    EXPECT_TRUE(body.ApplyRepair(scheduler, {RepairStrategyType::BodyPart, Normal, kit, kArm}));
    EXPECT_EQ(body.TryGetBodyPartState(kArm)->Health, std::min(health + 10 * static_cast<float>(repeats), 100.0f));
    EXPECT_EQ(items.FindItem(kit, false, true)->GetComponent<DurabilityComponent>()->Durability(),
              charges - static_cast<float>(repeats));
  }
}

TEST_F(RepairTest, AStepIsDoneInFullOrNotAtAll) {
  const core::UniqueId kit = PutKit(5, {});
  Damage(kArm, 50, Leaking);
  // Three repeats at 2 charges cost 6, more than the 5 in the kit, so neither health nor charges
  // may change. Two repeats cost 4 and leave 1, raise the health from 50 to 70 and remove Leaking,
  // while Damaged stays because 70 is below 100. The kit has no options: the amounts come from the
  // task.
  RepairTask task{
      .BodyPartId = kArm, .RepeatCount = 3, .ItemId = kit, .Status = Leaking, .Health = 10, .ChargesCost = 2};
  const auto charges = [&] {
    return items.FindItem(kit, false, true)->GetComponent<DurabilityComponent>()->Durability();
  };
  EXPECT_FALSE(body.ApplyRepairTask(task, parts[kArm]->Id()));
  EXPECT_EQ(body.TryGetBodyPartState(kArm), (BodyPartState{50, 100, Damaged | Leaking}));
  EXPECT_EQ(charges(), 5);
  task.RepeatCount = 2;
  EXPECT_TRUE(body.ApplyRepairTask(task, parts[kArm]->Id()));
  EXPECT_EQ(body.TryGetBodyPartState(kArm), (BodyPartState{70, 100, Damaged}));
  EXPECT_EQ(charges(), 1);
}

TEST_F(RepairTest, AnEmptyKitRepairsNothingMore) {
  settings.BodyPartsRemoveStatusOrder = {Leaking, Jammed};
  // Either status would cost the single charge. The plan must count charges spent by its earlier
  // steps, so Leaking, first in the removal order, uses it up and Jammed gets no step.
  const core::UniqueId kit = PutKit(1, {{Leaking, 0, 1, 1}, {Jammed, 0, 1, 1}});
  Damage(kArm, 100, Leaking | Jammed);
  const std::vector<RepairTask> plan = scheduler.BuildRepairStrategy({RepairStrategyType::BodyPart, Normal, kit, kArm});
  ASSERT_EQ(plan.size(), 1u);
  EXPECT_EQ(plan[0].Status, Leaking);
}

TEST_F(RepairTest, FractionsOfHealthDontCount) {
  Damage(kTorso, 99.5f);
  EXPECT_TRUE(body.IsFullHealth());
  Damage(kTorso, 98.9f);
  EXPECT_FALSE(body.IsFullHealth());
}

TEST_F(RepairTest, PrefersKitsThatDoNothingElseAndGoesOnWithTheNext) {
  statuses.Inspected = {bag->Id()};
  PutKit(0.05f, {{Damaged, 10, 1, 1}});  // 0.05 charges aren't enough for any repair
  PutKit(1, {{Damaged, 10, 1, 1}, {Jammed, 0, 1, 1}});
  const core::UniqueId last = PutKit(5, {{Damaged, 10, 1, 1}});
  const core::UniqueId first = PutKit(3, {{Damaged, 10, 1, 1}});
  Damage(kTorso, 50);
  Damage(kArm, 40);
  std::vector<std::pair<core::UniqueId, int32_t>> steps;
  // The request names no kit, so the scheduler chooses. The torso needs 5 repairs and the arm 6,
  // more than either simple kit can give: the first step spends all 3 charges of one, the second
  // all 5 of the other. Later steps aren't compared.
  for (const RepairTask& task : scheduler.BuildRepairStrategy({RepairStrategyType::BodyStatus, Damaged}))
    if (steps.size() < 2) steps.emplace_back(task.ItemId, task.RepeatCount);
  EXPECT_EQ(steps, (decltype(steps){{first, 3}, {last, 5}}));
}

TEST_F(RepairTest, RepairsItselfForAllPartsTogether) {
  Damage(kTorso, 80, Jammed);
  Damage(kArm, 90.5f, Jammed);
  const std::vector<RepairTask> plan = scheduler.BuildRepairStrategy({RepairStrategyType::AutoRepair});
  ASSERT_EQ(plan.size(), 2u);
  // Jammed leads because of BodyPartsRemoveStatusOrder, although the options list Damaged first.
  // Both jammed parts share one task, which names the first part of the repair order.
  EXPECT_EQ(plan[0].Status, Jammed);
  EXPECT_EQ(plan[0].BodyPartId, kTorso);
  EXPECT_EQ(plan[1].Status, Damaged);
  EXPECT_EQ(plan[1].RepeatCount, 3);  // the torso lacks 20 health and the arm 9.5: three repairs of 10
}

TEST_F(RepairTest, DoesNotPlanRepairsThatDoNotHelp) {
  // The fixture has no multiplier, duration or part order for Disabled. They are added so that the
  // useless option, not a missing setting, is what the empty plan tells about.
  attributes.Values.emplace(AttributeId::AutoRepairDurationMultiplier_Disabled, 1.0f);
  settings.RepairStatusBaseDurations.Set(Disabled, 8);
  settings.BodyPartsRepairOrderByStatus.Set(Disabled, {{kTorso, kArm}});
  settings.BodyPartsRemoveStatusOrder = {Disabled};
  // Without any health the parts stay disabled.
  settings.AutoRepairBaseOptions = settings.FullRepairBaseOptions = {{Disabled, 0, 1, 1}};
  Damage(kTorso, 0);
  Damage(kArm, 0);
  for (const RepairStrategyType type : {RepairStrategyType::AutoRepair, RepairStrategyType::FullRepair})
    EXPECT_TRUE(scheduler.BuildRepairStrategy({type}).empty());
}

TEST_F(RepairTest, KnowsIrreparableBodyParts) {
  EXPECT_FALSE(scheduler.CanNotRepairDestroyedBodyParts());
  Damage(kArm, 10);
  EXPECT_FALSE(scheduler.CanNotRepairDestroyedBodyParts());
  // An arm with 10 health still counts as repairable while its condition is above zero. Once the
  // condition is 0, the arm is the sole damaged part and beyond repair, so the answer turns true
  // and automatic repair is refused.
  parts[kArm]->GetComponent<ConditionComponent>()->SetValue(0);
  EXPECT_TRUE(scheduler.CanNotRepairDestroyedBodyParts());
  EXPECT_FALSE(scheduler.VerifyRepairStrategy({RepairStrategyType::AutoRepair}));
  // A damaged torso with its condition intact gives repairs something to do again, so the answer
  // returns to false even though the arm is still lost.
  Damage(kTorso, 10);
  EXPECT_FALSE(scheduler.CanNotRepairDestroyedBodyParts());
}

}  // namespace items
