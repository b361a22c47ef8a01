/*
 * Tests MarketManager without a screen: when the market is open, who may use it, how categories
 * are filled and how offers are made. Each test changes the scripted configuration, answer or
 * account and calls the manager, then reads its result, its state or the requests noted by the
 * service. The fixture also counts announced changes. It subscribes after the base class has
 * opened the market, so that opening isn't counted.
 */
#include "MarketFixture.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/StackableComponent.h"
#include "items/filters/AccountFilters.h"
#include "items/filters/ItemValueFilters.h"
#include "ui/market/MarketManager.h"

namespace ui {

using core::UniqueId;
using items::ErrorCodes;
using meta::IdOf;

// The market is open, and has no restrictions.
class MarketManagerTest : public MarketScreenTest {
 protected:
  MarketManagerTest() {
    events.Subscribe<MarketConfigurationChangedEventArgs>([this](const auto&) { ++changes; }, this);
  }
  // The subscription captures this, so it has to end before the object does. The same pointer
  // serves as its key.
  ~MarketManagerTest() override { events.UnsubscribeByKey(this); }

  void BanHeirlooms() {
    service.Configuration->PlaceLotRestriction =
        std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::vector{IdOf(meta::Heirloom)});
  }

  int changes = 0;
};

TEST_F(MarketManagerTest, StaysClosedWhileSwitchedOff) {
  service.Configuration = nullptr;  // the answer when the market can't be reached
  market.Initialize();
  Pass();
  EXPECT_EQ(changes, 1);
  // The service can be reached again, so from here on only the switch keeps the market closed.
  service.Configuration = std::make_shared<meta::market::MarketConfigurationForClientDto>();
  configVars.Get("game.market.disabled")->SetValue("true");
  market.Initialize();
  Pass();
  const TabBarChecker::Availability availability = market.ValidateMarketUnlockRequirement();
  EXPECT_FALSE(availability.IsAvailable);
  EXPECT_EQ(availability.ErrorMessage->Text(), "The market is closed right now.");
}

TEST_F(MarketManagerTest, ClosesWhenTheMarketCantBeReached) {
  service.Answer = {.Success = false, .Response = nullptr, .ErrorInfo = ErrorCodes::CantFindLotInMarketCache};
  market.CancelLot(UniqueId::New());
  Pass();
  EXPECT_TRUE(market.IsAvailable()) << "a missing lot doesn't close the market";

  // This error does close the market. Both requests below receive it, but the second finds the
  // market closed already and must not announce it again.
  service.Answer.ErrorInfo = ErrorCodes::ServiceUnavailable;
  service.Pages = {{.PagesCount = 1, .Lots = {}, .Error = ErrorCodes::ServiceUnavailable}};
  market.CancelLot(UniqueId::New());
  const auto page = market.GetItemsToBuy(IdOf(meta::Ration), 0);
  Pass();
  EXPECT_FALSE(market.IsAvailable());
  EXPECT_EQ(changes, 1) << "a closed market is announced once";
  // The failed request still has a result, with an empty list, so callers can read its lots
  // without a special case.
  EXPECT_TRUE(page.Result().Lots.empty());
}

TEST_F(MarketManagerTest, ChecksTheAccountsLevel) {
  // Sets level 2 as the lower limit and no upper one. It applies to placing lots only, so level 1
  // is refused there while the market stays open.
  service.Configuration->PlaceLotUnlockRequirement =
      std::make_shared<items::AccountLevelFilter>(2, std::nullopt, items::FilterPolicy::WithAll);
  EXPECT_TRUE(market.ValidateMarketUnlockRequirement().IsAvailable) << "the market itself has no requirement";
  for (const int32_t level : {1, 2}) {
    account.Account.InitializeFrom({.Level = level, .NextLevelExperienceGoal = 100}, {}, account.ItemsProvider,
                                   nullptr);
    // The account was initialized again, so the manager needs a context made from its new state.
    market.InitializeFrom(account.MakeContext());
    EXPECT_EQ(market.ValidatePlaceLotUnlockRequirement().IsAvailable, level == 2);
  }
}

TEST_F(MarketManagerTest, FillsCategoriesOnce) {
  BanHeirlooms();
  const auto entriesOf = [&](items::Item& category) {
    market.UpdateCategory(category);
    // The second call must not add the entries again.
    market.UpdateCategory(category);
    std::vector<UniqueId> entries;
    for (const items::Item& entry : category.Container()->GetItems(false)) entries.push_back(entry.TemplateId());
    return entries;
  };
  items::Item& root = *market.GetRootCategory();
  // The first entry has the template of the category itself and stands for all its offers. It has
  // no category component, unlike the real category behind it.
  EXPECT_EQ(entriesOf(root), (std::vector{IdOf(meta::MarketRoot), IdOf(meta::MarketSupplies)}));
  EXPECT_FALSE(root.Container()->GetItemAtIndex(0)->HasComponent<items::FleaMarketCategory>());
  items::Item& supplies = *root.Container()->GetItemAtIndex(1);
  EXPECT_EQ(supplies.GetComponent<items::RarityComponent>()->RarityId(), 3);
  EXPECT_EQ(entriesOf(supplies), (std::vector{IdOf(meta::MarketSupplies), IdOf(meta::Ration)}));
}

TEST_F(MarketManagerTest, SellsEqualItemsTogether) {
  BanHeirlooms();
  const UniqueId rations = PutInStash(meta::Ration, {0, 0}, 4).Id();
  const UniqueId moreRations = PutInStash(meta::Ration, {1, 0}, 3).Id();
  const UniqueId heirloom = PutInStash(meta::Heirloom, {2, 0}).Id();
  const items::PriceDto price{{{IdOf(meta::Coins), 5}}};
  // One wrong id is enough to refuse the whole lot, whether the item is banned or doesn't exist.
  // The result is read without a Pass, so the refusal comes at once.
  for (const UniqueId& wrong : {heirloom, UniqueId::New()}) {
    const auto refused = market.CreateLot({rations, wrong}, price);
    EXPECT_EQ(refused.Result().ErrorInfo, ErrorCodes::NotCompatibleFilter);
  }
  // The refused lots never reached the service.
  EXPECT_EQ(service.Told, "");
  market.CreateLot({rations, moreRations}, price);
  // Two stacks of 4 and 3 rations make one offer with a single price of 5.
  EXPECT_EQ(service.Told, "offer 4 3 for 5; ");
}

TEST_F(MarketManagerTest, TellsTheOwnRating) {
  // The rating arrives with the answer about the own slots and is 0 until then.
  EXPECT_EQ(market.GetOwnRating(), 0);
  service.OwnSlots = {.SlotsCount = 2, .Lots = {}, .Rating = 4};
  const auto slots = market.GetSlotsCount();
  Pass();
  EXPECT_EQ(slots.Result().SlotsCount, 2);
  EXPECT_EQ(market.GetOwnRating(), 4);
}

}  // namespace ui
