/*
 * Tests the panel that shows the module slots of an item: which tiles appear, in what order, and
 * what a drop on them does. Show has to come before Drop, because drops go to a visible tile of
 * the item shown last. Drop also runs the frames in which the operation is answered. The last test
 * needs no panel; it loads slot descriptions and counts the errors logged.
 */
#include "ItemsUiFixture.h"
#include "engine/testing/LogCapture.h"
#include "items/components/MagazineComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "ui/items/screens/containers/ItemSlotController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"
#include "ui/items/views/equipment/SlotsInfoAsset.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

class ModuleSlotsTest : public ItemsUiTest {
 protected:
  ModuleSlotsTest() { slots.InitializeFrom(selection); }

  // The types of all slots that have a tile, in their order.
  std::string Show(items::Item& item) {
    slots.InitializeFrom(item, true, true, true);
    std::string types;
    // Tells a hidden panel from a visible one without tiles, which gives an empty string.
    if (!slots.IsVisible()) return "hidden";
    for (const ItemSlotController* slot : slots.Object().FindAllBelow<ItemSlotController>())
      if (slot->IsVisible()) types += std::to_string(slot->SlotType());
    return types;
  }
  // Only visible tiles count, so a slot type that the shown item lacks throws.
  ItemSlotController& Slot(int32_t type) const {
    for (ItemSlotController* slot : slots.Object().FindAllBelow<ItemSlotController>())
      if (slot->IsVisible() && slot->SlotType() == type) return *slot;
    throw engine::Argument("type");
  }
  void Drop(items::Item& item, int32_t slotType) {
    engine::PointerEvent e;
    Slot(slotType).OnDropItem(e, item);
    Pass();
  }

  ItemSelectionController& selection = ShowSelection();
  SlotItemsContainerInformationController& slots = [this]() -> SlotItemsContainerInformationController& {
    // Added before the panel is made, so that it finds the descriptions. Their order, 9 before 1,
    // isn't that of the numbers.
    app.Assets().AddFile("UI/Items/SlotsInfo", R"({"format": 1, "type": "SlotsInfoAsset", "_categories": [
        {"_categoryId": 5, "_slotInfos": [{"SlotType": 9}, {"SlotType": 1}]}]})");
    return ShowOnScreen<SlotItemsContainerInformationController>("UI/Items/ModuleSlots");
  }();
};

TEST_F(ModuleSlotsTest, EverySlotHasATile) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  // The rifle shows slots 1 and 3. Slot 1 is described and comes first; slot 3 isn't but still
  // gets a tile. Slot 9 is described, yet the rifle has none.
  EXPECT_EQ(Show(rifle), "13") << "slots that the asset describes come first";
  EXPECT_EQ(Show(magazine), "hidden") << "a magazine is a module itself";
  EXPECT_EQ(Show(PutInStash(meta::Rubbish, {5, 0})), "");
  // The tiles have to come back in the same order after other items were shown.
  EXPECT_EQ(Show(rifle), "13");
}

TEST_F(ModuleSlotsTest, DropsInstallModules) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& magazine = PutInStash(meta::Magazine, {1, 0});
  items::Item& another = PutInStash(meta::Magazine, {2, 0});
  Show(rifle);
  Drop(magazine, 3);
  EXPECT_EQ(ShownMessage(), "error-not-match-slot");
  Drop(magazine, 1);
  EXPECT_EQ(magazine.Parent(), &rifle);
  // Each side has its own objects, so parents are compared by id here.
  EXPECT_EQ(metaSide.Items.Find(magazine.Id())->Parent()->Id(), rifle.Id());
  uiManager.ShowMessageBox(items::ErrorCodes::None, true);
  Drop(another, 1);
  EXPECT_EQ(ShownMessage(), "error-weapon-slot-is-busy");
}

TEST_F(ModuleSlotsTest, CartridgesGoIntoTheMagazineInItsSlot) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  items::Item& cartridges = PutInStash(meta::Cartridges, {1, 0}, 10);
  Show(rifle);
  // The slot is taken, but the cartridges go into the magazine there: all 10 are loaded and the
  // tile keeps showing the magazine. The shells below don't go in, so for them the slot is busy.
  Drop(cartridges, 1);
  EXPECT_EQ(ShownMessage(), "");
  EXPECT_EQ(metaSide.Items.Find(magazine.Id())->GetComponent<items::MagazineComponent>()->CartridgesLeft(), 10);
  EXPECT_EQ(Slot(1).Object().FindBelow<ItemView>()->ItemId(), magazine.Id());

  Drop(PutInStash(meta::Shells, {2, 0}, 10), 1);
  EXPECT_EQ(ShownMessage(), "error-weapon-slot-is-busy");
}

TEST_F(ModuleSlotsTest, EverySlotOfACategoryNeedsADescription) {
  app.Assets().AddFile("Slots", R"({"format": 1, "type": "WeaponSlotTypesNamedIdsAsset",
                                    "Entries": [{"Id": 1, "Name": "Magazine"}, {"Id": 2, "Name": "Sight"}]})");
  app.Assets().AddFile("Described", R"({"format": 1, "type": "SlotsInfoAsset", "_categories": [
      {"_categoryId": 5, "_slotsIds": {"asset": "Slots"},
       "_slotInfos": [{"SlotType": 1, "Name": "Magazine"}, {"SlotType": 9, "Name": "Receiver"}]}]})");
  // Has to exist before the asset is loaded to catch its errors. Slot 1 is both listed and
  // described. Slot 2, Sight, lacks a description, and slot 9, Receiver, is described but not
  // listed, which makes two errors.
  engine::LogCapture log;
  engine::Load<SlotsInfoAsset>("Described").Wait();
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 2) << log.Text();
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Slot=Sight"), 1);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Slot=Receiver"), 1);
}

}  // namespace ui
