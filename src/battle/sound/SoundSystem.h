#pragma once

#include <memory>

namespace battle {

// Plays sounds, or only keeps track of what could be heard.
class ISoundSystem {
 public:
  virtual ~ISoundSystem() = default;

  virtual void Initialize() = 0;
  virtual void Update() = 0;
  virtual void Shutdown() = 0;
};

// Silence.
class NullSoundSystem final : public ISoundSystem {
 public:
  void Initialize() override {}
  void Update() override {}
  void Shutdown() override {}
};

// The sound system of the process, that of its clients. Battle servers have one of their own.
namespace SoundSystem {

// Shuts the one before down.
void Initialize(std::unique_ptr<ISoundSystem> soundSystem);
// Throws when there is none.
ISoundSystem& Current();
void Update();
void Shutdown();

}  // namespace SoundSystem
}  // namespace battle
