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
Collider BoxCollider::MakeCollider(const CollisionFilter& filter, const PhysicsMaterial& material) const {
  const Vec3 scale = GetTransform().Scale();
  return Collider::Box({.center = _center * scale, .size = _size * scale}, filter, material);
}

void SphereCollider::Describe(TypeBuilder<SphereCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("center", &SphereCollider::_center);
  t.Field("radius", &SphereCollider::_radius);
}
Collider SphereCollider::MakeCollider(const CollisionFilter& filter, const PhysicsMaterial& material) const {
  const Vec3 scale = GetTransform().Scale();
  return Collider::Sphere({_center * scale, _radius * std::max({scale.x, scale.y, scale.z})}, filter, material);
}

void CapsuleCollider::Describe(TypeBuilder<CapsuleCollider>& t) {
  t.Base<SceneCollider>();
  t.Field("center", &CapsuleCollider::_center);
  t.Field("radius", &CapsuleCollider::_radius);
  t.Field("height", &CapsuleCollider::_height);
  t.Field("direction", &CapsuleCollider::_axis);
}
Collider CapsuleCollider::MakeCollider(const CollisionFilter& filter, const PhysicsMaterial& material) const {
  const Vec3 scale = GetTransform().Scale();
  const Vec3 axis = _axis == 0 ? Vec3{1, 0, 0} : _axis == 1 ? Vec3{0, 1, 0} : Vec3{0, 0, 1};
  const Vec3 across = scale * (Vec3::One() - axis);
  const float radius = _radius * std::max({across.x, across.y, across.z});
  const float straight = std::max(_height * Dot(scale, axis) - 2 * radius, 0.0f);
  const Vec3 center = _center * scale;
  return Collider::Capsule({center - axis * (straight / 2), center + axis * (straight / 2), radius}, filter, material);
}

void CollisionMesh::Describe(TypeBuilder<CollisionMesh>& t) {
  t.Base<Asset>();
}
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
Collider MeshCollider::MakeCollider(const CollisionFilter& filter, const PhysicsMaterial& material) const {
  if (!_mesh) return {};
  const Vec3 scale = GetTransform().Scale();
  std::vector<Vec3> vertices = _mesh->Vertices();
  for (Vec3& vertex : vertices) vertex = vertex * scale;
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
  for (const SceneCollider* shape : Object().FindAll<SceneCollider>())
    if (Collider collider = shape->MakeCollider(Settings().filter, Settings().material))
      parts.push_back({std::move(collider), {}});
  if (parts.size() > 1) return Collider::Compound(parts, Settings().filter);
  return parts.empty() ? Collider() : parts.front().collider;
}

void PhysicsShape::Convert(ConvertContext& context) {
  Collider collider = MakeCollider();
  if (!collider) return;
  context.Add(std::move(collider));
  context.Add<InPhysics>();
}

}  // namespace engine
