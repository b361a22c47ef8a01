#pragma once

#include <functional>
#include <vector>

#include "battle/stage/sound/RealSoundSource.h"
#include "engine/math/Types.h"

namespace battle {

// Plays sounds that exist in many places of a map, such as humming lamps and dripping pipes. Each event has a few
// sources, for the instances nearest to the listener; an instance goes on playing until the listener leaves its range.
class StaticAmbientSoundProcessor {
 public:
  using AudioSourceFactory = std::function<engine::AudioSource&()>;

  // The indices of its handles begin at `handleIndexOffset`.
  StaticAmbientSoundProcessor(int32_t handleIndexOffset, const AudioMixerController& audioMixerController,
                              AudioSourceFactory audioSourceFactory);
  ~StaticAmbientSoundProcessor() { DestroyAmbientSounds(); }

  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters);
  // The instance is silent from the next update on. Does nothing for an unknown handle.
  void Stop(core::Handle soundHandle);
  bool IsAmbientSoundHandle(core::Handle soundHandle) const { return soundHandle.Index >= _handleIndexOffset; }
  void Update(engine::Vec3 listenerPosition);
  void DestroyAmbientSounds();

 private:
  struct AmbientSoundInstance {
    engine::Vec3 Position;
    engine::Quat Rotation;
    SoundOverrideParameters OverrideParameters;
    float MaxDistance = 0;    // up to which the sound is audible, metres
    int32_t HandleIndex = 0;  // the number of the instance within its event
  };
  // A source and the instance that it plays.
  struct ActiveInstance {
    RealSoundSource Source;
    int32_t HandleIndex = -1;  // none
  };
  struct AmbientSound {
    engine::Ref<const SoundEvent> Event;
    std::vector<AmbientSoundInstance> SoundInstances;
    std::vector<ActiveInstance> ActiveInstances;
    int32_t CurrentHandleIndex = 0;  // for the next instance
  };
  struct Candidate {
    const AmbientSoundInstance* Instance = nullptr;
    float Distance = 0;
  };

  AmbientSound& GetOrAddSound(const SoundEvent& soundEvent);
  void UpdateAmbientSound(AmbientSound& sound, engine::Vec3 listenerPosition);
  void ActivateSoundSource(RealSoundSource& source, const SoundEvent& soundEvent, const AmbientSoundInstance& instance);

  int32_t _handleIndexOffset;
  const AudioMixerController& _audioMixerController;
  AudioSourceFactory _audioSourceFactory;
  std::vector<AmbientSound> _ambientSounds;  // a sound's index is the version of its handles
  std::vector<Candidate> _candidates;        // only used within an update
};

}  // namespace battle
