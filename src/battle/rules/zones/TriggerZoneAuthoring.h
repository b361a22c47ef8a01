#pragma once

#include <cstdint>

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Makes its object a trigger zone.
class TriggerZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(TriggerZoneAuthoring)
  bool TriggerWithinRadius() const { return _triggerWithinRadius; }
  engine::Aabb GetAabb() const { return {_boxCenter - _boxSize * 0.5f, _boxCenter + _boxSize * 0.5f}; }
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _id = 0;
  bool _generateEvents = true;
  engine::Vec3 _boxCenter;
  engine::Vec3 _boxSize = engine::Vec3::One();
  uint32_t _collidesWith = 0;
  bool _checkStaticWorld = false;
  bool _triggerWithinRadius = false;
  float _triggerRadius = 0;
};

// Makes the trigger zone on its object a location for quests.
class LocationAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(LocationAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _locationId = 0;
};

}  // namespace battle
