#pragma once

#include <cstdint>

#include "core/events/EventManager.h"
#include "core/values/UniqueId.h"
#include "items/data/GameplayConstantsData.h"

namespace meta {
class LobbyShopManager;
}

namespace app {

// Lets the merchant of an open shop stand in the shelter, as a bot of the shelter's server world, and sends him away
// when no shop has its merchant here. Only one merchant comes in a visit.
class ShelterBotSpawnManager {
 public:
  // All arguments have to outlive the manager. Bots are spawned by the events of the shelter's server world.
  ShelterBotSpawnManager(const meta::LobbyShopManager& lobbyShopManager, core::EventManager& lobbyEventManager,
                         core::EventManager& serverEventManager, const items::ShelterSettingsData& shelterSettings);
  ~ShelterBotSpawnManager();

  // Also call it when the merchant's place exists: shops may have been updated before.
  void UpdateMerchant();

 private:
  void SendAway() const;

  const meta::LobbyShopManager& _lobbyShopManager;
  core::EventManager& _lobbyEventManager;
  core::EventManager& _serverEventManager;
  const items::ShelterSettingsData& _shelterSettings;
  core::UniqueId _shopIdWithBot;  // keeps the first shop for the whole visit
};

}  // namespace app
