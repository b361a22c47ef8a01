#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/scene/Component.h"

namespace battle {

// Plays one of its sounds at its object's position, when it is enabled or on request. Endless sounds stop when it is
// disabled. A PlaySoundEvent on a prototype can play sounds without a position, such as clicks.
class PlaySoundEvent final : public engine::Component {
 public:
  ENGINE_TYPE(PlaySoundEvent)

  void Play(int32_t eventIndex = 0);

  // Sets the sound system of the component's world.
  void SetSoundSystem(const ISoundSystem& soundSystem) { _soundSystem = soundSystem.Weak(); }
  // The process's sound system if none was set.
  ISoundSystem& TrackableSoundSystem() const;

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<engine::Ref<const SoundEvent>> _soundEvents;
  bool _playOnEnable = false;
  bool _attachToOwner = false;  // the sound follows this object
  bool _overrideMaxDistance = false;
  float _maxDistanceOverride = 0;
  bool _overrideMinDistance = false;
  float _minDistanceOverride = 0;

  std::optional<std::weak_ptr<ISoundSystem>> _soundSystem;
  core::Handle _soundHandle;  // of the last sound
  int32_t _eventIndex = 0;
  bool _started = false;
};

}  // namespace battle
