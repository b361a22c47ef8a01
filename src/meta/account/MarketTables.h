#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

// What the players' market stores. These records are kept with the account of their trader.
namespace meta::market {

enum class MarketLotState : int32_t {
  ReadyToBuy = 0,
  Buying = 1,             // unused
  Pending = 2,            // being placed: the goods and the fee aren't taken yet
  CancelRequested = 3,    // withdrawn, but on sale until the goods go back
  ReturningInProcess = 4  // unused
};
void Describe(engine::TypeBuilder<MarketLotState>& t);

struct MarketTraderTable;

// Equal things that a player sells at one price for each.
struct MarketLotTable {
  ENGINE_RECORD(MarketLotTable)
  core::UniqueId Id;
  core::UniqueId ItemTemplateId;
  engine::UtcTime CreatedAtUtc;
  std::optional<engine::UtcTime> CanceledAtUtc;
  MarketLotState State = MarketLotState::ReadyToBuy;
  uint64_t NormalizedPrice = 0;  // the sum of all counts in the price of one unit
  core::UniqueId TraderId;       // the account that sells
  int32_t Count = 0;             // units left
  std::string LotItemJson;       // an items::ItemWithContainerDto of one unit
  std::string PricePerItemJson;  // an items::PriceDto

  // A new lot with a random id, which is Pending.
  static MarketLotTable Create(const core::UniqueId& itemTemplateId, int32_t count, const core::UniqueId& traderId,
                               uint64_t normalizedPrice, std::string pricePerItemJson, std::string lotItemJson);
  // Whether others can buy it.
  bool IsOffered() const { return State == MarketLotState::ReadyToBuy || State == MarketLotState::CancelRequested; }
};
using MarketLotPtr = std::shared_ptr<MarketLotTable>;

struct MarketTraderTable {
  ENGINE_RECORD(MarketTraderTable)
  core::UniqueId Id;  // the trader's account
  float Rating = 0;
  std::string Nickname;
  // All lots of the trader, in the order of placing. Only set by queries that say so, and never stored here.
  std::vector<MarketLotPtr> Lots;
};
using MarketTraderPtr = std::shared_ptr<MarketTraderTable>;

}  // namespace meta::market
