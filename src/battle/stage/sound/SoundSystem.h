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

// Replaces settings of a SoundEvent for a single play; empty fields keep the event's settings.
struct SoundOverrideParameters {
  std::optional<int32_t> SoundId;  // for visitors
  std::optional<float> Volume;
  std::optional<float> VolumeScale;
  std::optional<float> PitchScale;
  std::optional<float> PlayFromTime;  // seconds into the clip
  std::optional<float> MinDistance;   // metres
  std::optional<float> MaxDistance;
  std::optional<float> MaxDistanceBase;  // for visitors
  std::optional<float> MaxDistanceScale;
};

// A listener that is told about the sounds that are playing.
class ISoundSystemVisitor {
 public:
  virtual ~ISoundSystemVisitor() = default;

  // Called once for each sound. `owner` is null for sounds without an owner, or whose owner was destroyed.
  virtual void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent& soundEvent,
                                 const SoundOverrideParameters& overrideParameters,
                                 const TrackableSoundEventsPlayer* owner, engine::Vec3 position, float volume,
                                 float maxDistance) = 0;

  int32_t VisitHash = 0;  // written by the sound system at each visit
};

// Plays sounds, or only calculates which sounds are audible.
class ISoundSystem {
 public:
  virtual ~ISoundSystem() = default;

  // Null for systems that play nothing.
  virtual AudioMixerController* AudioMixer() { return nullptr; }
  virtual void Initialize() = 0;
  virtual void Shutdown() = 0;
  // Distances are measured from the listener; null: from the origin.
  virtual void SetAudioListener(engine::AudioListener* listener) { static_cast<void>(listener); }

  // Starts a sound after `delay` seconds, at a position or on a parent that the sound follows. Returns Handle::Null if
  // it isn't played. `owner` makes the sound; it may be null. A TrackableSoundEventsPlayer passes itself.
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
  // Does nothing for a sound that has ended.
  virtual void Stop(core::Handle soundHandle) = 0;
  virtual void StopAll() = 0;

  // Call it once a frame: frees sources whose sounds have ended.
  virtual void Update() = 0;

  // Whether anything has changed since the visitor's last visit.
  bool HasChanges(const ISoundSystemVisitor& visitor) const { return visitor.VisitHash != _hashForVisitor; }
  virtual void Visit(ISoundSystemVisitor& visitor) const = 0;

  // For scene objects: they are destroyed at the end of a frame, when the system of their world may have ended.
  std::weak_ptr<ISoundSystem> Weak() const { return _self; }

 protected:
  void CountChange();

  int32_t _hashForVisitor = 0;  // changes with every change of the sounds; never negative

 private:
  const std::shared_ptr<ISoundSystem> _self{this, [](ISoundSystem*) {}};  // owns nothing
};

// The sound system of the process, which its clients use. Battle servers have sound systems of their own.
namespace SoundSystem {

// Shuts down the previous system.
void Initialize(std::unique_ptr<ISoundSystem> soundSystem);
// A NullSoundSystem before Initialize.
ISoundSystem& Instance();
// For scene objects: the sound system of their world, or the process's if they have none. A NullSoundSystem once that
// of the world has ended, because its handles stand for other sounds in the process's.
ISoundSystem& Of(const std::optional<std::weak_ptr<ISoundSystem>>& world);
void Update();
void Shutdown();

}  // namespace SoundSystem
}  // namespace battle
