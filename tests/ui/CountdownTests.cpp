#include "ScreenFixture.h"
#include "engine/ui/Label.h"
#include "ui/controllers/CountdownWithProgressController.h"
#include "ui/controllers/ProgressBarController.h"

namespace ui {

struct CountdownTest : ScreenTest {
  CountdownTest() {
    app.Assets().AddFile("Countdown", R"({"format": 1, "objects": [{"name": "Countdown", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "Label", "id": "label"},
      {"type": "Image", "id": "image", "kind": "Filled"},
      {"type": "DigitalClockTimerView", "id": "timer", "_timerLabel": {"ref": "label"}, "_timerFormat": "m\\:ss"},
      {"type": "RadialProgressBarView", "id": "bar", "_fillBar": {"ref": "image"}},
      {"type": "ProgressBarController", "_view": {"ref": "bar"}},
      {"type": "CountdownWithProgressController", "_view": {"ref": "view"}, "_progressBar": {"ref": "bar"},
       "_timerView": {"ref": "timer"}}]}]})");
  }
};

TEST_F(CountdownTest, CountsDownOnceAndTellsWhenItIsOver) {
  auto& countdown = Show<CountdownWithProgressController>("Countdown");
  const auto& label = *countdown.Find<engine::Label>();
  const auto& bar = *countdown.Find<AbstractProgressBarView>();
  int finished = 0;
  countdown.SetOnCountdownFinishedCallback([&] { ++finished; });

  countdown.StartCountdown(60, 20);
  EXPECT_EQ(label.Text(), "0:20");
  EXPECT_EQ(bar.GetProgress(), 40);
  app.Step(15);
  EXPECT_EQ(label.Text(), "0:05");
  EXPECT_EQ(finished, 0);
  for (int i = 0; i < 3; ++i) app.Step(6);
  EXPECT_EQ(label.Text(), "0:00");
  EXPECT_EQ(bar.GetProgressPercent(), 1);
  EXPECT_EQ(finished, 1);
}

TEST_F(CountdownTest, NewProgressStartsWhereTheOldOneIs) {
  auto& bar = Show<ProgressBarController>("Countdown");
  bar.SetProgress(100, true, 2.0f);
  app.Step(1);
  EXPECT_NEAR(bar.GetProgress(), 50, 1);
  bar.SetProgress(0, true, 1.0f);
  app.Step(0.5);
  EXPECT_NEAR(bar.GetProgress(), 25, 1);
  bar.SetProgress(250, true, 0.0f);
  EXPECT_EQ(bar.GetProgress(), 100);
}

}  // namespace ui
