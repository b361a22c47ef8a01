/*
 * Starts the client and steps it frame by frame to check the global map: it has to replace the
 * shelter and give it back, fit narrow screens, open by window id and wait for its assets. The
 * tests publish an event on the client's event manager, then step the host until the scene shows
 * the outcome. What they compare is shared by the whole scene, such as the main camera, the fog
 * and which controllers can be found, so these are read before the map opens and again after it
 * closes.
 */
#include "GameEntryFixture.h"
#include "app/client/ClientShelterState.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/events/EventManager.h"
#include "engine/anim/Animator.h"
#include "engine/base/Error.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/maps/GlobalMapLocation.h"
#include "meta/maps/MapSettingsData.h"
#include "ui/framework/animation/BusyIndicatorView.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/globalmap/GlobalMapFakeManager.h"
#include "ui/globalmap/TopDownCameraControl.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterHudView.h"

namespace app {

TEST_F(GameEntryTest, TheGlobalMapTakesThePlaceOfTheShelter) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // The HUD is searched for anew on each call, so the same lambda can wait for it to appear and to
  // go away.
  const auto hud = [] { return engine::FindInScenes<ui::ShelterHudView>(); };
  ASSERT_TRUE(StepUntil(hud));
  // The camera and the fog are remembered before the map opens, because they are checked twice:
  // for having changed, and for having come back.
  const engine::Camera* shelterCamera = engine::Camera::Main();
  const float shelterFog = engine::Environment::Get().fogEnd;

  Client().EventManager().Publish(ui::GlobalMapOpenedEventArgs());
  ASSERT_TRUE(StepUntil([&] { return !hud(); })) << log.Text();
  auto* map = engine::FindInScenes<ui::GlobalMapFakeManager>();
  ASSERT_TRUE(map && map->IsVisible());
  // Opening the map has already initialized it, so a second call must throw.
  EXPECT_THROW(map->Initialize(), engine::Error);
  EXPECT_EQ(map->GetUnitsCount(), 6);
  for (const engine::Animator* animator : map->Object().FindAllBelow<engine::Animator>())
    EXPECT_TRUE(animator->GetBool(engine::AnimHash("IsArmed")));
  for (const auto* figure : map->Object().FindAllBelow<battle::WeaponAttachController>())
    EXPECT_TRUE(figure->CurrentActiveWeapon());
  EXPECT_NE(engine::Environment::Get().fogEnd, shelterFog);

  const engine::Camera* camera = engine::Camera::Main();
  ASSERT_NE(camera, shelterCamera);
  const engine::Vec3 start = camera->GetTransform().Position();
  auto* surface = engine::FindInScenes<ui::TopDownCameraControl>();
  // The pointer goes 50 pixels to the left, so the camera must go to the right, towards greater x.
  engine::PointerEvent drag{.position = {400, 300}, .delta = {-50, 0}};
  surface->OnPointer(engine::PointerKind::Drag, drag);
  const float step = camera->GetTransform().Position().x - start.x;
  EXPECT_GT(step, 0) << "the ground follows the finger";
  // A hundred more drags, 5000 pixels in all, press the camera against its limit. That limit must
  // lie less than 10 units from the start, and one drag more must leave x exactly as it is.
  for (int i = 0; i < 100; ++i) surface->OnPointer(engine::PointerKind::Drag, drag);
  const float edge = camera->GetTransform().Position().x;
  EXPECT_LT(edge, start.x + 10);
  surface->OnPointer(engine::PointerKind::Drag, drag);
  EXPECT_EQ(camera->GetTransform().Position().x, edge);

  for (int i = 0; i < 20; ++i) host.Step(0.05);  // the fade ends
  Client().EventManager().Publish(ui::GlobalMapClosedEventArgs());
  ASSERT_TRUE(StepUntil(hud));
  // Pointers are compared, so the very camera from before has to be the main one again.
  EXPECT_EQ(engine::Camera::Main(), shelterCamera);
  EXPECT_EQ(engine::Environment::Get().fogEnd, shelterFog);

  for (int i = 0; i < 20; ++i) host.Step(0.05);
  Client().EventManager().Publish(ui::GlobalMapOpenedEventArgs());
  ASSERT_TRUE(StepUntil([&] { return !hud(); }));
  // Whatever the log holds from here on belongs to the second way home.
  log.Clear();
  // The state is replaced while the map is still open and without a closing event, yet the
  // shelter's fog has to return.
  Client().SetState(std::make_unique<ClientShelterState>(Client()));  // as when the results of a raid come late
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(engine::Environment::Get().fogEnd, shelterFog);
}

TEST_F(GameEntryTest, TheGlobalMapShowsAllRaidsOnNarrowScreens) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  Client().EventManager().Publish(ui::GlobalMapOpenedEventArgs());
  const ui::GlobalMapFakeManager* map = nullptr;
  ASSERT_TRUE(StepUntil([&] {
    map = engine::FindInScenes<ui::GlobalMapFakeManager>();
    return map && map->IsVisible();
  })) << log.Text();
  // The screen turns to portrait after the map is shown, and a frame passes before positions are
  // read, so the map has to adapt while it is open.
  host.Renderer().SetScreenSize(1080, 1920);
  host.Step();
  // With an empty list the loop below would check nothing and the test would pass.
  ASSERT_FALSE(map->GetLocations().empty());
  for (const meta::GlobalMapLocation& location : map->GetLocations()) {
    // The position in the settings is relative to the locations' root, so it is taken to the world
    // first and then to the viewport, where x runs from 0 at the left edge to 1 at the right.
    const engine::Vec3 place = core::ToVector3(location.Settings->GlobalMapSettings.Position);
    const float across = engine::Camera::Main()->WorldToViewport(map->GetLocationsRoot().ToWorld(place)).x;
    EXPECT_TRUE(across > 0 && across < 1) << across;
  }
}

TEST_F(GameEntryTest, ScriptsOpenAnyWindowOfTheShelter) {
  Start({"--client"});
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // Asks for a window by its number, as a script would. The second of waiting comes before the
  // event, so callers have to step the host themselves to see the result.
  const auto open = [this](int32_t windowId) {
    for (int i = 0; i < 20; ++i) host.Step(0.05);  // earlier fades end
    meta::OpenUiWindowEventArgs wish;
    wish.WindowId = windowId;
    Client().EventManager().Publish(std::move(wish));
  };
  const auto* modules = engine::FindInScenes<ui::ModulesUiController>();
  const auto isMapVisible = [] { return engine::FindInScenes<ui::GlobalMapFakeController>() != nullptr; };
  constexpr int32_t kInventory = 200, kMap = 17, kNothing = 9999;
  open(kInventory);
  ASSERT_TRUE(StepUntil([&] { return modules->IsTabBarVisible(); }));
  open(kMap);
  ASSERT_TRUE(StepUntil(isMapVisible));
  EXPECT_FALSE(modules->IsTabBarVisible());
  open(kInventory);
  ASSERT_TRUE(StepUntil([&] { return modules->IsTabBarVisible(); }));
  EXPECT_FALSE(isMapVisible());
  // A number that belongs to no window still closes the one that is open.
  open(kNothing);
  EXPECT_TRUE(StepUntil([&] { return !modules->IsTabBarVisible(); }));
}

TEST_F(GameEntryTest, PlayersSeeThatTheMapIsBeingLoaded) {
  // The asset is held before the start, so that no load of it can finish too early.
  host.Assets().Hold("Items/PatrolRifle");  // the weapon in a figure's hands
  Start({"--client"});
  // The condition also acts: on each check it confirms a message box and presses the lobby's
  // button if they are there, until the log tells that the answer has come.
  ASSERT_TRUE(StepUntil([this] {
    if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
    if (const auto* lobby = engine::FindInScenes<ui::LobbyUiController>()) lobby->ManageShelterButton().Click();
    return HasLogged("Received GoInBattleResponse");
  })) << log.Text();
  Client().EventManager().Publish(ui::GlobalMapOpenedEventArgs());
  const auto waits = [] { return engine::FindInScenes<ui::BusyIndicatorView>() != nullptr; };
  const auto isMapVisible = [] { return engine::FindInScenes<ui::GlobalMapFakeController>() != nullptr; };
  // A whole second passes with the weapon still held back, so the indicator has to stay and the
  // map must not show without it.
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_TRUE(waits() && !isMapVisible());
  host.FinishLoad("Items/PatrolRifle");
  // Both must hold in the same frame: the map is there and the indicator is gone.
  EXPECT_TRUE(StepUntil([&] { return isMapVisible() && !waits(); }));
}

}  // namespace app
