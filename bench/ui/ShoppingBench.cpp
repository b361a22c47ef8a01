#include <benchmark/benchmark.h>

#include "ItemScreens.h"
#include "ui/shops/ShoppingController.h"

namespace ui {

namespace {

// A player with so many things to sell, in front of a merchant.
class Trade {
 public:
  explicit Trade(int things) : _screens(things) {
    InjectScreen(*_screens.services, _screens.uiManager.Object());
    _screen.InitializeFrom({.DataProvider = _screens.dataProvider,
                            .AccountContext = *_screens.accountContext,
                            .Equipment = _screens.account.Loadout,
                            .Inventory = *_screens.warehouse->Container(),
                            .ItemsCache = _screens.itemsCache});
  }
  ~Trade() { _screen.Shutdown(); }

  void Open() {
    _screen.SetVisible(true);
    if (_screens.sender.Count() > 0) {
      meta::GetShopDetailsResponse response;
      response.Pricelist =
          *meta::ShoppingManagerUtils::GetShopDetails(_screens.shops.GetFirstShopId(), *_screens.accountContext);
      _screens.sender.Answer<meta::GetShopDetailsRequest>(response);
    }
    Frame(0);
  }
  void Close() { _screen.SetVisible(false); }
  void Frame(int changedItems) {
    for (int i = 0; i < changedItems; ++i) {
      items::ItemChangedEventArgs changed;
      changed.ItemId = _screens.warehouse->Container()->GetItemAtIndex(i)->Id();
      _screens.events.Publish(changed);
    }
    _screens.events.Update();
    _screens.app.Step();
  }

 private:
  ItemScreens _screens;
  ShoppingController& _screen = _screens.Make<ShoppingController>("UI/Screens/ShoppingView");
};

}  // namespace

// With 1000 things it may take 11 times as long as with 100.
static void OpenMerchant(benchmark::State& state) {
  Trade trade(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    trade.Open();
    trade.Close();
  }
}
BENCHMARK(OpenMerchant)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

// A frame in which 50 things change may take twice as long as one with a single change.
static void ChangesBesideAMerchant(benchmark::State& state) {
  Trade trade(1000);
  trade.Open();
  for (auto _ : state) trade.Frame(static_cast<int>(state.range(0)));
}
BENCHMARK(ChangesBesideAMerchant)->Arg(1)->Arg(50)->Unit(benchmark::kMicrosecond);

}  // namespace ui
