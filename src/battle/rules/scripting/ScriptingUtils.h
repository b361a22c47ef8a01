#pragma once

#include <cstdint>
#include <vector>

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "engine/base/FunctionRef.h"

namespace battle {

class BattleSession;

// Select the players of a session whom a script node concerns.
namespace ScriptingUtils {

// Only for the selections "any human" and "any bot"; dead players never match.
bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession& battleSession,
                        int32_t playerId);
// For all kinds of selection; "anyone" includes dead players. `playerIdProperty` is the property that the parameter
// names. Without a session no player matches.
bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession* battleSession,
                        const core::IntegerProperty* playerIdProperty, int32_t playerId);

// Visits living players, in the session's order. A player that is selected by id is visited dead or alive.
void ForAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                            const BattleSession* battleSession, engine::FunctionRef<void(int32_t playerId)> callback);
// Appends the selected players to the list.
void CollectAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                                const BattleSession* battleSession, std::vector<int32_t>& players);

// Whether the property exists, or the selection needs none.
bool IsValid(const core::PlayerPropertyParam& playerParam, const core::IBlackboardProperty* playerIdProperty);

}  // namespace ScriptingUtils
}  // namespace battle
