/*
 * Checks how prices are taken from stacks of currency and how items of one kind are removed from a
 * list. Put fills a bag with stacks made from a gold or a silver template, and the tests pass the
 * stacks to AccountUtils in a known order, since that order decides which of them are used up
 * first. A payment either succeeds as a whole or leaves the stacks as they were, and a RevertStack
 * can undo one that succeeded.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "core/utils/RevertStack.h"
#include "engine/testing/LogCapture.h"
#include "items/account/AccountUtils.h"
#include "items/components/StackableComponent.h"

namespace items {

namespace {

class PaymentTest : public testing::Test {
 protected:
  Item* Put(const Item& itemTemplate, int32_t quantity) {
    const auto item = std::make_shared<Item>(core::UniqueId::New(), &itemTemplate);
    item->GetComponent<StackableComponent>()->Quantity = quantity;
    EXPECT_TRUE(stash->Container()->AddItem(*item));
    // The bag keeps the item alive once the local pointer is gone. A stack that is still needed
    // after it was paid away has to be held by an ItemPtr, as first is in the next test.
    return item.get();
  }
  static std::shared_ptr<Item> MakeTemplate() {
    auto itemTemplate = std::make_shared<Item>(core::UniqueId::New());
    itemTemplate->AddComponent(std::make_unique<BaseComponent>());
    itemTemplate->AddComponent(
        std::make_unique<StackableComponent>(StackableComponentData{.StackCapacity = INT32_MAX}));
    return itemTemplate;
  }
  static int32_t QuantityOf(const Item* item) { return item->GetComponent<StackableComponent>()->Quantity; }

  engine::LogCapture log;
  // Both templates are declared before the stash so that they outlive its items, which were given
  // plain pointers to them.
  const std::shared_ptr<Item> gold = MakeTemplate();
  const std::shared_ptr<Item> silver = MakeTemplate();
  ItemPtr stash = MakeBag(9, 9);
};

}  // namespace

TEST_F(PaymentTest, EmptiesStacksInTheirOrder) {
  // An empty stack pays nothing and isn't reported as deleted. It also takes the first cell, which
  // is why first returns to Cell(1, 0) below.
  Put(*gold, 0);
  const ItemPtr first = Put(*gold, 100)->shared_from_this();
  Item* second = Put(*gold, 100);
  Item* third = Put(*gold, 10);
  const std::vector<Item*> money = stash->Container()->GetItems(false).ToList();
  const core::UniqueId unknown = core::UniqueId::New();

  // The stacks hold 210 in all, and the two entries together ask for 211. In the next call the
  // gold would do, but without silver none of it may be taken.
  EXPECT_FALSE(AccountUtils::TryDecreaseCurrencies(money, {{{gold->Id(), 150}, {gold->Id(), 61}}}));
  EXPECT_FALSE(AccountUtils::TryDecreaseCurrencies(money, {{{gold->Id(), 1}, {silver->Id(), 1}}}));
  // Two entries of the same currency add up.
  core::RevertStack revert;
  // The price is 100 + 50 = 150: the first stack is used up, the second keeps 50 and the third
  // isn't touched. A currency that nobody has doesn't matter at a price of 0.
  const auto payment =
      AccountUtils::TryDecreaseCurrencies(money, {{{gold->Id(), 100}, {unknown, 0}, {gold->Id(), 50}}}, &revert);
  ASSERT_TRUE(payment);
  EXPECT_EQ(payment->DeletedItemIds, std::vector{first->Id()});
  EXPECT_EQ(payment->ChangedItems, (engine::OrderedMap<core::UniqueId, Item*>{{second->Id(), second}}));
  EXPECT_EQ(QuantityOf(second), 50);
  EXPECT_EQ(QuantityOf(third), 10);
  EXPECT_FALSE(first->HasParent());

  EXPECT_TRUE(revert.RevertAll());
  EXPECT_EQ(stash->Container()->GetItemPosition(*first), Cell(1, 0));
  EXPECT_EQ(QuantityOf(first.get()) + QuantityOf(second), 200);
}

TEST_F(PaymentTest, GivesEverythingBackWhenAStackCannotBeTakenOut) {
  Item* first = Put(*gold, 100);
  const ItemPtr loose = std::make_shared<Item>(core::UniqueId::New(), gold.get());
  const std::vector<Item*> money = {first, loose.get()};
  // The loose stack holds 1, so a price of 101 has to use up both. It is in no container and can't
  // be taken out of one, so the payment fails after the first stack was emptied, and that stack
  // has to be restored.
  EXPECT_FALSE(AccountUtils::TryDecreaseCurrencies(money, {{{gold->Id(), 101}}}));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't remove item from container"), 1);
  EXPECT_TRUE(stash->Container()->ContainsItem(*first));
  EXPECT_EQ(QuantityOf(first) + QuantityOf(loose.get()), 101);
}

TEST_F(PaymentTest, ARichAccountCanPay) {
  const std::vector<Item*> money = {Put(*gold, INT32_MAX), Put(*gold, INT32_MAX)};
  EXPECT_TRUE(AccountUtils::CanDecreaseCurrencies(money, {{{gold->Id(), INT32_MAX}}}));
  // Both the money and the price add up to 4294967294, which doesn't fit into 32 signed bits.
  EXPECT_TRUE(AccountUtils::CanDecreaseCurrencies(money, {{{gold->Id(), INT32_MAX}, {gold->Id(), INT32_MAX}}}));
}

TEST_F(PaymentTest, RemovesItemsOfAKind) {
  const ItemPtr tool = std::make_shared<Item>(core::UniqueId::New(), silver.get());
  tool->TryRemoveComponent<StackableComponent>();
  Item* empty = Put(*silver, 0);
  Item* stack = Put(*silver, 5);
  const std::vector<Item*> items = {Put(*gold, 9), tool.get(), empty, stack, Put(*silver, 5)};
  std::vector<Item*> deleted, changed;
  // The tool has no stack and counts as one item, so there are 1 + 0 + 5 + 5 = 11 of this kind,
  // one too few.
  EXPECT_FALSE(AccountUtils::TryRemoveItems(items, silver->Id(), 12, deleted, changed));
  EXPECT_TRUE(AccountUtils::TryRemoveItems(items, silver->Id(), 0, deleted, changed));
  EXPECT_TRUE(deleted.empty() && changed.empty());
  EXPECT_TRUE(AccountUtils::TryRemoveItems(items, silver->Id(), 4, deleted, changed));
  // The tool gives 1 and the stack the other 3, which leaves it 2. Unlike in a payment, the empty
  // stack passed on the way is listed as deleted.
  EXPECT_EQ(deleted, (std::vector{tool.get(), empty}));
  EXPECT_EQ(changed, std::vector{stack});
  EXPECT_EQ(QuantityOf(stack), 2);
}

}  // namespace items
