/*
 * Two script nodes that hurt characters: one creates damage events for chosen players at once, the
 * other creates a lasting zone entity from a box. Both write into the battle session's world and
 * leave the effect on health to whatever handles those entities.
 */
#include "battle/raid/scripting/DamageNodes.h"

#include "battle/rules/scripting/ScriptingUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/base/Random.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/TransformUtils.h"

namespace battle {

using core::NodeState;
using engine::Vec3;

// --- ApplyDamageNode

void ApplyDamageNodeData::Describe(engine::TypeBuilder<ApplyDamageNodeData>& t) {
  t.Field("DamageData", &ApplyDamageNodeData::DamageData);
  t.Field("DamageEffectData", &ApplyDamageNodeData::DamageEffectData);
  t.Field("TargetBodyParts", &ApplyDamageNodeData::TargetBodyParts);
  t.Field("DamageSourcePositionParam", &ApplyDamageNodeData::DamageSourcePositionParam);
  t.Field("PlayerParam", &ApplyDamageNodeData::PlayerParam);
}

void ApplyDamageNode::Describe(engine::TypeBuilder<ApplyDamageNode>& t) {
  DescribeNode(t);
}

bool ApplyDamageNode::OnInitialize() {
  // The source position is optional; without it the hits keep their default distance and
  // direction.
  Resolve(_sourcePosition, Data().DamageSourcePositionParam);
  return Resolve(_battleSession);
}

NodeState ApplyDamageNode::OnUpdate() {
  // The tick is read once, so the hits on all players in this update carry the same time.
  const auto* time = _battleSession->EntityManager().Single<net::GlobalGameTime>();
  if (!time) return NodeState::Error;
  ScriptingUtils::ForAllCompatiblePlayer(Data().PlayerParam, Blackboard(), _battleSession,
                                         [&](int32_t playerId) { ApplyDamage(playerId, time->Time.Tick); });
  return NodeState::Success;
}

void ApplyDamageNode::ApplyDamage(int32_t playerId, uint32_t tick) const {
  engine::World& world = _battleSession->EntityManager();
  DamageEvent hit{.Target = _battleSession->GetPlayerEntity(playerId),
                  .Tick = tick,
                  .DamageData = Data().DamageData,
                  .DamageEffectData = Data().DamageEffectData,
                  .ImpactPowerLeftPercentage = 1};
  if (net::TransformUtils::HasPlace(world, hit.Target)) {
    hit.HitPosition = engine::PoseOf(world, hit.Target).position;
    if (_sourcePosition) {
      // Points from the source to the target: with the target at (5,0,0) and the source at
      // (2,0,0), the distance is 3 and the direction (1,0,0). If both are at one place,
      // NormalizeOrZero gives a zero direction instead of dividing by zero.
      const Vec3 way = hit.HitPosition - core::ToVector3(_sourcePosition->Value);
      hit.Distance = engine::Length(way);
      hit.Direction = engine::NormalizeOrZero(way);
    }
  }
  // One event is created per body part, reusing `hit` with a new part and seed. Two players and
  // three parts make six events; an empty list makes none.
  for (const int32_t bodyPartId : Data().TargetBodyParts) {
    hit.BodyPartId = bodyPartId;
    // The cast wraps negative numbers around: 5 from the randomizer becomes -5 and then
    // 4294967291.
    hit.RandomSeed = static_cast<uint32_t>(-Context().GetRandomizer().Next());
    world.Create(hit);
  }
}

// --- CreateDamageZoneNode

void CreateDamageZoneNode::Describe(engine::TypeBuilder<CreateDamageZoneNode>& t) {
  t.TypeId("CreateDamageZoneNode").Base<AbstractNode>();
  t.Field("_settings", &CreateDamageZoneNode::_settings);
  t.Field("_worldSize", &CreateDamageZoneNode::_worldSize);
  t.Field("_position", &CreateDamageZoneNode::_position);
  t.Field("_size", &CreateDamageZoneNode::_size);
}

// Copies exactly the fields that Describe registers. A new setting has to be added in both places,
// or clones would run with its default.
std::unique_ptr<core::AbstractNode> CreateDamageZoneNode::Clone() const {
  auto clone = std::make_unique<CreateDamageZoneNode>();
  clone->_settings = _settings;
  clone->_worldSize = _worldSize;
  clone->_position = _position;
  clone->_size = _size;
  return clone;
}

NodeState CreateDamageZoneNode::OnUpdate() {
  engine::World& world = _battleSession->EntityManager();
  // `_size` is the full extent, hence the half. Center (10,0,0) and size (4,2,6) give a box from
  // (8,-1,-3) to (12,1,3).
  const Vec3 center = core::ToVector3(_position), half = core::ToVector3(_size) * 0.5f;
  const engine::Aabb box =
      _worldSize ? world.Physics().Collisions().Bounds() : engine::Aabb{center - half, center + half};
  // Each update of the node creates a further zone on a new entity.
  DamageZoneUtils::CreateDamageZone(world, world.Create(), -1, CollisionCategory::kZones,
                                    CollisionCategory::kCharacters, box, _settings);
  return NodeState::Success;
}

}  // namespace battle
