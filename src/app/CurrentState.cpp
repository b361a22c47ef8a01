/*
 * Moves a state out of the current slot before calling its Leave, so Get returns null meanwhile
 * and an exception from Leave can't keep the old state in place.
 */
#include "app/CurrentState.h"

#include <utility>

#include "engine/log/Log.h"

namespace app {

namespace {

const engine::Logger kLog = engine::Logger::Get("CurrentState");

}

void CurrentState::Update() {
  _left.clear();
  if (_state) _state->Update();
}

void CurrentState::Leave() {
  if (!_state) return;
  _left.push_back(std::move(_state));
  try {
    _left.back()->Leave();
  } catch (const std::exception& exception) {
    kLog.Error(exception, "A state could not be left cleanly");
  }
}

void CurrentState::Enter(std::unique_ptr<IGameState> state) {
  // Call Leave first: this assignment destroys a state that is still held, without calling its
  // Leave.
  _state = std::move(state);
  if (_state) _state->Enter();
}

}  // namespace app
