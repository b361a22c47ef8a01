#pragma once

#include <cstdint>

#include "battle/stage/sound/SoundSystem.h"
#include "engine/scene/Ref.h"

namespace engine {
class AudioSource;
}

namespace battle {

// An AudioSource that plays sound events, one after the other.
struct RealSoundSource {
  static constexpr int32_t kNoneVersion = -1;

  engine::Ref<engine::AudioSource> Source;  // destroyed with the object that it was attached to
  engine::Ref<const TrackableSoundEventsPlayer> Owner;
  engine::Ref<const SoundEvent> Event;
  SoundOverrideParameters OverrideParameters;
  int32_t Version = kNoneVersion;  // of the sound that it plays
  int32_t StartedClips = 0;

  bool IsPlaying() const;

  // --- Only while Source exists

  // Sets up the source for the event, with one of the event's clips.
  void InitializeFrom(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController);
  // Sets up the source for the event, and keeps its clip.
  void CopySetup(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController) const;
  void OverrideWith(const SoundOverrideParameters& parameters);
  void SetTransform(engine::Vec3 position, engine::Quat rotation) const;
  // The source follows the parent.
  void SetParent(engine::Transform& parent) const;
  void Play(float delay);

  // --- At the end of the clip

  bool ShouldPlayNextRandomClip() const;
  void PlayNextRandomClip();
  void Clear();  // makes the source free
};

}  // namespace battle
