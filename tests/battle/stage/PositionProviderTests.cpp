/*
 * Checks the points at which markers are attached to things in the stage. The first test works on
 * a box and a matrix alone and compares face centres under several rotations. The second asks
 * position providers about an entity and a scene object while these gain a collider, turn and are
 * finally destroyed.
 */
#include "battle/stage/effects/PositionProviders.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Matrix.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderers.h"
#include "engine/scenetest/HeadlessApp.h"

namespace battle {

using engine::Quat;
using engine::Vec3;

TEST(PositionProviders, AnchorsLieOnTopOfRotatedObjects) {
  const engine::Aabb box = {{-1, 0, -2}, {3, 4, 2}};
  // Each case names the face that points up after the turn. With 90 degrees about z the box's +x
  // side rises, so the answer is the centre of the face at x = 3, which is (3, 2, 0).
  const struct {
    Vec3 angles;
    Vec3 topFace;  // in the object's own space
  } cases[] = {{{0, 30, 0}, {1, 4, 0}},   {{0, 0, 180}, {1, 0, 0}}, {{0, 0, 90}, {3, 2, 0}},
               {{0, 0, -90}, {-1, 2, 0}}, {{-90, 0, 0}, {1, 2, 2}}, {{90, 0, 0}, {1, 2, -2}}};
  for (const auto& [angles, topFace] : cases) {
    const engine::Mat4 place = engine::ToMatrix({10, 20, 30}, Quat::Euler(angles), {2, 2, 2});
    EXPECT_EQ(BoundsUtils::GetLocalCenterPointOnUpFace(place, box), topFace) << angles.ToString();
    EXPECT_EQ(BoundsUtils::GetBoundsPoint(place, box, BoundsPointType::TopFaceCenter),
              engine::TransformPoint(place, topFace));
    // The box's own centre (1, 2, 0) is added to the position (10, 20, 30), and neither the angles
    // nor the scale of 2 change the result.
    EXPECT_EQ(BoundsUtils::GetBoundsPoint(place, box, BoundsPointType::Center), (Vec3{11, 22, 30}));
  }
}

TEST(PositionProviders, AnchorsOfObjectsWithoutBoundsAreAboveThem) {
  engine::HeadlessApp app;
  engine::World& world = engine::Worlds::Create("World", engine::WorldKind::Client);
  const engine::Entity thing = world.Create(engine::WorldMatrix{engine::ToMatrix({1, 2, 3}, Quat())});
  engine::SceneObject& visual = engine::CreateObject("Visual");
  const auto box = std::make_shared<engine::Mesh>();
  engine::MakeShape("Builtin/Box", *box);
  visual.AddComponent<engine::MeshRenderer>().SetMesh(engine::AssetRef<engine::Mesh>(box));
  visual.GetTransform().SetLocalScale({1, 5, 1});
  const auto placeOf = [&](const IPositionProvider& provider) {
    // The start value differs from zero, so the text shows that a failed call still overwrites the
    // position with zeros.
    Vec3 position = {9, 9, 9};
    return provider.TryRetrievePosition(position) ? position.ToString() : "none " + position.ToString();
  };
  const EntityInteractionAnchorPositionProvider unseen(world, thing, BoundsPointType::Center, nullptr);
  const EntityInteractionAnchorPositionProvider seen(world, thing, BoundsPointType::Center, &visual);
  const SceneObjectPositionProvider object(visual);
  EXPECT_EQ(placeOf(unseen), "(1, 2, 3)");
  world.Add(thing, engine::Collider::Box({.center = {0.5f, 1, 0}, .size = {1, 2, 0.1f}}));
  world.Get<engine::WorldMatrix>(thing)->value = engine::ToMatrix({1, 2, 3}, Quat::Euler({0, 180, 0}));
  // The half turn takes the collider's centre (0.5, 1, 0) to (-0.5, 1, 0), and adding (1, 2, 3)
  // gives (0.5, 3, 3).
  EXPECT_EQ(placeOf(unseen), "(0.5, 3, 3)") << "a door's marker is in its middle, however the door stands";
  // With a visual the collider's centre isn't used: the point is the entity's position raised by
  // 5, the visual's y scale.
  EXPECT_EQ(placeOf(seen), "(1, 7, 3)");
  EXPECT_EQ(placeOf(object), "(0, 0, 0)");
  world.Destroy(thing);
  engine::DestroyNow(&visual);
  // The providers outlive what they were made for, and must then report failure instead of a last
  // known place.
  EXPECT_EQ(placeOf(seen), "none (0, 0, 0)");
  EXPECT_EQ(placeOf(object), "none (0, 0, 0)");
  world.Dispose();
}

}  // namespace battle
