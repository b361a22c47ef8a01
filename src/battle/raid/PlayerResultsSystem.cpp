/*
 * Turns exits, deaths and ended or cancelled sessions into results, in two steps: a short message
 * tells the player, then a report with the full data goes to RaidSession. Tags on the character
 * lead it from one step to the next, and because they are added through the command buffer, the
 * second step comes in a later update. HandleLostSignal does both steps in one call for players
 * whose session is over. The paths can meet at the same player, so both report methods go on only
 * if TryBeginResult agrees.
 */
#include "battle/raid/PlayerResultsSystem.h"

#include "battle/rules/damage/Health.h"
#include "battle/rules/items/IItemsConditionManager.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/statistics/IServerExperienceManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/HandshakeMessages.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Statuses = BattleSession::Statuses;

namespace {

const engine::Logger kLog = engine::Logger::Get("PlayerResultsSystem");

// RegisterConfigVars fills both pointers. It has to run before a system is constructed, because
// the constructor reads _cancelationTimeout through its pointer.
core::ConfigVar* _leavingDetectionTimeout;
core::ConfigVar* _cancelationTimeout;

// A character without a Position gives an empty string, so the log lines that use this work for it
// too.
std::string PositionOf(const engine::World& world, Entity character) {
  const auto* position = world.Get<engine::Position>(character);
  return position ? position->value.ToString() : std::string();
}

void ClearPhantomItems(const items::Equipment& equipment) {
  const items::Item* storage = equipment.GetItemFromSlot(items::EquipmentSlotType::PhantomItemsStorage);
  if (storage && storage->IsContainer()) storage->Container()->RemoveAllItems();
}

}  // namespace

void PlayerResultsSystem::Describe(engine::TypeBuilder<PlayerResultsSystem>& t) {
  t.Base<engine::System>();
}
void PlayerResultsSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").After("ServerBattleStateSystem").On(engine::WorldKind::Server).ByHand();
}

void PlayerResultsSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_leavingDetectionTimeout,
                         {"game.session_server.timeout_for_leaving_detection", "60",
                          "If player before lost-in-session was disconnected and AFK more than this value, we detect "
                          "it as drop-the-game"});
  // This value is read once, in the constructor, so a change reaches only systems created later.
  // The timeout above is read anew for each lost match.
  vars.RegisterConfigVar(_cancelationTimeout, {"game.session_server.update_session_cancelation_timeout", "5",
                                               "How often session server will check session canceletion on meta"});
}

// The waiting time starts with a whole interval, so with the default of 5 the first check comes
// about five seconds after creation and not in the first update.
PlayerResultsSystem::PlayerResultsSystem(const RaidServices& services)
    : _services(services),
      _session(services.Session),
      _battleSession(services.Session.BattleSession()),
      _updateSessionCancelationTimeout(_cancelationTimeout->FloatValue()),
      _updateSessionCancelationWaiting(_updateSessionCancelationTimeout) {}

void PlayerResultsSystem::OnCreate() {
  _exits = NewQuery().All<GotOutEvent>();
  // Characters whose players were told of the escape but have no report yet. BattleResultTag,
  // added in MakeResult, takes them out again.
  _escaped = NewQuery().All<net::PlayerId, EscapedTag>().None<BattleResultTag>();
  _killed = NewQuery().All<net::PlayerId, CharacterBase, IsDeadState>().None<KilledTag>();
  // Characters with CharacterBotOwner can match the query for killed ones and get a
  // LostMatchEvent, but they stop there: no message and no report follow.
  _lostMatches =
      NewQuery().All<net::PlayerId, LostMatchEvent, CharacterBase>().None<BattleResultTag, CharacterBotOwner>();
  // HandleSessionFinished hands over the lost players' results before it returns, so the game mode
  // gets a task that already covers them.
  _services.EventManager.Subscribe<GameModePhaseChangedEventArgs>(
      [this](const GameModePhaseChangedEventArgs& eventArgs) {
        if (eventArgs.Phase == GameModePhase::Shutdown)
          _services.GameMode.SetHandleSessionFinishedTask(HandleSessionFinished());
      },
      this);
  // The handler doesn't work out who split the item. It adds the pair of ids to the statistics of
  // each player who has some.
  _services.EventManager.Subscribe<items::ItemSplitOffEventArgs>(
      [this](const items::ItemSplitOffEventArgs& eventArgs) {
        _battleSession.TraversePlayerIds([&](int32_t playerId) {
          if (meta::BattlePlayerStatistics* statistics = _battleSession.GetPlayerStatistics(playerId))
            statistics->AddSplitOffItem(eventArgs.ItemId, eventArgs.SourceItemId);
        });
      },
      this);
}

// Tasks end first, because a cancellation check goes on in this system after its wait. The key is
// the `this` that was given to both subscriptions, so one call removes both.
void PlayerResultsSystem::OnDestroy() {
  EndTasks();
  _services.EventManager.UnsubscribeByKey(this);
}

// A death needs three updates: the first adds KilledTag and LostMatchEvent, the second tells the
// player and adds LostMatchTag, the third makes the report. Quest changes are flushed last, so
// that those made while results are finalized above are included.
void PlayerResultsSystem::OnUpdate() {
  UpdateSessionCancellation();
  UpdateEscapedPlayers();
  UpdateKilledPlayers();
  UpdateLostMatchPlayers();
  _services.QuestManager.FlushChanges();
}

// --- Escaped players

void PlayerResultsSystem::UpdateEscapedPlayers() {
  engine::World& world = GetWorld();
  Each(_exits, [&](Entity event) {
    const Entity character = world.Get<GotOutEvent>(event)->Entity;
    // The event is destroyed even if the exit turns out not to count, so it isn't looked at again
    // in later updates.
    Commands().Destroy(event);
    // True when the exit doesn't count: the character is no longer a player's character, is dead,
    // or already has an escape or a lost match. This keeps a player who died at the exit from
    // getting out.
    const bool isOut = !world.Has<CharacterBase>(character) || !world.Has<net::PlayerId>(character) ||
                       world.Has<IsDeadState>(character) || world.Has<EscapedTag>(character) ||
                       world.Has<BattleResultTag>(character) || world.Has<LostMatchEvent>(character);
    if (isOut) return;
    HandlePlayerEscaped(world.Get<net::PlayerId>(character)->Value);
    Commands().Add(character, EscapedTag());
  });
  // EscapedTag is still in the command buffer for characters from the loop above, so this loop
  // finds those tagged in an earlier update.
  Each(_escaped, [&](Entity character) { ReportPlayerEscaped(world.Get<net::PlayerId>(character)->Value); });
}

// Sends only the kind of result. The statistics and experience follow in a second
// BattleFinishedMessage, which RaidSession sends when its report is done.
void PlayerResultsSystem::HandlePlayerEscaped(int32_t playerId) {
  const Entity character = _battleSession.GetPlayerEntity(playerId);
  if (!character) return;
  kLog.Info("Handling player escaped (playerId={playerId};position={position})", playerId,
            PositionOf(GetWorld(), character));
  BattleFinishedMessage message;
  message.Result = FinishedBattleResult::Escaped;
  SendTo(_battleSession.GetPlayerConnection(playerId), message);
}

void PlayerResultsSystem::ReportPlayerEscaped(int32_t playerId) {
  const Entity character = _battleSession.GetPlayerEntity(playerId);
  // The character is checked first, so TryBeginResult isn't called for a player who has none.
  if (!character || !_session.TryBeginResult(playerId)) return;
  kLog.Info("Report player {PlayerId} escaped result", playerId);
  std::optional<RaidSession::PlayerResult> result = TryMakeResult(playerId, FinishedBattleResult::Escaped);
  // Without a result only the status changes: the character stays, and neither the despawn request
  // nor the report follows.
  if (!result) return _battleSession.SetPlayerStatus(playerId, Statuses::Escaped);
  // The result already holds the entity, so RaidSession can still see that the player had a
  // character after the link is cleared here. The despawn request uses the local copy for the same
  // reason.
  _battleSession.SetPlayerEntity(playerId, {});
  SendEscapeFromBattleMessage(playerId);
  Commands().Add(Commands().Create(), CharacterDespawnRequest{playerId, character});
  _session.Report(*std::move(result));
}

void PlayerResultsSystem::SendEscapeFromBattleMessage(int32_t playerId) {
  engine::Call(Commands(), net::EscapeFromBattleMessage{playerId}, engine::ToAll());
}

// --- Players who lost the raid

void PlayerResultsSystem::UpdateKilledPlayers() {
  Each(_killed, [this](Entity character) {
    kLog.Info("Handle player {PlayerId} killed", GetWorld().Get<net::PlayerId>(character)->Value);
    // KilledTag keeps the query from finding this death again, and LostMatchEvent passes it on to
    // UpdateLostMatchPlayers.
    Commands().Add(character, KilledTag());
    Commands().Add(character, LostMatchEvent{FinishedBattleResult::Died});
  });
}

void PlayerResultsSystem::UpdateLostMatchPlayers() {
  Each(_lostMatches, [this](Entity character) {
    const int32_t playerId = GetWorld().Get<net::PlayerId>(character)->Value;
    const FinishedBattleResult battleResult = GetWorld().Get<LostMatchEvent>(character)->BattleResult;
    // The same character comes through here twice: without LostMatchTag the player is told, and
    // with it the result is reported. BattleResultTag then ends the matching.
    if (GetWorld().Has<LostMatchTag>(character))
      ReportPlayerLostMatch(playerId, battleResult);
    else
      HandlePlayerLostMatch(playerId, battleResult);
  });
}

void PlayerResultsSystem::HandlePlayerLostMatch(int32_t playerId, FinishedBattleResult battleResult) {
  // HandleLostSignal doesn't come here with Escaped, because it counts a character with EscapedTag
  // as told.
  if (battleResult == FinishedBattleResult::Escaped)
    return kLog.Error("HandlePlayerLostMatch called with Escaped battle result, but it's a battle result for win!");
  const Entity character = _battleSession.GetPlayerEntity(playerId);
  if (!character || _session.HasResult(playerId)) return;

  // This only marks the log line and doesn't change the result. With the default of 60, a player
  // who has been disconnected for 75 seconds is marked, while one at exactly 60 is not.
  std::string leavingDetected;
  if (const auto disconnectedAt = _battleSession.GetPlayerDisconnectedAtUtc(playerId)) {
    const double seconds = (core::DateTimeUtils::UtcNow() - *disconnectedAt).Seconds();
    if (seconds > _leavingDetectionTimeout->FloatValue())
      leavingDetected = "LEAVING_DETECTED(" + std::to_string(seconds) + ")";
  }
  kLog.Info(
      "Handling player lost match {leavingDetected} "
      "(playerId={playerId};battleResult={battleResult};position={position})",
      leavingDetected, playerId, battleResult, PositionOf(GetWorld(), character));

  BattleFinishedMessage message;
  message.Result = battleResult;
  // Stays empty for a player whose signal was lost while alive, because GetKillerInfo asks for a
  // dead character.
  message.KillerInfo = GetKillerInfo(character);
  if (const Entity connection = _battleSession.GetPlayerConnection(playerId))
    SendTo(connection, message);
  else
    kLog.Info("Can't send BattleFinishedMessage at HandlePlayerLostMatch for null connection (maybe leave session)");
  // Added even if there was no connection to send to. Without the tag, UpdateLostMatchPlayers
  // would come back to this step and not reach the report.
  Commands().Add(character, LostMatchTag());
}

void PlayerResultsSystem::ReportPlayerLostMatch(int32_t playerId, FinishedBattleResult battleResult) {
  if (!_session.TryBeginResult(playerId)) return;
  kLog.Info("Reporting player lost match (playerId={playerId};battleResult={battleResult})", playerId, battleResult);
  // The status is set before the result is made, so the player no longer counts as Normal even if
  // making it fails. Any result other than Died becomes LostSignal here.
  _battleSession.SetPlayerStatus(playerId,
                                 battleResult == FinishedBattleResult::Died ? Statuses::Dead : Statuses::LostSignal);
  // A missing character doesn't stop the report: MakeResult then leaves out the tag and the killer
  // info.
  if (!_battleSession.GetPlayerEntity(playerId))
    kLog.Warn("Problem while ReportPlayerLostMatch - null player entity (playerId={playerId})", playerId);
  std::optional<RaidSession::PlayerResult> result = TryMakeResult(playerId, battleResult);
  if (result) _session.Report(*std::move(result));
}

// Gives nothing unless the character is dead, its last hit is recent enough and the assaulter has
// a player id. Damage from anything without a player id therefore names no killer.
std::optional<meta::BattleKillerInfo> PlayerResultsSystem::GetKillerInfo(Entity playerEntity) const {
  const engine::World& world = GetWorld();
  const auto* lastHit = world.Get<DamageLastHit>(playerEntity);
  if (!lastHit || !world.Has<IsDeadState>(playerEntity)) return std::nullopt;
  // The last tick still counts: with TrackableDamageLastTick at 500, the hit is used at tick 500
  // and dropped at tick 501.
  if (GetGameTime().Tick > lastHit->TrackableDamageLastTick) return std::nullopt;
  const auto* killerId = world.Get<net::PlayerId>(lastHit->Assaulter);
  if (!killerId) return std::nullopt;

  const int32_t killer = killerId->Value;
  const auto* victimId = world.Get<net::PlayerId>(playerEntity);
  const items::Item* assaultingItem = _battleSession.ItemsManager().Find(lastHit->AssaultingItemId);
  meta::BattleKillerInfo info;
  info.SelfDestruct = victimId && victimId->Value == killer;
  // If the killer is no longer in the session, the name fields keep their defaults and the
  // remaining fields are still filled in.
  if (const BattleSession::Player* player = _battleSession.FindPlayer(killer)) {
    info.KillerNickname = player->NicknameData.FullName.value_or(std::string());
    info.KillerFirstName = player->NicknameData.FirstName;
    info.KillerLastName = player->NicknameData.LastName;
  }
  info.KillerCharacterPlatformTemplateId = _battleSession.GetCharacterPlatformId(killer);
  info.KillerAuthenticatorChipTemplateId = _battleSession.GetAuthenticatorChipTemplateId(killer);
  // If the items manager no longer has the item, its template id is empty, but the item id below
  // still comes from the hit.
  info.AssaultingItemTemplateId = assaultingItem ? assaultingItem->TemplateId() : UniqueId::Empty;
  info.AssaultingItemId = lastHit->AssaultingItemId;
  info.CartridgeTemplateId = lastHit->CartridgeTemplateId;
  info.Distance = lastHit->Distance;
  info.BodyPart = lastHit->BodyPart;
  return info;
}

// --- Making a player's result

std::optional<RaidSession::PlayerResult> PlayerResultsSystem::TryMakeResult(int32_t playerId,
                                                                            FinishedBattleResult battleResult) {
  // Steps that MakeResult took before an exception aren't undone, such as the tag on the character
  // or the aborted operations.
  try {
    return MakeResult(playerId, battleResult);
  } catch (const std::exception& exception) {
    kLog.Error(exception, "The result of a player couldn't be made (playerId={playerId})", playerId);
    return std::nullopt;
  }
}

// Works on the player's live equipment. The final condition, the prices, the emptied phantom
// storage and the non-mint mark are applied to it first, and only then is EquipmentAfterSession
// made from it. A change placed after that step would be missing from the report.
std::optional<RaidSession::PlayerResult> PlayerResultsSystem::MakeResult(int32_t playerId,
                                                                         FinishedBattleResult battleResult) {
  const bool isEscaped = battleResult == FinishedBattleResult::Escaped;
  const Entity character = _battleSession.GetPlayerEntity(playerId);
  const Entity connection = _battleSession.GetPlayerConnection(playerId);
  // Added before the data checks, so that a character whose result can't be made leaves the
  // queries as well and isn't tried again in each update.
  if (character) Commands().Add(character, BattleResultTag());
  // Ends the connection's item operations before the equipment is read, so that they don't change
  // it while the result is being made.
  if (connection) _battleSession.ItemsOperationProcessor().Abort(net::RpcConnectionId::Of(connection));

  const meta::Account* account = _battleSession.GetPlayerAccount(playerId);
  items::Equipment* equipment = _battleSession.GetPlayerEquipment(playerId);
  meta::BattlePlayerStatistics* statistics = _battleSession.GetPlayerStatistics(playerId);
  // An account with an empty id is treated like a missing one, because the rest of the result is
  // looked up by that id.
  if (!account || account->GetId().IsEmpty() || !equipment || !statistics) {
    kLog.Error(
        isEscaped
            ? "No data for ReportPlayerEscaped (accountId={accountId};equipment={equipment};statistics={statistics})"
            : "No data for ReportPlayerLostMatch (accountId={accountId};equipment={equipment};statistics={statistics})",
        account ? account->GetId() : UniqueId::Empty, equipment != nullptr, statistics != nullptr);
    return std::nullopt;
  }
  const UniqueId accountId = account->GetId();
  _services.ItemsConditionManager.ApplyFinalConditionForEquipment(*equipment);
  _session.AccountMetaManager().ConfigureInSessionPrices(*equipment);
  statistics->SetFinalEquipment(*equipment, !isEscaped);

  RaidSession::PlayerResult result{.PlayerId = playerId, .PlayerEntity = character, .PlayerConnection = connection};
  meta::AccountFinishedSessionParameter& parameter = result.Parameter;
  parameter.SkillsExperience = _services.ExperienceManager.GetSkillsExperience(playerId);
  parameter.EarnedExperience = _services.ExperienceManager.GetFinalEarnedExperience(battleResult, equipment, playerId);
  // The experience manager may refine the result: an Escaped player can come back as
  // EscapedTooEarly, which is checked below. The player's message keeps the plain battleResult.
  parameter.BattleResult = parameter.EarnedExperience.BattleResult;
  // A player who lost and had left the session earns nothing: all fields of EarnedExperience go
  // back to their defaults except BattleResult. SkillsExperience is a separate field and stays.
  if (!isEscaped && _battleSession.IsPlayerLeaveSession(playerId))
    parameter.EarnedExperience = {.BattleResult = parameter.BattleResult};

  parameter.QuestStates = FinallyUpdateQuestsProgressAndGetStates(playerId, accountId, battleResult);
  ClearPhantomItems(*equipment);
  if (parameter.BattleResult == meta::BattleResultType::EscapedTooEarly) items::EquipmentUtils::SetNonMint(*equipment);
  if (!isEscaped && character) parameter.KillerInfo = GetKillerInfo(character);

  const items::IItemStatusProvider* itemStatuses = _battleSession.GetItemStatusProvider(playerId);
  parameter.AccountId = accountId;
  // Has to be read before the report, because RaidSession forgets the account's stored equipment
  // at the end of it. The next line builds on this value.
  parameter.EquipmentBeforeSession = _session.Equipments().GetEquipmentBeforeSession(accountId);
  parameter.LastSeenItemsStates = GetLastSeenItemsStates(parameter.EquipmentBeforeSession, itemStatuses);
  parameter.EquipmentAfterSession = items::EquipmentFactory::CreateDtoFrom(*equipment, itemStatuses);
  parameter.SessionId = _session.Configuration().SessionId;
  parameter.MapName = _session.Configuration().SessionInfo.MapName;
  parameter.SessionCurrencies = _session.AccountMetaManager().GetAccountCurrencyDtos(accountId);
  parameter.BoughtItemIds = _session.AccountMetaManager().GetBoughtItemIds(accountId);
  parameter.Statistics = statistics->GetRawData();
  _services.NotificationManager.AccountFinishedSession(playerId, parameter);

  // The message gets copies, because RaidSession moves the parameter away when it reports.
  result.Message.Result = battleResult;
  result.Message.Statistics = parameter.Statistics;
  result.Message.EarnedExperience = parameter.EarnedExperience;
  result.Message.KillerInfo = parameter.KillerInfo;
  return result;
}

std::vector<meta::QuestStateCompressed> PlayerResultsSystem::FinallyUpdateQuestsProgressAndGetStates(
    int32_t playerId, const UniqueId& accountId, FinishedBattleResult finishedBattleResult) {
  // Missing quests don't stop the result: the problem is logged and the player's list of quest
  // states stays empty.
  if (_services.QuestManager.HasPlayerActiveQuests(playerId))
    return _services.QuestManager.FinalizeQuestsForSessionEnd(playerId, finishedBattleResult);
  kLog.Fatal("Session quest manager active quests for [player {PlayerId}|account {AccountId}] are not initialized!",
             playerId, accountId);
  return {};
}

// Searches the whole session's items, not the player's equipment, for what the player brought in.
// Items that are gone are left out, so three items with one destroyed give two states. Without a
// list of items the result is empty.
std::vector<items::ItemDto> PlayerResultsSystem::GetLastSeenItemsStates(
    const items::EquipmentDto& equipmentBefore, const items::IItemStatusProvider* itemStatusProvider) const {
  std::vector<items::ItemDto> states;
  if (!equipmentBefore.Items) return states;
  for (const items::ItemDto& item : *equipmentBefore.Items)
    if (const items::Item* existing = _battleSession.ItemsManager().Find(item.Id))
      states.push_back(items::ItemFactory::CreateDtoFrom(*existing, itemStatusProvider));
  return states;
}

// Does nothing for a null connection, so HandlePlayerEscaped needs no check of its own.
// HandlePlayerLostMatch has one in order to log the case.
void PlayerResultsSystem::SendTo(Entity connection, const BattleFinishedMessage& message) const {
  if (connection) _services.OperationProcessor.Send(message, net::RpcConnectionId::Of(connection));
}

net::GameTime PlayerResultsSystem::GetGameTime() const {
  return net::GlobalGameTimeProvider(GetWorld()).GetGameTime();
}

// --- Cancelled and finished sessions

void PlayerResultsSystem::UpdateSessionCancellation() {
  _updateSessionCancelationWaiting -= GetWorld().Time().delta;
  if (_updateSessionCancelationWaiting > 0) return;
  _updateSessionCancelationWaiting = _updateSessionCancelationTimeout;
  // While a check from the last round is still running, no new round starts. The waiting time was
  // already reset, so the next try comes a whole interval later. An empty list passes.
  if (!std::ranges::all_of(_cancelationChecks, &engine::AnyTask::IsFinished)) return;
  _cancelationChecks.clear();
  // Only disconnected players without a result are asked about, so a connected player costs no
  // request.
  for (const int32_t playerId : _battleSession.GetHumanPlayerIds(Statuses::Normal))
    if (_battleSession.GetPlayerDisconnectedAtUtc(playerId) && !_session.HasResult(playerId))
      _cancelationChecks.push_back(UpdateSessionCancellation(playerId));
}

engine::Task<> PlayerResultsSystem::UpdateSessionCancellation(int32_t playerId) {
  const engine::Task<bool> check =
      _session.AccountMetaManager().CheckAccountCanceledSession(_battleSession.GetPlayerAccount(playerId)->GetId());
  const bool isCanceled = co_await check;
  // The player may have died, got out or received a result during the wait. HandleLostSignal looks
  // at the character's state anew, and its steps stop if there already is a result.
  if (isCanceled) HandleLostSignal({playerId});
}

// Not a coroutine: the results are handed to RaidSession before Finish is called, so Finish waits
// for them too. The returned task comes from RaidSession and isn't one of this system's own.
engine::Task<> PlayerResultsSystem::HandleSessionFinished() {
  HandleLostSignal(_battleSession.GetHumanPlayerIds(Statuses::Normal));
  return _session.Finish();
}

// Tells all the players first and then makes the reports. The results are kept in a local list,
// because tags added by the first loop are still in the command buffer during the second.
void PlayerResultsSystem::HandleLostSignal(const std::vector<int32_t>& playerIds) {
  const engine::World& world = GetWorld();
  std::vector<std::pair<int32_t, FinishedBattleResult>> results;
  for (const int32_t playerId : playerIds) {
    // A death or an escape counts, even if the player wasn't told yet.
    const Entity character = _battleSession.GetPlayerEntity(playerId);
    // The escape is tested first, so a character that got out and then died before the report
    // still counts as Escaped.
    const FinishedBattleResult result = world.Has<EscapedTag>(character)    ? FinishedBattleResult::Escaped
                                        : world.Has<IsDeadState>(character) ? FinishedBattleResult::Died
                                                                            : FinishedBattleResult::LostSignal;
    // EscapedTag means told, because UpdateEscapedPlayers sends the message just before it adds
    // the tag.
    const bool isTold = world.Has<EscapedTag>(character) || world.Has<LostMatchTag>(character);
    if (!isTold) HandlePlayerLostMatch(playerId, result);
    results.emplace_back(playerId, result);
  }
  for (const auto& [playerId, result] : results) {
    if (result == FinishedBattleResult::Escaped)
      ReportPlayerEscaped(playerId);
    else
      ReportPlayerLostMatch(playerId, result);
  }
}

}  // namespace battle
