#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/values/Handle.h"
#include "engine/math/Types.h"

namespace battle {

class AudioMixerController;
class SoundEvent;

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

  // Once for each sound.
  virtual void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                                 const SoundOverrideParameters& overrideParameters, int32_t ownerId,
                                 engine::Vec3 position, float volume, float maxDistance) = 0;

  int32_t VisitHash = -1;  // the sound system's, at the last visit
};

// Plays sounds, or only keeps track of what could be heard.
class ISoundSystem {
 public:
  virtual ~ISoundSystem() = default;

  virtual void Initialize() = 0;
  virtual void Update() = 0;
  virtual void Shutdown() = 0;

  // Null where nobody listens.
  virtual AudioMixerController* AudioMixer() { return nullptr; }

  // The owner is the player who makes it; 0: nobody. Handle::Null when it isn't played.
  virtual core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position,
                            const SoundOverrideParameters& overrideParameters, int32_t ownerId) = 0;
  // Nothing happens when it has ended.
  virtual void Stop(core::Handle soundHandle) = 0;
  virtual void StopAll() = 0;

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
// Throws when there is none.
ISoundSystem& Current();
void Update();
void Shutdown();

}  // namespace SoundSystem
}  // namespace battle
