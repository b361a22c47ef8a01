#pragma once

#include <vector>

#include "battle/stage/sound/EmptyAudioSource.h"

namespace battle {

// For servers, whose bots hear players: calculates which sounds would be playing, where and how loud. Plays nothing.
class ServerSoundSystem final : public ISoundSystem {
 public:
  using ISoundSystem::Play;

  void Initialize() override;
  void Shutdown() override { _soundSources.clear(); }
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Vec3 position, engine::Quat rotation,
                    const SoundOverrideParameters& overrideParameters,
                    const TrackableSoundEventsPlayer* owner) override;
  core::Handle Play(const SoundEvent& soundEvent, float delay, engine::Transform& parent,
                    const SoundOverrideParameters& overrideParameters,
                    const TrackableSoundEventsPlayer* owner) override;
  void Stop(core::Handle soundHandle) override;
  void StopAll() override;
  void Update() override;
  void Visit(ISoundSystemVisitor& visitor) const override;

 private:
  static constexpr int32_t kNoneVersion = -1;

  struct SoundSource {
    EmptyAudioSource Source;
    engine::Ref<const battle::SoundEvent> SoundEvent;
    battle::SoundOverrideParameters SoundOverrideParameters;
    engine::Ref<const TrackableSoundEventsPlayer> Owner;
    int32_t Version = kNoneVersion;  // of the sound that it plays
    int32_t StartedClips = 0;
    bool IsAwaited = false;  // the sound hasn't started yet

    void Play(float delay);
    bool ShouldPlayNextRandomClip() const;
  };

  // Null when endless sounds use all sources.
  SoundSource* Allocate();
  SoundSource* FindLessImportantSoundSource();
  void ResetSoundSource(SoundSource& source);

  std::vector<SoundSource> _soundSources;
  int32_t _versionCounter = 1;
};

}  // namespace battle
