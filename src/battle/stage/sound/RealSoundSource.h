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

  engine::Ref<engine::AudioSource> Source;  // ends with the object that it was attached to
  engine::Ref<const TrackableSoundEventsPlayer> Owner;
  engine::Ref<const SoundEvent> Event;
  SoundOverrideParameters OverrideParameters;
  int32_t Version = kNoneVersion;  // of what it plays
  int32_t StartedClips = 0;

  bool IsPlaying() const;

  // --- While there is a Source

  // With one of the event's clips, from its start.
  void InitializeFrom(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController);
  // As the event is played, whatever clip there is.
  void CopySetup(const SoundEvent& soundEvent, const AudioMixerController& audioMixerController) const;
  void OverrideWith(const SoundOverrideParameters& parameters);
  void SetTransform(engine::Vec3 position, engine::Quat rotation) const;
  // It follows the parent.
  void SetParent(engine::Transform& parent) const;
  void Play(float delay);

  // --- What comes after the clip

  bool ShouldPlayNextRandomClip() const;
  void PlayNextRandomClip();
  void Clear();  // silence
};

}  // namespace battle
