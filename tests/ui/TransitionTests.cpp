/*
 * Tests how the loading screen fades out, is interrupted and lights its tips, and how a stack
 * shows only its topmost screen. The loading tests advance the time in exact tenths of a second
 * and look at the picture, the touch blocker and the visibility separately, since these end at
 * different times. The stack test follows two pages through Push and Pop.
 */
#include "ScreenFixture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"
#include "ui/controllers/LoadingTransitionController.h"
#include "ui/controllers/StockControllers.h"
#include "ui/controllers/tabs/StackViewController.h"

namespace ui {

class LoadingScreenTest : public ScreenTest {
 protected:
  // Counts whole steps instead of adding up seconds, so rounding can't add a step.
  void PassTenths(int count) {
    for (int i = 0; i < count; ++i) app.Step(0.1);
  }

  LoadingTransitionController& screen = Show<LoadingTransitionController>("UI/Screens/LoadingScreenTransitionView");
  const engine::SceneObject& picture = *screen.Object().FindChild("Picture");
  const engine::Graphic& block = *screen.Find<engine::Graphic>();
};

TEST_F(LoadingScreenTest, LeavesThroughTheFade) {
  // Without the fade, the screen is gone at once, before a frame passes.
  screen.SetVisible(false, false, false);
  EXPECT_FALSE(screen.IsVisible());
  // After 0.3 s the picture is still there, after 0.6 s it is gone while the screen still covers
  // the game, and after 1.6 s the screen is hidden. The rounds differ only at 1.0 s, where the
  // third argument decides about touches.
  for (int round = 0; round < 2; ++round) {
    screen.SetVisible(true, false, false);
    EXPECT_TRUE(picture.IsActiveInHierarchy());
    screen.SetVisible(false, true, round == 1);
    PassTenths(3);
    EXPECT_TRUE(picture.IsActiveInHierarchy());
    PassTenths(3);
    EXPECT_FALSE(picture.IsActiveInHierarchy());
    EXPECT_TRUE(screen.IsVisible());
    EXPECT_TRUE(block.CanBeHit());
    PassTenths(4);
    EXPECT_EQ(block.CanBeHit(), round == 0);  // in the second round, the player may begin before the fade ends
    PassTenths(6);
    EXPECT_FALSE(screen.IsVisible());
  }
}

TEST_F(LoadingScreenTest, StaysWhenTheNextLoadingBeginsMeanwhile) {
  screen.SetVisible(false, true, true);
  PassTenths(7);
  // The picture has already gone at this point of the fade. Showing the screen again must bring it
  // back and end the old fade, or the screen would vanish during the 2 s that follow.
  screen.SetVisible(true, false, false);
  PassTenths(20);
  EXPECT_TRUE(picture.IsActiveInHierarchy());
  EXPECT_TRUE(block.CanBeHit());
}

TEST_F(LoadingScreenTest, LightsOneTipAfterTheOther) {
  const auto litTips = [this] {
    std::vector<size_t> lit;
    const engine::SceneObject& row =
        *picture.FindChild("Tips")->FindChild("LoadingState")->FindChild("Tips")->FindChild("Row");
    for (size_t i = 0; i < row.ChildCount(); ++i)
      if (row.Child(i).Find<engine::CanvasGroup>()->Alpha() == 1) lit.push_back(i);
    return lit;
  };
  // Shows the screen twice, so a panel created anew each time would be counted twice below.
  screen.SetVisible(false, false, false);
  screen.SetVisible(true, false, false);
  screen.SetVisible(false, false, false);
  screen.SetVisible(true, false, false);
  PassTenths(3);
  EXPECT_EQ(picture.FindChild("Tips")->ChildCount(), 1);  // the panel is reused
  std::vector<size_t> order;
  // Ten seconds in tenths. At every step exactly one tip is fully lit, and an index is noted only
  // when it changes. The order 0, 1, 2, 0 shows that the tips start over after the last.
  for (int i = 0; i < 100; ++i) {
    PassTenths(1);
    const std::vector<size_t> lit = litTips();
    ASSERT_EQ(lit.size(), 1);
    if (order.empty() || order.back() != lit[0]) order.push_back(lit[0]);
  }
  EXPECT_EQ(order, (std::vector<size_t>{0, 1, 2, 0}));
}

TEST_F(ScreenTest, StacksShowOnlyTheLastScreen) {
  app.Assets().AddFile("Stack", R"({"format": 1, "objects": [{"name": "Stack", "rect": {}, "components": [
      {"type": "StackViewController", "_container": {"ref": "container"}, "_toDisable": [{"ref": "hint"}]}],
    "children": [{"name": "Container", "id": "container", "rect": {}}, {"name": "Hint", "id": "hint", "rect": {}}]}]})");
  app.Assets().AddFile("Page", R"({"format": 1, "objects": [{"name": "Page", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "EmptyController", "_view": {"ref": "view"}}]}]})");
  auto& stack = Show<StackViewController>("Stack");
  const engine::SceneObject& hint = *stack.Object().FindChild("Hint");
  auto& first = Show<EmptyController>("Page");
  auto& second = Show<EmptyController>("Page");
  // The hint is listed in _toDisable, so it is hidden as long as the stack holds a screen and
  // returns with the last Pop.
  stack.Push(first);
  EXPECT_FALSE(hint.IsActiveSelf());
  stack.Push(second);
  EXPECT_FALSE(first.IsVisible());
  EXPECT_TRUE(second.Object().IsBelow(stack.Object()));
  EXPECT_EQ(&stack.Pop(), &second);
  // A popped screen is detached from the stack, and Pop returns it to the caller.
  EXPECT_EQ(second.Object().Parent(), nullptr);
  EXPECT_TRUE(first.IsVisible());
  EXPECT_EQ(&stack.Pop(), &first);
  EXPECT_TRUE(hint.IsActiveSelf());
  // Popping an empty stack is an error, not a null result.
  EXPECT_THROW(stack.Pop(), engine::Error);
}

}  // namespace ui
