/*
 * Chooses the point for the next shot and keeps count of the shots meant to hit. Execute rebuilds
 * the list of body parts after a weapon change, then either looks for a point to miss at or
 * refreshes the positions of the target's parts and picks one that nothing blocks. The result goes
 * into the agent's inputs, and HitPredicted records whether a hit is expected. After the shot,
 * UpdateMissingState reads that flag to count the shot, and then decides whether the following one
 * has to miss.
 */
#include "ai/actions/UpdateProjectileDirection.h"

#include <algorithm>
#include <numbers>

#include "ai/agents/AIUtils.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HitCollectors.h"
#include "core/random/RandomUtils.h"
#include "engine/base/DetMath.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Collider.h"
#include "engine/physics/CollisionWorld.h"

namespace ai {

using engine::Vec3;

// Returns whether a shot at the body part would end in a wall or in another character.
static bool IsBlocked(const AIAgent& agent, engine::Entity target, const AIBodyPartTarget& part) {
  const AIDataSource& source = agent.DataSource;
  const Vec3 start = agent.CharacterInfo.ProjectileSpawnPoint;
  battle::ClosestHitCollectorIgnoreCasterAndTransparentSurfaces walls(source.World(), agent.CharacterEntity,
                                                                      agent.CharacterInfo.WeaponPiercingPower);
  return AIUtils::HasObstaclesOnTheWay(source.World(), source.CollisionWorld(), agent.CharacterEntity, target, start,
                                       part.Position, part.BodyPartId) ||
         source.CollisionWorld().CastRay(start, part.Position, battle::kMapRay, walls);
}

// Updates where the target's body parts are and whether they can be hit.
static void UpdateParts(const AIAgent& agent, engine::Entity target, AIBodyPartsTargetInfo& parts) {
  const engine::World& world = agent.DataSource.World();
  for (AIBodyPartTarget& part : parts) {
    const auto* collider = world.Get<engine::Collider>(part.Entity);
    // A part starts as blocked, so one without a collider is passed over by TryGetTargetHitPoint.
    part.HasObstacleOnTheWay = true;
    part.Position = {};
    if (!collider) continue;
    const engine::Pose pose = engine::PoseOf(world, part.Entity);
    // The centre of the local bounds is turned and shifted with the part, which gives the middle
    // of its collider in the world.
    part.Position = pose.position + engine::Rotate(pose.rotation, collider->LocalBounds().Center());
    part.HasObstacleOnTheWay = IsBlocked(agent, target, part);
  }
}

// Returns a random point to miss at: on an ellipse around the target's upper body, to the left or the right.
static Vec3 GetShootingMissPoint(Vec3 targetEyePosition, Vec3 barrelPoint, engine::Xorshift32& random) {
  constexpr float kPi = std::numbers::pi_v<float>;
  // Draws of 0, 0.5 and 1 give -36, 0 and 36 degrees; half a turn more moves the point to the
  // other side.
  float angle = 0.4f * kPi * random.NextFloat() - 0.2f * kPi;
  if (random.NextFloat() > 0.5f) angle += kPi;
  const float width = 1.4f + 0.6f * random.NextFloat();
  // At 0 degrees the point lies 0.42 to 0.6 to the side, for widths of 1.4 to 2.
  const Vec3 offset{0.3f * width * engine::det::Cos(angle), 0.5f * width * engine::det::Sin(angle), 0};
  const engine::Quat rotation = engine::Quat::LookRotation(engine::Normalize(targetEyePosition - barrelPoint));
  return targetEyePosition - Vec3::Up() * 0.26f + engine::Rotate(rotation, offset);
}

static void AimToMiss(AIAgent& agent) {
  constexpr int kMaxIterations = 10;
  const AIDataSource& source = agent.DataSource;
  const Vec3 barrel = agent.Controller.BarrelPoint;
  const Vec3 eyes = agent.EnemyInfo->EyePosition();
  // Twice the distance to the eyes lets the tested line run on beyond the target.
  const float reach = 2 * engine::Distance(barrel, eyes);
  engine::Xorshift32 random = agent.GetRandom();
  agent.Aiming.HitPredicted = true;
  for (int i = 0; i < kMaxIterations && agent.Aiming.HitPredicted; ++i) {
    const Vec3 point = GetShootingMissPoint(eyes, barrel, random);
    agent.Inputs.ProjectileTargetPoint = point;
    agent.Aiming.HitPredicted = !AIUtils::HasObstaclesOnTheWay(
        source.World(), source.CollisionWorld(), agent.CharacterEntity, agent.EnemyInfo->CharacterEntity, barrel,
        barrel + engine::Normalize(point - barrel) * reach, -1);
  }
}

void UpdateProjectileDirection::InitializeBodyPartTargets(const AIAgent& agent) {
  // Each Execute comes through here, but the lists are built for one weapon, so they are kept
  // until another one is in hand.
  if (agent.Controller.ActiveEquipmentId == _lastActiveWeaponItemId) return;
  _lastActiveWeaponItemId = agent.Controller.ActiveEquipmentId;
  _indexSelector.Clear();
  _bodyPartIdCache.clear();
  if (!agent.WeaponInfo.ActiveSettings()) return;
  // A copy is sorted, so the settings keep their order. Weight and id are added in pairs, so that
  // an index from the selector fits _bodyPartIdCache as well.
  std::vector<AiTargetBodyPartSettingsData> parts = agent.WeaponInfo.ActiveSettings()->BodyPartTargetSettings;
  std::ranges::stable_sort(parts, std::greater(), &AiTargetBodyPartSettingsData::HitChance);
  for (const AiTargetBodyPartSettingsData& part : parts) {
    if (!(part.HitChance > 0)) break;
    _indexSelector.Add(part.HitChance);
    _bodyPartIdCache.push_back(part.BodyPartId);
  }
}

// Returns the drawn body part, or if it can't be hit the next likelier one, or else the next less likely one. Null when
// none can be hit.
const AIBodyPartTarget* UpdateProjectileDirection::TryGetTargetHitPoint(const AIBodyPartsTargetInfo& parts,
                                                                        float draw) const {
  const int32_t drawn = _indexSelector.GetIndex(draw);
  if (drawn < 0) return nullptr;
  const auto count = static_cast<int32_t>(_bodyPartIdCache.size());
  for (int32_t i = 0; i < count; ++i) {
    // With 5 parts and index 2 drawn, the order is 2, 1, 0, 3, 4: each part is tried once.
    const int32_t index = i <= drawn ? drawn - i : i;
    const auto part =
        std::ranges::find(parts, _bodyPartIdCache[static_cast<size_t>(index)], &AIBodyPartTarget::BodyPartId);
    if (part != parts.end() && !part->HasObstacleOnTheWay) return part;
  }
  return nullptr;
}

bool UpdateProjectileDirection::Execute(AIAgent& agent) {
  if (!agent.EnemyInfo) return false;
  engine::Xorshift32 random = agent.GetRandom();
  return Execute(agent, core::XorshiftRandomUtils::NextFloatWithAdvantage(random, 2));
}

// The caller has to make sure that there is a target, as the other Execute does.
bool UpdateProjectileDirection::Execute(AIAgent& agent, float draw) {
  InitializeBodyPartTargets(agent);
  agent.Aiming.AimPoint = agent.EnemyInfo->EyePosition();
  if (agent.Aiming.MissingRequired) {
    AimToMiss(agent);
    return true;
  }
  const engine::Entity target = agent.EnemyInfo->CharacterEntity;
  auto* parts = agent.DataSource.World().Get<AIBodyPartsTargetInfo>(target);
  if (parts) UpdateParts(agent, target, *parts);
  const AIBodyPartTarget* part = parts ? TryGetTargetHitPoint(*parts, draw) : nullptr;
  // With nothing to hit, the target point becomes the zero vector, so no point from an earlier
  // turn stays in force.
  agent.Inputs.ProjectileTargetPoint = part ? part->Position : Vec3();
  agent.Aiming.HitPredicted = part != nullptr;
  return part;
}

bool UpdateMissingState::Execute(AIAgent& agent, bool force) {
  if (!force && agent.WeaponInfo.LastFireTick() >= agent.WeaponState.LastFireTick) return false;
  AIAimingInfo& aiming = agent.Aiming;
  // Both flags still describe the last shot, so it has to be counted before MissingRequired
  // changes. CanNotHitTargetConsideration compares this count with the detected hits.
  if (!aiming.MissingRequired && aiming.HitPredicted) ++agent.Controller.HitsRequested;
  aiming.MissingRequired = AIUtils::IsShootingMissRequired(aiming.Accuracy(), agent.GetRandom());
  return true;
}

}  // namespace ai
