#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "meta/quests/Quest.h"

namespace battle {
class ClientMetaQuestManager;
class IInAppPurchaseManager;
}  // namespace battle
namespace core {
class ScheduledTask;
class Scheduler;
}  // namespace core
namespace items {
class IItemsOperationProcessor;
}
namespace meta {
struct ReadyToGiveRewardQuest;
}
namespace net {
class AccountManager;
}

namespace ui {

// Whether the player may take the rewards, for each type.
using UnlockedRewardTypes = engine::OrderedMap<meta::EventCalendarRewardType, bool>;

// Gives screens the player's event calendars: the running one, and its operations. Searches the account for calendars
// each time. After the first search, the service keeps the calendars up to date: when a new day begins, it asks the
// meta server for the calendar, and today's quest comes with a QuestInfoChangedEventArgs.
class UiEventCalendarService final : public engine::TaskOwner {
 public:
  using Event = meta::EventCalendarComponent::Event;

  // All services have to outlive this object.
  UiEventCalendarService(battle::ClientMetaQuestManager& clientMetaQuestManager,
                         const meta::IQuestDataRepository& questDataRepository,
                         const meta::IEventCalendarTemplateRepository& eventCalendarTemplateRepository,
                         net::AccountManager& accountManager, items::IItemsOperationProcessor& itemOperationManager,
                         battle::IInAppPurchaseManager& inAppPurchaseManager,
                         const items::IItemTemplatesRepository& itemTemplatesRepository, core::Scheduler& scheduler);
  ~UiEventCalendarService();

  struct CurrentCalendar {
    core::UniqueId Id;  // the calendar's item, which the operations below take
    const std::vector<Event>& Events;
    meta::QuestPtr ActiveQuest;  // of today's event; null without one
  };
  // Returns nothing if no calendar is running. Only sets the reward types for which the calendar has a rule.
  std::optional<CurrentCalendar> TryGetCurrentCalendarInfo(UnlockedRewardTypes& unlockedRewardTypes);

  // Whether today's quest is finished, and its reward not taken yet.
  bool CanClaimRewards(const core::UniqueId& id) const;
  // False until LoadProducts is done.
  bool CanBuyPremium(const core::UniqueId& id) const;
  // Loads the products of the store.
  engine::Task<> LoadProducts();

  struct Result {
    std::optional<core::UniqueId> Id;
    items::ErrorCodes Error = items::ErrorCodes::ServiceUnavailable;
  };
  // Returns the id of the quest's data. The letter with the rewards has the same id.
  engine::Task<Result> TakeRewards(core::UniqueId eventCalendarId);
  // Returns the id of the purchase, which its letter has, too. Neither an id nor an error if the player has cancelled.
  engine::Task<Result> BuyPremium(core::UniqueId id);
  // Returns whether the character has taken any of the items.
  engine::Task<bool> HandleGiveQuestItemsToNpc(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                               std::vector<core::UniqueId> items);
  // Updates all calendars to the current day.
  engine::Task<> RefreshEvents();

 private:
  using Calendar = meta::EventCalendarComponent;

  std::vector<const Calendar*> GetCalendars() const;  // in any state
  const Calendar* TryFindActiveEventCalendar();
  const Calendar* TryFindEventCalendar(const core::UniqueId& id) const;
  std::optional<std::string> TryGetPremiumSku(const Calendar& calendar) const;
  meta::QuestPtr TryGetActivatedQuest(const core::UniqueId& activatedQuestId) const;
  meta::QuestPtr CreateQuest(const meta::ReadyToGiveRewardQuest& quest) const;
  void ScheduleNextUpdate();

  battle::ClientMetaQuestManager& _clientMetaQuestManager;
  const meta::IQuestDataRepository& _questDataRepository;
  const meta::IEventCalendarTemplateRepository& _eventCalendarTemplateRepository;
  net::AccountManager& _accountManager;
  items::IItemsOperationProcessor& _itemOperationManager;
  battle::IInAppPurchaseManager& _inAppPurchaseManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  core::Scheduler& _scheduler;
  engine::UtcTime _refreshedAt;                           // the time of the last refresh, or a little later
  std::shared_ptr<core::ScheduledTask> _scheduledUpdate;  // null if no update is scheduled
};

}  // namespace ui
