/*
 * Holds the one sound system of the process, and moves the hash that visitors compare with their
 * own.
 */
#include "battle/sound/SoundSystem.h"

#include <limits>
#include <utility>

#include "engine/base/Error.h"

namespace battle {

void ISoundSystem::CountChange() {
  // Wraps to 0 before the largest int, so it never reaches the -1 of a visitor that has not
  // visited yet.
  _hashForVisitor = _hashForVisitor == std::numeric_limits<int32_t>::max() - 1 ? 0 : _hashForVisitor + 1;
}

namespace SoundSystem {

namespace {

std::unique_ptr<ISoundSystem> _current;

}

void Initialize(std::unique_ptr<ISoundSystem> soundSystem) {
  Shutdown();
  _current = std::move(soundSystem);
  _current->Initialize();
}

ISoundSystem& Current() {
  if (!_current) throw engine::InvalidOperation("There is no sound system");
  return *_current;
}

void Update() {
  if (_current) _current->Update();
}

void Shutdown() {
  // Moved out first: while the old system shuts down, Current already throws.
  if (const std::unique_ptr<ISoundSystem> ended = std::move(_current)) ended->Shutdown();
}

}  // namespace SoundSystem
}  // namespace battle
