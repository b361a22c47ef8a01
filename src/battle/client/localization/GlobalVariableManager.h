#pragma once

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace net {
class AccountManager;
}

namespace battle {

// Lets every text show the account's name, level and the like, as {global.account-nickname}.
class GlobalVariableManager final : public engine::IStartable, public engine::IDisposable {
 public:
  GlobalVariableManager(const net::AccountManager& accountManager, core::EventManager& eventManager)
      : _accountManager(accountManager), _eventManager(eventManager) {}

  void Start() override;
  void Dispose() override;

 private:
  void UpdateAll() const;
  void UpdateNickname() const;
  void UpdateExperience() const;
  void UpdateSkillPoints() const;

  const net::AccountManager& _accountManager;
  core::EventManager& _eventManager;
};

}  // namespace battle
