/*
 * Tests list views on object trees that are loaded from JSON assets. In the bound lists a word
 * goes from the list data through WordMapper into a WordViewData, and WordView's binding puts it
 * into a label, where Shown reads it. Three kinds of view follow the same data: one that creates
 * all elements at once, one that creates a few per frame and one that has only the rows in its
 * window. The rows tests leave out the data and add elements to the controllers by hand.
 */
#include "ScreenFixture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/Bindings.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/framework/lists/RecyclableListController.h"

namespace ui {

struct WordViewData {
  Property<std::string> Word;
};

// Elements are reused, so the binding made in Initialize must end in Cleanup. Otherwise a label
// would go on following the word of its former element.
class WordView final : public BoundView<WordViewData> {
 public:
  ENGINE_TYPE(WordView)

 private:
  void Initialize(WordViewData& data) override { _word.Bind(data.Word); }
  void Cleanup(WordViewData&) override { _word.Clear(); }

  TextBinding _word;
};

void WordView::Describe(engine::TypeBuilder<WordView>& t) {
  t.Base<BaseView>();
  // The name must match the key in the "Word" asset, which sets the label of the binding through
  // it.
  t.Field("_word", &WordView::_word);
}

class WordMapper final : public IController<std::string, WordViewData> {
 public:
  void InitializeFrom(const std::string& word, WordViewData& view) override { view.Word.OnNext(word); }
  // The text "free" would turn up in the expectations if a view that was given back were still
  // visible.
  void Clear(WordViewData& view) override { view.Word.OnNext("free"); }
};

struct ListsView final : BaseView {
  ENGINE_TYPE(ListsView)
  GenericListView AtOnce;
  GenericListView Gradual;
  RecyclableListController Recycling;
};

// These names are the keys under which the "Lists" asset configures each list.
void ListsView::Describe(engine::TypeBuilder<ListsView>& t) {
  t.Base<BaseView>();
  t.Field("AtOnce", &ListsView::AtOnce);
  t.Field("Gradual", &ListsView::Gradual);
  t.Field("Recycling", &ListsView::Recycling);
}

struct RowsView final : BaseView {
  ENGINE_TYPE(RowsView)
  GenericListController Down;
  GenericListController Up;
};

void RowsView::Describe(engine::TypeBuilder<RowsView>& t) {
  t.Base<BaseView>();
  t.Field("Down", &RowsView::Down);
  t.Field("Up", &RowsView::Up);
}

class ListViewTest : public ScreenTest {
 protected:
  ListViewTest() {
    // The types must be registered before a test shows an asset that names them.
    engine::TypeRegistry::Shared().Add<WordView, ListsView>();
    app.Assets().AddFile("Word", R"({"format": 1, "objects": [{"name": "Word", "rect": {"size": [100, 20]},
      "components": [{"type": "BaseView"}, {"type": "WordView", "_word": {"_label": {"ref": "label"}}}, {"type": "Label", "id": "label"}]}]})");
    // The window is 100 units high and a word 20, so five rows fill it. The cell template is an
    // inactive child, which keeps its own label out of Shown.
    app.Assets().AddFile("Lists", R"({"format": 1, "objects": [{"name": "Lists", "rect": {"size": [100, 100]},
      "components": [{"type": "ListsView",
        "AtOnce": {"_list": {"_pool": {"_template": {"asset": "Word"}}, "_listItemsRoot": {"ref": "once"}}},
        "Gradual": {"_list": {"_pool": {"_template": {"asset": "Word"}}, "_listItemsRoot": {"ref": "gradual"}},
                    "_gradualCreation": true, "_createPerTickMax": 2},
        "Recycling": {"_scroll": {"ref": "scroll"}}}],
      "children": [
        {"name": "AtOnce", "id": "once", "rect": {}}, {"name": "Gradual", "id": "gradual", "rect": {}},
        {"name": "Recycling", "rect": {"size": [100, 100]},
         "components": [{"type": "RecyclingScrollView", "id": "scroll", "content": {"ref": "content"},
                         "cellTemplate": {"ref": "word"}}],
         "children": [{"name": "Content", "id": "content", "rect": {}}, {"id": "word", "template": "Word", "active": false}]}]}]})");
    words.AddController(std::make_shared<WordMapper>());
  }

  // The visible texts, from top to bottom.
  static std::string Shown(const engine::SceneObject& root) {
    std::string words;
    // Inactive objects are skipped, so elements that wait for reuse don't count. The order is that
    // of the tree, which lets the tests check where an element was inserted.
    for (const engine::Label* label : root.FindAllBelow<engine::Label>(engine::Search::Active))
      words += label->Text() + " ";
    return words;
  }

  ListViewData<int32_t, std::string, WordViewData> words;
};

using Words = std::vector<std::string>;

TEST_F(ListViewTest, FollowsItsData) {
  auto& view = Show<ListsView>("Lists");
  const engine::SceneObject& list = *view.Object().FindChild("AtOnce");
  words.InitializeFrom(Words{"a", "b", "c"});
  view.AtOnce.Bind(words.Map().AsIndexed());
  EXPECT_EQ(Shown(list), "a b c ");
  // Two removals at 0 leave "c", because "b" moves up after the first. Then "d" goes to the end,
  // "e" to position 1 and "f" to the front: "f c e d".
  words.RemoveById(0);
  words.RemoveById(0);
  words.Add("d");
  words.Add(1, "e");
  words.Add(0, "f");
  EXPECT_EQ(Shown(list), "f c e d ");
  view.AtOnce.Clear();
  // A cleared view doesn't follow the data any more, so "g" appears only after the next Bind.
  words.Add("g");
  EXPECT_EQ(Shown(list), "");
  view.AtOnce.Bind(words.Map().AsIndexed());
  EXPECT_EQ(Shown(list), "f c e d g ");
  EXPECT_EQ(list.ChildCount(), 5u);  // the elements are reused
}

TEST_F(ListViewTest, GrowsByAFewElementsAFrame) {
  auto& view = Show<ListsView>("Lists");
  const engine::SceneObject& list = *view.Object().FindChild("Gradual");
  words.InitializeFrom(Words{"a", "b", "c", "d", "e"});
  view.Gradual.Bind(words.Map().AsIndexed());
  // Bind itself creates the first two elements, the most that "_createPerTickMax" allows, without
  // waiting for a frame.
  EXPECT_EQ(Shown(list), "a b ");
  // An element between visible ones appears at once, in addition to the limit. The data is now a x
  // b c d e, so removing position 4 takes out "d", which has no element yet. The next frame adds
  // "c" and "e", a later one "f".
  words.Add(1, "x");    // between two visible elements
  words.RemoveById(4);  // this element isn't visible yet
  words.Add("f");
  EXPECT_EQ(Shown(list), "a x b ");
  app.Step();
  EXPECT_EQ(Shown(list), "a x b c e ");
  for (int i = 0; i < 2; ++i) app.Step();
  EXPECT_EQ(Shown(list), "a x b c e f ");
  // Once the view has caught up with the data, a single new element needs no further frame.
  words.Add("g");
  EXPECT_EQ(Shown(list), "a x b c e f g ");
}

TEST_F(ListViewTest, LongListsHaveVisibleRowsOnly) {
  auto& view = Show<ListsView>("Lists");
  const engine::SceneObject& list = *view.Object().FindChild("Recycling");
  for (int i = 0; i < 500; ++i) words.Add(std::to_string(i));
  view.Recycling.Bind(words.Map().AsIndexed());
  // Five rows fit into the window, and the view keeps one more. Removing "1" moves the later rows
  // up, and "6" fills the gap at the end.
  EXPECT_EQ(Shown(list), "0 1 2 3 4 5 ");
  words.RemoveById(1);
  EXPECT_EQ(Shown(list), "0 2 3 4 5 6 ");
  view.Recycling.Clear();
  words.RemoveById(0);
  EXPECT_EQ(Shown(list), "");
}

// Tests lists that a screen fills itself: rows of 100 x 20 units in a window of 60 units.
class RowsTest : public ListViewTest {
 protected:
  // The base constructor has already added the "Word" asset, which both lists use as their
  // template. The content of Down is 200 units high, room for ten rows, and two of its rows are
  // made in advance.
  RowsTest() {
    engine::TypeRegistry::Shared().Add<RowsView>();
    app.Assets().AddFile("Rows", R"({"format": 1, "objects": [{"name": "Rows", "rect": {"size": [100, 60]},
      "components": [{"type": "RowsView",
        "Down": {"_pool": {"_template": {"asset": "Word"}}, "_listItemsRoot": {"ref": "down"}, "_warmUpCount": 2},
        "Up": {"_pool": {"_template": {"asset": "Word"}}, "_listItemsRoot": {"ref": "up"}, "_growDown": false}}],
      "children": [{"name": "Down", "id": "down", "rect": {"size": [100, 200]}},
                   {"name": "Up", "id": "up", "rect": {}}]}]})");
    rows = &Show<RowsView>("Rows");
  }
  RowsView* rows;
};

TEST_F(RowsTest, ElementsAreUsedAgainAsIfTheyWereNew) {
  const auto add = [](GenericListController& list, std::string text) {
    engine::SceneObject& row = list.Add();
    row.FindBelow<engine::Label>()->SetText(std::move(text));
    return &row;
  };
  for (const char* text : {"a", "b", "c"}) {
    add(rows->Down, text);
    add(rows->Up, text);
  }
  EXPECT_EQ(Shown(*rows->Down.ItemsRoot()), "a b c ");
  // Up puts each new element before the others, so the last one added is on top.
  EXPECT_EQ(Shown(*rows->Up.ItemsRoot()), "c b a ");

  engine::SceneObject* last = rows->Down.Get(2);
  // The position is changed to prove that reuse resets it.
  last->GetTransform().SetLocalPosition({5, 6, 7});
  rows->Down.RemoveAt(2);
  bool isNew = true;
  // The removed row comes back under the root of the other list. It still belongs to Down, which
  // finds it at index 2, although it is now shown among the rows of Up.
  EXPECT_EQ(&rows->Down.Add(*rows->Up.ItemsRoot(), &isNew), last);
  EXPECT_FALSE(isNew);
  EXPECT_EQ(last->GetTransform().LocalPosition(), engine::Vec3());
  EXPECT_EQ(Shown(*rows->Up.ItemsRoot()), "c b a c ");
  EXPECT_EQ(rows->Down.Get(2), last);
}

TEST_F(RowsTest, RowsMadeInAdvanceCountAsNew) {
  std::string made;
  for (int i = 0; i < 4; ++i) {
    bool isNew = false;
    rows->Down.Add(&isNew);
    // The first two calls take the rows made in advance, which count as new. The second row is
    // given back here, so the third call gets it as used. The fourth finds none left and makes a
    // new one.
    if (i == 1) rows->Down.RemoveAt(1);
    made += isNew ? "new " : "used ";
  }
  EXPECT_EQ(made, "new new used new ");
}

TEST_F(RowsTest, ScrollsNoFurtherThanNeeded) {
  EXPECT_EQ(rows->Down.CalculateScrollBarValue(1, 0), 0);  // an empty list
  for (int i = 0; i < 10; ++i) rows->Down.Add();
  // The value 1 is the top and 0 the bottom, and 200 - 60 = 140 units can be scrolled. Row 5 ends
  // at 120, so from the top the list moves by 60: 1 - 60/140 = 4/7. Row 1 starts at 20, so from
  // the bottom it becomes 1 - 20/140 = 6/7. At 0.5 the window shows 70 to 130, which includes row
  // 4, and nothing moves.
  for (const auto& [now, row, expected] :
       {std::tuple(1.0f, 5, 4.0f / 7), {1, 2, 1}, {0.5f, 4, 0.5f}, {0, 1, 6.0f / 7}, {0, 9, 0}, {1, 9, 0}, {0, 0, 1}})
    EXPECT_NEAR(rows->Down.CalculateScrollBarValue(now, row), expected, 1e-6f) << row << " from " << now;
  // The content is now as high as the window, which leaves no distance to divide by.
  engine::RectTransform::Of(*rows->Down.ItemsRoot())->SetSize({100, 60});
  EXPECT_EQ(rows->Down.CalculateScrollBarValue(1, 9), 1);  // all rows fit
}

}  // namespace ui
