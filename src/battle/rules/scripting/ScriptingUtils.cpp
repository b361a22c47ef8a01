/*
 * Turns a script node's choice of players into a test of one player or a walk over the session's
 * players. The selection type decides the path: a specified player's id comes from a blackboard
 * property, while the other selections are judged by the session's data. The list builder goes
 * through the walk, so both choose the same players.
 */
#include "battle/rules/scripting/ScriptingUtils.h"

#include "battle/rules/session/BattleSession.h"

namespace battle::ScriptingUtils {

using core::PlayerSelectionType;

bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession& battleSession,
                        int32_t playerId) {
  if (battleSession.IsPlayerIsDead(playerId)) return false;
  if (playerParam.PlayerType() == PlayerSelectionType::AnyHumanPlayer) return !battleSession.IsBotPlayer(playerId);
  // Any other selection ends in false here, even for a living player, so callers have to handle
  // the remaining kinds themselves.
  return playerParam.PlayerType() == PlayerSelectionType::AnyAiPlayer && battleSession.IsBotPlayer(playerId);
}

bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession* battleSession,
                        const core::IntegerProperty* playerIdProperty, int32_t playerId) {
  if (!battleSession) return false;
  switch (playerParam.PlayerType()) {
    case PlayerSelectionType::Nobody:
      return false;
    case PlayerSelectionType::Anyone:
      return true;
    case PlayerSelectionType::SpecificPlayer:
      // Without the property nobody matches. If it holds 7, only player 7 matches, and only while
      // alive.
      return playerIdProperty && playerIdProperty->Value == playerId && !battleSession->IsPlayerIsDead(playerId);
    default:
      return IsPlayerCompatible(playerParam, *battleSession, playerId);
  }
}

void ForAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                            const BattleSession* battleSession, engine::FunctionRef<void(int32_t playerId)> callback) {
  if (!battleSession || playerParam.PlayerType() == PlayerSelectionType::Nobody) return;
  // A specified player needs no walk over the session: the id goes straight to the callback, and a
  // property that isn't an integer leads to no call.
  if (playerParam.IsPlayerSpecified()) {
    if (const auto* id = engine::As<const core::IntegerProperty>(playerParam.GetProperty(blackboard)))
      callback(id->Value);
    return;
  }
  const bool isAnyone = playerParam.PlayerType() == PlayerSelectionType::Anyone;
  battleSession->TraversePlayerIds([&](int32_t playerId) {
    // The overload called here answers false for "anyone", so that selection gets its own check
    // for living players.
    if (isAnyone ? !battleSession->IsPlayerIsDead(playerId) : IsPlayerCompatible(playerParam, *battleSession, playerId))
      callback(playerId);
  });
}

void CollectAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                                const BattleSession* battleSession, std::vector<int32_t>& players) {
  ForAllCompatiblePlayer(playerParam, blackboard, battleSession,
                         [&](int32_t playerId) { players.push_back(playerId); });
}

bool IsValid(const core::PlayerPropertyParam& playerParam, const core::IBlackboardProperty* playerIdProperty) {
  return playerIdProperty || !playerParam.IsPlayerSpecified();
}

}  // namespace battle::ScriptingUtils
