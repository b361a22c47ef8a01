#pragma once

#include <cstdint>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/scene/Component.h"

namespace battle {

// Plays sounds for somebody whom listeners tell from others: it stands on the figures of characters.
class TrackableSoundEventsPlayer final : public engine::Component {
 public:
  ENGINE_TYPE(TrackableSoundEventsPlayer)

  int32_t OwnerId = 0;  // the player who makes these sounds; 0: nobody

  // As those of ISoundSystem.
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters) const;
  core::Handle Play(const SoundEvent& soundEvent, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters) const;
  void Stop(core::Handle soundHandle) const;

  // That of its world, which outlives it.
  void SetSoundSystem(ISoundSystem& soundSystem) { _soundSystem = &soundSystem; }
  // The process's when none was given.
  ISoundSystem& TrackableSoundSystem() const;

 private:
  ISoundSystem* _soundSystem = nullptr;
};

}  // namespace battle
