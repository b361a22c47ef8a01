#include "app/CurrentState.h"

#include <utility>

namespace app {

void CurrentState::Update() {
  _left.clear();
  if (_state) _state->Update();
}

void CurrentState::Leave() {
  if (!_state) return;
  _left.push_back(std::move(_state));
  _left.back()->Leave();
}

void CurrentState::Enter(std::unique_ptr<IGameState> state) {
  _state = std::move(state);
  if (_state) _state->Enter();
}

}  // namespace app
