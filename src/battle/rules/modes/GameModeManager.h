#pragma once

#include <cstdint>
#include <memory>

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace engine {
class World;
}
namespace items {
class Item;
}

namespace battle {

class IClientGameMode;

// The countdown of an exit on the screen. Times are in seconds.
class IExitTimer {
 public:
  virtual ~IExitTimer() = default;
  virtual bool IsVisible() const = 0;
  virtual void SetVisible(bool value) = 0;
  virtual void StarCountdown(float duration, float timeLeft) = 0;
};

// The screen of a raid, as far as lower libraries need it.
class IInGameUiController {
 public:
  virtual ~IInGameUiController() = default;
  virtual void StartSessionCountdown() = 0;
  // Opens a container or a body for the player. With `autoInspect`, begins to search a container that the player
  // doesn't know.
  virtual void ShowLootingView(items::Item& item, bool autoInspect) {
    static_cast<void>(item);
    static_cast<void>(autoInspect);
  }
  // For developers who want to see the raid without its screen.
  virtual void ToggleGameHoodCheatVisibility() {}
  // Null for screens that don't show when the player will be out.
  virtual IExitTimer* ExitTimer() { return nullptr; }
};

// For clients without an in-game screen.
class NullInGameUiController final : public IInGameUiController {
 public:
  void StartSessionCountdown() override {}
};

// Tells the screens of a client how much time is left in the raid.
class GameModeManager final : public engine::IStartable, public engine::IDisposable {
 public:
  GameModeManager(engine::World& world, core::EventManager& eventManager, IInGameUiController& inGameUiController);

  void Start() override;
  void Dispose() override;

  bool IsTimeLimitedSession() const;
  // -1 without a time limit, 0 until the server has sent the timer.
  int32_t GetSessionDurationSeconds() const;
  int32_t GetSecondsToSessionEnds() const;

 private:
  engine::World& _world;
  core::EventManager& _eventManager;
  IInGameUiController& _inGameUiController;
  std::shared_ptr<IClientGameMode> _gameMode;
};

}  // namespace battle
