/*
 * Loads small scenes from JSON, turns their colliders into static bodies and probes the result
 * with rays and bounds. Load puts the objects into a scene file and steps the app until the scene
 * is there; ConvertStaticBodies then fills the world, and an update runs before the physics are
 * asked. Sizes are checked under uneven scales, and the last test shows which objects count as
 * static.
 */
#include <gtest/gtest.h>

#include "engine/bridge/MapFiles.h"
#include "engine/bridge/Register.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace engine {
namespace {

class MovingPart final : public Component {
 public:
  ENGINE_TYPE(MovingPart)
};
void MovingPart::Describe(TypeBuilder<MovingPart>& t) {
  // This mark makes an object a moving one, which static bodies leave out together with its
  // children.
  t.Base<Component>().Mark(kConvertsOnLoad);
}

struct SceneColliderTest : testing::Test {
  SceneColliderTest() {
    RegisterBridgeTypes(TypeRegistry::Shared());
    TypeRegistry::Shared().Add<MovingPart>();
    RegisterPhysicsSystems(systems);
    world = &Worlds::Create("Map", WorldKind::Client, systems);
  }
  ~SceneColliderTest() override { world->Dispose(); }

  void Load(const std::string& objects) {
    app.Assets().AddFile("Maps/Test.scene", R"({"format": 1, "objects": [)" + objects + "]}");
    const SceneLoad load = LoadScene("Maps/Test.scene", SceneMode::Single);
    // Loading takes several steps, and the limit keeps a load that never ends from hanging the
    // test.
    for (int i = 0; i < 100 && !load.IsDone(); ++i) app.Step();
    ASSERT_FALSE(load.HasFailed());
  }
  // The hit of a ray that falls from a height of 10 m.
  CollisionHit Below(float x) {
    CollisionHit hit;
    // The ray starts above the shapes, so the hit position gives the height of the top.
    world->Physics().Collisions().CastRay({x, 10, 0}, {x, -10, 0}, {}, hit);
    return hit;
  }

  HeadlessApp app;
  SystemRegistry systems;
  World* world;
};

TEST_F(SceneColliderTest, CollidersAreAsLargeAsTheirObjects) {
  // The box reaches up to 1 in its own space: 1 + 1 * 3 = 4. A sphere stays round and takes the
  // largest scale: 1 + 0.5 * 3 = 2.5. The lying capsule shows its radius on top: 1 + 0.25 * 3 =
  // 1.75.
  struct {
    const char* collider;
    float top;  // height of the collider's top, for an object at 1 m that is scaled by 2, 3, 2
  } const cases[] = {
      {R"("type": "BoxCollider", "center": [0, 0.5, 0], "size": [1, 1, 1])", 4},
      {R"("type": "SphereCollider", "radius": 0.5)", 2.5f},
      {R"("type": "CapsuleCollider", "radius": 0.25, "height": 2)", 4},
      {R"("type": "CapsuleCollider", "radius": 0.25, "height": 2, "direction": 0)", 1.75f},
      {R"("type": "MeshCollider", "mesh": {"asset": "Builtin/Box"})", 2.5f},
  };
  std::string objects;
  // Objects stand 10 m apart, so that each ray meets a single shape.
  for (size_t i = 0; i < std::size(cases); ++i)
    objects += std::string(i ? "," : "") + R"({"name": "Solid", "transform": {"position": [)" + std::to_string(i * 10) +
               R"(, 1, 0], "scale": [2, 3, 2]}, "components": [{)" + cases[i].collider +
               R"(}, {"type": "PhysicsShape", "settings": {"material": {"friction": 0.25}}}]})";
  Load(objects);
  ConvertStaticBodies(*world);
  world->Update(0.1);
  for (size_t i = 0; i < std::size(cases); ++i)
    EXPECT_NEAR(Below(static_cast<float>(i) * 10).position.y, cases[i].top, 1e-3f) << cases[i].collider;
  EXPECT_EQ(Below(0).material.friction, 0.25f);
}

TEST_F(SceneColliderTest, CollidersGrowAroundTheirCentres) {
  Load(R"({"name": "Shapes", "components": [
      {"type": "BoxCollider", "center": [0, 1, 0], "size": [1, 2, 1]},
      {"type": "SphereCollider", "center": [0, 1, 0], "radius": 0.5},
      {"type": "CapsuleCollider", "center": [0, 1, 0], "radius": 0.5, "height": 2}]})");
  for (const SceneCollider* shape : FindAllInScenes<SceneCollider>()) {
    // The factor 2 enlarges the shape but not its offset: the centre stays at a height of 1, while
    // the scale of an object would move it to 2.
    const Aabb bounds = shape->ConvertCollider({}, {}, 2).LocalBounds();
    EXPECT_EQ(bounds.Center(), Vec3(0, 1, 0)) << shape->GetType().Name();
    // The sphere measures 1 in each direction and becomes 2; box and capsule are 2 high and become
    // 4.
    EXPECT_EQ(bounds.Size(), Vec3(2, shape->GetType().IsA<SphereCollider>() ? 2 : 4, 2)) << shape->GetType().Name();
  }
}

TEST_F(SceneColliderTest, StaticBodiesExcludeMovingObjects) {
  const std::string solid = R"("components": [{"type": "BoxCollider"}, {"type": "PhysicsShape"})";
  // Just the wall may become a body: the second object is inactive, the third has no PhysicsShape,
  // and the leaf hangs below a moving door.
  Load(R"({"name": "Wall", )" + solid + R"(]},
      {"name": "Gone", "active": false, "transform": {"position": [10, 0, 0]}, )" +
       solid + R"(]},
      {"name": "Only a shape", "transform": {"position": [20, 0, 0]}, "components": [{"type": "BoxCollider"}]},
      {"name": "Door", "components": [{"type": "MovingPart"}], "children": [
        {"name": "Leaf", "transform": {"position": [30, 0, 0]}, )" +
       solid + "]}]}");
  ConvertStaticBodies(*world);
  world->Update(0.1);
  EXPECT_EQ(world->Physics().Collisions().BodyCount(), 1);
  EXPECT_FLOAT_EQ(Below(0).position.y, 0.5f);
  // One box has 12 triangles with 3 indices each, so a second object would show up here as well.
  EXPECT_EQ(FindGround(*world).indices.size(), 36u);
}

}  // namespace
}  // namespace engine
