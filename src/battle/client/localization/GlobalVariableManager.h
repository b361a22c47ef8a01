#pragma once

#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace net {
class AccountManager;
}

namespace battle {

// Provides variables for localized texts, such as the account's name and level: {global.account-nickname}.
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
