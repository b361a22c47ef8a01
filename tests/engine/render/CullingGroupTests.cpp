/*
 * Checks that a CullingGroup reports a sphere when its visibility or its distance band changes,
 * and stays silent otherwise. The group watches the fixture's own vector, so the tests move
 * spheres by writing to it; Reports steps the app once and returns the events collected as text.
 */
#include "engine/render/Camera.h"
#include "engine/render/CullingGroup.h"
#include "engine/scenetest/HeadlessApp.h"

namespace engine {
namespace {

class CullingGroupTest : public testing::Test {
 protected:
  CullingGroupTest() {
    group.SetSpheres(spheres);
    // Two distances make three bands: z = 5 lies in band 0, z = 15 in band 1 and z = 25 in band 2.
    group.SetDistances({10, 20});
    group.SetCamera(&camera);
    group.onChanged = [this](const CullingEvent& event) {
      reports += std::to_string(event.index) + (event.isVisible ? " seen " : " unseen ") +
                 std::to_string(event.distanceBand) + ", ";
    };
  }
  std::string Reports() {
    app.Step();
    return std::exchange(reports, {});
  }

  HeadlessApp app;
  Camera& camera = CreateObject("Camera").AddComponent<Camera>();
  std::vector<BoundingSphere> spheres = std::vector<BoundingSphere>(5, {{0, 0, 5}, 1});
  CullingGroup group;
  std::string reports;
};

TEST_F(CullingGroupTest, ReportsEachChangeOnce) {
  spheres[0].position = {0, 0, 15};
  group.SetSphereCount(1);
  EXPECT_EQ(Reports(), "0 seen 1, ");
  for (int i = 0; i < 100; ++i) EXPECT_EQ(Reports(), "");
  spheres[0].position = {0, 0, 25};
  EXPECT_EQ(Reports(), "0 seen 2, ");
  spheres[0].position = {0, 0, -25};
  EXPECT_EQ(Reports(), "0 unseen 2, ");
  group.SetEnabled(false);
  spheres[0].position = {0, 0, 5};
  EXPECT_EQ(Reports(), "");
  // Spheres that start out of view are reported, too.
  group.SetEnabled(true);
  spheres[1].position = {0, 0, -5};
  group.SetSphereCount(2);
  EXPECT_EQ(Reports(), "0 seen 0, 1 unseen 0, ");
}

TEST_F(CullingGroupTest, ErasingMovesTheLastSphere) {
  spheres[4].position = {0, 0, 15};
  group.SetSphereCount(5);
  Reports();
  // The last sphere moves to index 2 together with its known state, so its new index causes no
  // report. The group now watches four spheres.
  group.EraseSwapBack(2);
  EXPECT_EQ(spheres[2].position, (Vec3{0, 0, 15}));
  EXPECT_EQ(Reports(), "");
  spheres[2].position = {0, 0, 5};
  spheres[4].position = {0, 0, 25};  // the group no longer watches this sphere
  EXPECT_EQ(Reports(), "2 seen 0, ");
}

}  // namespace
}  // namespace engine
