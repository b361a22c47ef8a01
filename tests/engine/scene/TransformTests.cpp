/*
 * Checks transform arithmetic, reparenting and tree search on a parent and child that the fixture
 * makes anew for each test. World values are compared after the parent has been moved, turned or
 * scaled, so each expectation covers the whole chain from local to world. The searches depend on
 * sibling order, activity and the headless mark, which the last test changes step by step.
 */
#include "engine/math/Vector.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {
namespace {

void ExpectNear(Vec3 a, Vec3 b) {
  EXPECT_LT(Distance(a, b), 1e-4f) << a.ToString() << " and " << b.ToString();
}

struct TransformTest : testing::Test {
  HeadlessApp app;
  SceneObject& parent = CreateObject("Parent");
  SceneObject& child = CreateObject("Child", &parent);
};

TEST_F(TransformTest, WorldFollowsTheParent) {
  Transform& inner = child.GetTransform();
  inner.SetLocalPosition({0, 0, 1});
  ExpectNear(inner.Position(), {0, 0, 1});
  parent.GetTransform().SetLocalScale({2, 2, 2});
  // A turn of 90 degrees about Y takes local +Z to world +X, so the child's (0, 0, 1), doubled by
  // the scale, lands at 10 + 2 = 12.
  parent.GetTransform().SetPose({10, 0, 0}, Quat::Euler(0, 90, 0));
  ExpectNear(inner.Position(), {12, 0, 0});
  ExpectNear(inner.Forward(), {1, 0, 0});
  ExpectNear(inner.ToWorld({0, 0, 1}), {14, 0, 0});
  ExpectNear(inner.ToLocal({14, 0, 0}), {0, 0, 1});

  inner.SetPosition({10, 4, 0});
  // The world offset of 4 is divided by the parent's scale of 2.
  ExpectNear(inner.LocalPosition(), {0, 2, 0});
  inner.Turn({0, 90, 0});
  ExpectNear(inner.Forward(), {0, 0, -1});
  inner.Turn({0, 90, 0}, Space::World);
  // Parent, local turn and world turn add up about the same axis: 90 + 90 + 90.
  ExpectNear(inner.EulerDegrees(), {0, 270, 0});
}

TEST_F(TransformTest, MovesToAnotherParent) {
  SceneObject& other = CreateObject("Other");
  parent.GetTransform().SetPose({1, 2, 3}, Quat::Euler(10, 20, 30));
  other.GetTransform().SetPose({5, 0, 0}, Quat::Euler(0, 90, 0));
  other.GetTransform().SetLocalScale({2, 2, 2});
  const Vec3 before = child.Position(), forward = child.GetTransform().Forward();
  child.SetParent(&other);
  // By default a new parent leaves the world pose alone, even the scale below a parent scaled by
  // 2.
  ExpectNear(child.Position(), before);
  ExpectNear(child.GetTransform().Forward(), forward);
  ExpectNear(child.GetTransform().Scale(), Vec3::One());

  child.GetTransform().SetLocalPosition({0, 0, 1});
  // With false the local values stay instead, so (0, 0, 1) now counts from the world's origin.
  child.SetParent(nullptr, false);
  ExpectNear(child.Position(), {0, 0, 1});
  other.SetParent(&child);
  child.SetParent(&other);  // refused: the two objects would be parents of each other
  EXPECT_EQ(child.Parent(), nullptr);
}

TEST_F(TransformTest, SearchesInTreeOrder) {
  SceneObject& second = CreateObject("Child", &parent);
  SceneObject& deep = CreateObject("Deep", &child);
  EXPECT_EQ(parent.FindChild("Child"), &child);
  second.SetFirstSibling();
  EXPECT_EQ(parent.FindChild("Child"), &second);
  using Found = std::vector<Transform*>;
  EXPECT_EQ(parent.FindAllBelow<Transform>(),
            Found({&parent.GetTransform(), &second.GetTransform(), &child.GetTransform(), &deep.GetTransform()}));
  // Deep is still active itself, but drops out with its inactive parent.
  child.SetActive(false);
  EXPECT_EQ(parent.FindAllBelow<Transform>(Search::Active), Found({&parent.GetTransform(), &second.GetTransform()}));
  EXPECT_EQ(FindObject("Deep"), nullptr);
  child.SetActive(true);
  EXPECT_EQ(FindObject("Deep"), &deep);
  child.SetHeadless(true);
  EXPECT_EQ(FindObject("Deep"), nullptr);
  // Parent and the second child remain; the true argument brings back Child and Deep.
  EXPECT_EQ(FindAllInScenes<Transform>().size(), 2u);
  EXPECT_EQ(FindAllInScenes<Transform>(Search::Active, true).size(), 4u);
  EXPECT_EQ(deep.Path(), "Parent/Child/Deep");
}

}  // namespace
}  // namespace engine
