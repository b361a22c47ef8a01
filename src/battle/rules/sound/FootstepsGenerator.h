#pragma once

#include <cstdint>
#include <unordered_map>

#include "battle/rules/sound/FootOnGround.h"
#include "engine/assets/Asset.h"

namespace battle {

class FootstepsFxContainer;
class SpeedCalculator;
class TrackableSoundEventsPlayer;

// On a character's figure: plays the sound of its steps by the ground's material, louder at higher speed.
class FootstepsGenerator final : public engine::Component {
 public:
  ENGINE_TYPE(FootstepsGenerator)

  void SetSoundVolumeMultiplier(float value) { _soundVolumeMultiplier = value; }
  void SetSoundMaxDistanceMultiplier(float value) { _soundMaxDistanceMultiplier = value; }

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  struct FootState {
    double LastEventTimestamp = 0;  // seconds since the scene was loaded
  };

  void OnFootStateChanged(const FootOnGround::FootStateChangedEventArgs& args);
  void GenerateFx(int32_t materialType, engine::Vec3 position) const;

  engine::Ref<TrackableSoundEventsPlayer> _soundEventsPlayer;
  engine::AssetRef<FootstepsFxContainer> _fxContainer;
  engine::Ref<FootOnGround> _footOnGroundController;
  engine::Ref<SpeedCalculator> _speedCalculator;
  float _delayBetweenEvents = 0.3f;  // seconds between two steps of one foot

  std::unordered_map<int32_t, FootState> _footStates;
  float _soundVolumeMultiplier = 1;
  float _soundMaxDistanceMultiplier = 1;
};

}  // namespace battle
