/*
 * Checks which objects a player's client outlines, and when. An outline is a layer of the scene
 * object linked to an entity, so the tests change components, let some ticks pass and compare the
 * layer's name. Some objects exist only in the client's world, while others are placed on the
 * server too or spawned there and reach the client over UDP. The last tests count memory
 * allocations per frame and check that effects go back to their pool.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "engine/bridge/Conversion.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/scene/Project.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Allocations.h"
#include "items/model/IItemsManager.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using Type = HighlightedObject::HighlightType;

// The outlines that a player's client draws around objects.
class HighlightTest : public RunningRaidTest {
 protected:
  // The effects manager is bound in a scope built on top of the fixture's, and that scope is what
  // the client enters its world with. Only after the 60 ticks is the player's character looked up,
  // as the client needs time to receive its copy.
  HighlightTest() : RunningRaidTest({.overUdp = true}), player(Join()), client(player, *repositories, clientEvents) {
    world.SetSingle(net::GlobalGameTime());
    world.SetSingle(net::LocalPlayerId{player.playerIds[0]});
    engine::ScopeBuilder builder(scope.get());
    builder.Instance<IVisualFxManager>(effects);
    effectsScope = builder.Build();
    client.EnterWorld(*effectsScope);
    client.Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
    Run(60);
    character = player.client.CopyOf(CharacterOf(player));
  }
  // The members are destroyed only after this body, so the last tick still runs with the app, the
  // pool and the effects in place.
  ~HighlightTest() override { Run(1); }

  // Adds an object with a visual, that many metres from the player.
  Entity Add(float distance, HighlightedObject settings) {
    const engine::Vec3 place = PoseOf(world, character).position + engine::Vec3{distance, 0.2f, 0};
    const Entity thing = world.Create(engine::Position{place}, engine::Rotation(), engine::WorldMatrix(), settings,
                                      InteractiveObject{.InteractableOnClient = true});
    // The collider is a cube of 0.2 m around the object, small enough that looking past the object
    // doesn't hit it.
    InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(
        world, thing, {{-0.1f, -0.1f, -0.1f}, {0.1f, 0.1f, 0.1f}});
    engine::SceneObject& visual = engine::CreateObject("Thing");
    // This child has a layer of its own, which lets a test check that outlining the parent leaves
    // such layers alone.
    engine::CreateObject("Photo", &visual).SetLayer(engine::FindLayer("PhotoStudio"));
    // The visual follows the entity, so tests move an object by writing its Position.
    LinkCompanion(thing, visual, TransformationCopyType::EntityToSceneObject, world);
    return thing;
  }
  // Places an object of a map 1.5 m from the player.
  Entity PlaceObject(engine::World& into, const char* name, int32_t objectId) {
    using Converts = ConvertToClientServerEntityExtended;
    engine::SceneObject* placed =
        Instantiate(app.LoadTemplate(name), nullptr, engine::Place::Local, [&](engine::SceneObject& object) {
          // Without this the object would appear in all worlds.
          object.Find<Converts>()->ConversionTarget = Converts::ConversionTargetType::None;
          object.GetTransform().SetPosition(PoseOf(world, character).position + engine::Vec3{1.5f, 0, 0});
        });
    into.Initialization().Append(into.GetOrCreate<HybridCompanionSystem>());
    // Asks for a conversion into this world alone, which is why the automatic target was switched
    // off above. The conversion is given five rounds to finish before the entity is searched by
    // its id.
    engine::Conversion::Ask(*placed, into);
    for (int i = 0; i < 5; ++i) {
      Run(1);
      app.Step(1 / 60.0);
    }
    return FindActiveObject(into, into.NewQuery().All<ActiveObjectOnScene>(), objectId);
  }
  static HighlightedObject Outlined(bool hasEffect = false) {
    return HighlightedObject::Create(Type::Available, EffectHighlightType::Default, true, hasEffect, true);
  }
  // Translates the layer's number into its name in the project. The entity must already have a
  // scene object.
  std::string LayerOf(Entity thing) const {
    return engine::Project::Get().layers[static_cast<size_t>(FindCompanion(world, thing)->Layer())];
  }

  engine::HeadlessApp app;
  // The pool is declared before the effects that use it, and so it also outlives them.
  ObjectsPool pool;
  VisualFxManager effects{pool};
  Player& player;
  engine::World& world = player.client.GetWorld();
  std::unique_ptr<engine::Scope> effectsScope;
  ClientItems client;
  Entity character;
};

TEST_F(HighlightTest, ObjectsAreOutlinedNearThePlayer) {
  // The first and the last object lie at the same place, 2 m away, and differ only in their
  // settings. The one at 30 m has the right settings but is too far away.
  const Entity near = Add(2, Outlined()), far = Add(30, Outlined()), quiet = Add(2, {.Type = Type::None});
  Run(5);
  EXPECT_EQ(LayerOf(near), "OutlineDefault") << log.Text();
  EXPECT_EQ(LayerOf(far), "Default");
  EXPECT_EQ(LayerOf(quiet), "Default");
  EXPECT_EQ(FindCompanion(world, near)->FindChild("Photo")->Layer(), engine::FindLayer("PhotoStudio"));

  auto& settings = *world.Get<HighlightedObject>(near);
  settings.Type = Type::Target;
  Run(2);
  EXPECT_EQ(LayerOf(near), "OutlineXray");
  settings.Type = Type::None;  // as after the use of a quest's object
  Run(2);
  EXPECT_EQ(LayerOf(near), "Default");
  settings.Type = Type::Available;
  Run(2);
  EXPECT_EQ(LayerOf(near), "OutlineDefault");
  // The highlight type is still Available here, so the disabled state alone has to remove the
  // outline.
  world.Get<InteractiveObject>(near)->IsDisabled = true;  // a machine that is used up
  Run(2);
  EXPECT_EQ(LayerOf(near), "Default");
  world.Get<InteractiveObject>(near)->IsDisabled = false;
  Run(2);
  EXPECT_EQ(LayerOf(near), "OutlineDefault");
  // The object is now 32 m from the player, and its outline has to go without any change of its
  // settings.
  world.Get<engine::Position>(near)->value.x += 30;
  Run(5);
  EXPECT_EQ(LayerOf(near), "Default");
}

TEST_F(HighlightTest, ObjectInViewHasItsOwnOutline) {
  const Entity seen = Add(1.5f, Outlined()), other = Add(1.5f, Outlined());
  // Puts one object 1 m in front of the character's eyes and the other 1.5 m behind its back. Both
  // are near enough for an outline, so only the view tells them apart. The second call swaps them,
  // so the first object has to give its special outline back.
  const auto lookAt = [&](Entity thing, Entity away) {
    const engine::Pose own = PoseOf(world, character);
    world.Get<engine::Position>(thing)->value =
        world.Get<AimingState>(character)->EyePosition + ForwardOf(own.rotation);
    world.Get<engine::Position>(away)->value = own.position - 1.5f * ForwardOf(own.rotation);
    Run(5);
  };
  lookAt(seen, other);
  EXPECT_EQ(LayerOf(seen), "OutlineXray") << log.Text();
  EXPECT_EQ(LayerOf(other), "OutlineDefault");
  lookAt(other, seen);
  EXPECT_EQ(LayerOf(seen), "OutlineDefault");
  EXPECT_EQ(LayerOf(other), "OutlineXray");
}

TEST_F(HighlightTest, ObjectsThatCanMoveAreOutlinedWhileTheyStandStill) {
  constexpr int32_t kAlarmLever = 104;
  // The lever exists on both sides under the same id, as an object of a map does.
  PlaceObject(World(), "Scenes/Depot/AlarmLever", kAlarmLever);
  const Entity seen = PlaceObject(world, "Scenes/Depot/AlarmLever", kAlarmLever);
  Run(20);
  ASSERT_TRUE(FindCompanion(world, seen)) << log.Text();
  EXPECT_EQ(LayerOf(seen), "OutlineDefault") << log.Text();
}

TEST_F(HighlightTest, ObjectsOfQuestsAreOutlinedWhileTheyCanBeUsed) {
  constexpr int32_t kDropBox = 102;
  const Entity onServer = PlaceObject(World(), "Scenes/Depot/DropBox", kDropBox);
  const Entity seen = PlaceObject(world, "Scenes/Depot/DropBox", kDropBox);
  ASSERT_TRUE(FindCompanion(world, seen)) << log.Text();
  Run(10);
  EXPECT_EQ(LayerOf(seen), "Default");
  // The request is made on the server and names the player. The client can learn only from the
  // network that the box is usable now.
  World().Create(ActivateObjectOnSceneRequest{kDropBox, player.playerIds[0]});
  Run(20);
  EXPECT_EQ(LayerOf(seen), "OutlineDefault") << log.Text();
  // Using the box on the server, at the server's current tick, has to take the outline away again.
  World().Add(onServer, Interaction{.CharacterEntity = CharacterOf(player),
                                    .PlayerId = player.playerIds[0],
                                    .Tick = World().Single<net::GlobalGameTime>()->Time.Tick});
  Run(20);
  EXPECT_EQ(LayerOf(seen), "Default") << log.Text();
}

TEST_F(HighlightTest, TheDeadAreOutlinedOnceTheyCanBeSearched) {
  Player& victim = Join();
  const Entity body = CharacterOf(victim), copy = player.client.CopyOf(body);
  for (const auto& [in, who] : {std::pair(&World(), body), {&world, copy}})  // without figures there are no ragdolls
    in->Get<CharacterSettings>(who)->Value.DeathAnimation =
        items::CharacterSettingsData::DeathAnimationType::AnimationOnly;
  // A bare object takes the place of the figure, as LayerOf needs a linked scene object.
  LinkCompanion(copy, engine::CreateObject("Figure"), TransformationCopyType::EntityToSceneObject, world);
  // The box is 1.8 m high with its center at 0.9 m, so it reaches from the ground to the height of
  // a head.
  AddHitCollider(world, copy, engine::Collider::Box({.center = {0, 0.9f, 0}, .size = {0.4f, 1.8f, 0.3f}}, kHitBoxes));
  World().Get<engine::Position>(body)->value =
      World().Get<engine::Position>(CharacterOf(player))->value + engine::Vec3{1, 0, 0};
  Run(60);
  EXPECT_EQ(LayerOf(copy), "Default") << "living players have no outline";
  World().Create(DamageEvent{.Target = body,
                             .Assaulter = CharacterOf(player),
                             .RandomSeed = 1,
                             .Tick = World().Tick(),
                             .Direction = {0, 0, 1},
                             .DamageData = {.InstantKill = true, .IsMeleeDamage = true, .Damage = 500}});
  // The delay is read from the game's data, so the test stays valid when that value is changed.
  const float delay = repositories->GetRepository<items::IGameplayConstantsDataRepository>()
                          ->GetData()
                          .InteractionSettings.CharacterLootingAfterDeathDelay;
  int ticks = 0;
  // The limit of 600 ticks, or ten seconds, ends the loop if no outline ever appears. The check
  // below then fails instead of the test hanging.
  while (LayerOf(copy) == "Default" && ticks < 600) {
    Run(1);
    ++ticks;
  }
  EXPECT_EQ(LayerOf(copy), "OutlineDefault") << log.Text();
  EXPECT_GE(static_cast<float>(ticks) / 60, delay - 0.2f) << "clients are a little ahead of the server";
  // With a delay of 2 s, for example, the outline would have to appear between tick 108 and tick
  // 150.
  EXPECT_LE(static_cast<float>(ticks) / 60, delay + 0.5f);
}

TEST_F(HighlightTest, BodiesAreOutlinedAfterTheirDelay) {
  const Entity body = Add(2, Outlined()), next = Add(2, Outlined());
  world.Add(body, CharacterBase());
  Run(5);
  EXPECT_EQ(LayerOf(body), "Default") << "living characters have no outline";
  world.Add(body, IsDeadTag());
  // The delay starts at the current tick and lasts 0.5 s, which is 30 ticks. After the first 20
  // the body must still be plain, and after 40 it must be outlined. The other object shows that
  // outlines work all the while.
  world.Add(body, HighlightDelay{world.Single<net::GlobalGameTime>()->Time.Tick, 0.5f});
  Run(20);
  EXPECT_EQ(LayerOf(body), "Default");
  EXPECT_EQ(LayerOf(next), "OutlineDefault");
  Run(20);
  EXPECT_EQ(LayerOf(body), "OutlineDefault");
}

// Not under the address sanitizer: there, the memory that the network library takes for datagrams counts, too.
#ifndef __SANITIZE_ADDRESS__
TEST_F(HighlightTest, FramesAmongManyItemsTakeNoMemory) {
  constexpr int kThings = 200;
  const engine::Vec3 place = PoseOf(World(), CharacterOf(player)).position;
  // Both worlds get the system that links scene objects, so the measured frames include its work
  // on either side.
  for (engine::World* in : {&World(), &world}) in->Initialization().Append(in->GetOrCreate<HybridCompanionSystem>());
  const core::UniqueId scrap = core::UniqueId::Parse("17e00000-0000-4000-8000-000000000002").value();
  // The items lie 1 cm apart, so all 200 fit into a row of about 2 m and stay within the range of
  // outlines.
  for (int i = 0; i < kThings; ++i)
    World().Create(DroppedItemSpawnRequest{.ItemId = raid->BattleSession().ItemsManager().Create(scrap)->Id(),
                                           .Position = place + engine::Vec3{0.01f * static_cast<float>(i), 0.1f, 0},
                                           .SpawnOptions = items::ItemSpawnOptions::SkipItemUpdateRequestClient});
  // Five seconds for the items to arrive and for buffers and pools to grow to their size, so that
  // the count below sees only settled frames.
  for (int i = 0; i < 300; ++i) {
    Run(1);
    app.Step(1 / 60.0);
  }
  int outlined = 0;
  Each(world.NewQuery().All<DroppedItem>(), [&](Entity thing) { outlined += LayerOf(thing) != "Default"; });
  // Makes sure that the frames measured next really have 200 outlined items to handle.
  ASSERT_EQ(outlined, kThings) << log.Text();

  int greedyFrames = 0;
  for (int i = 0; i < 60; ++i) {
    const size_t before = engine::AllocationCount();
    bench->ServerFrame(1 / 60.0);
    world.Update(1 / 60.0);
    app.Step(1 / 60.0);
    // Counts frames, not allocations: a frame adds 1 whether it took memory once or fifty times.
    greedyFrames += engine::AllocationCount() != before;
  }
  EXPECT_LE(greedyFrames, 1) << "a single frame may take memory, as the server lists its players every few seconds";
}
#endif

TEST_F(HighlightTest, DestroyedObjectReturnsEffectAndVisual) {
  const engine::SceneObject& effect = app.LoadTemplate("Effects/Highlight").Root();
  const Entity thing = Add(2, Outlined(true));
  Run(5);
  // Counted while the effect is in use, so its return must raise the number by exactly one.
  const int free = pool.GetFreeInstancesCount(effect);
  // The pointer is taken before the entity is destroyed, as the link can't be followed afterwards.
  // The visual itself outlives the entity and must be back on layer 0, without an outline.
  engine::SceneObject* visual = FindCompanion(world, thing);
  EXPECT_NE(visual->Layer(), 0);
  world.Destroy(thing);
  Run(5);
  EXPECT_EQ(pool.GetFreeInstancesCount(effect), free + 1) << log.Text();
  EXPECT_EQ(visual->Layer(), 0);
}

}  // namespace battle
