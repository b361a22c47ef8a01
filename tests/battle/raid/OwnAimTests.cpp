/*
 * Plays raids without a screen in which a client predicts its own player's character, and compares
 * that character with the server's. OwnAimTest feeds simulated keys and mouse to the client's
 * input system, OwnSearchTest adds the exchange of item operations, and two more fixtures add lag.
 * Input goes from the devices into the client's commands and on to the server, frame by frame in
 * Play or Live. The tests then read the outcome from World(), the server's side, and from world,
 * the client's. In the constructor the order matters: the client's copy of the character must
 * exist before anything is added to it.
 */
#include <array>
#include <map>

#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/damage/Repairs.h"
#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/projectiles/ProjectileState.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/WeaponGlow.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/input/Devices.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/scene/SceneObject.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/TestFrames.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemsOperationReceiver.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

using engine::Entity;

// A player with a rifle. The player's client makes its commands from keys and mouse, and plays ahead of the server.
class OwnAimTest : public RunningRaidTest {
 protected:
  explicit OwnAimTest(double roundTripMs = 0)
      : RunningRaidTest({.tickRate = 30, .roundTripMs = roundTripMs}),
        devices(frames.Host()),
        input([] { return false; }),
        player(Join()),
        client(player, *repositories, clientEvents),
        world(player.client.GetWorld()) {
    // Each side moves the character by itself, so the floor has to be the same in both worlds. It
    // is 1 high around y = -0.5, which puts its surface at y = 0.
    for (engine::World* side : {&World(), &world}) {
      side->SetSingle(engine::LagCompensation());
      side->Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                   engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    }
    world.SetSingle(net::GlobalGameTime());
    client.EnterWorld(*scope);
    client.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
    // The server's character has to reach the client first, or CopyOf would find no copy of it.
    Run(30);
    character = player.client.CopyOf(CharacterOf(player));
    // InputReportsTheStateOfTheWeapon reads this ring, which the raid's own setup above doesn't
    // provide.
    world.Add(character, engine::CommandRing<InputReadback>());
    world.Add(character, RecoilTakeover());
    world.Add(character, net::UnderPlayerControlTag());
    world.Add(player.client.Connection(), engine::CommandTarget{character});
    engine::ScopeBuilder services;
    services.Instance(input);
    services.Instance(client.preferences);
    services.Instance(clientEvents);
    services.Instance(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    // The scope is kept in a member for as long as the sampler may use it. Being declared last, it
    // is destroyed first, before input and client, to which it refers.
    controls = services.Build();
    auto& sampler = *world.Find<SampleUserInputSystem>();
    sampler.SetEnabled(true);
    sampler.Inject(*controls);
    Run(30);
  }

  // This is the aim as the client predicts it. Tests that want the server's aim ask World() for
  // it.
  const AimingState& Aiming() { return *world.Get<AimingState>(character); }
  // Moves the mouse down at that speed, in degrees a second. Returns by how much the view has sunk more than that in a
  // single frame, at most. The server goes on by whole ticks, however slow the player's device is.
  float Play(int framesPerSecond, double seconds, float speed = 0) {
    // A speed of 6 at 20 frames a second makes own 0.3 degrees in a frame, or 3 steps of the
    // mouse. They are sent with a minus, since down is negative for the mouse but positive for
    // ViewPitch.
    constexpr float kDegrees = 0.1f;  // for each step of the mouse
    const double frame = 1.0 / framesPerSecond;
    // At 20 frames a second the server gets 3 frames of 1/60 s for each one of the client. At 144
    // the division gives 0, and the lower limit turns that into one frame of 1/144 s. Either way
    // both sides spend the same time.
    const int serverFrames = std::max(60 / framesPerSecond, 1);
    // Because this starts at 0, a view that only rises gives 0 and not a negative number.
    float mostSunk = 0;
    for (int i = 0; i < static_cast<int>(seconds * framesPerSecond); ++i) {
      const float before = Aiming().ViewPitch, own = speed * static_cast<float>(frame);
      devices.Find("<Mouse>/delta")->Send(engine::Vec2{0, -own / kDegrees});
      frames.Step(frame);
      for (int j = 0; j < serverFrames; ++j) bench->ServerFrame(frame / serverFrames);
      bench->ClientFrames(frame);
      mostSunk = std::max(mostSunk, Aiming().ViewPitch - before - own);
    }
    return mostSunk;
  }

  // Members are built in this order, and later ones use earlier ones: client takes player, and
  // world refers to a world that player's client owns.
  engine::InputDevices devices;
  InputManager input;
  Player& player;
  ClientItems client;
  engine::World& world;
  Entity character;  // in the client's world
  std::unique_ptr<engine::Scope> controls;
};

}  // namespace

TEST_F(OwnAimTest, MovingTheMouseInABurstKeepsTheViewWhereItIs) {
  for (const int framesPerSecond : {20, 60, 144}) {
    // The three rates share one raid, so each pass begins with the view that the pass before has
    // left, about 3 degrees higher than its own start.
    const float start = Aiming().ViewPitch;
    devices.Find("<Mouse>/leftButton")->Send(1.0f);
    Play(framesPerSecond, 0.5);
    EXPECT_LT(Aiming().OffsetPitch, -2) << "recoil lifts the view";
    // The mouse pulls down by 6 * 0.3 = 1.8 degrees against the recoil. If the recoil sprang back
    // just because the player counters it, some frame would sink by more than the mouse has moved.
    EXPECT_LT(Play(framesPerSecond, 0.3, 6), 0.2f) << framesPerSecond;
    devices.Find("<Mouse>/leftButton")->Send(0.0f);
    Play(framesPerSecond, 1);
    // Up is negative, so the view ends about 3 degrees above its start, with the 1.8 degrees of
    // the mouse already taken off the recoil.
    EXPECT_NEAR(Aiming().ViewPitch, start - 3, 0.5f)
        << "the view stays where the mouse has left it, at " << framesPerSecond;
    // After a second without input both sides have played the same commands, so the values must be
    // equal and not just close.
    EXPECT_EQ(World().Get<AimingState>(CharacterOf(player))->ViewPitch, Aiming().ViewPitch);
  }
}

TEST_F(OwnAimTest, AStickTurnsTheViewEquallyFastOnAllDevices) {
  for (const int framesPerSecond : {20, 60, 144}) {
    const float start = Aiming().ViewYaw;
    devices.Find("<Gamepad>/rightStick")->Send(engine::Vec2{1, 0});
    Play(framesPerSecond, 1);
    devices.Find("<Gamepad>/rightStick")->Send(engine::Vec2());
    // A view that kept turning after the stick is let go would add to the angle measured below.
    Play(framesPerSecond, 0.5);
    // The clamp covers a turn past 360 degrees: from 330 to 30 the difference is -300, which
    // becomes 60.
    EXPECT_NEAR(core::RotationUtils::ClampTo360(Aiming().ViewYaw - start), 60, 3) << framesPerSecond;
  }
}

TEST_F(OwnAimTest, BulletsFlyAlikeOnBothSidesThoughThePlayerTurnsWithinATick) {
  std::map<uint64_t, std::string> onServer, onClient;
  devices.Find("<Mouse>/leftButton")->Send(1.0f);
  for (int i = 0; i < 144; ++i) {
    // The view goes down for ten frames and up for ten, by 100 / 144 = 0.7 degrees in each. At 30
    // ticks a second one tick spans 4.8 of these frames, so the view differs within a tick.
    Play(144, 1.0 / 144, i % 20 < 10 ? 100.0f : -100.0f);
    for (engine::World* side : {&World(), &world})
      Each(side->NewQuery().All<ProjectileStaticState>(), [&](Entity bullet) {
        // The Id joins a bullet on the server with the one that the client has predicted for the
        // same shot. Bullets are gathered after each frame, as one may be gone by the next.
        const auto& state = *side->Get<ProjectileStaticState>(bullet);
        (side == &world ? onClient : onServer)[state.Id.AsValue()] = state.Velocity.ToString();
      });
  }
  EXPECT_GT(onServer.size(), 5u);
  // For a bullet that the client never had, operator[] adds a blank entry, so the comparison fails
  // for it too. The size check above keeps this loop from passing with nothing to compare.
  for (const auto& [id, velocity] : onServer) EXPECT_EQ(onClient[id], velocity);
}

TEST_F(OwnAimTest, InputReportsTheStateOfTheWeapon) {
  const auto& readbacks = *world.Get<engine::CommandRing<InputReadback>>(character);
  // The index is worked out at each call, since Play adds entries between the checks.
  const auto newest = [&] { return readbacks[readbacks.Count() - 1]; };
  const Entity weapon = world.Get<WeaponLink>(character)->Value;
  // Only the client's weapon gets the scope, because the readback describes the weapon as the
  // client sees it.
  world.Get<WeaponAimingSettings>(weapon)->Magnification = 4;
  Play(60, 0.1);
  EXPECT_EQ(newest().AmmoInClip, 30);
  EXPECT_EQ(newest().WeaponMagnification, 4);
  EXPECT_FALSE(newest().IsFiring);
  devices.Find("<Mouse>/leftButton")->Send(1.0f);
  Play(60, 0.3);
  EXPECT_TRUE(newest().IsFiring);
  EXPECT_EQ(newest().WeaponAction, Weapon::Action::Attack);
  EXPECT_LT(newest().AmmoInClip, 30);
  EXPECT_EQ(newest().OffsetPitch, Aiming().OffsetPitch);
  world.Remove<AutoShootGeneralSettings>(weapon);  // as with a knife
  Play(60, 0.1);
  // Without that component the readback gives -1 rounds and a magnification of 1, although the
  // weapon's aiming settings still say 4.
  EXPECT_EQ(newest().AmmoInClip, -1);
  EXPECT_EQ(newest().WeaponMagnification, 1);
}

TEST_F(OwnAimTest, AutomaticFireNeedsATargetThatStaysInSight) {
  for (engine::World* side : {&World(), &world})
    side->Get<AutoShootActiveSetting>(side == &world ? character : CharacterOf(player))->AutoShootActive = true;
  const Entity weapon = world.Get<WeaponLink>(character)->Value;
  const WeaponGlow& glow = *world.Get<WeaponGlow>(weapon);
  // A reference to the server's count, so each check below reads its current value. It shows that
  // the shots were fired on the server and not merely predicted.
  const int32_t& ammo =
      World().Get<WeaponPredictedState>(World().Get<WeaponLink>(CharacterOf(player))->Value)->AmmoInClip;
  // Wall and target are made in the client's world alone. It must therefore be the client that
  // finds the target, while the server only sees the shots that come of it.
  const auto add = [&](float distance) {
    return world.Create(engine::Position{{0, 1, distance}}, engine::InPhysics(),
                        engine::Collider::Box({.size = {4, 4, 0.2f}}, {.belongsTo = 1}));
  };
  const Entity wall = add(5), target = add(10);
  // CharacterState is what makes this box a target; the wall has the same shape but lacks it.
  world.Add(target, CharacterState());
  Play(30, 1);
  EXPECT_EQ(glow.Glow, 0) << "a target behind a wall doesn't count";
  world.Destroy(wall);
  int ticks = 0;
  // Each round is one client frame of 1/30 s. If shooting were never allowed, the loop would stop
  // at 60 and fail the next check, which accepts 15 to 19.
  for (; ticks < 60 && !glow.ShootingAllowed; ++ticks) Play(30, 1.0 / 30);
  EXPECT_NEAR(ticks, 1 + 16, 2);
  EXPECT_EQ(ammo, 30);
  Play(30, 1);
  EXPECT_LT(ammo, 25);
  world.Add(target, IsDeadState());
  // Shots that were already under way get half a second to be counted before the ammo is noted.
  Play(30, 0.5);
  const int32_t left = ammo;
  Play(30, 0.5);
  EXPECT_EQ(ammo, left);
  world.Get<AutoShootActiveSetting>(character)->AutoShootActive = false;
  Play(30, 0.1);
  EXPECT_EQ(glow.State, WeaponGlow::States::None);
}

class DistantAimTest : public OwnAimTest {
 protected:
  // A round trip of 90 ms is 2.7 ticks at 30 ticks a second, so the client has to play ticks whose
  // outcome the server hasn't confirmed.
  DistantAimTest() : OwnAimTest(90) {}
};

TEST_F(DistantAimTest, TiredArmsSwayTheSightAlikeOnBothSides) {
  for (engine::World* side : {&World(), &world}) {
    // Each side works out the sway by itself, so both weapons need the same settings. Fields that
    // aren't named here go back to their defaults.
    const Entity own = side == &world ? character : CharacterOf(player);
    *side->Get<WeaponAimingSettings>(side->Get<WeaponLink>(own)->Value) = {
        .AimDownSightMode = items::AimDownSightMode::FirstPerson, .Magnification = 4, .AdsAnimationMultiplier = 1};
  }
  std::map<uint32_t, AimingState> onServer;
  const auto play = [&](double seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      // This is set before each frame, so that nothing the raid does in between can give the arms
      // their strength back.
      World().Get<CharacterAttributesState>(CharacterOf(player))->ArmsStaminaMaxAmount = 0;
      world.Get<CharacterAttributesState>(character)->ArmsStaminaMaxAmount = 0;
      Play(60, 1.0 / 60);
      // At 60 frames and 30 ticks a second, two frames share a tick. The later one overwrites the
      // earlier, so the map keeps the last state of each tick.
      onServer[World().Tick()] = *World().Get<AimingState>(CharacterOf(player));
    }
  };
  play(1);
  EXPECT_EQ(Aiming().Sway.AdsOffsetMultiplier, 0);
  // The multiplier is still 0 at this point, so the yaw to compare with is free of sway.
  const float start = Aiming().ViewYaw;
  devices.Find("<Mouse>/rightButton")->Send(1.0f);
  play(0.1);
  // A short press is enough: the check of ControlModeType below finds the character still aiming 2
  // s after the release.
  devices.Find("<Mouse>/rightButton")->Send(0.0f);
  float farthest = 0;
  for (int i = 0; i < 20; ++i) {
    play(0.1);
    // The sway may pass through the start again, so the greatest distance in 2 s counts and not a
    // single reading.
    farthest = std::max(farthest, std::abs(Aiming().ViewYaw - start));
  }
  EXPECT_EQ(world.Get<CharacterState>(character)->ControlModeType, ControlModeType::AimDownSight);
  EXPECT_GT(farthest, 0.3f);
  EXPECT_NEAR(Aiming().Sway.AdsOffsetMultiplier, 0.5f, 0.001f) << "a strong scope halves the sway";
  const auto& ticks = *world.Get<engine::CommandRing<AimingSway>>(character);
  int compared = 0;
  for (const auto& [tick, aiming] : onServer) {
    // Only the last 20 ticks are looked up; at tick 100 these are 81 to 100. Adding to tick
    // instead of subtracting from the current one keeps unsigned numbers from wrapping early in
    // the raid. Ticks that the ring doesn't hold are skipped, and the count at the end makes sure
    // that enough of them were compared.
    const AimingSway* own = tick + 20 > World().Tick() ? ticks.Get(tick) : nullptr;
    if (!own) continue;
    ++compared;
    EXPECT_EQ(own->AdsOffsetYaw, aiming.Sway.AdsOffsetYaw) << tick;
    EXPECT_EQ(own->AdsOffsetPitch, aiming.Sway.AdsOffsetPitch) << tick;
    EXPECT_EQ(own->AdsOffsetMultiplier, aiming.Sway.AdsOffsetMultiplier) << tick;
  }
  EXPECT_GT(compared, 15);
}

// A player with a bag to search.
class OwnSearchTest : public OwnAimTest {
 protected:
  explicit OwnSearchTest(double roundTripMs = 0)
      : OwnAimTest(roundTripMs), receiver(player.channel.Processor(), client.session.ItemsOperationProcessor()) {
    // The receiver passes what arrives on the player's channel to the client's item operations. It
    // subscribes before the bag is spawned, so that the client misses nothing about it.
    receiver.Subscribe();
    bag = raid->BattleSession().ItemsManager().Create(*core::UniqueId::Parse("17e00000-0000-4000-8000-000000000009"));
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = bag->Id();
    spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
    events.Publish(spawn);
    // The bag gets its entity while the raid runs, so Search can look it up only after this.
    Live(1);
  }
  // Runs the raid with all systems that items need.
  void Live(double seconds) {
    // The product is cut to a whole number. Callers that want a single frame pass 1 / 59.0, which
    // gives 1.02 and so leaves room for rounding.
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      channel->Update();
      Play(60, 1.0 / 60);
      // What Play has raised is handled within the same frame, on the server first and then on the
      // client.
      events.ProcessEvents(1 / 60.0f);
      player.channel.Update();
      clientEvents.ProcessEvents(0);
      client.session.ItemsOperationProcessor().Update(1 / 60.0f);
    }
  }
  void Search() {
    const Entity copy = player.client.CopyOf(raid->BattleSession().SceneObjectManager().FindItemEntity(bag->Id()));
    // When this fails it leaves only Search; the test that has called it goes on.
    ASSERT_TRUE(world.Has<Inspectable>(copy)) << log.Text();
    // The server's character is put into the interaction by hand, and the client gets the matching
    // Interaction on its copy of the bag. The search thus begins without a key.
    World()
        .Get<CharacterState>(CharacterOf(player))
        ->SetAction(CharacterBase::Action::PerformingInteraction, World().Tick(), 0);
    world.Add(copy, Interaction{.CharacterEntity = character,
                                .PlayerId = player.playerIds[0],
                                .Action = InteractionAction::kInspect});
  }
  // The player's states on the server and on the player's own client.
  std::array<const CharacterState*, 2> States() {
    // Index 0 is the server's state and index 1 the client's; later tests rely on this order.
    return {World().Get<CharacterState>(CharacterOf(player)), world.Get<CharacterState>(character)};
  }

  items::ItemsOperationReceiver receiver;
  items::ItemPtr bag;
};

TEST_F(OwnSearchTest, StoppedSearchReturnsTheWeaponToHand) {
  const core::UniqueId held = States()[0]->ActiveEquipmentId;
  // With empty hands at the start, the last comparison would say nothing about the weapon's
  // return.
  ASSERT_FALSE(held.IsEmpty());
  Search();
  Live(2);
  for (const CharacterState* state : States()) {
    EXPECT_EQ(state->Action, CharacterBase::Action::PerformingContinuousOperation) << log.Text();
    EXPECT_TRUE(state->ActiveEquipmentId.IsEmpty());
  }
  EXPECT_TRUE(bag->IsLocked());
  // The player ends the search himself, through the client's input, and the server has to follow.
  world.Find<SampleUserInputSystem>()->SetActionFinished(true);
  Live(2);
  for (const CharacterState* state : States()) {
    EXPECT_EQ(state->Action, CharacterBase::Action::None) << log.Text();
    EXPECT_EQ(state->ActiveEquipmentId, held);
  }
  EXPECT_FALSE(bag->IsLocked()) << "other players can search the bag";
  EXPECT_FALSE(raid->BattleSession().GetItemStatusProvider(player.playerIds[0])->IsInspected(bag->Id()));
}

TEST_F(OwnSearchTest, RefusedSearchFreesThePlayer) {
  items::Item* const seen = client.session.ItemsManager().Find(bag->Id());
  ASSERT_TRUE(seen) << log.Text();
  // Client and server each have their own object for the bag. Marking one of them as taking part
  // in an operation makes that side refuse. The mark is removed at the end of a pass, or the
  // client would refuse in the server's turn as well.
  for (items::Item* refusing : {seen, bag.get()}) {
    SCOPED_TRACE(refusing == seen ? "his own client refuses" : "the server refuses");
    refusing->GetComponent<items::BaseComponent>()->SetParticipateInContinuousOperation(
        items::ContinuousOperationDto());
    Search();
    Live(1);
    for (const CharacterState* state : States()) {
      EXPECT_EQ(state->Action, CharacterBase::Action::None) << log.Text();
      EXPECT_FALSE(state->ActiveEquipmentId.IsEmpty());
    }
    refusing->GetComponent<items::BaseComponent>()->SetParticipateInContinuousOperation(std::nullopt);
  }
}

TEST_F(OwnSearchTest, OneKeyRepairsALeg) {
  BodyPartsRepairManager repairs(raid->BattleSession(), events);
  repairs.Start();
  constexpr int32_t kLeg = 3;
  const auto leg = [&]() -> BodyPart& { return *FindBodyPart(*World().Get<BodyPartsList>(CharacterOf(player)), kLeg); };
  auto& operation = *world.Get<ContinuousOperationState>(character);
  using Errors = std::vector<items::ErrorCodes>;
  // Holds the key for 6 frames and leaves it up for 6. Each error is cleared as soon as it is
  // read, so one that is raised twice is returned twice and fails the comparison with a single
  // error.
  const auto press = [&] {
    Errors errors;
    for (int frame = 0; frame < 12; ++frame) {
      devices.Find("<Keyboard>/h")->Send(frame < 6 ? 1.0f : 0.0f);
      Live(1 / 59.0);
      const auto error = std::exchange(operation.LastInteractionError, items::ErrorCodes::None);
      if (error != items::ErrorCodes::None) errors.push_back(error);
    }
    return errors;
  };
  std::vector<items::DurabilityComponent*> kits;  // the player's kit on the server and on the client
  for (const items::Equipment* equipment : {raid->BattleSession().GetPlayerEquipment(player.playerIds[0]),
                                            client.session.GetPlayerEquipment(player.playerIds[0])}) {
    const auto kit = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000008");
    kits.push_back(
        items::EquipmentUtils::FindItemWithTemplateId(*equipment, kit)->GetComponent<items::DurabilityComponent>());
  }
  const float charges = kits[0]->Durability();
  EXPECT_EQ(press(), Errors{items::ErrorCodes::CantRepair})
      << "a healthy leg can't be repaired, and the player is told so once";
  leg().State.SetHealth(0, leg().State.MaxHealth);
  leg().State.CheckHealthStatus();
  ASSERT_TRUE(leg().IsDisabled());
  // The client has to learn of the disabled leg first, or it would refuse the next repair because
  // the leg looks healthy.
  Live(0.2);
  for (auto* kit : kits) kit->SetDurability(0);
  EXPECT_EQ(press(), Errors{items::ErrorCodes::CantRepair}) << "the player's kit is empty";
  items::Item& legItem = *items::EquipmentUtils::FindEquippedItemByBodyPartId(*client.equipment, kLeg);
  // The condition is added on the client alone, so this refusal comes from the client. It holds at
  // 0; with 4 the same leg can be repaired.
  legItem.AddComponent(std::make_unique<items::ConditionComponent>(items::ConditionComponentData()));
  auto& condition = *legItem.GetComponent<items::ConditionComponent>();
  condition.SetValue(0);
  EXPECT_EQ(press(), Errors{items::ErrorCodes::ItemIsIrreparable});
  condition.SetValue(4);

  for (auto* kit : kits) kit->SetDurability(charges);
  EXPECT_EQ(press(), Errors());
  Live(3);
  for (const CharacterState* state : States())
    EXPECT_EQ(state->Action, CharacterBase::Action::PerformingContinuousOperation) << log.Text();
  Live(12);
  EXPECT_FALSE(leg().IsDisabled());
  for (const CharacterState* state : States()) EXPECT_EQ(state->Action, CharacterBase::Action::None);
  // One repair takes 3 off the kit, and both sides must have counted it once.
  for (const auto* kit : kits) EXPECT_EQ(kit->Durability(), charges - 3);
}

// A player far away from the server.
class FarOwnSearchTest : public OwnSearchTest {
 protected:
  // The zone is added after the base constructor has found the character. At 60 frames a second,
  // 180 ms are about 11 frames until the server's answer is there.
  FarOwnSearchTest() : OwnSearchTest(180) { AddInteractionZone(world, character, true); }
  float Yaw() { return core::RotationUtils::GetYaw(world.Get<engine::Rotation>(character)->value); }
  float Ahead() { return world.Get<engine::Position>(character)->value.z; }
};

// The second request reaches the server while the character there still takes its rifle.
TEST_F(FarOwnSearchTest, ARepairRightAfterAnotherIsShownOnBothSides) {
  BodyPartsRepairManager repairs(raid->BattleSession(), events);
  repairs.Start();
  const auto hurtLeg = [&] {
    BodyPart& leg = *FindBodyPart(*World().Get<BodyPartsList>(CharacterOf(player)), 3);
    leg.State.SetHealth(0, leg.State.MaxHealth);
    leg.State.CheckHealthStatus();
    Live(0.2);
  };
  const auto waitFor = [&](CharacterBase::Action action) {
    // Watches the client's state for 1200 frames, or 20 s. Running out of time is no failure here,
    // but the checks in repairLeg would notice it.
    for (int i = 0; i < 1200 && States()[1]->Action != action; ++i) Live(1 / 59.0);
  };
  const auto repairLeg = [&] {
    devices.Find("<Keyboard>/h")->Send(1.0f);
    Live(0.1);
    devices.Find("<Keyboard>/h")->Send(0.0f);
    Live(3);
    for (const CharacterState* state : States())
      EXPECT_EQ(state->Action, CharacterBase::Action::PerformingContinuousOperation) << log.Text();
  };
  Live(1);
  hurtLeg();
  repairLeg();
  waitFor(CharacterBase::Action::TakeEquipment);
  // The leg is hurt while the client still takes the rifle, so the next request can go out as soon
  // as the client is free.
  hurtLeg();
  waitFor(CharacterBase::Action::None);
  repairLeg();
}

TEST_F(FarOwnSearchTest, SearchShowsEachActionOnceDespiteLag) {
  using Action = CharacterBase::Action;
  // Only changes are added. An action that came back when the server's answer arrives would stand
  // in the list twice and break the comparison at the end.
  std::vector<Action> shown{Action::None};
  float pulledBack = 0;
  const auto live = [&](int frames) {
    for (int i = 0; i < frames; ++i) {
      const float before = Ahead();
      Live(1 / 59.0);
      // Walking makes z grow, so a drop within one frame means that the client's prediction was
      // corrected backwards.
      pulledBack = std::max(pulledBack, before - Ahead());
      if (const Action action = States()[1]->Action; action != shown.back()) shown.push_back(action);
    }
  };
  devices.Find("<Keyboard>/w")->Send(1.0f);
  live(12);
  world.Find<SampleUserInputSystem>()->AddInteractiveObjectActionIndex(InteractionAction::kInspect);
  // The character gets 15 frames to come to rest before its place is noted.
  live(15);
  const float place = Ahead();
  live(90);
  EXPECT_NEAR(Ahead(), place, 0.05f) << "the player stands still while the key is held";
  EXPECT_LT(pulledBack, 0.01f);
  devices.Find("<Keyboard>/w")->Send(0.0f);
  world.Find<SampleUserInputSystem>()->SetActionFinished(true);
  live(120);
  EXPECT_EQ(shown, (std::vector{Action::None, Action::PerformingInteraction, Action::RemoveEquipment,
                                Action::BeforeContinuousOperation, Action::PerformingContinuousOperation,
                                Action::AfterContinuousOperation, Action::TakeEquipment, Action::None}));
  EXPECT_FALSE(bag->IsLocked());
}

TEST_F(FarOwnSearchTest, StunnedPlayerNeitherWalksNorTurns) {
  // Both ends of the range are 1.5 s, which fixes the length of the stun. The 0.3 s that follow
  // cover the lag, the 30 checked frames end at about 0.8 s, and the last second leads past the
  // end.
  World().Create(DamageEvent{
      .Target = CharacterOf(player),
      .Tick = World().Tick(),
      .BodyPartId = 3,
      .DamageData = {.Damage = 1, .MinDamage = 1},
      .DamageEffectData = {
          .EnableStunEffect = true,
          .StunEffectSettings = {.BlockedAbilities = items::CharacterAbilities::Walk, .DurationRange = {1.5f, 1.5f}}}});
  Live(0.3);
  const float yaw = Yaw(), place = Ahead();
  const auto isFree = [&] { return std::abs(Yaw() - yaw) > 5 && Ahead() > place + 0.5f; };
  devices.Find("<Keyboard>/w")->Send(1.0f);
  for (int i = 0; i < 30; ++i) {
    devices.Find("<Mouse>/delta")->Send(engine::Vec2{5, 0});
    Live(1 / 59.0);
    EXPECT_NEAR(Yaw(), yaw, 0.1f);
    EXPECT_NEAR(Ahead(), place, 0.01f);
  }
  // The mouse lies still in this second while the key stays down, so a turn now goes back to what
  // was moved during the stun.
  Live(1);
  EXPECT_TRUE(isFree()) << "the player is free again after the stun";
  EXPECT_EQ(States()[0]->Action, CharacterBase::Action::None);
}

TEST_F(OwnAimTest, PlayerWhoDiesRunningStaysInPlace) {
  devices.Find("<Keyboard>/w")->Send(1.0f);
  Play(60, 0.5);
  World().Create(DamageEvent{.Target = CharacterOf(player),
                             .Tick = World().Tick(),
                             .DamageData = {.InstantKill = true, .IsMeleeDamage = true, .Damage = 500}});
  Play(60, 0.5);
  ASSERT_TRUE(World().Has<IsDeadState>(CharacterOf(player)));
  // The place is noted half a second after the hit, so that a last slide while dying doesn't
  // count.
  const float place = World().Get<engine::Position>(CharacterOf(player))->value.z;
  Play(60, 1);
  EXPECT_NEAR(World().Get<engine::Position>(CharacterOf(player))->value.z, place, 0.01f);
  EXPECT_NEAR(world.Get<engine::Position>(character)->value.z, place, 0.3f);
}

TEST_F(OwnAimTest, AnEmptyRifleMakesWayForTheLoadedPistol) {
  const items::Equipment& there = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  // Both sides lose their spare rounds, so neither can count on a reload. The cast gives the two
  // pointers one type, which a braced list in a loop needs.
  for (const items::Equipment* equipment : {&there, static_cast<const items::Equipment*>(client.equipment.get())})
    for (items::Item& item :
         equipment->GetItemFromSlot(items::EquipmentSlotType::AssaultVest)->Container()->GetItems(true))
      if (auto* magazine = item.GetComponent<items::MagazineComponent>()) magazine->SetCartridgesCountLeft(0);
  const auto held = [&] { return World().Get<CharacterState>(CharacterOf(player))->ActiveEquipmentId; };
  devices.Find("<Mouse>/leftButton")->Send(1.0f);
  Play(60, 2);
  EXPECT_EQ(held(), there.GetItemFromSlot(items::EquipmentSlotType::PrimaryWeapon)->Id());
  Play(60, 1.5);
  devices.Find("<Mouse>/leftButton")->Send(0.0f);
  Play(60, 2);
  EXPECT_EQ(held(), there.GetItemFromSlot(items::EquipmentSlotType::Handgun)->Id()) << log.Text();
}

TEST_F(OwnAimTest, QuickKeysChangeTheWeaponAsTheLastOneSays) {
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  const auto press = [&](const std::string& keys, double seconds = 3) {
    // The keys follow each other after 0.2 s, so a later one can arrive while the change asked for
    // before is still going on. The result is the slot of the weapon that the server's character
    // holds in the end.
    for (const char key : keys) {
      const std::string path = std::string("<Keyboard>/") + key;
      devices.Find(path)->Send(1.0f);
      Play(60, 0.1);
      devices.Find(path)->Send(0.0f);
      Play(60, 0.1);
    }
    Play(60, seconds);
    return equipment.GetSlotType(
        equipment.GetSlotIndexForItem(World().Get<CharacterState>(CharacterOf(player))->ActiveEquipmentId));
  };
  // The raid starts with the rifle in hand. Pressing 1 twice doesn't put the pistol away again.
  EXPECT_EQ(press("11"), items::EquipmentSlotType::Handgun);
  EXPECT_EQ(press("21"), items::EquipmentSlotType::Handgun);
  EXPECT_EQ(press("212"), items::EquipmentSlotType::PrimaryWeapon);
  EXPECT_EQ(press("1", 0.5), items::EquipmentSlotType::Handgun);
  // The pistol leaves the server's equipment while it is the active weapon, so the change to the
  // rifle has to work without it.
  equipment.RemoveItemFromSlot(equipment.GetSlotTypeIndex(items::EquipmentSlotType::Handgun));
  Play(60, 0.1);
  EXPECT_EQ(press("2"), items::EquipmentSlotType::PrimaryWeapon) << "the player has stored the pistol meanwhile";
}

TEST_F(OwnAimTest, TheTriggerTakesAWeaponIntoFreeHands) {
  const auto held = [&] { return World().Get<CharacterState>(CharacterOf(player))->ActiveEquipmentId; };
  const auto press = [&](const char* button) {
    devices.Find(button)->Send(1.0f);
    Play(60, 0.1);
    devices.Find(button)->Send(0.0f);
    Play(60, 2);
  };
  const core::UniqueId rifle = held();
  // Pressing the key of the rifle that is already in hand puts it away.
  press("<Keyboard>/2");
  EXPECT_TRUE(held().IsEmpty());
  press("<Mouse>/leftButton");
  EXPECT_EQ(held(), rifle);
}

TEST_F(DistantAimTest, BurstsHaveThreeShots) {
  const auto click = [&](const char* button, double seconds) {
    devices.Find(button)->Send(1.0f);
    Play(60, seconds);
    devices.Find(button)->Send(0.0f);
    Play(60, 0.5);
  };
  const int32_t& ammo =
      World().Get<WeaponPredictedState>(World().Get<WeaponLink>(CharacterOf(player))->Value)->AmmoInClip;
  for (int i = 0; i < 2; ++i) click("<Keyboard>/b", 0.1);
  // Whether the trigger is held for 0.3 s or 2 s, it gives one burst.
  for (const double seconds : {0.3, 2.0}) {
    const int32_t before = ammo;
    click("<Mouse>/leftButton", seconds);
    EXPECT_EQ(before - ammo, 3) << seconds;
  }
  // Automatic fire pulls the trigger again and again.
  for (engine::World* side : {&World(), &world})
    side->Get<AutoShootActiveSetting>(side == &world ? character : CharacterOf(player))->AutoShootActive = true;
  const Entity target = world.Create(engine::Position{{0, 1, 10}}, engine::InPhysics(),
                                     engine::Collider::Box({.size = {4, 4, 0.2f}}, {.belongsTo = 1}));
  world.Add(target, CharacterState());
  Play(60, 3);
  // Without a target no further burst begins, and the second that follows lets the last one end. A
  // burst counted halfway would spoil the remainder below.
  world.Destroy(target);
  Play(60, 1);
  // The two clicks have left 24 of 30 rounds. A count below 20 that divides by 3 is 18 at most, so
  // at least two more bursts were fired.
  EXPECT_EQ(ammo % 3, 0);
  EXPECT_LT(ammo, 20);
}

TEST_F(DistantAimTest, AReloadThatIsAskedForRightAfterAShotWaitsForTheWeapon) {
  // The reload is asked for 0.2 s after the trigger, in the middle of a shot of 0.6 s. The request
  // has to be kept until the weapon is ready, or the clip would stay at 29.
  for (engine::World* side : {&World(), &world})
    side->Get<WeaponCharacteristics>(side->Get<WeaponLink>(side == &world ? character : CharacterOf(player))->Value)
        ->ShotDuration = 0.6f;
  const auto click = [&](const char* button, double pause) {
    devices.Find(button)->Send(1.0f);
    Play(60, 0.1);
    devices.Find(button)->Send(0.0f);
    Play(60, pause);
  };
  const int32_t& ammo =
      World().Get<WeaponPredictedState>(World().Get<WeaponLink>(CharacterOf(player))->Value)->AmmoInClip;
  click("<Mouse>/leftButton", 0.1);
  EXPECT_EQ(ammo, 29);
  click("<Keyboard>/r", 1);
  EXPECT_EQ(ammo, 30);
}

}  // namespace battle
