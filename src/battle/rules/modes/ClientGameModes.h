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

// What a client has to know of the game mode that its server plays.
class IClientGameMode {
 public:
  virtual ~IClientGameMode() = default;

  virtual bool IsTimeLimitedSession() const { return false; }
  // Both have to live until it is shut down.
  virtual void InitializeFrom(engine::World& /*world*/, core::OperationProcessor& /*operationProcessor*/) {}
  virtual void Shutdown() {}

  // Throws for a number that stands for none.
  static std::shared_ptr<IClientGameMode> Create(GameMode gameModeType);
  // Ends the one before, if any, begins a new one and tells everybody.
  static void Change(std::shared_ptr<IClientGameMode>& gameMode, GameMode gameModeType, engine::World& world,
                     core::OperationProcessor& operationProcessor, core::EventManager& eventManager);
};

class ClientEmptyGameMode final : public IClientGameMode {};
class ClientTutorialGameMode final : public IClientGameMode {};

// Sets the clock of the client's world by that of the server.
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
