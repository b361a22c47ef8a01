/*
 * Runs a raid server and one player's client side by side and checks what becomes of items that
 * leave a character: how big their bodies are, where they come to rest and which hit boxes belong
 * to them. The fixture's tests put an item into the server world, let frames pass, and then read
 * the components that the systems left on the server entity or on its client copy. Nothing can be
 * read straight after a request, as spawning, measuring and replication take frames. The two plain
 * tests need no raid: one asks for positions between two boxes, the other feeds a small scene to
 * the spawn point checks.
 */
#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/raid/loot/SpawnPointChecks.h"
#include "battle/rules/damage/BodyPartLink.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/SceneFile.h"
#include "engine/scenetest/HeadlessApp.h"
#include "items/components/BodyComponents.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// The fixed text holds nine of the twelve digits of the last group, so number must have exactly
// three: "005" ends the id in 000000000005.
UniqueId TemplateId(const std::string& number) {
  return UniqueId::Parse("17e00000-0000-4000-8000-000000000" + number).value();
}

}  // namespace

// A raid with visuals for items: on the server, which draws no pictures, and on the client of a player.
class DroppedItemBodyTest : public RunningRaidTest {
 protected:
  // The base is built first, so Join already has a running raid. Both worlds then get the
  // companion system, and the closing Wait lets the client's world fill before a test body starts.
  DroppedItemBodyTest() : RunningRaidTest({.overUdp = true}), player(Join()) {
    client.emplace(player, *repositories, clientEvents);
    client->EnterWorld(*scope);
    for (engine::World* world : {&World(), &ClientWorld()})
      world->Initialization().Append(world->GetOrCreate<HybridCompanionSystem>());
    Wait();
  }
  // The last frame delivers the client events that a test left in the queue while their receiver
  // still exists.
  ~DroppedItemBodyTest() override {
    Wait(1);
    client.reset();
  }
  engine::World& ClientWorld() { return player.client.GetWorld(); }
  // Order matters within a frame: the raid advances first, then the client handles the events this
  // caused, then the scene takes its step with the results. The default of 60 frames is one second
  // of scene time.
  void Wait(int frames = 60) {
    for (int i = 0; i < frames; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
      app.Step(1 / 60.0);
    }
  }
  items::ItemPtr Create(const char* number) { return raid->BattleSession().ItemsManager().Create(TemplateId(number)); }
  // Takes the usual way of a drop, by an event that names the character's own item as the source.
  // The entity is looked up by item id after the wait, and it belongs to the server world; client
  // checks have to translate it with CopyOf.
  Entity Drop(const items::Item& item) {
    items::SpawnItemEventArgs spawn;
    spawn.ItemId = item.Id();
    spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
    events.Publish(spawn);
    Wait();
    return raid->BattleSession().SceneObjectManager().FindItemEntity(item.Id());
  }
  // An entity without bounds counts as having zero size, so a weapon that was never measured fails
  // the checks for a minimum length instead of crashing the test.
  static engine::Vec3 SizeOf(const engine::World& world, Entity entity) {
    const auto* bounds = world.Get<LocalRenderBounds>(entity);
    return bounds ? bounds->Value.Size() : engine::Vec3();
  }

  // Members are built in this order, so the scene application exists before the player joins and
  // outlives the client's items.
  engine::HeadlessApp app;
  Player& player;
  std::optional<ClientItems> client;
};

TEST(DroppedItemUtils, ThingsComeOutOfTheGroundButNotThroughTheCeiling) {
  engine::SystemRegistry systems;
  engine::RegisterPhysicsSystems(systems);
  engine::World& world = engine::Worlds::Create("Tunnel", engine::WorldKind::Server, systems);
  // Each box is 1 high, so the ground fills -1 to 0 and the ceiling 2.2 to 3.2, which leaves a
  // free space from 0 to 2.2.
  for (const float middle : {-0.5f, 2.7f})
    world.Create(
        engine::InPhysics(), engine::Position{{0, middle, 0}},
        engine::Collider::Box({.size = {10, 1, 10}}, {.belongsTo = CollisionCategory::kMap, .collidesWith = ~0u}));
  // The query reads the collision world, so one update has to run first to bring the new boxes
  // into it.
  world.Update(0.1f);
  const auto place = [&](float height) {
    return DroppedItemUtils::GetPositionAboveTheGround(world.Physics().Collisions(), {0, height, 0}, {{}, {0, 0.2f, 0}})
        .y;
  };
  // Heights in free space come back exactly as given; a search from far above would have ended on
  // top of the ceiling at 3.2 instead.
  EXPECT_EQ(place(1.6f), 1.6f);
  EXPECT_EQ(place(0.5f), 0.5f);
  // The start lies inside the ground. The item is 0.2 high, so its middle has to rise to 0.1 for
  // its underside to rest at 0.
  EXPECT_FLOAT_EQ(place(-0.2f), 0.1f);
  world.Dispose();
}

TEST_F(DroppedItemBodyTest, DroppedWeaponLiesFlatAndIsUsableAllAlong) {
  // Both rifles share a template, so any difference in their measured size comes from the scope
  // alone. The scope goes in before the drop and is part of the first measurement.
  const items::ItemPtr rifle = Create("005"), withScope = Create("005"), scope = Create("170");
  ASSERT_TRUE(withScope->Container()->AddItem(*scope));
  const Entity lying = Drop(*rifle), lyingWithScope = Drop(*withScope);
  const auto onClient = [&](Entity entity) { return SizeOf(ClientWorld(), player.client.CopyOf(entity)); };
  const engine::Vec3 size = SizeOf(World(), lying), sizeWithScope = SizeOf(World(), lyingWithScope);
  // Long in z and thin in y means that the weapon lies on its side, which is why the scope adds to
  // x and not to the height.
  EXPECT_GT(size.z, 0.7f) << log.Text();
  EXPECT_LT(size.y, 0.15f);
  EXPECT_GT(sizeWithScope.x, size.x + 0.02f) << "the scope stands out to the side\n" << log.Text();
  EXPECT_LT(Distance(onClient(lying), size), 0.001f);
  EXPECT_LT(Distance(onClient(lyingWithScope), sizeWithScope), 0.001f);
  EXPECT_FALSE(FindCompanion(World(), lying)) << "the server needs no visual once it has measured the weapon";

  // A point just short of the weapon's end: with a length of 0.8 it is 0.35 from the middle. The
  // ray passes through it from 1 above to 1 below, so a hit proves that the usable collider
  // reaches along the whole weapon and not just around its centre.
  const engine::Vec3 muzzle = PoseOf(World(), lying).position + engine::Vec3{0, 0, size.z / 2 - 0.05f};
  HitColliderQuery::HitResult hit;
  HitColliderQuery::Query(World(), World().Physics().Collisions(), {}, muzzle + engine::Vec3{0, 1, 0},
                          muzzle - engine::Vec3{0, 1, 0},
                          {.belongsTo = CollisionCategory::kQueries, .collidesWith = CollisionCategory::kUsable}, hit);
  EXPECT_TRUE(World().Has<DroppedItem>(hit.Entity));

  // The container is changed directly, so the event has to be published by hand. It makes the
  // server measure the weapon again, although the visual of the first measurement is gone.
  withScope->Container()->RemoveItem(*scope);
  events.Publish(items::ContainerChangedEventArgs(withScope->Id()));
  Wait();
  EXPECT_LE(SizeOf(World(), lyingWithScope).x, size.x);
}

TEST_F(DroppedItemBodyTest, ItemDroppedInTheAirFallsToTheGround) {
  // The box is 1 high around -0.5, so the ground's surface is at height 0.
  World().Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {20, 1, 20}}, {.belongsTo = 1}));
  const Entity character = CharacterOf(player);
  Run(2);
  // The character hangs 2 above the ground and is marked as in the air, so an item left at its own
  // height would be easy to tell from one on the ground.
  World().Get<engine::Position>(character)->value = {0, 2, 0};
  World().Get<LocomotionState>(character)->Phase = LocomotionPhase::InAir;
  Wait(1);
  const auto drop = [&] {
    items::SpawnItemEventArgs spawn;
    const items::ItemPtr backpack = Create("009");
    spawn.ItemId = backpack->Id();
    spawn.SpawnSourceId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
    // The request only records commands that are played back at the end of the simulation, so the
    // entity can't be found until some ticks have run.
    DroppedItemUtils::RequestDroppedItemSpawn(World().Commands(engine::Point::EndSimulation), raid->BattleSession(),
                                              spawn);
    Run(5);
    return PoseOf(World(), raid->BattleSession().SceneObjectManager().FindItemEntity(backpack->Id())).position;
  };
  const engine::Vec3 place = drop();
  EXPECT_NEAR(place.y, 0, 0.01f);
  // The character stands at x = z = 0, so the length of the item's horizontal position is its
  // distance from the character.
  EXPECT_NEAR(Length(engine::Vec2{place.x, place.z}), 0.25f, 0.05f)
      << "the backpack lies in front of the character, not inside";
  Wait();
  EXPECT_GT(Distance(drop(), place), 0.3f) << "the next one lies beside it";
}

TEST_F(DroppedItemBodyTest, LimbLeftOnABodyTakesOverItsHitBoxes) {
  const Entity character = CharacterOf(player);
  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player.playerIds[0]);
  // Copied by value, so the ids stay valid while the wait below changes the character.
  const BodyPart arm = (*World().Get<BodyPartsList>(character))[1];
  ASSERT_TRUE(equipment.IsEquipped(arm.ItemId));
  using Options = items::ItemSpawnOptions;
  // The options take the look, the rigid bodies and the pose from the limb as it is on the
  // character, which is why it had to be equipped above.
  DroppedItemUtils::RequestDroppedItemSpawn(
      World().Commands(engine::Point::EndSimulation), arm.ItemId,
      Options::UseEquipmentVisual | Options::UseRagdollRigidbodies | Options::CopyTransformFromSceneObject);
  Wait();
  int count = 0;
  const engine::EntityQuery hitBoxes = World().NewQuery().All<HitColliderOwner, BodyPartLink>();
  for (const Entity hitBox : hitBoxes.ToList()) {
    const bool isOfArm = World().Get<BodyPartLink>(hitBox)->Id == arm.Id;
    // Checks both directions: hit boxes of the arm now belong to the dropped item, and those of
    // other parts must not.
    EXPECT_EQ(World().Has<DroppedItem>(World().Get<HitColliderOwner>(hitBox)->Value), isOfArm);
    count += isOfArm;
  }
  // Without this the loop would also pass if the arm had lost its hit boxes altogether.
  EXPECT_GT(count, 0) << log.Text();
}

TEST_F(DroppedItemBodyTest, ALimbThatWasTakenOffALyingBodyIsOutOfReach) {
  client->Equip(*raid->BattleSession().GetPlayerEquipment(player.playerIds[0]));
  const UniqueId itemId = raid->BattleSession().GetCharacterItemId(player.playerIds[0]);
  // The lying body is made by hand in the client's world. It refers to the client's own equipment,
  // so a change there is what the hit boxes have to follow.
  const Entity body = ClientWorld().Create(
      DroppedItem{.Id = itemId}, ItemLink{client->session.ItemsManager().Find(itemId)->shared_from_this()},
      EquipmentAccess{client->equipment->Id()}, engine::Position(), engine::Rotation());
  const auto countHitBoxes = [&](int32_t partId) {
    int count = 0;
    const engine::EntityQuery hitBoxes = ClientWorld().NewQuery().All<HitColliderOwner, BodyPartLink>();
    // Filters by owner as well as by part, since the living character in the same world may have
    // hit boxes with the same part ids.
    for (const Entity hitBox : hitBoxes.ToList())
      count += ClientWorld().Get<HitColliderOwner>(hitBox)->Value == body &&
               ClientWorld().Get<BodyPartLink>(hitBox)->Id == partId;
    return count;
  };
  Wait();
  items::Item* arm = client->equipment->GetItemFromSlot(items::EquipmentSlotType::BodyPartLeftArm);
  // The number is kept apart from the item, so it can still be used for counting once the arm is
  // removed.
  const int32_t armId = arm->GetComponent<items::BodyPartComponent>()->BodyPartId();
  EXPECT_GT(countHitBoxes(armId), 0) << log.Text();
  const int torso = countHitBoxes(0);
  EXPECT_GT(torso, 0);
  client->equipment->RemoveItem(*arm);
  Wait(2);
  EXPECT_EQ(countHitBoxes(armId), 0);
  // Compared with the count from before, so that removing the arm can't pass by clearing the whole
  // body.
  EXPECT_EQ(countHitBoxes(0), torso);
}

TEST_F(DroppedItemBodyTest, BodyPartItemsKeepChangesByOperations) {
  BodyPart& part = (*World().Get<BodyPartsList>(CharacterOf(player)))[1];
  auto& item = *raid->BattleSession().ItemsManager().Find(part.ItemId)->GetComponent<items::BodyPartComponent>();
  // Damages the part on the character, then reads the health from the item, which shows whether
  // the change was carried over.
  const auto hurt = [&](float damage) {
    part.State.ApplyDamage(damage, true, true, 0);
    Run(2);
    return item.BodyPartState().Health;
  };
  const float health = part.State.Health;
  EXPECT_EQ(hurt(5), health - 5);
  // Overwrites the item only. Starting from a health of 40, the item goes to 35, then to 1; damage
  // of 0 changes nothing on the character and leaves the 1 alone, while the next 3 bring over the
  // character's full state, 32.
  item.Set(items::BodyPartState::CreateDefault(1));
  EXPECT_EQ(hurt(0), 1);
  EXPECT_EQ(hurt(3), health - 8);
}

TEST(SpawnPointChecks, ReportWrongIdsAndNames) {
  engine::HeadlessApp app;
  engine::LogCapture log;
  const auto point = [](const std::string& name, const std::string& id) {
    return R"({"name": ")" + name + R"(", "components": [{"type": "SceneObjectAuthoring", "_stringId": ")" + id +
           R"("}, {"type": "DroppedItemSpawnPointAuthoring", "_isLegacy": false}]})";
  };
  // Has the component that should carry an id, but no id in it.
  const std::string withoutId = R"({"name": "Gate", "components": [{"type": "SceneObjectAuthoring"}]})";
  const std::string first = "10070000-0000-4000-8000-000000000001", second = "10070000-0000-4000-8000-000000000002";
  app.Assets().AddFile("Scenes/Quarry.scene", R"({"format": 1, "objects": [)" +
                                                  point("Quarry-CommonArea-000000000001", first) + "," +
                                                  point("Quarry-CommonArea-000000000002", second) + "," +
                                                  point("Twin", second) + "," + withoutId + "]}");
  auto scene = engine::Load<engine::SceneFile>("Scenes/Quarry.scene");
  scene.Wait();
  const auto roots = scene.Result()->TakeRoots();
  std::vector<engine::SceneObject*> objects;
  // These are plain pointers; roots owns the objects and has to live as long as the checks use
  // them.
  for (const auto& root : roots) objects.push_back(root.get());
  ItemSpawnPointGroupData groups;
  groups.Groups.resize(1);
  // The first id is paired with a name that differs from the scene's, the second with the right
  // one. So the object ending in 2 is correct, and Twin, which repeats its id, is wrong twice: for
  // the id and for the name. With Gate and the Depot name that makes the four errors.
  groups.Groups[0].Points = {{UniqueId::Parse(first).value(), "Depot-CommonArea-000000000001"},
                             {UniqueId::Parse(second).value(), "Quarry-CommonArea-000000000002"}};
  SpawnPointChecks::CheckIds("Scenes/Quarry.scene", objects);
  SpawnPointChecks::CheckNames(groups, "Scenes/Quarry.scene", objects);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 4) << log.Text();
  EXPECT_TRUE(log.Count(engine::LogLevel::Error, "Gate has no id"));
  EXPECT_TRUE(log.Count(engine::LogLevel::Error, "Twin has the id of Quarry-CommonArea-000000000002")) << log.Text();
  EXPECT_TRUE(log.Count(engine::LogLevel::Error, "Twin has to be called Quarry-CommonArea-000000000002"));
  EXPECT_TRUE(log.Count(engine::LogLevel::Error, "its group calls it Depot-CommonArea-000000000001"));
}

}  // namespace battle
