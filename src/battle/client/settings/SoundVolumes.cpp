#include "battle/client/settings/SoundVolumes.h"

#include "battle/stage/sound/AudioMixerController.h"
#include "battle/stage/sound/SoundSystem.h"
#include "core/prefs/PlayerSettings.h"

namespace battle {

void ApplySoundVolumes(const core::SoundSettings& settings) {
  AudioMixerController* mixer = SoundSystem::Instance().AudioMixer();
  if (!mixer) return;
  using enum AudioMixerController::ChannelId;
  mixer->SetNormalizedVolume(Music, settings.MusicVolume.Value(), 0);
  for (const AudioMixerController::ChannelId channel : {Ui, Sfx, AmbientIndoor, AmbientOutdoor})
    mixer->SetNormalizedVolume(channel, settings.SoundsVolume.Value(), 0);
}

}  // namespace battle
