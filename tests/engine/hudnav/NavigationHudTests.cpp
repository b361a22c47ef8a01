/*
 * Runs the navigation HUD in an app without a window and checks its compass entries, indicators
 * and map icons. The fixture registers test parts, adds small JSON templates and places a player
 * with a camera. Mark then creates an element at a position and steps the app once, so its parts
 * exist when a test looks at them. The expected places follow from the sizes in the templates, so
 * changing those means recomputing the numbers.
 */
#include <gtest/gtest.h>

#include "engine/hudnav/HudNavigationSystem.h"
#include "engine/render/Camera.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"

namespace engine {

// Remembers what the HUD last told it. The distance starts at -1, so a value that was never set
// cannot pass for a real one.
struct TestEntry final : CompassBarEntry {
  ENGINE_TYPE(TestEntry)
  bool IsDistanceTextVisible() const override { return isVisible; }
  void SetDistanceTextVisible(bool visible) override { isVisible = visible; }
  void SetDistance(int metres) override { distance = metres; }

  bool isVisible = false;
  int distance = -1;
};
void TestEntry::Describe(TypeBuilder<TestEntry>& t) {
  t.Base<CompassBarEntry>();
}

struct TestIndicator final : NavigationIndicator {
  ENGINE_TYPE(TestIndicator)
  bool IsDistanceTextVisible(IndicatorText) const override { return true; }
  void SetDistanceTextVisible(IndicatorText, bool) override {}
  void SetDistance(IndicatorText, int) override {}
};
void TestIndicator::Describe(TypeBuilder<TestIndicator>& t) {
  t.Base<NavigationIndicator>();
}

// A screen of 1920 x 1080 with a map of 200 x 100, and a player at (10, 0, 20) that looks to the east.
class NavigationHudTest : public testing::Test {
 protected:
  NavigationHudTest() {
    // The templates name these types as text, so they must be registered before anything is
    // instantiated.
    TypeRegistry::Shared().Add<TestEntry, TestIndicator>();
    app.Assets().AddFile("Entry", R"({"format": 1, "objects": [{"rect": {}, "components": [{"type": "TestEntry"}]}]})");
    app.Assets().AddFile("Icon", R"({"format": 1, "objects": [{"name": "Icon", "rect": {}}]})");
    app.Assets().AddFile("Indicator", R"({"format": 1, "objects": [{"rect": {}, "components": [
      {"type": "TestIndicator", "group": {"ref": "group"}, "onScreen": {"ref": "on"}, "offScreen": {"ref": "off"}, "arrow": {"ref": "off"}},
      {"type": "CanvasGroup", "id": "group"}], "children": [{"id": "on", "name": "On", "rect": {}}, {"id": "off", "name": "Off", "rect": {}}]}]})");
    app.Assets().AddFile("Mark", R"({"format": 1, "objects": [{"components": [{"type": "NavigationElement",
      "compassBar": {"asset": "Entry"}, "indicator": {"asset": "Indicator"}, "mapIcon": {"asset": "Icon"}}]}]})");
    app.Assets().AddFile("Scene",
                         R"({"format": 1, "type": "NavigationSceneConfiguration", "area": [-50, -25, 100, 50]})");
    // The area fills the screen less 120 by 80, so it is 1800 x 1000, and its middle lies 30 above
    // the middle of the screen. The map shows 25 metres in its half height of 50 units, which
    // makes 2 units a metre.
    app.Assets().AddFile("Hud", R"({"format": 1, "objects": [{"rect": {}, "components": [{"type": "Canvas"},
      {"type": "HudNavigationSystem", "compassEntries": {"ref": "area"}, "indicatorsArea": {"ref": "area"}, "map": {"ref": "map"}}],
      "children": [{"id": "area", "name": "Area", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "position": [0, 30], "size": [-120, -80]}},
        {"name": "Map", "rect": {"size": [200, 100]}, "components": [{"type": "NavigationMap", "id": "map", "range": 25,
          "picture": {"ref": "picture"}, "player": {"ref": "player"}, "icons": {"ref": "icons"}, "iconMargin": 10}],
         "children": [{"rect": {}, "components": [{"type": "RawImage", "id": "picture"}]},
           {"rect": {}, "components": [{"type": "CanvasGroup", "id": "icons"}]}, {"id": "player", "rect": {}}]}]}]})");
    hud = Instantiate(app.LoadTemplate("Hud"))->Find<HudNavigationSystem>();
    SceneObject& eye = CreateObject("Eye");
    // A turn of 90 degrees about y points the view from +z to +x.
    eye.GetTransform().SetPose({10, 0, 20}, Quat::Euler(0, 90, 0));
    hud->SetPlayer(&eye.GetTransform());
    hud->SetCamera(&eye.AddComponent<Camera>());
  }
  NavigationElement& Mark(Vec3 position) {
    auto* mark = Instantiate(app.LoadTemplate("Mark"))->Find<NavigationElement>();
    mark->SetPosition(position);
    app.Step();
    return *mark;
  }
  static Vec2 PlaceOf(const SceneObject& object) { return RectTransform::Of(object)->AnchoredPosition(); }

  HeadlessApp app;
  HudNavigationSystem* hud = nullptr;
};

TEST_F(NavigationHudTest, ElementsHaveTheirPartsWhileTheyAndTheHudAreEnabled) {
  NavigationElement& mark = Mark({13, 4, 20});
  ASSERT_TRUE(mark.CompassBar() && mark.Indicator() && mark.MapIcon());
  // The element is 3 metres ahead and 4 metres up, so the distance of 5 includes the height.
  EXPECT_EQ(static_cast<TestEntry*>(mark.CompassBar())->distance, 5);
  // This kind of reference becomes false when its object is destroyed, which is how the test sees
  // the icon go.
  const Ref<SceneObject> icon = mark.MapIcon();
  int readyCount = 0;
  mark.Ready().Add(&mark, [&] { ++readyCount; });
  mark.SetEnabled(false);
  app.Step();
  EXPECT_FALSE(icon);
  mark.SetEnabled(true);
  app.Step();
  EXPECT_EQ(readyCount, 1);
  hud->SetEnabled(false);
  // No step in between: disabling the HUD removes the parts at once.
  EXPECT_FALSE(mark.MapIcon());
}

TEST_F(NavigationHudTest, IndicatorsAreFaintWhereThePlayerAims) {
  const auto alphaOf = [](const NavigationElement& mark) {
    return mark.Indicator()->Object().Find<CanvasGroup>()->Alpha();
  };
  EXPECT_LT(alphaOf(Mark({20, 0, 20})), 0.5f);
  // Three metres to the side at ten metres ahead is about 17 degrees off the aim, enough for full
  // strength.
  EXPECT_EQ(alphaOf(Mark({20, 0, 17})), 1);
}

TEST_F(NavigationHudTest, IndicatorsWaitAtTheEdgeWhileTheirPointIsOutOfView) {
  struct Case {
    Vec3 position;
    bool isInView;
    float x;
  };
  // The first point is straight ahead. The second is north, to the left of a player looking east,
  // so it waits at -900, half the width of the area. The third is behind and slightly south, so
  // the shorter turn is to the right.
  for (const Case& c : {Case{{20, 0, 20}, true, 0}, {{10, 0, 120}, false, -900}, {{-20, 0, 19}, false, 900}}) {
    const NavigationElement& mark = Mark(c.position);
    const SceneObject& indicator = mark.Indicator()->Object();
    EXPECT_EQ(indicator.FindChild("On")->IsActiveSelf(), c.isInView) << c.position.ToString();
    EXPECT_EQ(indicator.FindChild("Off")->IsActiveSelf(), !c.isInView);
    EXPECT_NEAR(PlaceOf(indicator).x, c.x, 0.01f);
  }
  // A point at the middle of the screen is 30 below the middle of the area, from which places are
  // counted.
  EXPECT_NEAR(PlaceOf(Mark({20, 0, 20}).Indicator()->Object()).y, -30, 0.01f) << "the area lies above the middle";
}

TEST_F(NavigationHudTest, TheMapShowsTheSurroundingsOrTheWholeScene) {
  const NavigationElement& near = Mark({15, 0, 10});
  const NavigationElement& far = Mark({-50, 0, 20});
  // From the player the element is 5 metres east and 10 south, which gives (10, -20) at 2 units a
  // metre.
  EXPECT_EQ(PlaceOf(*near.MapIcon()), Vec2(10, -20)) << "2 units a metre, counted from the player";
  // It is 60 metres west, which would be -120. The half width of 100 less the icon margin of 10
  // stops it at -90.
  EXPECT_EQ(PlaceOf(*far.MapIcon()), Vec2(-90, 0)) << "a distant icon stays at the edge of the map";
  const AssetHandle<NavigationSceneConfiguration> scene = Load<NavigationSceneConfiguration>("Scene");
  // Lets the load finish before its result is used.
  app.Step();
  hud->Apply(scene.Result());
  hud->SetFullMap(true);
  app.Step();
  // The area of 100 x 50 metres starts at (-50, -25), so its middle is the origin. It fills the
  // map at 2 units a metre, and (15, 10) becomes (30, 20).
  EXPECT_EQ(PlaceOf(*near.MapIcon()), Vec2(30, 20)) << "the full map counts from the middle of its area";
}

}  // namespace engine
