/*
 * Checks a calendar by way of the shelter module that holds it: one filter compares the time since
 * the start with a range, the other reads whether the premium part was bought. Both look the
 * calendar up on each call, so they see its present state, and reject an item in which they don't
 * find it.
 */
#include "meta/calendars/EventCalendarFilters.h"

#include "engine/types/TypeBuilder.h"
#include "meta/calendars/EventCalendarComponent.h"

namespace meta {

using engine::Duration;

// Day 2 accepts times from 2 days on and before 3 days, so neighbouring days neither overlap nor
// leave a gap.
DynamicDailyEventFilter::DynamicDailyEventFilter(const EventCalendarTemplate& eventCalendarTemplate, int32_t day,
                                                 engine::UtcTime now)
    : DynamicDailyEventFilter(eventCalendarTemplate, Duration::FromDays(day), Duration::FromDays(day + 1.0), now) {}

bool DynamicDailyEventFilter::IsCompatible(const items::Item& item) const {
  const EventCalendarComponent* calendar = FindEventCalendar(item, _template.Id);
  // Days can't be counted without a start date, so such a template matches on no day.
  if (!calendar || !_template.StartDate) return false;
  const Duration sinceStart = _template.StartDate->DaysAfterStart(calendar->InitializedAtUtc, _utcNow);
  return _min <= sinceStart && sinceStart < _max;
}

bool EventCalendarPaidFilter::IsCompatible(const items::Item& item) const {
  const EventCalendarComponent* calendar = FindEventCalendar(item, _eventCalendarTemplateId);
  return calendar && calendar->Purchased;
}

void DynamicDailyEventFilter::Describe(engine::TypeBuilder<DynamicDailyEventFilter>& t) {
  t.Implements<items::IItemsFilter>();
}
void EventCalendarPaidFilter::Describe(engine::TypeBuilder<EventCalendarPaidFilter>& t) {
  t.TypeId("EventCalendarPaidFilter").Implements<items::IItemsFilter>();
  t.Field("_eventCalendarTemplateId", &EventCalendarPaidFilter::_eventCalendarTemplateId);
}

}  // namespace meta
