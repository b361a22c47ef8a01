#pragma once

#include <functional>

#include "battle/rules/session/BattleOperations.h"
#include "core/wire/IOperationHandler.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class World;
}

namespace battle {

class BattleSession;

// Kills the character of a player who wants to leave.
class ApplySelfKillHandler final : public core::GenericOperationHandler<ApplySelfKill> {
 public:
  ApplySelfKillHandler(BattleSession& battleSession, engine::World& world)
      : _battleSession(battleSession), _world(world) {}

 protected:
  void HandleOperation(const ApplySelfKill& operation, const core::ConnectionIdPtr& sender) override;

 private:
  BattleSession& _battleSession;
  engine::World& _world;
};

// For development: lets clients set the server's config variables that are flagged SendToServer. Register this handler
// only if game.process_cvar_from_clients is set.
class UpdateConfigVarsMessageHandler final : public core::GenericOperationHandler<UpdateConfigVarsMessage> {
 public:
  // Called for each message: whether the account of that connection was allowed into the session.
  using IsAllowed = std::function<bool(const core::ConnectionIdPtr& sender)>;

  UpdateConfigVarsMessageHandler(core::ConfigVarManager& configVarManager, IsAllowed isAllowed)
      : _configVarManager(configVarManager), _isAllowed(std::move(isAllowed)) {}

  static void RegisterConfigVars(core::ConfigVarManager& vars);
  static bool IsEnabled();

 protected:
  void HandleOperation(const UpdateConfigVarsMessage& operation, const core::ConnectionIdPtr& sender) override;

 private:
  core::ConfigVarManager& _configVarManager;
  const IsAllowed _isAllowed;
};

}  // namespace battle
