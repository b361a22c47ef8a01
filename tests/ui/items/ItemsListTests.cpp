#include "ItemsUiFixture.h"
#include "engine/ui/Label.h"
#include "items/equipment/Equipment.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/ItemSelectionController.h"
#include "ui/items/views/ItemViewDataAdapter.h"
#include "ui/items/views/ListItemsContainerController.h"

namespace ui {

TEST_F(ItemsUiTest, ListsFollowTheirContainerAndLetItemsBeTaken) {
  Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  PutInStash(meta::Rubbish, {5, 5});
  auto& list = ShowOnScreen<ListItemsContainerController>("UI/Items/ItemsList");
  ItemSelectionController selection;
  list.InitializeFrom(account.Loadout);
  list.InitializeFrom(*account.StashItem->Container(), selection, {});
  Pass();
  const auto rows = [&] { return list.Object().FindAllBelow<ItemViewDataAdapter>(engine::Search::Active); };
  ASSERT_EQ(rows().size(), 2u);

  rows()[0]->Object().FindBelow<ButtonController>()->Click();
  Pass();
  EXPECT_EQ(rows().size(), 1u);
  EXPECT_TRUE(account.Loadout.ContainsItem(board.Id()));
  EXPECT_TRUE(metaSide.Loadout.ContainsItem(board.Id()));
  PutInStash(meta::Rubbish, {7, 7});
  list.Clear();
  EXPECT_TRUE(rows().empty());
}

}  // namespace ui
