/*
 * Manages a pool of engine audio sources for placed and attached sounds, with a RealSoundSource
 * recording what each one plays. Free places are remembered as indexes into the vector of sources,
 * and a running counter provides version numbers. Prepare yields a source and Start takes it by
 * reference and returns a handle, so a null from Prepare has to be handled between the two.
 */
#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "battle/stage/sound/AudioMixerController.h"
#include "battle/stage/sound/RealSoundSource.h"
#include "battle/stage/sound/StaticAmbientSoundProcessor.h"

namespace core {
class ConfigVarManager;
}

namespace engine {
class SceneObject;
}

namespace battle {

// Plays sounds for the player. The number of sounds is limited: a new one replaces an old and distant one.
class BaseSoundSystem final : public ISoundSystem {
 public:
  // Static, so the variables can be registered before a system exists.
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  using ISoundSystem::Play;

  // Points to a member, so the pointer must not outlive this object.
  AudioMixerController* AudioMixer() override { return &_audioMixerController; }
  void Initialize() override;
  void Shutdown() override;
  void SetAudioListener(engine::AudioListener* listener) override;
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
  // Vector indexes start at 0, so -1 can't be mistaken for a place in _soundSources.
  static constexpr int32_t kNoneIndex = -1;

  // A sound source that only needs a position; null when all sources are in use.
  RealSoundSource* Prepare(const SoundEvent& soundEvent, const SoundOverrideParameters& overrideParameters,
                           const TrackableSoundEventsPlayer* owner);
  core::Handle Start(RealSoundSource& source, float delay);
  int32_t Allocate();
  int32_t FindLessImportantSoundSource() const;
  engine::AudioSource& CreateAudioSource();
  engine::Transform& Root();
  engine::Vec3 ListenerPosition() const;
  void ResetSoundSource(RealSoundSource& source, bool restoreParent);

  engine::Ref<engine::SceneObject> _soundSourcesRoot;
  // Growing the vector invalidates pointers and references to its elements, while indexes keep
  // their meaning.
  std::vector<RealSoundSource> _soundSources;
  std::deque<int32_t> _freeSoundIndexes;
  // Starts at 1, clear of RealSoundSource::kNoneVersion (-1), which marks a source without a
  // sound.
  int32_t _versionCounter = 1;
  AudioMixerController _audioMixerController;
  std::optional<StaticAmbientSoundProcessor> _ambientSoundProcessor;
  engine::Ref<engine::AudioListener> _currentAudioListener;
};

}  // namespace battle
