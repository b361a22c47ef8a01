/*
 * Fills an account's dynamic quest slots and swaps single quests on request. Slots are first
 * matched with the settings; then the due ones get a quest type, a slot type, a quest and a renew
 * time. The quest is drawn by ratings stored with the account: a drawn quest falls to zero and
 * climbs back while it is passed over. A swap ends in the same draw, but only over quests that no
 * slot holds, and keeps the renew time. Accepted quests get their targets, rewards and time limit
 * here too.
 */
#include "meta/quests/daily/DynamicQuestDraw.h"

#include <algorithm>

#include "core/random/Selectors.h"
#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "items/model/Requirement.h"
#include "meta/quests/Quest.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/state/AccountQuests.h"

namespace meta {

namespace {

const engine::Logger kLog = engine::Logger::Get("QuestManagerUtils");

template <class T>
const T& PickOne(const std::vector<T>& values) {
  return values[static_cast<size_t>(core::RandomUtils::Next(static_cast<int32_t>(values.size())))];
}

bool Contains(const auto& values, int32_t value) {
  return std::ranges::find(values, value) != values.end();
}

float DrawFloat() {
  return static_cast<float>(core::RandomUtils::NextDouble());
}

// Returns a random entry by weight, or null when the list is empty.
template <class T>
const T* DrawByWeight(const std::vector<T>& entries) {
  core::IndexByWeightSelector selector;
  for (const T& entry : entries) selector.Add(entry.Weight);
  const int32_t index = entries.empty() ? -1 : selector.GetIndex(DrawFloat());
  return index < 0 ? nullptr : &entries[static_cast<size_t>(index)];
}

}  // namespace

// --- Slots

void DynamicQuestDraw::ActualizeDynamicQuestSlots(std::span<items::Item* const> accountItems, engine::UtcTime now) {
  std::vector<QuestSlot>& slots = _accountQuests.DynamicQuestSlots;
  std::erase_if(slots, [&](const QuestSlot& slot) {
    const QuestSlotSettingsData* settings = _settings.TryGetQuestSlotSettings(slot.SlotId);
    return slot.NextRenewTime >= now && !(settings && items::IsMet(settings->UnlockRequirements, accountItems));
  });
  for (const QuestSlotSettingsData& settings : _settings.GetData().SlotsList) {
    auto slot = std::ranges::find(slots, settings.SlotId, &QuestSlot::SlotId);
    if (slot == slots.end()) {
      if (!items::IsMet(settings.UnlockRequirements, accountItems)) continue;
      // Growing the vector invalidates iterators, so the one returned for the new element is used
      // from here on.
      slot = slots.emplace(slots.end());
    }
    slot->ApplySettings(settings);
  }
}

// --- Quests

// Returns new quest types for the slots that are due, in the order of the slots. There may be fewer types than slots.
std::vector<int32_t> DynamicQuestDraw::DrawQuestTypeIds(engine::UtcTime now) const {
  std::vector<int32_t> unused = _pool.GetAllNonEmptyQuestTypeIds();
  if (unused.size() < 2) return unused;
  std::vector<int32_t> outgoing, drawn;
  // Types of running slots are taken out; those of due slots stay available but are passed on as
  // outgoing. With types 1, 2 and 3, a running slot on 1 and a due slot on 2, the assigner gets
  // {2, 3} and {2}.
  for (const QuestSlot& slot : _accountQuests.DynamicQuestSlots) {
    if (slot.IsDue(now)) {
      outgoing.push_back(slot.CurrentQuestTypeId);
    } else if (const auto used = std::ranges::find(unused, slot.CurrentQuestTypeId); used != unused.end()) {
      unused.erase(used);
    }
  }
  if (!core::UniqueValuesAssigner<int32_t>::Execute(unused, outgoing, drawn))
    drawn.insert(drawn.end(), unused.begin(), unused.end());
  return drawn;
}

// Walks the slots in list order and renews each before looking at the next. That order counts: a
// quest just drawn already has rating zero for the next slot, and a renew time just set can be
// taken over by a later new slot of the same duration.
void DynamicQuestDraw::ChooseNewQuestsForDynamicQuestSlots(engine::UtcTime now) {
  const std::vector<int32_t> all = _pool.GetAllNonEmptyQuestTypeIds();
  const std::vector<int32_t> available = DrawQuestTypeIds(now);
  auto next = available.begin();
  _accountQuests.ClosestForcedRenewTime = engine::UtcTime::Max();
  for (QuestSlot& slot : _accountQuests.DynamicQuestSlots) {
    if (slot.IsDue(now)) {
      slot.CurrentQuestId = core::UniqueId::Empty;
      // Takes the drawn types one by one. Once they run out, types may repeat: with two drawn
      // types and three due slots, the third gets a random one out of all.
      slot.CurrentQuestTypeId = next != available.end() ? *next++
                                : all.empty()           ? QuestSlot::kInvalidQuestTypeId
                                                        : PickOne(all);
      if (slot.SlotTypeHistory) slot.SlotTypeHistory->clear();
      const std::vector<int32_t> slotTypes =
          _pool.GetAllNonEmptySlotTypesForQuestTypeId(slot.CurrentQuestTypeId, &slot.QuestSlotTypeIds);
      // Such a slot keeps its old renew time and isn't counted in the closest one.
      if (slotTypes.empty()) continue;
      slot.QuestSlotTypeId = PickOne(slotTypes);
      ActualizeDynamicQuestDataId(slot, GetQuestDataIds(slot.CurrentQuestTypeId, slot.QuestSlotTypeId));
      slot.NextRenewTime = GetNextRenewTime(slot, now);
    }
    _accountQuests.ClosestForcedRenewTime = std::min(_accountQuests.ClosestForcedRenewTime, slot.NextRenewTime);
  }
}

// --- Exchange of a quest for another one

std::vector<core::UniqueId> DynamicQuestDraw::GetUnusedQuestDataIds(int32_t questTypeId, int32_t slotTypeId) const {
  std::vector<core::UniqueId> questDataIds = GetQuestDataIds(questTypeId, slotTypeId);
  std::erase_if(questDataIds, [this](const core::UniqueId& questDataId) {
    return std::ranges::find(_accountQuests.DynamicQuestSlots, questDataId, &QuestSlot::CurrentQuestDataId) !=
           _accountQuests.DynamicQuestSlots.end();
  });
  return questDataIds;
}

std::vector<int32_t> DynamicQuestDraw::GetSlotTypeIdsToRefresh(const QuestSlot& slot, int32_t questTypeId) const {
  std::vector<int32_t> slotTypeIds = _pool.GetAllNonEmptySlotTypesForQuestTypeId(questTypeId, &slot.QuestSlotTypeIds);
  std::erase_if(slotTypeIds,
                [&](int32_t slotTypeId) { return GetUnusedQuestDataIds(questTypeId, slotTypeId).empty(); });
  return slotTypeIds;
}

std::vector<int32_t> DynamicQuestDraw::GetQuestTypeIdsToRefresh(const QuestSlot& slot) const {
  std::vector<int32_t> questTypeIds = _pool.GetAllNonEmptyQuestTypeIds();
  // Keeps a quest type only if one of its slot types still has a free quest. This is why the later
  // picks in RefreshQuest find non-empty lists.
  std::erase_if(questTypeIds, [&](int32_t questTypeId) { return GetSlotTypeIdsToRefresh(slot, questTypeId).empty(); });
  return questTypeIds;
}

bool DynamicQuestDraw::RefreshQuest(QuestSlot& slot) {
  const std::vector<int32_t> all = GetQuestTypeIdsToRefresh(slot);
  // Up to here nothing has changed, so on false the slot is as it was.
  if (all.empty()) return false;
  std::vector<int32_t> unused = all;
  std::erase_if(unused, [this](int32_t questTypeId) {
    return std::ranges::find(_accountQuests.DynamicQuestSlots, questTypeId, &QuestSlot::CurrentQuestTypeId) !=
           _accountQuests.DynamicQuestSlots.end();
  });
  const int32_t questTypeId = PickOne(unused.empty() ? all : unused);
  const std::vector<int32_t> slotTypes = GetSlotTypeIdsToRefresh(slot, questTypeId);

  std::vector<int32_t> newSlotTypes = slotTypes;
  if (slot.SlotTypeHistory) {
    std::vector<int32_t>& history = *slot.SlotTypeHistory;
    while (static_cast<int32_t>(history.size()) >= slot.SlotTypeHistoryCapacity) history.erase(history.begin());
    // The slot type about to be replaced joins the history first, so it is avoided as well. With
    // slot types 1, 2 and 3, a history that now holds 1 and 2 leaves only 3.
    history.push_back(slot.QuestSlotTypeId);
    std::erase_if(newSlotTypes, [&](int32_t slotType) { return Contains(history, slotType); });
  }
  // When the history covers every possible slot type, repeating one is allowed.
  slot.QuestSlotTypeId = PickOne(newSlotTypes.empty() ? slotTypes : newSlotTypes);
  slot.CurrentQuestTypeId = questTypeId;
  // Needs the new slot type, set above, while CurrentQuestDataId still holds the old quest, which
  // keeps that quest out of the draw.
  ActualizeDynamicQuestDataId(slot, GetUnusedQuestDataIds(questTypeId, slot.QuestSlotTypeId));
  return true;
}

// --- The draw by ratings

std::vector<core::UniqueId> DynamicQuestDraw::GetQuestDataIds(int32_t questTypeId, int32_t slotTypeId) const {
  // Neither lookup is checked for a miss. Callers pass only types that the pool has listed as
  // non-empty, and any new caller has to do the same.
  const DynamicQuestsPoolData& pool = *_pool.TryGetPoolDataFroQuestTypeId(questTypeId);
  const auto collection = std::ranges::find_if(pool.QuestCollectionList, [&](const QuestCollection& candidate) {
    return candidate.SlotTypeId == slotTypeId && !candidate.QuestList.empty();
  });
  std::vector<core::UniqueId> questDataIds;
  for (const QuestDescription& description : collection->QuestList) questDataIds.push_back(description.DataId);
  return questDataIds;
}

// Raises the rating of candidates outside the selector's cup, sets the drawn one to zero, and
// leaves the rest of the cup unchanged. With a maximum of 100 and a step of 30, a quest at 80
// outside the cup goes to 100, not 110. The list must not be empty, as one quest has to be
// selected.
void DynamicQuestDraw::ActualizeDynamicQuestDataId(QuestSlot& slot, const std::vector<core::UniqueId>& questDataIds) {
  const DynamicQuestsSettingsData& settings = _settings.GetData();
  engine::OrderedMap<core::UniqueId, int32_t>& ratings =
      _accountQuests.DynamicQuestsConfigurationData.RatingByQuestDataId;
  engine::OrderedMap<core::UniqueId, int32_t> candidates;
  for (const core::UniqueId& questDataId : questDataIds) {
    const int32_t* rating = ratings.Find(questDataId);
    // A quest without a rating starts at the maximum, ahead of those drawn lately.
    candidates.Set(questDataId, rating ? *rating : settings.RatingMaxValue);
  }
  core::KeyByRatingSelector<core::UniqueId> selector(static_cast<size_t>(std::max(settings.RatingCupCapacity, 1)));
  slot.CurrentQuestDataId = selector.Select(candidates);
  for (const auto& [questDataId, rating] : candidates)
    if (std::ranges::find(selector.CurrentCup(), questDataId) == selector.CurrentCup().end())
      ratings.Set(questDataId, std::min(rating + settings.RatingIncreaseStep, settings.RatingMaxValue));
  ratings.Set(slot.CurrentQuestDataId, 0);
  kLog.Info("Selected new dynamic quest (questSlot=({questSlot})).", slot);
}

engine::UtcTime DynamicQuestDraw::GetNextRenewTime(const QuestSlot& slot, engine::UtcTime now) const {
  using engine::Duration;
  // A new slot is renewed together with other slots of the same duration.
  if (slot.IsNew())
    for (const QuestSlot& other : _accountQuests.DynamicQuestSlots)
      if (other.DurationInSeconds == slot.DurationInSeconds && !other.IsDue(now)) return other.NextRenewTime;

  const Duration duration = Duration::FromSeconds(static_cast<double>(slot.DurationInSeconds));
  if (slot.IsRelativeTime) return now + duration;
  const engine::UtcTime refreshTime = now.Date() + _settings.GetData().AbsoluteRefreshTime.GetTime();
  const bool isBefore = now < refreshTime;
  // Short periods end at the next refresh time, whatever their length: with a refresh at 06:00, a
  // six-hour slot renewed at 05:00 ends an hour later, one renewed at 07:00 ends the next day.
  if (duration <= Duration::FromDays(1)) return isBefore ? refreshTime : refreshTime + Duration::FromDays(1);
  // Periods of several days: an account that comes late gets only the rest of the period.
  const double days = duration.Days() - (isBefore ? 1 : 0);
  // Days missed since the last renew time are taken off, modulo the period. Seven days, renewed
  // nine days late and after today's refresh time: 9 % 7 is 2, so the period ends five days after
  // today's refresh time.
  const int64_t daysLate = engine::TruncToInt64((now - slot.NextRenewTime).Days());
  // At least one, as a remainder by zero is undefined: a period of 1.5 days before the refresh
  // time leaves 0.5, which truncates to 0.
  const int64_t wholeDays = std::max<int64_t>(engine::TruncToInt64(days), 1);
  return refreshTime + Duration::FromDays(days - static_cast<double>(daysLate % wholeDays));
}

// --- Accepted quests

static void OverrideRewards(QuestRewardByCompletionType rewards, Quest& quest) {
  for (auto& [completionType, reward] : rewards)
    if (std::erase(reward.Rewards, nullptr) > 0)  // null rewards couldn't be sent to a battle server
      kLog.Error("Quest has empty rewards (QuestDataId={QuestDataId})", quest.DataId());
  quest.SetOverrideRewards(std::move(rewards));
}

void PrepareAcceptedDynamicQuest(const QuestSlot& slot, const QuestDescription* description, Quest& quest) {
  if (description && !description->OverrideRewards.IsEmpty()) OverrideRewards(description->OverrideRewards, quest);
  const engine::Duration duration = engine::Duration::FromSeconds(static_cast<double>(slot.DurationInSeconds));
  const QuestObjective* changed = nullptr;
  for (const auto& stage : quest.Stages) {
    for (int32_t i = 0; i < stage->GetObjectivesCount(); ++i) {
      QuestObjective& objective = *stage->GetObjective(i);
      if (auto* time = engine::As<RelativeTimeObjective>(&objective)) {
        // Counts from the start of the slot's period, not from the acceptance. A 24-hour slot that
        // ends at 18:00 started at 18:00 the day before, so accepting at noon leaves six hours.
        time->UpdateStartTime(slot.NextRenewTime - duration);
        time->OverriddenTargetProgress = duration.Ticks();
        continue;
      }
      if (!description) continue;
      // Each objective gets its own draws from the same lists. The target is cut to a whole
      // number: 10 to 20 at a draw of 0.57 gives 15.7, stored as 15.
      if (const WeightedRange* range = DrawByWeight(description->RandomTargetProgress))
        objective.OverriddenTargetProgress = engine::TruncToInt64(range->Range.Lerp01(DrawFloat()));
      if (const WeightedUniqueId* target = DrawByWeight(description->RandomTargetItem))
        objective.OverriddenTargetId = target->UniqueId;
      if (objective.HasOverrides()) changed = &objective;
    }
  }
  if (changed)
    kLog.Info(
        "Override target parameters for accepted quest (QuestId={QuestId};QuestDataId={QuestDataId};"
        "OverridenProgress={OverridenProgress};OverridenTargetId={OverridenTargetId};"
        "OverrideRewardsCount={OverrideRewardsCount})",
        quest.Id, quest.DataId(), changed->OverriddenTargetProgress, changed->OverriddenTargetId,
        description->OverrideRewards.Count());
}

}  // namespace meta
