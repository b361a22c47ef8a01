/*
 * Keeps a stored volume and a mute flag for each channel and lets the mixer glide towards the
 * result. The setters change the channel first and then start a tween, which is left out while
 * there is no mixer. Load fetches the mixer and then starts a glide for every channel, so that
 * earlier settings take effect.
 */
#include "battle/stage/sound/AudioMixerController.h"

#include <algorithm>
#include <cmath>

namespace battle {

namespace {

constexpr std::string_view kAudioMixerAddress = "Audio/Mixers/DefaultAudioMixer.mixer";
constexpr float kFirstGlide = 0.2f;  // seconds in which the volumes are reached after loading

}  // namespace

// The access by [] creates the channels. Later calls use at, which throws for an id that has no
// entry here.
AudioMixerController::AudioMixerController() {
  _soundChannel[ChannelId::Music].Name = "MusicVolume";
  _soundChannel[ChannelId::Sfx].Name = "SfxVolume";
  _soundChannel[ChannelId::Ui].Name = "UiVolume";
  _soundChannel[ChannelId::AmbientIndoor].Name = "AmbientIndoorVolume";
  _soundChannel[ChannelId::AmbientOutdoor].Name = "AmbientOutdoorVolume";
}

engine::Task<> AudioMixerController::Load() {
  engine::AssetHandle<engine::AudioMixer> mixer = engine::Load<engine::AudioMixer>(kAudioMixerAddress);
  co_await mixer.Finished();
  if (!mixer.IsSucceeded()) co_return;  // the loader has logged the error
  _audioMixer = mixer.Result();
  // Groups are kept by name, so of two groups with the same name the later one stays.
  for (const auto& group : _audioMixer->FindGroups("Master")) _audioMixerGroups[group->Name()] = group;
  for (auto& [id, channel] : _soundChannel) SetVolumeSmoothly(channel, kFirstGlide);
}

void AudioMixerController::Shutdown() {
  // Tasks and tweens end before the mixer is released, because the tweens read and write it. The
  // stored volumes and mute flags remain.
  EndTasks();
  for (auto& [id, channel] : _soundChannel) channel.Tweener.Kill();
  _audioMixerGroups.clear();
  _audioMixer = {};
}

void AudioMixerController::SetNormalizedVolume(ChannelId channelId, float volume, float duration) {
  constexpr float kLowest = 0.001f;
  // Values up to 0.001 become silence, which also keeps 0 and negative numbers away from the
  // logarithm. Values above 1 count as 1, which gives 0 dB.
  SetVolume(channelId, volume > kLowest ? 20 * std::log(std::min(volume, 1.0f)) : kSilenceVolumeDb, duration);
}

void AudioMixerController::SetVolume(ChannelId channelId, float volume, float duration) {
  Channel& channel = _soundChannel.at(channelId);
  channel.StoredVolume = volume;
  SetVolumeSmoothly(channel, duration);
}

void AudioMixerController::SetMute(ChannelId channelId, bool mute, float duration) {
  Channel& channel = _soundChannel.at(channelId);
  channel.Mute = mute;
  SetVolumeSmoothly(channel, duration);
}

void AudioMixerController::SetVolumeSmoothly(Channel& channel, float duration) {
  if (!_audioMixer) return;
  // Two tweens on one channel would both write the same mixer value, so the old one has to end
  // first.
  channel.Tweener.Kill();
  // The lambdas keep a reference to the channel, which works because entries of a std::map don't
  // move.
  const auto get = [this, &channel] {
    float volume = 0;
    _audioMixer->GetFloat(channel.Name, volume);
    return volume;
  };
  const auto set = [this, &channel](float volume) { _audioMixer->SetFloat(channel.Name, volume); };
  channel.Tweener = engine::TweenTo<float>(nullptr, get, set, channel.Volume(), duration).SetRealTime();
}

engine::AssetRef<engine::AudioMixerGroup> AudioMixerController::FindMixerGroup(
    const engine::AssetRef<engine::AudioMixerGroup>& source) const {
  // A null source, an unknown name and a mixer that isn't loaded all lead to the end of the map,
  // and the caller gets its source back.
  const auto found = source ? _audioMixerGroups.find(source->Name()) : _audioMixerGroups.end();
  return found == _audioMixerGroups.end() ? source : found->second;
}

}  // namespace battle
