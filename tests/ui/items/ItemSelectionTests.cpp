/*
 * Checks what a tap on an item does, depending on what was selected before: select it, deselect
 * it, or move one item into the other. Tap sends a click through a bound item view and then passes
 * time so that a resulting move can complete. Results are read from the controller, from the last
 * selection event and from the parents of the items. Which items combine also depends on the
 * places registered through AddEquipment and AddContainer.
 */
#include "ItemsUiFixture.h"
#include "items/model/BaseComponent.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/screens/UiEvents.h"

namespace ui {

using meta::TestTemplate;
using AutoExpandInfo = ItemSelectionController::AutoExpandInfo;

class ItemSelectionTest : public ItemsUiTest {
 protected:
  ItemSelectionTest() {
    // Deselection arrives as an event with a null item, which sets selected back to null.
    events.Subscribe<ItemSelectedEventArgs>([this](const auto& e) { selected = e.SelectedItem.get(); }, this);
    Initialize({.EnableClickInteraction = true});
  }
  // Runs while the account of the base fixture still exists, so registered places are let go
  // before they are destroyed.
  ~ItemSelectionTest() override { selection.ClearEquipments(); }

  void Initialize(ItemSelectionController::Options options) {
    selection.InitializeFrom([this](const core::UniqueId& id) { return account.Items.Find(id); }, nullptr,
                             std::move(options));
  }
  void Tap(const items::Item& item) {
    auto& cell = ShowOnScreen<ItemView>("UI/Items/ItemView");
    cell.InitializeFrom(&item, true, true);
    engine::PointerEvent e;
    bool playSound = false;
    selection.OnItemClick(e, cell, true, playSound);
    Pass();
  }

  ItemSelectionController& selection = ShowSelection();
  const items::Item* selected = nullptr;  // the item of the last event
};

TEST_F(ItemSelectionTest, TheSecondTapPutsAnItemThere) {
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  const items::Item& backpack = PutInStash(meta::Backpack, {3, 0});
  Tap(board);
  EXPECT_EQ(selection.InteractionItem(), &board);
  EXPECT_EQ(selected, &board);
  Tap(board);
  EXPECT_FALSE(selection.InteractionItem());
  EXPECT_FALSE(selected) << "a second tap deselects the item";
  Tap(board);
  Tap(backpack);
  EXPECT_EQ(board.Parent(), &backpack);
  EXPECT_FALSE(selected);
  // The board now lies in the backpack, so this pair must not be combined once more.
  Tap(backpack);
  Tap(board);
  EXPECT_EQ(selected, &board) << "a tapped item inside of a backpack is only selected";
  EXPECT_EQ(board.Parent(), &backpack);
  const items::Item& rubbish = PutInStash(meta::Rubbish, {9, 9});
  Tap(rubbish);
  EXPECT_EQ(selected, &rubbish) << "rubbish doesn't take the board, so it is selected instead";
}

TEST_F(ItemSelectionTest, WithinAPlaceThePlayerOnlyLooksAround) {
  // Registering the places changes the rules. In the test above, where none is registered, two
  // taps put a board into a backpack of the same stash. Here the board has to go from the stash to
  // a worn backpack, and only the chip moves within its own place.
  selection.AddEquipment(&account.Loadout, nullptr, false);
  selection.AddContainer(account.StashItem->Container(), nullptr, false);
  using Slot = items::EquipmentSlotType;
  const items::Item& backpack = Equip(meta::Backpack, Slot::Backpack);
  const items::Item& torso = Equip(meta::Torso, Slot::BodyPartTorso);
  const items::Item& chip = Equip(meta::Chip, Slot::AuthenticatorChip);
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  const items::Item& otherBackpack = PutInStash(meta::Backpack, {3, 0});

  Tap(torso);
  Tap(backpack);
  EXPECT_EQ(selected, &backpack) << "worn items don't go into each other";
  Tap(otherBackpack);
  EXPECT_EQ(selected, &otherBackpack) << "a container doesn't go into another container";
  Tap(board);
  EXPECT_EQ(selected, &board) << "items in the stash don't go onto each other";
  Tap(backpack);
  EXPECT_EQ(board.Parent(), &backpack);
  Tap(chip);
  Tap(backpack);
  EXPECT_EQ(chip.Parent(), &backpack) << "a worn chip can be put into a backpack";
}

TEST_F(ItemSelectionTest, WeaponsTakeThePartThatIsTapped) {
  selection.AddContainer(account.StashItem->Container(), nullptr, false);
  const items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  const items::Item& magazine = PutInStash(meta::Magazine, {5, 0});
  Tap(rifle);
  // The tapped magazine goes into the selected rifle, the reverse of the board and the backpack,
  // and does so within one registered stash.
  Tap(magazine);
  EXPECT_EQ(magazine.Parent(), &rifle);
}

TEST_F(ItemSelectionTest, WorkOnAnItemEndsWithATap) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  const items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  // Marks the rifle as busy with an operation on its magazine; a tap on it must then leave nothing
  // selected.
  rifle.GetComponent<items::BaseComponent>()->SetParticipateInContinuousOperation(
      items::ContinuousOperationDto{.OperationId = 7, .MainItemId = magazine.Id()});
  Tap(rifle);
  EXPECT_FALSE(selected);
}

TEST_F(ItemSelectionTest, SomePanelsOpenAtFullSize) {
  struct Case {
    AutoExpandInfo info;
    const char* expected;  // for an own item, an own container, a victim's item, and a victim's container
  };
  for (const Case& c : {Case{AutoExpandInfo::Never, "0000"},
                        {AutoExpandInfo::ForContainers, "0101"},
                        {AutoExpandInfo::ForLootedItems, "0011"},
                        {AutoExpandInfo::ForLootedContainers, "0001"},
                        {AutoExpandInfo::Always, "1111"}}) {
    Initialize({.AutoExpand = c.info});
    std::string answers;
    // The digits follow these loops, so an answer stands at index 2 * isVictim + isContainer. With
    // ForContainers the ones are at 1 and 3, which gives 0101.
    for (const bool isVictim : {false, true})
      for (const bool isContainer : {false, true})
        answers += selection.ShouldAutoExpand(isContainer, isVictim) ? '1' : '0';
    EXPECT_EQ(answers, c.expected);
  }
}

}  // namespace ui
