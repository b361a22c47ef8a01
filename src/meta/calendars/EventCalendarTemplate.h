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
#include "items/model/IItemsFilter.h"

// The design data of event calendars. A calendar is a list of events, usually one for each day; players know it as a
// battle pass. Each event has a quest. A player who finishes the quest on the event's day can take the event's rewards:
// the free ones, and the premium ones if the premium part was bought.
namespace meta {

struct QuestDescription;

enum class EventCalendarRewardType : int32_t { Free = 0, Premium = 1 };
void Describe(engine::TypeBuilder<EventCalendarRewardType>& t);

// When the calendars of a template begin. Days are counted in the local time of each player.
class IStartDate {
 public:
  ENGINE_INTERFACE(IStartDate)
  // Whether accounts can get the calendar. `utcNow` is real UTC.
  virtual bool IsReadyForInitialization(engine::UtcTime utcNow) const = 0;
  // The time since the first day; negative before. Both times are in the calendar's time: UTC plus the player's offset.
  virtual engine::Duration DaysAfterStart(engine::UtcTime initializedAtUtc, engine::UtcTime now) const = 0;
};

// All calendars begin on the same date.
class AbsoluteStartDate final : public IStartDate {
 public:
  ENGINE_TYPE(AbsoluteStartDate)
  AbsoluteStartDate();

  engine::UtcTime StartAtUtc;  // today's midnight when the data has none

  bool IsReadyForInitialization(engine::UtcTime utcNow) const override { return StartAtUtc <= utcNow; }
  engine::Duration DaysAfterStart(engine::UtcTime, engine::UtcTime now) const override { return now - StartAtUtc; }
};

// Each calendar begins some time after the account got it.
class RelativeStartDate final : public IStartDate {
 public:
  ENGINE_TYPE(RelativeStartDate)
  engine::Duration StartAfter = engine::Duration::Max();  // never; also read for a zero, which files leave out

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

  // Accepts the account's items while the event is active. Null: the event is active on its day.
  items::ItemsFilterPtr ActiveFiler;
  std::shared_ptr<const meta::QuestDescription> QuestDescription;
  EventRewards Rewards;
};

struct EventCalendarTemplate {
  ENGINE_RECORD(EventCalendarTemplate)
  enum class Type : int32_t { Daily = 0 };

  // The requirement for taking rewards of a type.
  struct RewardUnlockRequirement {
    ENGINE_RECORD(RewardUnlockRequirement)
    bool RequirePurchase = false;
    EventCalendarRewardType RewardType = EventCalendarRewardType::Free;
    items::ItemsFilterPtr Filter;  // for the account's items; an EventCalendarPaidFilter for premium rewards
  };

  EventCalendarTemplate();

  core::UniqueId Id;
  std::string EditorName;  // for designers
  int32_t BattlePassId = 0;
  core::UniqueId PurchaseItemTemplateId;  // the product that unlocks the premium part
  std::shared_ptr<const IStartDate> StartDate;
  items::ItemsFilterPtr UnlockRequirement;  // for the account's items, before the calendar begins
  items::LetterDescription RewardLetterDescription;
  Type ProgressionType = Type::Daily;
  std::vector<RewardUnlockRequirement> RewardUnlockRequirements;
  std::vector<EventTemplate> EventTemplates;

  const core::UniqueId& GetId() const { return Id; }
  bool IsReadyForInitialization(engine::UtcTime utcNow) const;  // real UTC
  // Whether the calendar has begun for that account. Both times are in the calendar's time.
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
