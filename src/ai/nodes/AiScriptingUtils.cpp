/*
 * Answers questions about a bot's enemies and its readiness to fight, from data that the agent
 * already holds. The functions change nothing and keep no state, so they can be called in any
 * order; the stricter checks build on the simpler ones.
 */
#include "ai/nodes/AiScriptingUtils.h"

#include "ai/navigation/AreaManager.h"

namespace ai::AiScriptingUtils {

// Returns whether nothing is more urgent than the fight: no ambush, cover or grenade.
static bool IsFreeToFight(const AIAgent& agent) {
  const AIState required = agent.Controller.RequiredState;
  return required != AIState::Ambush && required != AIState::Cover && !agent.Blackboard.DangerObjectEntity;
}

bool IsEnemyValidAndAlive(const AIEnemyInfo* enemyInfo, const AIAgent& agent) {
  // The null check has to come first, since the lookup uses the enemy's entity.
  return enemyInfo && agent.EnemiesList.Has(enemyInfo->CharacterEntity) && !enemyInfo->IsDead();
}

bool IsEnemyAtFireDistanceAndGunPoint(const AIEnemyInfo* enemyInfo) {
  return enemyInfo && enemyInfo->AtGunpoint && enemyInfo->AtFireDistance;
}

bool IsEnemyInsideArea(const AreaManager& areaManager, engine::Entity areaEntity, const AIEnemyInfo* enemyInfo) {
  return !areaEntity || (enemyInfo && areaManager.IsAreaContainsPoint(areaEntity, enemyInfo->Position()));
}

bool IsEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly) {
  return enemyInfo && !(visibleOnly && enemyInfo->BehindObstacle);
}

bool IsMeleeEnemyOutOfObstacle(const AIEnemyInfo* enemyInfo, bool visibleOnly) {
  return IsEnemyOutOfObstacle(enemyInfo, visibleOnly) && enemyInfo->IsMeleeFightTarget;
}

bool CanStartMeleeFight(const AIAgent& agent) {
  return agent.EnemyInfo && agent.FightMode == AiFightMode::Melee && IsFreeToFight(agent);
}

bool CanStartRangeFight(const AIAgent& agent) {
  const AIEnemyInfo* enemy = agent.EnemyInfo.get();
  // An obstacle only prevents the fight when the enemy is at fire distance. One that is behind an
  // obstacle but not at fire distance passes this check.
  return enemy && !(enemy->BehindObstacle && enemy->AtFireDistance) && agent.FightMode == AiFightMode::Range &&
         IsFreeToFight(agent);
}

engine::Entity GetNearestEnemyEntity(const AIAgent& agent, bool visibleOnly) {
  const AIEnemyInfo* nearest = nullptr;
  // Without visibleOnly, enemies behind obstacles take part, too. Of two enemies at the same
  // distance, the first in the list wins.
  for (const auto& [entity, enemy] : agent.EnemiesList)
    if (IsEnemyOutOfObstacle(enemy.get(), visibleOnly) && (!nearest || enemy->Distance < nearest->Distance))
      nearest = enemy.get();
  return nearest ? nearest->CharacterEntity : engine::Entity();
}

}  // namespace ai::AiScriptingUtils
