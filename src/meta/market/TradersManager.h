#pragma once

#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "meta/npcs/NpcBioData.h"

namespace items {
class IItemsManager;
struct UnclassifiedGameParametersData;
}  // namespace items
namespace meta {
class IWallet;
}

namespace meta::market {

class TraderAccountComponent;

// The names and ratings of all who sell on the market, as the client knows them. Players and merchants share one space
// of ids.
class TradersManager final {
 public:
  // All arguments have to outlive the manager.
  TradersManager(items::IItemsManager& itemsManager, const items::UnclassifiedGameParametersData& gameParameters,
                 const IWallet& wallet)
      : _itemsManager(itemsManager), _gameParameters(gameParameters), _wallet(wallet) {}

  // An empty nickname leaves the known one as it is.
  void UpdateTrader(const core::UniqueId& traderAccountId, float rating, std::string_view nickname);
  // Null for an unknown trader. Valid until the next call of the market.
  const TraderAccountComponent* TryGetTrader(const core::UniqueId& traderId) const;
  bool IsLocalPlayer(const core::UniqueId& traderId) const;

 private:
  items::IItemsManager& _itemsManager;
  const items::UnclassifiedGameParametersData& _gameParameters;
  const IWallet& _wallet;
};

// Makes all merchants known as traders when the player comes to the shelter.
class NpcMarketInitializer final : public engine::IInitializable {
 public:
  // Both arguments have to outlive this object.
  NpcMarketInitializer(TradersManager& tradersManager, const INpcBioDataRepository& npcRepository)
      : _tradersManager(tradersManager), _npcRepository(npcRepository) {}

  void Initialize() override;

 private:
  TradersManager& _tradersManager;
  const INpcBioDataRepository& _npcRepository;
};

}  // namespace meta::market
