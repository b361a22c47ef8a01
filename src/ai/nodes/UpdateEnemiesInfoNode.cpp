/*
 * Refreshes what a bot knows about each enemy in its EnemiesList: sight, distance, direction and
 * when it was last visible. Each update builds two view volumes from the bot's pose and vision
 * settings, then passes every enemy through UpdateSight and UpdatePlace. Only the current target
 * is then tested for a line of fire, which relies on the distance and visibility ticks just
 * written. Cleanup comes last and drops enemies by this turn's data. The node keeps running, and
 * the selector nodes read the fields it fills.
 */
#include "ai/nodes/UpdateEnemiesInfoNode.h"

#include <algorithm>
#include <array>

#include "core/config/ConfigVar.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/render/DebugLine.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

// Degrees to radians: 90 degrees become about 1.571.
static constexpr float kRadians = 0.017453292f;

void UpdateEnemiesInfoNodeData::Describe(engine::TypeBuilder<UpdateEnemiesInfoNodeData>& t) {
  t.Field("CleanupEnemyWhenItsDeadOnlyParam", &UpdateEnemiesInfoNodeData::CleanupEnemyWhenItsDeadOnlyParam);
}

void UpdateEnemiesInfoNode::Describe(engine::TypeBuilder<UpdateEnemiesInfoNode>& t) {
  DescribeNode(t);
}

bool UpdateEnemiesInfoNode::OnInitialize() {
  // The variable is required here, because Cleanup reads it without a null check.
  return AbstractNodeWithAgent::OnInitialize() &&
         Resolve(_cleanupEnemyWhenItsDeadOnly, Data().CleanupEnemyWhenItsDeadOnlyParam);
}

NodeState UpdateEnemiesInfoNode::OnUpdate() {
  AIAgent& agent = Agent();
  // With no enemies left, a target may still be set from an earlier turn, so it is dropped here.
  if (agent.EnemiesList.IsEmpty()) {
    agent.SetEnemyTarget(nullptr);
    return NodeState::Running;
  }
  const AICharacterInfo& self = agent.CharacterInfo;
  const AiVisionSettingsData& vision = agent.CurrentStateSettings().VisionSettings;
  // The aiming factor applies after the smaller distance is taken, so it can exceed both: 60 and
  // 50 with a factor of 1.5 give 75.
  const float maxDistance =
      std::min(vision.Distance, agent.VisionMaxDistance()) * (self.IsAimDownSight() ? vision.AdsDistanceMultiplier : 1);
  const float angleMultiplier = (self.IsAimDownSight() ? vision.AdsAngleMultiplier : 1) * kRadians;
  const AIUtils::FieldOfView fieldOfView{.Position = self.Position,
                                         .EyePosition = self.EyePosition,
                                         .LookRotation = self.LookRotation,
                                         .DistanceSq = maxDistance * maxDistance,
                                         .VerticalAngle = vision.VerticalAngle * angleMultiplier,
                                         .HorizontalAngle = vision.HorizontalAngle * angleMultiplier};
  const float attackAngle = agent.Settings.RangeFightSettings.AttackAngleThresholdInDegrees * kRadians;
  // A narrow cone that starts at the eyes and reaches as far as the field of view. It tells
  // whether the bot is looking almost straight at an enemy.
  const AIUtils::FieldOfView coneOfSight{.Position = self.EyePosition,
                                         .EyePosition = self.EyePosition,
                                         .LookRotation = self.LookRotation,
                                         .DistanceSq = fieldOfView.DistanceSq,
                                         .VerticalAngle = attackAngle,
                                         .HorizontalAngle = attackAngle};
  // A weapon that reaches farther than the bot sees is limited to the sight distance.
  const float fireDistance = std::min(agent.WeaponInfo.AttackRange(), maxDistance);
  for (const auto& [entity, enemy] : agent.EnemiesList) {
    // An enemy entity without this component keeps the copy from an earlier turn.
    if (const auto* info = agent.DataSource.World().Get<AICharacterInfo>(entity)) enemy->CharacterInfo = *info;
    UpdateSight(*enemy, fieldOfView, coneOfSight);
    // Has to follow UpdateSight, whose BehindObstacle result decides whether the enemy counts as
    // visible.
    UpdatePlace(*enemy, fireDistance);
  }
  // Runs after the loop because UpdatePlace resets AtGunpoint for every listed enemy.
  if (agent.EnemyInfo) UpdateGunpoint(*agent.EnemyInfo, maxDistance);
  if (AIUtils::ObstaclesDebugEnable->BoolValue()) DrawEnemies();
  Cleanup();
  return NodeState::Running;
}

void UpdateEnemiesInfoNode::UpdateSight(AIEnemyInfo& enemy, const AIUtils::FieldOfView& fieldOfView,
                                        const AIUtils::FieldOfView& coneOfSight) const {
  enemy.InFieldOfView = enemy.OnLineOfSight = false;
  // Hidden is the default, so an enemy beyond the view distance counts as hidden without the
  // costlier obstacle test. Within that distance the test runs even outside the field of view, so
  // a false BehindObstacle doesn't mean that the bot is facing the enemy.
  enemy.BehindObstacle = true;
  const Vec3 top = enemy.EyePosition(), bottom = enemy.Position();
  if (engine::DistanceSquared(fieldOfView.Position, bottom) > fieldOfView.DistanceSq) return;
  const AIDataSource& source = Agent().DataSource;
  enemy.InFieldOfView = AIUtils::InFieldOfView(fieldOfView, bottom, top);
  enemy.OnLineOfSight = AIUtils::InFieldOfView(coneOfSight, top);
  enemy.BehindObstacle = AIUtils::HasObstaclesOnTheWay(source.World(), source.CollisionWorld(), Agent().CharacterEntity,
                                                       enemy.CharacterEntity, fieldOfView.EyePosition, top,
                                                       Agent().CharacterInfo.WeaponPiercingPower);
}

void UpdateEnemiesInfoNode::UpdatePlace(AIEnemyInfo& enemy, float fireDistance) const {
  const uint32_t now = Agent().DataSource.Tick();
  const Vec3 way = enemy.Position() - Agent().Controller.Position;
  enemy.AtGunpoint = false;
  enemy.Distance = engine::Length(way);
  enemy.AtFireDistance = enemy.Distance < fireDistance;
  // The height is left out, so the direction stays level even when the enemy is above or below.
  enemy.RelativeDirection = engine::Normalize(Vec3{way.x, 0, way.z});
  if (enemy.BehindObstacle) {
    // Zero stands for not visible and makes the next sighting start a new count. The last visible
    // position and tick stay, and Cleanup measures from that tick.
    enemy.BecomeVisibleTick = 0;
    return;
  }
  enemy.LastVisiblePosition = enemy.Position();
  enemy.LastVisibleTick = now;
  // Set only on the first visible turn; setting it each turn would keep the detecting time in
  // UpdateGunpoint from passing.
  if (enemy.BecomeVisibleTick == 0) enemy.BecomeVisibleTick = now;
}

// Updates whether the bot can fire at the target. A target that has just come into sight isn't fired at yet: the
// farther away it is, the longer that takes.
void UpdateEnemiesInfoNode::UpdateGunpoint(AIEnemyInfo& target, float maxDistance) const {
  constexpr float kPiercingPower = 100;
  const AIAgent& agent = Agent();
  const AIDataSource& source = agent.DataSource;
  const AiVisionSettingsData& vision = agent.CurrentStateSettings().VisionSettings;
  // Relative to the plain vision distance, without the aiming factor: 30 of 60 metres give 0.5. A
  // vision distance of 0 would otherwise divide by zero.
  const float ratio = vision.Distance > 0 ? target.Distance / vision.Distance : 0;
  // A railing in the way to the eyes leaves the chest or the legs free.
  constexpr std::array kDownFromEyes{0.0f, 0.3f, 0.6f};
  // The vector leads from the eyes down to the feet. With the eyes 1.5 metres up, the tested
  // points lie 0, 0.45 and 0.9 metres below them.
  const Vec3 eyes = target.EyePosition(), body = target.Position() - eyes;
  const auto canHit = [&](float down) {
    return AIUtils::AtGunPoint(source.World(), source.CollisionWorld(), agent.CharacterEntity, target.CharacterEntity,
                               agent.Controller.BarrelPoint, eyes + body * down, kPiercingPower, maxDistance,
                               AIUtils::GunPointsAmount->IntValue(), AIUtils::GunPointsRange->FloatValue());
  };
  // The time is compared first, so a target seen too recently costs no line tests, and the first
  // point that can be hit ends the search.
  target.AtGunpoint =
      source.DurationSinceTick(target.BecomeVisibleTick) >= vision.EnemyDetectingTimeoutRange.Lerp01(ratio) &&
      std::ranges::any_of(kDownFromEyes, canHit);
}

void UpdateEnemiesInfoNode::Cleanup() {
  AIAgent& agent = Agent();
  // Both conditions are needed: a calm bot whose alert level is still above 0 keeps its enemies.
  if (agent.CurrentAlertStateId == AiAlertStateId::Calm && agent.AlertState.AlertLevel() == 0) {
    agent.SetEnemyTarget(nullptr);
    agent.EnemiesList.Clear();
    return;
  }
  // Collected first and erased afterwards, so the list isn't changed while the loop walks through
  // it.
  std::vector<engine::Entity> forgotten;
  for (const auto& [entity, enemy] : agent.EnemiesList) {
    // Enemies that are visible now are never lost. With a tracking duration of 10 seconds, one
    // hidden for exactly 10 stays and goes once it is longer.
    const bool isLost = enemy->BehindObstacle && agent.DataSource.DurationSinceTick(enemy->LastVisibleTick) >
                                                     agent.Settings.EnemyOutOfSightTrackingDuration;
    if (enemy->IsDead() || (isLost && !_cleanupEnemyWhenItsDeadOnly->Value)) forgotten.push_back(entity);
  }
  for (const engine::Entity entity : forgotten) agent.EnemiesList.Erase(entity);
}

void UpdateEnemiesInfoNode::DrawEnemies() const {
  constexpr engine::Color kBlue{0, 0, 1, 1}, kRed{1, 0, 0, 1}, kYellow{1, 0.92156863f, 0.015686275f, 1};
  constexpr float kSeconds = 0.1f, kRadius = 0.5f;
  const Vec3 center = Agent().CharacterInfo.Position + Vec3::Up() * 0.1f;
  // The directions have length 1 at most, so scaled by the radius the enemy lines end on this
  // circle.
  engine::DrawDebugCircle(center, kRadius, kBlue, kSeconds);
  const Vec3 look = engine::ForwardOf(Agent().CharacterInfo.LookRotation);
  engine::DrawDebugLine(center, center + look * kRadius, kBlue, kSeconds);
  for (const auto& [entity, enemy] : Agent().EnemiesList)
    engine::DrawDebugLine(center, center + enemy->RelativeDirection * kRadius, enemy->OnLineOfSight ? kYellow : kRed,
                          kSeconds);
}

}  // namespace ai
