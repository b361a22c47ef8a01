/*
 * Checks where the compass strip puts its marks and the objects bound to it. The fixture builds a
 * strip of known size, so each expected position can be worked out: the middle at 300 is the
 * forward angle, and each degree moves a mark by 10 units. Tests set an angle or bind objects, let
 * the app take a step and then read positions and alpha.
 */
#include <algorithm>

#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/navigation/HorizontalCompassView.h"

namespace ui {

// Tests a strip of 600 units, 10 for each degree.
class CompassTest : public ScreenTest {
 protected:
  CompassTest() {
    // Segments and bound objects share one root, which is stretched over the whole strip, so their
    // positions are in the same units.
    app.Assets().AddFile("Compass", R"({"format": 1, "objects": [{"rect": {"size": [600, 80]}, "components": [
      {"type": "HorizontalCompassView", "_smallSegmentTemplate": {"asset": "UI/Navigation/CompassTick"},
       "_bigSegmentTemplate": {"asset": "UI/Navigation/CompassPoint"}, "_segmentsRoot": {"ref": "root"}, "_boundObjectsRoot": {"ref": "root"}}],
      "children": [{"id": "root", "name": "Root", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]}}]}]})");
    app.Assets().AddFile("Mark",
                         R"({"format": 1, "objects": [{"rect": {}, "components": [{"type": "CanvasGroup"}]}]})");
    compass = &Show<HorizontalCompassView>("Compass");
  }
  // The marks on the strip from left to right, for example "0 150 N:300 450".
  std::string Segments() {
    // The strip is laid out during a step, so an angle set just before is shown only after this.
    app.Step();
    std::vector<std::pair<int, std::string>> shown;
    for (const auto* segment : compass->Object().FindAllBelow<HorizontalCompassSegmentView>()) {
      const auto* group = segment->Find<engine::CanvasGroup>();
      // A segment can also be hidden by an alpha of 0 while it still counts as visible.
      if (!segment->IsVisible() || (group && group->Alpha() == 0)) continue;
      const auto* label = segment->Object().FindBelow<engine::Label>();
      // Adding a half before the cut rounds to the nearest unit, which holds for the positions
      // from 0 upwards that are expected here.
      const int x = static_cast<int>(engine::RectTransform::Of(segment->Object())->AnchoredPosition().x + 0.5f);
      shown.emplace_back(x, (label ? label->Text() + ":" : "") + std::to_string(x));
    }
    // Sorts by position first, so the order of the segments in the scene doesn't matter.
    std::ranges::sort(shown);
    std::string text;
    for (const auto& [x, segment] : shown) text += (text.empty() ? "" : " ") + segment;
    return text;
  }
  engine::SceneObject& Bind(int32_t id, float angle, float relativeAngle) {
    engine::SceneObject& mark = *engine::Instantiate(app.LoadTemplate("Mark"));
    compass->BindToAngle(id, mark);
    compass->UpdateBoundObject(id, angle, relativeAngle);
    return mark;
  }

  HorizontalCompassView* compass = nullptr;
};

TEST_F(CompassTest, ShowsThePartOfTheHorizonBeforeThePlayer) {
  // Marks stand 15 degrees apart. At 20.5 degrees N is at 300 - 205 = 95 and NE at 300 + 245 =
  // 545. A mark at 0 is listed but one at 600 is not, as N shows at -30 degrees. Angles may be
  // negative or beyond 360: 440 is the same as 80 and puts E at 400. At 28 degrees N would be at
  // 20 and is not expected.
  for (const auto& [angle, segments] : {std::pair(0.0f, "0 150 N:300 450"),
                                        {10.0f, "50 N:200 350 500"},
                                        {-30.0f, "0 NW:150 300 450"},
                                        {20.5f, "N:95 245 395 NE:545"},
                                        {28.0f, "170 320 NE:470"},
                                        {90.0f, "0 150 E:300 450"},
                                        {440.0f, "100 250 E:400 550"}}) {
    compass->SetForwardAngle(angle);
    EXPECT_EQ(Segments(), segments) << angle;
  }
}

TEST_F(CompassTest, RestsWhileTheAngleIsUnchanged) {
  app.Step();
  EXPECT_FALSE(compass->IsTicking());
  // A turn of 0.005 degrees is too small to wake the strip, while 0.02 is enough.
  compass->SetForwardAngle(0.005f);
  EXPECT_FALSE(compass->IsTicking());
  compass->SetForwardAngle(0.02f);
  EXPECT_TRUE(compass->IsTicking());
}

TEST_F(CompassTest, MarksOutOfViewWaitAtTheNearerEdge) {
  struct Case {
    float angle, relative, x, alpha;
  };
  // In view, a mark stands at 300 + 10 * relative, so 10 gives 400 and 30 just reaches the edge at
  // 600. Beyond that, marks wait half transparent. On the right they line up by angle in steps of
  // 30 units: 90 at 600, 100 at 570, 180 at 540. The mark at 100.1 shares the place of the one at
  // 100, and a negative relative angle leads to the left edge.
  const std::vector<Case> cases = {{10, 10, 400, 1},           {30, 30, 600, 1},      {90, 90, 600, 0.5f},
                                   {100, 100, 570, 0.5f},      {180, 180, 540, 0.5f}, {270, -90, 0, 0.5f},
                                   {100.1f, 100.1f, 570, 0.5f}};
  std::vector<engine::SceneObject*> marks;
  for (const Case& c : cases) marks.push_back(&Bind(static_cast<int32_t>(marks.size()), c.angle, c.relative));
  app.Step();
  for (size_t i = 0; i < cases.size(); ++i) {
    EXPECT_NEAR(engine::RectTransform::Of(*marks[i])->AnchoredPosition().x, cases[i].x, 0.01f) << cases[i].angle;
    EXPECT_EQ(marks[i]->Find<engine::CanvasGroup>()->Alpha(), cases[i].alpha) << cases[i].angle;
  }
  engine::DestroyNow(marks[2]);
  compass->Unbind(0);
  // The angle hasn't changed, so the new layout is requested explicitly.
  compass->MarkAsDirt();
  app.Step();
  // The destroyed mark has been dropped from the strip, and the one at 100 degrees moves up to its
  // place at 600. The unbound mark is hidden but still exists.
  EXPECT_FALSE(compass->HasObject(2));
  EXPECT_FALSE(marks[0]->IsActiveSelf());
  EXPECT_NEAR(engine::RectTransform::Of(*marks[3])->AnchoredPosition().x, 600, 0.01f);
  EXPECT_THROW(compass->UpdateBoundObject(2, 0, 0), engine::Error);
}

TEST_F(CompassTest, DistancesDontCoverEachOther) {
  // Two marks in front of the player are close together, and so are marks that wait at the right edge.
  const std::vector<std::pair<float, bool>> cases = {{100, false}, {28, true}, {0, true},
                                                     {3, false},   {10, true}, {120, false}};
  std::vector<engine::SceneObject*> marks;
  for (const auto& [angle, _] : cases) {
    engine::SceneObject& mark = *engine::Instantiate(app.LoadTemplate("UI/Navigation/CompassEntry"));
    const auto id = static_cast<int32_t>(marks.size());
    compass->BindToAngle(id, mark);
    compass->UpdateBoundObject(id, angle, angle);
    marks.push_back(&mark);
  }
  app.Step();
  for (size_t i = 0; i < cases.size(); ++i) {
    const auto* label = marks[i]->FindBelow<engine::Label>();
    EXPECT_EQ(label->Find<engine::CanvasGroup>()->Alpha() > 0, cases[i].second) << cases[i].first;
  }
}

}  // namespace ui
