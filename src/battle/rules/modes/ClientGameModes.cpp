/*
 * Creates and swaps the client's game modes, of which only the raid does work of its own: between
 * InitializeFrom and Shutdown it listens for the server's timer message and turns it into the
 * world's timer singleton. It keeps bare pointers to the world and the processor for that time.
 */
#include "battle/rules/modes/ClientGameModes.h"

#include "battle/rules/modes/GameModeEvents.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "net/time/GameTime.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("SetRaidTimerMessageHandler");

std::shared_ptr<IClientGameMode> IClientGameMode::Create(GameMode gameModeType) {
  switch (gameModeType) {
    case GameMode::None:
      return std::make_shared<ClientEmptyGameMode>();
    case GameMode::Raid:
      return std::make_shared<ClientRaidGameMode>();
    case GameMode::Tutorial:
      return std::make_shared<ClientTutorialGameMode>();
  }
  // The switch has no default, so a number outside the enumeration ends up here.
  throw engine::OutOfRange("gameModeType");
}

void IClientGameMode::Change(std::shared_ptr<IClientGameMode>& gameMode, GameMode gameModeType, engine::World& world,
                             core::OperationProcessor& operationProcessor, core::EventManager& eventManager) {
  // The old mode unregisters its handler before the new one registers, so two raid modes in a row
  // don't overlap. Subscribers hear of the new mode only once it is initialized.
  if (gameMode) gameMode->Shutdown();
  gameMode = Create(gameModeType);
  gameMode->InitializeFrom(world, operationProcessor);
  eventManager.Publish(GameModeAssignedEventArgs(gameMode));
}

void ClientRaidGameMode::InitializeFrom(engine::World& world, core::OperationProcessor& operationProcessor) {
  _world = &world;
  _operationProcessor = &operationProcessor;
  operationProcessor.RegisterOperationHandler<SetRaidTimerMessage>(*this);
}

void ClientRaidGameMode::Shutdown() {
  // The null check makes a repeated call harmless, which the destructor needs after an explicit
  // Shutdown.
  if (_operationProcessor) _operationProcessor->UnregisterOperationHandler<SetRaidTimerMessage>(*this);
  _operationProcessor = nullptr;
  _world = nullptr;
}

void ClientRaidGameMode::HandleOperation(const SetRaidTimerMessage& message, const core::ConnectionIdPtr&) {
  BattleSessionTimer timer{.StartTick = message.StartTick, .Duration = message.Duration};
  // Fills TimeLeft before the timer is stored, so readers don't see 0 until the next update.
  timer.UpdateTimeLeft(net::GlobalGameTimeProvider(*_world).GetGameTime());
  _world->SetSingle(timer);
  kLog.Info("Started session with duration {RaidTimerDuration}, time left: {RaidTimeLeft}", timer.Duration,
            engine::TruncToInt32(timer.TimeLeft));
}

}  // namespace battle
