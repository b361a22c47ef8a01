#pragma once

#include <cstdint>

#include "engine/base/Random.h"
#include "engine/scene/Component.h"
#include "items/damage/DamageComponents.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Trigger zones that hurt the characters inside.
namespace battle {

// On a trigger zone.
struct DamageZone {
  items::DamageZoneSettingsData Settings;
};

namespace DamageZoneUtils {

// Makes an existing entity a zone. The box is in the coordinates of the world.
void CreateDamageZone(engine::World& world, engine::Entity entity, int32_t id, uint32_t belongsTo,
                      uint32_t collidesWith, const engine::Aabb& overlapBox,
                      const items::DamageZoneSettingsData& settings);

}  // namespace DamageZoneUtils

// Belongs beside a TriggerZoneAuthoring.
class DamageZoneAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(DamageZoneAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  items::DamageZoneSettingsData _settings;
};

class DamageZoneUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(DamageZoneUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void TriggerDamageEvent(engine::Entity target, const DamageZone& zone, uint32_t tick);

  engine::EntityQuery _zones;
  engine::Xorshift32 _random;
};

}  // namespace battle
