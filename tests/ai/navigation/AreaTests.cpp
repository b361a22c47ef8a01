/*
 * Tests areas made of turned boxes: whether a point lies inside, also with a margin, and how
 * random points are drawn from them. The first tests call an AreaManager on a bare world with
 * hand-made area entities. The last one builds the services of a session and runs a behavior tree
 * whose node reads a point and an area from a blackboard and answers with Success or Failure.
 */
#include "ai/navigation/AreaManager.h"
#include "ai/navigation/AreaNodes.h"
#include "ai/navigation/AreaUtils.h"
#include "ai/navigation/NavigationServices.h"
#include "aitest/AgentFixture.h"
#include "battle/raid/scripting/ScriptEntities.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "core/scripting/BehaviorTree.h"
#include "core/scripting/ScriptData.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scope/ScopeBuilder.h"

namespace ai {

using engine::Entity;
using engine::Vec3;

// Owns a plain world for each test. The world is held by reference, so the destructor has to
// dispose of it.
class AreaTest : public testing::Test {
 protected:
  ~AreaTest() override { world.Dispose(); }

  // The extents are half sizes: a box at x = 10 with extent 1 reaches to 11. The three axes come
  // from a turn by yaw degrees around the vertical.
  static AreaBoxElement Box(Vec3 center, Vec3 extents, float yaw = 0) {
    const engine::Quat rotation = engine::Quat::Euler(0, yaw, 0);
    return {center, extents, engine::RightOf(rotation), engine::UpOf(rotation), engine::ForwardOf(rotation)};
  }

  // Must stand before world, whose initializer uses it, just as manager needs world to exist.
  const engine::SystemRegistry none;
  engine::World& world = engine::Worlds::Create("Areas", engine::WorldKind::Plain, none);
  AreaManager manager{world};
};

TEST_F(AreaTest, ContainsPointsInsideItsBoxes) {
  // Bounds this large hold the points of the table, so the boxes alone decide the result.
  const AreaBounds everywhere{{{-100, -100, -100}, {100, 100, 100}}};
  const Entity turned = world.Create(AreaBoxesList{Box({}, {2, 1, 2}, 45)}, everywhere);
  const Entity two = world.Create(AreaBoxesList{Box({}, {1, 1, 1}), Box({10, 0, 0}, {1, 1, 1})}, everywhere);
  // The square with half size 2, turned by 45 degrees, reaches 2.83 m along x, so 2.7 is inside.
  // {1.9, 0, 1.9} is 2.69 m out along one of the box's own axes: outside at 2, inside at 2 + 1.
  // The margin has no height, so 1.5 m up stays outside. A point between two boxes belongs to
  // neither, and a null entity or one without area components contains nothing.
  struct {
    Entity area;
    Vec3 point;
    bool isInside, isInsideExtended;  // extended by 1 m sideways
  } const cases[] = {{turned, {2.7f, 0, 0}, true, true}, {turned, {1.9f, 0, 1.9f}, false, true},
                     {turned, {0, 1, 0}, true, true},    {turned, {0, 1.5f, 0}, false, false},
                     {two, {11, 0, 0}, true, true},      {two, {5, 0, 0}, false, false},
                     {Entity(), {}, false, false},       {world.Create(), {}, false, false}};
  for (const auto& [area, point, isInside, isInsideExtended] : cases) {
    EXPECT_EQ(manager.IsAreaContainsPoint(area, point), isInside) << point.ToString();
    EXPECT_EQ(manager.IsExtendedAreaContainsPoint(area, {1, 0, 1}, point), isInsideExtended) << point.ToString();
  }
}

TEST_F(AreaTest, DrawsPoints) {
  const Vec3 center{10, 5, 0};
  const Entity area = world.Create(AreaBoxesList{Box(center, {8, 2, 8}, 30)}, AreaBounds());
  Vec3 point, other;
  // Two draws in a row must differ, which would fail if the generator began anew with each call.
  ASSERT_TRUE(manager.TryGetRandomPointInsideArea(area, point) && manager.TryGetRandomPointInsideArea(area, other));
  EXPECT_NE(point, other);
  // A margin of zero checks the point against the boxes as they are.
  EXPECT_TRUE(manager.IsExtendedAreaContainsPoint(area, {}, point));
  EXPECT_FALSE(manager.TryGetRandomPointInsideArea({}, point));

  std::vector<Vec3> points;
  // With true as the last argument the points lie at the height of the box's centre, 5, although
  // the box spans 3 to 7.
  ASSERT_TRUE(manager.TryGetRandomPointsInsideArea(area, points, 50, true));
  ASSERT_EQ(points.size(), 50u);
  for (const Vec3 drawn : points) {
    EXPECT_NEAR(drawn.y, 5, 1e-4f);
    EXPECT_TRUE(manager.IsExtendedAreaContainsPoint(area, {}, drawn));
  }

  // Fewer points than asked for can come back, so callers must go by the size of the list.
  ASSERT_TRUE(manager.TryGetRandomPointsInsideAreaWithRestrictions(area, points, 200, center, {3, 5}, false));
  EXPECT_GT(points.size(), 20u);
  EXPECT_LT(points.size(), 200u) << "points too near the centre are left out";
  for (const Vec3 drawn : points) EXPECT_GE(engine::Distance(drawn, center), 3);
  // No part of the area is within 5 m of this centre. The call still returns true and clears the
  // earlier points, so true doesn't promise that there are any.
  ASSERT_TRUE(manager.TryGetRandomPointsInsideAreaWithRestrictions(area, points, 10, {200, 0, 0}, {0, 5}, false));
  EXPECT_TRUE(points.empty());
}

using AreaScriptTest = AgentTest;

TEST_F(AreaScriptTest, SessionScriptsCheckPointsInAreas) {
  core::GameBehaviorScriptDataRepository sessionScripts;
  Load(sessionScripts, "[]");
  // The new scope is a child of the AI scope and adds the world, the empty script repository,
  // navigation and the server scripting, from which the tree gets its context below.
  engine::ScopeBuilder builder(aiScope.get());
  builder.Instance(World());
  builder.Instance(sessionScripts).As<core::IGameBehaviorScriptDataRepository>();
  AddNavigation(builder);
  battle::AddServerScripting(builder);
  const std::unique_ptr<engine::Scope> services = builder.Build();

  // The bounds reach to 2 and the box to 1. The point at x = 1.5 is therefore within the bounds
  // but outside the box and must fail.
  const Entity area = World().Create(AreaBoxesList{{{}, {1, 1, 1}, Vec3::Right(), Vec3::Up(), Vec3::Forward()}},
                                     AreaBounds{{{-2, -2, -2}, {2, 2, 2}}});
  const core::UniqueId pointId = core::UniqueId::New(), areaId = core::UniqueId::New();
  for (const float x : {0.5f, 1.5f}) {
    const auto blackboard = std::make_shared<core::Blackboard>();
    // The node is made from two ids alone. It finds the values under these ids on the blackboard,
    // so both must be added before the tree runs.
    blackboard->Add(pointId, std::make_shared<core::Vector3Property>(core::Vector3Data{x, 0, 0}));
    blackboard->Add(areaId, std::make_shared<core::EntityProperty>(battle::ToEntityData(area)));
    core::BehaviorTree tree(CheckPointInsideAreaNode::Make({pointId, areaId}), "");
    tree.InitializeFrom(services->Get<battle::SessionServerScriptingContext>(), blackboard);
    EXPECT_EQ(tree.Update(), x < 1 ? core::NodeState::Success : core::NodeState::Failure) << log.Text();
  }
}

}  // namespace ai
