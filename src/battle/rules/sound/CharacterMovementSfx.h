#pragma once

#include <cstdint>
#include <unordered_map>

#include "battle/rules/sound/FootOnGround.h"
#include "engine/anim/Curve.h"
#include "engine/assets/Asset.h"

namespace battle {

class FootstepsFxContainer;
class SoundEvent;
class SpeedCalculator;
class TrackableSoundEventsPlayer;

// On a character's figure: plays the sounds of its clothes when a foot leaves the ground, and those of jumps and
// landings. FootstepsGenerator plays the steps themselves.
class CharacterMovementSfx final : public engine::Component {
 public:
  ENGINE_TYPE(CharacterMovementSfx)

  void SetSoundVolumeMultiplier(float value) { _soundVolumeMultiplier = value; }
  void SetSoundMaxDistanceMultiplier(float value) { _soundMaxDistanceMultiplier = value; }

  // For events of the figure's clips.
  void OnJump();
  void OnLanding();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct FootState {
    double LastEventTimestamp = 0;  // seconds since the scene was loaded
  };

  void OnFootStateChanged(const FootOnGround::FootStateChangedEventArgs& args);
  void GenerateFx(engine::Vec3 position) const;

  engine::Ref<TrackableSoundEventsPlayer> _soundEventsPlayer;
  engine::Curve _volumeScaleCurve = engine::Curve::Linear(0, 0, 1, 1);  // by speed; 1 is the fastest
  engine::Curve _pitchScaleCurve = engine::Curve::Constant(1);
  engine::Ref<const SoundEvent> _jumpSound;
  engine::Ref<const SoundEvent> _legsSound;
  engine::AssetRef<FootstepsFxContainer> _landingFxContainer;
  engine::Ref<FootOnGround> _footOnGroundController;
  engine::Ref<SpeedCalculator> _speedCalculator;
  float _delayBetweenEvents = 0.3f;  // seconds between two sounds of one foot
  float _startSoundDelay = 0;        // seconds

  std::unordered_map<int32_t, FootState> _footStates;
  float _soundVolumeMultiplier = 1;
  float _soundMaxDistanceMultiplier = 1;
};

}  // namespace battle
