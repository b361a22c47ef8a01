#pragma once

#include <string>

#include "engine/tasks/Task.h"

namespace engine {
class IGamesLogin;
}

namespace battle {

// The player's account at the platform's games service.
class IGooglePlayManager {
 public:
  virtual ~IGooglePlayManager() = default;

  // A code with which a server can log the player in, once; empty when there is none.
  virtual engine::Task<std::string> Login() = 0;
};

class GooglePlayManager final : public IGooglePlayManager {
 public:
  // The service outlives it.
  explicit GooglePlayManager(engine::IGamesLogin& gamesLogin) : _gamesLogin(gamesLogin) {}

  engine::Task<std::string> Login() override;

 private:
  engine::IGamesLogin& _gamesLogin;
};

}  // namespace battle
