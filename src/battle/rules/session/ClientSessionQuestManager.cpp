/*
 * Keeps the local player's quests in step with the server while predicting progress from events on
 * this client. SetPlayerQuests has to come first: it stores the quests, applies updates that
 * arrived early and only then subscribes to events. From there, server messages overwrite
 * objective progress through Apply, and local events advance it through PredictProgress. Both
 * paths publish QuestUpdatedEventArgs, so listeners needn't know where a change came from.
 */
#include "battle/rules/session/ClientSessionQuestManager.h"

#include <algorithm>

#include "battle/client/services/AnalyticManager.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "items/events/ItemEvents.h"
#include "meta/events/TrustedEvents.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/QuestUtils.h"
#include "meta/quests/messages/QuestNotificationUtils.h"
#include "meta/session/SessionEvents.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("ClientSessionQuestManager");

// Registers for server messages at once, though the quests are still absent. HandleOperation
// buffers whatever comes before SetPlayerQuests.
ClientSessionQuestManager::ClientSessionQuestManager(BattleSession& battleSession,
                                                     core::OperationProcessor& operationProcessor,
                                                     core::EventManager& eventManager, AnalyticManager& analyticManager,
                                                     const items::IItemTemplatesRepository& itemTemplatesRepository)
    : _battleSession(battleSession),
      _operationProcessor(operationProcessor),
      _eventManager(eventManager),
      _analyticManager(analyticManager),
      _itemTemplatesRepository(itemTemplatesRepository) {
  _operationProcessor.RegisterOperationHandler(*this);
}

ClientSessionQuestManager::~ClientSessionQuestManager() {
  _operationProcessor.UnregisterOperationHandler(*this);
  _eventManager.UnsubscribeByKey(this);
}

// Takes over the quests and may be called again with a new set, which replaces the old one.
void ClientSessionQuestManager::SetPlayerQuests(meta::QuestInfo questInfo) {
  _playerQuests = std::make_unique<meta::QuestInfo>(std::move(questInfo));
  for (const meta::QuestPtr& quest : _playerQuests->ActiveQuests)
    meta::QuestManagerUtils::InitializeCurrentStageOnStartIfNeed(*quest, _eventManager);
  // Runs after the stages are initialized, so that the server's values are laid over them. The
  // states are replayed in order of arrival, so for a quest that occurs twice the later one wins.
  for (const meta::QuestStateCompressed& state : std::exchange(_changedQuestStateBuffer, {})) Apply(state);

  // Drops subscriptions from an earlier call. Without this, a second call would make each event
  // count twice. The handlers below dereference _playerQuests, which is why they are added only
  // here and not in the constructor.
  _eventManager.UnsubscribeByKey(this);
  Predict<items::ContainerChangedEventArgs>();
  Predict<meta::UiWindowInteractEventArgs>();
  Predict<meta::ReadyForBattleEventArgs>();
  _eventManager.Subscribe<meta::AnalyticStageCompletedEventArgs>(
      [this](const meta::AnalyticStageCompletedEventArgs& stage) {
        _analyticManager.QuestStageCompleted(stage.QuestNameUnderscore, stage.QuestStageNameUnderscore);
      },
      this);
  _eventManager.Subscribe<meta::ShowGuidelineFollowMessageEventArgs>(
      [this](const meta::ShowGuidelineFollowMessageEventArgs& request) {
        meta::QuestGuidelineUtils::TryShowGuidelineFollowMessage(_playerQuests->ActiveQuests, _eventManager,
                                                                 request.QuestDataId, request.OverrideMessage,
                                                                 request.LocalizedMessage);
      },
      this);
}

// --- Progress sent by the server

void ClientSessionQuestManager::HandleOperation(const QuestProgressUpdatedMessage& message,
                                                const core::ConnectionIdPtr&) {
  for (const meta::QuestStateCompressed& state : message.ChangedQuests)
    if (_playerQuests)
      Apply(state);
    else
      _changedQuestStateBuffer.push_back(state);
}

// Expects _playerQuests to be set. Quests are matched by id, but stages and objectives by
// position, so their order has to be the same on both sides. An unknown quest is logged and
// skipped.
void ClientSessionQuestManager::Apply(const meta::QuestStateCompressed& state) {
  const int32_t playerId = _battleSession.GetLocalPlayerId();
  const auto found = std::ranges::find(_playerQuests->ActiveQuests, state.Id, [](const auto& q) { return q->Id; });
  if (found == _playerQuests->ActiveQuests.end())
    return kLog.Error("Can't find quest (questId={QuestId};playerId={PlayerId})", state.Id, playerId);
  const meta::Quest& quest = **found;
  // Both sides have the same design data. If they differ, objectives that only one side has are left alone.
  for (size_t s = 0; s < std::min(quest.Stages.size(), state.Stages.size()); ++s) {
    const std::vector<meta::QuestObjectiveStateCompressed>& objectives = state.Stages[s].Objectives;
    // With 3 local objectives and 2 in the message, count is 2: objectives 0 and 1 are updated and
    // objective 2 keeps its progress.
    const size_t count = std::min(static_cast<size_t>(quest.Stages[s]->GetObjectivesCount()), objectives.size());
    for (size_t o = 0; o < count; ++o) {
      meta::QuestObjective& objective = *quest.Stages[s]->GetObjective(static_cast<int32_t>(o));
      // False skips just the log entry below. The loop goes on with the next objective.
      if (!objective.SetProgressManually(objectives[o].Progress)) continue;
      kLog.Info(
          "Quest objective progress changed (questId={QuestId};stageIndex={StageIndex};objectiveIndex={ObjectiveIndex};"
          "objectiveType={QuestObjectiveType};currentProgress={CurrentProgress};targetProgress={TargetProgress};"
          "playeId={PlayerId})",
          quest.Id, s, o, objective.GetType().Name(), objective.Progress(), objective.TargetProgress(), playerId);
    }
  }
  // Done once, after all objectives are set, so scripting sees the complete new state and not a
  // half-updated quest. This and the event below happen even if no objective changed.
  meta::QuestUtils::UpdateScriptingAfterManualProgressActualization(quest, _eventManager);
  _eventManager.Publish(meta::QuestUpdatedEventArgs(quest.Id));
}

// --- Progress predicted by this client

template <class Event>
void ClientSessionQuestManager::Predict() {
  // Passes one event type on to PredictProgress. To predict from another kind of event, add a call
  // in SetPlayerQuests. The key this lets the destructor and a repeated SetPlayerQuests remove it.
  _eventManager.Subscribe<Event>([this](const Event& gameEvent) { PredictProgress(gameEvent); }, this);
}

// Offers the event to each active quest, and the quest itself decides whether it makes progress.
// Without a local account nothing is predicted, since the context needs the account's id.
void ClientSessionQuestManager::PredictProgress(const core::GameEventArgs& gameEvent) {
  const int32_t playerId = _battleSession.GetLocalPlayerId();
  const meta::Account* account = _battleSession.GetPlayerAccount(playerId);
  if (!account) return kLog.Error("Can't find accountId for local playerId (playerId={PlayerId})", playerId);
  const std::vector<items::Item*> accountItems = _battleSession.GetPlayerAccountItems(playerId);
  const meta::ChangeQuestProgressContext context{.PlayerId = playerId,
                                                 .AccountId = account->GetId(),
                                                 .GameEvent = gameEvent,
                                                 .ItemTemplatesRepository = _itemTemplatesRepository,
                                                 .ItemsManager = _battleSession.ItemsManager(),
                                                 .ItemsProvider = _battleSession.GetPlayerItemsProvider(playerId),
                                                 .PlayerAccountItems = accountItems,
                                                 .EventPublisher = &_eventManager};
  // The server doesn't know about windows, so this client makes the notifications for them itself.
  const bool isAboutWindow = engine::As<meta::UiWindowInteractEventArgs>(&gameEvent);
  for (const meta::QuestPtr& quest : _playerQuests->ActiveQuests) {
    // Has to be taken before TryChangeProgress, which alters the quest. The notifications are made
    // from the difference between this and the progress afterwards.
    const meta::QuestProgress before = quest->GetCurrentProgress();
    if (!quest->TryChangeProgress(context)) continue;
    _eventManager.Publish(meta::QuestUpdatedEventArgs(quest->Id));
    // For other events the prediction ends with the update event, and no notification is made
    // here.
    if (!isAboutWindow) continue;
    std::vector<meta::Notification> notifications;
    meta::QuestNotificationUtils::CreateQuestNotifications(*quest, notifications, before, quest->GetCurrentProgress(),
                                                           true);
    // Goes straight to the event manager, so these notifications are not added to the stored list
    // as those from the server are.
    _eventManager.Publish(meta::NewNotificationsEventArgs(std::move(notifications)));
  }
}

}  // namespace battle
