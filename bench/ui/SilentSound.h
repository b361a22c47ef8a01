#pragma once

#include <memory>

#include "battle/stage/sound/ServerSoundSystem.h"

namespace ui {

// For screens, which make sounds.
struct SilentSound {
  SilentSound() { battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>()); }
  ~SilentSound() { battle::SoundSystem::Shutdown(); }
};

}  // namespace ui
