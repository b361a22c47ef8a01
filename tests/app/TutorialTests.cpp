/*
 * Plays the whole tutorial on a client with its own server and ends at the login after it. The
 * client's events fill a list of completed stages, and the test waits there for one stage before
 * it brings about the next. The player isn't steered: the test writes positions, interactions and
 * damage into the server's world or publishes the client's events itself. Between the stages it
 * checks the HUD, the input and the equipment.
 */
#include <algorithm>

#include "GameEntryFixture.h"
#include "battle/raid/tutorial/TutorialLookAtCubesObjectiveSystem.h"
#include "battle/raid/tutorial/TutorialMoveForwardObjectiveSystem.h"
#include "battle/raid/tutorial/TutorialObjects.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/DroppedItemPickup.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/Interactions.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "items/equipment/Equipment.h"
#include "meta/guidance/TutorialStage.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/CoreTutorialHudController.h"
#include "ui/hud/DamageOverlay.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/NoiseIndicator.h"

namespace app {

using meta::TutorialStage;

TEST_F(GameEntryTest, TheTutorialLeadsFromTheFirstLookToTheLobby) {
  Start({"--client_server"}, "Scenes/Logo.scene", {{"game.skip_tutorial", "false"}});
  ClientGameLoop& client = Client();
  std::vector<TutorialStage> stages;
  client.EventManager().Subscribe<meta::TutorialStageCompletedEventArgs>(
      [&](const auto& eventArgs) { stages.push_back(eventArgs.TutorialStage); }, this);
  const auto isCompleted = [&](TutorialStage stage) { return std::ranges::find(stages, stage) != stages.end(); };
  // The condition acts as well as asks: it confirms a message box whenever one is open, as nobody
  // else would press the button and the start could wait for it.
  ASSERT_TRUE(StepUntil([&] {
    if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
    return HasLogged("Player spawned");
  })) << log.Text();

  engine::World& world = Server()->World();
  const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(world);
  const engine::Entity player = session.GetPlayerEntity(1);
  // Sets the position in the server's world at once, without walking. Only z varies, so x stays 0
  // and the height 0.1 in each call.
  const auto goTo = [&](float z) { world.Get<engine::Position>(player)->value = {0, 0.1f, z}; };
  // Leaves an interaction of player 1 on the first match, stamped with the current tick. The query
  // therefore has to find the wanted thing first.
  const auto use = [&](const engine::EntityQuery& things, int32_t action) {
    world.Add(things.First(),
              battle::Interaction{.CharacterEntity = player, .PlayerId = 1, .Action = action, .Tick = world.Tick()});
  };

  // The HUD for new players leaves out parts that they don't need yet.
  EXPECT_TRUE(engine::FindInScenes<ui::CoreTutorialHudController>());
  EXPECT_FALSE(engine::FindInScenes<ui::NoiseIndicatorController>() ||
               engine::FindInScenes<ui::SessionTimerController>());
  world.Create(battle::DamageEvent{.Target = player,
                                   .Tick = world.Tick(),
                                   .Direction = {0, 0, 1},
                                   .DamageData = {.IsMeleeDamage = true, .Damage = 5}});
  // Looks in each of the 20 steps, one second in all, because a view that came and went would
  // escape a single look at the end.
  for (int i = 0; i < 20; ++i) {
    host.Step(0.05);
    ASSERT_FALSE(engine::FindInScenes<ui::DamageDirectionView>());
  }

  // Reports the cubes 0 to 3 as seen without turning the camera.
  for (int i = 0; i < 4; ++i) client.EventManager().Publish(battle::PlayerLookedAtCubesInTutorialEventArgs(i));
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::CalibrationFinished); })) << log.Text();
  client.EventManager().Publish(battle::PlayerMovedForwardEventArgs());
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::MoveForwardFinished); })) << log.Text();

  for (const float z : {3.0f, 0.5f}) {  // out of the starting place, and back
    goTo(z);
    // One second gives the client time to follow the new position before its input is checked.
    for (int i = 0; i < 20; ++i) host.Step(0.05);
    EXPECT_TRUE(client.CurrentScope().Get<battle::InputManager>().InputActions().Gameplay.Move.IsEnabled()) << z;
  }

  // The pistol is hidden until the player reaches the table: picked up earlier, it would block the tutorial.
  const engine::EntityQuery loot = world.NewQuery().All<battle::DroppedItem, battle::Pickable>();
  const engine::Vec3 pistol = world.Get<engine::Position>(loot.First())->value;
  // Aims from one point at four places around the pistol, 0.55 along x and 0.35 along y to either
  // side. Each ray has to meet the blocking shape, so a gap at one side fails the test.
  for (const engine::Vec3 side : {engine::Vec3{-0.55f, 0, 0}, {0.55f, 0, 0}, {0, -0.35f, 0}, {0, 0.35f, 0}}) {
    battle::HitColliderQuery::HitResult seen;
    using namespace battle::CollisionCategory;
    battle::HitColliderQuery::Query(client.World(), client.World().Physics().Collisions(), {}, {0, 1.6f, 5},
                                    pistol + side, {.belongsTo = kQueries, .collidesWith = kMap | kUsable}, seen);
    EXPECT_TRUE(client.World().Has<battle::PistolBlockingShapeTag>(seen.Entity)) << side.x << " " << side.y;
  }

  goTo(7.8f);
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::TableReached); })) << log.Text();
  use(loot, battle::InteractionAction::kPickUp);
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::PistolPickedUp); })) << log.Text();
  // The server's record counts here, not just the event that the client got.
  EXPECT_TRUE(session.GetPlayerEquipment(1)->GetItemFromSlot(items::EquipmentSlotType::Handgun));

  world.Get<engine::Position>(player)->value = {0.8f, 0.1f, 13.4f};
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_TRUE(client.CurrentScope().Get<battle::InputManager>().InputActions().Gameplay.Move.IsEnabled())
      << "a wall hides the door from here";
  goTo(13);
  use(world.NewQuery().All<battle::ActiveObjectOnScene>(), battle::InteractionAction::kMain);
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::DoorOpened); })) << log.Text();

  // The damage needs a target, and player 2 has no entity until it has spawned.
  ASSERT_TRUE(StepUntil([&] { return session.GetPlayerEntity(2); })) << log.Text();
  world.Create(battle::DamageEvent{.Target = session.GetPlayerEntity(2),
                                   .Assaulter = player,
                                   .Tick = world.Tick(),
                                   .DamageData = {.InstantKill = true, .Damage = 500}});
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::BotDisconnected); })) << log.Text();

  // The explanations don't show through the screens with the player's things.
  auto* tabs = engine::FindInScenes<ui::CharacterTabsController>();
  const auto* explanations =
      engine::FindInScenes<ui::CoreTutorialHudController>()->Object().FindBelow<engine::CanvasGroup>();
  // The first toggle shows the equipment and has to hide the explanations, the second brings them
  // back. One step must be enough to reach the exact alpha.
  for (const float alpha : {0.0f, 1.0f}) {
    tabs->ToggleEquipment();
    host.Step(0.05);
    EXPECT_EQ(explanations->Alpha(), alpha);
  }

  goTo(26);
  ASSERT_TRUE(StepUntil([&] { return isCompleted(TutorialStage::Escaped); })) << log.Text();
  // After the escape the program has to log in, with message boxes confirmed as at the start.
  ASSERT_TRUE(StepUntil([&] {
    if (const auto* messageBox = engine::FindInScenes<ui::MessageBox>()) messageBox->ConfirmButton().Click();
    return HasLogged("is logged in");
  })) << log.Text();
  EXPECT_FALSE(entry->IsTutorial());
  EXPECT_FALSE(HasLogged("Unexpected transition"));
  client.EventManager().UnsubscribeByKey(this);
}

}  // namespace app
