#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/tasks/Task.h"
#include "items/data/PriceDto.h"
#include "items/dto/ItemDto.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "meta/account/MarketTables.h"

// What the operations of the players' market know of their host: the stored lots and traders, and the accounts.
namespace meta::market {

struct MarketConfigurationData;

// An amount for each template of a currency.
using BigAmounts = engine::OrderedMap<core::UniqueId, uint64_t>;

// A row of a page for buyers. A missing trader has no name.
struct LotProjection {
  MarketLotPtr Lot;
  float TraderRating = 0;
  std::string TraderNickname;
};

// The stored lots. They are shared: a change of a returned lot is a change of the stored one.
class ILots {
 public:
  struct IdAndCount {
    core::UniqueId Id;  // of an item's template
    int32_t Count = 0;  // lots, not units
  };

  virtual ~ILots() = default;

  virtual bool CreateLot(MarketLotPtr lot) = 0;  // false when there is a lot with that id
  virtual bool DeleteLot(const MarketLotTable& lot) = 0;
  // Marks the lot as withdrawn. Null unless that trader has it on sale.
  virtual MarketLotPtr CancelLot(const core::UniqueId& traderId, const core::UniqueId& lotId) = 0;
  // Call it after changing a lot. False when the lot is gone.
  virtual bool UpdateLot(const MarketLotTable& lot) = 0;

  // --- Numbers of the lots on sale. They may be some seconds old.

  virtual int32_t GetLotsCountForItemTemplate(const core::UniqueId& itemTemplateId) const = 0;
  virtual int32_t GetLotsCountForCategory(const core::UniqueId& categoryId) const = 0;
  // By the categories directly inside, or by templates for a category without others.
  virtual engine::OrderedMap<core::UniqueId, int32_t> GetLotsCountInsideCategory(
      const core::UniqueId& categoryId) const = 0;
  virtual std::vector<core::UniqueId> GetItemTemplatesForCategory(const core::UniqueId& categoryId) const = 0;
  // Counts anew. Leaves out templates without a lot.
  virtual std::vector<IdAndCount> GetLotsCountFromDatabase(std::span<const core::UniqueId> itemTemplateIds) const = 0;

  // --- Buying

  // Takes units out of a lot. Null, without a change, unless somebody else offers so many.
  virtual MarketLotPtr TryDecreaseLotCount(const core::UniqueId& lotId, int32_t count,
                                           const core::UniqueId& consumerId) = 0;
  virtual bool RevertDecreaseLotCount(const core::UniqueId& lotId, int32_t count) = 0;
  virtual void TryDeleteEmptyLot(const core::UniqueId& lotId) = 0;
  // The lots on sale, the cheapest first. Pages count from 0.
  virtual std::vector<LotProjection> GetLotsOnPage(std::span<const core::UniqueId> itemTemplateIds, int32_t pageNumber,
                                                   int32_t pageSize) const = 0;
};

class ITraders {
 public:
  virtual ~ITraders() = default;

  // These do nothing for an unknown trader.
  virtual void UpdateRatingByDelta(const core::UniqueId& traderId, float ratingDelta) = 0;
  virtual void UpdateNickname(const core::UniqueId& traderId, std::string nickname) = 0;
  // With MarketTraderTable::Lots. Null for an unknown trader.
  virtual MarketTraderPtr GetTraderWithLots(const core::UniqueId& traderId) = 0;
  // The same, but makes an unknown trader.
  virtual MarketTraderPtr CreateOrGetWithLots(const core::UniqueId& traderId) = 0;
};

class IMarketProvider {
 public:
  virtual ~IMarketProvider() = default;

  // The account that has sent the operation.
  virtual core::UniqueId AccountId() const = 0;
  virtual ILots& Lots() = 0;
  virtual ITraders& Traders() = 0;

  // Whether the account can get letters now. It stays so until the market's operation ends.
  virtual bool HasAccount(const core::UniqueId& accountId) const = 0;
  // Pays the seller, whose account has to be in use.
  virtual void SendLetterWithMoneyToTrader(std::vector<items::ItemWithContainerDto> money,
                                           const core::UniqueId& traderAccountId, const core::UniqueId& lotId) = 0;
  // Executes an items::IInternalOperation on the account that has sent the market's operation. Null when the account
  // isn't in use.
  virtual engine::Task<items::ItemOperationPtr> ExecuteInternalOperationOnMeta(items::ItemOperationPtr operation,
                                                                               std::string requestId) = 0;
  // Nothing when the letter can't be made.
  virtual std::optional<items::LetterToSendDescription> CreateLetterWithLotItemForConsumer(
      const std::string& lotItemJson, int32_t count, const core::UniqueId& lotId, const core::UniqueId& traderId) = 0;
  virtual const MarketConfigurationData& GetMarketConfiguration() const = 0;
  // The fee for placing a lot. Nothing when there is no rule for it, or no usual price.
  virtual std::optional<BigAmounts> CalculateLotTax(const items::Item& itemForLot, int32_t count,
                                                    const items::PriceDto& pricePerItem) const = 0;

  virtual items::PriceDto PriceFromJson(const std::string& jsonString) const = 0;
  virtual std::string PriceToJson(const items::PriceDto& price) const = 0;
  virtual std::string ItemToJson(const items::Item& item) const = 0;
  // One unit of the item, as a lot has it. Null when it can't be made.
  virtual items::ItemPtr CreateItemForLot(const items::ItemWithContainerDto& itemWithContainer) const = 0;
  // What the magazines among these items and in them are loaded with, as stacks for a letter.
  virtual std::vector<items::ItemWithContainerDto> CreateCartridges(
      std::span<const items::ItemWithContainerDto> items) const = 0;
};

}  // namespace meta::market
