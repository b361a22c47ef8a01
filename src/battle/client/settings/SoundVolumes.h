#pragma once

namespace core {
struct SoundSettings;
}

namespace battle {

// Plays everything as loud as the player wants it, from now on.
void ApplySoundVolumes(const core::SoundSettings& settings);

}  // namespace battle
