/*
 * Finds the static collision of the loaded scenes and the ground for navigation.
 * ConvertStaticBodies chooses the solid objects and converts them into a world; FindGround then
 * turns the colliders of that world into one list of triangles through SurfaceWriter. The area
 * volumes come straight from the scenes, so these must still be loaded when FindGround runs.
 */
#include "engine/bridge/MapFiles.h"

#include <algorithm>

#include "engine/bridge/Conversion.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void NavAreaVolume::Describe(TypeBuilder<NavAreaVolume>& t) {
  t.Base<Component>();
  t.Field("center", &NavAreaVolume::_center);
  t.Field("size", &NavAreaVolume::_size);
  t.Field("area", &NavAreaVolume::_area);
}
NavAreaBox NavAreaVolume::Box() const {
  const Transform& transform = GetTransform();
  // The box is in world space: the transform moves and turns it, and its scale goes into the size.
  return {{transform.ToWorld(_center), transform.Rotation()}, _size * transform.Scale(), _area};
}

void NavigationSettings::Describe(TypeBuilder<NavigationSettings>& t) {
  t.Base<SettingsAsset>();
  t.Field("agents", &NavigationSettings::_agents);
  t.Field("cellSize", &NavigationSettings::_cellSize);
}

namespace {

// One marked component is enough to leave out the whole object.
bool ConvertsOnLoad(const SceneObject& object) {
  return std::any_of(object.Components().begin(), object.Components().end(),
                     [](const auto& component) { return component->GetType().HasMark(kConvertsOnLoad); });
}

// Adds the surfaces of colliders to the ground for navigation, as triangles.
class SurfaceWriter {
 public:
  // Makes the two basic shapes once; each box, sphere or capsule is a placed copy of them.
  explicit SurfaceWriter(NavSource& to) : _to(to) {
    MakeShape("Builtin/Box", _box);
    MakeShape("Builtin/Sphere", _sphere);
  }

  void Add(const Collider& collider, const Pose& pose) {
    switch (collider.Kind()) {
      case ColliderKind::None:
        return;
      case ColliderKind::Box: {
        const BoxGeometry box = collider.AsBox();
        // A corner is first stretched by the box's size, then turned and moved by the box's pose
        // within the collider, and last by the body's pose.
        const Pose inner = pose * Pose{box.center, box.rotation};
        return AddShape(_box, [&](Vec3 corner) { return TransformPoint(inner, corner * box.size); });
      }
      case ColliderKind::Sphere: {
        const SphereGeometry sphere = collider.AsSphere();
        return AddRound(pose, sphere.center, sphere.center, sphere.radius);
      }
      case ColliderKind::Capsule: {
        const CapsuleGeometry capsule = collider.AsCapsule();
        return AddRound(pose, capsule.start, capsule.end, capsule.radius);
      }
      case ColliderKind::Mesh: {
        Begin(collider.Indices());
        for (const Vec3 vertex : collider.Vertices()) _to.vertices.push_back(TransformPoint(pose, vertex));
        return;
      }
      case ColliderKind::Compound:
        // Parts can be compounds themselves; the poses multiply from the outside in.
        for (const Collider::Part& part : collider.Parts()) Add(part.collider, pose * part.pose);
        return;
    }
  }

 private:
  // Call this before adding the shape's vertices: their indices start at the current vertex count.
  // With 24 vertices present, index 2 becomes 26.
  void Begin(std::span<const uint32_t> indices) {
    const auto first = static_cast<uint32_t>(_to.vertices.size());
    for (const uint32_t index : indices) _to.indices.push_back(first + index);
  }
  template <class F>
  void AddShape(const Mesh& shape, F place) {
    Begin(shape.Indices());
    for (const MeshVertex& vertex : shape.Vertices()) _to.vertices.push_back(place(vertex.position));
  }
  // Adds a sphere or capsule: a ball whose halves stand at the two ends.
  void AddRound(const Pose& pose, Vec3 start, Vec3 end, float radius) {
    // Points on the far side of the middle move to `end`, all others to `start`, and the triangles
    // between them stretch into the capsule's side. For a capsule from y = 0 to y = 2 with radius
    // 0.5, the ball's top lands at 2.5 and its bottom at -0.5. A sphere has equal ends, so the dot
    // product is 0 and each point uses `start`.
    AddShape(_sphere, [&](Vec3 point) {
      const Vec3 out = point * (2 * radius);
      return TransformPoint(pose, (Dot(out, end - start) > 0 ? end : start) + out);
    });
  }

  NavSource& _to;
  Mesh _box, _sphere;
};

}  // namespace

void ConvertStaticBodies(World& world) {
  std::vector<SceneObject*> solid;
  for (const SceneObject* root : AllRoots())
    root->Visit([&](SceneObject& object) {
      // False also leaves out the objects below, so IsActiveSelf is enough: the visit doesn't get
      // past an inactive parent.
      if (!object.IsActiveSelf() || ConvertsOnLoad(object)) return false;
      if (object.Find<PhysicsShape>()) solid.push_back(&object);
      return true;
    });
  // The entities get no parent, so their poses are in world space. All components of the chosen
  // objects are converted, not just the PhysicsShape.
  Conversion::ConvertEach(solid, world);
}

NavSource FindGround(World& staticBodies) {
  NavSource source;
  SurfaceWriter surfaces(source);
  const EntityQuery bodies = staticBodies.NewQuery().All<Collider, InPhysics>();
  // Colliders without InPhysics don't count as ground.
  Each(bodies, [&](Entity body) { surfaces.Add(*staticBodies.Get<Collider>(body), PoseOf(staticBodies, body)); });
  for (const NavAreaVolume* volume : FindAllInScenes<NavAreaVolume>()) source.areas.push_back(volume->Box());
  return source;
}

}  // namespace engine
