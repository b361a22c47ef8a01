/*
 * Checks crafting on two accounts, the meta side and a client, that hold the same items. A request
 * is executed on the meta side, its response is executed on the client, and then the two stashes
 * and the first bench must agree. An item that a request names must be in both stashes under one
 * id beforehand. The steps below the requests, consuming ingredients and handing out results, are
 * also called directly, on the meta side alone. Time passes only where a test ticks the meta side,
 * so the client learns of progress through responses.
 */
#include <set>
#include <string>

#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/crafting/CraftProcesses.h"
#include "meta/crafting/CraftResultTaker.h"
#include "meta/crafting/ResourcesConsumer.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/payments/PaymentServices.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::CounterType;
using items::Item;
using items::ItemAsResource;

const engine::Logger kLog = engine::Logger::Get("CraftingTest");

// The account of the meta side, or of a client with the same stash.
struct Side : TestAccount {
  // The next two members are built from this one, and Operations keeps a raw pointer to Payments,
  // so the order of the three matters.
  std::shared_ptr<AccountContext> Context = MakeContext();
  std::shared_ptr<IPaymentService> Payments = MetaPaymentServiceFactory::Create(*Context);
  std::shared_ptr<items::ItemsOperationContext> Operations =
      ItemsOperationContextFactory::Create(*Context, TestDesignData::Get(), {.PaymentService = Payments.get()});
  // Bench() takes the first bench without looking at the size, so the benches have to exist before
  // a test uses it.
  Side() { Context->InitializeCraftBenches({}); }

  // The id can be given so that the second side gets the same item as the first. The quantity is
  // ignored for items that don't stack.
  Item& Put(TestTemplate itemTemplate, int32_t quantity = 1, const core::UniqueId& id = core::UniqueId::New()) {
    Item& item = *Items.Create(id, IdOf(itemTemplate));
    if (auto* stack = item.GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    EXPECT_TRUE(StashItem->Container()->AddItem(item));
    return item;
  }
  CraftBenchDto& Bench() { return Context->CraftBenches()[0]; }
  // The items in the stash, by their cells.
  std::set<std::string> Describe() const {
    // A line such as "1,0: 08 x 3" holds the cell, the last two digits of the template id and the
    // quantity. Item ids are left out, and equal lines count once because this is a set.
    std::set<std::string> items;
    for (const Item& item : StashItem->Container()->GetItems(true)) {
      // The cell is asked from the item's own parent, not from the stash, so it also fits an item
      // that lies in another container.
      const items::Cell at = item.Parent()->Container()->GetItemPosition(item);
      items.insert(std::to_string(at.I) + "," + std::to_string(at.J) + ": " + item.TemplateId().ToString().substr(34) +
                   " x " + std::to_string(items::ItemUtils::GetQuantity(item)));
    }
    return items;
  }
};

class CraftingTest : public testing::Test {
 protected:
  // Gives the removed and changed items, or nothing if the ingredients are refused. It works on
  // the meta side only, so the two stashes may differ afterwards.
  std::optional<InventoryDelta> Consume(std::vector<ItemAsResource> inputs, std::vector<core::UniqueId> selected,
                                        int32_t multiplier = 1, std::vector<ItemAsResource> outputs = {}) {
    return ResourcesConsumer::TryToConsume({inputs, outputs, multiplier, selected}, meta.Account, *meta.Operations,
                                           kLog);
  }
  // Executes the request on the meta side, and its answer on the client.
  template <class Request>
  bool Execute(Request request) {
    items::ItemOperationPtr response;
    // The branch is chosen at compile time, because a request offers either the asynchronous or
    // the direct method and the other call wouldn't compile.
    if constexpr (std::is_base_of_v<items::IExecuteAuthoritativeAsync, Request>)
      response = request.ExecuteAuthoritativeAsync(*meta.Operations, nullptr).Result();
    else
      response = request.ExecuteAuthoritative(*meta.Operations, nullptr);
    // After a refusal the client is left alone and nothing is compared. A test that cares about
    // the state after a refusal has to check it itself.
    if (items::IsRefusal(response.get())) return false;
    EXPECT_TRUE(response->ExecuteLocally(*client.Operations, nullptr));
    EXPECT_EQ(client.Describe(), meta.Describe());
    EXPECT_EQ(client.Bench().Status, meta.Bench().Status);
    return true;
  }
  void PutOnBothSides(TestTemplate itemTemplate, int32_t quantity) {
    // Each call overwrites `selectedId`, so the item put last is the one that a request selects.
    // An earlier id has to be copied before the next call.
    selectedId = meta.Put(itemTemplate, quantity).Id();
    client.Put(itemTemplate, quantity, selectedId);
  }

  engine::LogCapture log;
  Side meta, client;
  core::UniqueId selectedId;
};

}  // namespace

TEST_F(CraftingTest, ConsumesSelectedItemsInOrder) {
  Item& few = meta.Put(Heirloom, 4);
  Item& many = meta.Put(Heirloom, 10);
  // This backpack is worn and not in the stash, which shows that equipped items can be ingredients
  // too. Describe() doesn't cover it, so the loadout is checked separately.
  Item& worn = meta.Equip(Backpack, items::EquipmentSlotType::Backpack);
  const auto before = meta.Describe();

  // The last ingredient is missing, so all items return to their cells.
  EXPECT_FALSE(
      Consume({{IdOf(Heirloom), 6}, {IdOf(Backpack), 1}, {IdOf(Rubbish), 1}}, {few.Id(), many.Id(), worn.Id()}));
  EXPECT_EQ(meta.Describe(), before);
  EXPECT_TRUE(meta.Loadout.IsEquipped(worn));

  // Six heirlooms take all 4 of `few` and then 2 of `many`, which keeps 8. The emptied stack and
  // the backpack are the two removed items.
  const auto cost = Consume({{IdOf(Heirloom), 6}, {IdOf(Backpack), 1}}, {few.Id(), many.Id(), worn.Id()});
  ASSERT_TRUE(cost);
  ASSERT_EQ(cost->RemovedItems.size(), 2u);
  // `few` is still read after it has left the account's items, while `cost` keeps a pointer to it.
  EXPECT_EQ(cost->RemovedItems[0].get(), &few);
  EXPECT_EQ(cost->ChangedItems, std::vector{&many});
  EXPECT_EQ(items::ItemUtils::GetQuantity(many), 8);
  EXPECT_FALSE(meta.Items.Has(few.Id()));
  EXPECT_FALSE(meta.Loadout.IsEquipped(worn));
}

TEST_F(CraftingTest, RefusesUnusableIngredients) {
  const core::UniqueId stack = meta.Put(Heirloom, 4).Id();
  Item& full = meta.Put(Backpack);
  // A container with something inside can't be an ingredient, or its content would be lost with
  // it.
  full.Container()->AddItem(*meta.Items.Create(IdOf(Rubbish)));
  Item& magazine = meta.Put(Magazine);
  const core::UniqueId rubbish = meta.Put(Rubbish).Id();
  // This item belongs to the account but lies in no container, so it can't be used up.
  const core::UniqueId somewhere = meta.Items.Create(IdOf(Rubbish))->Id();
  // The tracking id is what makes an item count as bought.
  const auto buy = [&] {
    Item& bought = meta.Put(SafeStash);
    bought.GetComponent<items::TrackingComponent>()->SetTrackingId(core::UniqueId::New());
    return bought.Id();
  };
  const core::UniqueId bought = buy();
  const auto before = meta.Describe();
  const ItemAsResource one{IdOf(Heirloom), 1};

  // The stack holds 4 units, so multipliers 0 and 5 lie just outside the usable range, while 4
  // works at the end of the test.
  EXPECT_FALSE(Consume({one}, {stack}, 0));
  EXPECT_FALSE(Consume({one}, {stack}, 5));
  EXPECT_FALSE(Consume({one, one}, {stack}, 2));  // only recipes with single units can be made several times
  EXPECT_FALSE(Consume({one}, {core::UniqueId::New()}));
  EXPECT_FALSE(Consume({{IdOf(Rubbish), 1}}, {somewhere}));
  // Naming one item twice must not count it as two.
  EXPECT_FALSE(Consume({{IdOf(Rubbish), 2}}, {rubbish, rubbish}));
  EXPECT_FALSE(Consume({{IdOf(Backpack), 1}}, {full.Id()}));
  Item& cartridges = *meta.Items.Create(IdOf(Cartridges));
  ASSERT_TRUE(magazine.GetComponent<items::MagazineComponent>()->Load(cartridges));
  EXPECT_FALSE(Consume({{IdOf(Magazine), 1}}, {magazine.Id()}));
  // With its cartridges gone the same magazine becomes usable, as the last check shows.
  magazine.GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(0);
  // A bought item can only become a single item, which remembers the purchase.
  EXPECT_FALSE(Consume({{IdOf(SafeStash), 1}}, {bought}, 1, {{IdOf(Rubbish), 1}}));
  EXPECT_FALSE(Consume({{IdOf(SafeStash), 1}}, {bought}, 1, {{IdOf(Backpack), 2}}));
  EXPECT_EQ(meta.Describe(), before);
  // Two purchases can't be remembered by one result. This comes after the comparison with `before`
  // because buy() puts another item into the stash. The refusal must leave `bought` in place for
  // the next line.
  EXPECT_FALSE(Consume({{IdOf(SafeStash), 2}}, {bought, buy()}, 1, {{IdOf(Backpack), 1}}));
  EXPECT_TRUE(Consume({{IdOf(SafeStash), 1}}, {bought}, 1, {{IdOf(Backpack), 1}}));
  EXPECT_TRUE(Consume({one}, {stack}, 4));
  EXPECT_TRUE(Consume({{IdOf(Magazine), 1}}, {magazine.Id()}));
}

TEST_F(CraftingTest, CraftsAndPaysForHaste) {
  // The coins go in first so that `selectedId` ends up naming the heirlooms.
  PutOnBothSides(Coins, 30);
  PutOnBothSides(Heirloom, 4);
  const auto start = [&](int32_t count) {
    return Execute(StartCraftOperationRequest(TestRecipe(0), {selectedId}, count));
  };
  // Only 4 heirlooms are there, so five crafts are refused and three are possible further down.
  EXPECT_FALSE(start(5));
  EXPECT_FALSE(Execute(StartCraftOperationRequest(TestRecipe(1), {selectedId}, 1)));  // this recipe is locked
  EXPECT_FALSE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));
  // There is nothing to boost before a craft has started.
  EXPECT_FALSE(Execute(BoostCraftRecipeOperationRequest(TestRecipe(0))));

  // Three units at 30 seconds each give the 90 seconds that the client must see. The bench is busy
  // from here, so another start is refused.
  EXPECT_TRUE(start(3));
  EXPECT_FALSE(start(1));
  EXPECT_EQ(client.Bench().DurationLeft, 90);
  // One second is missing, which is enough to keep the result back.
  meta.Context->Tick(89, {});
  EXPECT_FALSE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));
  meta.Context->Tick(1, {});
  // The finished bench is listed until its result is taken.
  EXPECT_EQ(GetCraftBenchesOperationRequest::ExecuteAuthoritativeInternal(*meta.Context).size(), 1u);
  EXPECT_TRUE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));  // gives stacks of 40 and 35 cartridges
  EXPECT_TRUE(GetCraftBenchesOperationRequest::ExecuteAuthoritativeInternal(*meta.Context).empty());
  // Nothing was boosted yet, so the 30 coins are untouched, and one of the 4 heirlooms is left.
  // The 75 cartridges are split because a stack holds 40 at most.
  EXPECT_EQ(meta.Describe(), (std::set<std::string>{"0,0: 17 x 30", "1,0: 08 x 1", "2,0: 16 x 40", "3,0: 16 x 35"}));

  // A recipe can't be boosted a third time on the same day.
  PutOnBothSides(Heirloom, 3);
  for (const bool hasPrice : {true, true, false}) {
    EXPECT_TRUE(start(1));
    EXPECT_EQ(Execute(BoostCraftRecipeOperationRequest(TestRecipe(0))), hasPrice);
    // The third craft isn't boosted and needs its full 30 seconds before the result can be taken.
    meta.Context->Tick(30, {});
    EXPECT_FALSE(Execute(BoostCraftRecipeOperationRequest(TestRecipe(0)))) << "a finished craft can't be boosted";
    EXPECT_TRUE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));
  }
  // The refused third boost isn't counted, and the client's counter follows through the responses.
  EXPECT_EQ(client.Account.GetCounters().GetValue(CounterType::CraftDailyBoostStreak), 2);
}

TEST_F(CraftingTest, StartsTheFirstCraftOfAnUnlockedRecipe) {
  // The recipe needs no selected items. Execute takes a copy, so the same request can be sent
  // again once the recipe is unlocked.
  const StartCraftOperationRequest request(TestRecipe(1), {}, 1);
  EXPECT_FALSE(Execute(request));
  // Only the meta side reaches level 3. The client has to accept the response although its own
  // account is still below that level.
  meta.Account.UpdateExperience({.Level = 3, .NextLevelExperienceGoal = 100});
  meta.Context->Tick(0, {});
  EXPECT_TRUE(Execute(request)) << log.Text();
}

TEST_F(CraftingTest, KeepsResultsWhileThereIsNoRoom) {
  // Fills the stash until an item no longer fits. That last item stays outside.
  while (auto item = meta.Items.Create(IdOf(Rubbish)))
    if (!meta.StashItem->Container()->AddItem(*item)) break;
  Item& last = *meta.StashItem->Container()->GetItemAtIndex(0);
  const auto before = meta.Describe();
  // Sets the state directly instead of crafting. Two units give 50 cartridges, which need a stack
  // of 40 and one of 10.
  meta.Bench().Status = CraftBenchStatus::Done;
  meta.Bench().StackableMultiplier = 2;
  EXPECT_FALSE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));
  meta.StashItem->Container()->RemoveItem(last);
  EXPECT_FALSE(Execute(TakeCraftResultOperationRequest(TestRecipe(0))));  // the result needs two cells
  EXPECT_EQ(meta.Bench().Status, CraftBenchStatus::Done);
  // Room for one stack isn't enough, and a stack placed before the failure must be taken out
  // again. If it stayed, this item would no longer fit into its cell.
  EXPECT_TRUE(meta.StashItem->Container()->AddItem(last));
  EXPECT_EQ(meta.Describe(), before);
}

TEST_F(CraftingTest, SingleResultKeepsItsPurchase) {
  items::TrackingComponent source(items::TrackingType::InAppPurchase, core::UniqueId::New());
  const std::vector<ItemAsResource> outputs{{IdOf(Backpack), 1}};
  // A single backpack inherits the tracking id of its source. Two backpacks can't both stand for
  // one purchase, so the first one must have a different id.
  for (const int32_t count : {1, 2}) {
    const auto crafted =
        CraftResultTaker::TryTakeAll({outputs, count, source}, *meta.StashItem->Container(), meta.Items, kLog);
    ASSERT_TRUE(crafted && crafted->size() == static_cast<size_t>(count));
    EXPECT_EQ((*crafted)[0]->GetComponent<items::TrackingComponent>()->TrackingId() == source.TrackingId(), count == 1);
  }
}

TEST_F(CraftingTest, LetsItemsCraft) {
  auto description = std::make_shared<CraftProcessDescription>();
  description->CraftDuration = 30;
  description->Inputs = {{IdOf(Heirloom), 1}};
  description->Outputs = {{IdOf(Cartridges), 25}};
  PutOnBothSides(Backpack, 1);
  StartCraftProcessRequest request;
  // Copied now, because the next PutOnBothSides replaces `selectedId` with the heirlooms.
  request.OwnerItemId = selectedId;
  request.StackableMultiplier = 2;
  PutOnBothSides(Heirloom, 5);
  request.SelectedItemIds = {selectedId};
  EXPECT_FALSE(Execute(request));  // the stash has no machine
  // The component isn't part of the template, so each side needs its own, added to the item with
  // the shared id.
  for (Side* side : {&meta, &client})
    side->Items.Find(request.OwnerItemId)
        ->AddComponent(std::make_unique<items::ProcessOwnerComponent>(
            items::ProcessOwnerComponentData{.ProcessDescriptions = {description}}));
  // There is one description, so index 1 is just past the end and must be refused without using up
  // ingredients.
  request.RecipeIndex = 1;
  EXPECT_FALSE(Execute(request));
  request.RecipeIndex = 0;
  EXPECT_TRUE(Execute(request));
  EXPECT_FALSE(Execute(request));  // the machine is busy
  // Two units took 2 of the 5 heirlooms. The machine in the first cell is the backpack.
  EXPECT_EQ(meta.Describe(), (std::set<std::string>{"0,0: 07 x 1", "1,0: 08 x 3"}));

  Item& machine = *meta.Items.Find(request.OwnerItemId);
  // Keeps the process alive, because taking the result clears it in the component and the
  // operation is still needed for the revert.
  const auto process = machine.GetComponent<items::ProcessOwnerComponent>()->Process;
  EXPECT_EQ(client.Items.Find(machine.Id())->GetComponent<items::ProcessOwnerComponent>()->Process->DurationLeft, 60);
  EXPECT_FALSE(items::IsRefusal(process->GetResultOperation->ExecuteAuthoritative(*meta.Operations, nullptr).get()));
  // The result goes into the machine itself: 50 cartridges as stacks of 40 and 10. Reverting must
  // remove both.
  EXPECT_EQ(machine.Container()->ItemsCount(), 2);
  EXPECT_FALSE(machine.GetComponent<items::ProcessOwnerComponent>()->Process);
  EXPECT_TRUE(process->GetResultOperation->RevertLocally(*meta.Operations, nullptr));
  EXPECT_EQ(machine.Container()->ItemsCount(), 0);
}

}  // namespace meta
