#pragma once

namespace core {
struct SoundSettings;
}

namespace battle {

// Applies the player's volume settings to all current and later sounds.
void ApplySoundVolumes(const core::SoundSettings& settings);

}  // namespace battle
