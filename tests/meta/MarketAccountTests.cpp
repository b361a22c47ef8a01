/*
 * Executes the request that takes resources and items out of an account, then checks the stash,
 * the lists of changes in the answer and the published events. The fixture fills the stash through
 * Put, builds requests through Things and Money, and runs them through Take on the operations
 * context of the same account. The client test feeds such an answer into a buy response and
 * replays it on a second account with the same items. Events wait until ProcessEvents is called,
 * so listeners are checked after that call.
 */
#include <gtest/gtest.h>

#include "core/events/GameEvents.h"
#include "engine/testing/LogCapture.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/market/BuyLotOperation.h"
#include "meta/market/InternalOperations.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "metatest/TestAccountContext.h"

// Tests how the market takes money and items out of accounts.
namespace meta::market {

namespace {

using Request = TakeItemsFromAccountItemOperationRequest;
using Response = TakeItemsFromAccountItemOperationResponse;
using Statuses = Response::Statuses;

// gtest builds a new fixture for each test, so the account, its stash and the log are not carried
// over from one test to the next.
class MarketAccountTest : public testing::Test {
 protected:
  // The quantity is ignored for a template without a StackableComponent. Without a parent the item
  // goes into the stash. The returned reference outlives the local pointer, so use it just as long
  // as the account still holds the item.
  items::Item& Put(TestTemplate itemTemplate, int32_t quantity, items::Item* parent = nullptr) {
    const items::ItemPtr item = account.Items.Create(IdOf(itemTemplate));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    EXPECT_TRUE((parent ? parent : account.StashItem.get())->Container()->AddItem(*item));
    return *item;
  }
  std::shared_ptr<Response> Take(Request request) {
    return std::dynamic_pointer_cast<Response>(request.ExecuteAuthoritative(*operations, nullptr));
  }
  // Ids and counts are paired by index. Their lengths aren't compared here, so that a test can
  // also build a malformed request, such as one id without a count.
  Request Things(std::vector<core::UniqueId> ids, std::vector<int32_t> counts) {
    Request request;
    request.ItemIds = std::move(ids);
    request.ItemCounts = std::move(counts);
    return request;
  }
  // Each amount becomes an entry of its own, so Money({70, 80}) names coins twice and the
  // operation has to find 150 in all.
  Request Money(std::vector<int32_t> amounts) {
    Request request;
    for (const int32_t amount : amounts) request.Resources.push_back({IdOf(Coins), amount});
    return request;
  }
  // The quantities of all items of a template, in their order in the stash.
  std::vector<int32_t> Count(TestTemplate itemTemplate) {
    // A stack that is gone leaves no entry, so an empty result means that the template has no item
    // left.
    std::vector<int32_t> quantities;
    for (const items::Item& item : account.StashItem->Container()->GetItems(true))
      if (item.TemplateId() == IdOf(itemTemplate)) quantities.push_back(items::ItemUtils::GetQuantity(item));
    return quantities;
  }

  engine::LogCapture log;
  TestAccount account;
  // The context is made from the account and the operations from the context, so these members
  // have to stay in this order.
  std::shared_ptr<AccountContext> context = account.MakeContext();
  std::shared_ptr<items::ItemsOperationContext> operations =
      ItemsOperationContextFactory::Create(*context, TestDesignData::Get());
};

using Quantities = std::vector<int32_t>;

}  // namespace

TEST_F(MarketAccountTest, TakesMoneyWhereverItLies) {
  items::Item& backpack = Put(Backpack, 1);
  // Keeps ids rather than references, because the first stack is destroyed by the request.
  const core::UniqueId first = Put(Coins, 100, &backpack).Id();
  const core::UniqueId second = Put(Coins, 100).Id();
  int32_t spent = 0;  // the sum of the events that quests listen to
  // Sums over events, so the 150 coins may come in one event or in several. An event that listed
  // coins twice would fail the test, as just its first entry is added.
  account.Events.Subscribe<items::CurrencySpentEventArgs>(
      [&spent](const auto& eventArgs) { spent += eventArgs.SpentCurrencies.Items.at(0).Count; }, this);
  const auto response = Take(Money({70, 80}));
  ASSERT_EQ(response->Status, Statuses::Success) << log.Text();
  EXPECT_EQ(Count(Coins), Quantities{50});
  // Of 200 coins 150 are taken: the stack in the backpack is used up and counts as deleted, the
  // other is changed from 100 to 50.
  EXPECT_EQ(response->DeletedItemIds, std::vector{first});
  // The backpack has lost a child. The stash isn't listed, since the stack that lies directly in
  // it has changed merely its quantity.
  EXPECT_EQ(response->ChangedContainerIds, std::vector{backpack.Id()});
  ASSERT_EQ(response->ChangedItems.size(), 1u);
  EXPECT_EQ(response->ChangedItems[0].Item.Id, second);
  // There is one entry for each requested amount, not for each stack that was touched.
  EXPECT_EQ(response->TakenItems.size(), 2u);
  account.Events.ProcessEvents();
  EXPECT_EQ(spent, 150);
}

TEST_F(MarketAccountTest, TakesAllOrNothing) {
  items::Item& rations = Put(Ration, 8);
  const core::UniqueId rubbish = Put(Rubbish, 1).Id(), coins = Put(Coins, 100).Id();
  Put(Coins, 100);
  // The worn backpack and the goods, which were put into no container, both exist in the account
  // but lie outside the stash.
  const core::UniqueId worn = account.Equip(Backpack, items::EquipmentSlotType::Backpack).Id();
  const core::UniqueId goods = account.Items.Create(IdOf(Rubbish))->Id();
  // Checks the whole stash after each refusal, so the next case starts from the same state. Many
  // requests begin with the rubbish, which could be taken alone: an operation that removed it
  // before checking the rest would be noticed.
  const auto expectRefusal = [&](Request request, Statuses status) {
    const auto response = Take(std::move(request));
    EXPECT_EQ(response->Status, status) << log.Text();
    EXPECT_TRUE(response->DeletedItemIds.empty() && response->ChangedItems.empty() && response->TakenItems.empty());
    EXPECT_EQ(Count(Ration), Quantities{8});
    EXPECT_EQ(Count(Rubbish), Quantities{1});
    EXPECT_EQ(Count(Coins), (Quantities{100, 100}));
    EXPECT_TRUE(account.Items.Has(coins) && account.Items.Has(rubbish));
  };
  // Either amount could be paid from the 200 coins, but together they need 201.
  expectRefusal(Money({150, 51}), Statuses::NotEnoughResources);
  expectRefusal(Things({rubbish, rations.Id()}, {1, 9}), Statuses::CanNotRemoveItem);
  // Naming the same single item twice asks for two units of it.
  expectRefusal(Things({rubbish, rubbish}, {1, 1}), Statuses::CanNotRemoveItem);
  expectRefusal(Things({rubbish}, {2}), Statuses::CanNotRemoveItem);
  // A count of zero spoils the request, although 3 of the 8 rations could be taken.
  expectRefusal(Things({rations.Id(), rations.Id()}, {3, 0}), Statuses::CanNotRemoveItem);
  expectRefusal(Things({rubbish, worn}, {1, 1}), Statuses::CanNotRemoveItem);
  expectRefusal(Things({rubbish, goods}, {1, 1}), Statuses::CanNotRemoveItem);
  expectRefusal(Things({rubbish, account.StashItem->Id()}, {1, 1}), Statuses::CanNotRemoveItem);
  expectRefusal(Things({rubbish}, {}), Statuses::UnknownError);
  Request both = Things({rubbish, rations.Id()}, {1, 3});
  both.Resources = Money({201}).Resources;
  expectRefusal(both, Statuses::NotEnoughResources);

  // One coin less than in the refused request, which is exactly what the stash has. The rubbish
  // and both stacks of coins are deleted, while the rations shrink from 8 to 5.
  both.Resources = Money({200}).Resources;
  const auto response = Take(both);
  ASSERT_EQ(response->Status, Statuses::Success) << log.Text();
  EXPECT_EQ(Count(Ration), Quantities{5});
  EXPECT_TRUE(Count(Rubbish).empty() && Count(Coins).empty());
  EXPECT_EQ(response->DeletedItemIds.size(), 3u);
  EXPECT_EQ(response->TakenItems.size(), 3u);
}

// The client has the same items, and learns from the answer which were taken.
TEST_F(MarketAccountTest, ClientRemovesPaidItems) {
  const core::UniqueId rations = Put(Ration, 8).Id(), rubbish = Put(Rubbish, 1).Id(), coins = Put(Coins, 100).Id();
  TestAccount client;
  // The copy goes through a dto, which keeps the ids. Without equal ids the client couldn't find
  // the items that the answer names.
  items::ItemsContainerFactory::ApplyChanges(
      client.Items, *client.StashItem->Container(),
      items::ItemsContainerFactory::CreateDtoFrom(*account.StashItem->Container()));
  const std::shared_ptr<AccountContext> clientContext = client.MakeContext(false);
  const auto clientOperations = ItemsOperationContextFactory::Create(*clientContext, TestDesignData::Get());
  std::vector<std::string> events;
  // The event type can't be deduced from the arguments, hence the calls through operator()<...>
  // below.
  const auto listen = [&]<class Event>(const char* name) {
    client.Events.Subscribe<Event>([&events, name](const Event&) { events.push_back(name); }, this);
  };
  listen.operator()<items::CurrencySpentEventArgs>("spent");
  listen.operator()<RequestMailboxRefreshEventArgs>("mailbox");
  listen.operator()<core::AccountBalanceChangedEventArgs>("balance");

  Request request = Things({rubbish, rations}, {1, 3});
  request.Resources = Money({40}).Resources;
  BuyLotItemOperationResponse response;
  // The taken items come from the real answer of the first account, whereas the spent currencies
  // have to be set separately.
  response.TakeFrom(*Take(request));
  response.SpentCurrencies = request.Resources;
  EXPECT_TRUE(response.ExecuteLocally(*clientOperations, nullptr)) << log.Text();
  client.Events.ProcessEvents();
  EXPECT_EQ(events, (std::vector<std::string>{"spent", "mailbox", "balance"}));
  const auto quantityOf = [&](const core::UniqueId& id) {
    return items::ItemUtils::GetQuantity(*client.Items.Find(id));
  };
  EXPECT_EQ(quantityOf(rations), 5);
  EXPECT_EQ(quantityOf(coins), 60);
  EXPECT_FALSE(client.Items.Has(rubbish));
  // A refusal changes no items, and isn't an error of the client.
  BuyLotItemOperationResponse refusal;
  refusal.Status = BuyLotItemOperationResponse::Statuses::AlreadyBought;
  EXPECT_TRUE(refusal.ExecuteLocally(*clientOperations, nullptr));
  // Replays the same answer. The rubbish was already removed the first time, so the changes can't
  // be applied again.
  EXPECT_FALSE(response.ExecuteLocally(*clientOperations, nullptr))
      << "the items are gone, so client and meta side differ";
}

}  // namespace meta::market
