/*
 * Turns shop updates from the lobby's events into events for the shelter's server world: one
 * spawns the merchant's bot, another sets a blackboard property for the merchant's tag. The stored
 * shop id decides between them: it starts empty, is set when a spawn is published and isn't
 * cleared afterwards.
 */
#include "app/client/ShelterBotSpawnManager.h"

#include "ai/agents/AIAgentsManager.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "core/scripting/Properties.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/shops/ShopEvents.h"
#include "meta/state/ShopComponent.h"

namespace app {

constexpr int32_t kMerchantTag = 0;  // the tag by which the merchant's agent is found

ShelterBotSpawnManager::ShelterBotSpawnManager(const meta::LobbyShopManager& lobbyShopManager,
                                               core::EventManager& lobbyEventManager,
                                               core::EventManager& serverEventManager,
                                               const items::ShelterSettingsData& shelterSettings)
    : _lobbyShopManager(lobbyShopManager),
      _lobbyEventManager(lobbyEventManager),
      _serverEventManager(serverEventManager),
      _shelterSettings(shelterSettings) {
  _lobbyEventManager.Subscribe<meta::ShopsUpdatedEventArgs>([this](const auto&) { UpdateMerchant(); }, this);
}

ShelterBotSpawnManager::~ShelterBotSpawnManager() {
  // The subscription captures this object, so it has to end with it.
  _lobbyEventManager.UnsubscribeByKey(this);
}

void ShelterBotSpawnManager::UpdateMerchant() {
  const core::UniqueId shopId = _lobbyShopManager.GetShopIdWithActiveMerchant();
  if (!_shopIdWithBot.IsEmpty() && shopId != _shopIdWithBot) return SendAway();
  // Equal ids mean that the bot's own shop is still the active one, or that there is neither a bot
  // nor a shop with an active merchant.
  if (shopId == _shopIdWithBot) return;
  const meta::ShopComponent* shop = _lobbyShopManager.TryGetShopDetailsWithoutUpdate(shopId);
  // The id isn't stored yet, so the next update tries again.
  if (!shop) return;
  _shopIdWithBot = shopId;
  ai::SpawnBotEventArgs spawn;
  spawn.PlayerId = 0;
  spawn.BotSpawnPointId = shop->Npc->SpawnPointId;
  spawn.BotPresetId = shop->Npc->BotPresetId;
  spawn.Tags = {kMerchantTag};
  _serverEventManager.Publish(std::move(spawn));
}

void ShelterBotSpawnManager::SendAway() const {
  const int32_t inactive = _shelterSettings.MerchantBotInactiveAnimationType;
  _serverEventManager.Publish(ai::SetBlackboardPropertyValueEventArgs(
      {kMerchantTag}, core::BlackboardPropertySettings(_shelterSettings.MerchantBotStatePropertyId,
                                                       std::make_shared<core::IntegerProperty>(inactive))));
}

}  // namespace app
