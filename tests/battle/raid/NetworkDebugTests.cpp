/*
 * Follows debug markers from the server's manager over the network to a client, and checks
 * separately how a marker looks for its type. In the first test markers are added on the server
 * every tick, and the client's enabled entities are read afterwards. The second test needs no
 * network: it loads the marker's template and switches its views directly.
 */
#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/raid/debug/NetworkDebugObject.h"
#include "battle/raid/debug/NetworkDebugObjectController.h"
#include "battle/raid/debug/NetworkDebugObjectSystems.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/render/Mesh.h"
#include "engine/render/Register.h"
#include "engine/render/Renderers.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Label.h"
#include "engine/ui/Register.h"
#include "net/Register.h"

namespace battle {

TEST(NetworkDebugObjects, ClientsSeeTheServersCurrentMarkers) {
  engine::SimulationBench bench({.addSystems =
                                     [](engine::SystemRegistry& r) {
                                       net::RegisterSystems(r);
                                       r.Add<NetworkDebugObjectSystemGroup, NetworkDebugObjectServerSystem>();
                                     },
                                 .prepare =
                                     [](engine::World& world) {
                                       RegisterNetworkDebugLayouts(world.Net().Layouts());
                                       AddNetworkDebugObjectTemplate(world);
                                     }});
  engine::World& client = bench.AddClient().GetWorld();
  NetworkDebugManager manager;
  engine::ScopeBuilder builder;
  builder.Instance(manager);
  const auto scope = builder.Build();
  // Only the server's world gets the manager, so whatever the client shows has come over the
  // network.
  bench.Server().GetWorld().Inject(*scope);

  // Shows that many markers for 30 ticks. Returns the places of the markers that the client shows.
  const auto show = [&](int count) {
    // Markers are added again in every tick, as those no longer added are expected to disappear.
    // The 30 ticks give the changes time to reach the client.
    for (int tick = 0; tick < 30; ++tick) {
      for (int i = 0; i < count; ++i)
        manager.Add({.ObjectType = NetworkDebugObjectType::Cube, .Position = {static_cast<float>(i), 0, 0}});
      bench.Frame();
    }
    std::vector<float> shown;
    Each(client.NewQuery().All<NetworkDebugObject>(), [&](engine::Entity marker) {
      // Markers that aren't needed stay on the client as disabled entities, so they have to be
      // skipped here.
      if (client.Get<NetworkDebugObject>(marker)->Enabled) shown.push_back(PoseOf(client, marker).position.x);
    });
    return shown;
  };
  EXPECT_TRUE(show(3).empty()) << "markers are off at first";
  // Drops whatever the first call may have left, so the next result comes from new markers alone.
  manager.Clear();
  manager.SetActive(true);
  EXPECT_EQ(show(3), (std::vector<float>{0, 1, 2}));
  EXPECT_EQ(show(1), std::vector<float>{0});
  EXPECT_EQ(show(2), (std::vector<float>{0, 1}));
  const engine::EntityQuery markers = client.NewQuery().All<NetworkDebugObject>();
  // Three is the largest number shown at once. Going from 3 to 1 and back to 2 must neither remove
  // entities nor add any.
  EXPECT_EQ(markers.Count(), 3) << "the client uses its markers again";
}

TEST(NetworkDebugObjects, HaveAViewForEachType) {
  engine::TypeRegistry& types = engine::TypeRegistry::Shared();
  engine::RegisterRenderTypes(types);
  engine::RegisterUiTypes(types);
  RegisterTypes(types);
  engine::HeadlessApp app;
  engine::SceneObject& object = *Instantiate(app.LoadTemplate("Gameplay/NetworkDebugObject"));
  auto& controller = *object.Find<NetworkDebugObjectController>();
  // The type's number is also the index of its view among the children, so the template's order
  // must match the enum. Exactly one view may be active after each change.
  const auto show = [&](NetworkDebugObjectType type, engine::Vec3 scale) -> const engine::SceneObject& {
    controller.SetView(static_cast<int32_t>(type), {1, 0, 0, 1}, scale);
    for (size_t i = 0; i < object.ChildCount(); ++i)
      EXPECT_EQ(object.Child(i).IsActiveSelf(), i == static_cast<size_t>(type));
    return object.Child(static_cast<size_t>(type));
  };
  show(NetworkDebugObjectType::Cylinder, {1, 2, 3});
  EXPECT_EQ(object.GetTransform().LocalScale(), (engine::Vec3{1, 2, 3}));

  // Here the scale means two angles in degrees and a distance. Half of each angle gives the
  // corner: 10 * sin 45° = 7.071 and 10 * sin 30° = 5, at a depth of 10.
  const engine::SceneObject& sight = show(NetworkDebugObjectType::Sight, {90, 60, 10});
  const engine::Vec3 corner = sight.Find<engine::MeshRenderer>()->GetMesh()->Vertices()[3].position;
  EXPECT_LT(engine::Distance(corner, {7.071f, 5, 10}), 0.001f) << corner.ToString();

  const engine::SceneObject& alert = show(NetworkDebugObjectType::Alert, {2, 0.005f, 0});
  EXPECT_EQ(alert.FindBelow<engine::Label>()->Text(), "F");
  EXPECT_FALSE(alert.FindChild("Progress")->IsActiveSelf());
  // An alert doesn't use its scale as a size, so the scale left by the cylinder must be back at
  // one.
  EXPECT_EQ(object.GetTransform().LocalScale(), engine::Vec3::One());
}

}  // namespace battle
