#pragma once

namespace core {
struct SoundSettings;
}

namespace battle {

// Applies the player's volume settings, and whether there is music, to all current and later sounds.
void ApplySoundVolumes(const core::SoundSettings& settings);

// Whether the player has turned the music off, which is kept on this device. Its volume stays as it is.
bool IsMusicOff();
void SetMusicOff(bool value);

}  // namespace battle
