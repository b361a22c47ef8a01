#pragma once

#include <memory>
#include <vector>

#include "app/IGameLoop.h"

namespace app {

// Holds the state of a game loop. A state may ask for the next one in any of its functions: its object is freed with
// the next update, when nobody is inside it any more.
class CurrentState {
 public:
  IGameState* Get() const { return _state.get(); }  // null for none
  template <class State>
  State* As() const {
    return dynamic_cast<State*>(_state.get());
  }

  void Update();
  void Leave();  // what the state throws is logged
  void Enter(std::unique_ptr<IGameState> state);

 private:
  std::unique_ptr<IGameState> _state;
  std::vector<std::unique_ptr<IGameState>> _left;
};

}  // namespace app
