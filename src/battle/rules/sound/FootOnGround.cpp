/*
 * Watches a figure's feet and raises FootStateChanged for the sound components. Clients compare
 * each foot's height with a threshold and report changes; servers ignore the feet's poses and
 * report a step of foot 0 for each half second of movement. Both ways cast a ray down to find the
 * ground's material, which needs the world, so no foot is checked before SetWorld. SetServerMode
 * has to come before the first update with a world, or that update reads the poses.
 */
#include "battle/rules/sound/FootOnGround.h"

#include "battle/rules/world/CollisionCasts.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Vec3;

void FootOnGround::Describe(engine::TypeBuilder<FootOnGround>& t) {
  t.Base<engine::Component>().Mark(engine::Steps::kLateUpdate);
  t.Field("_transformsToWatch", &FootOnGround::_transformsToWatch);
  t.Field("_onGroundThreshold", &FootOnGround::_onGroundThreshold);
  t.Field("_maxCheckDistance", &FootOnGround::_maxCheckDistance);
}

void FootOnGround::OnCreate() {
  // The place in the list becomes the foot's id. Feet start as on the ground, so a foot that is
  // already down raises no event at first.
  for (const auto& foot : _transformsToWatch) _states.push_back({.FootPoint = foot});
}

void FootOnGround::SetWorld(const engine::World& world) {
  _world = world;
  SetEnabled(true);
}

void FootOnGround::SetServerMode() {
  _serverMode = true;
  _lastPosition = GetTransform().Position();
}

int32_t FootOnGround::GetLastSurfaceMaterial(int32_t footId) const {
  const auto index = static_cast<size_t>(footId);
  // The cast turns a negative id into a huge index, so the one comparison rejects it too.
  return index < _states.size() ? _states[index].LastMaterialType : 0;
}

void FootOnGround::OnLateUpdate() {
  if (!_world.IsAlive()) return SetEnabled(false);
  if (_serverMode) return UpdateOnServer();
  for (size_t id = 0; id < _states.size(); ++id) UpdateFoot(static_cast<int32_t>(id));
}

void FootOnGround::UpdateFoot(int32_t id) {
  FootState& foot = _states[static_cast<size_t>(id)];
  const engine::Transform* point = foot.FootPoint.Get();
  if (!point) return;
  const Vec3 position = point->Position();
  // Height is measured from the figure's origin, not from the ground below: with the default
  // threshold, 0.04 counts as on the ground and 0.06 as in the air.
  const StateType state =
      GetTransform().ToLocal(position).y > _onGroundThreshold ? StateType::InAir : StateType::OnGround;
  if (state == foot.State) return;
  foot.State = state;
  const int32_t material = GetMaterialTypeUnder(position);
  if (state == StateType::OnGround) foot.LastMaterialType = material;
  FootStateChanged.Raise({id, state, material, position});
}

void FootOnGround::UpdateOnServer() {
  constexpr float kMoveDistanceThreshold = 0.005f;
  constexpr float kFootstepSoundCooldown = 0.5f;
  const Vec3 position = GetTransform().Position();
  // Slow movement isn't lost: _lastPosition stays until the threshold is passed, so a character
  // that moves 0.002 per update counts as moving in every third one.
  if (engine::Distance(position, _lastPosition) > kMoveDistanceThreshold) {
    _moveDuration += engine::FrameClock::Get().Delta();
    _lastPosition = position;
  }
  if (_moveDuration <= kFootstepSoundCooldown || _states.empty()) return;
  // Subtracting keeps the rest: with 0.2 seconds per update, the third moving one reaches 0.6,
  // makes a step and leaves 0.1 for the next.
  _moveDuration -= kFootstepSoundCooldown;
  FootState& foot = _states.front();
  foot.LastMaterialType = GetMaterialTypeUnder(position);
  FootStateChanged.Raise({0, foot.State, foot.LastMaterialType, position});
}

int32_t FootOnGround::GetMaterialTypeUnder(Vec3 position) const {
  const engine::World& world = *_world.Get();
  engine::CollisionHit ground;
  const Vec3 end = position - Vec3{0, _maxCheckDistance, 0};
  if (!world.Physics().Collisions().CastRay(position, end, kMapRay, ground)) return 0;
  const auto* surface = world.Get<SurfaceMaterial>(ground.entity);
  return surface ? surface->Type : 0;
}

}  // namespace battle
