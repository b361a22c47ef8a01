/*
 * Checks how rotating quests are drawn, first on bare data and then through a whole account. The
 * fixture loads slot settings and a quest pool from JSON text, and Renew runs a DynamicQuestDraw
 * over an AccountQuests that tests may prepare or inspect directly. Both repositories have to be
 * loaded before a renewal. Because draws are random, tests repeat them or arrange the data so that
 * one outcome is left. The last test moves a manual clock and goes through QuestManagerUtils,
 * which adds notifications, letters and the list of active quests.
 */
#include <set>

#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/ManualClock.h"
#include "meta/Register.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// Adding 10 keeps the number at two digits, which completes the twelve digits of the last group:
// Id(0) ends in 10 and Id(31) in 41. Numbers therefore have to lie between 0 and 89.
core::UniqueId Id(int number) {
  return *core::UniqueId::Parse("00000000-0000-0000-0008-0000000000" + std::to_string(10 + number));
}
std::string Quoted(const core::UniqueId& id) {
  return '"' + id.ToString() + '"';
}

class DynamicQuestTest : public testing::Test {
 protected:
  DynamicQuestTest() { RegisterTypes(engine::TypeRegistry::Shared()); }

  // A failed ASSERT leaves only this function, so the calling test goes on with whatever the
  // repository holds. The texts contain marks such as @AccountLevelFilter that aren't valid JSON,
  // so they have to pass through WithTypeIds first.
  static void Load(core::DataRepository& repository, const std::string& text) {
    repository.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                              core::JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(repository.Load(engine::WithTypeIds(text))) << text;
  }
  // Loads these quest slots; each takes the slot types 1 and 2.
  void LoadSettings(const std::vector<std::string>& slots, const std::string& more = "") {
    // The slot at index i gets the id Id(i), so loading a shorter or longer list keeps the
    // identity of the slots at the front. `more` and each slot text are pasted in behind another
    // property and have to begin with a comma.
    std::string text =
        "{\"RatingMaxValue\": 100, \"RatingIncreaseStep\": 20, \"RatingCupCapacity\": 2, "
        "\"AbsoluteRefreshTime\": {\"Hour\": 4}" +
        more + ", \"SlotsList\": [";
    for (size_t i = 0; i < slots.size(); ++i)
      text += (i ? "," : "") + std::string("{\"SlotId\": ") + Quoted(Id(static_cast<int>(i))) +
              ", \"QuestSlotTypeIds\": [1, 2]" + slots[i] + "}";
    Load(settings, text + "]}");
  }
  // Loads a pool for each quest type, with `questCount` quests for slot type 1. Quest q of type t has the id 10 t + q.
  void LoadPools(const std::vector<int>& questTypes, int questCount) {
    // Quest 1 of type 2 becomes Id(21). Slot type 2 gets a collection without quests, so a slot
    // that takes both types can only be filled from slot type 1. No quest types at all give the
    // text "[]", an empty pool.
    std::string text;
    for (const int type : questTypes) {
      text += (text.empty() ? "" : ",") + std::string("{\"Id\": ") + Quoted(Id(type)) +
              ", \"QuestTypeId\": " + std::to_string(type) +
              ", \"QuestCollectionList\": [{\"SlotTypeId\": 2}, {\"SlotTypeId\": 1, \"QuestList\": [";
      for (int q = 0; q < questCount; ++q) text += (q ? "," : "") + ("{\"DataId\": " + Quoted(Id(10 * type + q))) + "}";
      text += "]}]}";
    }
    Load(pool, "[" + text + "]");
  }
  // Each call makes a new draw, so what one renewal passes on to the next is in `quests`. Both
  // steps get the same time, so they agree on which slots are due.
  void Renew(engine::UtcTime now) {
    DynamicQuestDraw draw(settings, pool, quests);
    draw.ActualizeDynamicQuestSlots({}, now);
    draw.ChooseNewQuestsForDynamicQuestSlots(now);
  }
  std::vector<QuestSlot>& Slots() { return quests.DynamicQuestSlots; }

  DynamicQuestsSettingsDataRepository settings;
  DynamicQuestsPoolDataRepository pool;
  AccountQuests quests;
};

const std::string day = ", \"DurationInSeconds\": 86400";

}  // namespace

TEST_F(DynamicQuestTest, SlotsGetOtherTypesOfQuestsThanBefore) {
  // Three slots share three quest types, so each type is in use exactly once. The third slot
  // counts its day from the renewal, the others end at the refresh hour of 4:00.
  LoadSettings({day, day, day + ", \"IsRelativeTime\": true"});
  LoadPools({1, 2, 3}, 2);
  const engine::UtcTime start = engine::UtcTime::FromDate(2026, 12, 22, 5);
  // The draw is random, so one lucky round would prove little. Each round starts with an empty
  // account, because former types would otherwise limit the first draw.
  for (int i = 0; i < 20; ++i) {
    quests = {};
    Renew(start);
    const int32_t first = Slots()[0].CurrentQuestTypeId, second = Slots()[1].CurrentQuestTypeId;
    EXPECT_EQ(std::set({first, second, Slots()[2].CurrentQuestTypeId}).size(), 3);
    // Two slots are due again; the third keeps its type for an hour more.
    Slots()[2].NextRenewTime += engine::Duration::FromHours(3);
    // It is now 5:00 on the 23rd. The first two slots were due at 4:00, while the third was due at
    // 5:00 and has been moved to 8:00.
    Renew(start + engine::Duration::FromHours(24));
    // The first slot can take neither its former type nor the one the third slot still holds,
    // which leaves the type of the second slot. The same holds the other way round, so the two
    // must swap.
    EXPECT_EQ(Slots()[0].CurrentQuestTypeId, second);
    EXPECT_EQ(Slots()[1].CurrentQuestTypeId, first);
  }
}

TEST_F(DynamicQuestTest, PeriodsEndTogetherOrOneByOne) {
  using engine::UtcTime;
  const std::string week = ", \"DurationInSeconds\": 604800";
  // A former end of Min stands for a slot that had no period yet. A day begun at 3:00 ends at 4:00
  // the same morning, one begun at 5:00 ends after 23 hours. The late weekly slot counts from its
  // former end: 8 May plus seven days is 15 May. For the last case that would give 6 May, which is
  // over, so the expected end is 36 hours after 4:00 on 9 May, the last refresh hour before the
  // renewal.
  const struct {
    std::string slot;
    UtcTime formerEnd, now, end;
  } cases[] = {
      {day, UtcTime::Min(), UtcTime::FromDate(2026, 5, 10, 3), UtcTime::FromDate(2026, 5, 10, 4)},
      {day, UtcTime::Min(), UtcTime::FromDate(2026, 5, 10, 5), UtcTime::FromDate(2026, 5, 11, 4)},
      {day + ", \"IsRelativeTime\": true", UtcTime::Min(), UtcTime::FromDate(2026, 5, 10, 5),
       UtcTime::FromDate(2026, 5, 11, 5)},
      // The renewal is two days late.
      {week, UtcTime::FromDate(2026, 5, 8, 4), UtcTime::FromDate(2026, 5, 10, 10), UtcTime::FromDate(2026, 5, 15, 4)},
      {week, UtcTime::FromDate(2026, 5, 8, 4), UtcTime::FromDate(2026, 5, 10, 2), UtcTime::FromDate(2026, 5, 15, 4)},
      // Periods of a day and a half, renewed five days late: the next renewal is never in the past.
      {", \"DurationInSeconds\": 129600", UtcTime::FromDate(2026, 5, 5, 4), UtcTime::FromDate(2026, 5, 10, 3),
       UtcTime::FromDate(2026, 5, 10, 16)},
  };
  LoadPools({1}, 1);
  for (const auto& c : cases) {
    LoadSettings({c.slot});
    quests = {};
    Slots().resize(1);
    // The id has to be the one LoadSettings gives to the first slot. Otherwise the renewal
    // wouldn't take this for an existing slot, and the former end would count for nothing.
    Slots()[0].SlotId = Id(0);
    Slots()[0].NextRenewTime = c.formerEnd;
    Renew(c.now);
    // The index of the case is computed from its address, so `c` has to stay a reference into the
    // array.
    EXPECT_EQ(Slots()[0].NextRenewTime, c.end) << &c - cases;
    EXPECT_EQ(quests.ClosestForcedRenewTime, c.end) << &c - cases;
  }

  // A new slot is renewed together with the existing slot.
  const UtcTime now = UtcTime::FromDate(2026, 5, 10, 5);
  LoadSettings({day + ", \"IsRelativeTime\": true"});
  quests = {};
  Renew(now);
  LoadSettings({day + ", \"IsRelativeTime\": true", day + ", \"IsRelativeTime\": true"});
  // The first slot ends at 5:00 on 11 May. The second one appears at 7:00 on 10 May and would end
  // at 7:00 if it counted a whole day of its own.
  Renew(now + engine::Duration::FromHours(2));
  EXPECT_EQ(Slots()[1].NextRenewTime, now + engine::Duration::FromDays(1));
}

TEST_F(DynamicQuestTest, SlotsComeAndGoWithTheSettings) {
  const engine::UtcTime now = engine::UtcTime::FromDate(2026, 5, 10, 5);
  const std::string locked = day + R"(, "UnlockRequirements": {"$type": @AccountLevelFilter})";
  LoadPools({1}, 1);
  LoadSettings({day, locked});
  Renew(now);
  ASSERT_EQ(Slots().size(), 1);
  // The slot with this id exists already and only now gets a requirement that isn't met. It has to
  // go, rather than stay until its period ends.
  LoadSettings({locked});
  Renew(now);
  EXPECT_TRUE(Slots().empty());

  LoadSettings({day});
  // An empty pool isn't an error: the slot is created all the same and carries the invalid type
  // until there is something to draw.
  LoadPools({}, 0);
  Renew(now);
  EXPECT_EQ(Slots()[0].CurrentQuestTypeId, QuestSlot::kInvalidQuestTypeId);
}

TEST_F(DynamicQuestTest, QuestsThatWereNotDrawnForLongComeFirst) {
  LoadSettings({day});
  LoadPools({1}, 3);
  const core::UniqueId a = Id(10), b = Id(11), c = Id(12);
  auto& ratings = quests.DynamicQuestsConfigurationData.RatingByQuestDataId;
  // Quest a has no rating at all, which ranks it above b with its 0. With a cup for two quests, a
  // and c are drawn from and b is left out.
  ratings = {{b, 0}, {c, 40}};
  Renew(engine::UtcTime::FromDate(2026, 5, 10, 5));
  const core::UniqueId drawn = Slots()[0].CurrentQuestDataId;
  EXPECT_TRUE(drawn == a || drawn == c) << "the cup holds two quests";
  EXPECT_EQ(ratings.At(drawn), 0);
  // Being left out of the cup raises b by one step of 20. Quests in the cup gain nothing: c stays
  // at 40 if a is drawn, and a still has no entry if c is drawn.
  EXPECT_EQ(ratings.At(b), 20);
  if (drawn == a) {
    EXPECT_EQ(ratings.At(c), 40);
  } else {
    EXPECT_FALSE(ratings.Has(a));
  }
}

TEST_F(DynamicQuestTest, RefreshAvoidsRecentQuests) {
  LoadSettings({day + ", \"SlotTypeHistoryCapacity\": 1", day});
  // Slot types 1 and 2 have two quests each. Even if the other slot holds one of them, a quest of
  // the wanted slot type is left, so each refresh below can succeed.
  Load(pool, "[{\"Id\": " + Quoted(Id(1)) + ", \"QuestTypeId\": 1, \"QuestCollectionList\": [{\"SlotTypeId\": 1, " +
                 "\"QuestList\": [{\"DataId\": " + Quoted(Id(11)) + "}, {\"DataId\": " + Quoted(Id(13)) +
                 "}]}, {\"SlotTypeId\": 2, \"QuestList\": [{\"DataId\": " + Quoted(Id(12)) +
                 "}, {\"DataId\": " + Quoted(Id(14)) + "}]}]}]");
  Renew(engine::UtcTime::FromDate(2026, 5, 10, 5));
  QuestSlot& slot = Slots()[0];
  const engine::UtcTime end = slot.NextRenewTime;
  DynamicQuestDraw draw(settings, pool, quests);
  for (int i = 0; i < 10; ++i) {
    // A history of one entry bars just the current slot type, so the slot has to alternate between
    // 1 and 2.
    const int32_t former = slot.QuestSlotTypeId;
    ASSERT_TRUE(draw.RefreshQuest(slot));
    EXPECT_NE(slot.QuestSlotTypeId, former);
  }
  EXPECT_EQ(slot.NextRenewTime, end);
  // The draw was made before this change and still sees it, so it reads the repository at each
  // refresh. With nothing to draw, RefreshQuest reports false.
  LoadPools({}, 0);
  EXPECT_FALSE(draw.RefreshQuest(slot));
}

TEST_F(DynamicQuestTest, ARefreshBringsAQuestThatNoSlotHas) {
  LoadSettings({day, day});
  LoadPools({1, 2}, 2);
  Renew(engine::UtcTime::FromDate(2026, 5, 10, 5));
  DynamicQuestDraw draw(settings, pool, quests);
  // The refreshes take turns between the two slots. Four quests exist and two are held, so two
  // candidates are left each time, and 40 rounds make a chance success unlikely.
  for (size_t i = 0; i < 40; ++i) {
    QuestSlot& slot = Slots()[i % 2];
    const core::UniqueId former = slot.CurrentQuestDataId;
    ASSERT_TRUE(draw.RefreshQuest(slot));
    EXPECT_NE(slot.CurrentQuestDataId, former);
    ASSERT_NE(Slots()[0].CurrentQuestDataId, Slots()[1].CurrentQuestDataId);
  }
}

TEST_F(DynamicQuestTest, AcceptedQuestsGetTheirOwnTargets) {
  QuestDataRepository questData;
  Load(questData, "[{\"Id\": " + Quoted(Id(1)) + R"(, "Stages": [{"ParentStageIndex": -1, "Objectives": [
      {"$type": @GiveItemObjective}, {"$type": @RelativeTimeObjective}]}]}])");
  const QuestPtr quest = QuestFactory::CreateQuestFrom(
      QuestFactory::CreateQuestCompressedInInitialState(questData.GetData(Id(1))), questData);

  QuestDescription description;
  description.RandomTargetProgress = {{.Weight = 0, .Range = {10, 20}}};  // a single range needs no weight
  // An entry of weight 0 is never drawn beside one with a weight, which makes Id(8) the certain
  // result of a random choice.
  description.RandomTargetItem = {{.Weight = 0, .UniqueId = Id(7)}, {.Weight = 1, .UniqueId = Id(8)}};
  description.OverrideRewards.Set(QuestCompletionType::Fully, {{nullptr}, {}});
  QuestSlot slot;
  slot.DurationInSeconds = 86400;
  slot.NextRenewTime = engine::UtcTime::FromDate(2026, 5, 10, 4);
  PrepareAcceptedDynamicQuest(slot, &description, *quest);

  const QuestObjective& give = *quest->GetObjective(0, 0);
  EXPECT_GE(give.TargetProgress(), 10);
  EXPECT_LE(give.TargetProgress(), 20);
  EXPECT_EQ(give.OverriddenTargetId, Id(8));
  EXPECT_TRUE(quest->GetRewardOverride()->At(QuestCompletionType::Fully).Rewards.empty())
      << "an empty reward, because null can't be sent";
  // The cast relies on the order of the objectives in the text above, where the time objective is
  // the second. It gets the period of the slot as its target, one day, and runs out when the slot
  // is renewed. The random progress and item don't apply to it.
  const auto& time = static_cast<const RelativeTimeObjective&>(*quest->GetObjective(0, 1));
  EXPECT_EQ(time.GetTimeLeft(slot.NextRenewTime), 0);
  EXPECT_EQ(time.TargetProgress(), engine::Duration::FromDays(1).Ticks());
  EXPECT_FALSE(time.OverriddenTargetId);
}

// Uses the quests of TestAccount.
TEST(DynamicQuests, FollowEachOtherAndPayTheirRewards) {
  // The calls to QuestManagerUtils below take no time, so the days pass by moving this clock.
  engine::ManualClock clock;
  TestAccount account;
  const auto setLevel = [&](int32_t level) {
    account.Account.UpdateExperience({.Level = level, .NextLevelExperienceGoal = 100});
  };
  const auto context = account.MakeContext();
  AccountQuests& quests = QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_TRUE(quests.DynamicQuestSlots.empty());
  setLevel(40);
  account.Notifications.Notifications.clear();
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  // A copy, because the refreshes below change the list while the test still needs the old ids.
  const QuestStateCompressed first = quests.ActiveQuests[0];
  EXPECT_EQ(account.Notifications.Notifications.size(), 2) << "this level unlocks another new quest, too";

  // The next day brings the other quest, without a notification about the first.
  clock.Advance(engine::Duration::FromHours(23));
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_EQ(quests.ActiveQuests[0].Id, first.Id);
  clock.Advance(engine::Duration::FromHours(1));
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  QuestStateCompressed second = quests.ActiveQuests[0];
  EXPECT_NE(second.DataId, first.DataId);
  EXPECT_EQ(account.Notifications.Notifications.size(), 2);

  second.Stages[0].Objectives[0].Progress = 1;
  // The changed copy plays the part of a progress report. Finishing the quest moves it to the list
  // of waiting rewards. A letter is sent only when the next day begins and the reward is still
  // there.
  QuestManagerUtils::UpdateQuestsProgress(*context, {&second, 1}, true);
  EXPECT_EQ(quests.ReadyToGiveRewardQuests.size(), 1);
  EXPECT_TRUE(quests.ActiveQuests.empty());
  EXPECT_EQ(account.Mailbox.Count(), 0);
  clock.Advance(engine::Duration::FromDays(1));
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_TRUE(quests.ReadyToGiveRewardQuests.empty());
  EXPECT_EQ(account.Mailbox.Count(), 1) << "the letter holds the reward";
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  EXPECT_EQ(quests.ActiveQuests[0].DataId, first.DataId);

  // Without its slots the meta side begins the quests anew.
  quests.DynamicQuestSlots.clear();
  const core::UniqueId third = quests.ActiveQuests[0].Id;
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  EXPECT_NE(quests.ActiveQuests[0].Id, third);

  const core::UniqueId fourth = quests.ActiveQuests[0].Id;
  // Unlike before, the slots stay. They still know the quest of the day, so a refresh doesn't
  // start it again, and RefreshDynamicQuest can find the slot by the id of a quest that is no
  // longer active.
  quests.ActiveQuests.clear();
  QuestManagerUtils::GetAccountQuestsAndRefresh(*context);
  EXPECT_TRUE(quests.ActiveQuests.empty()) << "the quest of the day doesn't begin again";
  const std::optional<QuestStateCompressed> refreshed = QuestManagerUtils::RefreshDynamicQuest(fourth, *context);
  ASSERT_TRUE(refreshed);
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  EXPECT_EQ(quests.ActiveQuests[0].Id, refreshed->Id);
  // The slot now holds the refreshed quest, so the old id leads nowhere and a repeated request
  // changes nothing.
  EXPECT_FALSE(QuestManagerUtils::RefreshDynamicQuest(fourth, *context));
}

}  // namespace meta
