#pragma once

#include <string>

#include "engine/tasks/Task.h"

namespace core {
class ConfigVarManager;
}
namespace engine {
class IGamesLogin;
}

namespace battle {

// The player's account at the platform's games service.
class IGooglePlayManager {
 public:
  virtual ~IGooglePlayManager() = default;

  // Returns a code with which a server can log the player in once; empty on failure.
  virtual engine::Task<std::string> Login() = 0;
};

class GooglePlayManager final : public IGooglePlayManager {
 public:
  // The login service has to outlive the manager.
  explicit GooglePlayManager(engine::IGamesLogin& gamesLogin) : _gamesLogin(gamesLogin) {}

  engine::Task<std::string> Login() override;

 private:
  engine::IGamesLogin& _gamesLogin;
};

// Takes the place of the games service in offline play. A config variable makes players cancel their login.
class OfflineGooglePlayManager final : public IGooglePlayManager {
 public:
  static void RegisterConfigVars(core::ConfigVarManager& vars);
  engine::Task<std::string> Login() override;
};

}  // namespace battle
