/*
 * Counts the allocations that a frame makes with one shelter screen after another open, and
 * compares them with frames in which no screen shows. The client starts, reaches home and gets a
 * letter for its mailbox. Two baselines are then measured, one at home and one with a tab entered
 * but its controller hidden, and the later figures are held against them.
 */
#include <algorithm>

#include "GameEntryFixture.h"
#include "core/events/EventManager.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/CanvasTree.h"
#include "items/mailbox/MailboxUtils.h"
#include "meta/mailbox/MailboxEvents.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/repair/ItemTuningController.h"
#include "ui/shelter/ModulesUiController.h"

namespace app {

TEST_F(GameEntryTest, OpenScreensTakeNoMemoryWhileNothingHappens) {
  using enum meta::ShelterTabId;
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  items::MailboxDto mailbox;
  mailbox.Letters.push_back(items::MailboxUtils::CreateLetter({}));
  Client().EventManager().Publish(meta::UpdateMailboxFromDtoEventArgs(mailbox));

  // Drawing the canvases counts as part of the frame, so memory that a screen takes for drawing
  // shows up too.
  const auto frame = [this] {
    const size_t before = engine::AllocationCount();
    host.Step(0.02);
    for (engine::CanvasTree* tree : engine::CanvasTree::All()) tree->Draw();
    return engine::AllocationCount() - before;
  };
  // Returns the allocations of the quietest frame: countdowns change every second, and worlds don't tick in every
  // frame.
  const auto measure = [&frame] {
    // The first 150 frames, three seconds of 0.02 each, let the allocations of opening a screen
    // pass. The 41 measured ones span 0.82 seconds, so a countdown changes in few of them.
    for (int i = 0; i < 150; ++i) frame();
    size_t least = frame();
    for (int i = 0; i < 40; ++i) least = std::min(least, frame());
    return least;
  };
  auto& shelter = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  const auto open = [&](meta::ShelterTabId tab) {
    shelter.EnterShelterModule({.TabName = tab});
    // Visibility is checked after 191 frames, which also shows that the tab stayed open while it
    // was measured.
    const size_t allocations = measure();
    EXPECT_TRUE(shelter.IsTabVisible(shelter.GetTabUiElementId(tab))) << static_cast<int>(tab);
    return allocations;
  };
  const size_t atHome = measure();  // moving characters and ticking worlds allocate memory
  open(Inventory);
  auto& inventory = *shelter.TryGetController<ui::CharacterLootingItemsContainerController>();
  inventory.SetVisible(false);
  const size_t withoutScreen = measure();
  auto& workshop = *shelter.TryGetController<ui::ItemTuningController>();  // opened directly, since its tab is locked
  workshop.SetVisible(true);
  EXPECT_EQ(measure(), withoutScreen) << "workshop";
  workshop.SetVisible(false);
  inventory.SetVisible(true);
  EXPECT_EQ(measure(), withoutScreen) << "inventory";
  for (const meta::ShelterTabId tab : {Repair, Service, System, Shop, Craft, Mailbox, Recon, AllCraft,
                                       MoveItemsToStorage, Social, Daily, Contracts, Customization, BattlePass, Market})
    EXPECT_EQ(open(tab), withoutScreen) << static_cast<int>(tab);
  EXPECT_LE(open(Build), atHome) << "the shelter behind the screen goes on";
}

}  // namespace app
