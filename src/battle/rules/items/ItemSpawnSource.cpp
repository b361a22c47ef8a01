/*
 * Computes where a thrown item starts and how it moves. A controller picks one of its nozzles at
 * random, marks it as used and asks it for a configuration; the nozzle draws direction, speed and
 * spin anew for each call. The controller can then turn the result so that a leaning parent has no
 * effect. The used marks live in the controller, so its calls change state, while those of a
 * nozzle don't.
 */
#include "battle/rules/items/ItemSpawnSource.h"

#include "core/random/RandomUtils.h"
#include "engine/base/DetMath.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Vec3;

namespace {

constexpr float kPi = 3.14159265f;

float Random() {
  return static_cast<float>(core::RandomUtils::NextDouble());
}

// Gives the zero vector for a vector that is almost zero, instead of dividing by its length.
Vec3 Direction(Vec3 v) {
  const float length = engine::Length(v);
  return length > 0.00001f ? v / length : Vec3();
}

}  // namespace

void ItemSpawnSource::Describe(engine::TypeBuilder<ItemSpawnSource>& t) {
  t.Base<engine::Component>();
  t.Field("_initialOffset", &ItemSpawnSource::_initialOffset);
  t.Field("_coneAngleRange", &ItemSpawnSource::_coneAngleRange);
  t.Field("_initialSpeed", &ItemSpawnSource::_initialSpeed);
  t.Field("_minAngularVelocity", &ItemSpawnSource::_minAngularVelocity);
  t.Field("_maxAngularVelocity", &ItemSpawnSource::_maxAngularVelocity);
  t.Field("_allowOppositeRotation", &ItemSpawnSource::_allowOppositeRotation);
  t.Field("_applyInitialRotation", &ItemSpawnSource::_applyInitialRotation);
}

ItemSpawnConfiguration ItemSpawnSource::GetItemSpawnConfiguration() const {
  const engine::Transform& place = Object().GetTransform();
  const float angle = Random() * 2 * kPi;
  // The cone angle becomes a sideways shift. With 30 degrees drawn, maxSpread is 0.5; if the next
  // draw is 0.5 too, the item is shifted by 0.25 for each unit forward.
  const float maxSpread = engine::det::Sin(_coneAngleRange.Lerp01(Random()) * kPi / 180);
  const float spread = Random() * maxSpread;
  const Vec3 aside{engine::det::Cos(angle) * spread, engine::det::Sin(angle) * spread, 0};

  ItemSpawnConfiguration configuration;
  if (_applyInitialRotation) configuration.Rotation = place.Rotation();
  configuration.LinearVelocity =
      Direction(place.Forward() + place.DirectionToWorld(aside)) * _initialSpeed.Lerp01(Random());
  // Each axis gets its own draw. From a minimum of 0 and a maximum of (2, 4, 0), the draws 0.5,
  // 0.25 and 0.9 give (1, 1, 0).
  const Vec3 range = _maxAngularVelocity - _minAngularVelocity;
  const float x = Random(), y = Random(), z = Random();
  configuration.AngularVelocity = _minAngularVelocity + Vec3{range.x * x, range.y * y, range.z * z};
  // Needs the velocity to be set already. At speed 0 there is no direction, and the item starts at
  // the nozzle itself, without the offset.
  configuration.Position = place.Position() + Direction(configuration.LinearVelocity) * _initialOffset;
  if (_allowOppositeRotation && Random() < 0.5f) configuration.AngularVelocity = configuration.AngularVelocity * -1;
  return configuration;
}

void ItemSpawnSourceController::Describe(engine::TypeBuilder<ItemSpawnSourceController>& t) {
  t.Base<engine::Component>();
  t.Field("_spawnSourceList", &ItemSpawnSourceController::_spawnSourceList);
  t.Field("_alwaysUpward", &ItemSpawnSourceController::_alwaysUpward);
}

ItemSpawnConfiguration ItemSpawnSourceController::GetItemSpawnConfiguration() {
  const engine::Transform& place = Object().GetTransform();
  int32_t index = GetRandomIndex();
  // Either all nozzles are used or there are none. Clearing the marks settles the first case, so a
  // second -1 means an empty list.
  if (index == -1) {
    _usedIndices = 0;
    index = GetRandomIndex();
  }
  const ItemSpawnSource* source = index == -1 ? nullptr : _spawnSourceList[static_cast<size_t>(index)].Get();
  // Also covers a list entry that refers to no nozzle: the item then starts at this object, with
  // default rotation and velocities.
  if (!source) return {.Position = place.Position()};
  ItemSpawnConfiguration configuration = source->GetItemSpawnConfiguration();
  if (_alwaysUpward) {
    // Taking the vector into local space undoes the rotation of the object and its parents;
    // turning it by the local rotation alone puts back only the object's own part.
    const auto upright = [&](Vec3 v) { return Rotate(place.LocalRotation(), place.DirectionToLocal(v)); };
    configuration.LinearVelocity = upright(configuration.LinearVelocity);
    configuration.Position = place.Position() + upright(configuration.Position - place.Position());
  }
  return configuration;
}

int32_t ItemSpawnSourceController::GetRandomIndex() {
  const auto count = static_cast<int32_t>(_spawnSourceList.size());
  if (count == 0) return -1;
  const int32_t start = core::RandomUtils::Next(count);
  for (int32_t i = 0; i < count; ++i) {
    // Goes on from a random start to the next unused nozzle, past the end if need be. With 4
    // nozzles, 2 and 3 used and start 2, it passes over 2 and 3 and returns 0.
    const int32_t index = (start + i) % count;
    const uint32_t bit = 1u << (index % 32);
    if (_usedIndices & bit) continue;
    _usedIndices |= bit;
    return index;
  }
  return -1;
}

}  // namespace battle
