#include "../ScreenFixture.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/time/DateTimeUtils.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/market/MarketDtos.h"
#include "meta/market/TradersManager.h"
#include "meta/payments/IWallet.h"
#include "metatest/TestAccountContext.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/market/MarketManager.h"

namespace ui {

using core::UniqueId;
using items::ErrorCodes;
using meta::IdOf;
using meta::TestDesignData;
using meta::market::IMarketRequests;
using meta::market::MarketConfigurationForClientDto;

namespace {

struct TestWallet final : meta::IWallet {
  UniqueId Id() const override { return id; }
  std::string GetCurrenciesAsString() const override { return "5"; }
  bool CanDecreaseCurrencies(const items::PriceDto&) const override { return true; }
  const UniqueId id = UniqueId::New();
};

// Answers at once.
struct TestMarket final : IMarketRequests {
  template <class T>
  static engine::Task<T> Finished(T value) {
    engine::TaskSource<T> source;
    source.Set(std::move(value));
    return source.GetTask();
  }
  engine::Task<LotsPage> GetLotsToBuy(UniqueId, int32_t) override { return Finished(LotsPage{1, {}, error}); }
  engine::Task<OperationResult> BuyLot(UniqueId, int32_t) override { return Finished(OperationResult()); }
  engine::Task<Slots> GetSlots(bool) override { return Finished(Slots{2, {}, 4, error}); }
  engine::Task<OperationResult> CancelLot(UniqueId) override { return Finished(OperationResult{.ErrorInfo = error}); }
  engine::Task<Count> GetLotsCount(UniqueId) override { return Finished(Count{3, error}); }
  engine::Task<Counts> GetLotsCountInsideCategory(items::ItemPtr) override {
    return Finished(Counts{engine::OrderedMap<UniqueId, int32_t>(), error});
  }
  engine::Task<std::shared_ptr<const MarketConfigurationForClientDto>> GetMarketSettings() override {
    ++questionsForSettings;
    return Finished(settings);
  }
  engine::Task<OperationResult> CreateLot(std::vector<UniqueId>, std::vector<int32_t> counts,
                                          items::PriceDto) override {
    placed = std::move(counts);
    return Finished(OperationResult{.Success = true, .ErrorInfo = error});
  }

  ErrorCodes error = ErrorCodes::None;
  std::shared_ptr<const MarketConfigurationForClientDto> settings;
  int questionsForSettings = 0;
  std::vector<int32_t> placed;
};

class MarketManagerTest : public ScreenTest {
 protected:
  MarketManagerTest() {
    const engine::Task<> texts = battle::LocalizationConstantsAsset::Initialize();
    while (!texts.IsFinished()) app.Step();
    events.Subscribe<MarketConfigurationChangedEventArgs>([this](const auto&) { ++changes; }, this);
    settings.PlaceLotRestriction =
        std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{IdOf(meta::Heirloom)});
    settings.PlaceLotUnlockRequirement =
        std::make_shared<items::AccountLevelFilter>(2, std::nullopt, items::FilterPolicy::WithAll);
    settings.LotCancellationTimeout = 60;
  }
  ~MarketManagerTest() override { events.UnsubscribeByKey(this); }

  void Open() {
    configVars.Load("game.market.disabled=false");
    market.settings = std::make_shared<const MarketConfigurationForClientDto>(settings);
    manager.Initialize();
    Pass();
  }
  void Pass() {
    for (int i = 0; i < 4; ++i) {
      app.Step();
      events.ProcessEvents(0);
    }
  }

  const TestDesignData& design = TestDesignData::Get();
  MarketConfigurationForClientDto settings;
  meta::TestAccount account;
  UiItemsManager uiItems{design.Templates, design.ItemPresets};
  LocalizationHelper texts{design.Templates, design.Foundations};
  TestWallet wallet;
  meta::market::TradersManager traders{account.Items, design.Parameters.GetData(), wallet};
  TestMarket market;
  int changes = 0;
  MarketManager manager{{.ItemTemplates = design.Templates,
                         .ItemsManager = account.Items,
                         .UiItemsManager = uiItems,
                         .GameParameters = design.Parameters.GetData(),
                         .ShopSettings = design.Constants.GetData().ShopSettings,
                         .MarketRequests = market,
                         .TradersManager = traders,
                         .Wallet = wallet,
                         .EventPublisher = events,
                         .LocalizationHelper = texts}};
};

}  // namespace

TEST_F(MarketManagerTest, AsksNothingWhileSwitchedOff) {
  manager.Initialize();
  Pass();
  EXPECT_EQ(market.questionsForSettings, 0);
  const TabBarChecker::Availability market = manager.ValidateMarketUnlockRequirement();
  EXPECT_FALSE(market.IsAvailable);
  EXPECT_EQ(market.ErrorMessage->Text(), "The market is closed right now.");
}

TEST_F(MarketManagerTest, ClosesWhenTheMarketCantBeReached) {
  Open();
  EXPECT_TRUE(manager.IsAvailable());
  EXPECT_EQ(changes, 1);
  market.error = ErrorCodes::CantFindLotInMarketCache;
  manager.CancelLot(UniqueId::New());
  Pass();
  EXPECT_TRUE(manager.IsAvailable()) << "only the lot is gone";

  market.error = ErrorCodes::ServiceUnavailable;
  const auto page = manager.GetItemsToBuy(IdOf(meta::Ration), 0);
  manager.CancelLot(UniqueId::New());
  const auto count = manager.GetLotsCount(IdOf(meta::Ration));
  Pass();
  EXPECT_FALSE(manager.IsAvailable());
  EXPECT_EQ(changes, 2) << "told once";
  EXPECT_TRUE(page.Result().Lots.empty());
  EXPECT_EQ(count.Result(), 0);
}

TEST_F(MarketManagerTest, ChecksTheAccountsLevel) {
  Open();
  EXPECT_TRUE(manager.ValidateMarketUnlockRequirement().IsAvailable) << "there is no requirement";
  manager.InitializeFrom(account.MakeContext());
  EXPECT_FALSE(manager.ValidatePlaceLotUnlockRequirement().IsAvailable);
  account.Account.InitializeFrom({.Level = 2, .NextLevelExperienceGoal = 100}, {}, account.ItemsProvider, nullptr);
  manager.InitializeFrom(account.MakeContext());
  EXPECT_TRUE(manager.ValidatePlaceLotUnlockRequirement().IsAvailable);
}

TEST_F(MarketManagerTest, FillsCategoriesOnce) {
  Open();
  items::Item& root = *manager.GetRootCategory();
  const auto entriesOf = [&](items::Item& category) {
    manager.UpdateCategory(category);
    manager.UpdateCategory(category);
    std::vector<UniqueId> entries;
    for (const items::Item& entry : category.Container()->GetItems(false)) entries.push_back(entry.TemplateId());
    return entries;
  };
  EXPECT_EQ(entriesOf(root), (std::vector{IdOf(meta::MarketRoot), IdOf(meta::MarketSupplies)}));
  EXPECT_FALSE(root.Container()->GetItemAtIndex(0)->HasComponent<items::FleaMarketCategory>());
  items::Item& supplies = *root.Container()->GetItemAtIndex(1);
  EXPECT_EQ(supplies.GetComponent<items::RarityComponent>()->RarityId(), 3);
  // Nobody can sell heirlooms.
  EXPECT_EQ(entriesOf(supplies), (std::vector{IdOf(meta::MarketSupplies), IdOf(meta::Ration)}));
}

TEST_F(MarketManagerTest, SellsEqualThingsTogether) {
  Open();
  const auto make = [this](meta::TestTemplate itemTemplate, int32_t quantity) {
    const items::ItemPtr item = account.Items.Create(IdOf(itemTemplate));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(quantity);
    return item->Id();
  };
  const UniqueId rations = make(meta::Ration, 4), heirloom = make(meta::Heirloom, 1);
  const items::PriceDto price{{{IdOf(meta::Coins), 5}}};
  for (const UniqueId& wrong : {heirloom, UniqueId::New()}) {
    const auto refused = manager.CreateLot({rations, wrong}, price);
    EXPECT_EQ(refused.Result().ErrorInfo, ErrorCodes::NotCompatibleFilter);
  }
  EXPECT_TRUE(market.placed.empty());
  const auto placed = manager.CreateLot({rations, make(meta::Ration, 3)}, price);
  Pass();
  EXPECT_TRUE(placed.Result().Success);
  EXPECT_EQ(market.placed, (std::vector{4, 3}));
}

TEST_F(MarketManagerTest, TellsTheOwnRating) {
  EXPECT_EQ(manager.GetOwnRating(), 0);
  const auto slots = manager.GetSlotsCount();
  Pass();
  EXPECT_EQ(slots.Result().SlotsCount, 2);
  EXPECT_EQ(manager.GetOwnRating(), 4);
}

}  // namespace ui
