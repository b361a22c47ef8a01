/*
 * Checks that sorting a container gives the same, valid arrangement wherever it runs.
 * ItemsContainerSorter is tested for a fixed arrangement with its hash and for giving up on
 * layouts that it can't solve, ItemsContainerSimpleSorting for ties in a circle and for turning
 * items. Both describe an arrangement as a list of ItemInContainerInfo, which the tests compare
 * directly, through IsGoodArrangement or through the hash.
 */
#include <set>

#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/testing/LogCapture.h"
#include "items/components/DescriptiveComponents.h"
#include "items/sorting/ItemsContainerSorter.h"
#include "items/sorting/SimpleSorting.h"

namespace items {

namespace {

// Fixed ids make the order and the hash repeatable, which random ids would not. The text must be a
// valid id, because the parse result is dereferenced unchecked.
ItemPtr MakeItemWithId(std::string_view id, ItemSize size) {
  return Item::CreateDefault(*core::UniqueId::Parse(id),
                             std::make_unique<BaseComponent>(BaseComponentData{.Size = size}));
}

ItemsContainerSorter::Result Sort(const ItemPtr& container) {
  return ItemsContainerSorter::TrySortContainer(*container->Container(), SortingData::CreateDefault());
}

// Whether the arrangement has each item once, and no two items in a cell.
bool IsGoodArrangement(const IItemsContainer& container, std::span<const ItemInContainerInfo> items) {
  std::set<const Item*> seen;
  std::set<std::pair<int32_t, int32_t>> taken;
  for (const ItemInContainerInfo& info : items) {
    if (!seen.insert(info.Item).second) return false;
    // A turned item covers its cells with width and height swapped.
    const ItemSize size = info.Item->GetSize(info.IsRotated);
    for (int32_t i = info.Position.I; i < info.Position.I + size.Width; ++i)
      for (int32_t j = info.Position.J; j < info.Position.J + size.Height; ++j)
        if (i < 0 || j < 0 || i >= container.Width() || j >= container.Height() || !taken.emplace(i, j).second)
          return false;
  }
  // Duplicates were refused above, so equal counts mean that no item is missing, provided that the
  // listed items belong to the container.
  return seen.size() == static_cast<size_t>(container.ItemsCount());
}

}  // namespace

// Clients and servers compare this hash, so it must never change.
TEST(ItemsContainerSorter, GivesTheSameArrangementEverywhere) {
  const ItemPtr box = MakeBag(2, 4);
  EXPECT_TRUE(Sort(box).success);
  // An empty container sorts successfully and hashes to 0.
  EXPECT_EQ(Sort(box).hashCode, 0);

  const ItemPtr a = MakeItemWithId("00000000-0000-0000-0000-000000000001", {1, 2});
  const ItemPtr b = MakeItemWithId("00000000-0000-0000-0000-000000000002", {1, 2});
  const ItemPtr c = MakeItemWithId("01234567-89ab-cdef-0123-456789abcdef", {2, 2});
  for (const ItemPtr& item : {b, c, a}) ASSERT_TRUE(box->Container()->AddItem(*item));
  const ItemsContainerSorter::Result result = Sort(box);
  ASSERT_TRUE(result.success);
  ASSERT_EQ(result.items.size(), 3u);
  // The items fill the box exactly: 4 + 2 + 2 of its 8 cells. The 2x2 item leads although it was
  // added second, and a precedes b although it was added last.
  const std::pair<const ItemPtr&, Cell> expected[] = {{c, {0, 0}}, {a, {0, 2}}, {b, {1, 2}}};
  for (size_t i = 0; i < 3; ++i) {
    EXPECT_EQ(result.items[i].Item, expected[i].first.get());
    EXPECT_EQ(result.items[i].Position, expected[i].second);
    EXPECT_FALSE(result.items[i].IsRotated);
  }
  EXPECT_EQ(result.hashCode, -1865113207);
}

// Four bars around a middle cell can't be cut into strips. With several such squares above each other, trying all
// orientations would take the sorting tree years.
TEST(ItemsContainerSorter, GivesUpOnPuzzles) {
  engine::LogCapture log;
  const ItemPtr stash = MakeBag(5, 50);
  std::vector<ItemPtr> items;
  // Ten squares of 5x5 fill the stash without a free cell: 6 + 6 + 6 + 6 + 1 = 25 cells each.
  // Explicit cells are needed to build the pattern.
  for (int32_t top = 0; top < 50; top += 5)
    for (const auto& [cell, size] : {std::pair(Cell{0, 0}, ItemSize{3, 2}),
                                     {Cell{3, 0}, ItemSize{2, 3}},
                                     {Cell{2, 3}, ItemSize{3, 2}},
                                     {Cell{0, 2}, ItemSize{2, 3}},
                                     {Cell{2, 2}, ItemSize{1, 1}}}) {
      items.push_back(MakeItem(size.Width, size.Height));
      ASSERT_TRUE(stash->Container()->AddItem(*items.back(), cell + Cell{0, top}));
    }
  const ItemsContainerSorter::Result result = Sort(stash);
  EXPECT_FALSE(result.success);
  EXPECT_NE(result.hashCode, 0);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Failed container sorting"), 1) << log.Text();
  // Item 4 is the middle cell of the topmost square. A failed sort must leave it where it was.
  EXPECT_EQ(stash->Container()->GetItemPosition(*items[4]), (Cell{2, 2}));
}

// Sorting compares ids when an item has no category, so here a comes before b, b before c, and c before a. Client and
// server must still agree, even if the items were added in a different order.
TEST(ItemsContainerSimpleSorting, EndsAlikeWhenTheOrderGoesRoundInACircle) {
  const ItemPtr box = MakeBag(3, 2);
  const ItemPtr a = MakeItemWithId("00000000-0000-0000-0000-000000000001", {1, 1});
  const ItemPtr b = MakeItemWithId("00000000-0000-0000-0000-000000000003", {1, 1});
  const ItemPtr c = MakeItemWithId("00000000-0000-0000-0000-000000000002", {1, 1});
  // Only a and b have categories, so 9 against 1 decides between them. Pairs with c go by id, the
  // higher first: b with 3 before c with 2, and c before a with 1.
  a->AddComponent(std::make_unique<CategoryComponent>(CategoryComponentData{.CategoryId = 9}));
  b->AddComponent(std::make_unique<CategoryComponent>(CategoryComponentData{.CategoryId = 1}));
  const std::pair<ItemPtr, Cell> places[] = {{a, {0, 0}}, {b, {1, 0}}, {c, {2, 0}}};
  std::set<int32_t> hashes;
  for (size_t first = 0; first < 3; ++first) {
    box->Container()->RemoveAllItems();
    for (size_t i = 0; i < 3; ++i) {
      // Starts at a different item each round, for example b, c, a when first is 1. The cells stay
      // the same, so only the order of adding varies, and equal hashes leave one entry in the set.
      const auto& [item, cell] = places[(first + i) % 3];
      ASSERT_TRUE(box->Container()->AddItem(*item, cell));
    }
    std::vector<ItemInContainerInfo> items;
    ASSERT_TRUE(ItemsContainerSimpleSorting::TrySortContainer(*box->Container(), SortingData::CreateDefault(), items));
    EXPECT_TRUE(IsGoodArrangement(*box->Container(), items));
    hashes.insert(ItemsContainerSorter::GetHashCodeForSortingResult(items));
  }
  EXPECT_EQ(hashes.size(), 1u);
}

TEST(ItemsContainerSimpleSorting, TurnsItemsOnlyToGetHigher) {
  const ItemPtr box = MakeBag(3, 3), wall = MakeItem(2, 2), bar = MakeItem(2, 1);
  ASSERT_TRUE(box->Container()->AddItem(*wall) && box->Container()->AddItem(*bar));
  std::vector<ItemInContainerInfo> items;
  ASSERT_TRUE(ItemsContainerSimpleSorting::TrySortContainer(*box->Container(), SortingData::CreateDefault(), items));
  // Beside the 2x2 wall one column is free. Unturned, the bar is 2 wide and fits no higher than
  // row 2, but turned to 1x2 it fits at column 2 in row 0.
  EXPECT_EQ(items[1].Position, (Cell{2, 0}));
  EXPECT_TRUE(items[1].IsRotated);
}

}  // namespace items
