/*
 * Carries the player's two volume settings over to the mixer: music to its own channel, and the
 * one sounds volume to the interface, effects and both ambient channels alike.
 */
#include "battle/settings/SoundVolumes.h"

#include "battle/sound/AudioMixerController.h"
#include "battle/sound/SoundSystem.h"
#include "core/prefs/PlayerSettings.h"

namespace battle {

void ApplySoundVolumes(const core::SoundSettings& settings) {
  AudioMixerController* mixer = SoundSystem::Instance().AudioMixer();
  // Without a mixer the settings have no effect.
  if (!mixer) return;
  using enum AudioMixerController::ChannelId;
  mixer->SetNormalizedVolume(Music, settings.MusicVolume.Value(), 0);
  for (const AudioMixerController::ChannelId channel : {Ui, Sfx, AmbientIndoor, AmbientOutdoor})
    mixer->SetNormalizedVolume(channel, settings.SoundsVolume.Value(), 0);
}

}  // namespace battle
