/*
 * Keeps the game mode that arrives by event and answers, from it and the BattleSessionTimer
 * singleton, how long the session lasts and how much of it is left. Until Start has subscribed and
 * that event has come, no mode is held and both time queries give -1.
 */
#include "battle/rules/modes/GameModeManager.h"

#include <cmath>

#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "core/events/EventManager.h"
#include "engine/base/Numeric.h"
#include "engine/entity/World.h"

namespace battle {

GameModeManager::GameModeManager(engine::World& world, core::EventManager& eventManager,
                                 IInGameUiController& inGameUiController)
    : _world(world), _eventManager(eventManager), _inGameUiController(inGameUiController) {}

void GameModeManager::Start() {
  _eventManager.Subscribe<GameModeAssignedEventArgs>(
      [this](const GameModeAssignedEventArgs& eventArgs) {
        // Stored first, so that the countdown can already ask this manager for times.
        _gameMode = eventArgs.GameMode;
        _inGameUiController.StartSessionCountdown();
      },
      this);
}

void GameModeManager::Dispose() {
  // Comes first, so that no late event can bring in a new mode after the old one is shut down.
  _eventManager.UnsubscribeByKey(this);
  if (_gameMode) _gameMode->Shutdown();
  _gameMode = nullptr;
}

bool GameModeManager::IsTimeLimitedSession() const {
  return _gameMode && _gameMode->IsTimeLimitedSession();
}

int32_t GameModeManager::GetSessionDurationSeconds() const {
  if (!IsTimeLimitedSession()) return -1;
  const auto* timer = _world.Single<BattleSessionTimer>();
  // Rounds up, while the time left rounds down: 1799.5 gives 1800 here, 59.9 gives 59 there.
  return timer ? engine::TruncToInt32(std::ceil(timer->Duration)) : 0;
}

int32_t GameModeManager::GetSecondsToSessionEnds() const {
  if (!IsTimeLimitedSession()) return -1;
  const auto* timer = _world.Single<BattleSessionTimer>();
  return timer ? engine::TruncToInt32(std::floor(timer->TimeLeft)) : 0;
}

}  // namespace battle
