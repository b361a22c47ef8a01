#pragma once

#include "battle/stage/sound/SoundEvent.h"
#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"

namespace battle {

class ISoundSystem;
class TrackableSoundEventsPlayer;

// The sounds of a raid. On the root of the template "Audio/BattleSounds".
class BattleSounds final : public engine::Component {
 public:
  ENGINE_TYPE(BattleSounds)
  static engine::AssetHandle<engine::Template> Load();
  // The sound system that plays the world's sounds; null when nothing listens.
  static ISoundSystem* FindListener(engine::Scope& scope, const engine::World& world);
  // The sound player on the character's figure; null while the character has no figure.
  static TrackableSoundEventsPlayer* FindPlayer(const engine::World& world, engine::Entity character);

  engine::Ref<SoundEvent> Shot;
  engine::Ref<SoundEvent> NoAmmoShot;
  engine::Ref<SoundEvent> Charge;
  engine::Ref<SoundEvent> ReloadStart;
  engine::Ref<SoundEvent> Reload;
  engine::Ref<SoundEvent> ReloadEnd;
  engine::Ref<SoundEvent> GoInAdsMode;  // the weapon is raised to the eye
  engine::Ref<SoundEvent> GoOutAdsMode;
  engine::Ref<SoundEvent> Explosion;
};

// Plays the sounds of characters' movements and of exploding projectiles: for players, and on servers for bots, which
// hear them.
class MovementSoundsSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(MovementSoundsSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  struct HasSoundPlayerTag {};
  struct ExplosionHeardTag {};

  void OnCreate() override;
  void OnUpdate() override;
  void SetUpFigures();
  void PlayExplosions(const SoundEvent& soundEvent);

  engine::EntityQuery _newFigures, _projectiles;
  engine::AssetHandle<engine::Template> _sounds;
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
