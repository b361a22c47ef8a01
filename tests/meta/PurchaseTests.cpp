/*
 * Runs item purchases against a test account and checks the filter that hides store products once
 * a related one is bought. A purchase test builds a Player, passes a list of rewards through Buy,
 * and then reads the account's safe stash, items and mailbox. The first test also replays the
 * returned operation on a second Player, which plays the client's part, so both accounts have to
 * end up alike. The chain filter test needs no account: it builds products in memory and asks
 * which ids remain after a given purchase.
 */
#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "items/mailbox/ItemsReward.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "metatest/TestAccountContext.h"

namespace meta {

using core::UniqueId;
using items::CounterType;
using items::EquipmentSlotType;

namespace {

items::RewardDataPtr NewStash(TestTemplate itemTemplate) {
  auto reward = std::make_shared<items::SafeStashRewardData>();
  reward->SafeStashTemplateId = IdOf(itemTemplate);
  return reward;
}
items::RewardDataPtr Counter(CounterType key, int32_t value) {
  auto reward = std::make_shared<items::CounterRewardData>();
  reward->Counters = {{key, value}};
  return reward;
}
items::RewardDataPtr Goods(TestTemplate itemTemplate) {
  auto reward = std::make_shared<items::ItemsRewardData>();
  reward->ItemRewards = {{.Count = 1, .ItemTemplateId = IdOf(itemTemplate)}};
  return reward;
}

// An account with an item in its safe stash.
struct Player {
  // The members are initialized in the order they are declared, so this order matters: Context is
  // made from Account, Operations from Context, and the stash has to be worn before the
  // constructor body can fill it.
  TestAccount Account;
  std::shared_ptr<AccountContext> Context = Account.MakeContext();
  std::shared_ptr<items::ItemsOperationContext> Operations =
      ItemsOperationContextFactory::Create(*Context, TestDesignData::Get());
  UniqueId OldStash = Account.Equip(SafeStash, EquipmentSlotType::SafeStash).Id();
  UniqueId Treasure = Account.Items.Create(IdOf(Rubbish))->Id();

  // The item inside the stash shows whether a replaced stash hands its contents over or loses
  // them.
  Player() { Worn().Container()->AddItem(*Account.Items.Find(Treasure)); }

  // Looks the slot up anew on each call, so after a successful purchase this is the new stash and
  // no longer the one with the id OldStash.
  items::Item& Worn() { return *Account.Loadout.GetItemFromSlot(EquipmentSlotType::SafeStash); }
  // Executes the purchase authoritatively under a fresh id. The result is either an operation that
  // a client can execute locally or a refusal, which IsRefusal tells apart.
  items::ItemOperationPtr Buy(std::vector<items::RewardDataPtr> rewards) {
    PurchaseItems purchase;
    purchase.Rewards = std::move(rewards);
    return purchase.CreateOperation(UniqueId::New())->ExecuteAuthoritative(*Operations, nullptr);
  }
};

}  // namespace

TEST(PurchaseItems, GrantsAndTellsTheClient) {
  Player player;
  const items::ItemOperationPtr answer =
      player.Buy({NewStash(Backpack), Counter(CounterType::SessionNumber, 5), Goods(Ration)});
  // The new stash takes over the slot and the treasure, and the old stash leaves the account.
  EXPECT_EQ(player.Worn().TemplateId(), IdOf(Backpack));
  EXPECT_TRUE(player.Worn().Container()->ContainsItem(player.Treasure));
  EXPECT_FALSE(player.Account.Items.Has(player.OldStash));
  // Of the three rewards just the ration goes to the mailbox, as one message with one item. ASSERT
  // ends the test on a wrong count, because begin() is dereferenced next.
  ASSERT_EQ(player.Account.Mailbox.Count(), 1u);
  EXPECT_EQ(player.Account.Mailbox.begin()->GetReward<items::ItemsReward>()->Items.size(), 1u);

  // This account has made no purchase, so the shared stash id and the counter value 5 have to come
  // from the answer.
  Player client;
  ASSERT_TRUE(answer->ExecuteLocally(*client.Operations, nullptr));
  EXPECT_EQ(client.Worn().Id(), player.Worn().Id());
  EXPECT_EQ(client.Worn().Container()->ItemsCount(), 1);
  EXPECT_EQ(client.Account.Account.GetCounters().GetValue(CounterType::SessionNumber), 5);
}

TEST(PurchaseItems, RefusalsChangeNothing) {
  Player player;
  // The second list below has the same kinds of rewards as the purchase that succeeds above. What
  // differs is their order and this counter, which stands at 7 while the reward carries 5. Goods
  // and a stash precede the counter there, so applying rewards one by one would leave a trace.
  player.Account.Account.Counters().SetValue(CounterType::SessionNumber, 7);
  const std::vector<items::RewardDataPtr> wrong[] = {
      {},
      {Goods(Ration), NewStash(Backpack), Counter(CounterType::SessionNumber, 5)},
      {NewStash(Backpack), NewStash(Backpack)},
      {Goods(Ration), std::make_shared<items::ExperiencePointsRewardData>()}};
  // The lists share one player, so a refusal that changed something would also spoil the passes
  // after it.
  for (const auto& rewards : wrong) {
    const engine::LogCapture log;
    EXPECT_TRUE(items::IsRefusal(player.Buy(rewards).get()));
    EXPECT_EQ(player.Worn().Id(), player.OldStash);
    EXPECT_TRUE(player.Worn().Container()->ContainsItem(player.Treasure));
    EXPECT_EQ(player.Account.Mailbox.Count(), 0u);
  }
}

TEST(PurchaseChainFilter, BoughtProductHidesItsOtherOffers) {
  std::vector<items::ItemPtr> products;
  // Adds a product and returns its id. Passing a base id is what turns it into an offer, as
  // IsOffer is derived from it.
  const auto add = [&](const char* sku, StoreProductType type, const UniqueId& base = {}) {
    InAppPurchaseComponentData data;
    data.Sku = sku;
    data.Type = type;
    data.IsOffer = !base.IsEmpty();
    data.BaseInAppPurchaseId = base;
    products.push_back(std::make_shared<items::Item>(UniqueId::New()));
    products.back()->AddComponent(std::make_unique<InAppPurchaseComponent>(data));
    return products.back()->Id();
  };
  const UniqueId stash = add("stash", StoreProductType::NonConsumable);
  const UniqueId offer = add("stash-sale", StoreProductType::NonConsumable, stash);
  const UniqueId coins = add("coins", StoreProductType::Consumable);
  const UniqueId moreCoins = add("coins-sale", StoreProductType::Consumable, coins);
  PurchaseChainFilter filter;
  // These are plain pointers. The items belong to products, which is declared before the filter
  // and so outlives it.
  std::vector<const items::Item*> templates;
  for (const items::ItemPtr& product : products) templates.push_back(product.get());
  filter.BuildFromTemplates(templates);

  const std::vector<UniqueId> all = {stash, offer, coins, moreCoins};
  // The filter removes ids from the vector that it is given, so each call starts from a copy of
  // the full list.
  const auto filtered = [&](std::string_view bought) {
    std::vector<UniqueId> left = all;
    filter.FilterPurchaseChains(left, [&](const std::string& sku) { return sku == bought; });
    return left;
  };
  EXPECT_EQ(filtered(""), all);
  // Both coin products are consumable, so having bought one hides neither.
  EXPECT_EQ(filtered("coins"), all);
  // Buying the offer hides its base product, while the bought offer itself stays in the list.
  EXPECT_EQ(filtered("stash-sale"), (std::vector<UniqueId>{offer, coins, moreCoins}));
  const auto isOffer = [](const std::string& sku) { return sku == "stash-sale"; };
  // The product asked about need not be the bought one: "stash" counts as purchased through its
  // offer.
  EXPECT_TRUE(filter.IsInPurchasedChain("stash", isOffer));
  EXPECT_FALSE(filter.IsInPurchasedChain("coins", isOffer));
}

}  // namespace meta
