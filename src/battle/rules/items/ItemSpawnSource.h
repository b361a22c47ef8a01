#pragma once

#include <cstdint>
#include <vector>

#include "core/values/DataRecords.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace battle {

// Where an item appears in the world, and how fast it moves then: metres and radians a second.
struct ItemSpawnConfiguration {
  engine::Vec3 Position;
  engine::Quat Rotation;
  engine::Vec3 LinearVelocity;
  engine::Vec3 AngularVelocity;
};

// A nozzle that throws out items, in a cone around its forward axis.
class ItemSpawnSource final : public engine::Component {
 public:
  ENGINE_TYPE(ItemSpawnSource)
  ItemSpawnConfiguration GetItemSpawnConfiguration() const;

 private:
  float _initialOffset = 0;           // metres from the nozzle
  core::MinMaxRange _coneAngleRange;  // degrees off the axis
  core::MinMaxRange _initialSpeed;
  engine::Vec3 _minAngularVelocity;
  engine::Vec3 _maxAngularVelocity;
  bool _allowOppositeRotation = false;
  bool _applyInitialRotation = false;
};

// On the visual of an object that throws out items. Uses all of its nozzles in random order before any is used again.
// Of more than 32 nozzles some count as one.
class ItemSpawnSourceController final : public engine::Component {
 public:
  ENGINE_TYPE(ItemSpawnSourceController)
  ItemSpawnConfiguration GetItemSpawnConfiguration();
  // -1 when all nozzles were used, or there is none.
  int32_t GetRandomIndex();

 private:
  std::vector<engine::Ref<ItemSpawnSource>> _spawnSourceList;
  bool _alwaysUpward = false;  // also when the parent leans
  uint32_t _usedIndices = 0;
};

}  // namespace battle
