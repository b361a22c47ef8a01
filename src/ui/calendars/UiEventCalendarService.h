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

// Which kinds of rewards the player may take.
using UnlockedRewardTypes = engine::OrderedMap<meta::EventCalendarRewardType, bool>;

// The player's event calendars for the screens: the one that is running, and what can be done about it. They are looked
// up in the account each time. Once somebody has looked, they are kept up to date: when a new day begins the meta side
// is asked for it, and its quest comes with a QuestInfoChangedEventArgs.
class UiEventCalendarService final : public engine::TaskOwner {
 public:
  using Event = meta::EventCalendarComponent::Event;

  // All of these have to outlive it.
  UiEventCalendarService(battle::ClientMetaQuestManager& clientMetaQuestManager,
                         const meta::IQuestDataRepository& questDataRepository,
                         const meta::IEventCalendarTemplateRepository& eventCalendarTemplateRepository,
                         const net::AccountManager& accountManager,
                         items::IItemsOperationProcessor& itemOperationManager,
                         battle::IInAppPurchaseManager& inAppPurchaseManager,
                         const items::IItemTemplatesRepository& itemTemplatesRepository, core::Scheduler& scheduler);
  ~UiEventCalendarService();

  struct CurrentCalendar {
    core::UniqueId Id;  // of the calendar's item, which the operations below take
    const std::vector<Event>& Events;
    meta::QuestPtr ActiveQuest;  // of today's event; null without one
  };
  // Nothing when none is running. The map gets the kinds of rewards for which the calendar has a rule; others stay.
  std::optional<CurrentCalendar> TryGetCurrentCalendarInfo(UnlockedRewardTypes& unlockedRewardTypes);

  // Whether today's quest is done, and nobody has taken the reward yet.
  bool CanClaimRewards(const core::UniqueId& id) const;
  // False until LoadProducts is done.
  bool CanBuyPremium(const core::UniqueId& id) const;
  // Finds out what is for sale.
  engine::Task<> LoadProducts();

  struct Result {
    std::optional<core::UniqueId> Id;
    items::ErrorCodes Error = items::ErrorCodes::ServiceUnavailable;
  };
  // Gives the id of the quest's data, under which the rewards come by letter.
  engine::Task<Result> TakeRewards(core::UniqueId eventCalendarId);
  // Gives the id of the purchase, under which a letter comes. Neither id nor error when the player has cancelled it.
  engine::Task<Result> BuyPremium(core::UniqueId id);
  // Whether any of the items were taken.
  engine::Task<bool> HandleGiveQuestItemsToNpc(core::UniqueId questId, int32_t stageIndex, int32_t objectiveIndex,
                                               std::vector<core::UniqueId> items);
  // Brings all calendars to the present day.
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
  const net::AccountManager& _accountManager;
  items::IItemsOperationProcessor& _itemOperationManager;
  battle::IInAppPurchaseManager& _inAppPurchaseManager;
  const items::IItemTemplatesRepository& _itemTemplatesRepository;
  core::Scheduler& _scheduler;
  engine::UtcTime _refreshedAt;                           // or a little later
  std::shared_ptr<core::ScheduledTask> _scheduledUpdate;  // null for none
};

}  // namespace ui
