/*
 * Puts the market screen before a scripted market service and measures three things: idle frames
 * with a page of offers, typing a price, and choosing a thing to sell. Market builds the screen on
 * top of ItemScreens and then acts as the player, by pressing buttons, clicking items and running
 * frames so that the screen can follow. Each benchmark brings it to the wanted state first and
 * times only the repeated step. The texts and views on the screen are read to make sure that the
 * work was really done.
 */
#include <benchmark/benchmark.h>

#include "ItemScreens.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/components/EconomicComponents.h"
#include "meta/market/MarketComponents.h"
#include "meta/market/TradersManager.h"
#include "tests/ui/market/ScriptedMarket.h"
#include "ui/controllers/ButtonController.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/market/BuyMarketController.h"
#include "ui/market/MarketController.h"
#include "ui/market/MarketLotView.h"
#include "ui/market/MarketManager.h"

namespace ui {

namespace {

// A player with so many things, on the players' market.
class Market {
 public:
  // The order matters: configuration and constants come first, then the scope that hands them out,
  // then the market manager, and only then is the screen injected, initialized and shown.
  explicit Market(int things) : _screens(things) {
    _screens.program.ConfigVars.Get("game.market.disabled")->SetValue("false");
    // Gives the fee something to be computed from; TypePrice relies on a fee that changes with the
    // price.
    _service.Configuration->PlaceLotCommissions.push_back(
        {.Ti = 0.05f, .Tr = 0.05f, .PowerMultiplier = 1.25f, .PowerBase = 4, .LogBase = 10});
    _service.OwnSlots.SlotsCount = 1;
    _constants.InitializeFrom(core::JsonAbstractionSerializer(_screens.design.TypeResolver,
                                                              core::JsonAbstractionSerializer::Form::DesignData));
    _constants.Load(R"({"ItemSettings": {"DefaultCurrencyTemplateId": ")" + meta::IdOf(meta::Coins).ToString() +
                    R"("}})");
    // The scope beneath already has the design's constants under this interface. The nested one
    // registers `_constants`, in which coins are the default currency, for the screens injected
    // from it.
    engine::ScopeBuilder b(_screens.services.get());
    b.Instance(_constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(_traders);
    b.Instance(_market);
    _scope = b.Build();
    _market.InitializeFrom(_screens.accountContext);
    _market.Initialize();
    // Injection starts at the root of the UI, so it reaches `_screen`, which Make has placed below
    // the base canvas.
    InjectScreen(*_scope, _screens.uiManager.Object());
    _screen.InitializeFrom({.DataProvider = _screens.dataProvider,
                            .AccountContext = *_screens.accountContext,
                            .Equipment = _screens.account.Loadout,
                            .Inventory = *_screens.warehouse->Container(),
                            .ItemsCache = _screens.itemsCache,
                            .SetTabBarCloseButtonVisible = [](bool) {},
                            .CloseShelterModule = [] {}});
    _screen.SetVisible(true);
    // Gives the screen a few frames to build its views before anyone looks for them.
    Frames(10);
  }
  // Runs while all members are still alive, so the screen can let go of the market and the
  // services before they are destroyed.
  ~Market() { _screen.Shutdown(); }

  engine::TextField& PriceField() const { return *_screen.Object().FindBelow<engine::TextField>(); }

  // Events are handed out before the step, so the screen shows their effects in the same frame.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      _screens.events.Update();
      _screens.app.Step();
    }
  }
  // Shows a full page of offers.
  void OpenOffers() {
    _service.OfferCounts = {{meta::IdOf(meta::Ration), 50}};
    meta::market::IMarketRequests::LotsPage page{.PagesCount = 3};
    // The 50 lots are rations priced from 20 to 69 coins, each with an owner of its own, so no two
    // offers are alike.
    for (int i = 0; i < 50; ++i) {
      const items::ItemPtr lot = _screens.account.Items.Create(meta::IdOf(meta::Ration));
      lot->AddComponent(std::make_unique<meta::market::MarketLotComponent>(5, std::nullopt));
      lot->AddComponent(
          std::make_unique<items::CommodityComponent>(items::PriceDto{{{meta::IdOf(meta::Coins), 20 + i}}}, 5));
      lot->AddComponent(std::make_unique<meta::market::OwnerComponent>(core::UniqueId::New()));
      page.Lots.push_back(lot);
    }
    // The answer is in place before anything is selected, since the selection below makes the
    // screen ask for it.
    _service.Pages = {page};
    const auto& shown = _screen.Object().FindBelow<BuyMarketController>()->ViewData();
    // The category is selected first and the ration second. `shown` is a reference, so the second
    // search sees what the first selection has added during the 20 frames between them.
    for (const meta::TestTemplate entry : {meta::MarketSupplies, meta::Ration}) {
      for (const auto& [item, view] : shown.Items.GetAll()) {
        if (item->TemplateId() != meta::IdOf(entry)) continue;
        view->SelectCommand.OnNext();
        // Leaves the loop right after the selection, so it doesn't walk on through items that the
        // command may have changed.
        break;
      }
      Frames(20);
    }
  }
  // The texts of the labels whose parents have this name.
  std::string TextOf(std::string_view name) const {
    std::string all;
    // Only active labels count, and their texts are joined without a separator; if none matches,
    // the result is empty.
    for (const auto* label : _screen.Object().FindAllBelow<engine::Label>(engine::Search::Active))
      if (label->Object().Parent()->Name() == name) all += label->Text();
    return all;
  }
  size_t OffersShown() const { return _screen.Object().FindAllBelow<MarketLotView>(engine::Search::Active).size(); }

  // Press runs ten frames after a click, so the second button has time to become active before it
  // is sought.
  void BeginOffer() {
    Press("Switch");
    Press("Add");
  }
  // Clicks the view of the thing at this index of the container. The view is used unchecked, so
  // the sale must already be open, as BeginOffer leaves it, and the thing must be in view.
  void Choose(int thing) {
    const items::Item& item = *_screens.warehouse->Container()->GetItemAtIndex(thing);
    engine::PointerEvent e;
    _screen.Object().FindBelow<PageItemsContainerController>()->FindItemView(item.Id())->OnPointer(
        engine::PointerKind::Click, e);
    Frames(1);
  }

 private:
  // Clicks the first active button of this name and gives the screen ten frames. If there is none,
  // nothing happens and no frame runs.
  void Press(std::string_view name) {
    for (const auto* button : _screen.Object().FindAllBelow<ButtonController>(engine::Search::Active)) {
      if (button->Object().Name() != name) continue;
      button->Click();
      return Frames(10);
    }
  }

  // Comes first because the members below hold references into it, and so it is destroyed last.
  ItemScreens _screens;
  ScriptedMarket _service;
  items::GameplayConstantsDataRepository _constants;
  LocalizationHelper _texts{_screens.design.Templates, _screens.design.Foundations};
  meta::market::TradersManager _traders{_screens.account.Items, _screens.design.Parameters.GetData(), _screens.wallet};
  MarketManager _market{{.ItemTemplates = _screens.design.Templates,
                         .ItemsManager = _screens.account.Items,
                         .UiItemsManager = _screens.uiItems,
                         .GameParameters = _screens.design.Parameters.GetData(),
                         .ShopSettings = _screens.design.Constants.GetData().ShopSettings,
                         .MarketRequests = _service,
                         .TradersManager = _traders,
                         .Wallet = _screens.wallet,
                         .EventPublisher = _screens.events,
                         .LocalizationHelper = _texts}};
  // Stands after `_constants`, `_traders` and `_market`, which it refers to, so it is destroyed
  // before them.
  std::unique_ptr<engine::Scope> _scope;
  MarketController& _screen = _screens.Make<MarketController>("UI/Screens/MarketView");
};

// A frame in front of a page of offers. It may allocate nothing.
void QuietMarket(benchmark::State& state) {
  Market market(0);
  market.OpenOffers();
  if (market.OffersShown() != 50) state.SkipWithError("the page isn't open");
  // Lets animations and buffers settle after the page has opened; the allocations are counted only
  // from here on.
  market.Frames(100);
  const size_t allocations = engine::AllocationCount();
  for (auto _ : state) market.Frames(1);
  state.counters["allocations"] = benchmark::Counter(static_cast<double>(engine::AllocationCount() - allocations),
                                                     benchmark::Counter::kAvgIterations);
}
BENCHMARK(QuietMarket)->Unit(benchmark::kMicrosecond);

// A key in the price field. With 1000 things in the stash it may take 1.2 times as long as with 10.
void TypePrice(benchmark::State& state) {
  Market market(static_cast<int>(state.range(0)));
  market.BeginOffer();
  market.Choose(0);
  engine::TextField& field = market.PriceField();
  bool odd = false;
  // The text switches between 15 and 150, so each iteration is a real change and the screen can't
  // skip it.
  for (auto _ : state) field.SetText((odd = !odd) ? "15" : "150");
  // Checks that the loop did its work: at 900 the fee must read differently than at the last typed
  // price. No frame runs in between, so the label has to follow the field at once.
  const std::string fee = market.TextOf("Fee");
  field.SetText("900");
  if (market.TextOf("Fee") == fee) state.SkipWithError("there is no fee");
}
BENCHMARK(TypePrice)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

// Chooses a thing to sell, and takes it back. With 1000 things in the stash it may take 11 times as long as with 100.
void ChooseWhatToSell(benchmark::State& state) {
  Market market(static_cast<int>(state.range(0)));
  market.BeginOffer();
  // Clicks alternate between choosing and taking back, so the time is the average of both, and it
  // includes the frame that Choose runs.
  for (auto _ : state) market.Choose(0);
}
BENCHMARK(ChooseWhatToSell)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ui
