/*
 * Checks where containers put items, what they refuse, and how contents act on the item that holds
 * them, for plain grids, slot containers and grids split into pockets. Tests reach a container
 * through its item, add items by search or at a given cell, then compare positions, parents and
 * walks with values worked out by hand or by brute force. Containers work with references and raw
 * pointers while the tests own the items through ItemPtr, so a list of items has to stay alive
 * while its pointers are in use. Where a refusal must also be reported, a LogCapture is created
 * before the calls and its messages are counted afterwards.
 */
#include <random>

#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/testing/Allocations.h"
#include "engine/testing/LogCapture.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "items/model/StatusesComponent.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;
using Ids = std::vector<core::UniqueId>;

ItemsContainer& GridOf(const ItemPtr& item) {
  // A cast to a reference throws std::bad_cast if the item has another kind of container, so a
  // wrong setup ends the test at once.
  return dynamic_cast<ItemsContainer&>(*item->Container());
}

// Keeps the order of the list, which the comparisons with walks depend on. The pointers own
// nothing.
std::vector<Item*> Pointers(const std::vector<ItemPtr>& items) {
  std::vector<Item*> pointers;
  for (const ItemPtr& item : items) pointers.push_back(item.get());
  return pointers;
}

}  // namespace

TEST(ItemsContainer, TakesTheTopmostPlaceAndThereTheLeftmost) {
  const ItemPtr bag = MakeBag(4, 3);
  // In a bag 4 wide, two items of width 2 fill the top row at x = 0 and x = 2, so the third must
  // start row 1. Looking up the cell one to the right shows that an item covers its whole size,
  // not just its corner.
  for (const Cell cell : {Cell{0, 0}, Cell{2, 0}, Cell{0, 1}}) {
    const ItemPtr item = MakeItem(2, 1);
    ASSERT_TRUE(bag->Container()->AddItem(*item));
    EXPECT_EQ(bag->Container()->GetItemPosition(*item), cell);
    EXPECT_EQ(bag->Container()->GetItemAt(cell + Cell{1, 0}), item.get());
    EXPECT_EQ(item->Parent(), bag.get());
  }
}

TEST(ItemsContainer, TurnsItemsToFit) {
  // The rod of 3x1 is too long for a width of 2 and only fits turned, as 1x3. In an empty bag it
  // stands in column 0; with the pebble at (0, 0) that column has two free cells left, so it goes
  // to column 1. The log fits neither way, and the failed search must leave it unturned.
  for (const bool isTaken : {false, true}) {
    const ItemPtr bag = MakeBag(2, 3);
    const ItemPtr pebble = MakeItem(1, 1), rod = MakeItem(3, 1), log = MakeItem(4, 4);
    ASSERT_TRUE(!isTaken || bag->Container()->AddItem(*pebble));
    ASSERT_TRUE(bag->Container()->AddItem(*rod));
    EXPECT_TRUE(rod->IsRotated());
    EXPECT_EQ(bag->Container()->GetItemPosition(*rod), (Cell{isTaken ? 1 : 0, 0}));
    EXPECT_FALSE(bag->Container()->AddItem(*log));
    EXPECT_FALSE(log->IsRotated());
  }
}

// Containers remember free places between searches. The test compares them with a search of every cell.
TEST(ItemsContainer, FindsTheFirstPlaceAfterAnyHistory) {
  // The fixed seed repeats the same history in each run of a build, so the step printed by a
  // failed check can be reached again.
  std::mt19937 random(7);
  auto upTo = [&](int32_t n) { return static_cast<int32_t>(random() % static_cast<uint32_t>(n)); };
  const ItemPtr bag = MakeBag(7, 12);
  ItemsContainer& grid = GridOf(bag);
  std::vector<ItemPtr> held;
  for (int step = 0; step < 3000; ++step) {
    // About one step in a hundred adds a row, and half of those also a column until the width
    // reaches 9. Growing in the middle of the history checks that remembered places don't go stale
    // when the bounds change.
    if (upTo(100) == 0) grid.Expand(upTo(2) * (grid.Width() < 9 ? 1 : 0), 1);
    if (!held.empty() && upTo(2) == 0) {
      const auto out = held.begin() + upTo(static_cast<int32_t>(held.size()));
      ASSERT_EQ(grid.RemoveItem(**out), *out);
      // Erasing keeps the order of the remaining items, which the last comparison needs. It comes
      // after the removal because the iterator is still used there.
      held.erase(out);
      continue;
    }
    const ItemPtr item = MakeItem(1 + upTo(3), 1 + upTo(3));
    Cell expected = Cell::None;
    // The search by brute force runs before AddItem, while the grid is unchanged. It tries the
    // item as it is in every cell, row by row, and the swapped size only if that found nothing.
    // With a width of 7, cell 9 is column 2 of row 1.
    for (const ItemSize size : {item->Size(), item->Size().Swapped()})
      for (int32_t cell = 0; expected == Cell::None && cell < grid.CellsCount(); ++cell)
        if (const Cell at{cell % grid.Width(), cell / grid.Width()}; grid.CanFit(at, size)) expected = at;
    ASSERT_EQ(grid.AddItem(*item), expected != Cell::None) << step;
    if (expected == Cell::None) continue;
    ASSERT_EQ(grid.GetItemPosition(*item), expected) << step;
    held.push_back(item);
  }
  std::vector<Item*> walked = grid.GetItems(false).ToList();
  // A walk gives items in the order they were added, whatever cells they ended up in.
  EXPECT_EQ(walked, Pointers(held));
}

TEST(ItemsContainer, RefusesImpossiblePlacesAndParents) {
  LogCapture log;
  const ItemPtr backpack = MakeBag(4, 4), pouch = MakeBag(2, 1), stone = MakeItem(1, 1), other = MakeItem(2, 1);
  const ItemPtr rack = MakeItem({}, SlotItemsContainerComponent({.ContainerSlots = {{}, {}}}));
  ASSERT_TRUE(backpack->Container()->AddItem(*pouch));
  ASSERT_TRUE(backpack->Container()->AddItem(*rack));
  // No container takes an item that holds the container itself, at any depth.
  for (const ItemPtr& inside : {pouch, rack, backpack}) {
    // Both ways of adding are tried, at a fixed cell and by search, since each has to refuse the
    // loop by itself. The last round puts the backpack into itself.
    EXPECT_FALSE(inside->Container()->AddItem(*backpack, {0, 0}));
    EXPECT_FALSE(inside->Container()->AddItem(*backpack));
  }
  EXPECT_FALSE(pouch->Container()->AddItemCheck(*backpack));
  // A different item object with the same id is refused.
  EXPECT_FALSE(backpack->Container()->AddItem(*Item::CreateDefault(pouch->Id(), nullptr)));
  EXPECT_EQ(backpack->Container()->ItemsCount(), 2);

  // The upper bound is exclusive: a 4x4 grid ends before (4,4), so x = 5 is outside and is
  // reported. The next item starts inside at x = 3 but is 2 wide and would need column 4.
  EXPECT_FALSE(backpack->Container()->AddItem(*stone, {5, 0}));
  EXPECT_EQ(log.Count(LogLevel::Error, "Position (5, 0) must be inside bounds (0,0):(4,4)"), 1) << log.Text();
  EXPECT_FALSE(backpack->Container()->AddItem(*other, {3, 0}));
  ASSERT_TRUE(backpack->Container()->AddItem(*stone));
  // The pouch is still empty, so room is not the reason for the refusal. Adding doesn't move an
  // item out of its old container; it has to be removed there first.
  EXPECT_FALSE(pouch->Container()->AddItem(*stone));
  EXPECT_EQ(log.Count(LogLevel::Error, "already has a parent"), 1) << log.Text();
}

TEST(ItemsContainer, ChecksListsAsTheyWouldBeAdded) {
  const ItemPtr bag = MakeBag(2, 2);
  const std::vector<ItemPtr> items = {MakeItem(2, 1), MakeItem(2, 2), MakeItem(1, 1)};
  Ids ids;
  // The check goes on after an item that doesn't fit. The 2x1 item takes the top row, the 2x2 item
  // finds no room, and the 1x1 item still gets a cell in the second row, so the first and third
  // ids are returned. AddAllItems with the same list places nothing.
  EXPECT_FALSE(bag->Container()->CanAddItems(Pointers(items), ids, true));
  EXPECT_EQ(ids, (Ids{items[0]->Id(), items[2]->Id()}));
  EXPECT_FALSE(bag->Container()->AddAllItems(Pointers(items)));
  EXPECT_EQ(bag->Container()->ItemsCount(), 0);
  EXPECT_FALSE(bag->Container()->CanAddItems({}, ids, true));

  // If an item is refused because of the filter, the items added before it are taken out again.
  const ItemPtr picky =
      MakeItem({}, SimpleContainerComponent({.Size = {4, 4}, .ItemsFilter = std::make_shared<MassFilter>(0.0f)}));
  // The 4x4 grid has room for both items, so only the filter can refuse the second.
  const std::vector<ItemPtr> mixed = {MakeItem(1, 1), MakeItem({.Mass = 2})};
  EXPECT_FALSE(picky->Container()->AddAllItems(Pointers(mixed)));
  EXPECT_FALSE(mixed[0]->HasParent());
}

TEST(ItemsContainer, FindsPlacesForMovedAndExchangedItems) {
  const ItemPtr bag = MakeBag(3, 1);
  const ItemPtr held = MakeItem(2, 1), wide = MakeItem(3, 1);
  ASSERT_TRUE(bag->Container()->AddItem(*held));
  // For an item already inside, its own cells count as free but its present position is no answer.
  // The item covers x = 0 and 1, so the only other place is x = 1, which overlaps the old one.
  EXPECT_EQ(bag->Container()->AddItemCheck(*held), (ItemPlacement{{1, 0}, false}));
  EXPECT_FALSE(bag->Container()->AddItemCheck(*wide));
  // The second argument names an item that would leave in exchange. Without its two cells the row
  // of 3 is free for the wide item.
  EXPECT_EQ(bag->Container()->AddItemCheck(*wide, held.get()), (ItemPlacement{{0, 0}, false}));
}

TEST(ItemsContainer, ItemsOutliveTheContainer) {
  const ItemPtr stone = MakeItem(1, 1), sight = MakeItem(1, 1);
  // The bag is a temporary that dies at the end of this statement, while the stone lives on. Its
  // container must clear the stone's parent on the way out, or HasParent would look at a destroyed
  // item.
  ASSERT_TRUE(MakeBag(1, 1)->Container()->AddItem(*stone));
  ASSERT_TRUE(MakeItem({}, SlotItemsContainerComponent({.ContainerSlots = {{}}}))->Container()->AddItem(*sight));
  EXPECT_FALSE(stone->HasParent());
  EXPECT_FALSE(sight->HasParent());
}

TEST(ItemsEnumerator, GivesEachItemBeforeItsContents) {
  const ItemPtr stash = MakeBag(4, 4), backpack = MakeBag(2, 2), empty = MakeBag(1, 1);
  const ItemPtr x = MakeItem(1, 1), y = MakeItem(1, 1), z = MakeItem(1, 1);
  for (const ItemPtr& item : {backpack, empty, z}) ASSERT_TRUE(stash->Container()->AddItem(*item));
  for (const ItemPtr& item : {x, y}) ASSERT_TRUE(backpack->Container()->AddItem(*item));
  EXPECT_EQ(stash->Container()->GetItems(true).ToList(), Pointers({backpack, x, y, empty, z}));
  EXPECT_EQ(stash->Container()->GetItems(false).ToList(), Pointers({backpack, empty, z}));
  EXPECT_EQ(stash->Container()->FindItem(y->Id(), true), y.get());
  EXPECT_EQ(stash->Container()->FindItem(y->Id(), false), nullptr);
  EXPECT_TRUE(empty->Container()->GetItems(true).IsEmpty());

  int32_t count = 0;
  // The walk through nested contents must not allocate, so nothing but the loop stands between the
  // two counts. The sum of 5 comes from five items of width 1 and shows that the loop really
  // visited them.
  const size_t allocations = engine::AllocationCount();
  for (const Item& item : stash->Container()->GetItems(true)) count += item.Size().Width;
  EXPECT_EQ(engine::AllocationCount(), allocations);
  EXPECT_EQ(count, 5);
}

TEST(SlotItemsContainer, EachItemGoesToASlotOfItsKind) {
  LogCapture log;
  const auto magazines = std::make_shared<MassFilter>(1.0f), sights = std::make_shared<MassFilter>(2.0f);
  const ItemPtr rifle = MakeItem({}, SlotItemsContainerComponent({.ContainerSlots = {{magazines}, {sights}}}));
  auto& slots = dynamic_cast<SlotItemsContainer&>(*rifle->Container());
  const ItemPtr sight = MakeItem({.Mass = 2}), magazine = MakeItem({.Mass = 1}), second = MakeItem({.Mass = 1});
  // A slot has no orientation, so an item that arrives turned is set upright.
  sight->SetRotated(true);
  ASSERT_TRUE(slots.AddItem(*sight));
  EXPECT_FALSE(sight->IsRotated());
  // Slot n is cell (n, 0). A lookup in row 1 gives null without a bounds message, while adding
  // there is an error.
  EXPECT_EQ(slots.GetItemPosition(*sight), (Cell{1, 0}));
  EXPECT_EQ(slots.GetItemAt({1, 1}), nullptr);
  ASSERT_TRUE(slots.AddItem(*magazine));

  EXPECT_FALSE(slots.AddItem(*second));
  // The filter check asks only whether some slot takes this kind of item, not whether it is free.
  // The placement check also needs the slot empty, or the magazine named as the item to exchange.
  EXPECT_TRUE(slots.AddItemFilterCheck(*second));
  EXPECT_FALSE(slots.AddItemCheck(*second));
  EXPECT_EQ(slots.AddItemCheck(*second, magazine.get()), (ItemPlacement{{0, 0}, false}));
  EXPECT_FALSE(slots.AddItem(*second, {2, 0}));
  EXPECT_FALSE(slots.AddItem(*second, {0, 1}));
  EXPECT_EQ(log.Count(LogLevel::Error, "must be inside bounds (0,0):(2,1)"), 2) << log.Text();

  slots.RemoveAllItems();
  Ids ids;
  // The magazine takes slot 0 in the trial, so the second one is refused although slot 1 is still
  // empty: a filter for mass 2 doesn't take mass 1. The sight then gets slot 1.
  EXPECT_FALSE(slots.CanAddItems(Pointers({magazine, second, sight}), ids, false));
  EXPECT_EQ(ids, (Ids{magazine->Id(), sight->Id()}));
  EXPECT_TRUE(slots.AddAllItems({}));
}

TEST(SplittedItemsContainer, PocketsShareOneGrid) {
  // The pockets cover x = 0 to 1 and x = 3, which gives an outer size of 4x3 but only 4 + 3 = 7
  // cells. Column 2 belongs to no pocket, and an item can't reach below the first pocket, which
  // ends after row 1.
  const ItemPtr rig =
      MakeItem({}, SplittedContainerComponent({{.Size = {2, 2}}, {.Size = {1, 3}, .Position = {3, 0}}}));
  IItemsContainer& pockets = *rig->Container();
  EXPECT_EQ(pockets.Width(), 4);
  EXPECT_EQ(pockets.Height(), 3);
  EXPECT_EQ(pockets.CellsCount(), 7);
  EXPECT_FALSE(pockets.CanFit({2, 0}, {1, 1}));
  EXPECT_FALSE(pockets.CanFit({1, 1}, {1, 2}));

  const ItemPtr first = MakeItem(1, 1), second = MakeItem(1, 1), big = MakeItem(2, 2);
  ASSERT_TRUE(pockets.AddItem(*second, {3, 1}));
  ASSERT_TRUE(pockets.AddItem(*first));
  EXPECT_EQ(pockets.GetItemPosition(*second), (Cell{3, 1}));
  // Indices run pocket by pocket, not by time of adding: the later item lies in the first pocket
  // and has index 0. Positions are in coordinates of the whole grid, and the parent is the rig.
  EXPECT_EQ(pockets.GetItemAtIndex(1), second.get());
  EXPECT_EQ(second->Parent(), rig.get());
  EXPECT_FALSE(pockets.AddItemCheck(*big));
  ASSERT_TRUE(pockets.RemoveItem(*first));

  Ids ids;
  EXPECT_TRUE(pockets.CanAddItems(Pointers({big, first}), ids, false));
  EXPECT_TRUE(ids.empty());
  // The big item fills the first pocket and the small one takes a cell beside the item at (3, 1),
  // which leaves a single cell for the 2x1 item. The ids are filled only when the answer is false.
  EXPECT_FALSE(pockets.CanAddItems(Pointers({big, first, MakeItem(2, 1)}), ids, false));
  EXPECT_EQ(ids, (Ids{big->Id(), first->Id()}));
}

TEST(Item, GrowsInItsGridWithItsModules) {
  LogCapture log;
  const BaseComponentData rifleData{.Size = {1, 3}, .IsResizable = true, .MaxSize = {1, 4}};
  const ItemPtr stash = MakeBag(2, 4);
  const ItemPtr rifle = MakeItem(rifleData, SlotItemsContainerComponent({.ContainerSlots = {{}}}));
  const ItemPtr barrel = MakeItem({}, ParentResizeComponent({.Resize = {0, 2}})), stone = MakeItem(1, 1);
  ASSERT_TRUE(stash->Container()->AddItem(*rifle, {0, 1}));
  // The barrel asks for 3 + 2 = 5 cells of height, but the maximum is 4. From row 1 the rifle
  // would end below the grid of 4 rows, so it has to move up to row 0 to grow.
  ASSERT_TRUE(rifle->Container()->AddItem(*barrel));
  EXPECT_EQ(rifle->Size(), (ItemSize{1, 4}));
  EXPECT_EQ(stash->Container()->GetItemPosition(*rifle), (Cell{0, 0}));
  ASSERT_TRUE(rifle->Container()->RemoveItem(*barrel));
  EXPECT_EQ(rifle->Size(), (ItemSize{1, 3}));

  // Without room for the new size, the rifle keeps its cells and its size.
  ASSERT_TRUE(stash->Container()->AddItem(*stone, {0, 3}));
  // The module goes in even when its owner can't grow; the failed growth is only logged.
  ASSERT_TRUE(rifle->Container()->AddItem(*barrel));
  EXPECT_EQ(log.Count(LogLevel::Error, "doesn't have space for Item"), 1) << log.Text();
  EXPECT_EQ(rifle->Size(), (ItemSize{1, 3}));
  // The rifle must free the cells it really covers. If it went by the size it asked for, it would
  // also clear the stone's cell.
  ASSERT_TRUE(stash->Container()->RemoveItem(*rifle));
  EXPECT_EQ(stash->Container()->GetItemAt({0, 3}), stone.get());
}

TEST(Item, StatusesOfTheContentsShowAbove) {
  auto statuses = [](const ItemPtr& item) { return item->GetComponent<StatusesComponent>(); };
  const ItemPtr stash = MakeBag(4, 4), backpack = MakeBag(4, 4), stone = MakeItem(1, 1), gift = MakeItem(1, 1);
  for (const ItemPtr& item : {stash, backpack, stone}) statuses(item)->AddStatuses(ItemStatusId::Mint);
  statuses(gift)->AddStatuses(ItemStatusId::Free);
  ASSERT_TRUE(stash->Container()->AddItem(*backpack));
  ASSERT_TRUE(backpack->Container()->AddItem(*stone));
  EXPECT_EQ(statuses(stash)->CompositeStatuses(), ItemStatusId::Mint);
  ASSERT_TRUE(backpack->Container()->AddItem(*gift));
  // The composite status takes in contents two levels down, while the stash's own status stays as
  // it was.
  EXPECT_EQ(statuses(stash)->CompositeStatuses(), ItemStatusId::Free);
  EXPECT_EQ(statuses(stash)->SelfStatuses(), ItemStatusId::Mint);
  // A changed status of an item inside shows above only after the next change of the container.
  statuses(gift)->ReplaceStatuses(ItemStatusId::Mint);
  // Taking out the stone makes the containers above combine their statuses anew, and only then
  // does the gift's replaced status count.
  ASSERT_TRUE(backpack->Container()->RemoveItem(*stone));
  EXPECT_EQ(statuses(stash)->CompositeStatuses(), ItemStatusId::Mint);

  ItemUtils::SetStatusRecursively(*stash, ItemStatusId::FromMarket, StatusMode::Replace);
  EXPECT_EQ(statuses(gift)->SelfStatuses(), ItemStatusId::FromMarket);
}

}  // namespace items
