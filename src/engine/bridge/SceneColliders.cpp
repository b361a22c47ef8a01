/*
 * Builds physics colliders from the collider components of scene objects. PhysicsShape is the one
 * that puts them on the entity: it collects a Collider from each SceneCollider of its object, with
 * its own filter and material, and joins them if there are several. The object's scale is worked
 * into the dimensions and vertices here, so the resulting shapes don't depend on a scale of the
 * entity.
 */
#include "engine/bridge/SceneColliders.h"

#include <algorithm>

#include "engine/bridge/Conversion.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void SceneCollider::Describe(TypeBuilder<SceneCollider>& t) {
  t.Base<Component>();
}

void BoxCollider::Describe(TypeBuilder<BoxCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("center", &BoxCollider::_center);
  t.Field("size", &BoxCollider::_size);
}
Collider BoxCollider::Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const {
  const Vec3 own = GetTransform().Scale();
  return Collider::Box({.center = _center * own, .size = _size * own * scale}, filter, material);
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("center", &SphereCollider::_center);
  t.Field("radius", &SphereCollider::_radius);
}
Collider SphereCollider::Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const {
  const Vec3 own = GetTransform().Scale();
  // A sphere can't be stretched, so the largest side counts: scale (1, 2, 3) makes a radius of 0.5
  // into 1.5.
  return Collider::Sphere({_center * own, _radius * std::max({own.x, own.y, own.z}) * scale}, filter, material);
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("center", &CapsuleCollider::_center);
  t.Field("radius", &CapsuleCollider::_radius);
  t.Field("height", &CapsuleCollider::_height);
  t.Field("direction", &CapsuleCollider::_axis);
}
Collider CapsuleCollider::Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const {
  const Vec3 own = GetTransform().Scale();
  // 0 is x, 1 is y, and any other value is z.
  const Vec3 axis = _axis == 0 ? Vec3{1, 0, 0} : _axis == 1 ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
  // Clears the scale along the axis, so that only the two sides across it affect the radius. For
  // the y axis, own scale (1, 2, 3), radius 0.5, height 4 and `scale` 1, the radius is 0.5 * 3 =
  // 1.5 and the straight part 4 * 2 - 2 * 1.5 = 5.
  const Vec3 across = own * (Vec3::One() - axis);
  const float radius = _radius * std::max({across.x, across.y, across.z}) * scale;
  // The height includes both round ends. If it is less than the diameter, the straight part is 0
  // and the capsule becomes a ball.
  const float straight = std::max(_height * Dot(own, axis) * scale - 2 * radius, 0.0f);
  const Vec3 center = _center * own;
  return Collider::Capsule({center - axis * (straight / 2), center + axis * (straight / 2), radius}, filter, material);
}

void CollisionMesh::Describe(TypeBuilder<CollisionMesh>& t) {
  t.Base<Asset>();
}
// Reads a complete mesh but keeps only positions and indices, which is all that collision needs.
void CollisionMesh::Read(AssetFile& file) {
  engine::Mesh mesh;
  mesh.Read(file, true);
  for (const MeshVertex& vertex : mesh.Vertices()) _vertices.push_back(vertex.position);
  _indices = mesh.Indices();
}

void MeshCollider::Describe(TypeBuilder<MeshCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("mesh", &MeshCollider::_mesh);
}
Collider MeshCollider::Make(const CollisionFilter& filter, const PhysicsMaterial& material, float scale) const {
  // MakeCollider leaves out an empty collider, so a missing mesh doesn't affect the object's other
  // shapes.
  if (!_mesh) return {};
  const Vec3 size = GetTransform().Scale() * scale;
  // Scales a copy: the asset's own vertices must stay as they are for other objects with the same
  // mesh.
  std::vector<Vec3> vertices = _mesh->Vertices();
  for (Vec3& vertex : vertices) vertex = vertex * size;
  return Collider::Mesh(std::move(vertices), _mesh->Indices(), filter, material);
}

void ShapeSettings::Describe(TypeBuilder<ShapeSettings>& t) {
  t.Field("material", &ShapeSettings::material);
  t.Field("filter", &ShapeSettings::filter);
}
void ShapeSettingsAsset::Describe(TypeBuilder<ShapeSettingsAsset>& t) {
  t.Base<SettingsAsset>();
  t.Field("settings", &ShapeSettingsAsset::_settings);
}

void PhysicsShape::Describe(TypeBuilder<PhysicsShape>& t) {
  t.Base<Component>().Mark(Requires::kOnePerObject);
  t.Field("settings", &PhysicsShape::_own);
  t.Field("shared", &PhysicsShape::_shared);
}

Collider PhysicsShape::MakeCollider() const {
  std::vector<Collider::Part> parts;
  // The parts get a default pose, since each shape already contains its own center.
  for (const SceneCollider* shape : Object().FindAll<SceneCollider>())
    if (Collider collider = shape->ConvertCollider(Settings().filter, Settings().material))
      parts.push_back({std::move(collider), {}});
  // A single shape is used directly, without a compound around it. No shape at all gives an empty
  // collider, which callers must check for.
  if (parts.size() > 1) return Collider::Compound(parts, Settings().filter);
  return parts.empty() ? Collider() : parts.front().collider;
}

void PhysicsShape::Convert(ConvertContext& context) {
  Collider collider = MakeCollider();
  // Without a shape the entity gets no InPhysics either, so queries for bodies such as the one in
  // FindGround pass it over.
  if (!collider) return;
  context.Add(std::move(collider));
  context.Add<InPhysics>();
}

}  // namespace engine
