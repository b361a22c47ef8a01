/*
 * Builds a small navigation mesh, loads it from its bytes and checks point queries and path
 * searches on it. A search goes through fixed steps: Begin with two points of the mesh, Step until
 * it no longer runs, End to fix the path, and Corners to turn the path into points. The built
 * bytes are shared by the tests, while each test loads its own mesh.
 */
#include <random>

#include <gtest/gtest.h>

#include "engine/math/Vector.h"
#include "engine/nav/NavBuilder.h"
#include "engine/nav/PathSearch.h"

namespace engine {
namespace {

// Adds a rectangle as two triangles. With to beyond from on x and z, the order of the corners
// makes them face up. The two heights allow a slope along x.
void AddFloor(NavSource& source, Vec3 from, Vec3 to) {
  // Must be read before the corners are added. For a second floor it is 4, which gives the indices
  // 4, 5, 6 and 4, 6, 7.
  const uint32_t first = static_cast<uint32_t>(source.vertices.size());
  for (const Vec3 corner : {from, Vec3{from.x, from.y, to.z}, Vec3{to.x, to.y, to.z}, Vec3{to.x, to.y, from.z}})
    source.vertices.push_back(corner);
  for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) source.indices.push_back(first + corner);
}

// Two floors of 60 by 10 m, 4 m apart. A bridge with a door joins them at the far end, so that the mesh is a U over two
// tiles.
const std::vector<uint8_t>& Built() {
  // Built on the first call and kept, since several tests and the 2000 rounds of the last one need
  // the bytes.
  static const NavBuildResult result = [] {
    NavSource source;
    AddFloor(source, {0, 0, 0}, {60, 0, 10});
    AddFloor(source, {0, 0, 14}, {60, 0, 24});
    AddFloor(source, {55, 0, 10}, {60, 0, 14});
    source.areas.push_back({{{57.5f, 1, 12}, {}}, {6, 3, 2}, NavArea::DoorLocked});
    source.areas.push_back({{{20, 0, 20}, {}}, {4, 1, 4}, NavArea::NotWalkable});
    // The mesh holds one layer for the default agent and one for a wider agent; queries choose
    // between them by index.
    const NavAgent agents[] = {{}, {.radius = 0.6f}};
    return BuildNavMesh(source, agents);
  }();
  EXPECT_EQ(result.error, "");
  return result.bytes;
}

// A fresh mesh for each caller, so doors locked in one test don't matter in another. It throws
// instead of returning null, because callers use the mesh unchecked.
std::unique_ptr<NavMesh> Loaded() {
  auto mesh = NavMesh::Load(Built());
  if (!mesh) throw std::runtime_error("the mesh doesn't load");
  return mesh;
}

PathSearch::State Finish(PathSearch& search, int iterations = 384) {
  PathSearch::State state = PathSearch::State::Running;
  // The limit turns a search that doesn't end into a failed check instead of a hanging test.
  for (int i = 0; i < 1000 && state == PathSearch::State::Running; ++i) state = search.Step(iterations);
  return state;
}

}  // namespace

TEST(NavMesh, FindsPointsInsideTheBoxOnly) {
  const auto mesh = Loaded();
  ASSERT_EQ(mesh->Agents().size(), 2u);
  EXPECT_EQ(mesh->AgentType(7), 0);
  EXPECT_FALSE(mesh->Nearest({-5, 0, 5}, {4, 2, 4})) << "the point is 5 m beside the mesh, the box reaches 4 m";
  // From x = -3 the box reaches to x = 1, so it meets the mesh. The point found isn't at 0 but a
  // little inside, as the mesh keeps the agent's radius away from the edge.
  const NavPoint beside = mesh->Nearest({-3, 0, 5}, {4, 2, 4});
  ASSERT_TRUE(beside);
  EXPECT_NEAR(beside.position.x, 0.3f, 0.2f);
  // Here the height rules it out: the floor is 3 m below and the box reaches 2 m.
  EXPECT_FALSE(mesh->Nearest({5, 3, 5}, {4, 2, 4}));
  EXPECT_FALSE(mesh->Nearest({20, 0, 20}, {1, 1, 1})) << "the mesh is cut out here";
  // Areas are bits of a mask. The spot lies in the door, so it is found only if the mask has the
  // bit of the door.
  EXPECT_FALSE(mesh->Nearest({57, 0, 12}, {0.2f, 1, 0.2f}, 0, static_cast<int32_t>(NavArea::Walkable)));
  EXPECT_TRUE(mesh->Nearest({57, 0, 12}, {0.2f, 1, 0.2f}, 0, static_cast<int32_t>(NavArea::DoorLocked)));

  // Measured as a distance instead of a box: 0.4 m above the floor is within 0.5 m, 0.7 m isn't.
  const NavPoint ground = mesh->NearestWithin({5, 0.4f, 5}, 0.5f);
  ASSERT_TRUE(ground);
  EXPECT_GT(ground.normal.y, 0.99f);
  EXPECT_FALSE(mesh->NearestWithin({5, 0.7f, 5}, 0.5f));

  // Larger agents keep farther from the border of the mesh.
  EXPECT_GT(mesh->Nearest({0, 0, 5}, {4, 2, 4}, 1).position.x,
            mesh->Nearest({0, 0, 5}, {4, 2, 4}, 0).position.x + 0.2f);
  for (const Vec3 vertex : mesh->Triangles().vertices) {
    EXPECT_GE(vertex.x, 0);
    EXPECT_LE(vertex.z, 24);
  }
}

// The third goal lies behind the hole around (20, 20), and the last one across the gap between the
// floors. Both can be reached, but not in a straight line.
TEST(NavMesh, LeadsStraightWhereNothingIsCutOut) {
  const auto mesh = Loaded();
  const NavPoint start = mesh->Nearest({5, 0, 20}, {1, 1, 1});
  EXPECT_TRUE(mesh->LeadsStraight(start, mesh->Nearest({15, 0, 16}, {1, 1, 1})));
  EXPECT_TRUE(mesh->LeadsStraight(start, mesh->Nearest({-1, 0, 20}, {2, 1, 1})))
      << "a straight way may end at the border";
  EXPECT_FALSE(mesh->LeadsStraight(start, mesh->Nearest({40, 0, 20}, {1, 1, 1})));
  EXPECT_FALSE(mesh->LeadsStraight(start, mesh->Nearest({5, 0, 5}, {1, 1, 1})));
}

TEST(PathSearch, WalksAroundAndRespectsAreas) {
  const auto mesh = Loaded();
  const NavPoint from = mesh->Nearest({3, 0, 5}, {1, 1, 1});
  const NavPoint to = mesh->Nearest({3, 0, 22}, {1, 1, 1});
  PathSearch search(*mesh);
  std::vector<Vec3> corners;
  // An empty point is refused, and the same search can begin again afterwards.
  EXPECT_FALSE(search.Begin(from, NavPoint()));
  ASSERT_TRUE(search.Begin(from, to));
  ASSERT_EQ(Finish(search), PathSearch::State::Found);
  ASSERT_FALSE(search.End().empty());
  ASSERT_TRUE(search.Corners(from.position, to.position, 32, corners));
  ASSERT_GE(corners.size(), 4u);
  EXPECT_LT(Distance(corners.front(), from.position), 0.01f);
  EXPECT_LT(Distance(corners.back(), to.position), 0.01f);
  // Start and goal are 17 m apart, but the way leads over the bridge, so the first bend lies near
  // x = 55.
  EXPECT_GT(corners[1].x, 54);
  // The number limits how many corners are given; the path itself stays and can be asked again.
  ASSERT_TRUE(search.Corners(from.position, to.position, 2, corners));
  EXPECT_EQ(corners.size(), 2u);

  // With the door locked, the path ends as near to its goal as it can.
  for (const bool isLocked : {true, false, true}) {
    // The box covers 1 m in the middle of a bridge 5 m wide, yet the whole passage must close.
    mesh->SetDoorsLocked({{57, -1, 11.5f}, {58, 1, 12.5f}}, isLocked);
    ASSERT_TRUE(search.Begin(from, to, kAllNavAreas & ~static_cast<int32_t>(NavArea::DoorLocked)));
    ASSERT_EQ(Finish(search), PathSearch::State::Found);
    search.End();
    ASSERT_TRUE(search.Corners(from.position, to.position, 32, corners));
    EXPECT_EQ(corners.back().z < 12, isLocked);
  }
}

// Each search gets one iteration in turn, and the two agent sizes alternate. Searches that shared
// their working state would spoil each other's paths.
TEST(PathSearch, SixSearchesAdvanceSideBySide) {
  const auto mesh = Loaded();
  std::vector<std::unique_ptr<PathSearch>> searches;
  std::vector<NavPoint> ends;
  for (int i = 0; i < 6; ++i) {
    const float x = 2 + 7 * static_cast<float>(i);
    ends.push_back(mesh->Nearest({x, 0, 22}, {2, 1, 2}, i % 2));
    searches.push_back(std::make_unique<PathSearch>(*mesh));
    ASSERT_TRUE(searches.back()->Begin(mesh->Nearest({x, 0, 5}, {1, 1, 1}, i % 2), ends.back()));
  }
  int running = 6;
  for (int step = 0; step < 1000 && running > 0; ++step) {
    running = 0;
    // Finished searches are stepped again until the last one is done, so Step must not start them
    // anew.
    for (auto& search : searches) running += search->Step(1) == PathSearch::State::Running;
    if (step == 0) {
      // Proves that the searches really overlap; had they ended in one step, the test would show
      // nothing.
      EXPECT_EQ(running, 6);
    }
  }
  EXPECT_EQ(running, 0);
  for (size_t i = 0; i < searches.size(); ++i) {
    searches[i]->End();
    std::vector<Vec3> corners;
    ASSERT_TRUE(searches[i]->Corners({2, 0, 5}, ends[i].position, 32, corners));
    EXPECT_LT(Distance(corners.back(), ends[i].position), 0.01f) << i;
  }
}

// Meshes come with downloaded maps, so reading a damaged file must be safe.
TEST(NavMesh, DamagedFilesAreRefusedOrHarmless) {
  EXPECT_EQ(NavMesh::Load({}), nullptr);
  EXPECT_EQ(NavMesh::Load(std::span(Built()).first(Built().size() - 1)), nullptr);
  // The fixed seed makes the same damage come back in each run, so a failure can be repeated.
  std::mt19937 random(3);
  int refused = 0;
  for (int i = 0; i < 2000; ++i) {
    std::vector<uint8_t> bytes = Built();
    // Even rounds hit the first 400 bytes, odd rounds any byte of the file.
    const size_t at = random() % (i % 2 ? bytes.size() : 400);
    // The mask is between 1 and 255 and never 0, so the byte really changes.
    bytes[at] ^= static_cast<uint8_t>(1 + random() % 255);
    const auto mesh = NavMesh::Load(bytes);
    if (!mesh) {
      ++refused;
      continue;
    }
    // A damaged mesh that loads is put to full use. The results may be anything; the calls just
    // have to return.
    mesh->Triangles();
    const NavPoint from = mesh->NearestWithin({3, 0, 5}, 2);
    const NavPoint to = mesh->Nearest({3, 0, 22}, {2, 2, 2});
    PathSearch search(*mesh);
    if (!search.Begin(from, to) || Finish(search) != PathSearch::State::Found) continue;
    search.End();
    std::vector<Vec3> corners;
    search.Corners(from.position, to.position, 32, corners);
  }
  // Makes sure that Load does check its input and doesn't simply accept what it gets.
  EXPECT_GT(refused, 100);
}

}  // namespace engine
