/*
 * Turns foot events and clip events into the sounds of a character's movement. While enabled it
 * listens to FootOnGround: when a foot goes into the air and that foot's delay has passed, it
 * plays the sound of the clothes, scaled by the current speed. Jumps and landings come from the
 * figure's clips and skip both the delay and the speed curves.
 */
#include "battle/rules/sound/CharacterMovementSfx.h"

#include "battle/stage/sound/FootstepsFxContainer.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SpeedCalculator.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/utils/CheckUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void CharacterMovementSfx::Describe(engine::TypeBuilder<CharacterMovementSfx>& t) {
  t.Base<engine::Component>();
  t.Field("_soundEventsPlayer", &CharacterMovementSfx::_soundEventsPlayer);
  t.Field("_volumeScaleCurve", &CharacterMovementSfx::_volumeScaleCurve);
  t.Field("_pitchScaleCurve", &CharacterMovementSfx::_pitchScaleCurve);
  t.Field("_jumpSound", &CharacterMovementSfx::_jumpSound);
  t.Field("_legsSound", &CharacterMovementSfx::_legsSound);
  t.Field("_landingFxContainer", &CharacterMovementSfx::_landingFxContainer);
  t.Field("_footOnGroundController", &CharacterMovementSfx::_footOnGroundController);
  t.Field("_speedCalculator", &CharacterMovementSfx::_speedCalculator);
  t.Field("_delayBetweenEvents", &CharacterMovementSfx::_delayBetweenEvents);
  t.Field("_startSoundDelay", &CharacterMovementSfx::_startSoundDelay);
  t.Method("OnJump", &CharacterMovementSfx::OnJump);
  t.Method("OnLanding", &CharacterMovementSfx::OnLanding);
}

// Covers the references that the other methods use without a null test. The jump sound is left
// out, as OnJump accepts a missing one.
void CharacterMovementSfx::OnCreate() {
  using core::CheckUtils::ReferenceExistOrThrow;
  ReferenceExistOrThrow(_soundEventsPlayer, "_soundEventsPlayer", Object().Name());
  ReferenceExistOrThrow(_legsSound, "_legsSound", Object().Name());
  ReferenceExistOrThrow(_footOnGroundController, "_footOnGroundController", Object().Name());
  ReferenceExistOrThrow(_speedCalculator, "_speedCalculator", Object().Name());
  ReferenceExistOrThrow(_landingFxContainer, "_landingFxContainer", Object().Name());
}

void CharacterMovementSfx::OnEnable() {
  _footOnGroundController->FootStateChanged.Add(this, [this](const auto& args) { OnFootStateChanged(args); });
}

void CharacterMovementSfx::OnDisable() {
  // The feet may be gone by now, hence the test. If they live on, they must not keep a handler
  // that points to this component.
  if (FootOnGround* feet = _footOnGroundController.Get()) feet->FootStateChanged.Remove(this);
}

void CharacterMovementSfx::OnFootStateChanged(const FootOnGround::FootStateChangedEventArgs& args) {
  if (args.State != FootOnGround::StateType::InAir) return;
  FootState& foot = _footStates[args.Id];
  const double now = engine::FrameClock::Get().SinceSceneLoad();
  // With the default 0.3, after a sound at 10.0 an event at 10.2 is dropped and one at 10.4 plays;
  // a dropped event doesn't move the timestamp. As timestamps start at 0, a foot is also silent
  // for the first 0.3 seconds of the scene.
  if (now - foot.LastEventTimestamp <= static_cast<double>(_delayBetweenEvents)) return;
  foot.LastEventTimestamp = now;
  GenerateFx(GetTransform().Position());
}

void CharacterMovementSfx::GenerateFx(engine::Vec3 position) const {
  const float speed = _speedCalculator->GetNormalizedSpeed();
  _soundEventsPlayer->Play(*_legsSound, _startSoundDelay, position, {},
                           {.VolumeScale = _volumeScaleCurve.Evaluate(speed) * _soundVolumeMultiplier,
                            .PitchScale = _pitchScaleCurve.Evaluate(speed),
                            .MaxDistanceScale = _soundMaxDistanceMultiplier});
}

void CharacterMovementSfx::OnJump() {
  const SoundEvent* sound = _jumpSound.Get();
  // The clip calls this method directly, so a disabled component has to refuse by itself.
  if (IsEnabled() && sound) _soundEventsPlayer->Play(*sound, GetTransform().Position(), {}, {});
}

void CharacterMovementSfx::OnLanding() {
  // The material is that of the last step of foot 0. Before its first step this is 0, the unknown
  // material, and the container is asked for that.
  const int32_t material = _footOnGroundController->GetLastSurfaceMaterial(0);
  const SoundEvent* sound = _landingFxContainer->GetFxFor(material).Sound.Get();
  if (IsEnabled() && sound)
    _soundEventsPlayer->Play(*sound, GetTransform().Position(), {}, {.MaxDistanceScale = _soundMaxDistanceMultiplier});
}

}  // namespace battle
