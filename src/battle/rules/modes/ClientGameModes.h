#pragma once

#include <memory>

#include "battle/client/modes/GameMode.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "core/wire/IOperationHandler.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core
namespace engine {
class World;
}

namespace battle {

// The client's side of the game mode that its server plays.
class IClientGameMode {
 public:
  virtual ~IClientGameMode() = default;

  virtual bool IsTimeLimitedSession() const { return false; }
  // Both arguments have to live until Shutdown.
  virtual void InitializeFrom(engine::World& /*world*/, core::OperationProcessor& /*operationProcessor*/) {}
  virtual void Shutdown() {}

  // Throws for a number that is no game mode.
  static std::shared_ptr<IClientGameMode> Create(GameMode gameModeType);
  // Shuts the old game mode down, if any, starts the new one and publishes a GameModeAssignedEventArgs.
  static void Change(std::shared_ptr<IClientGameMode>& gameMode, GameMode gameModeType, engine::World& world,
                     core::OperationProcessor& operationProcessor, core::EventManager& eventManager);
};

class ClientEmptyGameMode final : public IClientGameMode {};
class ClientTutorialGameMode final : public IClientGameMode {};

// Sets the raid timer of the client's world when the server sends it.
class ClientRaidGameMode final : public IClientGameMode, private core::GenericOperationHandler<SetRaidTimerMessage> {
 public:
  ~ClientRaidGameMode() override { Shutdown(); }
  bool IsTimeLimitedSession() const override { return true; }
  void InitializeFrom(engine::World& world, core::OperationProcessor& operationProcessor) override;
  void Shutdown() override;

 private:
  void HandleOperation(const SetRaidTimerMessage& message, const core::ConnectionIdPtr& sender) override;

  engine::World* _world = nullptr;
  core::OperationProcessor* _operationProcessor = nullptr;
};

}  // namespace battle
