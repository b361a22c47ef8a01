/*
 * Tests the way from input devices to a character's commands, and what follows from control: the
 * handover of a spawned character, movement animation, cameras and aiming. In the input tests, a
 * frame steps the app, sets the tick, updates the sampling system and reads the command for that
 * tick from the character's ring. InputReadback goes the other way: a test stores what the
 * simulation would report for a tick, and later samples react to it. The remaining tests build
 * small worlds or objects of their own and compare the results with worked numbers.
 */
#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"
#include "battle/rules/animation/CharacterAnimation.h"
#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/camera/CameraComponents.h"
#include "battle/stage/camera/CameraControls.h"
#include "battle/stage/camera/CameraManager.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "engine/base/Error.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/replication/Connection.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/Json.h"
#include "items/data/GameplayConstantsData.h"
#include "net/session/HandshakeMessages.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

namespace {

// The data is public, so a test can change constants after the system has been given the
// repository.
struct Constants final : items::IGameplayConstantsDataRepository {
  items::GameplayConstantsData data;
  const items::GameplayConstantsData& GetData() const override { return data; }
};

// A character under the player's control. Each call of Sample is a frame.
class SampleInputTest : public testing::Test {
 protected:
  SampleInputTest() {
    // The variables are registered before the input manager is built, as tests set one of them and
    // then build a new manager to make it count.
    vars.RegisterConfigVarsFromAssembly("battle", RegisterConfigVars);
    input.emplace([] { return false; });
    engine::ScopeBuilder services;
    services.Instance(*input);
    services.Instance(preferences);
    services.Instance(events);
    services.Instance(constants).As<items::IGameplayConstantsDataRepository>();
    scope = services.Build();
    world.SetSingle(net::GlobalGameTime());
    system.Inject(*scope);
  }
  // The fixture holds just a reference to the world, so it has to dispose of it explicitly.
  ~SampleInputTest() override { world.Dispose(); }

  // Returns a reference into the character's component, which the next call overwrites, so a test
  // that compares frames has to copy the result. Calling it twice with one tick plays two frames
  // within that tick.
  const UserCommands& Sample(uint32_t tick) {
    app.Step();
    world.Single<net::GlobalGameTime>()->Time.Tick = tick;
    system.Update();
    CharacterCommands& commands = *world.Get<CharacterCommands>(character);
    // The old commands are kept before the line below replaces them.
    commands.PrevCommands = commands.CurrentCommands;
    return commands.CurrentCommands = *Ring<UserCommands>().Get(tick);
  }
  template <class T>
  engine::CommandRing<T>& Ring() {
    return *world.Get<engine::CommandRing<T>>(character);
  }

  engine::HeadlessApp app;
  core::ConfigVarManager vars;
  std::optional<InputManager> input;
  core::GamePreferences preferences;
  core::EventManager events;
  Constants constants;
  std::unique_ptr<engine::Scope> scope;
  // The world is initialized before the system and the character, which are both created in it.
  // Members are initialized in the order of their declaration.
  engine::World& world = engine::Worlds::Create("Input", engine::WorldKind::Plain, engine::SystemRegistry());
  SampleUserInputSystem& system = world.GetOrCreate<SampleUserInputSystem>();
  engine::Entity character = world.Create(
      net::UnderPlayerControlTag(), CharacterCommands(), CharacterSettings{{.WalkInputSpeedRange = {0, 0.5f}}},
      engine::CommandRing<UserCommands>(), engine::CommandRing<InputReadback>(), RecoilTakeover());
};

}  // namespace

TEST_F(SampleInputTest, KeysAndMouseMoveTheCharacter) {
  app.Key("<Keyboard>/d", true);
  // By default a unit of mouse movement turns by 0.1 degrees. So -100 gives a yaw of -10, which
  // wraps to 350, and 200 upwards gives a pitch of -20.
  app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{-100, 200});
  const UserCommands turned = Sample(1);
  EXPECT_EQ(turned.Velocity, engine::Vec3(1, 0, 0));
  EXPECT_EQ(turned.LookYaw, 350);
  EXPECT_EQ(turned.LookPitch, -20);
  app.Key("<Keyboard>/leftCtrl", true);
  // Left Ctrl walks, and the settings cap walking at 0.5.
  EXPECT_EQ(Sample(2).Velocity, engine::Vec3(0.5f, 0, 0));
  // The mouse movement was used up in the first sample, so the yaw doesn't turn further.
  EXPECT_EQ(Sample(2).LookYaw, 350);
  // This would add 500 degrees to a pitch of -20, which stops at 90.
  app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{0, -5000});
  EXPECT_EQ(Sample(3).LookPitch, 90);

  // The D key is still held, yet the character stops. The view stays as it was instead of falling
  // back to zero.
  system.SampleInput = false;
  const UserCommands& idle = Sample(4);
  EXPECT_EQ(idle.Velocity, engine::Vec3());
  EXPECT_EQ(idle.LookYaw, 350);
}

TEST_F(SampleInputTest, AimAssistIsForSticksAndFingers) {
  EXPECT_FALSE(system.IsAimAssistEnabled());
  app.Devices().Find("<Gamepad>/rightStick")->Send({1, 0});
  Sample(1);
  EXPECT_TRUE(system.IsAimAssistEnabled());
  app.Devices().MoveMouse({}, {9, 0});
  Sample(2);
  EXPECT_FALSE(system.IsAimAssistEnabled());
  vars.Get("input.force_touch_scheme")->SetValue("true");
  // The new manager is built in the same storage, so the reference that the system was given now
  // leads to it.
  input.emplace([] { return false; });
  EXPECT_TRUE(system.IsAimAssistEnabled());
}

TEST_F(SampleInputTest, AScopeTurnsAsFastAsIsSetForItsMagnification) {
  // The entry without a magnification serves for 1.25, the other for 4. A movement of 100 units is
  // 10 degrees, so the turns are 10 * 0.8 = 8 and 10 * 0.3 = 3.
  engine::MergeJson(R"({"_aimDownSightCameraSensitivitySettings": [
      {"Horizontal": {"Value": 0.8}}, {"Horizontal": {"Value": 0.3}, "Magnification": 4}]})",
                    preferences.InputSettings, engine::JsonOptions::Plain());
  for (const auto& [magnification, turn] : {std::pair(1.25f, 8.0f), {4.0f, 3.0f}}) {
    Ring<InputReadback>().Put(
        1, {.CurrentControlModeType = ControlModeType::AimDownSight, .WeaponMagnification = magnification});
    // The yaw adds up over the cases, so each turn is measured from the yaw just before it.
    const float before = Sample(2).LookYaw;
    app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{100, 0});
    EXPECT_FLOAT_EQ(Sample(2).LookYaw - before, turn) << magnification;
  }
}

TEST_F(SampleInputTest, MovementIsRoundedAsOnTheServer) {
  app.Key("<Keyboard>/d", true);
  app.Key("<Keyboard>/leftCtrl", true);
  world.Get<CharacterSettings>(character)->Value.WalkInputSpeedRange.Max = 0.519f;
  // The speed is cut to whole hundredths: 0.519 becomes 0.51, not 0.52. The expected value is
  // written as a product because the comparison is exact and the literal 0.51f could differ in the
  // last bit.
  EXPECT_EQ(Sample(1).Velocity, engine::Vec3(51 * 0.01f, 0, 0));
}

TEST_F(SampleInputTest, TheYawStaysWhereTheCharacterWorks) {
  using Operation = InputReadback::CustomYawOperation;
  Ring<InputReadback>().Put(1, {.YawOperation = Operation::Override, .CustomYaw = 10});
  Ring<InputReadback>().Put(2,
                            {.YawOperation = Operation::ClampToCustomAngle, .CustomYaw = 10, .YawClampingAngle = 45});
  EXPECT_EQ(Sample(1).LookYaw, 0) << "only commands of earlier ticks turn the character";
  // The override stored for tick 1 takes effect in tick 2.
  EXPECT_EQ(Sample(2).LookYaw, 10);
  app.Devices().Find("<Mouse>/delta")->Send(engine::Vec2{-700, 0});
  // The mouse would turn the yaw from 10 to -60, but the readback of tick 2 allows 45 degrees
  // either side of 10. That gives -35, or 325.
  EXPECT_EQ(Sample(3).LookYaw, 325);
}

TEST_F(SampleInputTest, TheSecondFireButtonAimsShootsAndLowersTheSight) {
  // At 30 ticks a second, 0.19 s is 5.7 ticks. In the first case below, shooting starts at tick 5.
  // The button is up from tick 12, and the sight is lowered from tick 17.
  constants.data.InputSettings.AimOnFireShootDelay = constants.data.InputSettings.AimOnFireAimExitDelay = 0.19f;
  vars.Get("input.force_touch_scheme")->SetValue("true");
  input.emplace([] { return false; });
  // The system is injected again after the manager was rebuilt for touch, and before the event
  // that switches the button on.
  system.Inject(*scope);
  events.Publish(AimOnFireButtonToggleEventArgs(true));
  events.ProcessEvents(0);
  net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  time.SetTickRate(30);
  time.TickDuration = time.TickInterval;
  world.Add(character, WeaponLink{world.Create(Weapon(), SupportAdsMode())});
  // Each string has one character for each of the 24 ticks, '#' for pressed. The aiming button
  // works as a toggle, so the first case presses it once to raise the sight and once more to lower
  // it. With the sight already up, or with no ammunition, fire is pressed at once and the sight is
  // left alone.
  const struct {
    const char* what;
    ControlModeType mode;
    int32_t ammo;
    const char *fire, *aim;  // by tick; the button is pressed in the ticks 0 to 11
  } cases[] = {
      {"raises the sight", ControlModeType::ThirdPerson, 10, ".....#######............", "####.............####..."},
      {"looks through it already", ControlModeType::AimDownSight, 10, "############............",
       "........................"},
      {"is empty", ControlModeType::ThirdPerson, 0, "############............", "........................"}};
  // The tick runs on through the cases, so none of them meets commands or readbacks stored for its
  // own ticks by an earlier one.
  uint32_t tick = 100;
  for (const auto& c : cases) {
    std::string fire, aim;
    ControlModeType mode = c.mode;
    for (int i = 0; i < 24; ++i, ++tick) {
      app.Key("<Keyboard>/numpad0", i < 12);
      // The readback belongs to the tick before, since a sample looks at earlier ticks.
      Ring<InputReadback>().Put(tick - 1, {.CurrentControlModeType = mode, .AmmoInClip = c.ammo});
      Sample(tick);
      const UserCommands& commands = Sample(tick);  // a second frame in the same tick
      fire += commands.Buttons.IsPressed(Buttons::Fire) ? '#' : '.';
      aim += commands.Buttons.IsPressed(Buttons::AimingState) ? '#' : '.';
      // True just after a first tick that pressed the aiming button: from then on, the simulation
      // reports a raised sight.
      if (aim == "#") mode = ControlModeType::AimDownSight;
    }
    EXPECT_EQ(fire, c.fire) << c.what;
    EXPECT_EQ(aim, c.aim) << c.what;
  }
}

TEST_F(SampleInputTest, AnInteractionIsSentOnSomeTicks) {
  system.SetTargetPlayerId(7);
  // Of two interactions added together, the first one is sent. Index 4 doesn't show up in any of
  // the commands below.
  system.AddInteractiveObjectActionIndex(3);
  system.AddInteractiveObjectActionIndex(4);
  // The same key asks for a fast repair, but the interaction goes first. The repair appears in
  // tick 105, once the interaction's five ticks are over.
  app.Key("<Keyboard>/y", true);
  // Tick 100 comes twice, as two frames in one tick must not shorten the press.
  for (const uint32_t tick : {100, 100, 101, 102, 103, 104}) {
    system.SampleInput = tick < 102;  // a screen opens meanwhile
    const UserCommands& commands = Sample(tick);
    EXPECT_TRUE(commands.Buttons.IsPressed(Buttons::Action)) << tick;
    EXPECT_EQ(commands.ActionIndex, 3);
    EXPECT_EQ(commands.TargetPlayerId, 7);
  }
  system.SampleInput = true;
  const UserCommands& healing = Sample(105);
  EXPECT_EQ(healing.Buttons.GetAll(), Buttons::FastRepair);
  EXPECT_EQ(healing.ActionIndex, 0);
  app.Key("<Keyboard>/y", false);
  app.Key("<Keyboard>/3", true);
  app.Key("<Keyboard>/4", true);
  const UserCommands& weapon = Sample(106);
  EXPECT_EQ(weapon.Buttons.GetAll(), Buttons::SelectEquipSlot);
  // Number keys count from 1 and slots from 0, so key 3 selects slot 2. Key 4, pressed in the same
  // frame, loses.
  EXPECT_EQ(weapon.ActionIndex, 2);
}

TEST_F(SampleInputTest, TheNextInteractionPressesTheButtonAnew) {
  std::string pressed;
  for (const uint32_t tick : {100, 112, 124, 136, 148, 160, 172, 184}) {  // 5 frames a second
    if (tick <= 112) system.AddInteractiveObjectActionIndex(3);
    Sample(tick);
    pressed += Sample(tick).Buttons.IsPressed(Buttons::Action) ? '#' : '.';  // a second frame in the same tick
  }
  // Each press lasts five sampled ticks, even though these are 12 ticks apart. The gap at tick 160
  // matters: without a release in between, the second interaction would look like the first one
  // still held.
  EXPECT_EQ(pressed, "#####.##");
}

TEST_F(SampleInputTest, RequestsWaitForTheEndOfAReload) {
  using Action = Weapon::Action;
  uint32_t tick = 100;
  // Stores the weapon's action for the current tick and then samples the next one, which is the
  // first that can react to it.
  const auto sample = [&](Action weaponAction) {
    Ring<InputReadback>().Put(tick, {.WeaponAction = weaponAction});
    Sample(++tick);
    return Sample(tick);  // a second frame in the same tick
  };
  // Counts how often ActionFinished goes from released to pressed, and checks that the change of
  // weapons isn't sent during the reload. Each call starts as if the button had been up, so a
  // press that carries over from the call before counts again.
  const auto countEnds = [&](int ticks) {
    int count = 0;
    for (bool wasPressed = false; ticks > 0; --ticks) {
      const UserCommands commands = sample(Action::ReloadMagazineWithSingleCartridge);
      EXPECT_FALSE(commands.Buttons.IsPressed(Buttons::SelectEquipSlot));
      const bool isPressed = commands.Buttons.IsPressed(Buttons::ActionFinished);
      count += isPressed && !wasPressed;
      wasPressed = isPressed;
    }
    return count;
  };
  EXPECT_EQ(countEnds(4), 0);
  app.Key("<Keyboard>/3", true);
  // Two counts in four ticks mean that the button is let go and pressed again, not just held.
  EXPECT_GE(countEnds(4), 2) << "requests last, as the character can miss them between two cartridges";
  app.Key("<Keyboard>/3", false);
  countEnds(4);
  // The key has been up for ticks by now. The request was kept and comes out once the weapon is
  // idle.
  const UserCommands request = sample(Action::Idle);
  EXPECT_EQ(request.Buttons.GetAll(), Buttons::SelectEquipSlot);
  EXPECT_EQ(request.ActionIndex, 2);
  // Ten idle ticks let the press run out, and the kept request must not come back after them.
  for (int i = 0; i < 10; ++i) sample(Action::Idle);
  EXPECT_EQ(sample(Action::Idle).Buttons.GetAll(), 0u);

  countEnds(2);
  app.Key("<Keyboard>/3", true);
  countEnds(2);
  app.Key("<Keyboard>/3", false);
  // Firing during the same reload drops the request for the weapon that was waiting.
  app.Key("<Mouse>/leftButton", true);
  countEnds(2);
  app.Key("<Mouse>/leftButton", false);
  sample(Action::Reload);
  EXPECT_EQ(sample(Action::Idle).Buttons.GetAll(), 0u) << "the shot calls off the change of weapons";
}

TEST_F(SampleInputTest, RequestsWaitForTheEndOfAShot) {
  using Action = Weapon::Action;
  uint32_t tick = 100;
  const auto sample = [&](Action weaponAction) {
    Ring<InputReadback>().Put(tick, {.WeaponAction = weaponAction});
    return Sample(++tick).Buttons.GetAll();
  };
  for (const auto& [key, button] : {std::pair("<Keyboard>/3", Buttons::SelectEquipSlot),
                                    {"<Keyboard>/g", Buttons::FastThrow},
                                    {"<Keyboard>/r", Buttons::Reload}}) {
    // The key goes down during the shot and up again while the weapon charges, so the press is
    // over before the weapon can act on it.
    app.Key(key, true);
    EXPECT_EQ(sample(Action::Attack), 0u) << key;
    app.Key(key, false);
    EXPECT_EQ(sample(Action::Charge), 0u) << key;
    EXPECT_EQ(sample(Action::Idle), button) << key;
    // Lets the button run out, so that the next key starts with none pressed.
    for (int i = 0; i < 10; ++i) sample(Action::Idle);
  }
  // An interaction added by code waits in the same way as a key.
  system.AddInteractiveObjectActionIndex(1);
  EXPECT_EQ(sample(Action::Charge), 0u);
  EXPECT_EQ(sample(Action::Idle), Buttons::Action);
}

TEST_F(SampleInputTest, AButtonStaysPressedWhenTheTimeGoesBack) {
  // Tick 107 gets its command before the key goes down. After the step back to 103 it has to show
  // the press as well, or the character would stand up again for that tick.
  for (const uint32_t tick : {100, 107}) Sample(tick);
  app.Key("<Keyboard>/c", true);
  Sample(103);
  for (const uint32_t tick : {102, 103, 106, 107, 108})
    EXPECT_EQ(Ring<UserCommands>().Get(tick)->Buttons.IsPressed(Buttons::Crouch), tick >= 103) << tick;
}

// The time jumps to 107 and then stays there or falls back to 105, and the keys are released in
// that frame. The press of key 2 still has to appear, while the trigger, held since tick 100, ends
// in the very tick of the release.
TEST_F(SampleInputTest, AShortPressCountsThoughTheTimeGoesBack) {
  const struct {
    uint32_t released;
    const char *key, *trigger;  // in the ticks 104 to 108
  } cases[] = {{107, "...#.", "###.."}, {105, ".##..", "#...."}};
  for (const auto& c : cases) {
    // Both cases use the same ticks, so the commands of the first must not answer for the second.
    Ring<UserCommands>() = {};
    app.Key("<Mouse>/leftButton", true);
    Sample(100);
    app.Key("<Keyboard>/2", true);
    Sample(107);
    app.Key("<Keyboard>/2", false);
    app.Key("<Mouse>/leftButton", false);
    // The second frame in the tick of the release must not wipe out the short press.
    for (const uint32_t tick : {c.released, c.released, 108u}) Sample(tick);
    std::string key, trigger;
    for (uint32_t tick = 104; tick <= 108; ++tick) {
      const UserCommands& commands = *Ring<UserCommands>().Get(tick);
      // Key 2 stands for slot 1.
      const bool takesRifle = commands.Buttons.IsPressed(Buttons::SelectEquipSlot) && commands.ActionIndex == 1;
      key += takesRifle ? '#' : '.';
      trigger += commands.Buttons.IsPressed(Buttons::Fire) ? '#' : '.';
    }
    EXPECT_EQ(key, c.key);
    EXPECT_EQ(trigger, c.trigger) << "a trigger that was held before is released at once";
  }
}

// Nothing sets the buttons back to false. A normal one stays pressed for five ticks, 10 to 14, and
// a pulse gives five presses of one tick each, with a tick between them.
TEST_F(SampleInputTest, VirtualButtonsReleaseThemselves) {
  VirtualButton normal, pulse(VirtualButton::SendType::Pulse);
  normal.SetState(true);
  pulse.SetState(true);
  std::string normals, pulses;
  for (uint32_t tick = 10; tick < 22; ++tick) {
    normals += normal.UpdateState(tick) ? '#' : '.';
    pulses += pulse.UpdateState(tick) ? '#' : '.';
    // The result is ignored, but the call must not use up one of the pulses.
    pulse.UpdateState(tick);  // a second frame in the same tick
  }
  EXPECT_EQ(normals, "#####.......");
  EXPECT_EQ(pulses, "#.#.#.#.#...");
}

TEST(PlayerSpawn, OwnCharacterWaitsForAllDroppedItems) {
  core::ConfigVarManager vars;
  vars.RegisterConfigVarsFromAssembly("battle", HandlePlayerSpawnSystem::RegisterConfigVars);
  NullCameraManager cameras;
  engine::ScopeBuilder services;
  services.Instance(cameras).As<ICameraManager>();
  const std::unique_ptr<engine::Scope> scope = services.Build();
  engine::SystemRegistry systems;
  systems.Add<engine::InitializationGroup, engine::EndInitializationPoint, HandlePlayerSpawnSystem>();
  engine::World& world = engine::Worlds::Create("Spawns", engine::WorldKind::ThinClient, systems);
  world.Inject(*scope);
  world.SetSingle(net::GlobalGameTime());
  // The connection's network id is 1, the same as the other player's id. Choosing a character by
  // that number would therefore pick the wrong one.
  world.SetSingle(net::LocalPlayerId{2});
  const engine::Entity connection = world.Create(engine::NetworkId{1});
  const engine::Entity other = world.Create(net::PlayerId{1}, CharacterBase(), CharacterState());
  const engine::Entity own = world.Create(net::PlayerId{2}, CharacterBase(), CharacterState());
  // This item has no ItemId yet, which is what holds up the handover. The one below has none
  // either, but its error tag keeps it from blocking.
  const engine::Entity item = world.Create(DroppedItem());
  // The server has newer content, with an item that this client doesn't know.
  world.Create(DroppedItem(), DroppedItemSpawnHandlerSystem::ErroredDroppedItemTag());
  // Runs the frames, 0.1 s each, before it looks, so the calls add up.
  const auto isHandedOver = [&](int frames) {
    for (int i = 0; i < frames; ++i) world.Update(0.1f);
    return world.Has<net::UnderPlayerControlTag>(own);
  };
  world.Find<HandlePlayerSpawnSystem>()->HandleReadyForBattleResponse({.SpawnYaw = 45});
  EXPECT_FALSE(isHandedOver(20)) << "the character waits for an unknown item";
  world.Add(item, ItemId());
  EXPECT_FALSE(isHandedOver(4));
  // The handover comes between 0.4 and 0.7 s after the last item became known, not at once.
  EXPECT_TRUE(isHandedOver(3));
  EXPECT_EQ(world.Get<engine::CommandTarget>(connection)->entity, own);
  // The yaw from the response is stored as the command for tick 0, so the character starts out
  // facing that way.
  EXPECT_EQ(world.Get<engine::CommandRing<UserCommands>>(own)->Get(0)->LookYaw, 45);
  EXPECT_FALSE(world.Has<net::UnderPlayerControlTag>(other));
  world.Dispose();
}

TEST(MovementAnimation, IsPlayedAsFastAsTheCharacterGoes) {
  engine::World& world = engine::Worlds::Create("Moves", engine::WorldKind::Client, engine::SystemRegistry());
  auto& system = world.GetOrCreate<CharacterMovementAnimationUpdateSystem>();
  LocomotionPoseSettings poses;
  // All poses get the same speed for strafing and free movement, so the results don't depend on
  // which of the two is used.
  for (auto& pose : poses.Poses) pose.StrafeData.MoveSpeed = pose.FreeData.MoveSpeed = 4;
  const CharacterAttributesState attributes{.RunBaseSpeed = 1,
                                            .RunMoveSpeed = 0.5f,
                                            .SprintBaseSpeed = 1.6f,
                                            .SprintMoveSpeed = 2,
                                            .CrouchBaseSpeed = 0.5f,
                                            .CrouchMoveSpeed = 0.25f};
  const engine::Entity character = world.Create(LocomotionState(), LocomotionImpactState(), poses, attributes,
                                                CharacterSettings(), CharacterState(), engine::Predicted());
  // One disabled leg out of two is enough for IsLegDisabled, and the arm doesn't matter.
  world.Add(character,
            BodyPartsList{{.Type = items::BodyPartType::Arm},
                          {.Type = items::BodyPartType::Leg, .State = {.Status = items::BodyPartStatus::Disabled}},
                          {.Type = items::BodyPartType::Leg}});
  world.Get<CharacterState>(character)->ControlModeType = ControlModeType::ThirdPerson;
  // With the pose speed of 4, the magnitude is velocity / (4 * base speed): 2 / 4 = 0.5 standing
  // and 1 / (4 * 0.5) = 0.5 crouching. The local velocity divides by the move speed instead: 2 /
  // (4 * 0.5) = 1. The playback speed is move speed over base speed, which gives 2 / 1.6 = 1.25 in
  // a sprint.
  const struct {
    const char* what;
    LocomotionPose pose;
    engine::Vec2 velocity;  // metres a second
    float magnitude;
    engine::Vec2 local;
    float speed;
  } cases[] = {{"slowed down", LocomotionPose::Stand, {2, 0}, 0.5f, {1, 0}, 0.5f},
               {"sprints", LocomotionPose::Stand, {0, 8}, 2, {0, 4}, 1.25f},
               {"crouches", LocomotionPose::Crouch, {0, -1}, 0.5f, {0, -1}, 0.5f}};
  auto& locomotion = *world.Get<LocomotionState>(character);
  for (const auto& c : cases) {
    locomotion.Pose = c.pose;
    // The system replaces this velocity with its result, so it has to be set anew before each
    // update.
    locomotion.AnimatorLocalVelocity = c.velocity;
    system.Update();
    EXPECT_FLOAT_EQ(locomotion.AnimatorVelocityMagnitude, c.magnitude) << c.what;
    EXPECT_EQ(locomotion.AnimatorLocalVelocity, c.local) << c.what;
    EXPECT_FLOAT_EQ(locomotion.AnimatorMoveSpeedModifier, c.speed) << c.what;
  }
  EXPECT_TRUE(locomotion.IsLegDisabled);

  *world.Get<LocomotionPoseSettings>(character) = {};
  system.Update();
  EXPECT_EQ(locomotion.AnimatorLocalVelocity, engine::Vec2()) << "the character never leaves its place";
  *world.Get<LocomotionPoseSettings>(character) = poses;
  *world.Get<CharacterAttributesState>(character) = {};
  // The velocity is zero from the step before and the speeds are now zero as well. A plain
  // division would give NaN, which fails the comparison.
  system.Update();
  EXPECT_EQ(locomotion.AnimatorLocalVelocity, engine::Vec2()) << "the character's attributes aren't known yet";
  EXPECT_EQ(locomotion.AnimatorMoveSpeedModifier, 1);
  world.Dispose();
}

// A world in which this system controls the cameras, and walls stop them.
template <class ControlSystem>
engine::World& CreateWorldForCameras() {
  engine::SystemRegistry systems;
  systems.Add<engine::FixedStepGroup>();
  engine::RegisterPhysicsSystems(systems);
  systems.Add<CameraUpdateSystemGroup, ControlSystem, CameraCollisionSystem, CameraTransformationResolveSystem>();
  return engine::Worlds::Create("Cameras", engine::WorldKind::Client, systems);
}

TEST(CharacterCamera, StandsBehindTheShoulderAndInFrontOfWalls) {
  engine::World& world = CreateWorldForCameras<OrbitalCameraControlSystem>();
  const engine::Entity character = world.Create(engine::Position{{10, 0, 0}});
  const engine::Entity camera = world.Create(
      CameraTarget{character}, CameraInput{90, 0}, CameraTransform(), CameraCorrection(), CameraLookAt(),
      CameraCollision{0.2f}, OrbitalCameraControl{.Offset = {0.5f, 1.6f, -3}, .PositionDamping = {1, 1, 1}},
      engine::Position(), engine::Rotation());
  const auto expectAt = [&](engine::Vec3 expected) {
    world.Update(0.1f);
    EXPECT_LT(engine::Distance(world.Get<engine::Position>(camera)->value, expected), 0.01f)
        << world.Get<engine::Position>(camera)->value.ToString();
  };
  // At a yaw of 90 the character looks along +x, with its right side towards -z. The offset thus
  // puts the camera 3 m back at x = 7 and 0.5 m to the right at z = -0.5. The first update places
  // it there without damping.
  expectAt({7, 1.6f, -0.5f});
  world.Get<engine::Position>(character)->value.x = 20;
  // The target moved by 10 m and the camera follows by 3.69. This fits 1 - 0.01^0.1 = 0.369, where
  // one percent of the way is left after the damping time of 1 s.
  expectAt({10.69f, 1.6f, -0.5f});  // the camera goes a good third of its way in a tenth of the damping time
  for (int i = 0; i < 50; ++i) world.Update(0.1f);
  expectAt({17, 1.6f, -0.5f});
  world.Create(engine::InPhysics(), engine::Position{{18, 0, 0}},
               engine::Collider::Box({.size = {0.2f, 10, 10}}, {.belongsTo = 1, .collidesWith = 0xFFFFFFFF}));
  world.Update(0.1f);
  // The wall's far side is at x = 18.1, and the camera's radius of 0.2 keeps it near 18.3. On the
  // line from (20, 1.6, 0) to (17, 1.6, -0.5), that point has z = -0.284.
  expectAt({18.297f, 1.6f, -0.284f});  // the wall stops the camera on its way from above the character
  world.Dispose();
}

TEST(CharacterCamera, CirclesAroundTheDeadInFrontOfWalls) {
  engine::HeadlessApp app;
  engine::World& world = CreateWorldForCameras<FollowTargetCameraSystem>();
  engine::Transform& cart = engine::CreateObject("Cart").GetTransform();
  const engine::Entity character = world.Create(engine::Position{{10, 0, 0}});
  const engine::Entity camera =
      world.Create(CameraTarget{character}, CameraTransform(), CameraCorrection(), CameraLookAt(),
                   CameraCollision{0.3f}, FollowTargetCamera{&cart}, engine::Position(), engine::Rotation());
  world.Create(engine::InPhysics(), engine::Position{{11, 0, 0}},
               engine::Collider::Box({.size = {0.2f, 10, 10}}, {.belongsTo = 1, .collidesWith = 0xFFFFFFFF}));
  // Moves the cart and gives the camera half a second to follow before its position is read.
  const auto at = [&](engine::Vec3 position) {
    cart.SetPosition(position);
    for (int i = 0; i < 5; ++i) world.Update(0.1f);
    return world.Get<engine::Position>(camera)->value;
  };
  // There is no wall on this side, so the camera sits exactly on the cart.
  EXPECT_LT(engine::Distance(at({7.4f, 2.6f, 0}), {7.4f, 2.6f, 0}), 0.01f);
  const engine::Vec3 besideWall = at({12.6f, 2.6f, 0});
  // The wall begins at x = 10.9 and the camera's radius is 0.3, so it should stop near 10.6.
  EXPECT_LT(besideWall.x, 10.7f) << "the camera is behind the wall, or in it";
  // A straight line from the character's feet to the cart would be at a height of about 0.6 there.
  // The limit of 1.5 makes sure that the camera still looks down from above.
  EXPECT_GT(besideWall.y, 1.5f) << "the character lies below the camera";
  world.Dispose();
}

TEST(CameraManager, FogShortensTheSight) {
  engine::HeadlessApp app;
  core::ConfigVarManager vars;
  vars.RegisterConfigVarsFromAssembly("battle", CameraManager::RegisterConfigVars);
  // This manager has no user interface camera to stack, as none was registered.
  EXPECT_THROW(CameraManager().EnableUiCameraStack(true), engine::Error);
  engine::SceneObject& object = engine::CreateObject("Camera");
  // The manager isn't handed this camera, so the tag has to be set before the manager is built.
  object.SetTag("MainCamera");
  const auto& camera = object.AddComponent<engine::Camera>();
  CameraManager cameras;
  engine::Environment::Get().hasFog = true;
  engine::Environment::Get().fogEnd = 100;
  // Setting the distance applies it in full, and the next SparseTick brings in the fog. With the
  // fog ending at 100, the sight is cut to 120, while 90 is already shorter and stays.
  for (const float max : {500.0f, 90.0f}) {
    cameras.SetMaxDrawDistance(max);
    EXPECT_EQ(camera.Far(), max);
    cameras.SparseTick(0.1f);
    EXPECT_EQ(camera.Far(), std::min(max, 120.0f));
  }
  // The environment is shared by the whole process, so the fog must not stay on for other tests.
  engine::Environment::Get() = {};
}

TEST(CameraManager, DrawsTheUserInterfaceOverTheWorldOrTheMap) {
  engine::HeadlessApp app;
  const auto add = [](const char* name) -> engine::Camera& {
    return engine::CreateObject(name).AddComponent<engine::Camera>();
  };
  engine::Camera &main = add("Main"), &ui = add("UI"), &map = add("Map");
  main.Object().SetTag("MainCamera");
  CameraManager cameras;
  // The camera is registered before its stack is enabled, which throws without one.
  cameras.RegisterUiCamera(ui);
  cameras.SetGlobalMapCamera(map);
  cameras.EnableUiCameraStack(true);
  EXPECT_EQ(main.Stack().size(), 1u);
  cameras.SetGlobalMapActive(true);
  EXPECT_TRUE(main.Stack().empty() && !main.IsEnabled() && map.IsEnabled());
  // The user interface moves to the stack of whichever camera draws, so it stays visible over the
  // map.
  EXPECT_EQ(map.Stack().size(), 1u);
  EXPECT_EQ(ui.Kind(), engine::CameraKind::Overlay);
  cameras.SetGlobalMapActive(false);
  EXPECT_EQ(main.Stack().size(), 1u);
  // Takes the camera off the stack and switches it off, while the world is still drawn.
  cameras.SetUiCameraShowingFullScreenUi(false);
  EXPECT_TRUE(main.Stack().empty() && main.IsEnabled() && !ui.IsEnabled());
}

TEST(AimingState, KeepsItsAnglesInRange) {
  const struct {
    float yaw, pitch, expectedYaw, expectedPitch;
  } cases[] = {{-10, 95, 350, 90}, {360, -120, 0, -90}, {12.34567f, -1.23456f, 12.3456f, -1.2345f}};
  for (const auto& c : cases) {
    AimingState state{.Yaw = c.yaw, .Pitch = c.pitch};
    state.ClampAndQuantizeAngles();
    EXPECT_EQ(state.Yaw, c.expectedYaw);
    EXPECT_EQ(state.Pitch, c.expectedPitch);
  }
}

TEST(AimingState, SeesOverTheShoulderAndAimsAhead) {
  CharacterSettings settings;
  // Each pose sets just the camera offset that its case should use, so taking the wrong offset
  // would show in the camera point.
  settings.Value.StandPose = {.EyeHeight = 1.7f, .ThirdPersonCameraOffset = {.Height = 1.6f, .Right = 0.5f}};
  settings.Value.CrouchPose = {.EyeHeight = 1.1f, .ThirdPersonAimingCameraOffset = {.Height = 1, .Right = 0.4f}};
  AimingState state{.Yaw = 90};
  const auto expectNear = [](engine::Vec3 point, engine::Vec3 expected) {
    EXPECT_LT(engine::Distance(point, expected), 0.001f) << point.ToString();
  };
  using namespace CharacterAimingStateUtils;
  CalculateAimingState(state, {.Settings = settings, .Position = {10, 0, 0}});
  expectNear(state.EyePosition, {10, 1.7f, 0});
  expectNear(state.CameraPoint, {10, 1.6f, -0.5f});
  // The aim point lies 50 m ahead of the camera, not of the eyes, so it keeps the camera's height
  // and its shift to the side.
  expectNear(state.AimPoint, {60, 1.6f, -0.5f});
  expectNear(state.CalculateStartEndLookingPointsInFrontOfEyes(2).second, {12, 1.7f, 0});
  state.Pitch = 90;
  CalculateAimingState(
      state,
      {.Settings = settings, .Pose = LocomotionPose::Crouch, .ControlMode = ControlModeType::ThirdPersonAimDownSight});
  expectNear(state.CameraPoint, {0, 1, -0.4f});
  // A pitch of 90 looks straight down, so 50 m ahead of a camera at height 1 is y = -49. The yaw
  // is still 90, which keeps the shoulder at -z.
  expectNear(state.AimPoint, {0, -49, -0.4f});
}

}  // namespace battle
