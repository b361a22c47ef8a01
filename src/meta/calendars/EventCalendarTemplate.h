#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "items/data/LetterDescription.h"
#include "items/data/RewardData.h"
#include "items/filters/IItemsFilter.h"

// Event calendars as they are designed. A calendar is a row of events, as a rule one for each day; players know it as a
// battle pass. Each event has a quest, and who finishes it while it is the event's day may take the event's rewards:
// the free ones, and the premium ones once the calendar was bought.
namespace meta {

struct QuestDescription;

enum class EventCalendarRewardType : int32_t { Free = 0, Premium = 1 };
void Describe(engine::TypeBuilder<EventCalendarRewardType>& t);

// When the calendars of a template begin. The days are counted in each player's own local time.
class IStartDate {
 public:
  ENGINE_INTERFACE(IStartDate)
  // Whether accounts may get the calendar. `utcNow` is true UTC.
  virtual bool IsReadyForInitialization(engine::UtcTime utcNow) const = 0;
  // Negative before the first day. Both times are the calendar's: UTC plus its offset.
  virtual engine::Duration DaysAfterStart(engine::UtcTime initializedAtUtc, engine::UtcTime now) const = 0;
};

// On that date for everybody.
class AbsoluteStartDate final : public IStartDate {
 public:
  ENGINE_TYPE(AbsoluteStartDate)
  AbsoluteStartDate();

  engine::UtcTime StartAtUtc;  // today's midnight when the data has none

  bool IsReadyForInitialization(engine::UtcTime utcNow) const override { return StartAtUtc <= utcNow; }
  engine::Duration DaysAfterStart(engine::UtcTime, engine::UtcTime now) const override { return now - StartAtUtc; }
};

// So long after the account got the calendar.
class RelativeStartDate final : public IStartDate {
 public:
  ENGINE_TYPE(RelativeStartDate)
  engine::Duration StartAfter = engine::Duration::Max();  // never; also what a zero in the data amounts to

  bool IsReadyForInitialization(engine::UtcTime) const override { return true; }
  engine::Duration DaysAfterStart(engine::UtcTime initializedAtUtc, engine::UtcTime now) const override {
    return now - initializedAtUtc - StartAfter;
  }
};

class DisabledStartDate final : public IStartDate {
 public:
  ENGINE_TYPE(DisabledStartDate)
  bool IsReadyForInitialization(engine::UtcTime) const override { return false; }
  engine::Duration DaysAfterStart(engine::UtcTime, engine::UtcTime) const override { return engine::Duration::Min(); }
};

struct EventRewardTemplate {
  ENGINE_RECORD(EventRewardTemplate)
  std::vector<items::RewardDataPtr> Rewards;
};
using EventRewards = engine::OrderedMap<EventCalendarRewardType, EventRewardTemplate>;

struct EventTemplate {
  ENGINE_RECORD(EventTemplate)
  EventTemplate();

  // Accepts the account's items while it is the event's time. Null for the event's day.
  items::ItemsFilterPtr ActiveFiler;
  std::shared_ptr<const meta::QuestDescription> QuestDescription;
  EventRewards Rewards;
};

struct EventCalendarTemplate {
  ENGINE_RECORD(EventCalendarTemplate)
  enum class Type : int32_t { Daily = 0 };

  // Who may take the rewards of a type.
  struct RewardUnlockRequirement {
    ENGINE_RECORD(RewardUnlockRequirement)
    bool RequirePurchase = false;
    EventCalendarRewardType RewardType = EventCalendarRewardType::Free;
    items::ItemsFilterPtr Filter;  // asked of the account's items; an EventCalendarPaidFilter for premium ones
  };

  EventCalendarTemplate();

  core::UniqueId Id;
  std::string EditorName;  // for designers
  int32_t BattlePassId = 0;
  core::UniqueId PurchaseItemTemplateId;  // the product that is the premium part
  std::shared_ptr<const IStartDate> StartDate;
  items::ItemsFilterPtr UnlockRequirement;  // asked of the account's items before the calendar begins
  items::LetterDescription RewardLetterDescription;
  Type ProgressionType = Type::Daily;
  std::vector<RewardUnlockRequirement> RewardUnlockRequirements;
  std::vector<EventTemplate> EventTemplates;

  const core::UniqueId& GetId() const { return Id; }
  bool IsReadyForInitialization(engine::UtcTime utcNow) const;  // true UTC
  // Whether a calendar has begun for that account. Both times are the calendar's.
  bool IsActive(engine::UtcTime initializedAtUtc, engine::UtcTime now,
                std::span<items::Item* const> accountItems) const;
};
void Describe(engine::TypeBuilder<EventCalendarTemplate::Type>& t);

using IEventCalendarTemplateRepository = core::IMultiObjectDataRepository<EventCalendarTemplate, core::UniqueId>;
class EventCalendarTemplateRepository final
    : public core::MultiObjectDataRepository<EventCalendarTemplate, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "event_calendar_templates.json"; }
};

}  // namespace meta
