/*
 * Holds the sound system of the process and answers with a shared NullSoundSystem when there is
 * none, so callers need no null check.
 */
#include "battle/stage/sound/SoundSystem.h"

#include <limits>
#include <utility>

#include "battle/stage/sound/NullSoundSystem.h"

namespace battle {

void ISoundSystem::CountChange() {
  // Wraps to 0 early, so the addition can't overflow.
  _hashForVisitor = _hashForVisitor == std::numeric_limits<int32_t>::max() - 1 ? 0 : _hashForVisitor + 1;
}

namespace SoundSystem {

namespace {

std::unique_ptr<ISoundSystem> _instance;

NullSoundSystem& None() {
  static NullSoundSystem none;
  return none;
}

}  // namespace

void Initialize(std::unique_ptr<ISoundSystem> soundSystem) {
  Shutdown();
  _instance = std::move(soundSystem);
  _instance->Initialize();
}

ISoundSystem& Instance() {
  return _instance ? *_instance : None();
}

ISoundSystem& Of(const std::optional<std::weak_ptr<ISoundSystem>>& world) {
  if (!world) return Instance();
  const std::shared_ptr<ISoundSystem> own = world->lock();
  return own ? *own : None();
}

void Update() {
  if (_instance) _instance->Update();
}

void Shutdown() {
  // The instance is moved out first, so Instance() already returns the null system while the old
  // one shuts down.
  if (const std::unique_ptr<ISoundSystem> ended = std::move(_instance)) ended->Shutdown();
}

}  // namespace SoundSystem
}  // namespace battle
