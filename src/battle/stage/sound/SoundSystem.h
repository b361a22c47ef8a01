#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/values/Handle.h"
#include "engine/math/Types.h"

namespace engine {
class AudioListener;
class Transform;
}  // namespace engine

namespace battle {

class AudioMixerController;
class SoundEvent;
class TrackableSoundEventsPlayer;

// What is different in one play of a sound; the rest is as designed.
struct SoundOverrideParameters {
  std::optional<int32_t> SoundId;  // for listeners
  std::optional<float> Volume;
  std::optional<float> VolumeScale;
  std::optional<float> PitchScale;
  std::optional<float> PlayFromTime;  // seconds into the clip
  std::optional<float> MinDistance;   // metres
  std::optional<float> MaxDistance;
  std::optional<float> MaxDistanceBase;  // for listeners
  std::optional<float> MaxDistanceScale;
};

// Somebody who hears what is playing.
class ISoundSystemVisitor {
 public:
  virtual ~ISoundSystemVisitor() = default;

  // Once for each sound. The owner is null when nobody makes it, or somebody who is gone.
  virtual void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                                 const SoundOverrideParameters& overrideParameters,
                                 const TrackableSoundEventsPlayer* owner, engine::Vec3 position, float volume,
                                 float maxDistance) = 0;

  int32_t VisitHash = 0;  // the sound system's, at the last visit
};

// Plays sounds, or only keeps track of what could be heard.
class ISoundSystem {
 public:
  virtual ~ISoundSystem() = default;

  // Null where nobody listens.
  virtual AudioMixerController* AudioMixer() { return nullptr; }
  virtual void Initialize() = 0;
  virtual void Shutdown() = 0;
  // Whose place decides what is near; null: the origin.
  virtual void SetAudioListener(engine::AudioListener* listener) { static_cast<void>(listener); }

  // Each begins a sound, after so many seconds, at its place or with the parent, which it follows. Handle::Null when it
  // isn't played. The owner is who makes it, if anybody: players pass themselves.
  virtual core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat rotation,
                            const SoundOverrideParameters& overrideParameters,
                            const TrackableSoundEventsPlayer* owner) = 0;
  virtual core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                            const SoundOverrideParameters& overrideParameters,
                            const TrackableSoundEventsPlayer* owner) = 0;
  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters = {},
                    const TrackableSoundEventsPlayer* owner = nullptr) {
    return Play(soundEvent, 0, position, rotation, overrideParameters, owner);
  }
  core::Handle Play(const SoundEvent& soundEvent, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters = {},
                    const TrackableSoundEventsPlayer* owner = nullptr) {
    return Play(soundEvent, 0, parent, overrideParameters, owner);
  }
  // Nothing happens when it has ended.
  virtual void Stop(core::Handle soundHandle) = 0;
  virtual void StopAll() = 0;

  // Once a frame: lets go of what has ended.
  virtual void Update() = 0;

  // Whether a visit would tell something new.
  bool HasChanges(const ISoundSystemVisitor& visitor) const { return visitor.VisitHash != _hashForVisitor; }
  virtual void Visit(ISoundSystemVisitor& visitor) const = 0;

 protected:
  void CountChange();

  int32_t _hashForVisitor = 0;  // another one after each change, never negative
};

// The sound system of the process, that of its clients. Battle servers have one of their own.
namespace SoundSystem {

// Shuts the one before down.
void Initialize(std::unique_ptr<ISoundSystem> soundSystem);
// A NullSoundSystem while there is none.
ISoundSystem& Instance();
void Update();
void Shutdown();

}  // namespace SoundSystem
}  // namespace battle
