/*
 * Tests lists of view data by writing two kinds of entries into one log: positions that a list
 * announces, such as "+0" and "-0", and mapper calls, such as "a5" and "~a5". Sharing the log
 * makes the order between them visible: a view is announced before it is filled, and cleared
 * before its removal is announced. Elements are named by position, or by a key if the list gets a
 * function for it. The selection tests compare a property, written by clicks and by the test, with
 * the flags in the views.
 */
#include <gtest/gtest.h>

#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/ViewDataList.h"

namespace ui {

struct NumberViewData final : ISelectableView {
  Property<int> Number;
  bool Selected = false;
  void SetSelected(bool value) override { Selected = value; }
};

// Logs each call.
class NumberMapper final : public IController<int, NumberViewData> {
 public:
  NumberMapper(std::string name, std::string& log) : _name(std::move(name)), _log(log) {}
  void InitializeFrom(const int& data, NumberViewData& view) override {
    view.Number.OnNext(data);
    _log += _name + std::to_string(data) + " ";
  }
  // The number is read from the view, which keeps it after the call, so the log tells what the
  // view held when it was cleared.
  void Clear(NumberViewData& view) override { _log += "~" + _name + std::to_string(view.Number.Value()) + " "; }

 private:
  const std::string _name;
  std::string& _log;
};

class ListTest : public testing::Test {
 protected:
  // Logs the events that a view gets, with their positions.
  template <class TView>
  void Watch(IListBindable<int32_t, TView>& list) {
    // The subscriptions are kept in fields because the events are needed after this method
    // returns. A test calls it before the changes that it wants in the log.
    _added = list.ItemAdded.Subscribe([this](int32_t i, TView&) { log += "+" + std::to_string(i) + " "; });
    _removed = list.ItemRemoved.Subscribe([this](int32_t i) { log += "-" + std::to_string(i) + " "; });
  }
  std::string TakeLog() { return std::exchange(log, ""); }

  template <class TList>
  static std::vector<int> Numbers(const TList& list) {
    std::vector<int> numbers;
    for (const auto& entry : list.GetAll()) {
      // Each call also checks that every view shows the number of its own element.
      EXPECT_EQ(entry.View->Number.Value(), entry.Data);
      numbers.push_back(entry.Data);
    }
    return numbers;
  }

  std::string log;

 private:
  engine::Subscription _added;
  engine::Subscription _removed;
};

using Ints = std::vector<int>;

TEST_F(ListTest, FillsAndClearsInTheOrderThatViewsNeed) {
  ListViewData<int32_t, int, NumberViewData> list;
  const auto first = std::make_shared<NumberMapper>("a", log);
  // The first mapper is added twice but runs once per element, as "a5 b5" shows. Clearing goes
  // through the mappers in reverse.
  list.AddController(first).AddController(std::make_shared<NumberMapper>("b", log)).AddController(first);
  Watch(list.Map().AsIndexed());

  list.InitializeFrom(Ints{5, 6});
  EXPECT_EQ(TakeLog(), "+0 a5 b5 +1 a6 b6 ");
  NumberViewData* five = list.Map().Get(0);
  list.Refresh(0);
  EXPECT_EQ(TakeLog(), "~b5 ~a5 a5 b5 ");
  list.Replace(0, 7);
  EXPECT_EQ(TakeLog(), "~b5 ~a5 -0 +0 a7 b7 ");
  EXPECT_EQ(list.Map().Get(0), five);  // the view data is reused
  // From {7, 6} this gives {7, 8, 6}. The 9 is unknown and goes to the end, while the 7 is found
  // and only refreshed. Removing an unknown element or position changes nothing.
  list.Add(1, 8);
  list.AddOrRefresh(9);
  list.AddOrRefresh(7);
  list.Remove(100);
  list.RemoveById(100);
  EXPECT_EQ(Numbers(list), Ints({7, 8, 6, 9}));
  TakeLog();
  // Elements go from last to first, so the positions of those still waiting stay valid.
  list.InitializeFrom(Ints{});
  EXPECT_EQ(TakeLog(), "~b9 ~a9 -3 ~b6 ~a6 -2 ~b8 ~a8 -1 ~b7 ~a7 -0 ");
}

TEST_F(ListTest, KeysNameTheFirstOfEquals) {
  // The key is the last digit, so 31 and 41 share the key 1. A lookup or removal by 1 takes the
  // first of them, and 41 answers to it once 31 is gone.
  ListViewData<int, int, NumberViewData> list{[](const int& number) { return number % 10; }};
  list.AddController(std::make_shared<NumberMapper>("", log));
  Watch(list.Map().AsIndexed());
  list.InitializeFrom(Ints{31, 2, 41, 3});
  TakeLog();
  EXPECT_EQ(list.Map().FindDataById(1), 31);
  EXPECT_EQ(list.Map().TryFindId(41), 1);
  list.RemoveById(1);
  EXPECT_EQ(list.Map().FindDataById(1), 41);
  list.RemoveById(7);
  EXPECT_EQ(TakeLog(), "~31 -0 ");
  EXPECT_EQ(Numbers(list), Ints({2, 41, 3}));
  EXPECT_EQ(list.Map().GetAllIds(), Ints({2, 1, 3}));
  list.Add(51);
  list.Clear();
  EXPECT_EQ(list.Count(), 0);
}

TEST_F(ListTest, PositionsOutsideAreRefusedUnchanged) {
  IndexCollectionMap<int, NumberViewData> map;
  NumberViewData view;
  Watch(map);
  // The map is empty here, and the element lands at position 0, as the log shows.
  map.Add(1, 10, view);  // the position behind the last element appends
  for (const int32_t id : {-1, 3}) EXPECT_THROW(map.Add(id, 20, view), engine::Error) << id;
  for (const int32_t id : {-1, 1}) EXPECT_THROW(map.RemoveById(id), engine::Error) << id;
  EXPECT_EQ(map.Count(), 1);
  EXPECT_EQ(TakeLog(), "+0 ");

  ViewDataList<NumberViewData> list;
  Watch(list);
  list.Add(view);
  // The same view may be in the list twice. With two elements, inserting at 3 and removing at 2
  // throw, but removing an unknown view just returns false.
  list.Insert(0, view);
  EXPECT_THROW(list.Insert(3, view), engine::Error);
  EXPECT_THROW(list.RemoveAt(2), engine::Error);
  EXPECT_FALSE(list.Remove(NumberViewData()));
  list.Clear();
  EXPECT_EQ(TakeLog(), "+0 +0 -1 -0 ");
}

TEST_F(ListTest, AlwaysHasASelectedElement) {
  Property<std::optional<int>> selected;
  ListViewData<int, int, NumberViewData> list{[](const int& number) { return number; }};
  list.AddSelection(selected, {.SelectFirst = true});
  // Checks both sides: the property has the expected key, and no view but that element's is
  // flagged.
  const auto expectSelected = [&](int expected) {
    EXPECT_EQ(selected.Value(), expected);
    for (const auto& entry : list.GetAll()) EXPECT_EQ(entry.View->Selected, entry.Data == expected) << entry.Data;
  };
  list.InitializeFrom(Ints{1, 2, 3});
  expectSelected(1);
  NumberViewData& second = *list.Map().Get(2);
  second.SelectCommand.OnNext();
  // Without CanBeDeselected a second click keeps the selection.
  second.SelectCommand.OnNext();
  expectSelected(2);
  selected.OnNext(7);  // the list has no such element
  expectSelected(1);
  // The list goes from {1, 2, 3} to {1, 3, 4}, with 4 in the view that showed 2. A click must
  // select what the view shows now.
  list.Remove(2);
  list.Add(4);  // reuses the view data of the removed element
  second.SelectCommand.OnNext();
  expectSelected(4);
}

TEST_F(ListTest, ClicksSelectTheElementWhereItIsNow) {
  Property<std::optional<int32_t>> selected;
  ListViewData<int32_t, int, NumberViewData> list;
  list.AddSelection(selected, {});
  list.InitializeFrom(Ints{1, 2, 3});
  NumberViewData& last = *list.Map().Get(2);
  // The last view moves from position 2 to 1. Its click must give 1, since a position remembered
  // from the start would lie outside the list.
  list.RemoveById(0);
  last.SelectCommand.OnNext();
  EXPECT_EQ(selected.Value(), 1);
  EXPECT_TRUE(last.Selected);
}

TEST_F(ListTest, SelectingAgainDeselectsWhereAllowed) {
  Property<std::optional<int32_t>> selected;
  ListViewData<int32_t, int, NumberViewData> list;
  list.AddSelection(selected, {.CanBeDeselected = true});
  list.InitializeFrom(Ints{1, 2});
  EXPECT_FALSE(selected.Value());
  NumberViewData& first = *list.Map().Get(0);
  first.SelectCommand.OnNext();
  EXPECT_TRUE(first.Selected);
  first.SelectCommand.OnNext();
  EXPECT_FALSE(first.Selected);
  EXPECT_FALSE(selected.Value());
  // Without SelectFirst nothing replaces a key that the list lacks, so 5 stays.
  selected.OnNext(5);
  EXPECT_EQ(selected.Value(), 5);
}

}  // namespace ui
