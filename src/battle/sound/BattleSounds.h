#pragma once

#include "battle/sound/SoundEvent.h"
#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"

namespace items {
class IItemsManager;
struct CaliberSettingsData;
}  // namespace items

namespace battle {

class ISoundSystem;

// What is heard in a raid: on the root of "Audio/BattleSounds".
class BattleSounds final : public engine::Component {
 public:
  ENGINE_TYPE(BattleSounds)
  engine::Ref<SoundEvent> Shot;
  engine::Ref<SoundEvent> Footstep;
  engine::Ref<SoundEvent> Explosion;
};

// Servers: plays the shots of all, the steps of persons, and the explosions of what they throw, so that bots hear them.
class ServerSoundsSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ServerSoundsSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  // On characters: how far it went since its last step.
  struct FootstepState {
    float Distance = 0;
  };
  struct ExplosionHeardTag {};

  void OnCreate() override;
  void OnUpdate() override;
  void PlayShots(const SoundEvent& soundEvent);
  void PlayFootsteps(const SoundEvent& soundEvent);
  void PlayExplosions(const SoundEvent& soundEvent);

  engine::EntityQuery _weapons, _characters, _projectiles;
  engine::AssetHandle<engine::Template> _sounds;
  ISoundSystem* _soundSystem = nullptr;
  const items::IItemsManager* _itemsManager = nullptr;
  const items::CaliberSettingsData* _calibers = nullptr;
};

}  // namespace battle
