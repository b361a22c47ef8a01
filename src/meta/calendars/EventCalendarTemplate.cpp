/*
 * Decides when an event calendar can be handed to an account and when it has begun for that
 * account, and lists the fields of the calendar data for the type system. Both questions go to the
 * template's start date object, which is chosen per template, so the calendar code never needs to
 * know which kind of start it has. The constructors supply defaults that hold until the data
 * replaces them.
 */
#include "meta/calendars/EventCalendarTemplate.h"

#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/Requirement.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"

namespace meta {

using engine::Duration;
using engine::UtcTime;

// Cutting off the time of day makes the date lie in the past at once: built at 15:30, it holds
// 00:00 and already counts as ready.
AbsoluteStartDate::AbsoluteStartDate() : StartAtUtc(core::DateTimeUtils::UtcNow().Date()) {}
EventTemplate::EventTemplate() : QuestDescription(std::make_shared<meta::QuestDescription>()) {}
// Without a start date in the data, a calendar is neither handed out nor active.
EventCalendarTemplate::EventCalendarTemplate() : StartDate(std::make_shared<DisabledStartDate>()) {}

bool EventCalendarTemplate::IsReadyForInitialization(UtcTime utcNow) const {
  return !EventTemplates.empty() && StartDate && StartDate->IsReadyForInitialization(utcNow);
}

bool EventCalendarTemplate::IsActive(UtcTime initializedAtUtc, UtcTime now,
                                     std::span<items::Item* const> accountItems) const {
  // A difference of zero counts as begun. With StartAfter at one day and initialization at 10:00,
  // the next day gives minus one hour at 09:00 and zero at 10:00, so only the latter passes.
  if (EventTemplates.empty() || !StartDate || StartDate->DaysAfterStart(initializedAtUtc, now) < Duration())
    return false;
  return items::IsMet(UnlockRequirement, accountItems);
}

void Describe(engine::TypeBuilder<EventCalendarRewardType>& t) {
  t.Value("Free", EventCalendarRewardType::Free).Value("Premium", EventCalendarRewardType::Premium);
}
void Describe(engine::TypeBuilder<EventCalendarTemplate::Type>& t) {
  t.Value("Daily", EventCalendarTemplate::Type::Daily);
}

void AbsoluteStartDate::Describe(engine::TypeBuilder<AbsoluteStartDate>& t) {
  t.TypeId("AbsoluteStartDate").Implements<IStartDate>();
  t.Field("StartAtUtc", &AbsoluteStartDate::StartAtUtc);
}
void RelativeStartDate::Describe(engine::TypeBuilder<RelativeStartDate>& t) {
  t.TypeId("RelativeStartDate").Implements<IStartDate>();
  t.Field("StartAfter", &RelativeStartDate::StartAfter);
}
void DisabledStartDate::Describe(engine::TypeBuilder<DisabledStartDate>& t) {
  // No fields, since both answers are constants.
  t.TypeId("DisabledStartDate").Implements<IStartDate>();
}

void EventRewardTemplate::Describe(engine::TypeBuilder<EventRewardTemplate>& t) {
  t.Field("Rewards", &EventRewardTemplate::Rewards);
}
void EventTemplate::Describe(engine::TypeBuilder<EventTemplate>& t) {
  t.Field("ActiveFiler", &EventTemplate::ActiveFiler);
  t.Field("QuestDescription", &EventTemplate::QuestDescription);
  t.Field("Rewards", &EventTemplate::Rewards);
}
void EventCalendarTemplate::RewardUnlockRequirement::Describe(engine::TypeBuilder<RewardUnlockRequirement>& t) {
  t.Field("RequirePurchase", &RewardUnlockRequirement::RequirePurchase);
  t.Field("RewardType", &RewardUnlockRequirement::RewardType);
  t.Field("Filter", &RewardUnlockRequirement::Filter);
}
void EventCalendarTemplate::Describe(engine::TypeBuilder<EventCalendarTemplate>& t) {
  t.Field("Id", &EventCalendarTemplate::Id);
  t.Field("EditorName", &EventCalendarTemplate::EditorName);
  t.Field("BattlePassId", &EventCalendarTemplate::BattlePassId);
  t.Field("PurchaseItemTemplateId", &EventCalendarTemplate::PurchaseItemTemplateId);
  t.Field("StartDate", &EventCalendarTemplate::StartDate);
  t.Field("UnlockRequirement", &EventCalendarTemplate::UnlockRequirement);
  t.Field("RewardLetterDescription", &EventCalendarTemplate::RewardLetterDescription);
  t.Field("ProgressionType", &EventCalendarTemplate::ProgressionType);
  t.Field("RewardUnlockRequirements", &EventCalendarTemplate::RewardUnlockRequirements);
  t.Field("EventTemplates", &EventCalendarTemplate::EventTemplates);
}

}  // namespace meta
