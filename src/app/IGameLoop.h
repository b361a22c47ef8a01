#pragma once

#include <memory>

namespace app {

// What a game loop is about at the moment.
class IGameState {
 public:
  virtual ~IGameState() = default;

  virtual void Enter() = 0;
  virtual void Update() = 0;  // once a frame
  // Gives back all that it has of the loop's world, which may end right after. The object may live a little longer.
  virtual void Leave() = 0;
};

// One client or server of the process, driven by GameEntry. Its end ends all that belongs to it.
class IGameLoop {
 public:
  virtual ~IGameLoop() = default;

  virtual void Update() = 0;  // once a frame
  virtual void OnLateFrame() {}
  virtual void OnFixedStep() {}
  // Leaves the state before. Null: to none.
  virtual void SetState(std::unique_ptr<IGameState> newState) = 0;
};

}  // namespace app
