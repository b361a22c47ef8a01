/*
 * Feeds one tracker with a sequence of character states and checks what it makes of each: the
 * current interaction, the bar, an opened item and a stun. The tracker is kept from one update to
 * the next, so each row also tests the change from the row before. The same tracker is then asked
 * to cancel, first by the button on the bar and then by TryCancel, which can hold the wish until
 * the work begins. At last it is reset.
 */
#include "TestHudData.h"
#include "battle/rules/world/InteractionData.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InteractionTracker.h"

namespace ui {

using items::InteractionId;
using Action = battle::CharacterBase::Action;

TEST_F(ScreenTest, HudShowsTheProgressOfInteractions) {
  battle::InteractionDataRepository interactions;
  const core::TypeResolver types;
  interactions.InitializeFrom(
      core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  // These are the ids that the table below expects: 1 for Default, 3 for Repair, 8 for ClimbLadder
  // and 9 for InspectDroppedItem.
  ASSERT_TRUE(interactions.Load(R"([{"Id": 1}, {"Id": 3}, {"Id": 8}, {"Id": 9}])"));
  auto& hud = Show<InGameHudController>("UI/Hud/Hud");
  auto& progress = Show<InteractionProgressController>("UI/Items/InteractionProgress");
  // Hidden at the start, so a visible bar later can only be the tracker's doing.
  progress.SetVisible(false);
  int cancelled = 0;
  InteractionTracker tracker(hud, progress, interactions, [&] { ++cancelled; });
  TestHudData character;
  // Shows this work and action, and returns the visible parts.
  const auto update = [&](std::optional<InteractionId> work, std::optional<Action> action) {
    character.work.reset();
    character.action = action;
    if (work)
      character.work = {.InteractionDataId = static_cast<int32_t>(*work), .FullDuration = 5, .CanBeStopped = true};
    // Gives the inspected item an id, which the tracker must report as opened.
    if (work == InteractionId::InspectDroppedItem) character.work->InteractableId = core::UniqueId::New();
    tracker.Update(character);
    std::string shown = tracker.CurrentData() ? std::to_string(tracker.CurrentData()->Id) : "";
    if (progress.IsVisible()) shown += " bar";
    if (!tracker.InspectedItemId().IsEmpty()) shown += " opened";
    if (tracker.IsStunned()) shown += " stunned";
    return shown;
  };
  using enum InteractionId;
  struct Tick {
    std::optional<InteractionId> work;
    std::optional<Action> action;
    const char* shown;
  };
  // The repeated row makes sure that work which goes on keeps its bar. The ladder is recognised by
  // its action alone, and must stay the same interaction when its work arrives a tick later.
  const Tick ticks[] = {{{}, {}, ""},
                        {Default, Action::PerformingInteraction, "1 bar"},
                        {Default, Action::PerformingInteraction, "1 bar"},
                        {{}, Action::None, ""},
                        {Repair, Action::PerformingContinuousOperation, "3"},  // the repair button shows the progress
                        {{}, Action::StunPerforming, " stunned"},
                        {InspectDroppedItem, Action::PerformingInteraction, "9 opened"},
                        {{}, Action::ClimbLadder, "8"},
                        {ClimbLadder, Action::ClimbLadder, "8"},
                        {{}, {}, ""}};
  for (size_t i = 0; i < std::size(ticks); ++i)
    EXPECT_EQ(update(ticks[i].work, ticks[i].action), ticks[i].shown) << "tick " << i;

  update(Default, Action::PerformingInteraction);
  progress.Object().FindBelow<ButtonController>()->Click();
  EXPECT_EQ(cancelled, 1);

  // The character can't stop a repair before it has put its weapon away.
  update({}, {});
  // The character is idle, so there is nothing to cancel.
  EXPECT_FALSE(tracker.TryCancel(character));
  character.isGettingReady = true;
  update({}, Action::RemoveEquipment);
  // True means that the wish was accepted, not that anything has stopped: the count stays at 1
  // while the character is getting ready.
  EXPECT_TRUE(tracker.TryCancel(character));
  update({}, Action::BeforeContinuousOperation);
  EXPECT_EQ(cancelled, 1);
  // The remembered wish is carried out as soon as the repair runs, without a second TryCancel.
  update(Repair, Action::PerformingContinuousOperation);
  EXPECT_EQ(cancelled, 2);
  update(ClimbLadder, Action::ClimbLadder);
  EXPECT_FALSE(tracker.TryCancel(character)) << "the key is for the menu";
  // The character is still on the ladder, so the state has to go through Reset itself and not
  // through an update.
  tracker.Reset();
  EXPECT_FALSE(progress.IsVisible() || tracker.IsStarted() || tracker.CurrentData())
      << "without a character there is no progress";
}

}  // namespace ui
