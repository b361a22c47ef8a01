#pragma once

#include <cstdint>
#include <vector>

#include "core/scripting/BlackboardParams.h"
#include "core/scripting/Properties.h"
#include "engine/base/FunctionRef.h"

namespace battle {

class BattleSession;

// Which players of a session a node is about.
namespace ScriptingUtils {

// For "any human" and "any bot" alone; the dead are neither.
bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession& battleSession,
                        int32_t playerId);
// For every kind of selection; "anyone" may be dead. The property is the parameter's, found before. Without a session
// nobody is.
bool IsPlayerCompatible(const core::PlayerPropertyParam& playerParam, const BattleSession* battleSession,
                        const core::IntegerProperty* playerIdProperty, int32_t playerId);

// Visits the living, in the session's order. One that is specified is visited dead or alive.
void ForAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                            const BattleSession* battleSession, engine::FunctionRef<void(int32_t playerId)> callback);
// Appends them to the list.
void CollectAllCompatiblePlayer(const core::PlayerPropertyParam& playerParam, const core::IBlackboard& blackboard,
                                const BattleSession* battleSession, std::vector<int32_t>& players);

// Whether the property is there if one is needed.
bool IsValid(const core::PlayerPropertyParam& playerParam, const core::IBlackboardProperty* playerIdProperty);

}  // namespace ScriptingUtils
}  // namespace battle
