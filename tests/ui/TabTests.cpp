/*
 * Tests the tab bar, which opens one screen per tab, and the page bar, which only reports clicks
 * to its owner. The tab bar fixture adds three screens that can delay their closing, clicks tabs
 * as a player would and reads the open screens as a string such as "-+-". With the delay, the
 * tests cover the time between a click and the moment when the previous screen gives way. Locks,
 * hidden tabs, dropped items and the creation of pages are checked as well.
 */
#include "ScreenFixture.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "metatest/TestAccountContext.h"
#include "ui/controllers/tabs/PageBarController.h"
#include "ui/controllers/tabs/TabBarController.h"

namespace ui {

using State = TabSelectorController::State;

// A screen that may ask the player before it closes.
class AskingScreen final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AskingScreen)
  bool isAsking = false;
  // The changes of visibility that wait for the player's answer, oldest first. Calling an entry
  // means that the player agrees.
  std::vector<std::function<void()>> answers;

  using AbstractController::SetVisible;
  void SetVisible(bool value, const std::function<void()>& successCallback) override {
    if (!isAsking) return AbstractController::SetVisible(value, successCallback);
    // The value and the callback are copied into the closure, since it runs after this call has
    // returned. Until then the screen keeps its state and the success callback isn't called.
    answers.push_back([this, value, successCallback] { AbstractController::SetVisible(value, successCallback); });
  }
};

void AskingScreen::Describe(engine::TypeBuilder<AskingScreen>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &AskingScreen::_view);
}

class TabBarTest : public ScreenTest {
 protected:
  // Adds three tabs with the ids 10, 11 and 12.
  TabBarTest() {
    // The type has to be registered before Show loads a template that names it.
    engine::TypeRegistry::Shared().Add<AskingScreen>();
    for (const std::string id : {"10", "11", "12"}) {
      // Each screen carries its tab id as window id, so position 1 in the bar corresponds to the
      // id 11.
      app.Assets().AddFile("Screen" + id, R"({"format": 1, "objects": [{"name": "Screen", "rect": {}, "components": [
          {"type": "BaseView", "id": "view"}, {"type": "AskingScreen", "_view": {"ref": "view"}},
          {"type": "TabBarItemInfo", "_windowUiElementId": )" +
                                              id + "}]}]}");
      screens.push_back(&Show<AskingScreen>("Screen" + id));
    }
    bar.InitializeFrom(false);
    for (AskingScreen* screen : screens) bar.AddTab(*screen);
  }
  // The index must belong to an existing tab, because the result is dereferenced unchecked.
  TabSelectorController& Tab(int32_t index) const { return *bar.View().TryGetTab(index); }
  void Click(int32_t index) const { Tab(index).Object().FindBelow<ButtonController>()->Click(); }
  // The state of each screen, "+" for open.
  std::string Screens() const {
    std::string shown;
    for (const AskingScreen* screen : screens) shown += screen->IsVisible() ? '+' : '-';
    return shown;
  }

  TabBarController& bar = Show<TabBarController>("UI/TabBar");
  std::vector<AskingScreen*> screens;
};

TEST_F(TabBarTest, TabsOpenTheirScreens) {
  EXPECT_EQ(Screens(), "---");
  Click(2);
  // Opening the second tab closes the screen of the third, so a single "+" remains.
  Click(1);
  EXPECT_EQ(Screens(), "-+-");
  EXPECT_EQ(bar.TryGetSelectedTabUiElementId(), 11);
  EXPECT_EQ(Tab(1).GetState(), State::Selected);
  EXPECT_EQ(Tab(2).GetState(), State::Default);

  const engine::LogCapture log;
  // These are the positions just outside the valid range 0 to 2. Each logs an error and leaves the
  // selection as it was.
  for (const int32_t wrong : {-1, 3}) bar.SetSelected(wrong);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "should be less than 3"), 2) << log.Text();
  EXPECT_EQ(Screens(), "-+-");

  // Hiding the bar closes the open screen and also forgets the selection.
  bar.SetVisible(false);
  EXPECT_EQ(Screens(), "---");
  EXPECT_EQ(bar.TryGetSelectedTabUiElementId(), std::nullopt);
}

TEST_F(TabBarTest, LockedTabsTellWhyAndStayClosed) {
  int told = 0;
  // The first check hides tab 12 and the second locks tab 11. The other two agree to everything.
  // The counter rises only when the bar asks about tab 11 and wants a message shown.
  bar.SetCheckers([](std::optional<int32_t>, int32_t id) { return id != 12; },
                  [&](int32_t id, bool showMessage) {
                    told += id == 11 && showMessage;
                    return id != 11;
                  },
                  [](AbstractController&) { return true; }, [](int32_t) { return true; });
  // No tab has been clicked yet, so setting the checkers alone must refresh the states.
  EXPECT_EQ(Tab(0).GetState(), State::Alert);
  Click(0);
  EXPECT_EQ(told, 0) << "only locked tabs show a message";
  Click(1);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(Screens(), "+--");
  EXPECT_EQ(Tab(1).GetState(), State::Locked);
  EXPECT_FALSE(Tab(2).IsVisible());
  EXPECT_FALSE(Tab(0).Object().FindChild("Guideline")->IsActiveSelf())
      << "the guideline ends when the player follows it";
  EXPECT_TRUE(Tab(1).Object().FindChild("Guideline")->IsActiveSelf());
}

TEST_F(TabBarTest, TheLastOfTwoHastyTapsWins) {
  bar.SetSelected(0);
  screens[0]->isAsking = true;
  // The first screen holds back its closing, so it stays open after both clicks. When the answers
  // come, the one for tab 1 is outdated and must not leave that screen open.
  Click(1);
  Click(2);
  EXPECT_EQ(Screens(), "+--");
  for (const auto& answer : screens[0]->answers) answer();
  EXPECT_EQ(Screens(), "--+");
}

TEST_F(TabBarTest, ScreensThatCloseAfterTheBarOpenNothing) {
  bar.SetSelected(0);
  screens[0]->isAsking = true;
  Click(1);
  bar.SetVisible(false);
  // The first answer belongs to the click on tab 1. Its callback comes after the bar was hidden
  // and must not open that screen any more.
  screens[0]->answers[0]();
  EXPECT_EQ(Screens(), "---");
}

TEST_F(TabBarTest, ItemsCanBeDroppedOnTabsThatTakeThem) {
  struct Handler final : TabSelectorController::IEventsHandler {
    bool CanDropItem(items::Item&, int32_t tabIndex) override {
      asked += std::to_string(tabIndex);
      return true;
    }
    void DropItem(items::Item&, int32_t tabIndex) override { dropped += std::to_string(tabIndex); }
    std::string asked, dropped;
  } handler;
  meta::TestAccount account;
  const items::ItemPtr item = account.Items.Create(meta::IdOf(meta::Rubbish));
  bar.View().SetEventsHandler(&handler);
  // The first screen is added once more to get a fourth tab at index 3. With tab 0 selected and
  // tab 1 locked, the handler is asked about 2 and 3.
  bar.AddTab(*screens[0]);
  bar.SetSelected(0);
  Tab(1).SetLocked(true);
  for (int32_t i = 0; i < bar.TabsCount(); ++i) Tab(i).UpdateOutlineHighlighters(*item);
  EXPECT_EQ(handler.asked, "23") << "the selected tab and the locked tab take no items";
  engine::PointerEvent e;
  Tab(3).OnDropItem(e, *item);
  EXPECT_EQ(handler.dropped, "3");
}

TEST_F(ScreenTest, PagesAreNumberedAndCanBeAdded) {
  auto& bar = Show<PageBarController>("UI/PageBar");
  std::string heard;
  int32_t pages = 3;
  const auto callbacks = std::make_shared<PageBarController::Callbacks>();
  callbacks->pageSelectCallback = [&](int32_t page) { heard += "page " + std::to_string(page); };
  // Rebuilds the bar with one page more, from 3 to 4, while the click on its own tab is still
  // being handled.
  callbacks->pageCreateCallback = [&] { bar.InitializeFrom(++pages, callbacks, 0); };
  // With -1 as the selected page, the first page is selected.
  bar.InitializeFrom(pages, callbacks, -1);
  const auto names = [&] {
    std::string all;
    for (int32_t i = 0; i < bar.View().TabSelectorCount(); ++i) {
      // The label gets its number through a variable of its text. The last tab is the one that
      // creates a page and shows a plus sign instead of a Roman numeral.
      auto& name = *bar.View().TryGetTab(i)->Object().FindBelow<engine::LocalizedText>();
      all += std::get<std::string>(name.GetString().Variables().Find("page-number")->Value()) + " ";
    }
    return all;
  };
  const auto click = [&](int32_t index) {
    bar.View().TryGetTab(index)->Object().FindBelow<ButtonController>()->Click();
  };
  EXPECT_EQ(names(), "I II III <size=48>+ ");
  EXPECT_EQ(bar.View().TryGetTab(0)->GetState(), State::Selected);
  click(1);
  // Page numbers in the callback count from zero, so the tab labelled II reports 1.
  EXPECT_EQ(heard, "page 1");
  EXPECT_EQ(bar.View().TryGetTab(1)->GetState(), State::Default) << "the bar's owner selects the page";
  click(3);
  app.Step();
  EXPECT_EQ(names(), "I II III IV <size=48>+ ");
}

}  // namespace ui
