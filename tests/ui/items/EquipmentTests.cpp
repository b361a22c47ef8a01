/*
 * Checks how the equipment panel shows a loadout, takes items dropped on or tapped into its slots,
 * and answers unsuitable ones with a hint. A test fills an Equipment, hands it to the panel with
 * Show, then works on slots found by their type. Drop and Tap call the slot's handlers directly
 * and end with Pass, so the panel, the client's account and metaSide can be compared right after
 * them.
 */
#include "ItemsUiFixture.h"
#include "items/components/BodyComponents.h"
#include "items/events/ItemEvents.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using items::EquipmentSlotType;
using Highlighting = HighlightingView::Highlighting;

struct EquipmentTest : ItemsUiTest {
  EquipmentTest() {
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr,
                             {.EnableClickInteraction = true});
  }
  // Lets go of the equipment before the base class destroys the account. A test that shows a local
  // Equipment has to clear the panel itself, because its locals are gone before this runs.
  ~EquipmentTest() override { panel.Clear(); }

  void Show(items::Equipment& equipment) {
    panel.InitializeFrom(equipment, items::ItemSlotAccess::ForOwner, selection);
  }
  EquipSlotView& SlotOf(EquipmentSlotType type) {
    for (EquipSlotView* slot : panel.View().Slots())
      if (slot->SlotType() == type) return *slot;
    throw engine::Error("no such slot is shown");
  }
  // Null means that the cell is hidden, or that its id isn't in account.Items. Items made for a
  // test therefore have to be created there.
  const items::Item* ShownIn(EquipmentSlotType type) {
    const ItemView& cell = SlotOf(type).ItemView();
    return cell.IsVisible() ? account.Items.Find(cell.ItemId()) : nullptr;
  }
  void Drop(items::Item& item, EquipmentSlotType type) {
    engine::PointerEvent e;
    SlotOf(type).OnDropItem(e, item);
    Pass();
  }
  void Tap(EquipmentSlotType type) {
    engine::PointerEvent e;
    SlotOf(type).OnPointer(engine::PointerKind::Click, e);
    Pass();
  }
  Highlighting HighlightingOf(EquipmentSlotType type, items::Item& item) {
    bool showLinkMark = false, showLockedView = false;
    return panel.GetHighlighting(SlotOf(type), item, showLinkMark, showLockedView);
  }

  // The asset is added inside the initializer because ShowOnScreen asks for it by name. Both
  // references are bound before the constructor's body, which already uses the selection.
  ItemSelectionController& selection = [this]() -> ItemSelectionController& {
    app.Assets().AddFile("Selection", R"({"format": 1, "objects": [{"name": "Selection", "components": [
        {"type": "BaseView", "id": "view"}, {"type": "ItemSelectionController", "_view": {"ref": "view"}}]}]})");
    return ShowOnScreen<ItemSelectionController>("Selection");
  }();
  // The list names the slots to show, but doesn't set their order or create them: Backpack comes
  // first here, yet the first test finds PrimaryWeapon in front and four slots instead of seven.
  EquipmentController& panel = [this]() -> EquipmentController& {
    app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"template": "UI/Items/EquipmentPanel", "set": {
        "controller._overrideVisibleSlots": true,
        "controller._overrideVisibleSlotList": ["Backpack", "PrimaryWeapon", "AuthenticatorChip", "AssaultVest", "Armor", "SafeStash",
                                                "RepairKitSlot"]}}]})");
    return ShowOnScreen<EquipmentController>("Panel");
  }();
};

TEST_F(EquipmentTest, SlotsTakeDroppedAndTappedItems) {
  Equip(meta::Backpack, EquipmentSlotType::Backpack);
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& chip = PutInStash(meta::Chip, {0, 4});
  items::Item& board = PutInStash(meta::Board, {0, 6});
  Show(account.Loadout);
  ASSERT_EQ(panel.View().Slots().size(), 4u) << "the panel shows only slots that the loadout has";
  EXPECT_EQ(panel.View().Slots()[0]->SlotType(), EquipmentSlotType::PrimaryWeapon)
      << "the slots have the panel's order";
  EXPECT_FALSE(ShownIn(EquipmentSlotType::PrimaryWeapon));

  EXPECT_EQ(HighlightingOf(EquipmentSlotType::PrimaryWeapon, rifle), Highlighting::Available);
  Drop(rifle, EquipmentSlotType::PrimaryWeapon);
  EXPECT_EQ(ShownIn(EquipmentSlotType::PrimaryWeapon), &rifle);
  EXPECT_TRUE(metaSide.Loadout.IsEquipped(rifle.Id()));

  // The slot is taken by the backpack, which can hold the board, so the drop goes into that item.
  Drop(board, EquipmentSlotType::Backpack);
  EXPECT_EQ(board.Parent(), account.Loadout.GetItemFromSlot(EquipmentSlotType::Backpack))
      << "the board goes into the backpack";

  // The selection works on cells, so the chip needs one of its own. The tap then equips the chip
  // selected there and ends the interaction.
  ItemView& cell = ShowOnScreen<ItemView>("UI/Items/ItemView");
  cell.InitializeFrom(&chip, false, true);
  selection.SetSelected(cell, true);
  ASSERT_EQ(selection.InteractionItem(), &chip);
  Tap(EquipmentSlotType::AuthenticatorChip);
  EXPECT_EQ(ShownIn(EquipmentSlotType::AuthenticatorChip), &chip);
  EXPECT_FALSE(selection.InteractionItem());
}

TEST_F(EquipmentTest, RefusedItemsShowAReason) {
  Show(account.Loadout);
  const std::pair<meta::TestTemplate, const char*> cases[] = {
      {meta::Torso, "error-not-compatible-body-part-slot"},
      {meta::Rubbish, "error-not-perform-on-current-screen"},  // fits there, but nothing may be put in
  };
  for (const auto& [itemTemplate, message] : cases) {
    items::Item& item = PutInStash(itemTemplate, {0, 0});
    EXPECT_EQ(HighlightingOf(EquipmentSlotType::SafeStash, item), Highlighting::NotAvailable);
    Drop(item, EquipmentSlotType::SafeStash);
    EXPECT_EQ(ShownHint(), message);
    EXPECT_EQ(item.Parent(), account.StashItem.get());
    // Both sides are emptied, as the next case uses cell {0, 0} again.
    for (meta::TestAccount* side : {&account, &metaSide}) side->StashItem->Container()->RemoveAllItems();
    Pass();
  }
}

// The order gives the indexes that the tests use: 0 is the slot for the vest, 1 the one for armor.
static items::EquipmentSettingsData SlotsForVestAndArmor() {
  items::EquipmentSettingsData settings;
  for (const auto type : {EquipmentSlotType::AssaultVest, EquipmentSlotType::Armor})
    settings.ItemSlots.emplace_back(static_cast<int32_t>(type));
  return settings;
}

TEST_F(EquipmentTest, ArmoredVestsFillTheSlotForArmor) {
  const items::EquipmentSettingsData settings = SlotsForVestAndArmor();
  items::Equipment clothes(core::UniqueId::New(), settings);
  const items::ItemPtr vest = account.Items.Create(meta::IdOf(meta::Rubbish));
  vest->AddComponent(std::make_unique<items::ArmorComponent>());
  Show(clothes);
  EXPECT_FALSE(ShownIn(EquipmentSlotType::Armor));
  // The panel is already shown and no Pass follows, so it has to react to the change at once. One
  // item at index 0 now appears in two cells.
  clothes.EquipItem(*vest, 0);
  EXPECT_EQ(ShownIn(EquipmentSlotType::AssaultVest), vest.get());
  EXPECT_EQ(ShownIn(EquipmentSlotType::Armor), vest.get());
  EXPECT_FALSE(SlotOf(EquipmentSlotType::Armor).ItemView().EventsHandler)
      << "the vest can't be dragged out of the armor's slot";
  clothes.RemoveItemFromSlot(0);
  EXPECT_FALSE(ShownIn(EquipmentSlotType::Armor));
  panel.Clear();
}

TEST_F(EquipmentTest, ArmoredVestsTellWhatIsInTheirPlace) {
  const items::EquipmentSettingsData settings = SlotsForVestAndArmor();
  items::Equipment clothes(core::UniqueId::New(), settings);
  const items::ItemPtr rig = account.Items.Create(meta::IdOf(meta::SafeStash));
  rig->Container()->SetInspected(true);
  rig->Container()->AddItem(*account.Items.Create(meta::IdOf(meta::Chip)));
  clothes.EquipItem(*rig, 0);
  items::Item& vest = PutInStash(meta::Engine, {0, 0});
  vest.AddComponent(std::make_unique<items::ArmorComponent>());
  Show(clothes);
  // Index 1 is empty, but the rig at index 0 makes both slots refuse the armored vest. The flags
  // start as false in each round, so isMarked can't be left over.
  for (const auto type : {EquipmentSlotType::AssaultVest, EquipmentSlotType::Armor}) {
    bool showLinkMark = false, isMarked = false;
    EXPECT_EQ(panel.GetHighlighting(SlotOf(type), vest, showLinkMark, isMarked), Highlighting::NotAvailable);
    EXPECT_TRUE(isMarked);
    Drop(vest, type);
    EXPECT_EQ(ShownHint(), "place-taken");
    Pass(3);
  }
  panel.Clear();
}

}  // namespace ui
