/*
 * Checks timers, stopwatches and progress bars by moving the clock a known number of seconds with
 * app.Step() and comparing what is drawn. Controllers keep the time or progress, and views turn it
 * into label text, image fill, mask padding or coloured segments. The fixture supplies a template
 * in which a countdown and a progress controller refer to the same bar; other layouts are added by
 * the tests that need them. One test changes the time scale of the shared frame clock and sets it
 * back itself.
 */
#include "ScreenFixture.h"
#include "engine/testing/LogCapture.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/progress/CountdownLocalizedTimerController.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/controllers/progress/StopwatchController.h"

namespace ui {

// Only registers the template; each test decides which component of it to show. The doubled
// backslash in the timer format is JSON escaping: the view receives m\:ss, where the colon is
// literal.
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

  // Of 60 seconds 20 are left, so the label shows the rest while the bar shows the 40 that have
  // passed.
  countdown.StartCountdown(60, 20);
  EXPECT_EQ(label.Text(), "0:20");
  EXPECT_EQ(bar.GetProgress(), 40);
  app.Step(15);
  EXPECT_EQ(label.Text(), "0:05");
  EXPECT_EQ(finished, 0);
  // The first of these steps passes the end, with 5 seconds left and 6 taken. The other two show
  // that the time stays at zero and that the callback isn't repeated.
  for (int i = 0; i < 3; ++i) app.Step(6);
  EXPECT_EQ(label.Text(), "0:00");
  EXPECT_EQ(bar.GetProgressPercent(), 1);
  EXPECT_EQ(finished, 1);
}

TEST_F(CountdownTest, LongTimesHaveAFormatOfTheirOwn) {
  app.Assets().AddFile("Clocks", R"({"format": 1, "objects": [{"name": "Clocks", "rect": {}, "components": [
      {"type": "DigitalClockTimerView", "_timerFormat": "mm\\:ss", "_largeTimeSupport": true,
       "_largeTimerFormat": "d\\d\\ hh\\h"}], "children": [{"name": "Hours", "rect": {}, "components": [
      {"type": "DigitalClockTimerView", "_timerFormat": "hh\\:mm\\:ss", "_convertDaysToHours": true}]}]}]})");
  const auto& clock = Show<DigitalClockTimerView>("Clocks");
  // Negative times are shown as zero.
  EXPECT_EQ(clock.ConvertTime(-5), "00:00");
  // A tenth of a second short of a day still uses the short format. It has no hours, so 23:59:59.9
  // becomes 59:59, with the fraction cut off rather than rounded up.
  EXPECT_EQ(clock.ConvertTime(86399.9), "59:59");
  // 90061 seconds are one day, one hour, one minute and one second. From a day on the large format
  // applies, while the child clock below turns the day into 24 more hours and shows 25.
  EXPECT_EQ(clock.ConvertTime(90061), "1d 01h");
  EXPECT_EQ(clock.Object().Child(0).Find<DigitalClockTimerView>()->ConvertTime(90061), "25:01:01");
}

TEST_F(CountdownTest, AStopwatchRunsWhileItIsEnabled) {
  app.Assets().AddFile("Stopwatch", R"({"format": 1, "objects": [{"name": "Stopwatch", "rect": {}, "components": [
      {"type": "Label", "id": "label"}, {"type": "SecondsTimerView", "id": "timer", "_timeLabel": {"ref": "label"}},
      {"type": "StopwatchController", "_timerView": {"ref": "timer"}, "enabled": false}]}]})");
  auto& stopwatch = Show<StopwatchController>("Stopwatch");
  const auto& label = *stopwatch.Find<engine::Label>();
  // With the time scale at zero the stopwatch must still advance once it is started, so it has to
  // count unscaled time.
  engine::FrameClock::Get().SetTimeScale(0);
  app.Step(1);
  // The component is disabled in the template, so a step writes nothing into the label until
  // StartStopwatch().
  EXPECT_EQ(label.Text(), "");
  stopwatch.StartStopwatch(30);
  EXPECT_EQ(label.Text(), "30.0s");
  app.Step(1.25);
  engine::FrameClock::Get().SetTimeScale(1);
  // 31.25 is rounded up at the half. Formatting with printf would round to the even digit and give
  // 31.2.
  EXPECT_EQ(label.Text(), "31.3s");
  // Lowers the reading by 11 seconds: 31.25 plus the second that passes, less 11, is 21.25, shown
  // as 21.3.
  stopwatch.AddTime(11);
  app.Step(1);
  EXPECT_EQ(label.Text(), "21.3s");
  // The reading is still 7.0 a second later, so this call also halts the count.
  stopwatch.SetTime(7, true);
  app.Step(1);
  EXPECT_EQ(label.Text(), "7.0s");
}

TEST_F(ScreenTest, SentencesCountDownTheSecondsThatHaveBegun) {
  app.Assets().AddFile("Wait", R"({"format": 1, "objects": [{"name": "Wait", "rect": {}, "components": [
      {"type": "Label"}, {"type": "LocalizedText", "id": "text", "string": {"table": "GlobalMap", "key": "estimate"}},
      {"type": "SecondsTimerLocalizedView", "id": "view", "_timerLocalizedText": {"ref": "text"}},
      {"type": "CountdownLocalizedTimerController", "_view": {"ref": "view"}}]}]})");
  auto& countdown = Show<CountdownLocalizedTimerController>("Wait");
  const auto& label = *countdown.Find<engine::Label>();
  countdown.StartCountdown(2.5f);
  // Seconds are rounded up, unlike in the digital clock: 2.5 shows as 3, then 1.5 as 2, and zero
  // appears only when the time is over. The sentence itself comes from the GlobalMap table, so a
  // new wording there changes these checks.
  EXPECT_EQ(label.Text(), "It can take up to 00:03.");
  app.Step(1);
  EXPECT_EQ(label.Text(), "It can take up to 00:02.");
  app.Step(5);
  EXPECT_EQ(label.Text(), "It can take up to 00:00.");
}

TEST_F(CountdownTest, NewProgressStartsWhereTheOldOneIs) {
  auto& bar = Show<ProgressBarController>("Countdown");
  bar.SetProgress(100, true, 2.0f);
  app.Step(1);
  EXPECT_NEAR(bar.GetProgress(), 50, 1);
  // The new target is set halfway through the first movement. The bar has to start from the 50 it
  // shows, not from the old target of 100, so half a second later it is near 25.
  bar.SetProgress(0, true, 1.0f);
  app.Step(0.5);
  EXPECT_NEAR(bar.GetProgress(), 25, 1);
  // A duration of zero applies at once, without a step, and 250 is held at the maximum of 100.
  bar.SetProgress(250, true, 0.0f);
  EXPECT_EQ(bar.GetProgress(), 100);
}

TEST_F(CountdownTest, ABarWithoutItsFillLeavesTheScreenAlone) {
  const std::pair<const char*, const char*> kBars[] = {{"FillProgressBarView", "_fillBar"},
                                                       {"RadialProgressBarView", "_fillBar"},
                                                       {"RectMaskProgressBarView", "_fillMask"},
                                                       {"RectProgressBarView", "_targetRect"},
                                                       {"SegmentedProgressBarView", "_segmentTemplate"},
                                                       {"TextProgressBarView", "_localizedText"}};
  // Each type is tried in a screen with two bars, one lacking its reference and one complete. The
  // broken bar comes first, so an exception escaping from it would keep the complete one from
  // being updated.
  for (const auto& [type, field] : kBars) {
    // Created anew for each type, so the error count below covers one broken bar only.
    const engine::LogCapture log;
    app.Assets().AddFile(type, std::string(R"({"format": 1, "objects": [{"name": "Screen", "rect": {}, "children": [
        {"name": "Broken", "rect": {}, "components": [{"type": ")") +
                                   type + R"("}]},
        {"name": "Sound", "rect": {}, "components": [{"type": "Image", "id": "image", "kind": "Filled"},
          {"type": "RadialProgressBarView", "_fillBar": {"ref": "image"}}]}]}]})");
    engine::SceneObject& screen = *engine::Instantiate(app.LoadTemplate(type));
    // Two rounds of progress show that the missing reference is logged once, not with every update
    // or frame.
    for (const float progress : {10.0f, 50.0f}) {
      for (auto* bar : screen.FindAllBelow<AbstractProgressBarView>()) bar->SetProgress(progress);
      app.Step();
    }
    EXPECT_EQ(screen.FindBelow<engine::Image>()->FillAmount(), 0.5f);
    EXPECT_NE(log.Text().find(std::string("Missing reference ") + field + " on Broken"), std::string::npos);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1) << log.Text();
  }
}

TEST_F(CountdownTest, BarsDrawTheirShare) {
  app.Assets().AddFile("Segment", R"({"format": 1, "objects": [{"name": "Segment", "rect": {}, "components": [
    {"type": "Image", "id": "image"}, {"type": "ProgressBarSegmentView", "_graphics": [{"ref": "image"}]}]}]})");
  app.Assets().AddFile("Bars", R"({"format": 1, "objects": [{"id": "root", "name": "Bars", "rect": {"size": [80, 200]},
    "components": [{"type": "RectMask", "id": "mask"},
      {"type": "RectMaskProgressBarView", "_fillMask": {"ref": "mask"}},
      {"type": "SegmentedProgressBarView", "_segmentTemplate": {"asset": "Segment"}, "_segmentsRoot": {"ref": "root"},
       "_activeSegmentColor": "#FF0000FF"},
      {"type": "RectProgressBarView", "_targetRect": {"ref": "root"}}]}]})");
  // Three kinds of bar share one object here, so each can be checked against the same rectangle of
  // 80 by 200.
  auto& uncovering = Show<RectMaskProgressBarView>("Bars");
  EXPECT_EQ(uncovering.Object().Find<engine::RectTransform>()->Size(), engine::Vec2(80, 200))
      << "the bar keeps its size before the first progress";
  uncovering.SetProgress(25);
  // A quarter of the height of 200 stays visible; the other 150 are cut off by the mask's last
  // padding value.
  EXPECT_EQ(uncovering.Find<engine::RectMask>()->Padding(), engine::Vec4(0, 0, 0, 150));

  auto& segments = *uncovering.Find<SegmentedProgressBarView>();
  segments.SetProgress(50);  // half of the 17th of 33 segments
  const auto isLit = [&](size_t i) {
    return segments.Object().Child(i).Find<engine::Image>()->GetColor() == engine::Color(1, 0, 0, 1);
  };
  // Stops the test if the segments weren't created, since the checks below index into the
  // children.
  ASSERT_EQ(segments.Object().ChildCount(), 33u);
  // Half of 33 is 16.5, so the 16 segments up to index 15 are complete. Index 16 is only half
  // reached and doesn't get the active colour.
  EXPECT_TRUE(isLit(15));
  EXPECT_FALSE(isLit(16));
}

}  // namespace ui
