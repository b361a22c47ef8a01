/*
 * Plays a footstep when FootOnGround reports a foot on the ground. The event has to pass a delay
 * kept for each foot; then its material picks the sound, and the current speed sets volume and
 * pitch. On servers the events come at intervals while the character moves, so steps sound there
 * without animation.
 */
#include "battle/rules/sound/FootstepsGenerator.h"

#include "battle/stage/sound/FootstepsFxContainer.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SpeedCalculator.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "core/utils/CheckUtils.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void FootstepsGenerator::Describe(engine::TypeBuilder<FootstepsGenerator>& t) {
  t.Base<engine::Component>();
  t.Field("_soundEventsPlayer", &FootstepsGenerator::_soundEventsPlayer);
  t.Field("_fxContainer", &FootstepsGenerator::_fxContainer);
  t.Field("_footOnGroundController", &FootstepsGenerator::_footOnGroundController);
  t.Field("_speedCalculator", &FootstepsGenerator::_speedCalculator);
  t.Field("_delayBetweenEvents", &FootstepsGenerator::_delayBetweenEvents);
}

void FootstepsGenerator::OnCreate() {
  using core::CheckUtils::ReferenceExistOrThrow;
  ReferenceExistOrThrow(_soundEventsPlayer, "_soundEventsPlayer", Object().Name());
  ReferenceExistOrThrow(_fxContainer, "_fxContainer", Object().Name());
  ReferenceExistOrThrow(_footOnGroundController, "_footOnGroundController", Object().Name());
  ReferenceExistOrThrow(_speedCalculator, "_speedCalculator", Object().Name());
}

void FootstepsGenerator::OnEnable() {
  _footOnGroundController->FootStateChanged.Add(this, [this](const auto& args) { OnFootStateChanged(args); });
}

void FootstepsGenerator::OnDisable() {
  // The handler captures this component and is removed by the same key that OnEnable used, so that
  // it can't outlive the component.
  if (FootOnGround* feet = _footOnGroundController.Get()) feet->FootStateChanged.Remove(this);
}

void FootstepsGenerator::OnFootStateChanged(const FootOnGround::FootStateChangedEventArgs& args) {
  if (args.State != FootOnGround::StateType::OnGround) return;
  FootState& foot = _footStates[args.Id];
  const double now = engine::FrameClock::Get().SinceSceneLoad();
  // The delay is counted per foot: steps of two feet 0.1 seconds apart both play, while one foot
  // needs more than 0.3 seconds by default.
  if (now - foot.LastEventTimestamp <= static_cast<double>(_delayBetweenEvents)) return;
  foot.LastEventTimestamp = now;
  GenerateFx(args.SurfaceMaterialType, args.Position);
}

void FootstepsGenerator::GenerateFx(int32_t materialType, engine::Vec3 position) const {
  // A material without a sound stays silent, though its step has already restarted the foot's
  // delay.
  const SoundEvent* sound = _fxContainer->GetFxFor(materialType).Sound.Get();
  if (!sound) return;
  const float speed = _speedCalculator->GetNormalizedSpeed();
  // The position is the event's: that of the foot on clients, that of the figure on servers.
  _soundEventsPlayer->Play(*sound, position, {},
                           {.VolumeScale = _fxContainer->GetVolumeScaleForSpeed(speed) * _soundVolumeMultiplier,
                            .PitchScale = _fxContainer->GetPitchScaleForSpeed(speed),
                            .MaxDistanceScale = _soundMaxDistanceMultiplier});
}

}  // namespace battle
