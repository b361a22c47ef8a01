#pragma once

#include <memory>
#include <optional>
#include <span>

#include "engine/base/OrderedMap.h"
#include "items/data/LetterDescription.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "meta/quests/rewards/RewardManager.h"

namespace items {
class IItemsManager;
}

namespace meta {

// The rules for an account's event calendars: their start, their progress from day to day, their rewards and their
// purchase. Only for the meta server; `utcNow` is the clock of the meta game.
//
// Calendars have no timer: call Refresh before calendars are shown. It catches up on all days since the last call.
// Refused calls are logged, and change nothing.
class EventCalendarManager {
 public:
  explicit EventCalendarManager(const IEventCalendarTemplateRepository& templates) : _templates(templates) {}

  // Adds calendars that have begun to the account, and updates all calendars to the current day.
  void Refresh(AccountContext& accountContext, engine::UtcTime utcNow) const;
  // Takes the unlocked rewards of today's event. Possible once, after the event's quest was finished.
  std::optional<TakeQuestRewardResult> TakeReward(AccountContext& accountContext,
                                                  const core::UniqueId& eventCalendarId) const;
  // Unlocks the premium part of a running calendar. Gives the premium experience of past days, and sends the items
  // with `letterWithReward`, or `letterWithoutReward` if there are none.
  bool PurchaseEventCalendar(AccountContext& accountContext, const core::UniqueId& trackingId,
                             const core::UniqueId& eventCalendarTemplateId,
                             const items::LetterDescription& letterWithoutReward,
                             const items::LetterDescription& letterWithReward, engine::UtcTime utcNow) const;

  // --- Steps of the functions above

  // Whether the calendar has begun, and isn't over yet.
  static bool IsCalendarActive(const core::UniqueId& eventCalendarTemplateId, engine::UtcTime utcNow,
                               const EventCalendarComponent& calendar,
                               const EventCalendarTemplate& eventCalendarTemplate,
                               std::span<items::Item* const> accountItems);
  // Adds a new calendar to the module. Returns null when that fails.
  static EventCalendarComponent* Initialize(items::IItemsManager& itemsManager,
                                            const EventCalendarsModuleComponent& eventCalendarsModuleComponent,
                                            const core::UniqueId& templateId, engine::UtcTime utcNow,
                                            engine::Duration localDateTimeDelta, items::Item& eventCalendarModule);
  // Applies changes of the design data to the calendar. Bought and taken rewards stay as they are.
  static void SynchronizeCalendarWithTemplate(EventCalendarComponent& calendar,
                                              const EventCalendarTemplate& eventCalendarTemplate);
  // The filter that accepts the account's items while the event is active. `now` is in the calendar's time.
  static items::ItemsFilterPtr GetActiveFilter(const EventCalendarTemplate& eventCalendarTemplate, size_t eventIndex,
                                               engine::UtcTime now);

 private:
  using Calendars = engine::OrderedMap<core::UniqueId, EventCalendarComponent*>;  // by their templates' ids
  using AccountItems = std::span<items::Item* const>;

  void InitializeNewCalendars(AccountContext& accountContext, Calendars& calendars, items::Item& module,
                              engine::UtcTime utcNow) const;
  void ActivateInitializedCalendars(AccountContext& accountContext, const Calendars& calendars,
                                    AccountItems accountItems, engine::UtcTime utcNow) const;
  void UpdateActiveCalendars(AccountContext& accountContext, const Calendars& calendars, AccountItems accountItems,
                             engine::UtcTime utcNow) const;
  // Activates the first event from `startIndex` on whose time has come. Events before it have failed.
  static void Activate(AccountContext& accountContext, AccountItems accountItems,
                       const EventCalendarTemplate& eventCalendarTemplate, EventCalendarComponent& calendar,
                       size_t startIndex, engine::UtcTime now);
  // Starts the event's quest, and returns the quest's id. Returns nothing when that fails.
  static std::optional<core::UniqueId> TryCreateActiveQuest(AccountContext& accountContext,
                                                            const EventTemplate& eventTemplate);

  const IEventCalendarTemplateRepository& _templates;
};

}  // namespace meta
