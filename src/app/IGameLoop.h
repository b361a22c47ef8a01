#pragma once

#include <memory>

namespace app {

// A phase of a game loop, such as the lobby or a battle.
class IGameState {
 public:
  virtual ~IGameState() = default;

  virtual void Enter() = 0;
  virtual void Update() = 0;  // once a frame
  // Releases everything that the state holds of the loop's world, which may end right after.
  virtual void Leave() = 0;
};

// One client or server of the process, driven by GameEntry. Its destructor ends all that belongs to the loop.
class IGameLoop {
 public:
  virtual ~IGameLoop() = default;

  virtual void Update() = 0;  // once a frame
  virtual void OnLateFrame() {}
  virtual void OnFixedStep() {}
  // Leaves the current state, and enters the new one. Null: the loop has no state afterwards.
  virtual void SetState(std::unique_ptr<IGameState> newState) = 0;
};

}  // namespace app
