/*
 * Chooses which known enemy a bot fights and marks the ones to fight in close combat. The nodes
 * share the agent's EnemiesList and its current target: selectors read the distance, obstacle flag
 * and ratings stored in each entry and set the target through SetEnemyTarget.
 * UpdateMeleeFightRatingNode writes the IsMeleeFightTarget mark that SelectMeleeTargetNode and
 * HasEnemyNode read, so their answers are only as fresh as its last run. The nearest and melee
 * selectors search the list only when the current target no longer suffices, while
 * SelectDangerousTargetNode looks for a worse enemy first.
 */
#include "ai/nodes/TargetNodes.h"

#include <algorithm>

#include "ai/navigation/AreaManager.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/nodes/AiScriptingUtils.h"
#include "battle/raid/scripting/ScriptEntities.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// Returns the entity in the variable, or none without a variable.
static engine::Entity ToEntity(const core::EntityProperty* property) {
  return property ? battle::ToEntity(property->Value) : engine::Entity();
}

// --- Conditions

void HasEnemyNodeData::Describe(engine::TypeBuilder<HasEnemyNodeData>& t) {
  t.Field("ExcludeInvisibleTargets", &HasEnemyNodeData::ExcludeInvisibleTargets);
  t.Field("ExcludeMeleeTargets", &HasEnemyNodeData::ExcludeMeleeTargets);
}

void HasEnemyNode::Describe(engine::TypeBuilder<HasEnemyNode>& t) {
  DescribeNode(t);
}

NodeState HasEnemyNode::OnUpdate() {
  return SuccessIf(std::ranges::any_of(Agent().EnemiesList, [this](const auto& entry) {
    const AIEnemyInfo& enemy = *entry.second;
    return !enemy.IsDead() && !(Data().ExcludeInvisibleTargets && enemy.BehindObstacle) &&
           !(Data().ExcludeMeleeTargets && enemy.IsMeleeFightTarget);
  }));
}

void LostEnemyTargetNode::Describe(engine::TypeBuilder<LostEnemyTargetNode>& t) {
  DescribeNode(t);
}

NodeState LostEnemyTargetNode::OnUpdate() {
  Agent().SetEnemyTarget(nullptr);
  return NodeState::Success;
}

// --- Target selectors

void SelectTargetNodeData::Describe(engine::TypeBuilder<SelectTargetNodeData>& t) {
  t.Field("AreaEntityParam", &SelectTargetNodeData::AreaEntityParam);
  t.Field("VisibleOnly", &SelectTargetNodeData::VisibleOnly);
}

void AbstractTargetSelector::Describe(engine::TypeBuilder<AbstractTargetSelector>& t) {
  t.Base<AbstractNodeWithAgent>();
}

bool AbstractTargetSelector::InitializeSelector(const SelectTargetNodeData& data) {
  // The result isn't checked because the area is optional: _areaEntity may stay null, and ToEntity
  // then yields an empty entity. The area manager is required, since both area checks dereference
  // it.
  Resolve(_areaEntity, data.AreaEntityParam);
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_areaManager);
}

bool AbstractTargetSelector::IsInsideArea(const AIEnemyInfo& enemy) const {
  return AiScriptingUtils::IsEnemyInsideArea(*_areaManager, ToEntity(_areaEntity), &enemy);
}

bool AbstractTargetSelector::IsPartlyInsideArea(const AIEnemyInfo& enemy) const {
  return IsInsideArea(enemy) || _areaManager->IsAreaContainsPoint(ToEntity(_areaEntity), enemy.EyePosition());
}

bool AbstractTargetSelector::SelectNearest(bool visibleOnly, bool meleeOnly) {
  std::shared_ptr<AIEnemyInfo> nearest;
  for (const auto& [entity, enemy] : Agent().EnemiesList) {
    if (!IsPartlyInsideArea(*enemy) || (visibleOnly && enemy->BehindObstacle)) continue;
    if (meleeOnly && !enemy->IsMeleeFightTarget) continue;
    // The strict comparison keeps the earlier entry at equal distance: of 12, 8 and 8 the second
    // enemy wins.
    if (!nearest || enemy->Distance < nearest->Distance) nearest = enemy;
  }
  if (nearest) Agent().SetEnemyTarget(nearest);
  return nearest != nullptr;
}

void SelectNearestTargetNode::Describe(engine::TypeBuilder<SelectNearestTargetNode>& t) {
  DescribeNode(t);
}

NodeState SelectNearestTargetNode::OnUpdate() {
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  // A target that passes stays even if another enemy is nearer by now. The validity test has to
  // stay in front, because EnemyInfo may be null and the last test dereferences it. Keeping a
  // target needs its feet in the area, while SelectNearest also accepts the eyes.
  const bool isKept = AiScriptingUtils::IsEnemyValidAndAlive(target, Agent()) &&
                      AiScriptingUtils::IsEnemyOutOfObstacle(target, Data().VisibleOnly) &&
                      AiScriptingUtils::IsEnemyAtFireDistanceAndGunPoint(target) && IsInsideArea(*target);
  return SuccessIf(isKept || SelectNearest(Data().VisibleOnly, false));
}

void SelectMeleeTargetNode::Describe(engine::TypeBuilder<SelectMeleeTargetNode>& t) {
  DescribeNode(t);
}

NodeState SelectMeleeTargetNode::OnUpdate() {
  if (Agent().FightMode != AiFightMode::Melee) return NodeState::Failure;
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  // Asks for neither fire distance nor gunpoint, unlike SelectNearestTargetNode. The melee mark
  // isn't asked of a kept target either; it only limits the new choice.
  const bool isKept = AiScriptingUtils::IsEnemyValidAndAlive(target, Agent()) &&
                      AiScriptingUtils::IsMeleeEnemyOutOfObstacle(target, Data().VisibleOnly) && IsInsideArea(*target);
  return SuccessIf(isKept || SelectNearest(Data().VisibleOnly, true));
}

void SelectDangerousTargetNode::Describe(engine::TypeBuilder<SelectDangerousTargetNode>& t) {
  DescribeNode(t);
}

NodeState SelectDangerousTargetNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIBlackboard& blackboard = agent.Blackboard;
  if (!blackboard.DamageRatingEnabled) return NodeState::Failure;
  // Until the timeout since the last change has passed, the target isn't replaced, but it is still
  // judged below.
  if (agent.DataSource.DurationSinceTick(blackboard.LastChangeEnemyTargetTick) >= blackboard.ChangeEnemyTargetTimeout) {
    const std::shared_ptr<AIEnemyInfo> worst = FindMostDangerous();
    if (worst && worst != agent.EnemyInfo && IsReplacedBy(*worst)) agent.SetEnemyTarget(worst);
  }
  // Read only after the possible change, so the result describes the new target. A target out of
  // fire distance fails the node but stays set.
  const AIEnemyInfo* target = agent.EnemyInfo.get();
  return SuccessIf(AiScriptingUtils::IsEnemyValidAndAlive(target, agent) && target->AtFireDistance &&
                   AiScriptingUtils::IsEnemyOutOfObstacle(target, Data().VisibleOnly));
}

// Ignores VisibleOnly, which OnUpdate applies to the final target. Returns null when no enemy is
// in the area.
std::shared_ptr<AIEnemyInfo> SelectDangerousTargetNode::FindMostDangerous() const {
  std::shared_ptr<AIEnemyInfo> worst;
  for (const auto& [entity, enemy] : Agent().EnemiesList)
    if (IsPartlyInsideArea(*enemy) && (!worst || enemy->DamageRating > worst->DamageRating)) worst = enemy;
  return worst;
}

bool SelectDangerousTargetNode::IsReplacedBy(const AIEnemyInfo& other) const {
  const AIEnemyInfo* target = Agent().EnemyInfo.get();
  // One failed test of the current target is enough to replace it, whatever the ratings. Otherwise
  // the other enemy must be clearly worse: with a multiplier of 1.5 and a current rating of 20, it
  // needs more than 30.
  return !AiScriptingUtils::IsEnemyValidAndAlive(target, Agent()) ||
         !AiScriptingUtils::IsEnemyAtFireDistanceAndGunPoint(target) ||
         !AiScriptingUtils::IsEnemyOutOfObstacle(target, Data().VisibleOnly) ||
         other.DamageRating >
             target->DamageRating * Agent().Settings.DamageRatingCounterSettings.OverDamageRatingMultiplier;
}

// --- UpdateMeleeFightRatingNode

void UpdateMeleeFightRatingNodeData::Describe(engine::TypeBuilder<UpdateMeleeFightRatingNodeData>& t) {
  using Data = UpdateMeleeFightRatingNodeData;
  t.Field("ReachableUpdateTimeout", &Data::ReachableUpdateTimeout);
  t.Field("ReachablePositionChangeThreshold", &Data::ReachablePositionChangeThreshold);
  t.Field("ResetMeleeRatingOnRangeModeSwitch", &Data::ResetMeleeRatingOnRangeModeSwitch);
}

void UpdateMeleeFightRatingNode::Describe(engine::TypeBuilder<UpdateMeleeFightRatingNode>& t) {
  DescribeNode(t);
}

bool UpdateMeleeFightRatingNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_navmeshManager);
}

void UpdateMeleeFightRatingNode::OnStart() {
  // Taking over the current mode keeps the first update from seeing a switch. The two limits are
  // copied here, so later changes to them reach CanAttack only after a restart.
  _lastFightMode = Agent().FightMode;
  _attackMaxDistance = Agent().Settings.MeleeFightSettings.AttackMaxDistance;
  _attackMaxHeightDifference = Agent().Settings.MeleeFightSettings.AttackMaxHeightDifference;
}

NodeState UpdateMeleeFightRatingNode::OnUpdate() {
  AIAgent& agent = Agent();
  if (!agent.Settings.AllowMeleeFight) return NodeState::Running;
  if (agent.FightMode != _lastFightMode) {
    _lastFightMode = agent.FightMode;
    // Clears the ratings only in the turn of the switch. UpdateRating still runs in that turn, so
    // an enemy in the increase range gathers rating from 0 again at once.
    if (agent.FightMode == AiFightMode::Range && Data().ResetMeleeRatingOnRangeModeSwitch) {
      for (const auto& [entity, enemy] : agent.EnemiesList) {
        enemy->MeleeFightRating = 0;
        enemy->IsMeleeFightTarget = false;
      }
    }
  }
  for (const auto& [entity, enemy] : agent.EnemiesList) UpdateRating(*enemy);
  return NodeState::Running;
}

void UpdateMeleeFightRatingNode::UpdateRating(AIEnemyInfo& enemy) {
  const auto& settings = Agent().Settings.MeleeRatingCounterSettings;
  if (!Agent().Settings.AllowRangeFight) {
    enemy.IsMeleeFightTarget = IsReachable(enemy);
  } else if (settings.RatingIncreaseDistanceRange.InRange(enemy.Distance)) {
    // A hidden enemy that the settings exclude keeps its rating and mark from earlier turns. Where
    // the two ranges overlap, the increase range wins because it is tested first.
    if (!enemy.BehindObstacle || settings.IncreaseRatingForInvisibleEnemies) IncreaseRating(enemy);
  } else if (settings.RatingDecreaseDistanceRange.InRange(enemy.Distance)) {
    if (!enemy.BehindObstacle || settings.DecreaseRatingForInvisibleEnemies) DecreaseRating(enemy);
  } else {
    enemy.MeleeFightRating = 0;
    enemy.IsMeleeFightTarget = false;
  }
}

void UpdateMeleeFightRatingNode::IncreaseRating(AIEnemyInfo& enemy) {
  const auto& settings = Agent().Settings.MeleeRatingCounterSettings;
  const float nearness = 1 - settings.RatingIncreaseDistanceRange.GetMultiplier(enemy.Distance);
  const float armed =
      enemy.CharacterInfo.IsMeleeWeaponActive ? settings.RatingIncreaseMeleeArmedMultiplierRange.Lerp01(nearness) : 1;
  const float rate = settings.RatingIncreaseByDistancePerSecondRange.Lerp01(nearness) * armed;
  // Scaling by the turn's duration makes the growth independent of the turn rate: 4 per second, an
  // armed factor of 1.5 and a turn of 0.1 seconds add 0.6.
  enemy.MeleeFightRating = std::min(settings.RatingCapacity, enemy.MeleeFightRating + rate * Agent().TurnDuration());
  // The cheap rating test comes first, so no path is searched for enemies below the threshold.
  enemy.IsMeleeFightTarget = enemy.MeleeFightRating > settings.EnterFightRating && IsReachable(enemy);
}

void UpdateMeleeFightRatingNode::DecreaseRating(AIEnemyInfo& enemy) {
  const auto& settings = Agent().Settings.MeleeRatingCounterSettings;
  const float farness = settings.RatingDecreaseDistanceRange.GetMultiplier(enemy.Distance);
  const float armed =
      enemy.CharacterInfo.IsMeleeWeaponActive ? settings.RatingDecreaseMeleeArmedMultiplierRange.Lerp01(farness) : 1;
  const float rate = settings.RatingDecreaseByDistancePerSecondRange.Lerp01(farness) * armed;
  enemy.MeleeFightRating = std::max(0.0f, enemy.MeleeFightRating - rate * Agent().TurnDuration());
  // The range the enemy is in now decides which threshold counts. With 10 to enter and 4 to leave,
  // a reachable enemy rated 7 is marked here, but not in IncreaseRating.
  enemy.IsMeleeFightTarget = enemy.MeleeFightRating > settings.LeaveFightRating && IsReachable(enemy);
}

// Returns whether the bot can get to the enemy to strike it. Finding paths is slow, so it is done only when the enemy
// has moved, and not in every turn.
bool UpdateMeleeFightRatingNode::IsReachable(const AIEnemyInfo& enemy) {
  // An enemy seen here for the first time gets a new entry that says unreachable until a path has
  // been found.
  ReachableInfo& info = _reachableInfos[enemy.CharacterEntity];
  const AIDataSource& source = Agent().DataSource;
  if (source.DurationSinceTick(info.LastUpdateTick) < Data().ReachableUpdateTimeout) return info.IsReachable;
  // Set even if no path is searched below, so the timeout spaces out the checks and not just the
  // searches.
  info.LastUpdateTick = source.Tick();
  const bool hasMoved =
      engine::Distance(enemy.Position(), info.LastPosition) >= Data().ReachablePositionChangeThreshold;
  // LastPosition is where the last search was done, so small steps add up: with a threshold of 2
  // metres, steps of 0.5 in one direction lead to a search at the fourth check. An enemy without
  // ground support keeps the old answer and position, so its move still counts later.
  if (hasMoved && enemy.CharacterInfo.IsGroundSupport) {
    info.IsReachable = CanAttack(enemy.Position());
    info.LastPosition = enemy.Position();
  }
  return info.IsReachable;
}

bool UpdateMeleeFightRatingNode::CanAttack(Vec3 enemyPosition) const {
  const auto path = _navmeshManager->CalculateNavmeshPath(Agent().CharacterInfo.Position, enemyPosition,
                                                          Agent().GlobalSettings.CompatibleNavigationLayers, 0);
  if (!path->IsValid()) return false;
  const Vec3 end = path->Corners.back();
  // Measures from the end of the path, which needn't be at the enemy. The height limit works
  // upwards only: with a limit of 1, an enemy 1.5 above the end fails, while one 1.5 below is left
  // to the distance test.
  return engine::Distance(end, enemyPosition) < _attackMaxDistance &&
         enemyPosition.y - end.y < _attackMaxHeightDifference;
}

}  // namespace ai
