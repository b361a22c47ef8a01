/*
 * Answers questions of scripts about the running session with Success or Failure: time left,
 * phase, players in a location, number of players. The nodes resolve their services and variables
 * at initialization and work out the answer anew at each update. The location node also depends on
 * what happened before: it collects players from events, so it subscribes at initialization and
 * has to unsubscribe at shutdown.
 */
#include "battle/raid/scripting/SessionNodes.h"

#include <algorithm>

#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/GameModeAccessPoint.h"
#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"
#include "meta/session/SessionEvents.h"

namespace battle {

using core::NodeState;

static NodeState SuccessIf(bool condition) {
  return condition ? NodeState::Success : NodeState::Failure;
}

// --- Time

void CheckBattleSessionTimeLeftNodeData::Describe(engine::TypeBuilder<CheckBattleSessionTimeLeftNodeData>& t) {
  t.Field("UsePercentage", &CheckBattleSessionTimeLeftNodeData::UsePercentage);
  t.Field("TimePercentLeftParam", &CheckBattleSessionTimeLeftNodeData::TimePercentLeftParam);
  t.Field("TimeLeftParam", &CheckBattleSessionTimeLeftNodeData::TimeLeftParam);
}

void CheckBattleSessionTimeLeftNode::Describe(engine::TypeBuilder<CheckBattleSessionTimeLeftNode>& t) {
  DescribeNode(t);
}

bool CheckBattleSessionTimeLeftNode::OnInitialize() {
  // Only the variable for the chosen unit is bound. The result is ignored on purpose: without a
  // variable, the threshold counts as 0 in OnUpdate.
  Resolve(_threshold, Data().UsePercentage ? Data().TimePercentLeftParam : Data().TimeLeftParam);
  return Resolve(_battleSession);
}

NodeState CheckBattleSessionTimeLeftNode::OnUpdate() {
  const auto* timer = _battleSession->EntityManager().Single<BattleSessionTimer>();
  if (!timer) return NodeState::Error;
  const IServerGameMode* gameMode = GameModeAccessPoint::TryGetGameMode(_battleSession->EntityManager());
  // Comes before the comparison, so the timer's value doesn't matter during the countdown. Without
  // a game mode, the timer alone decides.
  if (gameMode && gameMode->GameModePhase() == GameModePhase::Countdown) return NodeState::Failure;  // all is left
  float left = timer->TimeLeft;
  // Turns seconds into a fraction: 90 left of 600 give 0.15, which meets a threshold of 0.2 but
  // not one of 0.1. A duration of 0 can't be divided by and counts as nothing left.
  if (Data().UsePercentage) left = timer->Duration > 0 ? left / timer->Duration : 0;
  return SuccessIf(left <= core::BlackboardPropertyExtensions::GetFloatValueOrDefault(_threshold, 0));
}

void CheckGameModePhaseStartedNode::Describe(engine::TypeBuilder<CheckGameModePhaseStartedNode>& t) {
  // The phase is a member of the node and not part of a data record, so the type id and base are
  // given here instead of through DescribeNode.
  t.TypeId("CheckGameModePhaseStartedNode").Base<core::AbstractNode>();
  t.Field("_phase", &CheckGameModePhaseStartedNode::_phase);
}

bool CheckGameModePhaseStartedNode::OnInitialize() {
  // The game mode has to exist already, but its pointer isn't kept. OnUpdate looks it up again and
  // answers Failure if it is gone.
  return Resolve(_battleSession) && GameModeAccessPoint::TryGetGameMode(_battleSession->EntityManager());
}

NodeState CheckGameModePhaseStartedNode::OnUpdate() {
  const IServerGameMode* gameMode = GameModeAccessPoint::TryGetGameMode(_battleSession->EntityManager());
  return SuccessIf(gameMode && gameMode->GameModePhase() == _phase);
}

// --- Players

void Describe(engine::TypeBuilder<PlayerLocationState>& t) {
  t.Value("Outside", PlayerLocationState::Outside);
  t.Value("Inside", PlayerLocationState::Inside);
}

void CheckPlayerLocationStateNodeData::Describe(engine::TypeBuilder<CheckPlayerLocationStateNodeData>& t) {
  t.Field("LocationParam", &CheckPlayerLocationStateNodeData::LocationParam);
  t.Field("PlayerParam", &CheckPlayerLocationStateNodeData::PlayerParam);
  t.Field("State", &CheckPlayerLocationStateNodeData::State);
}

void CheckPlayerLocationStateNode::Describe(engine::TypeBuilder<CheckPlayerLocationStateNode>& t) {
  DescribeNode(t);
}

bool CheckPlayerLocationStateNode::OnInitialize() {
  if (!Resolve(_battleSession) || !Resolve(_eventManager) || !Resolve(_locationId, Data().LocationParam)) return false;
  Resolve(_playerId, Data().PlayerParam);
  // The player variable may stay unbound as long as IsValid accepts that for this parameter.
  // Everything that can fail comes before the subscription, so a failed initialization leaves no
  // handler behind.
  if (!ScriptingUtils::IsValid(Data().PlayerParam, _playerId)) return false;
  // Collects everybody who enters, whether or not PlayerParam matches them; OnUpdate filters. As
  // this is a set, a repeated Enter adds nothing and removing an absent player does nothing.
  _eventManager->Subscribe<meta::LocationInteractionEventArgs>(
      [this](const meta::LocationInteractionEventArgs& eventArgs) {
        if (eventArgs.LocationId != _locationId->Value) return;
        if (eventArgs.InteractionType == meta::LocationInteractionType::Enter)
          _playersInside.insert(eventArgs.PlayerId);
        else
          _playersInside.erase(eventArgs.PlayerId);
      },
      this);
  return true;
}

NodeState CheckPlayerLocationStateNode::OnUpdate() {
  const bool isInside = std::ranges::any_of(_playersInside, [this](int32_t playerId) {
    return _battleSession->FindPlayer(playerId) &&  // else the player has left the raid from inside the location
           ScriptingUtils::IsPlayerCompatible(Data().PlayerParam, _battleSession, _playerId, playerId);
  });
  // Outside is the exact opposite of Inside. If players 3 and 7 are inside and only 7 matches,
  // Inside succeeds and Outside fails; with an empty set, Outside succeeds.
  return SuccessIf(isInside == (Data().State == PlayerLocationState::Inside));
}

void CheckPlayerLocationStateNode::OnShutdown() {
  // The handler captures `this`, so it must not outlive the node. The pointer is still null if
  // initialization failed before resolving it.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void Describe(engine::TypeBuilder<PlayerType>& t) {
  t.Value("Any", PlayerType::Any);
  t.Value("Human", PlayerType::Human);
  t.Value("Bot", PlayerType::Bot);
}

void Describe(engine::TypeBuilder<PlayerState>& t) {
  t.Value("Any", PlayerState::Any);
  t.Value("Alive", PlayerState::Alive);
  t.Value("Dead", PlayerState::Dead);
}

void CheckPlayersCountNodeData::Describe(engine::TypeBuilder<CheckPlayersCountNodeData>& t) {
  t.Field("PlayerType", &CheckPlayersCountNodeData::PlayerType);
  t.Field("PlayerState", &CheckPlayersCountNodeData::PlayerState);
  t.Field("PlayerTags", &CheckPlayersCountNodeData::PlayerTags);
  t.Field("CheckAlertState", &CheckPlayersCountNodeData::CheckAlertState);
  t.Field("AlertState", &CheckPlayersCountNodeData::AlertState);
  t.Field("Count", &CheckPlayersCountNodeData::Count);
}

void CheckPlayersCountNode::Describe(engine::TypeBuilder<CheckPlayersCountNode>& t) {
  DescribeNode(t);
}

NodeState CheckPlayersCountNode::OnUpdate() {
  const CheckPlayersCountNodeData& data = Data();
  const int32_t count = _battleSession->CalculateNumberOfPlayers([&](const BattleSession::Player& player) {
    // Any skips the test; otherwise both booleans have to agree. For Human the right side is
    // false, so a bot is rejected. The next line treats Dead and Alive the same way.
    if (data.PlayerType != PlayerType::Any && player.IsBot != (data.PlayerType == PlayerType::Bot)) return false;
    if (data.PlayerState != PlayerState::Any && player.IsDead != (data.PlayerState == PlayerState::Dead)) return false;
    // The type test has already rejected humans here, so the bot manager is asked about bots only.
    if (data.PlayerType == PlayerType::Bot && data.CheckAlertState &&
        _botManager->TryGetAlertState(player.Id) != data.AlertState)
      return false;
    return data.PlayerTags.empty() ||
           std::ranges::any_of(data.PlayerTags, [&](int32_t tag) { return player.Tags.contains(tag); });
  });
  // The match is exact: with three matching players, a Count of 2 fails. A Count of 0 asks that
  // nobody matches.
  return SuccessIf(count == data.Count);
}

}  // namespace battle
