/*
 * Turns scene objects and templates into entities and checks that places, parents and references
 * survive. FriendPart is the probe: its Convert asks the context for the entity of another object
 * and stores it in a Friend, which the tests find by query. Conversion::Ask just places a request,
 * and the updates of the world carry it out, whereas ConvertTemplate returns its entity at once.
 * The last test keeps an object and an entity in step, with either one leading.
 */
#include <gtest/gtest.h>

#include "engine/bridge/Conversion.h"
#include "engine/bridge/Register.h"
#include "engine/bridge/TransformCopy.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {
namespace {

struct Friend {
  ENGINE_RECORD(Friend)
  Entity value;
};
void Friend::Describe(TypeBuilder<Friend>& t) {
  t.Field("value", &Friend::value);
}

// A component whose entity names the entity of another object.
class FriendPart final : public Component {
 public:
  ENGINE_TYPE(FriendPart)
  void Convert(ConvertContext& context) override {
    // Thrown before anything is added, so a failing part leaves no Friend behind.
    if (throws) throw std::runtime_error("no friends");
    // The other object may not be converted yet, or may be missing; a missing one gives an empty
    // entity.
    context.Add(Friend{context.EntityOf(other.Get())});
  }
  Ref<SceneObject> other;
  bool throws = false;
};
void FriendPart::Describe(TypeBuilder<FriendPart>& t) {
  t.Base<Component>();
  t.Field("other", &FriendPart::other);
}

struct ConversionTest : testing::Test {
  ConversionTest() {
    TypeRegistry::Shared().Add<FriendPart>();
    RegisterBridgeSystems(systems);
    world = &Worlds::Create("Raid", WorldKind::Client, systems);
  }
  // Runs before the members are destroyed, so the app and the system registry still exist while
  // the world is disposed.
  ~ConversionTest() override { world->Dispose(); }

  std::vector<Entity> Friends() { return EntityQuery(world->NewQuery().All<Friend>()).ToList(); }

  LogCapture log;
  HeadlessApp app;
  SystemRegistry systems;
  World* world;
};

TEST_F(ConversionTest, TreesBecomeLinkedEntitiesInTheSamePlaces) {
  SceneObject& house = CreateObject("House");
  house.GetTransform().SetPose({1, 2, 3}, Quat::Euler(0, 90, 0));
  // Entities have no scale on three axes, but their places must still be right.
  house.GetTransform().SetLocalScale({2, 3, 4});
  SceneObject& door = CreateObject("Door", &house);
  door.GetTransform().SetLocalPosition({1, 0, 1});
  SceneObject& handle = CreateObject("Handle", &door);
  handle.GetTransform().SetLocalPose({0, 1, 0}, Quat::Euler(0, 0, 90));
  SceneObject& tree = CreateObject("Tree");
  tree.SetActive(false);
  house.AddComponent<FriendPart>().other = &tree;  // the tree is converted after the house
  // The failure of this part must cost neither the Friend of the part before it nor the rest of
  // the tree.
  house.AddComponent<FriendPart>().throws = true;
  door.AddComponent<FriendPart>().other = &handle;
  tree.AddComponent<FriendPart>().other = nullptr;

  Conversion::Ask(handle, *world);  // the handle lies below the house, which is converted next
  Conversion::Ask(house, *world, AfterConversion::Drop);
  Conversion::Ask(tree, *world);
  world->Update(0.1);
  world->Update(0.1);

  const std::vector<Entity> friends = Friends();
  // House, door and tree have one Friend each. The handle has no part and is reached through the
  // door.
  ASSERT_EQ(friends.size(), 3u);
  const Entity houseEntity = friends[0], doorEntity = friends[1], treeEntity = friends[2];
  EXPECT_EQ(world->Get<Friend>(houseEntity)->value, treeEntity);
  EXPECT_FALSE(world->Get<Friend>(treeEntity)->value);
  const Entity handleEntity = world->Get<Friend>(doorEntity)->value;
  const auto& linked = *world->Get<LinkedEntities>(houseEntity);
  // Three entries show that the handle was not converted twice, although it was asked for alone
  // and again as part of the house.
  ASSERT_EQ(linked.Count(), 3);
  EXPECT_EQ(linked[0].value, houseEntity);
  EXPECT_EQ(linked[1].value, doorEntity);
  EXPECT_EQ(linked[2].value, handleEntity);
  EXPECT_EQ(world->Get<Parent>(handleEntity)->value, doorEntity);
  for (const auto& [entity, object] : {std::pair(doorEntity, &door), std::pair(handleEntity, &handle)}) {
    // The objects are still there to compare with, since the house is dropped in the app step
    // further down.
    const Pose pose = PoseOf(*world, entity);
    EXPECT_LT(Length(pose.position - object->Position()), 1e-4f) << object->Name();
    // A quaternion and its negative describe the same rotation, so the sign of the product doesn't
    // matter.
    EXPECT_GT(std::abs(Dot(pose.rotation, object->Rotation())), 0.9999f) << object->Name();
  }
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't convert House"), 1);

  // Taken before the step, because these references become empty once their object is destroyed.
  const Ref<SceneObject> dropped(&house), kept(&tree);
  app.Step();
  EXPECT_FALSE(dropped);
  EXPECT_TRUE(kept);
}

TEST_F(ConversionTest, CopiesOfConvertedTemplatesNameEachOther) {
  app.Assets().AddFile("Gun", R"({"format": 1, "objects": [{"name": "Gun",
      "components": [{"type": "FriendPart", "other": {"ref": "sight"}}],
      "children": [{"id": "sight", "name": "Sight"}]}]})");
  const Template& gun = app.LoadTemplate("Gun");
  const Entity source = ConvertTemplate(gun, *world);
  // Converting a template again returns the first result instead of a second set of entities.
  EXPECT_EQ(ConvertTemplate(gun, *world), source);
  // The converted template has a Friend too, but ordinary queries pass over templates.
  EXPECT_TRUE(Friends().empty());

  const Entity copy = world->Instantiate(source);
  ASSERT_EQ(Friends(), std::vector{copy});
  const Entity sight = world->Get<Friend>(copy)->value;
  EXPECT_EQ(world->Get<Parent>(sight)->value, copy);
  // The reference must lead to the sight of the copy; copied as it is, it would still name the one
  // of the template.
  EXPECT_NE(sight, world->Get<Friend>(source)->value);
}

TEST_F(ConversionTest, EntityAndObjectCanSwapTheLead) {
  SceneObject& platform = CreateObject("Platform");
  platform.GetTransform().SetPosition({1, 2, 3});
  const Entity entity = world->Create(CopyFromObject(), Ref<Transform>(&platform.GetTransform()));
  // Physics needs the pose before the transform group has run.
  EXPECT_EQ(PoseOf(*world, entity).position, (Vec3{1, 2, 3}));
  world->Update(0.1);
  EXPECT_EQ(world->Get<Position>(entity)->value, (Vec3{1, 2, 3}));

  // The old direction is removed first, or the object would write its pose over the new position.
  world->Remove<CopyFromObject>(entity);
  world->Add<CopyToObject>(entity);
  world->Add(entity, Position{{4, 5, 6}});
  world->Update(0.1);
  EXPECT_EQ(platform.Position(), (Vec3{4, 5, 6}));

  // Without its object, the entity has nothing to copy from or to and must keep the position it is
  // given.
  DestroyNow(&platform);
  world->Add(entity, Position{{7, 8, 9}});
  world->Add<CopyFromObject>(entity);
  world->Update(0.1);
  EXPECT_EQ(PoseOf(*world, entity).position, (Vec3{7, 8, 9}));
}

}  // namespace
}  // namespace engine
