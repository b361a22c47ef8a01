#pragma once

#include <optional>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Clock.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"
#include "meta/market/MailboxManager.h"
#include "meta/market/MarketConfigurationData.h"
#include "meta/market/MarketLotsCountCache.h"
#include "meta/market/MarketProvider.h"

namespace meta {
struct OfflineAccountContextSource;
}

// The players' market of the offline meta server. It works like the rest of the server: one request at a time, on the
// main thread.
namespace net {

// The stored traders and lots, in the order in which they were added.
struct OfflineMarketDbContext {
  engine::OrderedMap<core::UniqueId, meta::market::MarketTraderPtr> TraderTable;
  engine::OrderedMap<core::UniqueId, meta::market::MarketLotPtr> LotTable;
};

class OfflineLots final : public meta::market::ILots {
 public:
  OfflineLots(OfflineMarketDbContext& dbContext, const meta::market::MarketLotsCountCache& marketLotsCountCache)
      : _dbContext(dbContext), _marketLotsCountCache(marketLotsCountCache) {}

  bool CreateLot(meta::market::MarketLotPtr lot) override;
  bool DeleteLot(const meta::market::MarketLotTable& lot) override;
  meta::market::MarketLotPtr CancelLot(const core::UniqueId& traderId, const core::UniqueId& lotId) override;
  bool UpdateLot(const meta::market::MarketLotTable& lot) override;

  int32_t GetLotsCountForItemTemplate(const core::UniqueId& itemTemplateId) const override;
  int32_t GetLotsCountForCategory(const core::UniqueId& categoryId) const override;
  engine::OrderedMap<core::UniqueId, int32_t> GetLotsCountInsideCategory(
      const core::UniqueId& categoryId) const override;
  std::vector<core::UniqueId> GetItemTemplatesForCategory(const core::UniqueId& categoryId) const override;
  std::vector<IdAndCount> GetLotsCountFromDatabase(std::span<const core::UniqueId> itemTemplateIds) const override;

  meta::market::MarketLotPtr TryDecreaseLotCount(const core::UniqueId& lotId, int32_t count,
                                                 const core::UniqueId& consumerId) override;
  bool RevertDecreaseLotCount(const core::UniqueId& lotId, int32_t count) override;
  void TryDeleteEmptyLot(const core::UniqueId& lotId) override;
  std::vector<meta::market::LotProjection> GetLotsOnPage(std::span<const core::UniqueId> itemTemplateIds,
                                                         int32_t pageNumber, int32_t pageSize) const override;

 private:
  OfflineMarketDbContext& _dbContext;
  const meta::market::MarketLotsCountCache& _marketLotsCountCache;
};

class OfflineTraders final : public meta::market::ITraders {
 public:
  OfflineTraders(OfflineMarketDbContext& dbContext,
                 const meta::market::IMarketConfigurationDataRepository& marketConfiguration)
      : _dbContext(dbContext), _marketConfiguration(marketConfiguration) {}

  void UpdateRatingByDelta(const core::UniqueId& traderId, float ratingDelta) override;
  void UpdateNickname(const core::UniqueId& traderId, std::string nickname) override;
  meta::market::MarketTraderPtr GetTraderWithLots(const core::UniqueId& traderId) override;
  meta::market::MarketTraderPtr CreateOrGetWithLots(const core::UniqueId& traderId) override;

 private:
  OfflineMarketDbContext& _dbContext;
  const meta::market::IMarketConfigurationDataRepository& _marketConfiguration;
};

// The store with all that works on it.
class OfflineMarketService {
 public:
  using SendLetter = engine::FunctionRef<void(const core::UniqueId& accountId, items::LetterToSendDescription letter)>;

  // All arguments have to outlive the service.
  OfflineMarketService(const items::IItemTemplatesRepository& itemTemplates,
                       const items::IUnclassifiedGameParametersDataRepository& unclassifiedGameParameters,
                       const meta::market::IMarketConfigurationDataRepository& marketConfiguration,
                       const core::TypeResolver& typeResolver);

  const meta::market::MarketConfigurationData& GetConfiguration() const { return _marketConfiguration.GetData(); }
  OfflineLots& Lots() { return _lots; }
  OfflineTraders& Traders() { return _traders; }

  const meta::market::MailboxManager& MailboxManager() const { return _mailboxManager; }

  // Every 10 seconds, sends goods back whose time on the market is over, and counts the lots on sale. Call it in each
  // frame, but not before the design data is loaded.
  void Tick(SendLetter sendLetter);

  // --- Only accounts in use sell: what they sell is stored with them

  void AddTrader(const meta::OfflineAccountContextSource& source);
  void StoreTrader(meta::OfflineAccountContextSource& source) const;
  void RemoveTrader(const core::UniqueId& accountId);
  // Makes the goods that the account sells, except goods that the design data no longer has.
  std::vector<items::ItemPtr> MakeGoods(const meta::OfflineAccountContextSource& source,
                                        items::IItemsManager& itemsManager) const;

 private:
  void ReturnLots(SendLetter sendLetter);
  // These return nothing, with an error in the log, when the design data has changed so that there are no such goods
  // any more.
  std::optional<items::ItemWithContainerDto> TryReadGoods(const meta::market::MarketLotTable& lot) const;
  std::optional<items::LetterToSendDescription> CreateReturnLetter(const meta::market::MarketLotTable& lot) const;

  const items::IItemTemplatesRepository& _itemTemplates;
  const meta::market::IMarketConfigurationDataRepository& _marketConfiguration;
  const core::JsonAbstractionSerializer _serializer;
  const meta::market::MailboxManager _mailboxManager;
  OfflineMarketDbContext _context;
  meta::market::MarketLotsCountCache _marketLotsCountCache;
  OfflineLots _lots;
  OfflineTraders _traders;
  std::optional<engine::Stopwatch> _sinceLastUpdate;
};

}  // namespace net
