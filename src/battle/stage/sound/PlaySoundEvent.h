#pragma once

#include <cstdint>
#include <vector>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/scene/Component.h"

namespace battle {

// Plays one of its sounds where it is: when it is enabled, or on request. What would never end by itself ends when it
// is disabled. On a prototype it serves all who need a sound that comes from nowhere, such as clicks.
class PlaySoundEvent final : public engine::Component {
 public:
  ENGINE_TYPE(PlaySoundEvent)

  void Play(int32_t eventIndex = 0);

  // That of its world, which outlives it.
  void SetSoundSystem(ISoundSystem& soundSystem) { _soundSystem = &soundSystem; }
  // The process's when none was given.
  ISoundSystem& TrackableSoundSystem() const;

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<engine::Ref<const SoundEvent>> _soundEvents;
  bool _playOnEnable = false;
  bool _attachToOwner = false;  // the sound goes where this object goes
  bool _overrideMaxDistance = false;
  float _maxDistanceOverride = 0;
  bool _overrideMinDistance = false;
  float _minDistanceOverride = 0;

  ISoundSystem* _soundSystem = nullptr;
  core::Handle _soundHandle;  // of the last play
  int32_t _eventIndex = 0;
  bool _started = false;
};

}  // namespace battle
