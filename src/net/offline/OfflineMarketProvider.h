/*
 * Ties market operations, which know just the IMarketProvider interface, to the offline server. An
 * object is bound to one account and a set of services at construction; its calls act for that
 * account or, as with letters, for the one they name.
 */
#pragma once

#include <string>

#include "core/serial/JsonAbstractionSerializer.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/market/MarketProvider.h"

namespace meta {
// A declaration is enough, since this header holds just a reference to it; the .cpp file includes
// the definition.
class ItemOperationManager;
}

namespace net {

class OfflineMetaServer;

// Lets the operations of the players' market reach the offline market and the accounts. The caller has to have locked
// the offline meta server.
class OfflineMarketProvider final : public meta::market::IMarketProvider {
 public:
  // Holds references, so the provider's copy of this struct still works on the caller's objects.
  struct Services {
    OfflineMetaServer& MetaServer;
    meta::ItemOperationManager& ItemOperationManager;
    const items::IItemTemplatesRepository& ItemTemplates;
    const items::IGameplayConstantsDataRepository& GameplayConstants;
    const core::JsonAbstractionSerializer& Serializer;
  };

  // All services have to outlive the provider.
  OfflineMarketProvider(const Services& services, const core::UniqueId& accountId)
      : _services(services), _accountId(accountId) {}

  core::UniqueId AccountId() const override { return _accountId; }
  meta::market::ILots& Lots() override;
  meta::market::ITraders& Traders() override;

  bool HasAccount(const core::UniqueId& accountId) const override;
  void SendLetterWithMoneyToTrader(std::vector<items::ItemWithContainerDto> money,
                                   const core::UniqueId& traderAccountId, const core::UniqueId& lotId) override;
  // Runs the operation on the account given to the constructor; requestId has no effect. An
  // account that isn't loaded gives a finished task without an operation.
  engine::Task<items::ItemOperationPtr> ExecuteInternalOperationOnMeta(items::ItemOperationPtr operation,
                                                                       std::string requestId) override;
  std::optional<items::LetterToSendDescription> CreateLetterWithLotItemForConsumer(
      const std::string& lotItemJson, int32_t count, const core::UniqueId& lotId,
      const core::UniqueId& traderId) override;
  const meta::market::MarketConfigurationData& GetMarketConfiguration() const override;
  std::optional<meta::market::BigAmounts> CalculateLotTax(const items::Item& itemForLot, int32_t count,
                                                          const items::PriceDto& pricePerItem) const override;

  items::PriceDto PriceFromJson(const std::string& jsonString) const override;
  std::string PriceToJson(const items::PriceDto& price) const override;
  std::string ItemToJson(const items::Item& item) const override;
  items::ItemPtr CreateItemForLot(const items::ItemWithContainerDto& itemWithContainer) const override;
  std::vector<items::ItemWithContainerDto> CreateCartridges(
      std::span<const items::ItemWithContainerDto> items) const override;

 private:
  // With constant members a provider can't be assigned to; another account needs a new provider.
  const Services _services;
  const core::UniqueId _accountId;
};

}  // namespace net
