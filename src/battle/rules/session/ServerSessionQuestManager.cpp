/*
 * Turns game events into quest progress and collects the results for each player until a flush.
 * The handlers subscribed in the constructor find the player whom an event belongs to, and
 * HandleEvent offers it to the player's active quests. Changed quests and notifications gather in
 * the player's QuestsContext, and the player's id in _playersWithChangedQuests; FlushChanges sends
 * and empties them. SetPlayerQuests has to come first, because events of players without a context
 * are dropped. At the end of a raid, FinalizeQuestsForSessionEnd passes on the last events, takes
 * the states and flushes that player.
 */
#include "battle/rules/session/ServerSessionQuestManager.h"

#include <algorithm>

#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/IScriptingManager.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "core/events/EventManager.h"
#include "core/scripting/Properties.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "items/events/CurrencyEvents.h"
#include "items/events/ItemEvents.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/availability/OnMapQuestFilter.h"
#include "meta/quests/messages/QuestNotificationUtils.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using core::UniqueId;

static const engine::Logger kLog = engine::Logger::Get("ServerSessionQuestManager");

ServerSessionQuestManager::ServerSessionQuestManager(core::OperationProcessor& operationProcessor,
                                                     BattleSession& battleSession, core::EventManager& eventManager,
                                                     ServerSessionNotificationManager& notificationManager,
                                                     IScriptingManager& scriptingManager,
                                                     const items::IItemTemplatesRepository& itemTemplatesRepository)
    : _operationProcessor(operationProcessor),
      _battleSession(battleSession),
      _eventManager(eventManager),
      _notificationManager(notificationManager),
      _scriptingManager(scriptingManager),
      _itemTemplatesRepository(itemTemplatesRepository),
      _interactiveObjectsManager(battleSession.EntityManager()) {
  _operationProcessor.RegisterOperationHandler(*this);
  _scriptingManager.AddInstanceIntoContext(this);

  // Watch suits events that name their player through GetPlayerId. Both flags of the reach are
  // false unless set here, so a new event that has to reach more than the default stages needs
  // them stated.
  Watch<meta::StartedSessionEventArgs>({.PassThroughAllStages = true, .HandleModifiersThroughAllStages = true});
  Watch<meta::LocationInteractionEventArgs>({.HandleModifiersThroughAllStages = true});
  Watch<meta::ActiveObjectOnSceneInteractionEventArgs>();
  Watch<meta::InteractWithItemEventArgs>();
  Watch<meta::PickUpQuestItemEventArgs>();
  Watch<meta::ExitZoneInteractionEventArgs>();
  Watch<meta::ClientObjectiveProgressConfirmationEventArgs>();
  Watch<items::ItemsPlacedEventArgs>();
  Watch<items::ItemInspectedEventArgs>();
  Watch<items::ItemTakenServerOnlyEventArgs>();
  Watch<items::DissectBodyEventArgs>();
  Watch<items::DissectItemEventArgs>();
  Watch<items::ItemsSwapEvent>();
  Watch<items::CurrencySpentEventArgs>();
  // A kill concerns two players, so both get the event, the assaulter first. An id without quests
  // in this session, on either side, is ignored by HandleEvent.
  _eventManager.Subscribe<meta::KillEventArgs>(
      [this](const meta::KillEventArgs& kill) {
        HandleEvent(kill.AssaulterPlayerId, kill);
        HandleEvent(kill.VictimPlayerId, kill);
      },
      this);
  _eventManager.Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& change) { HandleContainerChanged(change); }, this);
  // This event carries an account instead of a player id. It is dropped when the account belongs
  // to no player of the session.
  _eventManager.Subscribe<items::HackConfirmedItemMoveEventArgs>(
      [this](const items::HackConfirmedItemMoveEventArgs& move) {
        if (const auto playerId = _battleSession.FindPlayerIdByAccountId(move.AccountId)) HandleEvent(*playerId, move);
      },
      this);
  // Unlike the events above, this one reports a result of quest progress. It updates scripts and
  // notifications, and isn't passed to HandleEvent.
  _eventManager.Subscribe<meta::QuestObjectiveProgressChangedEventArgs>(
      [this](const meta::QuestObjectiveProgressChangedEventArgs& change) { HandleObjectiveProgressChanged(change); },
      this);
}

ServerSessionQuestManager::~ServerSessionQuestManager() {
  // Each subscription in this class uses this as its key, so one call removes them all. A
  // subscription with another key would outlive the manager and call into a destroyed object.
  _eventManager.UnsubscribeByKey(this);
  _operationProcessor.UnregisterOperationHandler(*this);
}

template <class Event>
void ServerSessionQuestManager::Watch(EventReach reach) {
  // The reach is captured by value, because the handler runs long after Watch has returned.
  _eventManager.Subscribe<Event>(
      [this, reach](const Event& eventArgs) { HandleEvent(eventArgs.GetPlayerId(), eventArgs, reach); }, this);
}

// --- Quests of players

void ServerSessionQuestManager::SetPlayerQuests(int32_t playerId, meta::QuestInfo questInfo) {
  // The context is stored before the quests are initialized below, so that events published
  // meanwhile already find the player.
  QuestsContext& context = _playersQuests.Set(playerId, {.ActiveQuests = std::move(questInfo.ActiveQuests)});
  for (const meta::ReadyToGiveRewardQuest& quest : questInfo.CompletedQuests)
    context.CompletedQuestDataIds.push_back(quest.Data->Id);
  // Completed quests are kept as data ids only, but these keep their compressed state too, because
  // GetPlayerActiveQuestsToSendToClient sends it to the client. Moving the state is possible
  // because questInfo is this method's own copy.
  for (meta::ReadyToGiveRewardQuest& quest : questInfo.ReadyToGiveRewardQuests)
    context.ReadyToGiveRewardQuests.push_back(
        {quest.QuestId, quest.Data->Id, quest.CompletionType, std::move(quest.CompressedState)});

  _interactiveObjectsManager.HandleQuest(playerId, context.ActiveQuests);
  // A loop of its own: the current stages of all the player's quests are initialized before the
  // first script runs, so RunScripts writes the progress that results from it.
  for (const meta::QuestPtr& quest : context.ActiveQuests)
    meta::QuestManagerUtils::InitializeCurrentStageOnStartIfNeed(*quest, _eventManager);
  for (const meta::QuestPtr& quest : context.ActiveQuests) {
    RunScripts(playerId, *quest);
    // Quests are added here and stay after completion, so GetQuest still finds a quest that was
    // completed during the raid.
    _quests[quest->Id] = quest;
  }
}

void ServerSessionQuestManager::RunScripts(int32_t playerId, const meta::Quest& quest) {
  const meta::MapSettingsData* map = GameModeAccessPoint::TryGetMapSettings(_battleSession.EntityManager());
  for (size_t i = 0; i < quest.Data->Scripts.size(); ++i) {
    const meta::QuestBehaviorScriptSettings& settings = quest.Data->Scripts[i];
    // Without map settings no script is filtered out.
    if (map && !meta::OnMapQuestFilter(map->MapId).IsQuestScriptCompatible(quest, settings)) continue;
    // The try is inside the loop, so a script that fails to start doesn't keep the quest's other
    // scripts from running.
    try {
      // The last argument is the script's position in the quest's data, not a count of started
      // scripts. If the second of three is skipped for this map, the others still run with 0 and
      // 2.
      _scriptingManager.RunScriptForQuest(settings, quest.Id, quest.DataId(), playerId, static_cast<int32_t>(i));
      // Gives the script the current stage at once; otherwise its properties would wait for the
      // next change of an objective.
      UpdateScriptProperties(quest, quest.GetCurrentProgress());
    } catch (const std::exception& exception) {
      // A player can play on without the quest's script.
      kLog.Error(exception, "Can't run quest script (questDataId={QuestDataId};playerId={PlayerId})", quest.DataId(),
                 playerId);
    }
  }
}

// Copies the stage index and the completion flag to the quest's blackboard, where its scripts can
// read them. Called after each script start and on each objective change of an active quest. A
// quest without a blackboard is skipped.
void ServerSessionQuestManager::UpdateScriptProperties(const meta::Quest& quest,
                                                       const meta::QuestProgress& progress) const {
  const core::Blackboard* blackboard = _scriptingManager.GetQuestBlackboard(quest.Id);
  if (!blackboard) return;
  using core::BlackboardPropertyExtensions::TrySetPropertyValue;
  const core::BlackboardRuntimePropertyIds& ids = _scriptingManager.RuntimePropertyIds();
  TrySetPropertyValue(blackboard->TryGet(ids.QuestActiveStageIndexId), progress.CurrentStageIndex);
  TrySetPropertyValue(blackboard->TryGet(ids.QuestIsCompletedId), progress.IsCompleted);
}

// Returns a copy of the list, so callers can iterate over it while the context changes. The
// pointers in it still lead to the live quests.
std::vector<meta::QuestPtr> ServerSessionQuestManager::GetPlayerActiveQuests(int32_t playerId) const {
  const QuestsContext* context = _playersQuests.Find(playerId);
  return context ? context->ActiveQuests : std::vector<meta::QuestPtr>();
}

std::vector<UniqueId> ServerSessionQuestManager::GetPlayerActiveQuestDataIds(int32_t playerId) const {
  std::vector<UniqueId> ids;
  for (const meta::QuestPtr& quest : GetPlayerActiveQuests(playerId)) ids.push_back(quest->DataId());
  return ids;
}

std::vector<UniqueId> ServerSessionQuestManager::GetPlayerCompletedQuestDataIds(int32_t playerId) const {
  const QuestsContext* context = _playersQuests.Find(playerId);
  return context ? context->CompletedQuestDataIds : std::vector<UniqueId>();
}

std::vector<UniqueId> ServerSessionQuestManager::GetPlayerReadyToGiveRewardQuestDataIds(int32_t playerId) const {
  std::vector<UniqueId> ids;
  if (const QuestsContext* context = _playersQuests.Find(playerId))
    for (const meta::ReadyToGiveRewardQuestInfo& quest : context->ReadyToGiveRewardQuests)
      ids.push_back(quest.QuestDataId);
  return ids;
}

// Builds the states anew on each call, so a returning player gets progress that was made while
// disconnected. Quests in CompletedQuestDataIds aren't part of the result.
meta::AccountQuests ServerSessionQuestManager::GetPlayerActiveQuestsToSendToClient(int32_t playerId) const {
  meta::AccountQuests quests;
  if (const QuestsContext* context = _playersQuests.Find(playerId)) {
    quests.ReadyToGiveRewardQuests = context->ReadyToGiveRewardQuests;
    quests.ActiveQuests = meta::QuestFactory::CreateStatesFrom(context->ActiveQuests);
  }
  return quests;
}

meta::Quest* ServerSessionQuestManager::GetQuest(const UniqueId& questId) const {
  const auto quest = _quests.find(questId);
  return quest == _quests.end() ? nullptr : quest->second.get();
}

// --- Progress

void ServerSessionQuestManager::HandleEvent(int32_t playerId, const core::GameEventArgs& gameEvent, EventReach reach) {
  // Events also arrive for ids that have no quests here, so a missing context is normal and isn't
  // logged, while a missing account is an error.
  QuestsContext* context = _playersQuests.Find(playerId);
  if (!context) return;
  const meta::Account* account = _battleSession.GetPlayerAccount(playerId);
  if (!account) return kLog.Error("Player without account (playerId={playerId})", playerId);

  items::IAccountItemsProvider& itemsProvider = _battleSession.GetPlayerItemsProvider(playerId);
  // One checker serves all players, so it has to be given this player's items before each pass;
  // otherwise it would still hold the provider of the player handled before.
  _stageProgressChecker.SetItemsProvider(itemsProvider);
  // Gathered once for all quests of the pass. The vector has to live until the loop ends, because
  // the change context is used for each quest.
  const std::vector<items::Item*> accountItems = _battleSession.GetPlayerAccountItems(playerId);
  const meta::ChangeQuestProgressContext change{
      .PlayerId = playerId,
      .AccountId = account->GetId(),
      .GameEvent = gameEvent,
      .ItemTemplatesRepository = _itemTemplatesRepository,
      .ItemsManager = _battleSession.ItemsManager(),
      .ItemsProvider = itemsProvider,
      .PlayerAccountItems = accountItems,
      .Tick = _battleSession.GetSessionTick(),
      .EventPublisher = &_eventManager,
      .StageProgressChecker = &_stageProgressChecker,
      .PassEventThroughAllStages = reach.PassThroughAllStages,
      .HandleModifiersThroughAllStages = reach.HandleModifiersThroughAllStages};
  for (const meta::QuestPtr& quest : context->ActiveQuests) {
    // Taken before TryChangeProgress, which changes the quest in place. The notifications need
    // both the old and the new progress.
    const meta::QuestProgress before = quest->GetCurrentProgress();
    if (!quest->TryChangeProgress(change)) continue;
    // Marks the player for the next flush. Without this the entries added below would stay in the
    // context unsent.
    _playersWithChangedQuests.Add(playerId);
    kLog.Info("Change progress of quest (playerId={playerId};QuestId={QuestId};QuestDataId={QuestDataId}", playerId,
              quest->Id, quest->DataId());
    context->ChangedQuests.push_back(quest);
    const meta::QuestProgress after = quest->GetCurrentProgress();
    // A completed quest gets a single Completed notification from here, in place of those made by
    // comparing the progress before and after.
    if (after.IsCompleted) {
      meta::QuestNotificationUtils::AddNotification(context->Notifications, *quest,
                                                    meta::QuestNotificationType::Completed);
    } else {
      meta::QuestNotificationUtils::CreateQuestNotifications(*quest, context->Notifications, before, after, false);
    }
  }
}

void ServerSessionQuestManager::HandleContainerChanged(const items::ContainerChangedEventArgs& eventArgs) {
  // The container may be an item inside somebody's equipment or the equipment itself, so the id is
  // tried both ways. Containers that belong to neither, or to an equipment without a player, don't
  // concern quests.
  const items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(eventArgs.ContainerItemId);
  if (!equipment) equipment = _battleSession.FindEquipment(eventArgs.ContainerItemId);
  if (!equipment) return;
  if (const auto playerId = _battleSession.FindPlayerIdByEquipment(*equipment)) HandleEvent(*playerId, eventArgs);
}

void ServerSessionQuestManager::HandleObjectiveProgressChanged(
    const meta::QuestObjectiveProgressChangedEventArgs& eventArgs) {
  const auto playerId = _battleSession.FindPlayerIdByAccountId(eventArgs.AccountId);
  QuestsContext* context = playerId ? _playersQuests.Find(*playerId) : nullptr;
  if (!context) return;
  // Searched among this player's own quests rather than in _quests, which holds those of all
  // players.
  const auto found = std::ranges::find(context->ActiveQuests, eventArgs.QuestId, [](const auto& q) { return q->Id; });
  if (found == context->ActiveQuests.end()) return;
  const meta::Quest& quest = **found;
  const meta::QuestProgress progress = quest.GetCurrentProgress();
  // Comes before the checks below, because scripts also need to hear of a completed quest or a new
  // stage, for which no notification is made here.
  UpdateScriptProperties(quest, progress);
  // Drops objectives of stages other than the current one: with the quest at stage 2, a late
  // change in stage 1 makes no notification. Completion of the whole quest is announced by
  // HandleEvent.
  if (progress.IsCompleted || eventArgs.StageIndex != progress.CurrentStageIndex) return;
  const meta::QuestObjective* objective = quest.GetObjective(eventArgs.StageIndex, eventArgs.ObjectiveIndex);
  if (!objective || objective->Data->HideInNotifications) return;
  // The notification is sent with the next change of the player's quests.
  meta::QuestNotificationUtils::AddNotification(context->Notifications, quest,
                                                objective->IsCompleted()
                                                    ? meta::QuestNotificationType::ObjectiveCompleted
                                                    : meta::QuestNotificationType::ObjectiveChanged,
                                                eventArgs.StageIndex, eventArgs.ObjectiveIndex);
}

void ServerSessionQuestManager::HandleOperation(const ClientObjectiveProgressConfirmationMessage&,
                                                const core::ConnectionIdPtr& sender) {
  const auto playerId = _battleSession.FindPlayerIdByConnectionId(sender);
  if (!playerId) return kLog.Error("Operation sender is not recognized");
  // The message has no content, so the event carries just the player found by the connection. It
  // returns through the Watch subscription to HandleEvent, where the player's active quests decide
  // whether it counts.
  _eventManager.Publish(meta::ClientObjectiveProgressConfirmationEventArgs(*playerId));
}

// --- Messages to clients

void ServerSessionQuestManager::FlushChanges() {
  // The set holds a player once however many quests changed, so each gets one flush. It is cleared
  // after the loop, as FlushChangesForPlayer leaves it alone.
  for (const int32_t playerId : _playersWithChangedQuests) FlushChangesForPlayer(playerId);
  _playersWithChangedQuests.Clear();
}

void ServerSessionQuestManager::FlushChangesForPlayer(int32_t playerId) {
  QuestsContext* context = _playersQuests.Find(playerId);
  if (!context) return;
  // Players without a connection hear of all this when they come back.
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  if (connection && !context->ChangedQuests.empty()) {
    QuestProgressUpdatedMessage message;
    // States are made at the flush, not at the change. A quest that changed twice since the last
    // flush is listed twice, and both entries show its latest progress.
    message.ChangedQuests = meta::QuestFactory::CreateStatesFrom(context->ChangedQuests);
    _operationProcessor.Send(message, net::RpcConnectionId::Of(connection));
  }
  // Needs no check of the connection: the notification manager stores them in any case and sends
  // them only to connected players.
  if (!context->Notifications.empty()) _notificationManager.AddNotifications(playerId, context->Notifications);
  // Runs for disconnected players too, so the map's objects keep up with their quests. The lists
  // are cleared only after this, since each step above reads them.
  _interactiveObjectsManager.HandleQuest(playerId, context->ChangedQuests);
  context->ChangedQuests.clear();
  context->Notifications.clear();
}

std::vector<meta::QuestStateCompressed> ServerSessionQuestManager::FinalizeQuestsForSessionEnd(
    int32_t playerId, meta::FinishedBattleResult finishedBattleResult) {
  // An escape adds an event of its own ahead of the two general ones: Escaped gives three events,
  // any other result two.
  if (finishedBattleResult == meta::FinishedBattleResult::Escaped)
    HandleEvent(playerId, meta::EscapedEventArgs(playerId));
  HandleEvent(playerId, meta::BattleFinishedEventArgs(playerId, finishedBattleResult));
  HandleEvent(playerId, meta::FinishedSessionEventArgs(playerId));
  // Taken after the events above, so the report includes the progress they caused.
  std::vector<meta::QuestStateCompressed> report =
      meta::QuestFactory::CreateStatesFrom(GetPlayerActiveQuests(playerId));
  // Sends the last changes now rather than with the next frame, and Erase keeps FlushChanges from
  // visiting the player again for them. This has to happen before AccountFinishedSession removes
  // the player's notifications, or the new ones would miss the report.
  if (_playersWithChangedQuests.Erase(playerId)) FlushChangesForPlayer(playerId);
  return report;
}

}  // namespace battle
