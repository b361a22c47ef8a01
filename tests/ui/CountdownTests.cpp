#include "ScreenFixture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/CountdownLocalizedTimerController.h"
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

TEST_F(ScreenTest, SentencesCountDownTheSecondsThatHaveBegun) {
  app.Assets().AddFile("Wait", R"({"format": 1, "objects": [{"name": "Wait", "rect": {}, "components": [
      {"type": "Label"}, {"type": "LocalizedText", "id": "text", "string": {"table": "GlobalMap", "key": "estimate"}},
      {"type": "SecondsTimerLocalizedView", "id": "view", "_timerLocalizedText": {"ref": "text"}},
      {"type": "CountdownLocalizedTimerController", "_view": {"ref": "view"}}]}]})");
  auto& countdown = Show<CountdownLocalizedTimerController>("Wait");
  const auto& label = *countdown.Find<engine::Label>();
  countdown.StartCountdown(2.5f);
  EXPECT_EQ(label.Text(), "It usually takes about 00:03.");
  app.Step(1);
  EXPECT_EQ(label.Text(), "It usually takes about 00:02.");
  app.Step(5);
  EXPECT_EQ(label.Text(), "It usually takes about 00:00.");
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

TEST_F(CountdownTest, BarsDrawTheirShare) {
  app.Assets().AddFile("Segment", R"({"format": 1, "objects": [{"name": "Segment", "rect": {}, "components": [
    {"type": "Image"}]}]})");
  app.Assets().AddFile("Bars", R"({"format": 1, "objects": [{"id": "root", "name": "Bars", "rect": {"size": [80, 200]},
    "components": [{"type": "RectMask", "id": "mask"},
      {"type": "RectMaskProgressBarView", "_fillMask": {"ref": "mask"}},
      {"type": "SegmentedProgressBarView", "_segmentTemplate": {"asset": "Segment"}, "_segmentsRoot": {"ref": "root"},
       "_activeSegmentColor": "#FF0000FF"}]}]})");
  auto& uncovering = Show<RectMaskProgressBarView>("Bars");
  uncovering.SetProgress(25);
  EXPECT_EQ(uncovering.Find<engine::RectMask>()->Padding(), engine::Vec4(0, 0, 0, 150));

  auto& segments = *uncovering.Find<SegmentedProgressBarView>();
  segments.SetProgress(50);  // of 33 segments the 17th has only half its share
  const auto isLit = [&](size_t i) {
    return segments.Object().Child(i).Find<engine::Image>()->GetColor() == engine::Color(1, 0, 0, 1);
  };
  ASSERT_EQ(segments.Object().ChildCount(), 33u);
  EXPECT_TRUE(isLit(15));
  EXPECT_FALSE(isLit(16));
}

}  // namespace ui
