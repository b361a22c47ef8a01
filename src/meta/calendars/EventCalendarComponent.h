#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/model/AbstractItemComponent.h"
#include "meta/calendars/EventCalendarTemplate.h"

namespace items {
class Item;
}

// An account's calendars are items, which lie in one module of its shelter. So they are saved, sent and brought up to
// date as all items are.
namespace meta {

enum class EventCalendarState : int32_t { Initialized = 0, Active = 1, Completed = 2 };
void Describe(engine::TypeBuilder<EventCalendarState>& t);

// What a calendar is about, in one record: so it is stored and sent, but never to battle servers.
struct EventCalendarComponentCompressed {
  ENGINE_RECORD(EventCalendarComponentCompressed)

  // Copies of what the template says. Those of the premium part stay as they were when it was bought.
  struct Reward {
    ENGINE_RECORD(Reward)
    core::UniqueId PurchaseItemTemplateId;
    std::vector<EventCalendarTemplate::RewardUnlockRequirement> RewardUnlockRequirements;
  };

  struct Event {
    ENGINE_RECORD(Event)
    enum class State : int32_t {
      Initialized = 0,
      Active = 1,
      ActiveAndRewardTook = 2,
      RewardTook = 3,
      Failed = 4,       // its day is over, and its quest wasn't finished
      RewardMissed = 5  // the quest was, but nobody took the reward
    };

    core::UniqueId ActivatedQuestId;
    std::shared_ptr<const meta::QuestDescription> QuestDescription;  // null before the first day
    State EventState = State::Initialized;
    EventRewards Rewards;
    std::vector<EventCalendarRewardType> TookRewardTypes;

    bool IsCurrent() const { return EventState == State::Active || EventState == State::ActiveAndRewardTook; }
  };

  bool Purchased = false;
  Reward CalendarReward;
  EventCalendarState CalendarState = EventCalendarState::Initialized;
  // In the calendar's own time: UTC plus the player's offset when he got it.
  engine::UtcTime InitializedAtUtc;
  engine::Duration InitializedLocalDateTimeDelta;
  core::UniqueId TemplateId;
  std::vector<Event> Events;  // one for each of the template's. None before the first day
  int32_t BattlePassId = 0;
};
void Describe(engine::TypeBuilder<EventCalendarComponentCompressed::Event::State>& t);

// One calendar of an account. EventCalendarManager leads it through its days.
class EventCalendarComponent final : public items::AbstractItemComponent, public EventCalendarComponentCompressed {
 public:
  ENGINE_TYPE(EventCalendarComponent)

  void InitializeCalendar(const core::UniqueId& templateId, engine::UtcTime utcNow,
                          engine::Duration localDateTimeDelta);
  engine::UtcTime ToCalendarTime(engine::UtcTime utcNow) const { return utcNow + InitializedLocalDateTimeDelta; }
  std::vector<core::UniqueId> GetActiveQuestIds() const;

  std::unique_ptr<AbstractItemComponent> Clone() const override;
  void CreateDto(items::ItemDtoAdditionalDataContainer& data) const override;
  void ApplyDto(const items::ItemDtoAdditionalDataContainer& data) override;
};

struct EventCalendarsModuleComponentData {
  ENGINE_RECORD(EventCalendarsModuleComponentData)
  core::UniqueId EventCalendarItemTemplateId;  // of new calendars
};

// The module of the shelter that holds the calendars.
class EventCalendarsModuleComponent final
    : public items::DataComponent<EventCalendarsModuleComponent, EventCalendarsModuleComponentData> {
 public:
  ENGINE_TYPE(EventCalendarsModuleComponent)
  using DataComponent::DataComponent;

  const core::UniqueId& EventCalendarItemTemplateId() const { return _data->EventCalendarItemTemplateId; }
};

// The first calendar of that template in the module. Null without one, and for all items that aren't that module.
EventCalendarComponent* FindEventCalendar(const items::Item& module, const core::UniqueId& templateId);

}  // namespace meta
