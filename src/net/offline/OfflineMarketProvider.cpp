/*
 * Serves the market operations of one account by passing calls on to the offline server, the
 * serializer or shared item helpers. It keeps no market data of its own: lots, traders and the
 * configuration are fetched from the server on each call, so changes there show at once. Money and
 * goods travel as letters, and item operations run on the account's live context.
 */
#include "net/offline/OfflineMarketProvider.h"

#include "items/dto/ItemFactory.h"
#include "items/model/MetaItemsManager.h"
#include "meta/market/MailboxManager.h"
#include "meta/market/MarketProviderUtils.h"
#include "meta/operations/ItemOperationManager.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"

namespace net {

using items::ItemOperationPtr;
namespace MarketProviderUtils = meta::market::MarketProviderUtils;

meta::market::ILots& OfflineMarketProvider::Lots() {
  return _services.MetaServer.Market().Lots();
}

meta::market::ITraders& OfflineMarketProvider::Traders() {
  return _services.MetaServer.Market().Traders();
}

// Ask this before sending a letter: the server's SendLetter looks the account up without a
// fallback for a missing one.
bool OfflineMarketProvider::HasAccount(const core::UniqueId& accountId) const {
  return _services.MetaServer.HasContext(accountId);
}

void OfflineMarketProvider::SendLetterWithMoneyToTrader(std::vector<items::ItemWithContainerDto> money,
                                                        const core::UniqueId& traderAccountId,
                                                        const core::UniqueId& lotId) {
  _services.MetaServer.SendLetter(
      traderAccountId,
      meta::market::MailboxManager::CreateLetter(std::move(money), GetMarketConfiguration(), lotId, traderAccountId));
}

engine::Task<ItemOperationPtr> OfflineMarketProvider::ExecuteInternalOperationOnMeta(ItemOperationPtr operation,
                                                                                     std::string) {
  // The shared pointer is moved in, so that the operation can keep the account alive even if the
  // server removes it in the meantime.
  if (auto context = _services.MetaServer.GetAccountContext(_accountId))
    return _services.ItemOperationManager.ExecuteItemOperationAsync(std::move(context), std::move(operation), true,
                                                                    nullptr);
  // An account that isn't loaded gets a task that is already complete and holds no operation, so
  // whoever awaits it goes on at once. GetAccountContext has logged the error.
  engine::TaskSource<ItemOperationPtr> nothing;
  nothing.Set();
  return nothing.GetTask();
}

std::optional<items::LetterToSendDescription> OfflineMarketProvider::CreateLetterWithLotItemForConsumer(
    const std::string& lotItemJson, int32_t count, const core::UniqueId& lotId, const core::UniqueId& traderId) {
  // Goods that can't be read raise an exception that goes to the caller, unlike in the market
  // service, which logs it and goes on.
  const auto item = _services.Serializer.DeserializeObject<items::ItemWithContainerDto>(lotItemJson);
  return _services.MetaServer.Market().MailboxManager().CreateLetterWithLotItemForConsumer(item, count, lotId,
                                                                                           traderId);
}

const meta::market::MarketConfigurationData& OfflineMarketProvider::GetMarketConfiguration() const {
  return _services.MetaServer.Market().GetConfiguration();
}

std::optional<meta::market::BigAmounts> OfflineMarketProvider::CalculateLotTax(
    const items::Item& itemForLot, int32_t count, const items::PriceDto& pricePerItem) const {
  // A manager of its own for this call keeps items made during the calculation out of the
  // account's manager.
  items::MetaItemsManager itemsManager(_services.ItemTemplates);
  return MarketProviderUtils::CalculateLotTax(itemForLot, count, pricePerItem,
                                              GetMarketConfiguration().PlaceLotCommissions, itemsManager,
                                              _services.GameplayConstants.GetData().ShopSettings);
}

items::PriceDto OfflineMarketProvider::PriceFromJson(const std::string& jsonString) const {
  return _services.Serializer.DeserializeObject<items::PriceDto>(jsonString);
}

std::string OfflineMarketProvider::PriceToJson(const items::PriceDto& price) const {
  return _services.Serializer.SerializeObject(price);
}

// Includes the content of an item that is a container. CreateLetterWithLotItemForConsumer reads
// this form back.
std::string OfflineMarketProvider::ItemToJson(const items::Item& item) const {
  return _services.Serializer.SerializeObject(items::ItemFactory::CreateDtoWithContainerFrom(item));
}

items::ItemPtr OfflineMarketProvider::CreateItemForLot(const items::ItemWithContainerDto& itemWithContainer) const {
  items::MetaItemsManager itemsManager(_services.ItemTemplates);
  return MarketProviderUtils::CreateItemForLot(itemsManager, itemWithContainer);
}

std::vector<items::ItemWithContainerDto> OfflineMarketProvider::CreateCartridges(
    std::span<const items::ItemWithContainerDto> items) const {
  items::MetaItemsManager itemsManager(_services.ItemTemplates);
  return MarketProviderUtils::CreateCartridges(itemsManager, items);
}

}  // namespace net
