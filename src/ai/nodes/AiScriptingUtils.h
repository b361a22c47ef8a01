#pragma once

#include "ai/agents/AIAgent.h"

// Queries about a bot and its enemies, for several nodes and states. They return false when the enemy is null.
namespace ai {
class AreaManager;
}

namespace ai::AiScriptingUtils {

// Whether the enemy lives, and the bot still knows it.
bool IsEnemyValidAndAlive(const AIEnemyInfo* enemyInfo, const AIAgent& agent);
bool IsEnemyAtFireDistanceAndGunPoint(const AIEnemyInfo* enemyInfo);
// Always true for a null area.
bool IsEnemyInsideArea(const AreaManager& areaManager, engine::Entity areaEntity, const AIEnemyInfo* enemyInfo);
bool IsEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly);
bool IsMeleeEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly);

bool CanStartMeleeFight(const AIAgent& agent);
bool CanStartRangeFight(const AIAgent& agent);

// Null when the bot knows no such enemy.
engine::Entity GetNearestEnemyEntity(const AIAgent& agent, bool visibleOnly);

}  // namespace ai::AiScriptingUtils
