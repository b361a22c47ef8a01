#pragma once

#include <deque>
#include <vector>

#include "battle/sound/AudioMixerController.h"
#include "battle/sound/SoundSystem.h"
#include "engine/scene/Ref.h"

namespace core {
class ConfigVarManager;
}

namespace engine {
class AudioSource;
class SceneObject;
}  // namespace engine

namespace battle {

// Plays sounds to the player, so many at the same time; who wants more takes the place of an old and distant one.
class BaseSoundSystem final : public ISoundSystem {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  void Initialize() override;
  void Update() override;
  void Shutdown() override;
  AudioMixerController* AudioMixer() override { return &_audioMixerController; }

  core::Handle Play(const SoundEvent& soundEvent, engine::Vec3 position,
                    const SoundOverrideParameters& overrideParameters, int32_t ownerId) override;
  void Stop(core::Handle soundHandle) override;
  void StopAll() override;
  void Visit(ISoundSystemVisitor& visitor) const override;

 private:
  static constexpr int32_t kNoneIndex = -1;
  static constexpr int32_t kNoneVersion = -1;

  struct RealSoundSource {
    engine::Ref<engine::AudioSource> Source;  // made when it is needed
    engine::Ref<const SoundEvent> Event;
    SoundOverrideParameters OverrideParameters;
    int32_t OwnerId = 0;
    int32_t Version = kNoneVersion;  // of what it plays
    int32_t StartedClips = 0;

    bool IsPlaying() const;
    bool ShouldPlayNextRandomClip() const;
    void PlayRandomClip(const SoundEvent& soundEvent);
  };

  int32_t Allocate();
  int32_t FindLessImportantSoundSource() const;
  engine::AudioSource& GetOrCreateSource(RealSoundSource& source);
  void ResetSoundSource(RealSoundSource& source);

  engine::Ref<engine::SceneObject> _soundSourcesRoot;
  std::vector<RealSoundSource> _soundSources;
  std::deque<int32_t> _freeSoundIndexes;
  int32_t _versionCounter = 1;
  AudioMixerController _audioMixerController;
};

}  // namespace battle
