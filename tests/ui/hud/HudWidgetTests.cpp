/*
 * Checks small HUD widgets one at a time, each shown from its own template and fed directly with
 * hits, sounds or readings. The tests step time by hand and then read what a player would see:
 * texts, colours, rotations, sizes and alpha. Several expected values lie on either side of a
 * threshold and so pin down where a widget changes its behaviour. Widgets that were given a
 * character and cameras are shut down while those still exist.
 */
#include <cmath>

#include "TestHudData.h"
#include "battle/client/services/PerformanceManager.h"
#include "battle/rules/damage/DamageMessages.h"
#include "battle/stage/camera/CameraManager.h"
#include "engine/math/Rotation.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/hud/ConnectionIssues.h"
#include "ui/hud/CrosshairController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/HitRegistration.h"
#include "ui/hud/HudStatusBars.h"
#include "ui/hud/NoiseIndicator.h"
#include "ui/hud/SoundSourceView.h"
#include "ui/hud/SoundVisualization.h"

namespace ui {

using engine::Vec3;

class HudWidgetTest : public ScreenTest {
 protected:
  // Many short steps instead of a long one, so that fades and timers run through their frames as
  // in play.
  void PassTenths(int count) {
    for (int i = 0; i < count; ++i) app.Step(0.1);
  }
};

TEST_F(HudWidgetTest, DamageToOneTargetAddsUpWhileItsHitsFollowEachOther) {
  auto& hits = Show<HitRegistrationController>("UI/Hud/HitMark");
  // The pause passes before the new hit, so tenthsBefore is the time since the previous one.
  const auto textAfter = [&](uint32_t target, float damage, int tenthsBefore) {
    PassTenths(tenthsBefore);
    hits.AddRegisteredHit({.Target = {target, 1}, .Damage = damage});
    return hits.Object().FindChild("Damage")->FindBelow<engine::Label>()->Text();
  };
  EXPECT_EQ(textAfter(1, 10.5f, 1), "10");
  // The sum is kept with its fractions: 10.5 + 11.5 = 22, while adding the cut values 10 and 11
  // would give 21. A pause of 0.3 continues the sum, 0.6 starts a new one, and so does another
  // target even after 0.1.
  EXPECT_EQ(textAfter(1, 11.5f, 3), "22");
  EXPECT_EQ(textAfter(1, 4, 6), "4");
  EXPECT_EQ(textAfter(2, 3, 1), "3");
}

TEST_F(HudWidgetTest, AKillIsWorthItsExperience) {
  auto& hits = Show<HitRegistrationController>("UI/Hud/HitMark");
  const auto experience = [&] { return hits.Object().FindChild("Experience")->FindBelow<engine::Label>()->Text(); };
  const auto colour = [&] { return hits.Object().FindChild("Cross")->FindBelow<engine::Label>()->GetColor(); };
  // Waits a tenth before it reads the colour, so the mark of this hit has had time to show.
  const auto hit = [&] {
    hits.AddRegisteredHit({.Target = {1, 1}, .Damage = 3});
    PassTenths(1);
    return colour();
  };
  const engine::Color ofHits = hit();
  hits.AddRegisteredKill({.Dead = {1, 1}, .Experience = 50});
  EXPECT_NE(experience().find("50"), std::string::npos) << experience();
  EXPECT_NE(colour(), ofHits);
  EXPECT_NE(hit(), ofHits) << "the mark of a kill outlasts the next hit";
  // No time passes between these two kills, so their 50 + 50 make 100. The kill a tenth earlier
  // isn't included, or the text would say 150.
  for (const uint32_t victim : {2, 3}) hits.AddRegisteredKill({.Dead = {victim, 1}, .Experience = 50});
  EXPECT_NE(experience().find("100"), std::string::npos) << "one shot has killed two: " << experience();
}

TEST_F(HudWidgetTest, ArrowsTurnWithTheView) {
  engine::SceneObject& eye = engine::CreateObject("Eye");
  // The tag marks this as the main camera, the one whose rotation the arrows follow.
  eye.SetTag("MainCamera");
  eye.AddComponent<engine::Camera>();
  const battle::CameraManager cameras;
  const TestHudData character;
  auto& arrows = Show<DirectDamageDirectionsController>("UI/Hud/DamageOverlay");
  arrows.InitializeFrom(character, cameras);
  arrows.StartAlert({0, 0, -5});
  // Turns the arrow's rotation into a direction on the screen: x is to the right, y is up.
  const auto pointsTo = [&] {
    const auto* arrow = arrows.Object().FindBelow<DamageDirectionView>(engine::Search::Active);
    return engine::Rotate(arrow->GetTransform().LocalRotation(), Vec3::Up());
  };
  EXPECT_NEAR(pointsTo().y, -1, 0.01f) << "a hit from behind points down";
  // The player now faces +X, so -Z, where the hit came from, lies to the right.
  eye.GetTransform().SetRotation(engine::Quat::Euler(0, 90, 0));  // turns the player to the right
  PassTenths(1);
  EXPECT_NEAR(pointsTo().x, 1, 0.01f) << "the hit is now on the player's right";
  arrows.Shutdown();
}

TEST_F(HudWidgetTest, EachHitHasItsArrowHoweverLateItArrives) {
  const battle::CameraManager cameras;
  TestHudData character;
  character.lastDamageDirection = Vec3::Forward();
  auto& overlay = Show<DamageOverlayController>("UI/Hud/DamageOverlay");
  overlay.InitializeFrom(character, cameras);
  // Nothing is called on the overlay: it has to notice the changed tick by itself while time is
  // stepped.
  const auto arrowsAfter = [&](uint32_t tick) {
    character.lastDamageTick = tick;
    app.Step(0.01);
    app.Step(0.01);
    return overlay.Object().FindAllBelow<DamageDirectionView>(engine::Search::Active).size();
  };
  EXPECT_EQ(arrowsAfter(0), 0u) << "no arrow before the first hit";
  EXPECT_EQ(arrowsAfter(100), 1u);
  // Tick 91 is older than 100 and must still give an arrow, so the overlay may not wait for a
  // greater tick.
  EXPECT_EQ(arrowsAfter(91), 2u);
  overlay.Shutdown();
}

TEST_F(HudWidgetTest, TheBarOfBreathFallsAndFlashesWhenThereIsTooLittle) {
  auto& breath = Show<HudStaminaController>("UI/Hud/Stamina");
  const auto width = [&] { return breath.Object().FindChild("Fill")->GetTransform().LocalScale().x; };
  // Reads the flash after a tenth, then waits a whole second for it to fade, so that each call
  // starts without an old flash.
  const auto flashes = [&](uint32_t lackOfStaminaTick) {
    breath.SetDepletedState(false, lackOfStaminaTick);
    PassTenths(1);
    const bool isFlashing = breath.Object().FindChild("Flash")->Find<engine::CanvasGroup>()->Alpha() > 0;
    PassTenths(10);
    return isFlashing;
  };
  breath.SetStamina(100, 100, 20, true, 0.1f);
  EXPECT_EQ(breath.Object().Find<engine::CanvasGroup>()->Alpha(), 0) << "a full bar is hidden";
  breath.SetStamina(50, 100, 20, false, 0.1f);
  // The bar needs some time to fade in before its alpha is exactly 1.
  PassTenths(5);
  EXPECT_EQ(breath.Object().Find<engine::CanvasGroup>()->Alpha(), 1);
  EXPECT_NEAR(width(), 0.5f, 0.01f);
  // Tick 0 means that stamina was never lacking. After that, a flash needs a tick other than the
  // last one.
  EXPECT_FALSE(flashes(0));
  EXPECT_TRUE(flashes(7));
  EXPECT_FALSE(flashes(7)) << "the same tick flashes once";
  EXPECT_TRUE(flashes(9));
}

TEST_F(HudWidgetTest, TheCrosshairShowsTheConeOfFireAndTheMostImportantState) {
  auto& crosshair = Show<CrosshairController>("UI/Hud/CrosshairLines");
  const engine::SceneObject& cross = *crosshair.Object().FindChild("Cross");
  // The size doesn't grow in proportion: a cone of 2 adds 100 to the smallest size, a cone of 10
  // only 200. A cone that isn't a number counts as 0 and doesn't keep the 200 before it.
  for (const auto& [cone, size] : {std::pair(10.0f, 300.0f), {0.0f, 100.0f}, {2.0f, 200.0f}, {std::nanf(""), 100.0f}}) {
    crosshair.SetConeOfFire(cone);
    // The lines glide to their new size, and the comparison is exact, so they get two seconds to
    // arrive.
    PassTenths(20);
    EXPECT_EQ(engine::RectTransform::Of(cross)->Size(), engine::Vec2(size, size)) << cone;
  }
  const auto isShown = [&](std::string_view name) { return cross.FindChild(name)->IsActiveSelf(); };
  crosshair.SetReloadRequired(true);
  crosshair.SetBlockingObstacleWarning(true);
  EXPECT_TRUE(isShown("Obstacle") && !isShown("Reload"));
  // Reload isn't set again here: the obstacle only hid it, so both states must be remembered
  // separately.
  crosshair.SetBlockingObstacleWarning(false);
  EXPECT_TRUE(isShown("Reload") && !isShown("Obstacle"));
  crosshair.SetReloadRequired(false);
  EXPECT_TRUE(isShown("Normal"));
}

TEST_F(HudWidgetTest, SoundSectorsKeepTheirDirectionWhileTurning) {
  auto& ring = Show<SoundVisualizationView>("UI/Hud/SoundRing");
  const std::vector<SoundSourceView*> sectors = ring.Object().FindAllBelow<SoundSourceView>();
  ASSERT_EQ(sectors.size(), 24u);
  // Gives the index of the lit sector, or the number of sectors if none is lit.
  const auto litSector = [&] {
    size_t lit = sectors.size();
    for (size_t i = 0; i < sectors.size(); ++i)
      if (sectors[i]->SoundEventData().IsValid()) lit = i;
    return lit;
  };
  // The bearing is in degrees, clockwise from +Z, so 90 puts the sound at +X, five away. Without a
  // bearing the round of events is still opened and closed, but stays empty.
  const auto update = [&](std::optional<float> bearing, Vec3 forward) {
    ring.StartAddEvents();
    if (bearing) {
      const float angle = *bearing * 0.01745329f;
      ring.AddSoundEvent(
          {.OwnerId = 7, .Handle = core::Handle{1, 1}, .Position = {5 * std::sin(angle), 1, 5 * std::cos(angle)}});
    }
    ring.FinalizeAddingEvents({}, forward);
    return litSector();
  };
  // Each of the 24 sectors covers 15 degrees around its middle. 352 / 15 = 23.5, just below the
  // border at 352.5, stays in 23, while 355 / 15 = 23.7 rounds to 24 and wraps to 0.
  for (const auto& [bearing, sector] : {std::pair(0.0f, 0u), {90.0f, 6u}, {180.0f, 12u}, {352.0f, 23u}, {355.0f, 0u}})
    EXPECT_EQ(update(bearing, Vec3::Forward()), sector) << bearing;
  // No new sound is added, so the one at 355 must have kept its place in the world. Seen from a
  // view turned by 90 it lies at 265, and 265 / 15 = 17.7 rounds to 18.
  EXPECT_EQ(update({}, Vec3::Right()), 18u);
  EXPECT_EQ(std::ranges::count_if(sectors,
                                  [](const SoundSourceView* sector) {
                                    return sector->IsVisible() &&
                                           sector->Object().FindChild("Distance")->IsActiveSelf();
                                  }),
            1)
      << "earlier sectors only fade out";
}

TEST_F(HudWidgetTest, NoiseIsHeldForAMomentAndFallsThen) {
  auto& noise = Show<NoiseIndicatorView>("UI/Hud/Noise");
  // Only fully opaque images named Bar count, so a fading bar is already out.
  const auto litBars = [&] {
    int count = 0;
    for (const engine::Image* bar : noise.Object().FindAllBelow<engine::Image>())
      count += bar->Object().Name() == "Bar" && bar->Alpha() == 1;
    return count;
  };
  EXPECT_EQ(litBars(), 0);
  // The second bar lights between 12.8 and 13.5. The last pair checks the hold: 30 right after 60
  // must not lower the display.
  for (const auto& [power, bars] : {std::pair(1.5f, 1), {12.8f, 1}, {13.5f, 2}, {60.0f, 5}, {30.0f, 5}}) {
    noise.SetSoundPowerLevel(power);
    EXPECT_EQ(litBars(), bars) << power;
  }
  // The bars still stand after 0.9 seconds and must all be out 1.4 seconds later.
  PassTenths(9);
  EXPECT_EQ(litBars(), 5);
  PassTenths(14);
  EXPECT_EQ(litBars(), 0);
}

TEST_F(HudWidgetTest, TheSignOfTheConnectionNamesTheWorstTrouble) {
  configVars.RegisterConfigVarsFromAssembly("battle", battle::PerformanceManager::RegisterConfigVars);
  battle::PerformanceManager performance;
  engine::ScopeBuilder b(scope.get());
  b.Instance(performance);
  const std::unique_ptr<engine::Scope> raid = b.Build();
  auto& sign = Show<ConnectionIssuesController>("UI/Hud/ConnectionStatus");
  sign.InjectFrom(*raid);
  const auto shownAfter = [&](float silence, float roundTrip) {
    // So many equal samples outweigh those of the call before; otherwise the good connection at
    // the end would still be judged by the silence of 10001.
    for (int i = 0; i < 256; ++i) {
      performance.LastResponseTimeQualityCounter.RecordValue(silence, 0.02f);
      performance.RttQualityCounter.RecordValue(roundTrip, 0.02f);
    }
    sign.SparseTick(1);
    std::string shown;
    // The names are joined, so two signs shown at once would match none of the expected strings.
    for (const engine::Label* text : sign.Object().FindAllBelow<engine::Label>())
      if (text->Object().IsActiveInHierarchy()) shown += text->Object().Name();
    return shown;
  };
  EXPECT_EQ(shownAfter(50, 300), "");
  // One above 300 is enough for high latency. In the next two cases the round trip is over that
  // limit too, but the longer silence is the worse trouble and wins.
  EXPECT_EQ(shownAfter(50, 301), "HighLatency");
  EXPECT_EQ(shownAfter(2001, 2001), "WeakConnection");
  EXPECT_EQ(shownAfter(10001, 10001), "LostConnection");
  EXPECT_EQ(shownAfter(50, 50), "");
}

}  // namespace ui
