/*
 * Checks buttons that accept an item and move it on, either into a container or onto a character.
 * The fixture builds a tiny screen asset for each controller and shows it. Each call of
 * ProcessReceivedItem is followed by a Pass before the result is read, which gives the move time
 * to finish.
 */
#include "ItemsUiFixture.h"
#include "ui/items/screens/character/SwapButtonsPanelController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"

namespace ui {

class ItemReceiverTest : public ItemsUiTest {
 protected:
  ItemReceiverTest() {
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr, {});
  }

  template <class T>
  T& Make(const std::string& type, const std::string& view = "ItemReceiverView") {
    // The type name serves as both asset path and component type. The view component has an id, by
    // which the controller's _view field refers to it.
    app.Assets().AddFile(type, R"({"format": 1, "objects": [{"name": "Button", "components": [
        {"type": ")" + view + R"(", "id": "view"}, {"type": ")" +
                                   type + R"(", "_view": {"ref": "view"}}]}]})");
    return ShowOnScreen<T>(type);
  }

  ItemSelectionController& selection = Make<ItemSelectionController>("ItemSelectionController", "BaseView");
};

TEST_F(ItemReceiverTest, ContainersPassItemsToInnerContainers) {
  items::Item& safe = PutInStash(meta::SafeStash, {0, 0});  // has 2 x 2 cells
  items::Item& backpack = Put(meta::Backpack, safe, {0, 0});
  items::Item& board = PutInStash(meta::Board, {5, 0});
  auto& button = Make<PutToContainerButtonController>("PutToContainerButtonController");
  button.InitializeFrom(&safe, selection);
  // The 1 x 3 board cannot lie in the 2 x 2 safe, so it has to go on into the backpack there.
  button.ProcessReceivedItem(board);
  Pass();
  EXPECT_EQ(board.Parent(), &backpack);
  button.ProcessReceivedItem(board);
  Pass();
  EXPECT_EQ(board.Parent(), &backpack) << "the item stays in the inner container";
  button.SetVisible(false);
  button.SetVisible(true);
  EXPECT_FALSE(button.IsVisible()) << "a hidden button forgets its container";
}

TEST_F(ItemReceiverTest, CharactersWearOrStoreReceivedItems) {
  items::Item& backpack = PutInStash(meta::Backpack, {0, 0});
  items::Item& board = PutInStash(meta::Board, {5, 0});
  auto& button = Make<TakeButtonController>("TakeButtonController");
  button.InitializeFrom(&account.Loadout, selection);
  button.ProcessReceivedItem(backpack);
  Pass();
  EXPECT_TRUE(account.Loadout.IsEquipped(backpack));
  button.ProcessReceivedItem(board);
  Pass();
  EXPECT_TRUE(account.Loadout.ContainsItem(board.Id()));
  EXPECT_EQ(ShownMessage(), "");
}

}  // namespace ui
