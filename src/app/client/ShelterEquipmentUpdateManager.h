#pragma once

#include "core/events/EventManager.h"
#include "core/values/UniqueId.h"

namespace battle {
class BattleSession;
}
namespace items {
class Equipment;
}
namespace meta {
class Account;
}

namespace app {

// Dresses the player's character in the shelter as the account is equipped: copies each change into the equipment of
// the character, in the client's world and in the shelter's server world.
class ShelterEquipmentUpdateManager final {
 public:
  explicit ShelterEquipmentUpdateManager(core::EventManager& eventManager);
  ~ShelterEquipmentUpdateManager();

  // Call it when the character has its equipment. The arguments have to outlive the manager.
  void InitializeFrom(const meta::Account& account, battle::BattleSession& client, battle::BattleSession& server);
  // Call it once a frame: copies all changes of the last frame together.
  void Tick();

 private:
  static bool IsPartOf(const core::UniqueId& containerItemId, const items::Equipment& equipment);

  core::EventManager& _eventManager;
  const meta::Account* _account = nullptr;
  battle::BattleSession* _clientSession = nullptr;
  battle::BattleSession* _serverSession = nullptr;
  bool _needPublishEquipmentChanged = false;
  bool _isMissingEquipmentReported = false;
};

}  // namespace app
