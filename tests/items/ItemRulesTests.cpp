/*
 * Checks the rules that items, containers and account data follow on their own, mostly on items
 * built by MakeItem and MakeBag without a manager. The container tests trace exact cells, because
 * the result depends on the order in which places and nested containers are tried. Other tests
 * cover stacks, weight, wear and counters, and the last ones read design data to see which values
 * fall back to defaults. The tests share no items; the type registry is the one thing they have in
 * common, and it is filled before JSON that needs it is read.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/serial/Json.h"
#include "engine/testing/LogCapture.h"
#include "items/account/AccountComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerSizeCalculator.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/ItemUtils.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Ids = std::vector<core::UniqueId>;

}  // namespace

TEST(ItemsContainerUtils, LooksIntoTheContainersDirectlyInside) {
  const ItemPtr backpack = MakeBag(2, 2),
                pouch = MakeItem({.Size = {2, 1}}, SimpleContainerComponent({.Size = {2, 1}}));
  const ItemPtr box = MakeItem({}, SimpleContainerComponent({.Size = {1, 1}}));
  // The box was added first, but the pouch has the first place, and only places count.
  ASSERT_TRUE(backpack->Container()->AddItem(*box, {0, 1}));
  // Now four cells are free: {1, 1} in the backpack, two in the pouch and one in the box.
  ASSERT_TRUE(backpack->Container()->AddItem(*pouch, {0, 0}));
  const std::vector<ItemPtr> stones = {MakeItem(1, 1), MakeItem(1, 1), MakeItem(1, 1), MakeItem(1, 1)};
  std::vector<Item*> list;
  for (const ItemPtr& stone : stones) list.push_back(stone.get());

  Ids ids;
  EXPECT_FALSE(ItemsContainerUtils::CanAddItemsInNestedContainer(*backpack->Container(), list, ids, false));
  // With false as the last argument only three of the four stones find room. Their ids are
  // reported even though the call as a whole fails.
  EXPECT_EQ(ids.size(), 3u);
  EXPECT_TRUE(
      ItemsContainerUtils::CanAddItemsInNestedContainer(*backpack->Container(), std::span(list).first(3), ids, false));
  // An empty list gives false, not a trivial success.
  EXPECT_FALSE(ItemsContainerUtils::CanAddItemsInNestedContainer(*backpack->Container(), {}, ids, false));

  using ItemsContainerUtils::AddItemInNestedContainer;
  // With true the pouch is chosen although the backpack has a free cell. Without it, the next
  // stone takes that cell, and the third goes to the pouch again because the backpack is full.
  EXPECT_EQ(AddItemInNestedContainer(*backpack->Container(), *stones[0], true), pouch->Id());
  EXPECT_EQ(AddItemInNestedContainer(*backpack->Container(), *stones[1]), backpack->Id());
  EXPECT_EQ(AddItemInNestedContainer(*backpack->Container(), *stones[2]), pouch->Id());
  // Only asks for a place and does not add the stone. Backpack and pouch are full by now, which
  // leaves the box.
  const auto check = ItemsContainerUtils::AddItemCheckInNestedContainer(*backpack->Container(), *stones[3]);
  ASSERT_TRUE(check);
  EXPECT_EQ(check->ContainerId, box->Id());
  EXPECT_FALSE(AddItemInNestedContainer(*backpack->Container(), *MakeItem(2, 2)));
}

TEST(ItemsContainerUtils, RoomIsWhereDeliveriesGo) {
  struct {
    ItemsFilterPtr ownFilter;  // filter of the stash's own grid; the second case admits only pages
    // The page covers one cell, so 7 are free around it and 4 inside. Without a filter, the two
    // long items fill three cells of each row, the 1x2 and the 2x1 stand side by side in the page,
    // the 2x2 finds no room, and the 1x1 gets the last cell: five fit. With the filter only the
    // page is left, and the two small items fill it.
    size_t fitting;
  } const cases[] = {{nullptr, 5}, {std::make_shared<MassFilter>(20.0f), 2}};
  for (const auto& test : cases) {
    const ItemPtr stash = MakeItem({}, SimpleContainerComponent({.Size = {4, 2}, .ItemsFilter = test.ownFilter}));
    const ItemPtr page = MakeItem({.Mass = 20.0f}, SimpleContainerComponent({.Size = {2, 2}}));
    ASSERT_TRUE(stash->Container()->AddItem(*page));
    const std::vector<ItemPtr> delivery = {MakeItem(1, 3), MakeItem(3, 1), MakeItem(1, 2),
                                           MakeItem(2, 1), MakeItem(2, 2), MakeItem(1, 1)};
    std::vector<Item*> list;
    for (const ItemPtr& item : delivery) list.push_back(item.get());

    // The list starts with an unrelated id to show that HasRoomFor replaces old contents instead
    // of appending.
    Ids expected, ids = {page->Id()};
    // Has to run before the loop below, which really adds the items. The prediction and the real
    // additions must name the same items.
    EXPECT_FALSE(ItemsContainerUtils::HasRoomFor(*stash->Container(), list, ids));
    for (const ItemPtr& item : delivery)
      if (ItemsContainerUtils::AddItemInNestedContainer(*stash->Container(), *item)) expected.push_back(item->Id());
    EXPECT_TRUE(std::ranges::is_permutation(ids, expected));
    EXPECT_EQ(ids.size(), test.fitting);
  }
}

TEST(ItemsContainerUtils, AShopCartGrowsByRows) {
  const ItemPtr cart = MakeBag(3, 1), wide = MakeItem(2, 1), tall = MakeItem(1, 2);
  ASSERT_TRUE(cart->Container()->AddItem(*wide));
  ASSERT_TRUE(ItemsContainerUtils::AddItemIntoContainerAndExpandIfNecessary(*cart->Container(), *tall));
  // The tall item needs just one more row, but the container grows by ten at once: 1 + 10.
  EXPECT_EQ(cart->Container()->Height(), 11);
  EXPECT_EQ(cart->Container()->GetItemPosition(*tall), (Cell{2, 0}));
}

TEST(ItemsContainerSizeCalculator, AddsRowsAsNeeded) {
  LogCapture log;
  ItemsContainerSizeCalculator calculator;
  // Sets a fixed width of 4 columns; only the height can grow.
  calculator.InitializeFrom(4);
  const ItemPtr square = MakeItem(2, 2), second = MakeItem(2, 2), row = MakeItem(4, 1), tall = MakeItem(1, 12);
  EXPECT_EQ(calculator.AddItem(*square, true), (Cell{0, 0}));
  EXPECT_EQ(calculator.AddItem(*second, true), (Cell{2, 0}));
  EXPECT_EQ(calculator.AddItem(*row, true), (Cell{0, 2}));
  // Counts the rows in use, not the spare ones: two for the squares and one for the long item.
  EXPECT_EQ(calculator.FindMinimalContainerDimensions(), (ItemSize{4, 3}));
  // More rows can't help an item that is wider than the grid, so it gets no cell and an error is
  // logged.
  EXPECT_EQ(calculator.AddItem(*MakeItem(5, 1), true), Cell::None);
  EXPECT_EQ(log.Count(LogLevel::Error, "Item width 5 is larger then container setup 4"), 1) << log.Text();
  // Removal goes by cell and size, not by item, so both must match what was placed there.
  calculator.RemoveItem({0, 2}, row->Size());
  EXPECT_EQ(calculator.AddItem(*tall, true), (Cell{0, 2}));
  // From row 2 the tall item reaches row 13, so 14 rows would do. The height also includes spare
  // rows.
  EXPECT_EQ(calculator.Height(), 22);
  EXPECT_EQ(calculator.FindItemCell(second->Id()), (Cell{2, 0}));
}

TEST(ItemUtils, TakesOnlySoManyOffAStack) {
  struct Case {
    int32_t count, removed, left;
  };
  // Zero and negative counts remove nothing, and a count above the quantity is cut down to it: 9
  // of 5 removes 5.
  for (const Case& c : {Case{-5, 0, 5}, Case{0, 0, 5}, Case{3, 3, 2}, Case{5, 5, 0}, Case{9, 5, 0}}) {
    const ItemPtr bag = MakeBag(1, 1), stack = MakeItem({}, StackableComponent({.StackCapacity = 10}));
    stack->GetComponent<StackableComponent>()->SetQuantity(5);
    ASSERT_TRUE(bag->Container()->AddItem(*stack));
    // Takes the whole stack out of the bag. It comes into play when nothing would be left, so a
    // stack is never kept in its container with a quantity of zero.
    auto takeOut = [&] { return bag->Container()->RemoveItem(*stack) != nullptr; };
    EXPECT_EQ(ItemUtils::RemoveItem(*stack, c.count, takeOut), c.removed);
    EXPECT_EQ(stack->HasParent(), c.left > 0) << c.count;
    // A stack that was taken out whole keeps its old quantity of 5.
    EXPECT_EQ(ItemUtils::GetQuantity(*stack), c.left > 0 ? c.left : 5) << c.count;
  }
}

TEST(ItemUtils, ContainerWeightIncludesItsContents) {
  const ItemPtr backpack = MakeItem({.Mass = 1}, SimpleContainerComponent({.Size = {2, 2}}));
  const ItemPtr stack = MakeItem({.Mass = 0.5f}, StackableComponent({.StackCapacity = 10})),
                stone = MakeItem({.Mass = 2});
  stack->GetComponent<StackableComponent>()->SetQuantity(10);
  ASSERT_TRUE(backpack->Container()->AddItem(*stack));
  ASSERT_TRUE(backpack->Container()->AddItem(*stone));
  // The mass of a stack counts once per piece: 1 + 10 * 0.5 + 2 = 8.
  EXPECT_EQ(ItemUtils::CalculateWeight(*backpack), 8);
}

TEST(ItemUtils, WornItemsLosePerfectCondition) {
  const ItemPtr backpack = MakeItem({}, ConditionComponent(), SimpleContainerComponent({.Size = {1, 1}}));
  const ItemPtr plate = MakeItem({}, ConditionComponent());
  auto* condition = plate->GetComponent<ConditionComponent>();
  ASSERT_TRUE(backpack->Container()->AddItem(*plate));
  // The call goes to the backpack but must reach the plate inside. A value of 5 is lowered to 4,
  // while 2 is already below that and stays.
  for (const float value : {5.0f, 2.0f}) {
    condition->SetValue(value);
    ItemUtils::WearOffPerfectCondition(*backpack);
    EXPECT_EQ(condition->Value(), std::min(value, 4.0f));
  }
}

TEST(AccountCounters, OldSavesAreSortedIntoSets) {
  const engine::JsonOptions json = engine::JsonOptions::Meta();
  // Both kinds of counter set must be registered before the JSON round trip below, or their type
  // names can't be resolved.
  engine::TypeRegistry::Shared().Add<DefaultAccountCounters, PermanentAccountCounters>();
  auto counters = engine::FromJson<AccountCounters>(R"({"All": {"SessionNumber": 5, "FoundersPackLevel": 2}})", json);
  // The old form has a single "All" list. Afterwards FoundersPackLevel can be read from the
  // permanent set, and it also remains in the default one, as the last check shows.
  counters.MigrateData();
  EXPECT_EQ(counters.GetValue<PermanentAccountCounters>(CounterType::FoundersPackLevel), 2);
  EXPECT_EQ(counters.GetValue(CounterType::SessionNumber), 5);

  counters.AddToValue<PermanentAccountCounters>(CounterType::KilledEntities, 3);
  // Each set counts for itself, so adding to the permanent set leaves the default one at 0.
  EXPECT_EQ(counters.GetValue(CounterType::KilledEntities), 0);
  AccountCounters copy = engine::FromJson<AccountCounters>(engine::ToJson(counters, json), json);
  copy.AddToValue(CounterType::FoundersPackLevel, 1);
  EXPECT_EQ(copy.GetValue<PermanentAccountCounters>(CounterType::KilledEntities), 3);
  // The copy went through JSON and shares nothing with the original, so its extra count does not
  // show up here.
  EXPECT_EQ(counters.GetValue(CounterType::FoundersPackLevel), 2);
}

TEST(ItemUtils, AnAccountWithoutCountersHasCountedNothing) {
  const ItemPtr item = MakeItem({}, AccountComponent());
  AccountCounters counters;
  counters.SetValue(CounterType::SessionNumber, 4);
  const auto* component = item->GetComponent<AccountComponent>();
  ASSERT_TRUE(ItemUtils::UpdateFakeAccountItem(*item, {.AccountLevel = 7, .Counters = &counters}));
  EXPECT_EQ(component->Counters.GetValue(CounterType::SessionNumber), 4);
  EXPECT_EQ(component->Counters.GetValue(CounterType::SessionSurvivedCount), 0);
  ASSERT_TRUE(ItemUtils::UpdateFakeAccountItem(*item, {.AccountLevel = 7}));
  // The second update passes no counters and must not keep those of the first. SessionNumber then
  // reads -1, not 0 like an ordinary counter that was not set.
  EXPECT_EQ(component->Counters.GetValue(CounterType::SessionNumber), -1);
}

TEST(LetterDescription, UnknownTextsCountAsEmpty) {
  LetterDescription letter;
  letter.From = nullptr;
  EXPECT_TRUE(letter.IsEmpty());
  // The text object is newly made and was given no content, but its presence alone makes the
  // letter count as filled.
  letter.Message = std::make_shared<StringRewardText>();
  EXPECT_FALSE(letter.IsEmpty());
}

TEST(ArmorComponent, MayKeepItsClass) {
  // A missing value gives 1, while an explicit 0 is kept. The overweight settings below treat 0
  // differently.
  for (const auto& [data, threshold] : {std::pair("{}", 1), {R"({"DecreaseArmorClassThreshold": 0})", 0}})
    EXPECT_EQ(ArmorComponent(engine::FromJson<ArmorComponentData>(data, engine::JsonOptions::Design()))
                  .DecreaseArmorClassThreshold(),
              threshold);
}

TEST(GameplayConstants, MissingAndZeroValuesKeepDefaults) {
  engine::TypeRegistry::Shared().Add<LocalizedReferenceRewardText, EmptyRewardText>();
  const auto constants = engine::FromJson<GameplayConstantsData>(
      R"({"OverweightSettings": {"HeavyOverweightPercentage": 0, "LightOverweightPercentage": 1.5},
          "AISettings": {"SoundLevelsSettings": {"Loud": 80}}})",
      engine::JsonOptions::Design());
  // Here 0 counts as not set, so the default stays in place, while 1.5 is taken over.
  EXPECT_EQ(constants.OverweightSettings.HeavyOverweightPercentage, 1.8f);
  EXPECT_EQ(constants.OverweightSettings.LightOverweightPercentage, 1.5f);
  EXPECT_EQ(constants.AISettings.SoundLevelsSettings.At(AiSoundLevel::Loud), 80);
  // The JSON has no shop settings at all, so even nested objects must come with their defaults.
  EXPECT_EQ(constants.ShopSettings.LetterDescription.ExpiresAfterSending, 604800);

  FallingDamageData falls;
  falls.FallingDamageFromHeight = {{.FallingHeightRange = {3, 5}}, {.FallingHeightRange = {7, 9}}};
  // A height picks the last range whose start it has reached. So 6 in the gap still uses the first
  // range, 50 uses the second, and 2 lies below both and gives null, marked by -1. The result
  // points into the list itself, which is why addresses are compared.
  for (const auto& [height, place] : {std::pair(2.0f, -1), {4.0f, 0}, {6.0f, 0}, {7.0f, 1}, {50.0f, 1}})
    EXPECT_EQ(falls.GetFallingDamageSettingsByHeight(height),
              place < 0 ? nullptr : &falls.FallingDamageFromHeight[static_cast<size_t>(place)])
        << height;

  using Status = BodyPartHealthVisualizationSettingsData::Status;
  const BodyPartHealthVisualizationSettingsData health{99, 60, 30, {}};
  // A value equal to a threshold falls into the lower status: exactly 99 is no longer Perfect, and
  // 60 is already Damaged. Zero has a status of its own below Critical.
  for (const auto& [percent, status] : {std::pair(100.0f, Status::Perfect),
                                        {99.0f, Status::Normal},
                                        {60.0f, Status::Damaged},
                                        {30.0f, Status::Critical},
                                        {0.0f, Status::Destroyed}})
    EXPECT_EQ(health.GetHealthVisualizationStatus(percent), status) << percent;
}

}  // namespace items
