/*
 * Tests trading with shops, from the exchange between client and meta side to opening hours,
 * pricelists and traders in raids. Most trades follow one path: the meta side updates its shops
 * and loads the goods, the client gets a copy, the request runs locally and then authoritatively,
 * and the client applies the response. Afterwards both stashes must hold the same numbers of coins
 * and rations. Time comes from a manual clock, since asking for the shops also moves them between
 * open and closed. The design data is shared between tests, so a test that changes it has to
 * restore it.
 */
#include <set>

#include <gtest/gtest.h>

#include "core/wire/IOperationSender.h"
#include "engine/testing/ManualClock.h"
#include "items/components/AccessComponents.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/filters/ItemValueFilters.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/mailbox/DeathGiftData.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/market/BuyItemAndSendToMailboxOperation.h"
#include "meta/operations/ItemOperationManager.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/ItemsBuyer.h"
#include "meta/shops/OpenShopContinuousOperation.h"
#include "meta/shops/SellOperation.h"
#include "meta/shops/ServerShoppingManager.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/shops/ShopState.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::ErrorCodes;

// Uses the shops of TestAccount.
class ShopTest : public testing::Test {
 protected:
  // The meta side and a client, which begin with the same stash.
  struct Side : TestAccount {
    // The operation context is built from this account context, so the two must stay in this
    // order.
    std::shared_ptr<AccountContext> Context = MakeContext();
    std::shared_ptr<items::ItemsOperationContext> Operations =
        ItemsOperationContextFactory::Create(*Context, TestDesignData::Get());
    explicit Side(int32_t level = 5) { SetLevel(level); }
    // Initializes the account anew at this level. The default of 5 is too low for the second shop
    // of the design data, while 50 unlocks it.
    void SetLevel(int32_t level) {
      Account.InitializeFrom({.Level = level, .NextLevelExperienceGoal = 100}, {}, ItemsProvider, nullptr);
    }
    // The numbers of coins and rations in the stash.
    std::pair<int32_t, int32_t> Count() const {
      // Adds up the stacks, coins first and rations second. Both templates are stackable, so the
      // component is used without a check.
      std::pair<int32_t, int32_t> count;
      for (const items::Item& item : StashItem->Container()->GetItems(true)) {
        const auto* stack = item.GetComponent<items::StackableComponent>();
        if (item.TemplateId() == IdOf(Coins)) count.first += stack->Quantity;
        if (item.TemplateId() == IdOf(Ration)) count.second += stack->Quantity;
      }
      return count;
    }
  };
  using Counts = std::pair<int32_t, int32_t>;

  // Creates the item under the same id on both sides, so that a request made by the client names
  // the same item on the meta side.
  core::UniqueId Put(TestTemplate itemTemplate, int32_t quantity) {
    const core::UniqueId id = core::UniqueId::New();
    for (Side* side : {&meta, &client}) {
      const items::ItemPtr item = side->Items.Create(id, IdOf(itemTemplate));
      item->GetComponent<items::StackableComponent>()->Quantity = quantity;
      EXPECT_TRUE(side->StashItem->Container()->AddItem(*item));
    }
    return id;
  }
  // The shops must have been requested on the meta side before, or there is no first element and
  // this throws.
  AccountShop& Shop() { return meta.Shops.at(0); }
  int32_t Balance() { return Shop().Balance[IdOf(Coins)]; }
  // Executes a client's request on both sides, and checks that both agree.
  template <class Request>
  bool Execute(Request& request) {
    ShoppingManagerUtils::GetShops(*meta.Context, {});
    request.ShopId = Shop().Id;
    // A shop that can't be opened ends the attempt before either side executes anything, and the
    // refusal code then keeps its former value.
    if (!ShoppingManagerUtils::ConfigureItemsManager(request.ShopId, *meta.Context)) return false;
    // The client has opened the same shop.
    EXPECT_TRUE(OpenOnClient());
    // The client goes first and sees the shop as it was before the meta side changes it.
    const bool isExecutedLocally = request.ExecuteLocally(*client.Operations, nullptr);
    // The meta side works on a fresh request that gets just the fields a client would send. What
    // the local execution left in the first request can't influence the result.
    Request received;
    received.ShopId = request.ShopId;
    if constexpr (std::is_same_v<Request, SellItemOperationRequest>)
      received.SellingItems = request.SellingItems;
    else
      received.BuyingItems = request.BuyingItems;
    if constexpr (std::is_same_v<Request, market::BuyItemAndSendToMailboxOperationRequest>)
      received.LotId = request.LotId;
    const items::ItemOperationPtr response = received.ExecuteAuthoritative(*meta.Operations, nullptr);
    if (items::IsRefusal(response.get())) {
      // Both sides must come to the same decision, so a refused request has to have failed locally
      // as well.
      EXPECT_FALSE(isExecutedLocally);
      refusal = response->ErrorCode;
      return false;
    }
    EXPECT_TRUE(isExecutedLocally);
    // Brings the shop up to date after the trade. The tests read its balance and its pricelist
    // after this step.
    EXPECT_TRUE(ShoppingManagerUtils::UpdateShop(request.ShopId, *meta.Context));
    EXPECT_TRUE(response->ExecuteLocally(*client.Operations, nullptr));
    EXPECT_EQ(meta.Count(), client.Count());
    return true;
  }
  // Sells the items on the meta side alone.
  bool Sell(std::vector<core::CountedUniqueId> items) {
    ShoppingManagerUtils::GetShops(*meta.Context, {});
    SellItemOperationRequest request;
    request.ShopId = Shop().Id;
    request.SellingItems = std::move(items);
    EXPECT_TRUE(ShoppingManagerUtils::ConfigureItemsManager(request.ShopId, *meta.Context));
    return !items::IsRefusal(request.ExecuteAuthoritative(*meta.Operations, nullptr).get());
  }
  // The client gets copies of the shops and pricelists and creates the goods from them, so they
  // have the same ids as on the meta side.
  bool OpenOnClient() {
    client.Shops = meta.Shops;
    client.Pricelists = meta.Pricelists;
    return ShoppingManagerUtils::ConfigureItemsManager(Shop().Id, *client.Context);
  }
  // The id of the first article. The shop must be open, because a closed one has no details.
  // Repeated calls give the same id as long as the article stays on offer.
  core::UniqueId RationOnOffer() {
    ShoppingManagerUtils::GetShops(*meta.Context, {});
    return ShoppingManagerUtils::GetShopDetails(Shop().Id, *meta.Context)->Commodities.at(0).ItemDto.Id;
  }

  // Declared before the two sides, so that both are created under the manual time.
  engine::ManualClock clock;
  Side meta, client;
  // The error of the last refusal. A later success doesn't reset it.
  ErrorCodes refusal = ErrorCodes::None;
};

}  // namespace

TEST_F(ShopTest, SellsItsStockForMoney) {
  Put(Coins, 90);
  BuyItemOperationRequest request;
  request.BuyingItems = {{RationOnOffer(), 4}};
  EXPECT_TRUE(Execute(request));
  // Four rations at 20 coins cost 80 of the 90. The shop's balance rises from 30 to 110, and 1 of
  // its 5 rations is left.
  EXPECT_EQ(meta.Count(), Counts(10, 4));
  EXPECT_EQ(Balance(), 110);
  EXPECT_EQ(meta.Pricelists.at(0).Commodities.at(0).Count, 1);

  // A single ration is left, but the player can't pay for it.
  request.BuyingItems[0].Count = 2;
  EXPECT_FALSE(Execute(request));
  request.BuyingItems[0].Count = 1;
  // One ration is in stock but costs 20, and the player has 10.
  EXPECT_FALSE(Execute(request));
  EXPECT_EQ(refusal, ErrorCodes::NotEnoughZazoruInPlayer);
  // A negative count must be refused, or the price would be negative too and the shop would pay
  // the player.
  request.BuyingItems[0].Count = -1;
  EXPECT_FALSE(Execute(request));
  EXPECT_EQ(meta.Count(), Counts(10, 4));
  EXPECT_EQ(Balance(), 110);
  EXPECT_EQ(meta.Pricelists.at(0).Commodities.at(0).Count, 1);
}

TEST_F(ShopTest, SendsMarketPurchasesByLetter) {
  // Neither stack covers the price of 80 alone, so the payment has to draw on both and leaves 5 of
  // the 85 coins.
  Put(Coins, 20);
  Put(Coins, 65);
  int letters = 0;
  client.Events.Subscribe<UpdateMailboxFromDtoEventArgs>(
      [&](const UpdateMailboxFromDtoEventArgs& update) {
        letters = static_cast<int>(update.MailboxDto.Letters.size());
      },
      this);
  market::BuyItemAndSendToMailboxOperationRequest request;
  // The same article is named twice. The amounts add up to 4 of the 5 in stock, and each entry
  // becomes an item of its own in the letter.
  request.BuyingItems = {{RationOnOffer(), 3}, {RationOnOffer(), 1}};
  request.LotId = RationOnOffer();
  ASSERT_TRUE(Execute(request));
  // The response queues the update of the mailbox, and the subscriber hears of it when the events
  // are processed.
  client.Events.ProcessEvents();
  EXPECT_EQ(letters, 1);
  // No rations in the stash: the goods are in the letter until the player takes them.
  EXPECT_EQ(meta.Count(), Counts(5, 0));
  EXPECT_EQ(Balance(), 110);
  EXPECT_EQ(meta.Pricelists.at(0).Commodities.at(0).Count, 1);
  ASSERT_EQ(meta.Mailbox.Count(), 1u);
  // The letter remembers the lot it came from, so a purchase can be traced by that id.
  EXPECT_TRUE(
      items::MailboxUtils::LetterHasRewardFromOrigin<items::MarketOrigin>(*meta.Mailbox.begin(), request.LotId));
  EXPECT_EQ(meta.Mailbox.begin()->GetReward<items::ItemsReward>()->Items.size(), 2u);

  request.BuyingItems = {{RationOnOffer(), 1}};
  EXPECT_FALSE(Execute(request));
  EXPECT_EQ(refusal, ErrorCodes::NotEnoughZazoruInPlayer);
  // A refused purchase sends no letter, so the first one is still alone.
  EXPECT_EQ(meta.Mailbox.Count(), 1u);
}

TEST_F(ShopTest, BuysOnlyWithinItsBalance) {
  const core::UniqueId rations = Put(Ration, 3), others = Put(Ration, 3), more = Put(Ration, 3);
  Put(Coins, 95);
  int sales = 0;
  meta.Events.Subscribe<SoldItemsGiftEventArgs>([&](const auto&) { ++sales; }, this);
  SellItemOperationRequest request;
  // The whole first stack and a part of the second: four rations at 5 coins bring 20. The player
  // has 115 coins afterwards and the shop 10 of its 30.
  request.SellingItems = {{rations, 3}, {others, 1}};
  EXPECT_TRUE(Execute(request));
  EXPECT_EQ(meta.Count(), Counts(115, 5));
  EXPECT_EQ(Balance(), 10);

  // The shop can pay for two more rations, not for three. It takes none of the three.
  request = {};
  request.SellingItems = {{others, 2}, {more, 1}};
  // Three rations would cost 15 with 10 in the balance. The sale is refused as a whole, although
  // the first entry alone could be paid.
  EXPECT_FALSE(Execute(request));
  EXPECT_EQ(meta.Count(), Counts(115, 5));
  EXPECT_EQ(client.Count(), Counts(115, 5));
  EXPECT_EQ(Balance(), 10);
  request = {};
  // Two rations cost exactly the 10 coins left, and a sale may use up the balance to 0.
  request.SellingItems = {{others, 2}};
  EXPECT_TRUE(Execute(request));
  EXPECT_EQ(Balance(), 0);
  meta.Events.ProcessEvents();
  // Each sale that went through raised one event, even the first with its two stacks. The refused
  // one raised none.
  EXPECT_EQ(sales, 2);
}

TEST_F(ShopTest, DoesNotPayForItsOwnGoods) {
  SellItemOperationRequest request;
  // Once the shop is open, its goods exist as items with ids the player can name. Selling one must
  // fail, as the player doesn't own it.
  request.SellingItems = {{RationOnOffer(), 1}};
  EXPECT_FALSE(Execute(request));
  EXPECT_EQ(meta.Count(), Counts(0, 0));
  EXPECT_EQ(Balance(), 30);
}

// The player would get a new body part after each sale.
TEST_F(ShopTest, BuysNoPartsOfTheBody) {
  using enum items::EquipmentSlotType;
  // The worn torso comes first. After a sale the stash holds coins, and the check for no coins
  // would fail in the other order.
  for (const auto& [isWorn, isSold] : {std::pair(true, false), {false, true}}) {
    items::Item& torso = meta.Equip(Torso, BodyPartTorso);
    // The torso gets a price, so a missing value can't be the reason for the refusal.
    torso.AddComponent(std::make_unique<items::BasePriceComponent>(
        items::PriceComponentData{.Price = {.Items = {{IdOf(Coins), 10}}}}));
    if (!isWorn) {
      ASSERT_TRUE(meta.Loadout.RemoveItem(torso));
      ASSERT_TRUE(meta.StashItem->Container()->AddItem(torso));
    }
    EXPECT_EQ(Sell({{torso.Id(), 1}}), isSold);
    EXPECT_EQ(meta.Count().first > 0, isSold);
    // The unsold torso is taken off to free the slot for the next round.
    if (isWorn) meta.Loadout.RemoveItem(torso);
  }
}

TEST_F(ShopTest, BuysChipsOfOthersOnly) {
  for (const bool isOwn : {true, false}) {
    const items::ItemPtr chip = meta.Items.Create(IdOf(Chip));
    // The account on the chip is the one thing that differs between the rounds. The price is the
    // same, so it decides nothing.
    chip->GetComponent<items::AuthenticatorChipComponent>()->AccountId =
        isOwn ? meta.Account.GetId() : core::UniqueId::New();
    chip->AddComponent(std::make_unique<items::BasePriceComponent>(
        items::PriceComponentData{.Price = {.Items = {{IdOf(Coins), 10}}}}));
    ASSERT_TRUE(meta.StashItem->Container()->AddItem(*chip));
    EXPECT_EQ(Sell({{chip->Id(), 1}}), !isOwn);
  }
}

TEST_F(ShopTest, PaysOnceForPartsInsideAWeapon) {
  const items::ItemPtr rifle = meta.Items.Create(IdOf(Rifle)), magazine = meta.Items.Create(IdOf(Magazine));
  for (const items::ItemPtr& item : {rifle, magazine})
    item->AddComponent(std::make_unique<items::BasePriceComponent>(
        items::PriceComponentData{.Price = {.Items = {{IdOf(Coins), 10}}}}));
  // The magazine goes into the rifle before the rifle goes into the stash, so it is there as a
  // part of the weapon.
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine) && meta.StashItem->Container()->AddItem(*rifle));
  // An offer that names a part together with the weapon around it is refused, or the magazine
  // would be sold twice.
  EXPECT_FALSE(Sell({{magazine->Id(), 1}, {rifle->Id(), 1}}));
  EXPECT_TRUE(Sell({{rifle->Id(), 1}}));
  // The rifle and the magazine are priced at 10 each, but the player gets 10 for the weapon and
  // not 20.
  EXPECT_EQ(meta.Count().first, 10);
}

// Without its fixed parts, the weapon would be worthless.
TEST_F(ShopTest, BuysNoFixedPartsOfAWeapon) {
  for (const bool isFixed : {true, false}) {
    const items::ItemPtr rifle = meta.Items.Create(IdOf(Rifle)), magazine = meta.Items.Create(IdOf(Magazine));
    // A fixed part is made through its requirements: they concern a rifle as the source and at the
    // same time rule out a rifle as the parent. So the magazine can't leave the weapon.
    if (isFixed) {
      const auto rifles = [&](items::FilterPolicy policy) {
        return std::make_shared<items::ItemTemplateIdFilter>(policy, std::vector{rifle->TemplateId()});
      };
      magazine->AddComponent(
          std::make_unique<items::InteractionRequirementsComponent>(items::InteractionRequirementsComponentData{
              .SourceFilter = rifles(items::FilterPolicy::WithAny),
              .SourceParentRequirements = rifles(items::FilterPolicy::WithNone)}));
    }
    for (const items::ItemPtr& item : {rifle, magazine})
      item->AddComponent(std::make_unique<items::BasePriceComponent>(
          items::PriceComponentData{.Price = {.Items = {{IdOf(Coins), 10}}}}));
    ASSERT_TRUE(rifle->Container()->AddItem(*magazine) && meta.StashItem->Container()->AddItem(*rifle));
    // The loose magazine may be sold straight out of the rifle, without being moved to the stash
    // first.
    EXPECT_EQ(Sell({{magazine->Id(), 1}}), !isFixed);
  }
}

TEST_F(ShopTest, UnsoldGoodsCantBeStolen) {
  ServerShoppingManager shops;
  ItemOperationManager operations({}, {TestDesignData::Get(), shops, {}});
  // The stash counts as inspected, so that it can't be the cause when the move below is refused.
  meta.StashItem->Container()->SetInspected(true);
  BuyItemOperationRequest request;
  request.BuyingItems = {{RationOnOffer(), 1}};
  request.ShopId = Shop().Id;
  // The refused purchase serves a purpose: handling it opens the shop, and from then on the goods
  // exist among the account's items.
  EXPECT_TRUE(items::IsRefusal(operations.ExecuteItemOperation(*meta.Context, request, false).get()));  // no money
  // An ordinary move names the unsold article and the stash as its target. It must fail, or goods
  // could be had without paying.
  items::AddItemOperation steal(request.BuyingItems[0].Value, meta.StashItem->Id());
  EXPECT_TRUE(items::IsRefusal(operations.ExecuteItemOperation(*meta.Context, steal, false).get()));
  EXPECT_EQ(meta.Count(), Counts(0, 0));
}

TEST_F(ShopTest, RefusedTradesAreRevertedOnTheClient) {
  Put(Coins, 50);
  const core::UniqueId rations = Put(Ration, 3);
  BuyItemOperationRequest buy;
  buy.BuyingItems = {{RationOnOffer(), 2}};
  ASSERT_TRUE(OpenOnClient());
  buy.ShopId = Shop().Id;
  // Found on the client after the shop was opened there. The article stays the same object during
  // the test, and its count shows what is left on offer.
  const items::Item* article = client.Items.Find(buy.BuyingItems[0].Value);
  std::set<core::UniqueId> newIds;
  // Items that are created and removed again drop out of the set, so it holds just those that
  // remain.
  const auto added = client.Items.ItemAdded().Subscribe([&](const items::Item& item) { newIds.insert(item.Id()); });
  const auto removed = client.Items.ItemRemoved().Subscribe([&](const items::Item& item) { newIds.erase(item.Id()); });
  ASSERT_TRUE(buy.ExecuteLocally(*client.Operations, nullptr));
  EXPECT_TRUE(newIds.empty()) << "only the meta side creates bought items";
  EXPECT_EQ(client.Count(), Counts(50, 3));
  // Locally a purchase lowers the stock from 5 to 3 and touches neither coins nor rations. The
  // revert gives the 2 back.
  EXPECT_EQ(article->GetComponent<items::CommodityComponent>()->Count, 3);
  EXPECT_TRUE(buy.RevertLocally(*client.Operations, nullptr));
  EXPECT_EQ(article->GetComponent<items::CommodityComponent>()->Count, 5);

  SellItemOperationRequest sell;
  sell.ShopId = Shop().Id;
  sell.SellingItems = {{rations, 3}};
  ASSERT_TRUE(sell.ExecuteLocally(*client.Operations, nullptr));
  // A local sale takes the 3 rations away but adds no coins, which come with the response. The
  // revert puts the rations back.
  EXPECT_EQ(client.Count(), Counts(50, 0));
  EXPECT_TRUE(sell.RevertLocally(*client.Operations, nullptr));
  EXPECT_EQ(client.Count(), Counts(50, 3));
}

TEST_F(ShopTest, OpensAndClosesByTurns) {
  // Asking for the shops updates them to the current time, so this both moves the shop on and
  // returns its status with the seconds until the next change.
  const auto next = [&] {
    const ShopDto shop = ShoppingManagerUtils::GetShops(*meta.Context, {}).at(0);
    return std::pair(shop.Status, (shop.NextStatusWillBeAtUtc - clock.UtcNow()).Seconds());
  };
  // The shop is open for 3600 seconds and closed for 1800, and the first period ends one second
  // short. At 4000 seconds it is closed until 5399, which leaves 1399. At 5800 it has been open
  // since 5399 and stays so until 8999, which leaves 3199.
  EXPECT_EQ(next(), std::pair(ShopStatus::Opened, 3599.0));
  EXPECT_TRUE(Shop().UpdatePriceListOnNextRequest);
  // Cleared by hand, to see which change sets it again: closing doesn't, reopening does.
  Shop().UpdatePriceListOnNextRequest = false;
  clock.Advance(engine::Duration::FromSeconds(4000));
  EXPECT_EQ(next(), std::pair(ShopStatus::Closed, 1399.0));
  EXPECT_FALSE(Shop().UpdatePriceListOnNextRequest);
  EXPECT_FALSE(ShoppingManagerUtils::GetShopDetails(Shop().Id, *meta.Context));
  clock.Advance(engine::Duration::FromSeconds(1800));
  EXPECT_EQ(next(), std::pair(ShopStatus::Opened, 3199.0)) << "its hours don't depend on when players look";
  EXPECT_TRUE(Shop().UpdatePriceListOnNextRequest);
}

TEST_F(ShopTest, KeepsItsGoodsWhenSomethingIsUnlocked) {
  const core::UniqueId rations = RationOnOffer();
  // This changes the design data that other tests use as well. The last line puts it back, so
  // nothing in between may return early.
  auto& goods =
      const_cast<ShopTemplateData&>(*TestDesignData::Get().Shops.GetAllData()[0]).PricelistTemplate.Commodities;
  const std::vector<CommodityData> former = goods;
  // The article can't be drawn again, so if it is still there after an update, it was kept and not
  // redrawn.
  goods[0].Chance = 0;  // it was on offer by chance
  // Both are copied from the saved list, which still has the former chance and which can't move
  // when the goods grow.
  for (const char* id : {"unlucky", "unlocked"}) goods.emplace_back(former[0]).Id = id;
  goods[2].UnlockRequirement = TestDesignData::Get().Shops.GetAllData()[1]->UnlockRequirements;
  const auto getOffers = [&] {
    ShoppingManagerUtils::UpdateCommoditiesForExistingPriceLists(*meta.Context);
    std::vector<std::string> ids;
    for (const CommodityDto& article : meta.Pricelists.at(0).Commodities) ids.push_back(*article.DataId);
    return ids;
  };
  // The second article is open to everyone but missed the draw when the pricelist was made, so an
  // update doesn't add it. The third waits for its requirement.
  EXPECT_EQ(getOffers(), std::vector<std::string>{"rations"});
  meta.SetLevel(50);
  EXPECT_EQ(getOffers(), (std::vector<std::string>{"rations", "unlocked"}));
  // The kept article is the same item with the same id, not a new one of the same kind.
  EXPECT_EQ(meta.Pricelists[0].Commodities[0].ItemDto.Id, rations);
  goods = former;
}

TEST_F(ShopTest, OpensForExpertsAtItsHours) {
  clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, 22, 13));
  // At level 5 the locked shop isn't listed at all, although its hours have begun.
  EXPECT_EQ(ShoppingManagerUtils::GetShops(*meta.Context, {}).size(), 1);
  meta.SetLevel(50);
  const auto get = [&] { return ShoppingManagerUtils::GetShops(*meta.Context, {}).at(1); };
  EXPECT_EQ(get().Status, ShopStatus::Opened);
  // The shop is open daily from 12 to 14. Unlocked in the middle of that time, it gives its end as
  // one second before 14.
  EXPECT_EQ(get().NextStatusWillBeAtUtc, engine::UtcTime::FromDate(2026, 12, 22, 13, 59, 59));
  // The unlocking adds a notification, which is the newest one at this point.
  EXPECT_TRUE(std::dynamic_pointer_cast<const UnlockShopNotification>(meta.Notifications.Notifications.back().Data));
  clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, 22, 14));
  EXPECT_EQ(get().Status, ShopStatus::Closed);
  EXPECT_EQ(get().NextStatusWillBeAtUtc, engine::UtcTime::FromDate(2026, 12, 23, 12));
  clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, 23, 12, 0, 30));
  // Asked half a minute after the opening, the shop is open and closes at 14 exactly, so a late
  // request doesn't shift its hours.
  EXPECT_EQ(get().Status, ShopStatus::Opened);
  EXPECT_EQ(get().NextStatusWillBeAtUtc, engine::UtcTime::FromDate(2026, 12, 23, 14));
}

TEST_F(ShopTest, HiddenShopsTellWhenTheyOpen) {
  meta.SetLevel(50);
  // Works on a copy, so the shared design data isn't changed.
  ShopTemplateData hidden = *TestDesignData::Get().Shops.GetAllData()[1];
  hidden.HideWhenClosed = true;
  hidden.ShopBalance = {{IdOf(Coins), 30}};
  AccountShop shop;
  shop.Status = ShopStatus::Locked;
  shop.Balance = hidden.ShopBalance;
  // The state of a shop whose hours began at 12, one hour before the first update.
  shop.LastStartTimeAtUtc = shop.StatusChangedAtUtc = engine::UtcTime::FromDate(2026, 12, 22, 12);
  // Sets the time, updates the shop and returns its status with the number of unlock notifications
  // so far.
  const auto update = [&](int32_t day, int32_t hour) {
    clock.SetUtcNow(engine::UtcTime::FromDate(2026, 12, day, hour));
    ShopUpdate(*meta.Context).TryUpdateShop(hidden, shop);
    return std::pair(shop.Status,
                     std::ranges::count_if(meta.Notifications.Notifications, [](const Notification& notification) {
                       return engine::As<UnlockShopNotification>(notification.Data.get());
                     }));
  };
  EXPECT_EQ(update(22, 13), std::pair(ShopStatus::Opened, ptrdiff_t{1}));
  // A shop that hides when closed goes back to locked. That adds no notification, so the count
  // stays at 1.
  EXPECT_EQ(update(22, 15), std::pair(ShopStatus::Locked, ptrdiff_t{1}));
  shop.Balance = {};
  EXPECT_EQ(update(22, 16), std::pair(ShopStatus::Locked, ptrdiff_t{1}));
  EXPECT_TRUE(shop.Balance.IsEmpty()) << "a closed shop keeps its balance";
  // Each opening is announced anew, so the count rises to 2.
  EXPECT_EQ(update(23, 13), std::pair(ShopStatus::Opened, ptrdiff_t{2}));
  // The shop opens on time, even if no player has asked for days.
  EXPECT_EQ(update(23, 15), std::pair(ShopStatus::Locked, ptrdiff_t{2}));
  // Nobody asked during the open hours of the 24th. The shop stays locked, and the missed opening
  // isn't announced afterwards.
  EXPECT_EQ(update(24, 15), std::pair(ShopStatus::Locked, ptrdiff_t{2}));
  EXPECT_EQ(update(24, 16), std::pair(ShopStatus::Locked, ptrdiff_t{2}));
  // The next opening is the 25th at 12, so at 13 the shop is open with its third notification.
  EXPECT_EQ(update(25, 13), std::pair(ShopStatus::Opened, ptrdiff_t{3}));
}

TEST_F(ShopTest, TradersInRaidsDrawTheirGoodsForEachPlayer) {
  const core::UniqueId trader = core::UniqueId::New();
  // The trader has the same id on both sides, so the client's request reaches it on the meta side.
  for (Side* side : {&meta, &client}) side->Items.Create(trader, IdOf(Trader));
  // Answers with player 1 for any connection, because the calls below pass no connection at all.
  struct InRaid final : ItemsOperationContextDataProvider {
    using ItemsOperationContextDataProvider::ItemsOperationContextDataProvider;
    std::optional<int32_t> FindPlayerIdByConnectionId(const core::ConnectionIdPtr&) const override { return 1; }
  } player(*meta.Context, TestDesignData::Get());
  core::NullOperationSender sender;
  // A context as in a raid, but over the items of the meta side, so its results can be compared
  // with the client.
  items::ItemsOperationContext raid(player, meta.Items, sender, meta.Context->GetEventPublisher());
  // Runs one opening in its full order: start on the client, start on the meta side, update until
  // it is done, finish, and confirmation on the client. Both sides must then show the same single
  // article.
  const auto open = [&] {
    OpenShopContinuousOperation request(trader), received(trader);
    EXPECT_TRUE(request.BeforeStartLocally(*client.Operations, nullptr));
    EXPECT_FALSE(items::IsRefusal(received.BeforeStartAuthoritative(raid, nullptr).get()));
    EXPECT_TRUE(received.UpdatedAuthoritative(100, raid, nullptr));
    const items::ItemOperationPtr result = received.FinishAuthoritative(raid, nullptr);
    EXPECT_TRUE(request.OnFinishConfirmed(*client.Operations,
                                          dynamic_cast<const items::AbstractFinishConfirmation&>(*result), nullptr));
    const auto describe = [&](const Side& side) {
      const items::IItemsContainer& goods = *side.Items.Find(trader)->Container();
      EXPECT_EQ(goods.ItemsCount(), 1);
      const items::Item& article = *goods.GetItemAtIndex(0);
      return std::tuple(article.Id(), article.TemplateId(), article.GetComponent<items::CommodityComponent>()->Count);
    };
    EXPECT_EQ(describe(meta), describe(client));
    return describe(meta);
  };
  const auto [article, itemTemplate, count] = open();
  EXPECT_EQ(itemTemplate, IdOf(Ration));
  EXPECT_EQ(count, 5);
  // Lowers the stock as a purchase would. The next opening must show 2 and the same article, so
  // the goods aren't drawn again for a player who has already seen them.
  meta.Items.Find(article)->GetComponent<items::CommodityComponent>()->SetCount(2);
  EXPECT_EQ(open(), std::tuple(article, itemTemplate, 2));  // the remaining two units
  // Only traders sell, even though other containers may hold items with a price, too.
  items::IItemStatusProvider& known = meta.Context->Account().GetItemsProvider().ItemStatusProvider();
  // Tries to set up a purchase for player 1. No buyer is created when the container can't sell to
  // the player.
  const auto canBuyFrom = [&](const core::UniqueId& id) {
    return ItemsBuyer::TryCreateForSession({nullptr, raid, {}, id, {}, 1}, meta.Context->Account(),
                                           *meta.StashItem->Container()) != nullptr;
  };
  const core::UniqueId bag = meta.Items.Create(IdOf(Backpack))->Id();
  // The bag is marked as inspected, so it is refused for not being a trader and not for being
  // unopened.
  known.SetIsInspected(bag, true);
  EXPECT_FALSE(canBuyFrom(bag));
  EXPECT_TRUE(canBuyFrom(trader));
  // For another player, the trader draws new goods.
  known.SetIsInspected(trader, false);
  EXPECT_FALSE(canBuyFrom(trader));
  EXPECT_NE(std::get<0>(open()), article);
}

}  // namespace meta
