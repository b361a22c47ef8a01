#pragma once

#include <map>
#include <string>

#include "engine/assets/AssetService.h"
#include "engine/audio/AudioMixer.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/tween/Tween.h"

namespace battle {

// The volumes of the player's settings: each channel changes the volume of all its sounds, gradually. Values that are
// set before the mixer is loaded are applied afterwards.
class AudioMixerController final : public engine::TaskOwner {
 public:
  enum class ChannelId : int32_t { Music = 0, Sfx = 1, Ui = 2, AmbientIndoor = 3, AmbientOutdoor = 4 };
  static constexpr float kNormalVolumeDb = 0;
  static constexpr float kSilenceVolumeDb = engine::AudioMixer::kSilence;

  AudioMixerController();
  ~AudioMixerController() { Shutdown(); }

  void Initialize() { Load(); }
  void Shutdown();

  // 0 to 1, for sliders.
  void SetNormalizedVolume(ChannelId channelId, float volume, float duration);
  // In decibels; a muted channel keeps the value for later.
  void SetVolume(ChannelId channelId, float volume, float duration);
  float GetVolume(ChannelId channelId) const { return _soundChannel.at(channelId).Volume(); }
  void SetMute(ChannelId channelId, bool mute, float duration);
  bool GetMute(ChannelId channelId) const { return _soundChannel.at(channelId).Mute; }

  // The loaded mixer's group with the name of `source`, else `source`.
  engine::AssetRef<engine::AudioMixerGroup> FindMixerGroup(
      const engine::AssetRef<engine::AudioMixerGroup>& source) const;

 private:
  struct Channel {
    std::string Name;  // the name of the volume in the mixer
    float StoredVolume = kNormalVolumeDb;
    bool Mute = false;
    engine::Tween Tweener;

    float Volume() const { return Mute ? kSilenceVolumeDb : StoredVolume; }
  };

  engine::Task<> Load();
  void SetVolumeSmoothly(Channel& channel, float duration);

  std::map<ChannelId, Channel> _soundChannel;
  std::map<std::string, engine::AssetRef<engine::AudioMixerGroup>> _audioMixerGroups;
  engine::AssetRef<engine::AudioMixer> _audioMixer;  // null until it is loaded
};

}  // namespace battle
