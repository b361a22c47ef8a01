#pragma once

#include <functional>
#include <vector>

#include "battle/stage/sound/RealSoundSource.h"
#include "engine/math/Types.h"

namespace battle {

// Plays sounds that are all over a map: humming lamps, dripping pipes. Each event has a few sources, which sound where
// the instances are that the listener is nearest to; one that is heard stays so until the listener is out of its range.
class StaticAmbientSoundProcessor {
 public:
  using AudioSourceFactory = std::function<engine::AudioSource&()>;

  // Its handles have that index or a higher one.
  StaticAmbientSoundProcessor(int32_t handleIndexOffset, const AudioMixerController& audioMixerController,
                              AudioSourceFactory audioSourceFactory);
  ~StaticAmbientSoundProcessor() { DestroyAmbientSounds(); }

  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters);
  // It is silent from the next update on. Nothing happens when there is no such instance.
  void Stop(core::Handle soundHandle);
  bool IsAmbientSoundHandle(core::Handle soundHandle) const { return soundHandle.Index >= _handleIndexOffset; }
  void Update(engine::Vec3 listenerPosition);
  void DestroyAmbientSounds();

 private:
  struct AmbientSoundInstance {
    engine::Vec3 Position;
    engine::Quat Rotation;
    SoundOverrideParameters OverrideParameters;
    float MaxDistance = 0;    // where it is heard, metres
    int32_t HandleIndex = 0;  // its number among those of the event
  };
  // A source and what it plays.
  struct ActiveInstance {
    RealSoundSource Source;
    int32_t HandleIndex = -1;  // none
  };
  struct AmbientSound {
    engine::Ref<const SoundEvent> Event;
    std::vector<AmbientSoundInstance> SoundInstances;
    std::vector<ActiveInstance> ActiveInstances;
    int32_t CurrentHandleIndex = 0;  // of the next instance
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
  std::vector<AmbientSound> _ambientSounds;  // their places are the versions of the handles
  std::vector<Candidate> _candidates;        // only while one is updated
};

}  // namespace battle
