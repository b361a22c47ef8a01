/*
 * Checks how deeds in a raid become experience, statistics and wear. RaidExperienceTest calls a
 * ServerExperienceManager directly for a connected player 1 and compares its sums with the
 * settings. RaidStatisticsTest works from the other end: it changes components in the server
 * world, lets frames run, and looks at what the systems wrote into the session's statistics or
 * reported to Ledger and Wear, which take the place of the experience and condition managers.
 * Those systems react to changes between frames, so several tests let frames pass before the
 * change that they measure.
 */
#include <map>

#include "battle/raid/experience/PlayerSessionExperienceCalculator.h"
#include "battle/raid/experience/ServerExperienceManager.h"
#include "battle/raid/experience/ServerExperienceProgressSystem.h"
#include "battle/raid/experience/SkillExperienceCalculator.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/IItemsConditionManager.h"
#include "battle/rules/locomotion/CharacterMovement.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/statistics/StatisticsSystems.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RaidFixture.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/TestFrames.h"
#include "items/components/ConditionComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using items::BodyPartStatus;
using meta::FinishedBattleResult;

namespace {

// The program's data has the experience for this item: see item_templates.json.
const UniqueId kTrophy = *UniqueId::Parse("17e00000-0000-4000-8000-000000000002");

class RaidExperienceTest : public RaidTest {
 protected:
  RaidExperienceTest() {
    settings = repositories->GetRepository<meta::ILevelProgressSettingsDataRepository>()->GetData();
    accountId = UniqueId::New();
    // The order counts: the account is let in, then the player connects, and after that the
    // session has equipment for him, which PlayerJoined needs in order to know what he brings
    // along.
    Allow(accountId);
    EXPECT_TRUE(TryConnect({accountId, {}, bench->ConnectionOf(bench->AddClient()), 1}));
    manager.Start();
    manager.PlayerJoined(1, Equipment());
  }
  // Runs while the session and the event manager of the base class still exist.
  ~RaidExperienceTest() override { manager.Dispose(); }

  items::Equipment& Equipment() { return *session->GetPlayerEquipment(1); }

  UniqueId accountId;
  meta::LevelProgressSettingsData settings;
  // Members are made after the base constructor has filled its optionals and before the body of
  // this class's constructor, so they can be dereferenced here.
  ServerExperienceManager manager{*session,
                                  events,
                                  *questManager,
                                  *repositories->GetRepository<meta::ILevelProgressSettingsDataRepository>(),
                                  *repositories->GetRepository<meta::ISkillDataRepository>(),
                                  *repositories->GetRepository<items::IItemTemplatesRepository>()};
};

// Writes down the reports.
class Ledger final : public IServerExperienceManager {
 public:
  // A line holds the deed, the player's id and a number: "cause 2 4" says that player 2 caused the
  // status with the value 4.
  std::vector<std::string> lines;

  void PlayerJoined(int32_t, const items::Equipment&) override {}
  meta::PlayerExperienceEarned GetFinalEarnedExperience(FinishedBattleResult, const items::Equipment*,
                                                        int32_t) override {
    return {};
  }
  std::optional<std::vector<meta::SkillExperienceEarned>> GetSkillsExperience(int32_t) const override { return {}; }
  int32_t HandleHumanPlayerKilled(int32_t, int32_t) override { return 0; }
  int32_t HandleAIPlayerKilled(int32_t, int32_t) override { return 0; }
  // The distance is dropped, so a line shows that a sprint was reported but not how long it was.
  void HandlePlayerSprinted(int32_t playerId, float) override { Add("sprint", playerId, 0); }
  void HandleHealthRestore(int32_t playerId, float health) override {
    // Written in hundredths and rounded to the nearest, so 0.15 becomes 15. Tests can then compare
    // text, although 50.15f - 50 isn't exactly 0.15.
    Add("health", playerId, static_cast<int>(health * 100 + 0.5f));
  }
  void HandleStatusRestore(int32_t playerId, BodyPartStatus status) override {
    Add("restore", playerId, static_cast<int>(status));
  }
  void HandleStatusCause(int32_t playerId, BodyPartStatus status) override {
    Add("cause", playerId, static_cast<int>(status));
  }
  void HandleItemUsage(int32_t playerId, const UniqueId&, const UniqueId&, const UniqueId&, int32_t count) override {
    Add("usage", playerId, count);
  }

 private:
  void Add(const char* what, int32_t playerId, int value) {
    lines.push_back(std::string(what) + " " + std::to_string(playerId) + " " + std::to_string(value));
  }
};

class Wear final : public IItemsConditionManager {
 public:
  std::map<items::ConditionDecreaseType, float> total;
  void DecreaseCondition(const UniqueId&, items::ConditionDecreaseType type, float quantity) override {
    // A type that is new to the map starts at 0, so a test can also read one for which nothing was
    // reported. Wear that comes through the overload without a type is not counted.
    total[type] += quantity;
  }
  void DecreaseCondition(const UniqueId&, float) override {}
  void IncreaseCondition(const UniqueId&, float) override {}
  void ApplyFinalConditionForEquipment(items::Equipment&) override {}
};

class RaidStatisticsTest : public RaidTest {
 protected:
  RaidStatisticsTest() {
    World().SetSingle(net::GlobalGameTime());
    // A child of the fixture's scope: ledger and wear hide the managers registered there, while
    // other services still come from the parent. RaidTest has already injected its own scope, so
    // the injection has to be repeated with this one.
    engine::ScopeBuilder builder(scope.get());
    builder.Instance(ledger).As<IServerExperienceManager>();
    builder.Instance(wear).As<IItemsConditionManager>();
    ledgerScope = builder.Build();
    net::InjectInWorld(*ledgerScope, World());
    for (const int32_t playerId : {1, 2}) {
      // These players have no connection. The session is told of their entities and gets
      // statistics for them by hand, which a connecting player would not need.
      characters[playerId] = World().Create(CharacterBase(), CharacterState(), net::PlayerId{playerId});
      session->SetPlayerEntity(playerId, characters[playerId]);
      session->CreatePlayerStatistics(playerId);
    }
  }
  const meta::BattlePlayerStatistics::Data& Statistics(int32_t playerId) const {
    return session->GetPlayerStatistics(playerId)->GetRawData();
  }

  Ledger ledger;
  Wear wear;
  std::unique_ptr<engine::Scope> ledgerScope;
  std::map<int32_t, Entity> characters;
};

}  // namespace

TEST_F(RaidExperienceTest, OnlyLootCarriedOutGivesExperience) {
  // The player takes two items from the map, into the safe stash and into the backpack.
  const items::ItemPtr saved = session->ItemsManager().Create(kTrophy);
  const items::ItemPtr carried = session->ItemsManager().Create(kTrophy);
  ASSERT_TRUE(saved && saved->HasComponent<items::ExperienceComponent>());
  const auto& trophy = *saved->GetComponent<items::ExperienceComponent>();
  items::Item* safeStash = Equipment().GetItemFromSlot(items::EquipmentSlotType::SafeStash);
  items::Item* backpack = Equipment().GetItemFromSlot(items::EquipmentSlotType::Backpack);
  ASSERT_TRUE(safeStash && backpack);
  // The container decides what death leaves: loot in the safe stash is kept, loot in the backpack
  // is lost.
  ASSERT_TRUE(safeStash->Container()->AddItem(*saved, false));
  ASSERT_TRUE(backpack->Container()->AddItem(*carried, false));
  // The manager learns from these events that the items were found in the raid. They have to be
  // processed before it is asked for a sum.
  for (const items::ItemPtr& item : {saved, carried}) {
    items::ItemTakenServerOnlyEventArgs taken;
    taken.PlayerId = 1;
    taken.ItemId = item->Id();
    events.Publish(taken);
  }
  events.ProcessEvents(0);

  const auto looting = [&](FinishedBattleResult result) {
    // The request ends the manager's record of the player, so he joins again for the next one.
    // What he holds at that moment counts as brought along from then on.
    const meta::PlayerExperienceEarned earned = manager.GetFinalEarnedExperience(result, &Equipment(), 1);
    manager.PlayerJoined(1, Equipment());
    return earned.LootingExperience;
  };
  // Both items count as picked up even though the player died, but just the one in the stash as
  // taken out. The two sums are rounded up separately: 4.2 and 2.1 would give 5 + 3 = 8, not 7.
  const float pickedUp = 2 * trophy.PickUpExperience() * settings.ExpPickedUpItemMultiplier;
  EXPECT_EQ(looting(FinishedBattleResult::Died),
            std::ceil(pickedUp) + std::ceil(trophy.TakeOutExperience() * settings.ExpTookOutItemMultiplier));
  EXPECT_EQ(looting(FinishedBattleResult::Escaped), 0) << "items that a player brings along give no experience";

  // The player splits an item from home, and picks the new part up.
  const items::ItemPtr part = session->ItemsManager().Create(kTrophy);
  // The carried item counts as brought from home since the player joined again. This event ties
  // the new id to it and is published before the part is taken, so the part must not pass for a
  // find.
  items::ItemSplitOffEventArgs splitOff;
  splitOff.ItemId = part->Id();
  splitOff.SourceItemId = carried->Id();
  events.Publish(splitOff);
  items::ItemTakenServerOnlyEventArgs taken;
  taken.PlayerId = 1;
  taken.ItemId = part->Id();
  events.Publish(taken);
  events.ProcessEvents(0);
  EXPECT_EQ(looting(FinishedBattleResult::Escaped), 0);
}

TEST_F(RaidExperienceTest, ExperienceOfDeedsFollowsTheSettings) {
  // The kills and the two caused statuses make up the battle experience: 80 + 30 + 10 + 15 = 135.
  EXPECT_EQ(manager.HandleHumanPlayerKilled(1, 3), 80);
  EXPECT_EQ(manager.HandleAIPlayerKilled(1, 30), 30);
  EXPECT_EQ(manager.HandleAIPlayerKilled(7, 30), 0) << "player 7 is unknown";
  manager.HandleStatusCause(1, BodyPartStatus::Jammed | BodyPartStatus::Disabled);  // gives 10 and 15
  manager.HandleStatusRestore(1, BodyPartStatus::Leaking);                          // gives 10
  manager.HandleHealthRestore(1, 4.2f);                                             // 5 at 0.5 give 3
  manager.HandlePlayerSprinted(1, 10.5f);                                           // 11 at 0.2 give 3
  frames.Step(100);                                                                 // 100 s at 0.1 give 10

  const meta::PlayerExperienceEarned earned =
      manager.GetFinalEarnedExperience(FinishedBattleResult::Escaped, nullptr, 1);
  // Healing is 10 for the status and 3 for the health. The total is 10 + 13 + 0 + 135 + 3 = 161,
  // and the bonus is half of that, 80.5, rounded up to 81.
  const meta::PlayerExperienceEarned expected{.BattleResult = meta::BattleResultType::EscapedSuccessfully,
                                              .BattleResultMultiplier = 0.5f,
                                              .SurviveExperience = 10,
                                              .HealingExperience = 13,
                                              .LootingExperience = 0,
                                              .BattleExperience = 135,
                                              .MobilityExperience = 3,
                                              .TotalEarnedExperience = 161,
                                              .ExperienceBonus = 81};
  EXPECT_EQ(earned.ToLogText(), expected.ToLogText());
  // The first request used up the record, so the same experience can't be collected twice.
  EXPECT_EQ(manager.GetFinalEarnedExperience(FinishedBattleResult::Escaped, nullptr, 1),
            meta::PlayerExperienceEarned());
}

TEST_F(RaidExperienceTest, SkillsGrowWithUsedItems) {
  const UniqueId tool = *UniqueId::Parse("17e00000-0000-4000-8000-000000000008");  // gives 10 for each use
  meta::SkillDataRepository skills;
  skills.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  // Skill 1 has no sources and must not turn up in the result. In skill 2 the first source has a
  // filter that fits the tool. The second has no filter and must add nothing, or its multiplier of
  // 9 would show in the sum.
  ASSERT_TRUE(skills.Load(R"([{"Id": 1}, {"Id": 2, "SkillExperience": {"SkillExperienceSources": [
      {"Multiplier": 1.25, "ItemsFilter": {"$type": 39169, "_itemCategoryIds": [7]}}, {"Multiplier": 9}]}}])"));
  const SkillExperienceCalculator calculator(skills, *repositories->GetRepository<items::IItemTemplatesRepository>());
  ItemUsageData usage;
  // Without any usage there is no value at all, rather than an empty list.
  EXPECT_FALSE(calculator.Calculate(usage));
  // Two entries for the same tool add up: 1 + 2 = 3 uses at 10 each are 30, and 30 * 1.25 = 37.5
  // is rounded up to 38.
  usage.AddItemUsageStatistics(tool, UniqueId::Empty, 1);
  usage.AddItemUsageStatistics(tool, UniqueId::Empty, 2);
  usage.AddItemUsageStatistics(kTrophy, tool, 5);  // an item of another category
  // A fresh id belongs to no template, so the calculator has to pass over it.
  usage.AddItemUsageStatistics(UniqueId::New(), UniqueId::Empty, 5);
  const auto earned = calculator.Calculate(usage).value();
  ASSERT_EQ(earned.size(), 1u);
  EXPECT_EQ(earned[0].SkillId, 2);
  EXPECT_EQ(earned[0].Experience, 38);

  // Player 1 has used nothing and player 7 is unknown, and neither gets a value.
  EXPECT_FALSE(manager.GetSkillsExperience(1));
  EXPECT_FALSE(manager.GetSkillsExperience(7));
}

TEST_F(RaidStatisticsTest, DistanceIsMeasuredHorizontally) {
  const Entity walker = characters[1];
  const Entity climber = characters[2];
  bench->Frame();  // the distance counts from now on
  World().Add(walker, MovementRequest());
  // On the ground this is sqrt(3 * 3 + 4 * 4) = 5; the 7 in height is left out. The climber moves
  // straight up and so covers no distance.
  World().Add(walker, MoveResult{.Position = {3, 7, 4}});
  World().Add(climber, MovementRequest());
  World().Add(climber, MoveResult{.Position = {0, 5, 0}});
  bench->Frame();
  // MoveResult stays on the walker, but without a request the next 60 frames must not add to his
  // distance.
  World().Remove<MovementRequest>(walker);
  bench->Frames(60);
  EXPECT_FLOAT_EQ(Statistics(1).DistancePassed, 5);
  EXPECT_EQ(Statistics(2).DistancePassed, 0);
}

TEST_F(RaidStatisticsTest, PlayersAreCreditedWithTheirKills) {
  // The bot has a player id but no statistics in the session, so its kill further down has nobody
  // to be credited to.
  const Entity bot = World().Create(CharacterBase(), net::PlayerId{3}, CharacterBotOwner());
  const auto die = [&](Entity victim, Entity killer) {
    // Added before the death, so that the killer is known when the systems notice that the victim
    // died.
    World().Add(victim, DamageLastHit{.Assaulter = killer});
    World().Add(victim, IsDeadState());
    bench->Frames(3);
  };
  die(bot, characters[1]);
  EXPECT_EQ(Statistics(1).KilledEntities, 1);
  die(characters[1], characters[1]);
  EXPECT_EQ(Statistics(1).KilledEntities, 1) << "suicides don't count as kills";
  die(characters[2], bot);
  EXPECT_EQ(Statistics(2).KilledEntities, 0);
}

TEST_F(RaidStatisticsTest, WeaponsWearOutByTicksOfFire) {
  // The weapon is first seen with this tick, which is a starting point and not a shot, so there is
  // no wear yet.
  const Entity weapon = World().Create(Weapon(), WeaponInterpolatedState{.FireTick = 500});
  World().Add(characters[1], WeaponLink{weapon});
  bench->Frames(3);
  EXPECT_EQ(wear.total[items::ConditionDecreaseType::Usages], 0);
  // A later tick is one use, and it counts once although it stays the same for three frames.
  World().Get<WeaponInterpolatedState>(weapon)->FireTick = 501;
  bench->Frames(3);
  EXPECT_EQ(wear.total[items::ConditionDecreaseType::Usages], 1);
}

TEST_F(RaidStatisticsTest, WoundsAndRepairsGiveExperience) {
  // New wounds are credited to this assaulter, player 2, until the test puts the victim himself in
  // his place.
  World().Add(characters[1], DamageLastHit{.Assaulter = characters[2], .DamageTick = World().Tick()});
  BodyPartsList parts;
  parts.Add({.State = {50, 50}});
  World().Add(characters[1], std::move(parts));
  // Lets the systems see a health of 50 first, so that later values have something to be compared
  // with.
  bench->Frames(2);
  // Sets a new state and returns what was reported within two frames. A call starts from the state
  // that the one before it left, so the order of the checks below matters.
  const auto change = [&](float health, BodyPartStatus status) {
    ledger.lines.clear();
    (*World().Get<BodyPartsList>(characters[1]))[0].State = {health, 90, status};
    bench->Frames(2);
    return ledger.lines;
  };
  using Lines = std::vector<std::string>;
  // A gain of 0.05 is held back. The next step to 50.15 then reports the whole 0.15 since 50, not
  // just the last 0.1.
  EXPECT_EQ(change(50.05f, BodyPartStatus::Normal), Lines());
  EXPECT_EQ(change(50.15f, BodyPartStatus::Normal), Lines{"health 1 15"})
      << "repairs that are too small to report add up";
  // Two statuses set at once give a line each, and the loss of health gives none. The extra
  // parentheses keep the macro from splitting the list at its comma.
  EXPECT_EQ(change(30, BodyPartStatus::Jammed | BodyPartStatus::Leaking), (Lines{"cause 2 2", "cause 2 4"}));
  // A repair is credited to the owner of the limb, player 1, and not to the one who caused the
  // damage.
  EXPECT_EQ(change(30, BodyPartStatus::Normal), (Lines{"restore 1 2", "restore 1 4"}));
  (*World().Get<BodyPartsList>(characters[1]))[0].ItemId = UniqueId::New();
  EXPECT_EQ(change(90, BodyPartStatus::Normal), Lines()) << "another limb isn't a healed one";
  World().Get<DamageLastHit>(characters[1])->Assaulter = characters[1];
  // A wound that a player gives himself is not reported.
  EXPECT_EQ(change(30, BodyPartStatus::Disabled), Lines());

  World().Get<CharacterState>(characters[2])->ControlModeType = ControlModeType::Sprint;
  // The limb's state is the same as before, so both lines come from sprinting, one for each of the
  // two frames.
  EXPECT_EQ(change(30, BodyPartStatus::Disabled), (Lines{"sprint 2 0", "sprint 2 0"}));
  // The health rises by 60 and the second character is still set to sprint, but the dead must not
  // bring in reports.
  World().Add(characters[1], IsDeadState());
  World().Add(characters[2], IsDeadState());
  EXPECT_EQ(change(90, BodyPartStatus::Normal), Lines());
}

}  // namespace battle
