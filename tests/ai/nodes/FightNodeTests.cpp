/*
 * Runs the nodes, actions and considerations by which a bot fights, reloads, hears and handles its
 * equipment. The tests write the bot's state directly, move time with Update(tick), then call the
 * code and check its result and the state it leaves behind. The fixture starts at tick 100, and 30
 * ticks make a second. Several of the tested objects remember earlier calls, so the order of the
 * cases and their ticks is part of what is tested.
 */
#include <gtest/gtest.h>

#include "NodeFixture.h"
#include "ai/actions/CanNotHitTargetConsideration.h"
#include "ai/actions/Considerations.h"
#include "ai/actions/FightActions.h"
#include "ai/actions/WeaponActions.h"
#include "ai/nodes/AnxietyNodes.h"
#include "ai/nodes/CreateItemInEquipmentNode.h"
#include "ai/nodes/EquipmentNodes.h"
#include "ai/nodes/FiringNodes.h"
#include "ai/nodes/UpdateSoundEventsNode.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/damage/Health.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/files/Files.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/filters/ItemValueFilters.h"

namespace ai {

using core::NodeState;

namespace {
class FightNodes : public NodeTest {};
}  // namespace

TEST_F(FightNodes, ConsiderationNoticesTooManyMisses) {
  const auto consideration = Start(std::make_unique<CanNotHitTargetConsideration>());
  // The cases share one consideration and build on each other. Tick 100 judges 2 hits of 4 as good
  // enough. Tick 159 is 59 ticks later, too early for another judgement, so even 0 of 4 gives
  // false. Tick 160 completes the 60 ticks and finds 1 of 4 too few. At tick 220 nothing was
  // requested, which doesn't count as missing.
  const struct {
    uint32_t tick;
    int32_t requested, detected;
    bool cannotHit;
  } cases[] = {{100, 4, 2, false}, {159, 4, 0, false}, {160, 4, 1, true}, {220, 0, 0, false}};
  for (const auto& expected : cases) {
    Update(expected.tick);
    agent->WeaponState.LastFireTick = 90;
    agent->Controller.HitsRequested = expected.requested;
    agent->Controller.HitsDetected = expected.detected;
    EXPECT_EQ(static_cast<AbstractAction&>(*consideration).Update(*agent), expected.cannotHit) << expected.tick;
    // A judgement clears the counts for the next period. At tick 159 there is none, so the 4
    // requested hits have to survive.
    EXPECT_EQ(agent->Controller.HitsRequested, expected.tick == 159 ? 4 : 0) << expected.tick;
  }
}

TEST_F(FightNodes, SuspiciousSightRaisesAnxietyAfterAWhile) {
  AiVisionSettingsData& vision = Settings().CalmStateSettings.VisionSettings;
  // The entity is seen at 20 of 40 m, so the values half way through both ranges apply: a timeout
  // of 2 s and a rise of 20 per second. A sight of 1.9 s is therefore too short and one of 2 s is
  // enough. The variable then doubles the rise: 2 * 20 * 0.1 s = 4.
  vision = {.Distance = 40, .EnemyDetectingTimeoutRange = {1, 3}, .AnxietyIncreasePerSecondRange = {10, 30}};
  const auto [id, multiplier] = Variable<core::FloatProperty>();
  multiplier->Value = 2;
  const auto node = Start(IncreaseAnxietyFromSightNode::Make({id}));
  EXPECT_EQ(node->Update(), NodeState::Failure);
  SuspiciousEntityInfo& seen = agent->Blackboard.SuspiciousEntity;
  seen.Entity = World().Create();
  seen.Position = {0, 0, 20};
  seen.Distance = 20;
  seen.Duration = 1.9f;
  EXPECT_EQ(node->Update(), NodeState::Failure);
  EXPECT_EQ(agent->AnxietyInfoObsolete.PowerLevel(), 0);
  seen.Duration = 2;
  Update(103);  // 0.1 s later
  agent->DataSource.Context.GameTime.TickDuration = agent->DataSource.TickInterval();
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_FLOAT_EQ(agent->AnxietyInfoObsolete.PowerLevel(), 2 * 20 * 0.1f);
}

TEST_F(FightNodes, KnockBackNeedsAnEnemyThatStaysNear) {
  Settings().AllowKnockBackEnemy = true;
  // The charge takes 15 ticks and the cooldown 90.
  Settings().KnockBackSettings = {.AttackDistance = 2, .AttackChargeDuration = 0.5f, .AttackCooldownDuration = 3};
  AIEnemyInfo& enemy = AddEnemy(1);
  // The list owns the object that enemy refers to, so the distances written in the loop change the
  // enemy in the list as well.
  agent->SetEnemyTarget(agent->EnemiesList[enemy.CharacterEntity]);
  KnockBackEnemyAction action;
  const struct {
    uint32_t tick;
    float distance;
    bool canStart;
  } cases[] = {{200, 1, false}, {230, 1, true}, {231, 2.5f, false}, {232, 1, false}, {260, 2, true}};
  for (const auto& expected : cases) {
    Update(expected.tick);
    enemy.Distance = expected.distance;
    EXPECT_EQ(action.CanStart(*agent), expected.canStart) << expected.tick;
  }
  action.Start(*agent);
  action.Finish(*agent);
  // Only 40 ticks, about 1.3 s, have passed since the knock-back, less than the cooldown of 3 s.
  Update(300);
  EXPECT_FALSE(action.CanStart(*agent)) << "the bot pauses after a knock-back";
}

TEST_F(FightNodes, BotGivesUpALostWeapon) {
  agent->CurrentAlertStateId = AiAlertStateId::Calm;
  const auto node = Start(TakePreferredWeaponNode::Make({}));
  EXPECT_EQ(node->Update(), NodeState::Running);
  // The id is copied because the rifle is removed from the equipment further down.
  const UniqueId rifle = agent->Equipment.GetItemFromSlot(items::EquipmentSlotType::PrimaryWeapon)->Id();
  // A new id matches none of the bot's items, so the rifle isn't the active weapon and still has
  // to be taken.
  agent->Controller.ActiveEquipmentId = UniqueId::New();
  agent->WeaponState.AmmoInClip = 1;
  agent->WeaponInfo.SetPreferredWeaponItemId(rifle);
  EXPECT_TRUE(TakeRangeWeaponConsideration::Execute(*agent));
  agent->Equipment.RemoveItem(*agent->Equipment.GetItemFromSlot(items::EquipmentSlotType::PrimaryWeapon));
  // The loss of the awaited weapon fails one update. The node isn't stuck in that failure: its
  // next update, below, goes for another weapon.
  EXPECT_EQ(node->Update(), NodeState::Failure);
  EXPECT_FALSE(TakeRangeWeaponConsideration::Execute(*agent));
  EXPECT_EQ(node->Update(), NodeState::Running) << "the bot has another weapon";
}

TEST_F(FightNodes, BotTakesTheWeaponOfItsFightMode) {
  using items::EquipmentSlotType;
  TakePreferredWeaponAction action;
  // Runs the action at a tick and returns the slot whose button it pressed first. None stands for
  // two outcomes: the action couldn't start, or it started without pressing a button.
  const auto pressed = [&](uint32_t tick) {
    Update(tick);
    if (!action.CanStart(*agent)) return EquipmentSlotType::None;
    action.Start(*agent);
    EXPECT_TRUE(action.Update(*agent));
    if (agent->Buttons->IsEmpty()) return EquipmentSlotType::None;
    return static_cast<EquipmentSlotType>((*agent->Buttons)[0].ActionIndex);
  };
  AIWeaponState& weapon = *World().Get<AIWeaponState>(agent->Entity);
  weapon.AmmoInClip = 30;
  EXPECT_EQ(pressed(200), EquipmentSlotType::None) << "the bot already holds a rifle";
  agent->FightMode = AiFightMode::Melee;
  EXPECT_EQ(pressed(210), EquipmentSlotType::MeleeWeapon);
  agent->Equipment.RemoveItem(*agent->Equipment.GetItemFromSlot(EquipmentSlotType::MeleeWeapon));
  EXPECT_EQ(pressed(220), EquipmentSlotType::None);
  EXPECT_FALSE(static_cast<AbstractAction&>(action).Update(*agent))
      << "a bot without a knife gives up instead of standing still";
}

TEST_F(FightNodes, MagazinesOfBotsWithEndlessAmmoAreRefilled) {
  using items::EquipmentSlotType;
  items::Equipment& equipment = agent->Equipment;
  const items::Item& rifle = *equipment.GetItemFromSlot(EquipmentSlotType::PrimaryWeapon);
  // The magazine sits in a slot of the rifle and stays there throughout the test, so this pointer
  // can be used to the end.
  auto* magazine = rifle.GetComponent<items::FirearmComponent>()
                       ->GetItemInSlot(items::WeaponSlotType::Magazine)
                       ->GetComponent<items::MagazineComponent>();
  magazine->SetCartridgesCountLeft(0);
  // Without vest and backpack the bot has no spare magazines there, so a full magazine at the end
  // can't come from an ordinary reload. Either slot may be empty.
  for (const auto slot : {EquipmentSlotType::AssaultVest, EquipmentSlotType::Backpack})
    if (const items::Item* item = equipment.GetItemFromSlot(slot)) equipment.RemoveItem(*item);
  agent->Controller.ActiveEquipmentId = rifle.Id();
  agent->WeaponState.MagazineCapacity = magazine->Capacity();
  const auto node = Start(ReloadFirearmNode::Make({}));
  // If ammo can run out, the bot has nothing to reload with and the node fails. Otherwise the node
  // fills the inserted magazine itself and succeeds in the same update.
  Settings().AllowAmmoEnding = true;
  EXPECT_EQ(node->Update(), NodeState::Failure);
  Settings().AllowAmmoEnding = false;
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_EQ(magazine->CartridgesLeft(), magazine->Capacity());
}

TEST_F(FightNodes, BotDoesntWaitForAnImpossibleReload) {
  using items::EquipmentSlotType;
  const items::Item& rifle = *agent->Equipment.GetItemFromSlot(EquipmentSlotType::PrimaryWeapon);
  items::Item* spare = battle::CharacterUtils::FindFullestNonEmptyMagazineFor(agent->Equipment, &rifle, nullptr, true);
  ASSERT_TRUE(spare);
  Settings().AllowAmmoEnding = true;
  agent->Controller.ActiveEquipmentId = rifle.Id();
  agent->WeaponState.MagazineCapacity = 30;
  agent->WeaponState.AmmoInClip = 15;
  // A magazine of 30 has to hold 0.8 * 30 = 24 cartridges, so with 15 the bot wants to reload.
  // That helps only if the spare magazine holds more than the inserted one: 16 starts a reload, 15
  // doesn't. The larger number comes first, so the same node also has to give up after it was
  // running.
  const auto node = Start(ReloadFirearmNode::Make({.AmmoInMagazinePercentage = 0.8f}));
  for (const int32_t cartridges : {16, 15}) {
    spare->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(cartridges);
    // Cleared by hand, or the request from the first pass would still be set when the second pass
    // checks that there is none.
    agent->Inputs.DoReload = false;
    EXPECT_EQ(node->Update(), cartridges > 15 ? NodeState::Running : NodeState::Failure);
    EXPECT_EQ(agent->Inputs.DoReload, cartridges > 15);
    Update(200);
  }
  // The spare magazine is worth a reload again, so the blocked weapon is what makes the node fail.
  spare->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(16);
  agent->CharacterInfo.IsFireBlocked = true;
  EXPECT_EQ(node->Update(), NodeState::Failure) << "a bot with a wall before its weapon doesn't wait for a reload";
}

TEST_F(FightNodes, HurtBotLooksForCover) {
  using items::BodyPartStatus;
  Settings().AllowFightFromCover = true;
  // Any one of three signs is enough. Overall health has to be below half: the parts' maxima add
  // up to 200, so 100 is still fine and 99 is not. Part 1 has to be below 0.2 * 100 = 20, as 19
  // is. Part 2 has to be leaking; being jammed doesn't count, but leaking is also found when both
  // flags are set.
  Settings().FightFromCoverSettings = {.OverallHealthPercentage = 0.5f,
                                       .TrackBodyPartHealth = true,
                                       .TrackBodyPartStatus = true,
                                       .BodyPartHealthPercentage = 0.2f,
                                       .TrackingHealthBodyPartIds = {1},
                                       .IsBodyPartLeaking = true,
                                       .TrackingStatusBodyPartIds = {2}};
  const struct {
    float health, partHealth;
    BodyPartStatus status;
    bool isHurt;
  } cases[] = {{100, 50, BodyPartStatus::Normal, false},
               {99, 50, BodyPartStatus::Normal, true},
               {150, 19, BodyPartStatus::Normal, true},
               {150, 50, BodyPartStatus::Jammed, false},
               {150, 50, BodyPartStatus::Jammed | BodyPartStatus::Leaking, true}};
  for (const auto& c : cases) {
    // All cases use the same entity, so these calls have to replace the values of the case before.
    World().Add(agent->CharacterEntity, battle::HealthState{.Health = c.health});
    World().Add(agent->CharacterEntity,
                battle::BodyPartsList{{.Id = 1, .State = {.Health = c.partHealth, .MaxHealth = 100}},
                                      {.Id = 2, .State = {.Health = 100, .MaxHealth = 100, .Status = c.status}}});
    EXPECT_EQ(FightFromCoverConsideration::Execute(*agent), c.isHurt) << c.health << " " << c.partHealth;
  }
}

TEST_F(FightNodes, SoundsOfPlayersMakeSuspectAreas) {
  auto& known = const_cast<AiSoundsSettingsData&>(agent->SoundsSettings);
  known.HearingSettings = {
      {.SoundSourceFilter = {.DistanceRange = {0, 100}, .SoundSourceLifetime = 5, .SoundCategory = {2}},
       .AnxietyIncreaseSettings = {{10, 30}},
       .SourceInvestigateSettings = {.ThreatLevel = 1, .SourceAreaRadiusRange = {2, 12}}}};
  const auto [id, duration] = Variable<core::FloatProperty>();
  const auto node = Start(UpdateSoundEventsNode::Make({id, {2}}));
  const auto hear = [&](uint32_t tick, std::vector<SoundEventData> events) {
    Update(tick);
    agent->SoundEventList = std::move(events);
    EXPECT_EQ(node->Update(), NodeState::Running);
  };
  constexpr int32_t kBot = 1, kNobody = 0, kHuman = 7;
  // None of these may count: the first has the number that the fixture gave the bot, the second
  // has no owner, and the third has a category that the settings don't list.
  hear(100, {{.OwnerId = kBot, .Handle = {1, 1}, .Category = 2},
             {.OwnerId = kNobody, .Handle = {2, 1}, .Category = 2},
             {.OwnerId = kHuman, .Handle = {3, 1}, .Category = 3}});
  EXPECT_TRUE(agent->SuspectAreasList.empty());
  // Until a sound counts, the variable holds a huge duration instead of zero, which would mean
  // that one was heard just now.
  EXPECT_GT(duration->Value, 1e30f);

  // At 50 of 100 m the middle of both ranges applies: a radius of (2 + 12) / 2 = 7 and a rise of
  // (10 + 30) / 2 = 20. The event keeps its handle over two ticks, so it is one sound: a second
  // count would give 40.
  const SoundEventData shot{.OwnerId = kHuman, .Handle = {4, 1}, .Category = 2, .Position = {0, 0, 50}};
  for (const uint32_t tick : {101, 102}) hear(tick, {shot});
  ASSERT_EQ(agent->SuspectAreasList.size(), 1u);
  EXPECT_FLOAT_EQ(agent->SuspectAreasList[0]->AreaRadius(), 7);
  EXPECT_FLOAT_EQ(agent->AnxietyInfoObsolete.PowerLevel(), 20) << "a shot raises the anxiety only once";
  // The time runs from tick 101, when the shot was first heard. Hearing it again at tick 102
  // doesn't restart it.
  EXPECT_NEAR(duration->Value, 1 / 30.0f, 1e-4f);
}

TEST_F(FightNodes, BulletsBesideGuardsMakeSuspectAreas) {
  const core::JsonAbstractionSerializer designData(types, core::JsonAbstractionSerializer::Form::DesignData);
  AiSoundsSettingsDataRepository packaged;
  packaged.InitializeFrom(designData);
  ASSERT_TRUE(
      packaged.Load(engine::ReadText(engine::PackagedFolder(), "Repositories/ai_sounds_settings.json").value()));
  // This test uses the first settings of the packaged file instead of handmade ones, so a change
  // to that file can make it fail.
  const_cast<AiSoundsSettingsData&>(agent->SoundsSettings) = *packaged.GetAllData().front();
  const auto [id, duration] = Variable<core::FloatProperty>();
  const auto node = Start(UpdateSoundEventsNode::Make({id, {}}));
  constexpr int32_t kImpacts = 4;
  // An impact has no owner, yet it has to count here, unlike the ownerless sound of category 2 in
  // the test above.
  agent->SoundEventList = {{.OwnerId = 0, .Handle = {1, 1}, .Category = kImpacts, .Position = {0, 0, 3}}};
  node->Update();
  EXPECT_EQ(agent->SuspectAreasList.size(), 1u);
}

TEST_F(FightNodes, BotFindsItemsThatItWasGiven) {
  using Check = HasItemInEquipmentNodeData::EquipmentCheckType;
  // No bot begins with these cartridges.
  const UniqueId rounds = *UniqueId::Parse("17e00000-0000-4000-8000-000000000019");
  const auto filter = std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{rounds});
  // Makes and starts a new node for each question, so no answer depends on an earlier one. Without
  // slots the search isn't limited to particular ones.
  const auto has = [&](Check type, std::optional<std::vector<items::EquipmentSlotType>> slots = {}) {
    return Start(HasItemInEquipmentNode::Make({filter, std::move(slots), type}))->Update() == NodeState::Success;
  };
  EXPECT_FALSE(has(Check::Contains));
  const auto node = Start(
      CreateItemInEquipmentNode::Make({.Item = items::ItemWithOptionalContainer{.Count = 1, .ItemTemplateId = rounds},
                                       .TargetSlotTypeByOrder = {items::EquipmentSlotType::Backpack}}));
  EXPECT_EQ(node->Update(), NodeState::Success) << log.Text();
  EXPECT_TRUE(has(Check::Contains));
  EXPECT_TRUE(has(Check::Contains, {{items::EquipmentSlotType::Backpack}}));
  EXPECT_FALSE(has(Check::Contains, {{items::EquipmentSlotType::AssaultVest}}));
  EXPECT_FALSE(has(Check::Equipped));
  std::vector<items::Item*> all;
  agent->Equipment.GatherItems(all, true);
  const auto made = std::ranges::find(all, rounds, &items::Item::TemplateId);
  // Stops the test before the end iterator would be dereferenced.
  ASSERT_NE(made, all.end());
  // The count of 1 given to the node makes one stack, and that stack holds 60 cartridges.
  EXPECT_EQ((*made)->GetComponent<items::StackableComponent>()->Quantity, 60);
}

}  // namespace ai
