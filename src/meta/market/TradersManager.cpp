/*
 * Keeps what the client knows of traders as items that carry a TraderAccountComponent, found by
 * account id in the shared items manager. UpdateTrader creates or refreshes such an item, and
 * NpcMarketInitializer feeds all merchants through it, so a merchant is looked up like a player.
 */
#include "meta/market/TradersManager.h"

#include "core/locale/LocalizationUtils.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/model/IItemsManager.h"
#include "meta/market/MarketComponents.h"
#include "meta/payments/IWallet.h"

namespace meta::market {

static constexpr float kNpcRating = 5;

void TradersManager::UpdateTrader(const core::UniqueId& traderAccountId, float rating, std::string_view nickname) {
  items::Item* trader = _itemsManager.Find(traderAccountId);
  // Only the raw pointer is used on, so the items manager has to keep the new item alive.
  if (!trader) trader = _itemsManager.Create(traderAccountId, _gameParameters.AccountTemplateId).get();
  if (!trader) return;
  auto* account = trader->GetComponent<TraderAccountComponent>();
  // An item with this id may exist without the component, which is then added, even with an empty
  // nickname.
  if (!account) {
    trader->AddComponent(std::make_unique<TraderAccountComponent>(rating, std::string(nickname)));
    return;
  }
  if (!nickname.empty()) account->Nickname = nickname;
  account->Rating = rating;
}

const TraderAccountComponent* TradersManager::TryGetTrader(const core::UniqueId& traderId) const {
  const items::Item* trader = _itemsManager.Find(traderId);
  return trader ? trader->GetComponent<TraderAccountComponent>() : nullptr;
}

bool TradersManager::IsLocalPlayer(const core::UniqueId& traderId) const {
  return traderId == _wallet.Id();
}

void NpcMarketInitializer::Initialize() {
  for (const auto& npc : _npcRepository.GetAllData())
    _tradersManager.UpdateTrader(npc->Id, kNpcRating,
                                 core::LocalizationUtils::CreateLocalizedString(npc->LocalizedName).Text());
}

}  // namespace meta::market
