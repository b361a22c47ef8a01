#pragma once

#include "ai/agents/AIAgent.h"

// Questions that several nodes and states ask about a bot and its enemies. No enemy, or null, answers false.
namespace ai {
class AreaManager;
}

namespace ai::AiScriptingUtils {

// Whether the bot still knows it, and it lives.
bool IsEnemyValidAndAlive(const AIEnemyInfo* enemyInfo, const AIAgent& agent);
bool IsEnemyAtFireDistanceAndGunPoint(const AIEnemyInfo* enemyInfo);
// Everybody is, when the area is null.
bool IsEnemyInsideArea(const AreaManager& areaManager, engine::Entity areaEntity, const AIEnemyInfo* enemyInfo);
bool IsEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly);
bool IsMeleeEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly);

bool CanStartMeleeFight(const AIAgent& agent);
bool CanStartRangeFight(const AIAgent& agent);

// Null when there is none.
engine::Entity GetNearestEnemyEntity(const AIAgent& agent, bool visibleOnly);

}  // namespace ai::AiScriptingUtils
