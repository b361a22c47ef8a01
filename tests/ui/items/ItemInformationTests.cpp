/*
 * Checks the panel and the buttons that appear for an item: turning, splitting, looking into
 * containers, listed attributes, and their place on the screen. The fixture builds the action list
 * and the split dialog from their templates, connects them through a scope of its own and ties the
 * action list to a selection. Tests start an interaction directly or by selecting a cell, press
 * buttons by name, and let Pass run before they look at metaSide or at corners on the screen.
 */
#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "items/components/BodyComponents.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "ui/items/screens/containers/ItemSlotController.h"
#include "ui/items/screens/dragging/ItemReceiverView.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemAttributesInformationController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/equipment/LevelArmorView.h"
#include "ui/items/views/item/ItemInformationView.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

class ItemInformationTest : public ItemsUiTest {
 protected:
  ItemInformationTest() {
    // The scope adds the items manager and the split dialog to the common services. The dialog has
    // to exist before Build, as it is registered as an instance, and gets its own services only
    // afterwards.
    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    split = &Make<SplitItemController>("UI/Items/SplitItem");
    // Hidden at first, so that StacksAreSplit can tell that the Split button has opened it.
    split->SetVisible(false);
    b.Instance(*split);
    own = b.Build();
    InjectScreen(*own, split->Object());
    actions = &Make<ItemActionListController>("UI/Items/ItemActionList");
    InjectScreen(*own, actions->Object());
    app.Assets().AddFile("Selection", R"({"format": 1, "objects": [{"name": "Selection", "components": [
        {"type": "BaseView", "id": "view"}, {"type": "ItemSelectionController", "_view": {"ref": "view"}}]}]})");
    selection = &ShowOnScreen<ItemSelectionController>("Selection");
    // The two controllers refer to each other: the selection gets the action list here, and the
    // action list gets the selection in the next call.
    selection->InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, actions, {});
    actions->InitializeFrom(*selection, {});
  }

  // Copies the template below the base canvas and returns the first T in it. The template has to
  // contain one, as the result is dereferenced at once.
  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Shows the panel straight away. The whole canvas serves as the cell, so tests that care about
  // the position call StartInteraction with a cell of their own.
  void Open(items::Item& item) {
    actions->StartInteraction(item, /*autoExpandInfo=*/true, uiManager.BaseCanvas().GetRect(), false, {}, false);
    Pass();
  }
  // Clicks the button. Returns whether the player can see and press it.
  bool Press(std::string_view button) const {
    // Inactive buttons are passed over, because a hidden one may have the same name. Click is
    // called directly, so something that lies over the button isn't noticed.
    for (const ButtonController* each : uiManager.Object().FindAllBelow<ButtonController>()) {
      if (each->Object().Name() != button || !each->Object().IsActiveInHierarchy()) continue;
      each->Click();
      return true;
    }
    return false;
  }

  // The order of the members matters: the items manager is built from the two above it, and the
  // scope that refers to the manager is declared later and so destroyed earlier.
  const meta::TestDesignData& design = meta::TestDesignData::Get();
  items::ItemPresetDataRepository presets;
  UiItemsManager uiItems{design.Templates, presets};
  std::unique_ptr<engine::Scope> own;
  SplitItemController* split;
  ItemSelectionController* selection;
  ItemActionListController* actions;
};

TEST_F(ItemInformationTest, ItemsAreTurnedWhereThereIsRoom) {
  items::Item& board = PutInStash(meta::Board, {9, 0});  // takes 1 x 3 cells, at the right edge
  Open(board);
  EXPECT_TRUE(actions->IsShowItemInfo(board.Id()));
  EXPECT_FALSE(Press("Split"));
  ASSERT_TRUE(Press("Rotate"));
  Pass();
  EXPECT_TRUE(metaSide.Items.Find(board.Id())->IsRotated());
  // Turned, the board is 3 cells wide. From column 9 it would reach column 11, but the stash ends
  // with column 9, so it moves to column 7 and takes 7 to 9.
  EXPECT_EQ(metaSide.StashItem->Container()->GetItemPosition(*metaSide.Items.Find(board.Id())), items::Cell(7, 0));
}

TEST_F(ItemInformationTest, StacksAreSplit) {
  items::Item& rations = PutInStash(meta::Ration, {0, 0}, 5);
  Open(rations);
  ASSERT_TRUE(Press("Split"));
  ASSERT_TRUE(split->IsVisible());
  // Of 5 rations, Max selects 4 and Less goes back to 3. Confirm moves these 3 to a new stack and
  // leaves 2. At the maximum the Max button is inactive, which is why the second press fails.
  EXPECT_TRUE(Press("Max"));
  EXPECT_FALSE(Press("Max"));  // a unit has to stay in the stack
  EXPECT_TRUE(Press("Less"));
  ASSERT_TRUE(Press("Confirm"));
  Pass();
  EXPECT_EQ(metaSide.Items.Find(rations.Id())->GetComponent<items::StackableComponent>()->Quantity, 2);
  EXPECT_FALSE(actions->IsShowItemInfo(rations.Id()));
}

TEST_F(ItemInformationTest, ContainersAreSearchedBeforeTheyAreShown) {
  items::Item& backpack = PutInStash(meta::Backpack, {0, 0});
  // Nothing but Open follows, so opening the item has to do the search by itself.
  backpack.Container()->SetInspected(false);
  Open(backpack);
  EXPECT_TRUE(backpack.Container()->IsInspected());
  EXPECT_TRUE(actions->IsShowContainer());

  items::Item& board = Put(meta::Board, backpack, {0, 0});
  Open(board);  // the panel shows an item inside of the backpack
  EXPECT_TRUE(actions->IsShowItemInfo(board.Id()));
  // Back returns to the backpack and keeps the panel open, while Close ends the interaction.
  ASSERT_TRUE(Press("Back"));
  EXPECT_TRUE(actions->IsShowItemInfo(backpack.Id()));
  ASSERT_TRUE(Press("Close"));
  EXPECT_FALSE(actions->IsVisible());
}

TEST_F(ItemInformationTest, ThePanelClosesWhenSomebodyElseTakesTheItem) {
  selection->AddContainer(account.StashItem->Container(), nullptr, false);
  items::Item& board = PutInStash(meta::Board, {0, 0});
  Open(board);
  EXPECT_TRUE(actions->IsShowItemInfo(board.Id()));
  // The item is taken from the client's container directly, without a button or an operation, so
  // the panel has to notice the change on its own.
  account.StashItem->Container()->RemoveItem(board);
  Pass();
  EXPECT_FALSE(actions->IsVisible());
  selection->ClearEquipments();
}

TEST_F(ItemInformationTest, ItemsAreDroppedIntoThePanelButNotThroughIt) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  const items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  const items::Item& cartridges = PutInStash(meta::Cartridges, {9, 0}, 10);
  auto& stash = ShowOnScreen<ItemsContainerController>("UI/Items/ItemsContainer");
  stash.InitializeFrom(*account.StashItem->Container(), *selection, {});
  // Moves the stash behind the panel, which was created earlier. The drop below needs the panel on
  // top.
  stash.Object().SetFirstSibling();
  Open(rifle);  // covers the left part of the stash

  // Cells are 68 wide and y counts from the bottom of a screen 1080 high, so column 9 of the top
  // row has its middle at 9 * 68 + 34 = 646 and 1080 - 34 = 1046. The finger rests there before it
  // moves, and a pass follows each step.
  const auto dragCartridgesTo = [this](float x, float y) {
    app.Touch(0).Down(9 * 68 + 34, 1080 - 34);
    Pass(0.3);
    app.Touch(0).Move(x, y);
    Pass();
    app.Touch(0).Up();
    Pass();
  };
  // At x = 200 there is a free cell of the stash, column 2, under the panel. The cartridges stay
  // at (9, 0) only if the panel keeps the drop from reaching it.
  dragCartridgesTo(200, 1080 - 34);
  EXPECT_EQ(account.StashItem->Container()->GetItemPosition(cartridges), items::Cell(9, 0));

  // Looks for the slot that holds the magazine and drags to its middle, taken from two opposite
  // corners. If no slot matched, nothing would be dragged and the count of 10 below would fail.
  for (const ItemSlotController* slot : actions->Object().FindAllBelow<ItemSlotController>()) {
    if (slot->SlotType() != 1) continue;
    const auto corners = engine::RectTransform::Of(slot->Object())->WorldCorners();
    dragCartridgesTo((corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2);
  }
  EXPECT_EQ(metaSide.Items.Find(magazine.Id())->GetComponent<items::MagazineComponent>()->CartridgesLeft(), 10);
  stash.Clear();
}

TEST_F(ItemInformationTest, ItemsListTheirAttributes) {
  auto& attributes = Make<ItemAttributesInformationController>("UI/Items/ItemAttributes");
  InjectScreen(*own, attributes.Object());
  const items::ItemPtr armor = items::Item::CreateDefault();
  armor->AddComponent(std::make_unique<items::ArmorComponent>(items::ArmorComponentData{}));
  armor->AddComponent(
      std::make_unique<items::DurabilityComponent>(items::DurabilityComponentData{.MaxDurability = 50}));
  auto& durability = *armor->GetComponent<items::DurabilityComponent>();
  durability.SetMaxDurability(40);
  durability.SetDurability(34.2f);
  auto info = std::make_unique<items::InfoComponent>();
  // The attribute meant for the end is given first, so the expected order can't come from the
  // order of the list.
  info->SetAttributes({{.Value = "last", .AfterMainAttributes = true}, {.Value = "first"}});
  armor->AddComponent(std::move(info));
  attributes.InitializeFrom(*armor);

  std::vector<std::string> values;
  // The last text in a row is its value.
  for (const ItemAttributeView* row : attributes.Object().FindAllBelow<ItemAttributeView>())
    values.push_back(row->Object().FindAllBelow<engine::LocalizedText>().back()->GetString().Text());
  // 34.2 is rounded up to 35; rounding to the nearest would give 34. Then come the present maximum
  // of 40 and, in brackets, the original 50. The armor component adds no row here.
  EXPECT_EQ(values, (std::vector<std::string>{"first", "35/40 (50)", "last"}));

  // The same controller is filled again, so the rows of the armor have to go.
  attributes.InitializeFrom(*items::Item::CreateDefault());
  EXPECT_FALSE(attributes.HasAttributes());
}

TEST_F(ItemInformationTest, OnlyArmorHasAClass) {
  const auto& head = Make<ItemInformationView>("UI/Items/ItemInformation");
  const auto& level = *head.Object().FindBelow<LevelArmorView>();
  items::Item& armor = PutInStash(meta::Rubbish, {0, 0});
  armor.AddComponent(std::make_unique<items::ArmorComponent>(items::ArmorComponentData{.ArmorClass = 3}));
  head.InitializeFrom(armor, {});
  EXPECT_TRUE(level.IsVisible());
  // The view has one child for each step of the armor class, here 3.
  EXPECT_EQ(level.Object().ChildCount(), 3u);
  // The view is used again for an item without armor and must not keep the class of the one
  // before.
  head.InitializeFrom(PutInStash(meta::Rubbish, {1, 0}), {});
  EXPECT_FALSE(level.IsVisible());
}

TEST_F(ItemInformationTest, WeaponsTellThatAPartIsMissing) {
  const auto& head = Make<ItemInformationView>("UI/Items/ItemInformation");
  // Fills the view anew for each question, since the rifle changes between the two calls without
  // the view being told.
  const auto tells = [&](const items::Item& item) {
    head.InitializeFrom(item, {});
    return std::ranges::any_of(head.Object().FindAllBelow<engine::Label>(), [](const engine::Label* label) {
      return label->Text() == "Can't fire: a part is missing";
    });
  };
  items::FirearmComponentData data;
  data.ModificationSlots = {{.Type = items::WeaponSlotType::Magazine, .IsRequiredToEquip = true}};
  items::Item& rifle = PutInStash(meta::Rubbish, {0, 0});
  rifle.AddComponent(std::make_unique<items::FirearmComponent>(data));
  EXPECT_TRUE(tells(rifle));
  const items::ItemPtr magazine = items::Item::CreateDefault();
  magazine->AddComponent(std::make_unique<items::MagazineComponent>(items::MagazineComponentData{.Capacity = 5}));
  ASSERT_TRUE(rifle.Container()->AddItem(*magazine));
  EXPECT_FALSE(tells(rifle));
}

TEST_F(ItemInformationTest, ButtonsHideNoOtherItemAndNoText) {
  // Two items are neighbours in row 5, so each leaves its buttons one good side, away from the
  // other. The third has no neighbour and shows which side is preferred.
  const auto& alone = PutInStash(meta::Rubbish, {5, 1});
  const auto& left = PutInStash(meta::Rubbish, {4, 5});
  const auto& right = PutInStash(meta::Rubbish, {5, 5});
  auto& grid = ShowOnScreen<ItemsContainerController>("UI/Items/ItemsContainer");
  grid.InitializeFrom(*account.StashItem->Container(), *selection, {});
  Pass();
  const auto cornersOf = [](const engine::SceneObject& object) {
    return engine::RectTransform::Of(object)->WorldCorners();
  };
  const engine::SceneObject& buttons = *actions->Object().FindChild("Buttons");
  const auto select = [&](const items::Item& item) {
    ItemView& cell = *grid.View().FindItemView(item.Id());
    selection->SetSelected(cell, false);
    Pass();
    return std::pair(cornersOf(buttons), cornersOf(cell.Object()));
  };
  // Corner 0 is the lower left and corner 2 the upper right one. Buttons that overlap the cell are
  // on neither side and fail one of the two checks; 0.1 allows for rounding.
  const auto expectSide = [&](const items::Item& item, bool isLeft) {
    const auto [area, itself] = select(item);
    EXPECT_EQ(area[2].x <= itself[0].x + 0.1f, isLeft);
    EXPECT_EQ(area[0].x >= itself[2].x - 0.1f, !isLeft);
  };
  expectSide(left, true);
  expectSide(right, false);
  expectSide(alone, true);

  app.Assets().AddFile("Title", R"({"format": 1, "objects": [{"name": "Title", "rect": {"size": [20, 20]},
      "components": [{"type": "Label", "text": "Stash"}]}]})");
  // Remembers where the buttons of the lone item stood, then puts a title in the middle of that
  // place. The buttons now have to go to the right.
  const auto area = select(alone).first;
  engine::RectTransform& title = *engine::RectTransform::Of(ShowOnScreen<engine::Label>("Title").Object());
  title.SetPosition((area[0] + area[2]) * 0.5f);
  // Without this the item would still be selected, and selecting it again might not place the
  // buttons anew.
  selection->ResetSelection();
  expectSide(alone, false);

  // Of a button to the left and a title everywhere else, the title is hidden.
  const auto& receiver = ShowOnScreen<ItemReceiverView>("UI/Items/ItemReceiverButton");
  receiver.Object().FindBelow<engine::Label>()->SetText("Throw away");
  engine::RectTransform& button = *engine::RectTransform::Of(receiver.Object());
  button.SetSizeDelta({10, 10});
  // The button takes the left place. The title's pivot is on its left edge, so it starts 5 to the
  // right of that place and, being 2000 wide, covers the cell and the other side as well.
  button.SetPosition((area[0] + area[2]) * 0.5f);
  title.SetSizeDelta({2000, 2000});
  title.SetPivot({0, 0.5f});
  title.SetPosition({area[2].x + 5, area[0].y, area[0].z});
  selection->ResetSelection();
  expectSide(alone, false);
  grid.Clear();
}

TEST_F(ItemInformationTest, TheContentOfABagIsShownBesideIt) {
  items::Item& bag = PutInStash(meta::Backpack, {0, 0});
  bag.Container()->SetInspected(true);
  selection->AddContainer(account.StashItem->Container(), nullptr, false);
  app.Assets().AddFile("Cell", R"({"format": 1, "objects": [{"name": "Cell", "rect": {"size": [190, 90]},
      "components": [{"type": "BaseView"}]}]})");
  engine::RectTransform& cell = *engine::RectTransform::Of(ShowOnScreen<BaseView>("Cell").Object());
  // Near the left edge and near the right one, the panel has room on different sides. The check
  // accepts either side, with a tolerance of 1, but no overlap with the cell.
  for (const float place : {0.1f, 0.9f}) {
    cell.SetAnchors({place, 0.5f});
    Pass();
    actions->StartInteraction(bag, /*autoExpandInfo=*/true, cell, false, {}, false);
    Pass();
    const engine::SceneObject& panel =
        actions->Object().FindBelow<ItemInformationController>(engine::Search::Active)->Object();
    const auto area = engine::RectTransform::Of(panel)->WorldCorners(), itself = cell.WorldCorners();
    EXPECT_TRUE(area[0].x >= itself[2].x - 1 || area[2].x <= itself[0].x + 1) << place;
    // Closes the panel, so that the second round places it from the start.
    actions->StopInteraction(bag.Id());
  }
}

TEST_F(ItemInformationTest, PanelAndButtonsStayOnTheScreenWhenItGetsNarrower) {
  app.Assets().AddFile("Cell", R"({"format": 1, "objects": [{"name": "Cell",
      "rect": {"anchorMin": [0.08, 0.5], "anchorMax": [0.08, 0.5], "size": [40, 40]}, "components": [{"type": "BaseView"}]}]})");
  engine::RectTransform& cell = *engine::RectTransform::Of(ShowOnScreen<BaseView>("Cell").Object());
  items::Item& item = PutInStash(meta::Rubbish, {0, 0});
  // The flag is passed on as autoExpandInfo: false shows just the buttons, true the panel.
  for (const bool isPanel : {false, true}) {
    app.Renderer().SetScreenSize(2400, 1080);
    Pass();
    actions->StartInteraction(item, isPanel, cell, false, {}, false);
    Pass();
    // The screen shrinks while the interaction goes on, and nothing starts it again, so the open
    // view has to be placed anew by itself. The cell sits at 8 % of the width, which makes the
    // left edge the critical one.
    app.Renderer().SetScreenSize(1080, 1080);
    Pass();
    const engine::SceneObject& shown =
        isPanel ? actions->Object().FindBelow<ItemInformationController>(engine::Search::Active)->Object()
                : *actions->Object().FindChild("Buttons");
    EXPECT_TRUE(shown.IsActiveInHierarchy());
    EXPECT_GE(engine::RectTransform::Of(shown)->WorldCorners()[0].x, 0) << isPanel;
  }
}

}  // namespace ui
