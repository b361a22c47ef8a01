#pragma once

#include <memory>
#include <vector>

#include "app/IGameLoop.h"

namespace app {

// Holds the state of a game loop. A state may ask for the next state in any of its functions: the old state's object is
// freed with the next update, when none of its functions runs any more.
class CurrentState {
 public:
  IGameState* Get() const { return _state.get(); }  // null without a state
  template <class State>
  State* As() const {
    return dynamic_cast<State*>(_state.get());
  }

  void Update();
  void Leave();  // exceptions of the state are logged
  void Enter(std::unique_ptr<IGameState> state);

 private:
  std::unique_ptr<IGameState> _state;
  std::vector<std::unique_ptr<IGameState>> _left;
};

}  // namespace app
