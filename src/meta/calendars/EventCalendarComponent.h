#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "items/model/AbstractItemComponent.h"
#include "meta/calendars/EventCalendarTemplate.h"

namespace items {
class Item;
}

// An account's event calendars are items in a module of its shelter. So they are saved, sent and updated in the same
// way as all items.
namespace meta {

enum class EventCalendarState : int32_t { Initialized = 0, Active = 1, Completed = 2 };
void Describe(engine::TypeBuilder<EventCalendarState>& t);

// The state of a calendar. Saved, and sent to clients, but never to battle servers.
struct EventCalendarComponentCompressed {
  ENGINE_RECORD(EventCalendarComponentCompressed)

  // Copies of the template's rewards. Premium rewards stay as they were when the premium part was bought.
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
      Failed = 4,       // its day is over without the quest being finished
      RewardMissed = 5  // the player finished the quest, but didn't take the reward in time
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
  // In the calendar's time: UTC plus the player's offset when the calendar was made.
  engine::UtcTime InitializedAtUtc;
  engine::Duration InitializedLocalDateTimeDelta;
  core::UniqueId TemplateId;
  std::vector<Event> Events;  // one for each event of the template; empty before the first day
  int32_t BattlePassId = 0;
};
void Describe(engine::TypeBuilder<EventCalendarComponentCompressed::Event::State>& t);

// One calendar of an account. EventCalendarManager changes its state.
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
  core::UniqueId EventCalendarItemTemplateId;  // the template for new calendars
};

// The module of the shelter that contains the calendars.
class EventCalendarsModuleComponent final
    : public items::DataComponent<EventCalendarsModuleComponent, EventCalendarsModuleComponentData> {
 public:
  ENGINE_TYPE(EventCalendarsModuleComponent)
  using DataComponent::DataComponent;

  const core::UniqueId& EventCalendarItemTemplateId() const { return _data->EventCalendarItemTemplateId; }
};

// The first calendar of that template in the module. Null if the module has none, or holds no calendars.
EventCalendarComponent* FindEventCalendar(const items::Item& module, const core::UniqueId& templateId);

}  // namespace meta
