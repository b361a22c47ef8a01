/*
 * Builds colliders and works out their bounds, mass centre, inertia and volume. A factory turns
 * the given geometry into a ColliderShape, clamps bad sizes on the way and stores it with filter
 * and material in a block that copies of the collider share; the As functions turn the shape back
 * into geometry. For meshes and compounds the shape has a raw pointer, while the block owns the
 * data behind it. Compounds hold clones of their parts, so mass and bounds go down through nested
 * colliders. Functions that need a block throw for an empty collider, the others give a default.
 */
#include "engine/physics/Collider.h"

#include <algorithm>
#include <utility>

#include "engine/base/Error.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/ColliderShape.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<CombineRule>& t) {
  t.Value("GeometricMean", CombineRule::GeometricMean)
      .Value("Minimum", CombineRule::Minimum)
      .Value("Maximum", CombineRule::Maximum)
      .Value("ArithmeticMean", CombineRule::ArithmeticMean);
}
void Describe(TypeBuilder<CollisionResponse>& t) {
  t.Value("Collide", CollisionResponse::Collide)
      .Value("CollideAndRaiseEvents", CollisionResponse::CollideAndRaiseEvents)
      .Value("Trigger", CollisionResponse::Trigger)
      .Value("None", CollisionResponse::None);
}
void PhysicsMaterial::Describe(TypeBuilder<PhysicsMaterial>& t) {
  t.Field("friction", &PhysicsMaterial::friction);
  t.Field("restitution", &PhysicsMaterial::restitution);
  t.Field("frictionRule", &PhysicsMaterial::frictionRule);
  t.Field("restitutionRule", &PhysicsMaterial::restitutionRule);
  t.Field("response", &PhysicsMaterial::response);
  t.Field("tags", &PhysicsMaterial::tags);
}
void CollisionFilter::Describe(TypeBuilder<CollisionFilter>& t) {
  t.Field("belongsTo", &CollisionFilter::belongsTo);
  t.Field("collidesWith", &CollisionFilter::collidesWith);
  t.Field("group", &CollisionFilter::group);
}

namespace {

constexpr uint32_t kTrianglesPerLeaf = 4;
constexpr float kPi = 3.14159265f;

Vec3 Abs(Vec3 v) {
  return Max(v, -v);
}

// Returns half the size of the box around a turned box.
Vec3 TurnedReach(const Quat& rotation, Vec3 half) {
  // Each axis sums up what the three turned half edges reach along it. Half sizes of (2, 1, 1),
  // turned by 90 degrees about z, give (1, 2, 1).
  return Abs(RightOf(rotation)) * half.x + Abs(UpOf(rotation)) * half.y + Abs(ForwardOf(rotation)) * half.z;
}

// Encloses the turned box, not what is in it, so the result can be wider than needed: a cube of
// size 1, turned by 45 degrees about one axis, gets about 1.41 wide along the other two.
Aabb Turned(const Aabb& box, const Pose& pose) {
  const Vec3 center = TransformPoint(pose, box.Center());
  const Vec3 reach = TurnedReach(pose.rotation, box.Size() * 0.5f);
  return {center - reach, center + reach};
}

// Returns the inertia of a box about its own axes, for a mass of 1.
Vec3 BoxInertia(Vec3 size) {
  // The product is per component. A size of (1, 2, 3) gives s = (1, 4, 9) and the inertia (13, 10,
  // 5) / 12.
  const Vec3 s = size * size;
  return Vec3{s.y + s.z, s.x + s.z, s.x + s.y} / 12;
}

// Returns an inertia about other axes, without the products between the axes.
Vec3 TurnedInertia(const Quat& rotation, Vec3 inertia) {
  const Vec3 x = RightOf(rotation);
  const Vec3 y = UpOf(rotation);
  const Vec3 z = ForwardOf(rotation);
  // This is the diagonal of the turned inertia tensor: the squared parts of an axis along x, y and
  // z weight the inertia about that axis. A turn by 90 degrees about z just swaps x and y.
  return x * x * inertia.x + y * y * inertia.y + z * z * inertia.z;
}

// Treats the capsule as a cylinder and one ball, cut in two halves for the ends, and weights both
// by their share of the volume. With radius 1 and length 2, the inertia is 0.46 along the axis and
// 1.21 across it.
MassDistribution MassOfCapsule(const ColliderShape& shape) {
  const Vec3 axis = shape.halfSize - shape.center;
  const float length = Length(axis);
  const float r = shape.radius;
  const float cylinder = length * kPi * r * r;
  const float ball = 4.0f / 3 * kPi * r * r * r;
  const float volume = cylinder + ball;
  // A radius of 0 has no volume to divide by; the inertia then keeps its default of one and the
  // volume stays 0.
  if (volume <= 0) return {.center = shape.center};
  const float along = (cylinder * r * r / 2 + ball * r * r * 0.4f) / volume;
  // The half balls sit at the ends, so their part grows with the length: the terms with length
  // shift them from the capsule's centre. For a length of 0 they vanish and across equals along,
  // as for a sphere.
  const float across = (cylinder * (r * r / 4 + length * length / 12) +
                        ball * (r * r * 0.4f + length * length / 4 + length * r * 3 / 8)) /
                       volume;
  const Vec3 direction = Normalize(axis);
  // Blends both values by the squared direction: an axis along y gives (across, along, across).
  return {(shape.center + shape.halfSize) * 0.5f, Vec3::One() * across + direction * direction * (along - across),
          volume};
}

// Needs two passes, because the inertia refers to the common centre, which is known only after all
// parts are summed up. Volumes are simply added, also where parts overlap. A part that is a
// compound gets here again through MassProperties.
MassDistribution MassOfCompound(const CompoundData& compound) {
  float volume = 0;
  Vec3 center;
  for (const Collider::Part& part : compound.parts) {
    const MassDistribution mass = part.collider.MassProperties();
    volume += mass.volume;
    center += TransformPoint(part.pose, mass.center) * mass.volume;
  }
  // Without volume there are no weights, so the box around the parts provides centre and inertia,
  // while the volume stays 0.
  if (volume <= 0) return {.center = compound.bounds.Center(), .inertia = BoxInertia(compound.bounds.Size())};
  center = center / volume;
  Vec3 inertia;
  for (const Collider::Part& part : compound.parts) {
    const MassDistribution mass = part.collider.MassProperties();
    const Vec3 away = TransformPoint(part.pose, mass.center) - center;
    // Parallel axis theorem: a part whose centre is 3 away along x adds 9 to its inertia about y
    // and z, and nothing about x. The share of the volume then scales the sum to a total mass of
    // 1.
    const Vec3 s = away * away;
    const Vec3 own = TurnedInertia(part.pose.rotation, mass.inertia);
    inertia += (own + Vec3{s.y + s.z, s.x + s.z, s.x + s.y}) * (mass.volume / volume);
  }
  return {center, inertia, volume};
}

std::shared_ptr<const MeshData> MakeMesh(std::vector<Vec3> vertices, std::vector<uint32_t> indices) {
  // Both checks have to come before the loop below, which reads indices and vertices without
  // testing the range. A mesh without triangles passes them.
  if (indices.size() % 3 != 0) throw Argument("a mesh needs three indices for each triangle", "indices");
  for (const uint32_t index : indices)
    if (index >= vertices.size()) throw OutOfRange("indices");
  std::vector<Aabb> boxes(indices.size() / 3);
  for (size_t i = 0; i < boxes.size(); ++i) {
    const Vec3 a = vertices[indices[3 * i]];
    const Vec3 b = vertices[indices[3 * i + 1]];
    const Vec3 c = vertices[indices[3 * i + 2]];
    // Box i belongs to triangle i, whose corners are the indices 3 * i to 3 * i + 2; triangle 2
    // has the indices 6, 7 and 8.
    boxes[i] = {Min(a, Min(b, c)), Max(a, Max(b, c))};
  }
  auto mesh = std::make_shared<MeshData>();
  mesh->vertices = std::move(vertices);
  mesh->indices = std::move(indices);
  mesh->tree.Build(boxes, kTrianglesPerLeaf);
  return mesh;
}

}  // namespace

// The block behind a collider and its copies. The pointers in `shape` don't own anything; `mesh`
// and `compound` keep their targets alive, so each pair has to be set together.
struct Collider::Data {
  ColliderShape shape;
  CollisionFilter filter;
  PhysicsMaterial material;
  std::shared_ptr<const MeshData> mesh;
  std::shared_ptr<const CompoundData> compound;
};

// Leaves the owners of mesh and compound data empty. Mesh and Compound fill them in right after
// the call.
Collider Collider::Make(const ColliderShape& shape, const CollisionFilter& filter, const PhysicsMaterial& material) {
  Collider collider;
  collider._data = std::make_shared<Data>(Data{shape, filter, material, {}, {}});
  return collider;
}

Collider Collider::Box(const BoxGeometry& box, const CollisionFilter& filter, const PhysicsMaterial& material) {
  const Vec3 half = Abs(box.size) * 0.5f;
  // The bevel can't exceed the smallest half size, which keeps the core from getting negative. A
  // size of (2, 4, 6) with a bevel of 0.5 gives a core of (0.5, 1.5, 2.5); a bevel of 5 is cut to
  // 1 and leaves (0, 1, 2).
  const float bevel = std::clamp(box.bevel, 0.0f, std::min({half.x, half.y, half.z}));
  return Make({.kind = ColliderKind::Box,
               .radius = bevel,
               .center = box.center,
               .halfSize = half - Vec3::One() * bevel,
               .rotation = Normalize(box.rotation)},
              filter, material);
}

Collider Collider::Sphere(const SphereGeometry& sphere, const CollisionFilter& filter,
                          const PhysicsMaterial& material) {
  return Make({.kind = ColliderKind::Sphere, .radius = std::max(sphere.radius, 0.0f), .center = sphere.center}, filter,
              material);
}

Collider Collider::Capsule(const CapsuleGeometry& capsule, const CollisionFilter& filter,
                           const PhysicsMaterial& material) {
  Collider collider = Make({.kind = ColliderKind::Capsule}, filter, material);
  // Goes through SetCapsule so that the limit for the radius is in one place.
  collider.SetCapsule(capsule);
  return collider;
}

Collider Collider::Mesh(std::vector<Vec3> vertices, std::vector<uint32_t> indices, const CollisionFilter& filter,
                        const PhysicsMaterial& material) {
  auto mesh = MakeMesh(std::move(vertices), std::move(indices));
  // The raw pointer has to be taken before the move in the next line, which leaves the local
  // pointer empty.
  Collider collider = Make({.kind = ColliderKind::Mesh, .mesh = mesh.get()}, filter, material);
  collider._data->mesh = std::move(mesh);
  return collider;
}

Collider Collider::Compound(std::span<const Part> parts, const CollisionFilter& filter) {
  auto compound = std::make_shared<CompoundData>();
  for (const Part& part : parts) {
    // Shape() would throw for an empty collider, so such parts are dropped; Parts() can thus
    // return fewer than were given.
    if (part.collider.Kind() == ColliderKind::None) continue;
    const Pose pose{part.pose.position, Normalize(part.pose.rotation)};
    const Aabb bounds = part.collider.Shape().BoundsAt(pose);
    // The first part sets the bounds instead of extending them, so that the default box doesn't
    // count as a part.
    const bool first = compound->parts.empty();
    compound->bounds =
        first ? bounds : Aabb{Min(compound->bounds.min, bounds.min), Max(compound->bounds.max, bounds.max)};
    // The clone keeps the stored bounds true: with a shared block, a later SetCapsule on the given
    // collider would change the part, but not the bounds.
    compound->parts.push_back({part.collider.Clone(), pose});
  }
  Collider collider = Make({.kind = ColliderKind::Compound, .compound = compound.get()}, filter, {});
  collider._data->compound = std::move(compound);
  return collider;
}

// Gives write access although it is const, since only the pointer belongs to this object and the
// block is shared.
Collider::Data& Collider::Required() const {
  if (!_data) throw InvalidOperation("there is no collider");
  return *_data;
}

ColliderKind Collider::Kind() const {
  return _data ? _data->shape.kind : ColliderKind::None;
}

Aabb Collider::LocalBounds() const {
  return _data ? _data->shape.LocalBounds() : Aabb();
}

// An empty collider gets the default: inertia one, volume 0.
MassDistribution Collider::MassProperties() const {
  if (!_data) return {};
  const ColliderShape& shape = _data->shape;
  if (shape.kind == ColliderKind::Capsule) return MassOfCapsule(shape);
  if (shape.kind == ColliderKind::Compound) return MassOfCompound(*shape.compound);
  if (shape.kind == ColliderKind::Sphere) {
    const float r = shape.radius;
    return {shape.center, Vec3::One() * (0.4f * r * r), 4.0f / 3 * kPi * r * r * r};
  }
  // A mesh has the mass of the box around it.
  const bool isBox = shape.kind == ColliderKind::Box;
  const Aabb bounds = shape.LocalBounds();
  // AsBox adds the bevel back to the core, so a box counts as if its edges were sharp. A flat mesh
  // of size (10, 0, 10) has no volume, but still the inertia (100, 200, 100) / 12.
  const Vec3 size = isBox ? AsBox().size : bounds.Size();
  const Vec3 inertia = TurnedInertia(isBox ? shape.rotation : Quat(), BoxInertia(size));
  return {isBox ? shape.center : bounds.Center(), inertia, size.x * size.y * size.z};
}

// Copies shape, filter and material into a new block. Mesh and compound data stay shared between
// both, which works because they are const.
Collider Collider::Clone() const {
  Collider clone;
  if (_data) clone._data = std::make_shared<Data>(*_data);
  return clone;
}

const CollisionFilter& Collider::Filter() const {
  return Required().filter;
}

const PhysicsMaterial& Collider::Material() const {
  return Required().material;
}

void Collider::SetFilter(const CollisionFilter& filter) {
  Required().filter = filter;
}

void Collider::SetMaterial(const PhysicsMaterial& material) {
  Required().material = material;
}

BoxGeometry Collider::AsBox() const {
  if (Kind() != ColliderKind::Box) throw InvalidOperation("the collider is no box");
  const ColliderShape& shape = _data->shape;
  // Reverses Box: a core of 0.5 with a skin of 0.5 gives a size of 2. The bevel is the clamped
  // one, not necessarily the one passed in.
  return {shape.center, (shape.halfSize + Vec3::One() * shape.radius) * 2, shape.rotation, shape.radius};
}

SphereGeometry Collider::AsSphere() const {
  if (Kind() != ColliderKind::Sphere) throw InvalidOperation("the collider is no sphere");
  return {_data->shape.center, _data->shape.radius};
}

CapsuleGeometry Collider::AsCapsule() const {
  if (Kind() != ColliderKind::Capsule) throw InvalidOperation("the collider is no capsule");
  return {_data->shape.center, _data->shape.halfSize, _data->shape.radius};
}

void Collider::SetCapsule(const CapsuleGeometry& capsule) {
  if (Kind() != ColliderKind::Capsule) throw InvalidOperation("the collider is no capsule");
  _data->shape.center = capsule.start;
  _data->shape.halfSize = capsule.end;
  _data->shape.radius = std::max(capsule.radius, 0.0f);
}

// The span points into the mesh data, so it is valid only while a collider still holds that data.
// The same goes for Indices and Parts.
std::span<const Vec3> Collider::Vertices() const {
  return Kind() == ColliderKind::Mesh ? std::span<const Vec3>(_data->mesh->vertices) : std::span<const Vec3>();
}

std::span<const uint32_t> Collider::Indices() const {
  return Kind() == ColliderKind::Mesh ? std::span<const uint32_t>(_data->mesh->indices) : std::span<const uint32_t>();
}

std::span<const Collider::Part> Collider::Parts() const {
  return Kind() == ColliderKind::Compound ? std::span<const Part>(_data->compound->parts) : std::span<const Part>();
}

const ColliderShape& Collider::Shape() const {
  return Required().shape;
}

Aabb ColliderShape::LocalBounds() const {
  return BoundsAt({});
}

Aabb ColliderShape::BoundsAt(const Pose& pose) const {
  const Vec3 skin = Vec3::One() * radius;
  if (kind == ColliderKind::Capsule) {
    const Vec3 a = TransformPoint(pose, center);
    const Vec3 b = TransformPoint(pose, halfSize);
    return {Min(a, b) - skin, Max(a, b) + skin};
  }
  if (kind == ColliderKind::Mesh) {
    // A tree without triangles is caught before its root is read; the bounds shrink to the
    // position.
    if (mesh->tree.IsEmpty()) return {pose.position, pose.position};
    return Turned({mesh->tree.Root().min, mesh->tree.Root().max}, pose);
  }
  if (kind == ColliderKind::Compound) return Turned(compound->bounds, pose);
  const Vec3 middle = TransformPoint(pose, center);
  // The skin is added after turning, since a ball reaches equally far in all directions. A sphere
  // has a core of size 0, so only its radius is left.
  const Vec3 reach = skin + TurnedReach(pose.rotation * rotation, halfSize);
  return {middle - reach, middle + reach};
}

}  // namespace engine
