/*
 * Checks which price is offered for replacing a daily quest, and that a replacement changes server
 * and client alike. The prices already paid today are kept in one counter as bits, where bit i
 * stands for the price at index i. The first test sets these bits and the payment errors by hand
 * and asks for the offer. The second sends requests and responses through JSON, so that only
 * serialized data passes between the sides, and applies the accepted response to the client.
 */
#include <map>
#include <sstream>

#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "items/components/StackableComponent.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/daily/DynamicQuestRefresh.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::ErrorCodes;

// Takes the same heirlooms for every price: three of the stack `changed`, and all of the stack `spent`.
class TestPayments final : public IPaymentService {
 public:
  // Keyed by the type of the price. A type without an entry gets a zero code from the map, and the
  // second test relies on this to let its payment through.
  std::map<const engine::TypeInfo*, ErrorCodes> errors;
  items::IItemsManager* items = nullptr;
  items::Item* spent = nullptr;
  items::Item* changed = nullptr;
  int count = 0;

  void Pay(const core::UniqueId& id, const IPrice& price, std::function<void(PaymentResult)> resultCallback) override {
    // Counted before the check, so a failed attempt would show up in the count as well.
    ++count;
    if (const ErrorCodes error = CanPay(price); error != ErrorCodes::None) return resultCallback({id, error});
    changed->GetComponent<items::StackableComponent>()->Quantity -= 3;
    // The id is copied first, because the item may be gone once it is removed from the manager.
    // `spent` must not be used after this, so one TestPayments can make only one successful
    // payment.
    const core::UniqueId spentId = spent->Id();
    spent->Parent()->Container()->RemoveItem(spentId);
    items->Remove(spentId);
    // The result names what was deleted and changed, which is what the client needs to repeat the
    // payment on its own items.
    resultCallback({.Id = id, .DeletedItems = {spentId}, .ChangedItems = {{changed->Id(), changed}}});
  }
  ErrorCodes CanPay(const IPrice& price) override { return errors[&price.GetType()]; }
};

// Both sides create their stacks with these ids, so a payment made on the server can be found
// again on the client.
const core::UniqueId kSpent = core::UniqueId::New(), kChanged = core::UniqueId::New();

struct Side {
  // The members are complete when this body runs, so the payments can be pointed at the stacks
  // created here. `operations` keeps the address of `payments`, so a Side must stay where it was
  // built.
  Side() {
    account.Account.UpdateExperience({.Level = 40, .NextLevelExperienceGoal = 100});
    for (const core::UniqueId& id : {kSpent, kChanged}) {
      const items::ItemPtr stack = account.Items.Create(id, IdOf(Heirloom));
      stack->GetComponent<items::StackableComponent>()->Quantity = 10;
      EXPECT_TRUE(account.StashItem->Container()->AddItem(*stack));
    }
    payments.items = &account.Items;
    payments.spent = account.Items.Find(kSpent);
    payments.changed = account.Items.Find(kChanged);
  }
  int64_t PaidToday() const { return account.Account.GetCounters().GetValue(items::CounterType::DailyQuestsRefresh); }

  TestAccount account;
  std::shared_ptr<AccountContext> context = account.MakeContext();
  TestPayments payments;
  std::shared_ptr<items::ItemsOperationContext> operations =
      ItemsOperationContextFactory::Create(*context, TestDesignData::Get(), {.PaymentService = &payments});
};

}  // namespace

TEST(DynamicQuestRefresh, OffersTheFirstPriceThatCanBePaid) {
  Side side;
  const auto free = std::make_shared<ForFree>();
  const auto ad = std::make_shared<WatchRewardedAd>();
  const auto coins = std::make_shared<CurrencyPrice>();
  // The two entries differ only in the repeated free price at index 3, which helps to tell by
  // index which of them is used.
  const DynamicQuestsSettingsExtensions::RefreshSettings settings = {{.Prices = {free, ad, coins}},
                                                                     {.Prices = {free, ad, coins, free}}};
  using enum ErrorCodes;
  // With 0b011 the free price and the ad are used up, which leaves the coins at index 2. With
  // 0b001 an unavailable ad is skipped if the coins can be paid. If neither can be paid, the ad is
  // still shown at index 1 as unpayable, while coins alone that the player lacks give no price at
  // all.
  const struct {
    int paidToday;
    ErrorCodes ad, coins;
    int index;  // of the offered price, -1 for no price
    bool canPay;
  } cases[] = {
      {0b000, None, None, 0, true},
      {0b011, None, None, 2, true},
      {0b111, None, None, -1, false},
      {0b001, ServiceUnavailable, None, 2, true},
      {0b001, ServiceUnavailable, NotEnoughZazoruInPlayer, 1, false},
      {0b011, None, NotEnoughZazoruInPlayer, -1, false},
  };
  for (const auto& c : cases) {
    side.account.Account.Counters().SetValue(items::CounterType::DailyQuestsRefresh, c.paidToday);
    side.payments.errors = {{&WatchRewardedAd::StaticType(), c.ad}, {&CurrencyPrice::StaticType(), c.coins}};
    const auto price = DynamicQuestsSettingsExtensions::GetPrice(settings, *side.context, side.payments);
    // `c` is a reference into the array, so the difference of the addresses is the number of the
    // failing row.
    EXPECT_EQ(price ? price->Index : -1, c.index) << &c - cases;
    EXPECT_EQ(price && price->CanPay, c.canPay) << &c - cases;
  }
  EXPECT_EQ(DynamicQuestsSettingsExtensions::GetPriceAtIndex(settings, *side.context, 1), ad);
  // Index 3 exists only in the second entry of the settings, so a lookup in the first one would
  // not find it.
  EXPECT_EQ(DynamicQuestsSettingsExtensions::GetPriceAtIndex(settings, *side.context, 3), free);
  EXPECT_EQ(DynamicQuestsSettingsExtensions::GetPriceAtIndex(settings, *side.context, -1), nullptr);
}

TEST(DynamicQuestRefresh, ReplacesTheQuestOnBothSidesForItsPrice) {
  Side server, client;
  // This is a reference to the server's own quests, so the checks after the request see the new
  // quest without asking again.
  const AccountQuests& quests = QuestManagerUtils::GetAccountQuestsAndRefresh(*server.context);
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  // The client copies the quest instead of drawing its own, because the request names it by id and
  // both sides must know that id.
  client.account.Quests.ActiveQuests = quests.ActiveQuests;
  const core::UniqueId oldQuestId = quests.ActiveQuests[0].Id;

  const core::JsonAbstractionSerializer json(TestDesignData::Get().TypeResolver);
  // Executes the request on the client first, then hands a deserialized copy to the server. The
  // response is only returned, so the caller decides whether the client applies it.
  const auto send = [&](const core::UniqueId& questId, int32_t priceIndex) {
    const items::ItemOperationPtr request = std::make_shared<RefreshDynamicQuestOperationRequest>(questId, priceIndex);
    EXPECT_TRUE(request->ExecuteLocally(*client.operations, nullptr));
    const auto received = json.DeserializeObject<items::ItemOperationPtr>(json.SerializeObject(request));
    const engine::Task<items::ItemOperationPtr> task = engine::As<items::IExecuteAuthoritativeAsync>(received.get())
                                                           ->ExecuteAuthoritativeAsync(*server.operations, nullptr);
    return json.DeserializeObject<items::ItemOperationPtr>(json.SerializeObject(task.Result()));
  };
  const items::ItemOperationPtr response = send(oldQuestId, 1);
  ASSERT_FALSE(items::IsRefusal(response.get()));
  EXPECT_TRUE(response->ExecuteLocally(*client.operations, nullptr));
  ASSERT_EQ(quests.ActiveQuests.size(), 1);
  const core::UniqueId newQuestId = quests.ActiveQuests[0].Id;
  EXPECT_NE(newQuestId, oldQuestId);
  ASSERT_EQ(client.account.Quests.ActiveQuests.size(), 1);
  EXPECT_EQ(client.account.Quests.ActiveQuests[0].Id, newQuestId);
  for (const Side* side : {&server, &client}) {
    // Index 1 was paid, so only bit 1 is set, on the client too.
    EXPECT_EQ(side->PaidToday(), 0b10);
    EXPECT_FALSE(side->account.Items.Has(kSpent));
    // Of the two stacks the spent one is gone, and the other went from 10 to 7. The client's
    // stacks change through the response, as its own payments aren't called for this.
    EXPECT_EQ(side->account.StashItem->Container()->ItemsCount(), 1);
    EXPECT_EQ(side->payments.changed->GetComponent<items::StackableComponent>()->Quantity, 7);
  }

  // Refuses a price that was paid already, a quest that is gone, a price that doesn't exist, and a refresh without
  // another quest.
  EXPECT_TRUE(items::IsRefusal(send(newQuestId, 1).get()));
  EXPECT_TRUE(items::IsRefusal(send(oldQuestId, 0).get()));
  EXPECT_TRUE(items::IsRefusal(send(newQuestId, 2).get()));
  // The pool belongs to design data that other tests share, so it is saved as text before it is
  // emptied and loaded again afterwards. The check in between doesn't end the test on failure, so
  // the pool is restored in that case too.
  DynamicQuestsPoolDataRepository& pool = TestDesignData::Get().DynamicQuestsPool;
  std::ostringstream allQuests;
  ASSERT_TRUE(pool.Save(allQuests) && pool.Load("[]"));
  // Price 0 is unpaid and the quest exists, so the empty pool is the only reason left for a
  // refusal.
  EXPECT_TRUE(items::IsRefusal(send(newQuestId, 0).get()));
  EXPECT_TRUE(pool.Load(allQuests.str()));
  // The four refusals must come before the payment, or a player would pay for a quest that isn't
  // replaced.
  EXPECT_EQ(server.payments.count, 1);
}

}  // namespace meta
