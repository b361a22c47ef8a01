#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/model/IItemsFilter.h"

// Filters that check a calendar of an account. They accept only the shelter module that contains the calendars.
namespace meta {

struct EventCalendarTemplate;

// Whether the calendar is within a range of days after its start. Made by code, never read from data.
class DynamicDailyEventFilter final : public items::IItemsFilter {
 public:
  ENGINE_TYPE(DynamicDailyEventFilter)
  // The template has to outlive the filter. `now` is in the calendar's time. The first day is 0.
  DynamicDailyEventFilter(const EventCalendarTemplate& eventCalendarTemplate, int32_t day, engine::UtcTime now);
  // Accepts times from `min` on and before `max`, counted from the calendar's start.
  DynamicDailyEventFilter(const EventCalendarTemplate& eventCalendarTemplate, engine::Duration min,
                          engine::Duration max, engine::UtcTime now)
      : _template(eventCalendarTemplate), _min(min), _max(max), _utcNow(now) {}

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const items::Item& item) const override;

 private:
  const EventCalendarTemplate& _template;
  const engine::Duration _min;
  const engine::Duration _max;
  const engine::UtcTime _utcNow;
};

// Whether the player has bought the calendar's premium part.
class EventCalendarPaidFilter final : public items::IItemsFilter {
 public:
  ENGINE_TYPE(EventCalendarPaidFilter)
  EventCalendarPaidFilter() = default;
  explicit EventCalendarPaidFilter(const core::UniqueId& eventCalendarTemplateId)
      : _eventCalendarTemplateId(eventCalendarTemplateId) {}

  using IItemsFilter::IsCompatible;
  bool IsCompatible(const items::Item& item) const override;

 private:
  core::UniqueId _eventCalendarTemplateId;
};

}  // namespace meta
