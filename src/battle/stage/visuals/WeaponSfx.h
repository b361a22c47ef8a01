#pragma once

#include <optional>

#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundSystem.h"
#include "battle/stage/visuals/WeaponVisual.h"

namespace battle {

class TrackableSoundEventsPlayer;

// Belongs on the root of a weapon's model: the sounds of the weapon. Those that are missing aren't played.
class WeaponSfx final : public engine::Component, public IWeaponVisualPart {
 public:
  ENGINE_TYPE(WeaponSfx)

  void Shot(bool silencerMounted) const;
  // The phases of a reload. With `ammoCharged`, a cartridge is still in the chamber.
  void ReloadStart(bool ammoCharged) const;
  void Reload(bool ammoCharged) const;
  void ReloadEnd(bool ammoCharged) const;
  void Charge() const { Play(_chargeEvent); }
  void NoAmmoShot() const { Play(_noAmmoShotEvent); }
  void GoInAdsMode() const { Play(_goInAdsModeEvent); }
  void GoOutAdsMode() const { Play(_goOutAdsModeEvent); }

  void SetShotSoundId(int32_t soundId) { _soundOverrideParameters.SoundId = soundId; }
  // How far shots are heard: the distance in metres, multiplied by both factors. Without a distance, the sound decides.
  void SetShotSoundMaxDistance(float value);
  void SetShotSoundMaxDistanceMultiplier(float value);  // of the weapon
  void SetShotSoundMaxDistanceModifier(float value);    // of the weapon's attributes

  void OnCreate() override;
  void OnModulesChanged() override;

 private:
  using Sound = engine::Ref<const SoundEvent>;

  void Play(const Sound& sound) const;
  void RefreshShotSoundMaxDistance();

  engine::Ref<const TrackableSoundEventsPlayer> _soundEventsPlayer;
  Sound _shotEvent;
  Sound _shotWithSilencerEvent;
  Sound _reloadStartEvent;
  Sound _reloadWithAmmoChargedStartEvent;
  Sound _reloadEvent;
  Sound _reloadWithAmmoChargedEvent;
  Sound _reloadEndEvent;
  Sound _reloadWithAmmoChargedEndEvent;
  Sound _noAmmoShotEvent;
  Sound _goInAdsModeEvent;
  Sound _goOutAdsModeEvent;
  Sound _chargeEvent;

  Sound _shotSfxFromModuleEvent;  // replaces the shot's sound, also that with a silencer
  SoundOverrideParameters _soundOverrideParameters;
  std::optional<float> _shotSoundMaxDistance;
  float _shotSoundMaxDistanceMultiplier = 1;
  float _shotSoundMaxDistanceModifier = 1;
};

// Belongs on the model of a module that changes the sound of shots.
class WeaponModuleSfx final : public engine::Component {
 public:
  ENGINE_TYPE(WeaponModuleSfx)
  engine::Ref<const SoundEvent> ShotEvent;
};

}  // namespace battle
