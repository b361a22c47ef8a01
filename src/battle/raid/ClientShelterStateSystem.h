#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "battle/rules/items/ClientItemHandlers.h"
#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "core/wire/IOperationHandler.h"
#include "core/wire/IOperationSender.h"
#include "engine/entity/System.h"
#include "items/equipment/Equipment.h"

namespace core {
class EventManager;
}

namespace battle {

// The client's side of the shelter: owns the client's session, in which the player's character wears a copy of the
// account's equipment. Items of the account itself are none of this session's business.
//
// Not created automatically: the shelter's state adds the system to the world, and destroys it before its services.
class ClientShelterStateSystem final : public engine::System,
                                       private core::GenericOperationHandler<GoInBattleResponse> {
 public:
  ENGINE_TYPE(ClientShelterStateSystem)
  static void Place(engine::SystemPlace& p);

  struct Services {
    const meta::Account& PlayerAccount;
    core::OperationProcessor& OperationProcessor;
    core::EventManager& EventManager;
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // with all repositories loaded
  };

  // The function is called when the server has let the player in.
  ClientShelterStateSystem(const Services& services, std::function<void(int32_t playerId)> onGoInBattleResponse);
  ~ClientShelterStateSystem() override;

  // Asks the server to let the player in.
  void GoInBattle() const;

  battle::BattleSession& BattleSession() { return *_battleSession; }  // valid from OnCreate on

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr& sender) override;

  const Services _services;
  const std::function<void(int32_t)> _onGoInBattleResponse;
  core::NullOperationSender _operationSender;
  std::optional<SceneObjectManager> _sceneObjectManager;
  std::optional<battle::BattleSession> _battleSession;
  std::unique_ptr<items::Equipment> _equipment;  // what the character wears
  std::optional<ClientItemHandlers> _itemHandlers;
  std::shared_ptr<IClientGameMode> _gameMode;
};

}  // namespace battle
