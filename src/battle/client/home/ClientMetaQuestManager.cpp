/*
 * Keeps the client's picture of the account's quests in step with the meta services. Every full
 * set of quests goes through HandleQuestInfo, which rebuilds the live quests and the set of
 * completed ids, and PublishQuestInfoChangedEvent then tells listeners and updates the alerts.
 * Events on this client move quests locally, are reported to the services if they are trusted, and
 * lead to a reload where the two sides may differ. InitializeFrom has to run before quest events
 * arrive, since it creates the stage checker, and Tick drives the check for renewed quests.
 * Partial wipes and the first link to a login provider are handled here too.
 */
#include "battle/client/home/ClientMetaQuestManager.h"

#include <algorithm>

#include "battle/client/services/AnalyticManager.h"
#include "battle/client/services/IUiManager.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/events/NetworkProblems.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/tasks/FrameWaits.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountEvents.h"
#include "meta/account/LoginEvents.h"
#include "meta/api/AccountApi.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/operations/SendTrustedGameEventArgsOperation.h"
#include "meta/quests/QuestEventHandler.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "net/account/AccountManager.h"

namespace battle {

using core::UniqueId;
using engine::Task;

static const engine::Logger kLog = engine::Logger::Get("ClientMetaQuestManager");

// Starts the interval of Tick at the time of construction, so the first time event comes more than
// a second later.
ClientMetaQuestManager::ClientMetaQuestManager(const Services& services)
    : _services(services), _eventManager(services.EventManager), _lastQuestTimeChanged(core::DateTimeUtils::UtcNow()) {}

ClientMetaQuestManager::~ClientMetaQuestManager() {
  // Coroutines and event handlers both use this object. They are ended here, while the members
  // still exist, because the base class destructor runs only after the members are gone.
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void ClientMetaQuestManager::InitializeFrom(const meta::Account& account,
                                            const items::IShelterModuleChecker& shelterModulesManager,
                                            const meta::IMailboxChecker& mailboxManager,
                                            const meta::AccountQuests& accountQuests) {
  _account = &account;
  // Gets this manager as its quest checker. The account and the checker are set before the quests
  // are taken over, because publishing those reads the account for the alerts.
  _stageProgressChecker.emplace(shelterModulesManager, *this, mailboxManager, account, _services.ItemsManager);
  OnQuestInfoReceived(accountQuests);
  // Not awaited: the quests are usable at once, and the refresh settings follow when their answer
  // arrives.
  ReceiveRefreshSettings();
}

// --- Quests from the meta services

Task<> ClientMetaQuestManager::ReceiveQuestInfoFromMeta() {
  const meta::GetQuestInfoResponse response = co_await _services.MetaServiceSender.Send(meta::GetQuestInfoRequest());
  // After an error the former quests stay in place.
  if (!response.ErrorInfo) OnQuestInfoReceived(response.AccountQuests);
}

void ClientMetaQuestManager::OnQuestInfoReceived(const meta::AccountQuests& accountQuests) {
  // Holds on to the old quests, which HandleQuestInfo replaces, so that the stages can be compared
  // below.
  const std::shared_ptr<meta::QuestInfo> former = _accountQuestInfo;
  HandleQuestInfo(accountQuests);
  for (const meta::QuestPtr& quest : _accountQuestInfo->ActiveQuests) {
    const meta::AbstractQuestStage* stage = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
    // True only if the same quest was active before at the same stage. A quest at stage 2 both
    // times has begun; one that went from 1 to 2, is new, or has no open stage left has not.
    const bool hasBegun = stage && former && std::ranges::any_of(former->ActiveQuests, [&](const auto& known) {
                            const auto* before = known->GetCurrentProgress().GetCurrentStageIfNotCompleted();
                            return known->Id == quest->Id && before && before->Index() == stage->Index();
                          });
    // The stage was active before, so the player has already read its messages.
    if (hasBegun) {
      // The quest objects have just been built anew, so even a stage that was known before needs
      // its objectives initialized.
      meta::ScriptingEventsUtils::InitializeObjectivesOnStageActivation(*quest, stage->Index());
    } else {
      meta::QuestManagerUtils::InitializeCurrentStageOnStartIfNeed(*quest, _eventManager);
    }
  }
  PublishQuestInfoChangedEvent();
}

// Replaces the quests as a whole and publishes nothing, which is left to the caller. The
// compressed states are copied first, because the live quests are built from that copy.
void ClientMetaQuestManager::HandleQuestInfo(const meta::AccountQuests& accountQuests) {
  _accountQuests = accountQuests;
  // A new object instead of a change to the old one: whoever still holds the former pointer, such
  // as OnQuestInfoReceived or a listener, keeps the former quests.
  _accountQuestInfo = std::make_shared<meta::QuestInfo>(
      meta::QuestInfoFactory::CreateFromDto(_accountQuests, _services.QuestDataRepository));
  // Mirrors the data ids of the completed quests, so that IsCompleted needs no search through the
  // list.
  _completedQuestDataIds.clear();
  for (const meta::ReadyToGiveRewardQuest& quest : _accountQuestInfo->CompletedQuests)
    _completedQuestDataIds.insert(quest.Data->Id);
}

// Needs the account to be set, since UpdateAlerts looks through its items.
void ClientMetaQuestManager::PublishQuestInfoChangedEvent() {
  _eventManager.Publish(meta::QuestInfoChangedEventArgs(_accountQuestInfo));
  UpdateAlerts();
}

void ClientMetaQuestManager::UpdateAlerts() {
  using enum meta::QuestNotificationType;
  // Finished quests need no more items.
  _services.AlertNotificationManager.DeactivateAlert<meta::QuestNotification>([&](const auto& notification) {
    // Alerts of other types are left alone.
    return notification.Type == CanGiveItem && !FindActiveQuest(notification.QuestId);
  });
  for (const meta::QuestPtr& quest : _accountQuestInfo->ActiveQuests) {
    const auto isAlert = [&](const meta::QuestNotification& notification) {
      return notification.QuestId == quest->Id && notification.Type == CanGiveItem;
    };
    const bool hasItem = meta::QuestUtils::HasItemFor(_account->GetItemsProvider(), *quest, _cachedItemsForSelect);
    const bool hasAlert = _services.AlertNotificationManager.HasAlert<meta::QuestNotification>(isAlert);
    // Acts only where the alert and the items disagree: an alert without an item goes away, and an
    // item without an alert gets one. If both or neither are there, nothing happens, so repeated
    // calls don't add a second alert.
    if (hasAlert && !hasItem)
      _services.AlertNotificationManager.DeactivateAlert<meta::QuestNotification>(isAlert);
    else if (hasItem && !hasAlert)
      _services.AlertNotificationManager.ActivateAlert(
          std::make_shared<meta::QuestNotification>(quest->DataId(), quest->Id, CanGiveItem));
  }
}

// Brings the compressed state up to date after progress was made on this side. An id that isn't in
// the list is ignored, not added.
void ClientMetaQuestManager::UpdateActiveQuestCompressed(const meta::Quest& quest) {
  const auto state = std::ranges::find(_accountQuests.ActiveQuests, quest.Id, &meta::QuestStateCompressed::Id);
  if (state != _accountQuests.ActiveQuests.end()) *state = meta::QuestFactory::CreateStateFrom(quest);
}

meta::QuestPtr ClientMetaQuestManager::FindActiveQuest(const UniqueId& questId) const {
  const auto quest =
      std::ranges::find(_accountQuestInfo->ActiveQuests, questId, [](const meta::QuestPtr& q) { return q->Id; });
  return quest == _accountQuestInfo->ActiveQuests.end() ? nullptr : *quest;
}

// Logs an unknown id with the caller's message and returns empty data that carries the id, so
// callers can go on reading it.
meta::QuestDataPtr ClientMetaQuestManager::GetQuestData(const UniqueId& id, std::string_view errorMessage) const {
  if (meta::QuestDataPtr data = _services.QuestDataRepository.FindData(id)) return data;
  kLog.Error("{errorMessage} (id={id})", errorMessage, id);
  return meta::QuestData::CreateEmpty(id);
}

// Completed quests count as well, although their reward is no longer waiting.
bool ClientMetaQuestManager::IsReadyToGiveReward(const UniqueId& questId) const {
  return IsCompleted(questId) || std::ranges::any_of(_accountQuestInfo->ReadyToGiveRewardQuests,
                                                     [&](const auto& quest) { return quest.Data->Id == questId; });
}

bool ClientMetaQuestManager::IsStageCompleted(const UniqueId& questId, int32_t stageIndex) const {
  if (IsReadyToGiveReward(questId)) return true;
  const auto& quests = _accountQuestInfo->ActiveQuests;
  const auto quest = std::ranges::find(quests, questId, [](const meta::QuestPtr& q) { return q->DataId(); });
  if (quest == quests.end() || static_cast<int32_t>((*quest)->Stages.size()) < stageIndex) return false;
  // Stage 0 counts as completed as soon as the quest is active. Later stages have to lie before
  // the current one: with current stage 2, stage 1 is completed and stage 2 is not.
  return stageIndex == 0 || stageIndex < (*quest)->GetCurrentProgress().CurrentStageIndex;
}

// --- Events on this client

void ClientMetaQuestManager::SubscribeToEvents(meta::AccountContext& accountContext) {
  // Each subscription is made with this object as its key, by which the destructor removes them
  // all.
  _eventManager.Subscribe<meta::QuestTimeChangedEventArgs>(
      [this](const auto& time) { OnQuestTimeChanged(time.UtcNow); }, this);
  _eventManager.Subscribe<meta::QuestProgressChangedEventArgs>(
      [this](const auto& change) {
        // QuestId holds the id of the quest's data here: AcceptQuest publishes it that way, and
        // OnQuestCompleted looks it up among the quest data.
        if (change.State == meta::QuestState::Completed) OnQuestCompleted(change.QuestId);
      },
      this);
  _eventManager.Subscribe<meta::ShowGuidelineFollowMessageEventArgs>(
      [this](const auto& request) {
        // The message box is only the fallback for when no guideline message could be shown.
        if (!meta::QuestGuidelineUtils::TryShowGuidelineFollowMessage(_accountQuestInfo->ActiveQuests, _eventManager,
                                                                      request.QuestDataId, request.OverrideMessage,
                                                                      request.LocalizedMessage))
          _services.UiManager.ShowMessageBox(_services.FollowingGuidelineRequired, {});
      },
      this);
  _eventManager.Subscribe<meta::AnalyticStageCompletedEventArgs>(
      [this](const auto& stage) {
        _services.AnalyticManager.QuestStageCompleted(stage.QuestNameUnderscore, stage.QuestStageNameUnderscore);
      },
      this);
  // The coroutine takes its own copy of the event, as it goes on after the handler has returned.
  _eventManager.Subscribe<meta::RequestPartialWipeEventArgs>([this](const auto& wipe) { OnPartialWipeRequested(wipe); },
                                                             this);
  _eventManager.Subscribe<meta::RequestGetQuestInfoEventArgs>([this](const auto&) { ReceiveQuestInfoFromMeta(); },
                                                              this);
  _eventManager.Subscribe<meta::FirstLinkToExternalLoginProviderOnClientEventArgs>(
      [this](const auto& link) {
        HandleFirstLinkToExternalLoginProvider(link, _services.MetaServiceSender, _eventManager,
                                               _services.AccountManager);
      },
      this);

  // The checker is copied each time the handler asks for one, so it may be subscribed before
  // InitializeFrom but must not be called before it.
  const auto handler = std::make_shared<const meta::QuestEventHandler>(
      accountContext, [this] { return std::make_unique<meta::StageProgressDefaultChecker>(*_stageProgressChecker); });
  // The account context is captured by reference and has to live as long as this subscription.
  meta::QuestEventHandler::SubscribeToEvents(
      handler, _eventManager, _eventManager,
      [this, &accountContext](const core::SharedEvent& eventArgs) { OnQuestMoved(accountContext, eventArgs); }, this);
}

void ClientMetaQuestManager::OnQuestMoved(meta::AccountContext& accountContext, const core::SharedEvent& eventArgs) {
  // Reported before the check for a wipe, so the services hear of the event that caused it.
  // OnPartialWipeRequested waits for this task.
  if (eventArgs->GetType().IsA<core::ITrustedGameEventArgs>()) _report = Report(eventArgs);
  // The account is about to start anew, so its quests are no longer refreshed.
  if (accountContext.PartialWipeRequested) return;
  const meta::AccountQuests& quests = meta::QuestManagerUtils::GetAccountQuestsAndRefresh(accountContext);
  // Compares with the quests known so far, so it has to be evaluated before HandleQuestInfo
  // replaces them. Otherwise no quest would look new.
  const auto isNew = [this](const core::UniqueId& questId) {
    return !FindActiveQuest(questId) && std::ranges::find(_accountQuestInfo->ReadyToGiveRewardQuests, questId,
                                                          &meta::ReadyToGiveRewardQuest::QuestId) ==
                                            _accountQuestInfo->ReadyToGiveRewardQuests.end();
  };
  const bool hasAccepted =
      std::ranges::any_of(quests.ActiveQuests, isNew, &meta::QuestStateCompressed::Id) ||
      std::ranges::any_of(quests.ReadyToGiveRewardQuests, isNew, &meta::ReadyToGiveRewardQuestInfo::QuestId);
  HandleQuestInfo(quests);
  PublishQuestInfoChangedEvent();
  // Quests that accept themselves do so here and in the meta services, but only the ids of the services count.
  if (hasAccepted) _eventManager.Publish(meta::RequestGetQuestInfoEventArgs());
}

Task<> ClientMetaQuestManager::Report(core::SharedEvent eventArgs) {
  const auto reporting = _services.ItemsOperationProcessor.ExecuteAsync(
      std::make_shared<meta::SendTrustedGameEventArgsOperation>(std::move(eventArgs)));
  try {
    co_await reporting;
  } catch (const engine::TaskCancelled&) {
    // The report waited behind a refused operation and was dropped with it, so the quest has only moved on this side.
    _eventManager.Publish(meta::RequestGetQuestInfoEventArgs());
    // Skips the notification update below, which is meant for reports that got through.
    co_return;
  }
  // Only now do the meta services have the news of the objective.
  _eventManager.Publish(core::ForceUpdateNotificationsEventArgs());
}

void ClientMetaQuestManager::OnQuestTimeChanged(engine::UtcTime utcNow) {
  if (utcNow <= _accountQuests.ClosestForcedRenewTime) return;
  // Keeps the time events, which come about once a second, from sending the same request again
  // while the answer is on its way.
  _accountQuests.ClosestForcedRenewTime = engine::UtcTime::Max();  // the response has the next renewal time
  ReceiveRenewedQuests();
}

// The meta services have also given the rewards of finished daily quests that the player didn't take in time.
Task<> ClientMetaQuestManager::ReceiveRenewedQuests() {
  const Task<> quests = ReceiveQuestInfoFromMeta();
  co_await quests;
  _services.AccountManager.ReceiveExperience();
}

void ClientMetaQuestManager::OnQuestCompleted(const UniqueId& questDataId) {
  if (const meta::QuestDataPtr data = _services.QuestDataRepository.FindData(questDataId))
    return _services.AnalyticManager.QuestCompleted(data->Alias, data->Id);
  // Without the data there is no alias to report, so the event is only logged.
  kLog.Error("Can't get quest data for analytic (QuestDataId={QuestDataId})", questDataId);
}

void ClientMetaQuestManager::Tick() {
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // The next interval counts from the tick that published, not from a fixed grid. With ticks 0.4,
  // 0.9 and 1.3 seconds after the last event, the third one publishes, and the next event comes
  // more than a second after it.
  if (now - _lastQuestTimeChanged <= engine::Duration::FromSeconds(kQuestTimeChangedFrequency)) return;
  _lastQuestTimeChanged = now;
  meta::QuestManagerUtils::PublishQuestTimeChanged(_eventManager, now);
}

// --- The account

Task<> ClientMetaQuestManager::OnPartialWipeRequested(meta::RequestPartialWipeEventArgs eventArgs) {
  while (!_report.IsFinished()) co_await engine::NextFrame();  // the meta services may not know yet why to wipe
  const auto loading = _services.AccountManager.InitializeAccountWithEquipment();
  co_await loading;
  // Passes on this coroutine's own copy of the event, which the next one keeps while it waits for
  // the player.
  HandleRequestPartialWipeEventArgs(std::move(eventArgs));
}

// Not a coroutine: it reads the event before it returns, so the event needn't outlive the call,
// only the returned task waits.
Task<> ClientMetaQuestManager::ConfirmPartialWipe(IUiManager& uiManager,
                                                  const meta::RequestPartialWipeEventArgs& eventArgs) {
  const core::LocalizedReference& message = eventArgs.MessageBeforeWipe;
  engine::TaskSource<> confirmed;
  Task<> task = confirmed.GetTask();
  if (message.IsEmpty()) {
    // With no message there is nothing to confirm, so the task is finished before it is returned.
    confirmed.TrySet();
    return task;
  }
  MessageBoxConfiguration configuration;
  configuration.Message.SetReference(*message.TableReference, message.TableEntryReference);
  // The callback's copy of the task source keeps the task completable until the player closes the
  // box.
  uiManager.ShowMessageBox(configuration, [confirmed]() mutable { confirmed.TrySet(); });
  return task;
}

Task<> ClientMetaQuestManager::HandleRequestPartialWipeEventArgs(meta::RequestPartialWipeEventArgs eventArgs) {
  const Task<> confirmation = ConfirmPartialWipe(_services.UiManager, eventArgs);
  co_await confirmation;
  _services.AccountManager.RemoveEquipment();
  // The login is reset before the new one is requested, so that listeners find the old login
  // already cleared.
  _services.AuthServiceSender.ResetLogin();
  _eventManager.Publish(meta::RequestReloginEventArgs());
}

void ClientMetaQuestManager::HandleFirstLinkToExternalLoginProvider(
    const meta::FirstLinkToExternalLoginProviderOnClientEventArgs& eventArgs,
    meta::IMetaServiceSender& metaServiceSender, core::EventManager& eventManager,
    net::AccountManager& accountManager) {
  using Response = meta::FirstLinkToExternalLoginProviderResponse;
  meta::FirstLinkToExternalLoginProviderRequest request;
  request.EntityToken = eventArgs.EntityToken;
  // The answer arrives later, so both managers, captured by reference, have to be alive until
  // then.
  metaServiceSender.Send(std::move(request), [&eventManager, &accountManager](const Response& response) {
    if (const auto& error = response.ErrorInfo) {
      kLog.Error("Processing of first link failed (error={error})", error->Message);
      // A link that was already processed is no reason for a new login. Other errors ask for one.
      if (error->ErrorCode == meta::ErrorInfo::Code::ErrorAlreadyProcessed) return;
      using enum core::CommonNetworkProblemEventArgs::Types;
      return eventManager.Publish(core::CommonNetworkProblemEventArgs(NeedRelogin));
    }
    // Set before the events are published, so that listeners already read the new provider from
    // the account.
    accountManager.GetAccount()->ExternalLoginProvider = response.ExternalLoginProvider;
    eventManager.Publish(meta::ExternalLoginProviderChangedEventArgs());
    eventManager.Publish(meta::RequestGetQuestInfoEventArgs());
  });
}

}  // namespace battle
