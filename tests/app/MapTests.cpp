/*
 * Checks the maps themselves, without starting a raid. For each map it builds collision and
 * navigation data from the scene, compares them with the packaged files, and searches ways over
 * the fresh navmesh to places that bots or players should or shouldn't reach. It also checks that
 * patrol points lie on the navmesh, and that loading a scene creates colliders in the right kinds
 * of worlds. Types must be registered before a scene is loaded, so each test begins with that.
 */
#include <gtest/gtest.h>

#include "app/MapScene.h"
#include "app/Types.h"
#include "battle/raid/spawn/WayPointAuthoring.h"
#include "battle/stage/scene/SurfaceMaterial.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/files/Files.h"
#include "engine/math/Vector.h"
#include "engine/nav/NavMesh.h"
#include "engine/nav/PathSearch.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeRegistry.h"

namespace app {
namespace {

using namespace engine;

// A place on a map and who should get there from the map's origin. By default both bots and
// players do.
struct Goal {
  const char* place;
  Vec3 point;
  bool isForBots = true;
  bool isForPlayers = true;
};
struct MapCase {
  std::string scene;
  std::vector<Goal> goals;
};

// Stores with `false` lie behind locked doors, which only players may pass. The tops of the tanks
// have two: nobody should find a way up.
const MapCase kMaps[] = {{"Scenes/Depot",
                          {{"workshop", {-15.5f, 0, 13}},
                           {"workshop's roof", {-14, 3.25f, 12}},
                           {"office", {16, 0, 9}},
                           {"office upstairs", {16, 3.2f, 9}},
                           {"guard house", {-5.5f, 0, -20}},
                           {"locked store", {-25.8f, 0, -5}, false}}},
                         {"Scenes/Yard",
                          {{"lane between the tanks", {-19, 0, 0.5f}},
                           {"pump house", {-22, 0, -14.8f}},
                           {"pipe tunnel", {-5, 0, -15}},
                           {"northern catwalk", {5, 4, 6}},
                           {"southern catwalk", {5, 4, -4}},
                           {"control room", {22, 4, 5}},
                           {"strong room", {20, 0, 5}, false},
                           {"tank A", {-19, 8, 6}, false, false},
                           {"tank B", {-19, 8, -5}, false, false}}}};

TEST(Maps, FilesAreUpToDateAndLeadWhereBotsAndPlayersBelong) {
  RegisterTypes(TypeRegistry::Shared());
  for (const auto& [scene, goals] : kMaps) {
    const MapScene map(scene);
    const auto stored = [&](const char* file) { return ReadBytes(PackagedFolder(), scene + '/' + file); };
    EXPECT_TRUE(stored(MapScene::kCollisionFile) == map.Collision()) << "Run build/dev/build_collision " << scene;
    EXPECT_TRUE(stored(MapScene::kNavigationFile) == map.Navigation()) << "Run build/dev/build_navmesh " << scene;

    // Loaded from the data just built, so the goals are checked against the current scene even if
    // the packaged file differs.
    const std::unique_ptr<NavMesh> ground = NavMesh::Load(map.Navigation());
    ASSERT_TRUE(ground);
    // Each way starts here, so every map needs walkable ground within 1 of its origin.
    const NavPoint start = ground->Nearest({0, 0, 0}, {1, 1, 1});
    ASSERT_TRUE(start) << scene;
    const auto isReachable = [&](Vec3 point, int32_t areas) {
      // The goal must lie within 0.5 on each axis. This also keeps floors apart: the office at
      // height 0 and the one at 3.2 can't be mistaken for each other.
      const NavPoint goal = ground->Nearest(point, {0.5f, 0.5f, 0.5f}, 0, areas);
      PathSearch search(*ground);
      search.Begin(start, goal, areas);
      while (search.Step(1000) == PathSearch::State::Running) continue;
      const std::span<const uint32_t> way = search.End();
      // A way that ends on another polygon than the goal's stopped short, and doesn't count as
      // reaching it.
      return goal && !way.empty() && way.back() == goal.polygon;
    };
    for (const auto& [place, point, isForBots, isForPlayers] : goals) {
      // Bots search without the area of locked doors, players with all areas. The locked store
      // must fail the first search and pass the second.
      EXPECT_EQ(isReachable(point, kAllNavAreas & ~static_cast<int32_t>(NavArea::DoorLocked)), isForBots)
          << scene << ' ' << place;
      EXPECT_EQ(isReachable(point, kAllNavAreas), isForPlayers) << scene << ' ' << place;
    }
  }
}

TEST(Maps, BotsCanStandWhereverTheirRoundsLead) {
  RegisterTypes(TypeRegistry::Shared());
  for (const MapCase& c : kMaps) {
    const MapScene map(c.scene);
    const std::unique_ptr<NavMesh> ground = NavMesh::Load(map.Navigation());
    const auto points = FindObject("Rounds")->FindAllBelow<battle::WayPointAuthoring>();
    // Without this, a map with no points would pass, as the loop would check nothing.
    EXPECT_FALSE(points.empty());
    // Only 0.2 sideways is allowed, so a point beside a wall or off an edge fails.
    for (const battle::WayPointAuthoring* point : points)
      EXPECT_TRUE(ground->Nearest(point->Object().GetTransform().Position(), {0.2f, 0.5f, 0.2f}))
          << c.scene << ' ' << point->Object().Name();
  }
}

TEST(Maps, CollidersExistInWorldsWithPlayers) {
  RegisterTypes(TypeRegistry::Shared());
  const SystemRegistry none;
  // The worlds must exist before the scene is loaded, as its colliders go into the worlds present
  // then. They run no systems.
  World& server = Worlds::Create("Server", WorldKind::Server, none);
  World& client = Worlds::Create("Client", WorldKind::Client, none);
  World& thinClient = Worlds::Create("Thin client", WorldKind::ThinClient, none);
  const MapScene map("Scenes/Depot");
  const auto countBodies = [](World& world) {
    return EntityQuery(world.NewQuery().All<Collider, battle::SurfaceMaterial>()).Count();
  };
  EXPECT_GT(countBodies(server), 50);
  EXPECT_EQ(countBodies(client), countBodies(server));
  // A thin client gets no map bodies at all, while client and server get equally many.
  EXPECT_EQ(countBodies(thinClient), 0);
  for (World* world : {&server, &client, &thinClient}) world->Dispose();
}

}  // namespace
}  // namespace app
