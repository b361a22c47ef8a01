/*
 * Picks and plays the sounds of a weapon at the place of its model. Shots have a path of their
 * own: a module's sound found by OnModulesChanged comes first, and they carry override parameters
 * for the sound id and the range, which the setters fill beforehand. The other sounds go through
 * Play, which passes no overrides and does nothing for an unset sound.
 */
#include "battle/stage/visuals/WeaponSfx.h"

#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void WeaponSfx::Describe(engine::TypeBuilder<WeaponSfx>& t) {
  t.Base<engine::Component>().Implements<IWeaponVisualPart>();
  t.Field("_soundEventsPlayer", &WeaponSfx::_soundEventsPlayer);
  t.Field("_shotEvent", &WeaponSfx::_shotEvent);
  t.Field("_shotWithSilencerEvent", &WeaponSfx::_shotWithSilencerEvent);
  t.Field("_reloadStartEvent", &WeaponSfx::_reloadStartEvent);
  t.Field("_reloadWithAmmoChargedStartEvent", &WeaponSfx::_reloadWithAmmoChargedStartEvent);
  t.Field("_reloadEvent", &WeaponSfx::_reloadEvent);
  t.Field("_reloadWithAmmoChargedEvent", &WeaponSfx::_reloadWithAmmoChargedEvent);
  t.Field("_reloadEndEvent", &WeaponSfx::_reloadEndEvent);
  t.Field("_reloadWithAmmoChargedEndEvent", &WeaponSfx::_reloadWithAmmoChargedEndEvent);
  t.Field("_noAmmoShotEvent", &WeaponSfx::_noAmmoShotEvent);
  t.Field("_goInAdsModeEvent", &WeaponSfx::_goInAdsModeEvent);
  t.Field("_goOutAdsModeEvent", &WeaponSfx::_goOutAdsModeEvent);
  t.Field("_chargeEvent", &WeaponSfx::_chargeEvent);
}
void WeaponModuleSfx::Describe(engine::TypeBuilder<WeaponModuleSfx>& t) {
  t.Base<engine::Component>();
  t.Field("ShotEvent", &WeaponModuleSfx::ShotEvent);
}

// Shot and Play use the player without a check, so a model without one must fail here.
void WeaponSfx::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_soundEventsPlayer, "_soundEventsPlayer", Object().Name());
}

void WeaponSfx::OnModulesChanged() {
  const auto* module = Object().FindBelow<WeaponModuleSfx>(engine::Search::Active);
  // With no active module the field is emptied, so that the weapon's own sound returns once a
  // module is taken off.
  _shotSfxFromModuleEvent = module ? module->ShotEvent : Sound();
}

void WeaponSfx::Shot(bool silencerMounted) const {
  const SoundEvent* sound = _shotSfxFromModuleEvent.Get();
  // A silencer without a sound of its own falls back to the plain shot in the next line.
  if (!sound && _shotEvent) sound = silencerMounted ? _shotWithSilencerEvent.Get() : nullptr;
  if (!sound) sound = _shotEvent.Get();
  const engine::Transform& place = GetTransform();
  if (sound) _soundEventsPlayer->Play(*sound, place.Position(), place.Rotation(), _soundOverrideParameters);
}

void WeaponSfx::ReloadStart(bool ammoCharged) const {
  Play(ammoCharged ? _reloadWithAmmoChargedStartEvent : _reloadStartEvent);
}
void WeaponSfx::Reload(bool ammoCharged) const {
  Play(ammoCharged ? _reloadWithAmmoChargedEvent : _reloadEvent);
}
void WeaponSfx::ReloadEnd(bool ammoCharged) const {
  Play(ammoCharged ? _reloadWithAmmoChargedEndEvent : _reloadEndEvent);
}

void WeaponSfx::Play(const Sound& sound) const {
  if (const SoundEvent* event = sound.Get()) _soundEventsPlayer->Play(*event, GetTransform(), {});
}

// --- Range of shot sounds

void WeaponSfx::SetShotSoundMaxDistance(float value) {
  _shotSoundMaxDistance = value;
  RefreshShotSoundMaxDistance();
}
void WeaponSfx::SetShotSoundMaxDistanceMultiplier(float value) {
  _shotSoundMaxDistanceMultiplier = value;
  RefreshShotSoundMaxDistance();
}
void WeaponSfx::SetShotSoundMaxDistanceModifier(float value) {
  _shotSoundMaxDistanceModifier = value;
  RefreshShotSoundMaxDistance();
}

// Does nothing until a distance is set; the factors are kept until then, so the setters may come
// in any order. A distance of 200 with factors 0.5 and 1.2 gives a MaxDistance of 200 and a
// MaxDistanceScale of 0.6.
void WeaponSfx::RefreshShotSoundMaxDistance() {
  if (!_shotSoundMaxDistance) return;
  _soundOverrideParameters.MaxDistance = _soundOverrideParameters.MaxDistanceBase = _shotSoundMaxDistance;
  _soundOverrideParameters.MaxDistanceScale = _shotSoundMaxDistanceMultiplier * _shotSoundMaxDistanceModifier;
}

}  // namespace battle
