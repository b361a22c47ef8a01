#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/scene/Component.h"

namespace battle {

// Plays sounds with an owner, so that listeners know who has made them. On the figures of characters.
class TrackableSoundEventsPlayer final : public engine::Component {
 public:
  ENGINE_TYPE(TrackableSoundEventsPlayer)

  int32_t OwnerId = 0;  // the player who makes the sounds; 0: none

  // See ISoundSystem::Play.
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters) const;
  void Stop(core::Handle soundHandle) const;

  // Sets the sound system of the component's world.
  void SetSoundSystem(const ISoundSystem& soundSystem) { _soundSystem = soundSystem.Weak(); }
  // The process's sound system if none was set.
  ISoundSystem& TrackableSoundSystem() const;

 private:
  std::optional<std::weak_ptr<ISoundSystem>> _soundSystem;
};

}  // namespace battle
