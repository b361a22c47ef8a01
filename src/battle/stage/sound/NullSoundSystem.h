/*
 * Implements the sound system interface without keeping or playing a sound, so callers need no
 * special case for silent processes.
 */
#pragma once

#include "battle/stage/sound/SoundSystem.h"

namespace battle {

// Does nothing: for processes without sound.
class NullSoundSystem final : public ISoundSystem {
 public:
  using ISoundSystem::Play;

  void Initialize() override {}
  void Shutdown() override {}
  // The null handle tells the caller that there is no sound to stop later.
  core::Handle Play(const SoundEvent&, float, engine::Vec3, engine::Quat, const SoundOverrideParameters&,
                    const TrackableSoundEventsPlayer*) override {
    return core::Handle::Null;
  }
  core::Handle Play(const SoundEvent&, float, engine::Transform&, const SoundOverrideParameters&,
                    const TrackableSoundEventsPlayer*) override {
    return core::Handle::Null;
  }
  void Stop(core::Handle) override {}
  void StopAll() override {}
  void Update() override {}
  // Reports no playing events but still hands over the hash.
  void Visit(ISoundSystemVisitor& visitor) const override { visitor.VisitHash = _hashForVisitor; }
};

}  // namespace battle
