#include <benchmark/benchmark.h>

#include "net/offline/OfflineMarket.h"

// The offline market counts its lots every 10 seconds, and players turn its pages: with ten times as many lots, both
// must cost at most eleven times as much.
namespace net {

namespace {

// Lots of 100 templates at all prices.
class Market {
 public:
  explicit Market(int64_t lotsCount) {
    for (int i = 0; i < 100; ++i) templates.push_back(core::UniqueId::New());
    const core::UniqueId seller = core::UniqueId::New();
    uint64_t price = 1;
    for (int64_t i = 0; i < lotsCount; ++i) {
      price = price * 48271 % 2147483647;
      const auto lot = std::make_shared<meta::market::MarketLotTable>(
          meta::market::MarketLotTable::Create(templates[price % templates.size()], 1, seller, price, "", ""));
      lot->State = meta::market::MarketLotState::ReadyToBuy;
      lots.CreateLot(lot);
    }
  }

  std::vector<core::UniqueId> templates;

 private:
  OfflineMarketDbContext _dbContext;
  items::ItemTemplatesRepository _itemTemplates;
  items::UnclassifiedGameParametersDataRepository _parameters;
  meta::market::MarketLotsCountCache _counts{{_itemTemplates, _parameters}};

 public:
  OfflineLots lots{_dbContext, _counts};
};

}  // namespace

static void CountLots(benchmark::State& state) {
  const Market market(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(market.lots.GetLotsCountFromDatabase(market.templates));
}
BENCHMARK(CountLots)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

static void GetPage(benchmark::State& state) {
  const Market market(state.range(0));
  for (auto _ : state) benchmark::DoNotOptimize(market.lots.GetLotsOnPage(market.templates, 3, 50));
}
BENCHMARK(GetPage)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);

}  // namespace net
