#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace battle {

// Makes the aim of players wander while they look through their sights: with their steps, and more when their arms are
// exhausted. Bots hold still. CharacterControlSystem adds the result to the view of the next tick.
class WeaponAdsAnimationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(WeaponAdsAnimationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateSway(engine::Entity character) const;

  engine::EntityQuery _characters;
  items::WeaponAnimationSettingsData::WeaponAdsAnimationSettingsData _settings;
};

}  // namespace battle
