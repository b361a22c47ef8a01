/*
 * Finds the event calendars in a module of the player's shelter, tells what can be claimed or
 * bought, and runs the operations for it as coroutines. Asking for the current calendar also
 * starts the daily cycle: ScheduleNextUpdate plans a refresh for the next day's start, and
 * RefreshEvents plans the following one when it succeeds. The cycle hangs on _refreshedAt, from
 * which the time to the next day is counted. Calendars are looked up again for each call, and no
 * pointer to one is used after a wait.
 */
#include "ui/calendars/UiEventCalendarService.h"

#include <algorithm>
#include <utility>

#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/payments/IInAppPurchaseManager.h"
#include "core/time/DateTimeUtils.h"
#include "core/time/Scheduler.h"
#include "engine/tasks/FrameWaits.h"
#include "items/model/IItemsContainer.h"
#include "items/model/Requirement.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/account/AccountContext.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "net/account/AccountManager.h"

namespace ui {

using core::UniqueId;
using engine::Duration;
using engine::Task;
using items::ErrorCodes;
using OperationResult = items::IItemsOperationProcessor::OperationResult;

// The calendars may be this old when the shelter has loaded. A day that began in this time is refreshed at once.
static const Duration kLoadingTime = Duration::FromMinutes(1);

// The last refresh is set one minute back to cover the loading. If a day begins at 00:00 and the
// service is created at 00:00:30, _refreshedAt is 23:59:30, the time left is 30 seconds, and the
// refresh is due at 00:00, which has already passed.
UiEventCalendarService::UiEventCalendarService(
    battle::ClientMetaQuestManager& clientMetaQuestManager, const meta::IQuestDataRepository& questDataRepository,
    const meta::IEventCalendarTemplateRepository& eventCalendarTemplateRepository, net::AccountManager& accountManager,
    items::IItemsOperationProcessor& itemOperationManager, battle::IInAppPurchaseManager& inAppPurchaseManager,
    const items::IItemTemplatesRepository& itemTemplatesRepository, core::Scheduler& scheduler)
    : _clientMetaQuestManager(clientMetaQuestManager),
      _questDataRepository(questDataRepository),
      _eventCalendarTemplateRepository(eventCalendarTemplateRepository),
      _accountManager(accountManager),
      _itemOperationManager(itemOperationManager),
      _inAppPurchaseManager(inAppPurchaseManager),
      _itemTemplatesRepository(itemTemplatesRepository),
      _scheduler(scheduler),
      _refreshedAt(core::DateTimeUtils::UtcNow() - kLoadingTime) {}

// The scheduled callback captures this, and the coroutines use members after their waits, so both
// have to end before the members go.
UiEventCalendarService::~UiEventCalendarService() {
  EndTasks();
  if (_scheduledUpdate) _scheduledUpdate->Dispose();
}

// --- The calendars

std::vector<const UiEventCalendarService::Calendar*> UiEventCalendarService::GetCalendars() const {
  std::vector<const Calendar*> calendars;
  const meta::AccountContext* account = _accountManager.GetAccountContext();
  const items::Item* module =
      account ? account->FindShelterModuleWithComponent<meta::EventCalendarsModuleComponent>() : nullptr;
  // Without an account, the module or its container, the list is empty, and callers see the same
  // as with no calendars.
  if (!module || !module->Container()) return calendars;
  for (const items::Item& item : items::ItemsEnumerable(module->Container(), false)) {
    if (const auto* calendar = item.GetComponent<Calendar>()) calendars.push_back(calendar);
  }
  return calendars;
}

// Not const, since it plans the next update before it searches. This is how the daily cycle
// starts. Calendars with a BattlePassId of 0 are passed over.
const UiEventCalendarService::Calendar* UiEventCalendarService::TryFindActiveEventCalendar() {
  ScheduleNextUpdate();
  for (const Calendar* calendar : GetCalendars())
    if (calendar->CalendarState == meta::EventCalendarState::Active && calendar->BattlePassId != 0) return calendar;
  return nullptr;
}

// Takes the id of the calendar's item. Unlike TryFindActiveEventCalendar, it plans no update and
// does not look at BattlePassId.
const UiEventCalendarService::Calendar* UiEventCalendarService::TryFindEventCalendar(const UniqueId& id) const {
  for (const Calendar* calendar : GetCalendars())
    if (calendar->CalendarState == meta::EventCalendarState::Active && calendar->Owner().Id() == id) return calendar;
  return nullptr;
}

std::optional<UiEventCalendarService::CurrentCalendar> UiEventCalendarService::TryGetCurrentCalendarInfo(
    UnlockedRewardTypes& unlockedRewardTypes) {
  const Calendar* calendar = TryFindActiveEventCalendar();
  if (!calendar) return std::nullopt;
  // The account needs no null check here: a calendar was found, and GetCalendars finds none
  // without an account.
  const auto accountItems = _accountManager.GetAccountContext()->GetAccountItemsForUnlockRequirementsCheck();
  for (const auto& requirement : calendar->CalendarReward.RewardUnlockRequirements) {
    const bool isAccepted = items::IsMet(requirement.Filter, accountItems.Items);
    // Both conditions have to hold. If the filter is met and a purchase is required, the type
    // stays locked until Purchased is true; without that requirement, the filter alone decides.
    unlockedRewardTypes.Set(requirement.RewardType,
                            isAccepted && (!requirement.RequirePurchase || calendar->Purchased));
  }
  // Events is a reference to the calendar's own list, so the result must not be kept longer than
  // the calendar lives.
  CurrentCalendar current = {.Id = calendar->Owner().Id(), .Events = calendar->Events, .ActiveQuest = nullptr};
  for (const Event& event : calendar->Events)
    if (event.IsCurrent()) current.ActiveQuest = TryGetActivatedQuest(event.ActivatedQuestId);
  return current;
}

// --- Quests of the calendars

meta::QuestPtr UiEventCalendarService::TryGetActivatedQuest(const UniqueId& activatedQuestId) const {
  const meta::QuestInfo& quests = _clientMetaQuestManager.GetQuestInfo();
  for (const meta::QuestPtr& quest : quests.ActiveQuests)
    if (quest->Id == activatedQuestId) return quest;
  // A finished quest is no longer looked for among the active ones but in these two lists, whose
  // entries are records from which a quest has to be built.
  for (const auto* finished : {&quests.ReadyToGiveRewardQuests, &quests.CompletedQuests}) {
    const auto quest = std::ranges::find(*finished, activatedQuestId, &meta::ReadyToGiveRewardQuest::QuestId);
    if (quest != finished->end()) return CreateQuest(*quest);
  }
  return nullptr;
}

meta::QuestPtr UiEventCalendarService::CreateQuest(const meta::ReadyToGiveRewardQuest& quest) const {
  using namespace meta::QuestFactory;
  // A stored state restores the quest as it was. Without one, the quest is built in its initial
  // state and then forced to complete, or it would look as if it had just begun.
  if (quest.CompressedState) return CreateQuestFrom(*quest.CompressedState, _questDataRepository);
  meta::QuestPtr finished = CreateQuestFrom(CreateQuestCompressedInInitialState(*quest.Data), _questDataRepository);
  finished->ForceComplete();
  return finished;
}

// The id and the items are taken by value because a coroutine can go on after the caller's
// arguments are gone.
Task<bool> UiEventCalendarService::HandleGiveQuestItemsToNpc(UniqueId questId, int32_t stageIndex,
                                                             int32_t objectiveIndex, std::vector<UniqueId> items) {
  const Task<bool> sending =
      _clientMetaQuestManager.SendItemsToQuest(questId, stageIndex, objectiveIndex, std::move(items));
  try {
    co_return co_await sending;
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  co_return false;
}

// --- Rewards

bool UiEventCalendarService::CanClaimRewards(const UniqueId& id) const {
  const Calendar* calendar = TryFindEventCalendar(id);
  return calendar && std::ranges::any_of(calendar->Events, [this](const Event& event) {
           // Goes by EventState, not by IsCurrent(). The quest also has to be found and completed,
           // so an active event with an unfinished quest gives nothing to claim.
           if (event.EventState != Event::State::Active) return false;
           const meta::QuestPtr quest = TryGetActivatedQuest(event.ActivatedQuestId);
           return quest && quest->IsCompleted();
         });
}

Task<UiEventCalendarService::Result> UiEventCalendarService::TakeRewards(UniqueId eventCalendarId) {
  // The result starts with ServiceUnavailable and no id. An empty calendar id or a cancelled
  // operation returns it unchanged.
  Result result;
  if (eventCalendarId.IsEmpty()) co_return result;
  const auto operation = std::make_shared<meta::TakeEventCalendarRewardOperationRequest>(eventCalendarId);
  try {
    const OperationResult answer = co_await _itemOperationManager.ExecuteAsync(operation);
    result.Error = answer.ErrorInfo.ErrorCode;
    // The id is filled in for this type of response alone, so a refusal leaves an error code
    // without an id.
    if (const auto* taken = engine::As<meta::TakeEventCalendarRewardOperationResponse>(answer.Response.get()))
      result.Id = taken->QuestDataId;
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  co_return result;
}

// --- Premium rewards

std::optional<std::string> UiEventCalendarService::TryGetPremiumSku(const Calendar& calendar) const {
  // The way to the SKU leads from the calendar's reward to the template of the product and then to
  // its purchase component. If a step is missing, there is no SKU, and premium can't be bought.
  const items::Item* product = _itemTemplatesRepository.TryGetData(calendar.CalendarReward.PurchaseItemTemplateId);
  const auto* purchase = product ? product->GetComponent<meta::InAppPurchaseComponent>() : nullptr;
  return purchase ? std::optional(purchase->Sku()) : std::nullopt;
}

bool UiEventCalendarService::CanBuyPremium(const UniqueId& id) const {
  const Calendar* calendar = TryFindEventCalendar(id);
  if (!calendar || calendar->Purchased) return false;
  const std::optional<std::string> sku = TryGetPremiumSku(*calendar);
  return sku && _inAppPurchaseManager.HasAccessToBuy(*sku);
}

Task<> UiEventCalendarService::LoadProducts() {
  engine::TaskSource<> loaded;
  // The callback holds its own TaskSource, as the local one is gone once this method returns. It
  // ignores its arguments, so the task is done with whatever answer the store gives.
  _inAppPurchaseManager.GetProducts([loaded](auto, const auto&) mutable { loaded.TrySet(); });
  return loaded.GetTask();
}

Task<UiEventCalendarService::Result> UiEventCalendarService::BuyPremium(UniqueId id) {
  Result result;
  const Calendar* calendar = TryFindEventCalendar(id);
  const std::optional<std::string> sku = calendar ? TryGetPremiumSku(*calendar) : std::nullopt;
  // Without a calendar or a SKU, the caller gets ServiceUnavailable, and no purchase is started.
  if (!sku) co_return result;
  const Task<battle::PurchaseAnswer> purchase = _inAppPurchaseManager.MakePurchaseAsync(*sku);
  const battle::PurchaseAnswer answer = co_await purchase;
  result.Error = battle::GetErrorCode(answer.Result);
  // No error but an empty tracking id means a cancelled purchase: the result then has neither an
  // error nor an id.
  if (result.Error != ErrorCodes::None || answer.TrackingId.IsEmpty()) co_return result;
  _accountManager.ReceiveExperience();  // a purchase may bring experience
  // The refresh is awaited before the id is returned, so that the caller finds the calendars
  // updated. A refused refresh does not change the result of the purchase.
  const Task<> refresh = RefreshEvents();
  co_await refresh;
  result.Id = answer.TrackingId;
  co_return result;
}

// --- Daily refresh

Task<> UiEventCalendarService::RefreshEvents() {
  // The time is set before the request is sent. A ScheduleNextUpdate that runs during the wait
  // then counts from now and does not find the same day due again.
  const engine::UtcTime former = std::exchange(_refreshedAt, core::DateTimeUtils::UtcNow());
  std::optional<OperationResult> answer;
  while (!answer) {
    const auto operation = std::make_shared<meta::RefreshEventCalendarModuleOperationRequest>();
    try {
      answer = co_await _itemOperationManager.ExecuteAsync(operation);
    } catch (const engine::TaskCancelled&) {
      // An operation that waited behind a refused one never gets an answer: this one is sent again.
    }
    // The wait is here because C++ allows no co_await in a catch handler. It also leaves a frame
    // between two attempts, so the loop can't spin without a pause.
    if (!answer) co_await engine::NextFrame();
  }
  // Both checks are needed: an operation counts as done if it succeeded and its response is not a
  // refusal.
  if (answer->Success && !items::IsRefusal(answer->Response.get())) co_return ScheduleNextUpdate();
  _refreshedAt = former;  // the next ScheduleNextUpdate tries again
}

// Returns the time until the next day of a calendar begins. The argument is negative before the calendar's start.
static Duration GetTimeToNextDay(Duration daysAfterStart) {
  const Duration day = Duration::FromDays(1);
  if (daysAfterStart < Duration()) return -daysAfterStart;
  // At 2.25 days the remainder is 0.25, so 0.75 of a day, 18 hours, is left. At exactly 2 days the
  // remainder is 0 and the result is a full day, so a refresh at the start of a day does not cause
  // another one at once.
  return day - Duration::FromTicks(daysAfterStart.Ticks() % day.Ticks());
}

// Schedules a refresh for the next day of any calendar. Days count from the last refresh, so one that has begun since
// then is refreshed at once.
void UiEventCalendarService::ScheduleNextUpdate() {
  std::optional<Duration> next;
  for (const Calendar* calendar : GetCalendars()) {
    const auto* eventCalendarTemplate = _eventCalendarTemplateRepository.TryGetData(calendar->TemplateId);
    // Calendars without a template or a battle pass, and completed ones below, don't take part. If
    // none is left, nothing is scheduled.
    if (!eventCalendarTemplate || eventCalendarTemplate->BattlePassId == 0) continue;
    if (calendar->CalendarState == meta::EventCalendarState::Completed) continue;
    const Duration timeLeft = GetTimeToNextDay(eventCalendarTemplate->StartDate->DaysAfterStart(
        calendar->InitializedAtUtc, calendar->ToCalendarTime(_refreshedAt)));
    // The earliest day wins: with 18 hours left for one calendar and 5 for another, the refresh
    // comes after 5 and updates both.
    next = next ? std::min(*next, timeLeft) : timeLeft;
  }
  // The former update is dropped first, so repeated calls leave one pending update and not
  // several.
  if (_scheduledUpdate) _scheduledUpdate->Dispose();
  _scheduledUpdate = next ? _scheduler.Schedule([this] { RefreshEvents(); }, _refreshedAt + *next) : nullptr;
}

}  // namespace ui
