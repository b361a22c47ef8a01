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

// The rules by which the calendars of an account begin, go on from day to day, pay, and are bought. They run on the
// meta side, for whom `utcNow` is the clock of the meta game.
//
// No timer runs for calendars. Whoever wants to see them calls Refresh first; it makes up for all days since the last
// time. What is refused is in the log, and has changed nothing.
class EventCalendarManager {
 public:
  explicit EventCalendarManager(const IEventCalendarTemplateRepository& templates) : _templates(templates) {}

  // Gives the account the calendars that have begun, and brings all to the present day.
  void Refresh(AccountContext& accountContext, engine::UtcTime utcNow) const;
  // The rewards of today's event, as far as they are unlocked: once, and after its quest was finished.
  std::optional<TakeQuestRewardResult> TakeReward(AccountContext& accountContext,
                                                  const core::UniqueId& eventCalendarId) const;
  // Unlocks the premium part of a calendar that is running. What the player has missed of it so far comes with the one
  // letter, and with nothing missed the other letter comes.
  bool PurchaseEventCalendar(AccountContext& accountContext, const core::UniqueId& trackingId,
                             const core::UniqueId& eventCalendarTemplateId,
                             const items::LetterDescription& letterWithoutReward,
                             const items::LetterDescription& letterWithReward, engine::UtcTime utcNow) const;

  // --- Steps of the above

  // Whether it has begun and isn't over yet.
  static bool IsCalendarActive(const core::UniqueId& eventCalendarTemplateId, engine::UtcTime utcNow,
                               const EventCalendarComponent& calendar,
                               const EventCalendarTemplate& eventCalendarTemplate,
                               std::span<items::Item* const> accountItems);
  // Puts a new calendar into the module. Null when that can't be done.
  static EventCalendarComponent* Initialize(items::IItemsManager& itemsManager,
                                            const EventCalendarsModuleComponent& eventCalendarsModuleComponent,
                                            const core::UniqueId& templateId, engine::UtcTime utcNow,
                                            engine::Duration localDateTimeDelta, items::Item& eventCalendarModule);
  // Takes over changes of the design. What was bought or taken stays as it was.
  static void SynchronizeCalendarWithTemplate(EventCalendarComponent& calendar,
                                              const EventCalendarTemplate& eventCalendarTemplate);
  // Tells of the account's items whether it is the time of that event. `now` is the calendar's time.
  static items::ItemsFilterPtr GetActiveFilter(const EventCalendarTemplate& eventCalendarTemplate, size_t eventIndex,
                                               engine::UtcTime now);

 private:
  using Calendars = engine::OrderedMap<core::UniqueId, EventCalendarComponent*>;  // by their templates
  using AccountItems = std::span<items::Item* const>;

  void InitializeNewCalendars(AccountContext& accountContext, Calendars& calendars, items::Item& module,
                              engine::UtcTime utcNow) const;
  void ActivateInitializedCalendars(AccountContext& accountContext, const Calendars& calendars,
                                    AccountItems accountItems, engine::UtcTime utcNow) const;
  void UpdateActiveCalendars(AccountContext& accountContext, const Calendars& calendars, AccountItems accountItems,
                             engine::UtcTime utcNow) const;
  // Begins the first event from `startIndex` on whose time it is. Those before it have failed.
  static void Activate(AccountContext& accountContext, AccountItems accountItems,
                       const EventCalendarTemplate& eventCalendarTemplate, EventCalendarComponent& calendar,
                       size_t startIndex, engine::UtcTime now);
  // The id of the event's quest, which is running then. Nothing when it can't be made.
  static std::optional<core::UniqueId> TryCreateActiveQuest(AccountContext& accountContext,
                                                            const EventTemplate& eventTemplate);

  const IEventCalendarTemplateRepository& _templates;
};

}  // namespace meta
