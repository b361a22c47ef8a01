/*
 * Completes an account's quests and moves its event calendars forward. The quest requests rebuild
 * quests from their compressed states, force them to completion and hand the new states to
 * UpdateQuestsProgress in one batch. Where calendars matter, they are refreshed first, because
 * they decide which quests belong to the current day. The responses change no quests themselves:
 * their ExecuteLocally publishes events that ask for fresh data and, for some, clear
 * notifications. Only the calendar step sends a whole module back to be applied.
 */
#include "cheats/QuestCheatOperations.h"

#include <algorithm>
#include <optional>
#include <unordered_set>

#include "cheats/CheatUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/dto/ItemFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"

namespace cheats {

using core::ConnectionIdPtr;
using core::UniqueId;
using items::ItemOperationPtr;
using items::ItemsOperationContext;
using meta::AccountContext;
using meta::EventCalendarComponent;
using QuestStates = std::vector<meta::QuestStateCompressed>;

namespace {

// --- Quests

meta::QuestPtr CreateQuest(const meta::QuestStateCompressed& state, const AccountContext& accountContext) {
  // The state refers to its quest data by id, so the factory needs the quest repository as well.
  return meta::QuestFactory::CreateQuestFrom(state, accountContext.GetRepositories().Quests);
}

// Changes only the quest object it is given and packs the result into a new state. The account
// learns of it when the caller passes that state to UpdateQuestsProgress.
meta::QuestStateCompressed ForceComplete(meta::Quest& quest) {
  quest.ForceComplete();
  return meta::QuestFactory::CreateStateFrom(quest);
}

// Fills CompletedQuest by position: first the id of the quest, then the id of its data. Both have
// the same type, so a new order of the fields in the struct would swap them without a compile
// error.
std::vector<CompletedQuest> GetCompletedQuests(const QuestStates& states) {
  std::vector<CompletedQuest> quests;
  for (const meta::QuestStateCompressed& state : states) quests.push_back({state.Id, state.DataId});
  return quests;
}

// Publishes two events for each quest, one for each notification type, so three quests give six
// events. QuestNotification takes the data id before the quest id, the reverse of the order in
// CompletedQuest.
void PublishCompletedQuests(const std::vector<CompletedQuest>& quests, core::IEventPublisher& eventPublisher) {
  using enum meta::QuestNotificationType;
  for (const CompletedQuest& quest : quests)
    for (const meta::QuestNotificationType type : {NewQuest, CanGiveItem}) {
      meta::ClearNotificationEventArgs notification;
      notification.NotificationData = std::make_shared<meta::QuestNotification>(quest.QuestDataId, quest.QuestId, type);
      eventPublisher.Publish(std::move(notification));
    }
}

// --- Calendars

// Updates the calendars to the current day, and returns the module that holds them. Null if there is none.
items::Item* RefreshCalendars(const ItemsOperationContext& context, AccountContext& accountContext,
                              const engine::Logger& log) {
  // The manager and the module are both checked before Refresh, so an error return leaves the
  // calendars unchanged.
  if (!context.EventCalendarManager()) {
    log.Error("Incorrect configuration, no EventCalendarManager");
    return nullptr;
  }
  items::Item* module = accountContext.FindShelterModuleWithComponent<meta::EventCalendarsModuleComponent>();
  // The calendars are items inside the module's container, so a module without one is as useless
  // to the callers as no module.
  if (!module || !module->Container()) {
    log.Error("Can not get event calendar module");
    return nullptr;
  }
  context.EventCalendarManager()->Refresh(accountContext, core::DateTimeUtils::UtcNow());
  return module;
}

// The module must have a container, which RefreshCalendars has checked for its callers. The
// pointers refer to components inside the module's items and are valid only as long as those items
// are. Items without a calendar component are passed over.
std::vector<EventCalendarComponent*> GetActiveCalendars(const items::Item& module) {
  std::vector<EventCalendarComponent*> calendars;
  for (items::Item& item : items::ItemsEnumerable(module.Container(), false)) {
    auto* calendar = item.GetComponent<EventCalendarComponent>();
    if (calendar && calendar->CalendarState == meta::EventCalendarState::Active) calendars.push_back(calendar);
  }
  return calendars;
}

// --- Quests outside of calendars

// Completes the quests that are neither dynamic nor part of a calendar. Returns nothing, without a change of quests,
// when something is missing.
std::optional<QuestStates> CompleteActiveQuests(const ItemsOperationContext& context, AccountContext& accountContext,
                                                const engine::Logger& log) {
  if (!HasQuestRepositories(context, log)) return std::nullopt;
  // Comes before ActiveQuests is read, so that the quests are compared with the calendars of the
  // current day.
  const items::Item* module = RefreshCalendars(context, accountContext, log);
  if (!module) return std::nullopt;
  // Holds the quests of active calendars only. A quest whose calendar is in another state isn't
  // held back by this set.
  std::unordered_set<UniqueId> calendarQuests;
  for (const EventCalendarComponent* calendar : GetActiveCalendars(*module)) {
    // Kept in a local variable so that begin and end belong to the same vector.
    const std::vector<UniqueId> questIds = calendar->GetActiveQuestIds();
    calendarQuests.insert(questIds.begin(), questIds.end());
  }
  QuestStates completed;
  // Given active quests A, B and C, with B in an active calendar and C dynamic, only A is
  // completed. The results are gathered first and applied after the loop, so that the list isn't
  // changed while it is walked.
  for (const meta::QuestStateCompressed& state : accountContext.GetAccountQuests().ActiveQuests) {
    if (calendarQuests.contains(state.Id)) continue;
    // Whether a quest is dynamic is known only to the full quest, so it has to be created before
    // the test.
    const meta::QuestPtr quest = CreateQuest(state, accountContext);
    if (!quest->IsDynamicQuest()) completed.push_back(ForceComplete(*quest));
  }
  meta::QuestManagerUtils::UpdateQuestsProgress(accountContext, completed, false);
  // The list may be empty when no quest qualified. That is still a success, unlike nullopt.
  return completed;
}

}  // namespace

// --- Operations on quests

ItemOperationPtr CompleteActiveQuestsCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                 const ConnectionIdPtr& sender) {
  // Created on the first call and then reused. It is passed to the helpers, so that their errors
  // appear under the name of the request that called them.
  static const engine::Logger kLog = engine::Logger::Get("CompleteActiveQuestsCheatOperationRequest");
  // Tests whether there is a result, not whether it has entries: an account without matching
  // quests gets the normal answer.
  if (!CompleteActiveQuests(context, *context.GetAccountContext(sender), kLog)) return Failed();
  return Answer<CompleteActiveQuestsCheatOperationResponse>(*this);
}

ItemOperationPtr CompleteDynamicQuestsCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                  const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("CompleteDynamicQuestsCheatOperationRequest");
  // This request works on slots instead of calendars, so it needs the repositories but no refresh.
  if (!HasQuestRepositories(context, kLog)) return Failed();
  AccountContext& accountContext = *context.GetAccountContext(sender);
  meta::AccountQuests& quests = accountContext.GetAccountQuests();
  QuestStates completed;
  // A slot knows its quest by the id of the quest's data, so the search compares DataId and not
  // Id. The slots are taken by reference, because the renewal time is written straight into the
  // account.
  for (meta::QuestSlot& slot : quests.DynamicQuestSlots) {
    const auto state =
        std::ranges::find(quests.ActiveQuests, slot.CurrentQuestDataId, &meta::QuestStateCompressed::DataId);
    if (state != quests.ActiveQuests.end()) completed.push_back(ForceComplete(*CreateQuest(*state, accountContext)));
    // The earliest possible time makes the slot due at whatever time it is next compared with. The
    // new quest itself isn't created here.
    if (GetNewDynamicQuestInstantly) slot.NextRenewTime = engine::UtcTime::Min();
  }
  // Has to wait until the loop is over, since the loop searches the list of active quests that
  // this call may change.
  meta::QuestManagerUtils::UpdateQuestsProgress(accountContext, completed, false);
  return Answer<CompleteActiveQuestsCheatOperationResponse>(*this);
}

// Carries no quests of its own. It asks for the quest info and the mailbox to be loaded again, so
// the receiving side shows the state after the request.
bool CompleteActiveQuestsCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                                const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestGetQuestInfoEventArgs());
  context.EventPublisher().Publish(meta::RequestMailboxRefreshEventArgs());
  return true;
}

ItemOperationPtr CompleteActiveQuestsAndGetRewardsCheatOperationRequest::ExecuteAuthoritative(
    ItemsOperationContext& context, const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("CompleteActiveQuestsAndGetRewardsCheatOperationRequest");
  AccountContext& accountContext = *context.GetAccountContext(sender);
  const std::optional<QuestStates> completed = CompleteActiveQuests(context, accountContext, kLog);
  if (!completed) return Failed();
  // Read after the completion above, so that quests finished just now are included. It is a copy,
  // because taking a reward may remove the entry from the account's list during the loop.
  const std::vector<meta::ReadyToGiveRewardQuestInfo> ready = accountContext.GetAccountQuests().ReadyToGiveRewardQuests;
  for (const meta::ReadyToGiveRewardQuestInfo& quest : ready) {
    // The first reward that can't be taken ends the request, and those behind it aren't tried.
    if (meta::QuestManagerUtils::TakeQuestReward(quest.QuestId, accountContext)) continue;
    kLog.Error("Can't take quest reward (QuestId={QuestId})", quest.QuestId);
    return Failed();
  }
  auto response = Answer<CompleteActiveQuestsAndGetRewardsCheatOperationResponse>(*this);
  // Lists only the quests completed by this request. With two completed now and one that was ready
  // before, the loop above goes through the older one as well, but the response names two.
  response->CompletedQuests = GetCompletedQuests(*completed);
  return response;
}

// Also clears the notifications of the completed quests, which would otherwise point to quests
// whose rewards have already been taken.
bool CompleteActiveQuestsAndGetRewardsCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                                             const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestGetQuestInfoEventArgs());
  context.EventPublisher().Publish(meta::RequestMailboxRefreshEventArgs());
  PublishCompletedQuests(CompletedQuests, context.EventPublisher());
  return true;
}

// --- Operations on event calendars

ItemOperationPtr CompleteActiveEventCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("CompleteActiveEventCheatOperationRequest");
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // Both checks come before the first change of a quest, so a failure here completes nothing.
  if (!HasQuestRepositories(context, kLog)) return Failed();
  const items::Item* module = RefreshCalendars(context, accountContext, kLog);
  if (!module) return Failed();
  // A reference is enough, because the account's quests are updated only after the loops. It is
  // taken after the refresh, which may have changed the list.
  const QuestStates& active = accountContext.GetAccountQuests().ActiveQuests;
  QuestStates completed;
  for (const EventCalendarComponent* calendar : GetActiveCalendars(*module))
    for (const UniqueId& questId : calendar->GetActiveQuestIds()) {
      // Calendars know their quests by Id, unlike the dynamic slots. An id that is not among the
      // active quests is skipped without an error.
      const auto state = std::ranges::find(active, questId, &meta::QuestStateCompressed::Id);
      if (state != active.end()) completed.push_back(ForceComplete(*CreateQuest(*state, accountContext)));
    }
  meta::QuestManagerUtils::UpdateQuestsProgress(accountContext, completed, false);
  auto response = Answer<CompleteActiveEventCheatOperationResponse>(*this);
  response->CompletedQuests = GetCompletedQuests(completed);
  return response;
}

// Rewards are not taken by this request, so there is no mailbox refresh here, unlike in the two
// responses above.
bool CompleteActiveEventCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestGetQuestInfoEventArgs());
  PublishCompletedQuests(CompletedQuests, context.EventPublisher());
  return true;
}

ItemOperationPtr StepForwardActiveCalendarCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                      const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("StepForwardActiveCalendarCheatOperationRequest");
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // The first refresh settles which calendars are active now, and only those are moved.
  const items::Item* module = RefreshCalendars(context, accountContext, kLog);
  if (!module) return Failed();
  // The step is added to the earlier shift, so two requests of one day each move a calendar by two
  // days.
  for (EventCalendarComponent* calendar : GetActiveCalendars(*module))
    calendar->InitializedLocalDateTimeDelta += StepForwardDelta;
  // The second refresh lets the calendars take up their new shift. Without it the module sent
  // below would still show the state from before the step.
  context.EventCalendarManager()->Refresh(accountContext, core::DateTimeUtils::UtcNow());
  auto response = Answer<StepForwardActiveCalendarCheatOperationResponse>(*this);
  // The whole module is packed after the refresh, so the receiver can replace its own and needn't
  // repeat the calculation.
  response->FreshEventCalendarModule = items::ItemFactory::CreateDtoWithContainerFrom(*module);
  return response;
}

bool StepForwardActiveCalendarCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                                     const ConnectionIdPtr&) {
  static const engine::Logger kLog = engine::Logger::Get("StepForwardActiveCalendarCheatOperationResponse");
  // If the module can't be applied, the operation fails here and no quest info is requested.
  if (!meta::ApplyEventCalendarModule(context, FreshEventCalendarModule, kLog)) return false;
  context.EventPublisher().Publish(meta::RequestGetQuestInfoEventArgs());  // the calendar's quests have changed, too
  return true;
}

// --- Descriptions

void CompleteActiveQuestsCheatOperationRequest::Describe(
    engine::TypeBuilder<CompleteActiveQuestsCheatOperationRequest>& t) {
  // The id is a string of its own and doesn't follow a renaming of the class. In this file the
  // requests carry the mark for messages sent by clients, and the responses don't.
  t.TypeId("CompleteActiveQuestsCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
}
void CompleteDynamicQuestsCheatOperationRequest::Describe(
    engine::TypeBuilder<CompleteDynamicQuestsCheatOperationRequest>& t) {
  t.TypeId("CompleteDynamicQuestsCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("GetNewDynamicQuestInstantly", &CompleteDynamicQuestsCheatOperationRequest::GetNewDynamicQuestInstantly);
}
void CompleteActiveQuestsCheatOperationResponse::Describe(
    engine::TypeBuilder<CompleteActiveQuestsCheatOperationResponse>& t) {
  t.TypeId("CompleteActiveQuestsCheatOperationResponse").Base<AbstractItemOperationResponse>();
}
// Has neither a type id nor a base, since it occurs only as an element in the lists of two
// responses.
void CompletedQuest::Describe(engine::TypeBuilder<CompletedQuest>& t) {
  t.Field("QuestId", &CompletedQuest::QuestId);
  t.Field("QuestDataId", &CompletedQuest::QuestDataId);
}
void CompleteActiveQuestsAndGetRewardsCheatOperationRequest::Describe(
    engine::TypeBuilder<CompleteActiveQuestsAndGetRewardsCheatOperationRequest>& t) {
  t.TypeId("CompleteActiveQuestsAndGetRewardsCheatOperationRequest")
      .Base<AbstractCheatOperation>()
      .Mark(core::kSentByClients);
}
void CompleteActiveQuestsAndGetRewardsCheatOperationResponse::Describe(
    engine::TypeBuilder<CompleteActiveQuestsAndGetRewardsCheatOperationResponse>& t) {
  t.TypeId("CompleteActiveQuestsAndGetRewardsCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("CompletedQuests", &CompleteActiveQuestsAndGetRewardsCheatOperationResponse::CompletedQuests);
}
void CompleteActiveEventCheatOperationRequest::Describe(
    engine::TypeBuilder<CompleteActiveEventCheatOperationRequest>& t) {
  t.TypeId("CompleteActiveEventCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
}
void CompleteActiveEventCheatOperationResponse::Describe(
    engine::TypeBuilder<CompleteActiveEventCheatOperationResponse>& t) {
  t.TypeId("CompleteActiveEventCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("CompletedQuests", &CompleteActiveEventCheatOperationResponse::CompletedQuests);
}
void StepForwardActiveCalendarCheatOperationRequest::Describe(
    engine::TypeBuilder<StepForwardActiveCalendarCheatOperationRequest>& t) {
  t.TypeId("StepForwardActiveCalendarCheatOperationRequest").Base<AbstractCheatOperation>().Mark(core::kSentByClients);
  t.Field("StepForwardDelta", &StepForwardActiveCalendarCheatOperationRequest::StepForwardDelta);
}
void StepForwardActiveCalendarCheatOperationResponse::Describe(
    engine::TypeBuilder<StepForwardActiveCalendarCheatOperationResponse>& t) {
  t.TypeId("StepForwardActiveCalendarCheatOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("FreshEventCalendarModule", &StepForwardActiveCalendarCheatOperationResponse::FreshEventCalendarModule);
}

}  // namespace cheats
