/*
 * Runs path requests and point lookups against a flat ground in a server world. The manager hands
 * out path objects at once, but a queued request gets its result during a later Update of the
 * query system; CalculateNavmeshPath bypasses that wait. Both work on the same world, which the
 * fixture creates and disposes of for each test.
 */
#include <gtest/gtest.h>

#include "ai/Register.h"
#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "aitest/FlatGround.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/testing/LogCapture.h"

namespace ai {

using engine::Vec3;
using RequestState = NavmeshPath::RequestState;

class NavmeshTest : public testing::Test {
 protected:
  NavmeshTest() {
    RegisterConfigVars(configVars);
    configVars.ResetAllToDefault();
    // The ground goes into the world before the query system and the manager are set up. The
    // manager is an optional so that it can be built here, after that step.
    world.SetSingle(MapNavMesh{FlatGround()});
    system = &world.GetOrCreate<NavmeshQuerySystemBase>();
    manager.emplace(world);
    manager->Initialize();
  }
  ~NavmeshTest() override { world.Dispose(); }

  engine::LogCapture log;
  core::ConfigVarManager configVars;
  // Members are initialized in the order of their declaration, so this has to stand before world,
  // whose initializer uses it.
  const engine::SystemRegistry none;
  engine::World& world = engine::Worlds::Create("Server", engine::WorldKind::Server, none);
  NavmeshQuerySystemBase* system = nullptr;
  std::optional<NavmeshManager> manager;
};

TEST_F(NavmeshTest, FindsWaysWithinTheNextTicks) {
  const Vec3 source{1, 0.5f, 1};
  std::vector<std::shared_ptr<NavmeshPath>> paths;
  for (int i = 0; i < 7; ++i) paths.push_back(manager->RequestNavmeshPath(source, {20, 0, 20}));
  system->Update();
  EXPECT_EQ(paths[5]->State, RequestState::Ready);
  EXPECT_EQ(paths[6]->State, RequestState::Queued) << "only six paths are found in a tick";
  system->Update();
  ASSERT_EQ(paths[6]->State, RequestState::Ready);
  ASSERT_TRUE(paths[6]->IsValid());
  // A queued path starts exactly at the requested source, 0.5 above the ground, unlike the path
  // calculated at once below.
  EXPECT_EQ(paths[6]->Corners.front(), source);
  EXPECT_LT(engine::Distance(paths[6]->Corners.back(), {20, 0, 20}), 0.2f);

  const auto outside = manager->RequestNavmeshPath(source, {45, 0, 0});
  system->Update();
  EXPECT_EQ(outside->State, RequestState::Error);
  const auto atOnce = manager->CalculateNavmeshPath(source, {20, 0, 20});
  ASSERT_EQ(atOnce->State, RequestState::Ready);
  EXPECT_LT(atOnce->Corners.front().y, 0.3f) << "the path begins on the mesh";
  EXPECT_EQ(manager->CalculateNavmeshPath(source, {45, 0, 0})->State, RequestState::Error);
}

TEST_F(NavmeshTest, UsesReleasedPathsAgain) {
  const auto abandoned = manager->RequestNavmeshPath({}, {20, 0, 20});
  abandoned->Release();
  std::vector<std::shared_ptr<NavmeshPath>> paths;
  for (int i = 0; i < 48; ++i) paths.push_back(manager->RequestNavmeshPath({}, {-20, 0, static_cast<float>(i) / 2}));
  // The pool holds 48 paths and hands out the released one last, after the 47 that were never
  // used.
  EXPECT_EQ(paths.back(), abandoned);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
  EXPECT_TRUE(manager->RequestNavmeshPath({}, {1, 0, 1}));
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Navmesh path pool is empty!"), 1);
  // Now 49 requests wait. At six in a tick, eight ticks find 48 paths and the ninth finds the
  // last.
  for (int i = 0; i < 9; ++i) system->Update();
  for (size_t i = 0; i < paths.size(); ++i) {
    ASSERT_TRUE(paths[i]->IsValid()) << i;
    EXPECT_LT(engine::Distance(paths[i]->Corners.back(), {-20, 0, static_cast<float>(i) / 2}), 0.2f) << i;
  }
}

TEST_F(NavmeshTest, KnowsPlacesOnTheGround) {
  Vec3 point;
  ASSERT_TRUE(manager->TryGetRandomPoint(point));
  EXPECT_TRUE(FlatGround()->Nearest(point, {0.2f, 0.5f, 0.2f}));
  std::vector<Vec3> mapped;
  EXPECT_FALSE(manager->TryMapPointsOntoNavMesh({{50, 0, 0}}, {1, 1, 1}, mapped));
  // Points off the mesh are dropped, so two of three remain; the call fails when none is left, as
  // above.
  EXPECT_TRUE(manager->TryMapPointsOntoNavMesh({{0, 0.5f, 0}, {50, 0, 0}, {3, 0, 3}}, {1, 1, 1}, mapped));
  EXPECT_EQ(mapped.size(), 2u);

  // Inside this triangle x and z are at least 0, and x + z is at most 4.
  for (int i = 0; i < 100; ++i) {
    const Vec3 drawn = NavmeshUtils::GetRandomPointOnTriangle({0, 0, 0}, {4, 0, 0}, {0, 0, 4});
    EXPECT_TRUE(drawn.x >= 0 && drawn.z >= 0 && drawn.x + drawn.z <= 4.001f) << drawn.ToString();
  }
}

}  // namespace ai
