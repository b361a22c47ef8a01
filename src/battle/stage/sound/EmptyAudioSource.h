#pragma once

#include "battle/stage/sound/SoundSystem.h"
#include "engine/assets/Asset.h"
#include "engine/scene/Ref.h"

namespace engine {
class AudioClip;
}

namespace battle {

// Stands in for an audio source where nobody hears anything: knows what would be playing, where and how loud.
class EmptyAudioSource {
 public:
  EmptyAudioSource() = default;
  // As designed, but for what is different in this play. It has one of the event's clips.
  EmptyAudioSource(const SoundEvent& soundEvent, const SoundOverrideParameters& overrideParameters);

  void SetPosition(engine::Vec3 position) { _position = position; }
  // It is where the parent is. When that is gone, it is where it was put last.
  void SetParent(const engine::Transform& parent) { _transform = &parent; }
  void SetClip(engine::AssetRef<engine::AudioClip> clip) { _clip = std::move(clip); }

  void Play(float delay);
  // From the start on, which a delay may have put off.
  bool IsPlaying() const;
  bool HasEnded() const;
  // Seconds, those before the start included.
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
