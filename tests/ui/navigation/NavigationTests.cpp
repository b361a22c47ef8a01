/*
 * Tests the compass, the map, its marks and its legend as one screen, with the helper
 * NavigationHud in place of a raid. Marks enter through the marker manager and appear on the
 * compass bar, as map icons and as entries of the legend, and the tests compare these with one
 * another. Changes from outside arrive as events, so a test publishes them, calls Update and then
 * checks.
 */
#include "NavigationHud.h"
#include "engine/hudnav/NavigationElement.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "meta/attributes/LobbyAttributeManager.h"
#include "meta/guidance/GuidanceEvents.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/NavigationElementParts.h"
#include "ui/navigation/HorizontalCompassView.h"
#include "ui/navigation/MapLegend.h"

namespace ui {

class NavigationTest : public ScreenTest {
 protected:
  void Pass(double seconds) {
    // Steps of 0.05 seconds let animations run as they would over several frames. For 0.1 seconds
    // this makes two steps.
    for (double time = 0; time < seconds; time += 0.05) app.Step(0.05);
  }
  // The object must exist, but it may be inactive, as the views that the tests expect to be hidden
  // are.
  engine::SceneObject& Find(std::string_view name) const { return *hud.screen->FindChild(name); }
  void Click(const engine::SceneObject& button) {
    button.Find<ButtonController>()->Click();
    Pass(0.5);
  }
  static std::string IndexOf(const HighlightRequesterController& mark) {
    // The mark needs its icon on the map for this, so let some time pass after adding it.
    return mark.Find<engine::NavigationElement>()->MapIcon()->FindChild("Number")->FindBelow<engine::Label>()->Text();
  }

  NavigationHud hud{app, *scope};
};

TEST_F(NavigationTest, TheCompassShowsWhereTheCameraLooks) {
  // Finds the label within one unit of the middle of the strip, at full alpha. An empty text means
  // that no named point is there.
  const auto middle = [&] {
    const float half = engine::RectTransform::Of(Find("Segments"))->Size().x / 2;
    for (const auto* segment : hud.screen->FindAllBelow<HorizontalCompassSegmentView>())
      if (const auto* label = segment->Object().FindBelow<engine::Label>())
        if (std::abs(engine::RectTransform::Of(segment->Object())->AnchoredPosition().x - half) < 1 &&
            segment->Find<engine::CanvasGroup>()->Alpha() == 1)
          return label->Text();
    return std::string();
  };
  for (const auto& [yaw, name] : {std::pair(90.0f, "E"), {270.0f, "W"}, {180.0f, "S"}, {45.0f, "NE"}, {0.0f, "N"}}) {
    // The camera also looks 25 degrees up or down, which must not change the direction on the
    // compass.
    hud.camera->GetTransform().SetRotation(engine::Quat::Euler(25, yaw, 0));
    Pass(0.1);
    EXPECT_EQ(middle(), name);
  }
}

TEST_F(NavigationTest, TheEntriesOfTheWaysTargetBlink) {
  const HighlightRequesterController& target = hud.AddMark({5, 0, 5});
  const HighlightRequesterController& other = hud.AddMark({5, 0, 6});
  Pass(0.1);
  // The position differs from the target's by 0.05 in height and still matches it, while the mark
  // one unit away must not blink.
  events.Publish(WaypointHighlightChangedEventArgs(true, {5, 0.05f, 5}));
  events.Update();
  const auto isBlinking = [](const HighlightRequesterController& mark) {
    return mark.Find<engine::NavigationElement>()
        ->CompassBar()
        ->Object()
        .FindBelow<engine::SequencePlayer>()
        ->IsPlaying();
  };
  EXPECT_TRUE(isBlinking(target));
  EXPECT_FALSE(isBlinking(other));
  events.Publish(WaypointHighlightChangedEventArgs(false, {5, 0.05f, 5}));
  events.Update();
  EXPECT_FALSE(isBlinking(target));
}

TEST_F(NavigationTest, MapNeedsAMapItem) {
  EXPECT_TRUE(Find("Map").IsActiveSelf());
  hud.attributes.hasMap = false;
  // The value alone changes nothing on the screen. The event makes it read the attribute again.
  events.Publish(meta::AttributesChangedEventArgs());
  events.Update();
  EXPECT_FALSE(Find("Map").IsActiveSelf());
  EXPECT_TRUE(Find("NoMap").IsActiveSelf());
  hud.attributes.hasMap = true;
  events.Publish(meta::AttributesChangedEventArgs());
  events.Update();
  EXPECT_TRUE(Find("Map").IsActiveSelf());
  EXPECT_FALSE(Find("NoMap").IsActiveSelf());
}

TEST_F(NavigationTest, TheMapOpensToTheFullScreenAndBack) {
  const auto& map = *engine::RectTransform::Of(Find("Map"));
  // Copied by value, because the reference above shows the current size after each click.
  const engine::Vec2 small = map.Size();
  Click(Find("MiniMapFrame"));
  EXPECT_EQ(map.Size(), engine::RectTransform::Of(Find("Place"))->Size());
  EXPECT_GT(map.Size().y, 1000);
  Click(Find("Close"));
  EXPECT_EQ(map.Size(), small);
  // The position must be restored as well as the size, or the small map would end up out of its
  // frame.
  EXPECT_EQ(map.AnchoredPosition(), engine::Vec2());
  EXPECT_FALSE(Find("FullMap").IsActiveSelf());
}

TEST_F(NavigationTest, MarksAreNumberedAmongTheirKind) {
  HighlightRequesterController& first = hud.AddMark({1, 0, 0});
  const HighlightRequesterController& second = hud.AddMark({2, 0, 0});
  const HighlightRequesterController& exit = hud.AddMark({3, 0, 0}, "Gameplay/OpenExitMarker");
  Pass(0.1);
  // The two places get 1 and 2, and the exit starts again at 1 because it is of another kind.
  EXPECT_EQ(IndexOf(first) + IndexOf(second) + IndexOf(exit), "121");
  engine::DestroyNow(&first.Object());
  const HighlightRequesterController& third = hud.AddMark({4, 0, 0});
  Pass(0.1);
  // Numbers aren't given out again: with the first mark gone, the second keeps its 2 and the new
  // one gets 3.
  EXPECT_EQ(IndexOf(second) + IndexOf(third), "23");
}

TEST_F(NavigationTest, ATapOnAMarkLeadsThereAndAnotherOneEndsThat) {
  const HighlightRequesterController& mark = hud.AddMark({7, 0, 3});
  std::string ways;
  events.Subscribe<meta::ActivateWaypointHighlightEventArgs>(
      [&](const meta::ActivateWaypointHighlightEventArgs& way) {
        // Only an active way with a route to this mark is noted as "on ". Any other event gives
        // "off ", so a wrong position would fail the first half of the comparison.
        ways += way.IsActive && way.HighlightConfiguration.DisplayRoute && way.Position.X == 7 ? "on " : "off ";
      },
      this);
  Pass(0.1);
  for (int i = 0; i < 2; ++i) {
    Click(*mark.Find<engine::NavigationElement>()->MapIcon());
    events.Update();
  }
  EXPECT_EQ(ways, "on off ");
  // The handler refers to a local variable, so it has to be removed before the test returns.
  events.UnsubscribeByKey(this);
}

TEST_F(NavigationTest, TheLegendListsHidesAndShowsMarks) {
  HighlightRequesterController& exit = hud.AddMark({1, 0, 0}, "Gameplay/OpenExitMarker");
  hud.AddMark({2, 0, 0});
  Click(Find("MiniMapFrame"));
  const auto names = [&] {
    std::string text;
    // Lists the active entries in their order on the screen. An entry whose icon has no map
    // element appears as "-".
    for (const auto* entry : Find("Entries").FindAllBelow<MapLegendEntryView>(engine::Search::Active))
      text += entry->Object().FindChild("Icon")->FindBelow<MinimapElement>()
                  ? entry->Object().FindChild("Name")->FindBelow<engine::Label>()->Text() + ";"
                  : "-";
    return text;
  };
  // The exit was added first but is listed last, so the legend doesn't follow the order in which
  // marks were added.
  EXPECT_EQ(names(), "Place to go;Exit;");
  hud.AddMark({3, 0, 0});
  // No time passes before this check, so a new mark must enter the legend at once.
  EXPECT_EQ(names(), "Place to go;Place to go;Exit;");

  // The third entry is the exit, according to the list checked above.
  const engine::SceneObject& entry = Find("Entries").FindAllBelow<MapLegendEntryView>()[2]->Object();
  const auto alpha = [&] { return entry.FindChild("Icon")->Find<engine::CanvasGroup>()->Alpha(); };
  Click(entry);
  EXPECT_EQ(alpha(), 0.2f);
  // Hiding a mark takes its icon off the map altogether, while its entry stays in the legend,
  // faded, so that a second click can bring it back.
  EXPECT_FALSE(exit.Find<engine::NavigationElement>()->MapIcon());
  Click(entry);
  EXPECT_EQ(alpha(), 1);
  EXPECT_TRUE(exit.Find<engine::NavigationElement>()->MapIcon());
}

}  // namespace ui
