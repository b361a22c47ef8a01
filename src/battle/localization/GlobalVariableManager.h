/*
 * Declares the manager that supplies texts with values of the account, and an interface with
 * nothing to call but its destructor. The work hangs on the start and dispose hooks, not on calls
 * from the users of the interface.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace net {
class AccountManager;
}

namespace battle {

class IGlobalVariableManager {
 public:
  virtual ~IGlobalVariableManager() = default;
};

// Lets every text show the account's name, level and the like, as {global.account-nickname}.
class GlobalVariableManager final : public IGlobalVariableManager,
                                    public engine::IStartable,
                                    public engine::IDisposable {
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

  // Both are held by reference, so they have to outlive the manager.
  const net::AccountManager& _accountManager;
  core::EventManager& _eventManager;
};

}  // namespace battle
