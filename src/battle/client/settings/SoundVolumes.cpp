/*
 * Passes the player's volumes to the audio mixer and keeps the music switch in the key-value
 * store. Mute and volume are set separately, so turning the music back on needs no volume to be
 * restored.
 */
#include "battle/client/settings/SoundVolumes.h"

#include "battle/stage/sound/AudioMixerController.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/prefs/PlayerSettings.h"
#include "engine/files/KeyValues.h"

namespace battle {

static constexpr const char* kMusicOffKey = "music-off";

void ApplySoundVolumes(const core::SoundSettings& settings) {
  AudioMixerController* mixer = SoundSystem::Instance().AudioMixer();
  if (!mixer) return;
  using enum AudioMixerController::ChannelId;
  // The last argument is the glide time; 0 makes the settings take effect at once.
  mixer->SetMute(Music, IsMusicOff(), 0);
  mixer->SetNormalizedVolume(Music, settings.MusicVolume.Value(), 0);
  for (const AudioMixerController::ChannelId channel : {Ui, Sfx, AmbientIndoor, AmbientOutdoor})
    mixer->SetNormalizedVolume(channel, settings.SoundsVolume.Value(), 0);
}

bool IsMusicOff() {
  return engine::KeyValues::Shared().GetInt(kMusicOffKey) != 0;
}

void SetMusicOff(bool value) {
  constexpr float kGlide = 0.5f;  // seconds
  // Stored even without a mixer, so that a later ApplySoundVolumes finds the choice.
  engine::KeyValues::Shared().Set(kMusicOffKey, int32_t{value});
  if (AudioMixerController* mixer = SoundSystem::Instance().AudioMixer())
    mixer->SetMute(AudioMixerController::ChannelId::Music, value, kGlide);
}

}  // namespace battle
