#pragma once

#include "battle/stage/sound/SoundSystem.h"
#include "engine/assets/Asset.h"
#include "engine/scene/Ref.h"

namespace engine {
class AudioClip;
}

namespace battle {

// Replaces an audio source where nothing is audible: calculates which sound would be playing, where and how loud.
class EmptyAudioSource {
 public:
  EmptyAudioSource() = default;
  // Sets up the source by the event and the overrides, with one of the event's clips.
  EmptyAudioSource(const SoundEvent& soundEvent, const SoundOverrideParameters& overrideParameters);

  void SetPosition(engine::Vec3 position) { _position = position; }
  // The source follows the parent. When the parent is destroyed, the position of SetPosition counts again.
  void SetParent(const engine::Transform& parent) { _transform = &parent; }
  void SetClip(engine::AssetRef<engine::AudioClip> clip) { _clip = std::move(clip); }

  void Play(float delay);
  // True after the delay, until the end.
  bool IsPlaying() const;
  bool HasEnded() const;
  // Seconds, including the rest of the delay.
  float TimeToEnd() const;

  engine::Vec3 Position() const;
  bool Loop() const { return _loop; }
  float Volume() const { return _volume; }
  float MaxDistance() const { return _maxDistance; }

 private:
  double _timeStarted = 0;  // real time since the start of the process
  engine::Vec3 _position;
  engine::Ref<const engine::Transform> _transform;
  engine::AssetRef<engine::AudioClip> _clip;
  bool _loop = false;
  float _volume = 0;
  float _maxDistance = 0;
};

}  // namespace battle
