/*
 * Tests the panel that shows a stash page by page, with a tab for each page, and the window that
 * shows a single container. The fixture's member initializers fill the stash and create the
 * screens; its constructor then marks the stash as paged and connects the selection before the
 * panel, which receives both. Tests click tabs, drop or select items, and compare the items'
 * parents afterwards. Work started by a click or drop may need a Pass before its result can be
 * checked.
 */
#include "ItemsUiFixture.h"
#include "items/components/ContainerComponents.h"
#include "items/components/UsageComponents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemContainerInformationController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

// A stash with two pages, and an ordinary item between them.
struct StashPagesTest : ItemsUiTest {
  StashPagesTest() {
    // Both sides have their own stash object, so each gets its own component. Otherwise only one
    // of them would count as paged.
    for (const items::ItemPtr& stash : {account.StashItem, metaSide.StashItem})
      stash->AddComponent(std::make_unique<items::PagedContainerViewComponent>());
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr,
                             {.EnableClickInteraction = true});
    panel.InitializeFrom(*account.StashItem->Container(), selection, {});
    panel.SetVisible(true);
  }
  ~StashPagesTest() override {
    panel.SetVisible(false);
    panel.Shutdown();
  }

  // The visible tabs, "x" for the selected tab.
  std::string Tabs() const {
    std::string tabs;
    // Inactive tabs are skipped, so an empty result means that no tab is visible, not that none
    // exists.
    for (const auto* tab : panel.Object().FindAllBelow<TabSelectorController>(engine::Search::Active))
      tabs += tab->GetState() == TabSelectorController::State::Selected ? 'x' : '-';
    return tabs;
  }
  void ClickTab(size_t index) {
    // at() throws for an index without a tab, which fails the test instead of reading past the
    // end.
    panel.Object().FindAllBelow<TabSelectorController>().at(index)->Object().FindBelow<ButtonController>()->Click();
    Pass();
  }
  const items::Item* Shown() const { return panel.ItemsContainer()->Owner(); }

  // The order of these members matters: first must exist before the engine is put into it. The
  // loose board lies between the pages, so tab 1 belongs to the third item of the stash.
  items::Item& first = PutInStash(meta::Page, {0, 0});
  items::Item& loose = PutInStash(meta::Board, {1, 0});
  items::Item& second = PutInStash(meta::Page, {2, 0});
  items::Item& engine = Put(meta::Engine, first, {0, 0});
  ItemSelectionController& selection = ShowSelection();
  PageItemsContainerController& panel = ShowOnScreen<PageItemsContainerController>("UI/Items/PageItemsContainer");
};

TEST_F(StashPagesTest, TabsStandForPagesOnly) {
  EXPECT_EQ(Tabs(), "x-");
  EXPECT_EQ(Shown(), &first);
  panel.DropItem(engine, 0);
  EXPECT_EQ(engine.Parent(), &first) << "an item dropped on its own page stays";

  ClickTab(1);
  EXPECT_EQ(Tabs(), "-x");
  EXPECT_EQ(Shown(), &second);
  // Page 1 is on display now and refuses the engine from the first page, while page 0 accepts the
  // loose board. The indices count pages, not items of the stash.
  EXPECT_FALSE(panel.CanDropItem(engine, 1));
  EXPECT_TRUE(panel.CanDropItem(loose, 0));
  panel.DropItem(loose, 0);
  Pass();
  EXPECT_EQ(loose.Parent(), &first);
  // The other side has item objects of its own, so the parents are compared by id and not by
  // address.
  EXPECT_EQ(metaSide.Items.Find(loose.Id())->Parent()->Id(), first.Id());

  // Hiding the panel while the second page is open makes it start with the first page again.
  panel.SetVisible(false);
  panel.SetVisible(true);
  EXPECT_EQ(Shown(), &first);
}

TEST_F(StashPagesTest, TabTakesTheSelectedItem) {
  selection.SetSelected(*panel.FindItemView(engine.Id()), true);
  // With an item selected, the click moves that item to the tab's page. The page on display stays
  // the same, and the selection ends.
  ClickTab(1);
  EXPECT_EQ(engine.Parent(), &second);
  EXPECT_EQ(Shown(), &first);
  EXPECT_FALSE(selection.InteractionItem());

  // An item that doesn't fit stays, and the player gets a message.
  for (int32_t i = 0; i < 4; ++i) Put(meta::Engine, first, {i % 2 * 2, i / 2 * 2});
  // The loop put engines at (0, 0), (2, 0), (0, 2) and (2, 2); i = 3, for example, gives 3 % 2 * 2
  // = 2 and 3 / 2 * 2 = 2. They went in without the panel's help, so it is told to update.
  panel.ForceUpdate();
  // Nothing is selected here, so this click does change the page, and the engine's view can be
  // found on the second one.
  ClickTab(1);
  selection.SetSelected(*panel.FindItemView(engine.Id()), true);
  ClickTab(0);
  EXPECT_EQ(engine.Parent(), &second);
  EXPECT_NE(ShownMessage(), "");
}

TEST_F(StashPagesTest, ScreensCanOfferAnotherPage) {
  account.StashItem->Container()->RemoveItem(second);
  panel.InitializeFrom(*account.StashItem->Container(), selection, {});
  EXPECT_EQ(Tabs(), "") << "a single page needs no tab";
  int asked = 0;
  panel.SetAddPageCallback([&] { ++asked; }, {});
  Pass();
  EXPECT_EQ(Tabs(), "x-");
  // The second tab has no page behind it: a click calls the callback and leaves the first page on
  // display.
  ClickTab(1);
  EXPECT_EQ(asked, 1);
  EXPECT_EQ(Shown(), &first);
}

TEST_F(StashPagesTest, OnlyPlainContainersAreLists) {
  const auto& list = *panel.Object().FindBelow<ListItemsContainerController>();
  panel.SetVisible(false);
  panel.InitializeFrom(*first.Container(), selection, {.ShowAsList = true});
  panel.SetVisible(true);
  EXPECT_TRUE(list.IsVisible());

  const items::ItemPtr vest = account.Items.Create(meta::IdOf(meta::Rubbish));
  // Two separate grids form this container, the second starting at column 3, where the first one
  // ends. ShowAsList is set here as well, but such a container keeps its grids.
  vest->AddComponent(std::make_unique<items::SplittedContainerComponent>(
      std::vector<items::SplittedContainerData>{{{3, 2}, {0, 0}}, {{2, 4}, {3, 0}}}));
  panel.SetVisible(false);
  panel.InitializeFrom(*vest->Container(), selection, {.ShowAsList = true});
  panel.SetVisible(true);
  EXPECT_FALSE(list.IsVisible());
  EXPECT_EQ(panel.ItemsContainer(), vest->Container());
}

TEST_F(StashPagesTest, ContainersThatCanBeTakenAreShownBesideTheirContent) {
  const engine::SceneObject& place = *panel.Object().FindChild("OwnItem");
  EXPECT_FALSE(place.IsActiveSelf()) << "the stash itself can't be taken";
  items::Item& backpack = PutInStash(meta::Backpack, {5, 5});
  // This component makes the difference to the stash, whose place for the own item stayed inactive
  // above.
  backpack.AddComponent(std::make_unique<items::IsPickableComponent>());
  panel.SetVisible(false);
  panel.InitializeFrom(*backpack.Container(), selection, {});
  panel.SetVisible(true);
  const auto& tile = *place.FindBelow<ItemView>();
  EXPECT_TRUE(place.IsActiveSelf());
  EXPECT_EQ(tile.ItemId(), backpack.Id());
  EXPECT_TRUE(tile.EventsHandler);
  // The tile keeps its place but loses its handler, so it no longer passes on events.
  panel.SetInspectionViewVisible(true, false);
  EXPECT_FALSE(tile.EventsHandler) << "a container has to be searched before it is taken";
}

TEST_F(StashPagesTest, AContainerCanHaveAWindow) {
  auto& window = ShowOnScreen<ItemContainerInformationController>("UI/Items/ItemContainerInformation");
  window.SetVisible(true);
  window.InitializeFrom(first, selection, false);
  Pass(1);
  const auto* grid = window.Object().FindBelow<ItemsContainerController>();
  EXPECT_TRUE(grid->IsVisible());
  // The engine's view proves that the window shows the content of the first page, not just an
  // empty grid.
  EXPECT_TRUE(grid->View().FindItemView(engine.Id()));
  window.Object().FindChild("Close")->FindBelow<ButtonController>()->Click();
  EXPECT_FALSE(window.IsVisible());
}

}  // namespace ui
