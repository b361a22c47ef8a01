#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Types.h"
#include "engine/physics/CollisionFilter.h"

namespace engine {

struct ColliderShape;

enum class ColliderKind : uint8_t { None, Box, Sphere, Capsule, Mesh, Compound };

// How the values of two touching bodies are combined. If their rules differ, the later one in this list is used.
enum class CombineRule : uint8_t { GeometricMean, Minimum, Maximum, ArithmeticMean };
void Describe(TypeBuilder<CombineRule>& t);

// The effect of two touching bodies in the physics step. Queries of a collision world only use filters.
enum class CollisionResponse : uint8_t {
  Collide,
  CollideAndRaiseEvents,
  Trigger,  // raises events, but doesn't stop other bodies
  None
};
void Describe(TypeBuilder<CollisionResponse>& t);

struct PhysicsMaterial {
  ENGINE_RECORD(PhysicsMaterial)
  float friction = 0.5f;
  float restitution = 0;
  CombineRule frictionRule = CombineRule::GeometricMean;
  CombineRule restitutionRule = CombineRule::Maximum;
  CollisionResponse response = CollisionResponse::Collide;
  uint8_t tags = 0;  // free for use by the game

  friend constexpr bool operator==(const PhysicsMaterial&, const PhysicsMaterial&) = default;
};

// The centre and the inertia of a body with a mass of 1 kg.
struct MassDistribution {
  Vec3 center;
  Vec3 inertia = Vec3::One();  // about the centre, along the collider's axes
  float volume = 0;
};

struct BoxGeometry {
  Vec3 center;
  Vec3 size = Vec3::One();  // including the bevel
  Quat rotation;
  float bevel = 0;  // the radius of the edges
};
struct SphereGeometry {
  Vec3 center;
  float radius = 0.5f;
};
struct CapsuleGeometry {
  Vec3 start, end;  // the centres of both half spheres
  float radius = 0.5f;
};

// A shape with material and filter: the component that makes an entity solid. Copies share one collider, so a change
// affects all of them; use Clone for colliders from a template. Queries with a collider see a change at once, the
// collision world from its next build on.
class Collider {
 public:
  struct Part;

  Collider() = default;  // no shape: touches nothing

  static Collider Box(const BoxGeometry& box, const CollisionFilter& filter = {}, const PhysicsMaterial& material = {});
  static Collider Sphere(const SphereGeometry& sphere, const CollisionFilter& filter = {},
                         const PhysicsMaterial& material = {});
  static Collider Capsule(const CapsuleGeometry& capsule, const CollisionFilter& filter = {},
                          const PhysicsMaterial& material = {});
  // Three indices form a triangle, solid on both sides. Throws for an index without a vertex.
  static Collider Mesh(std::vector<Vec3> vertices, std::vector<uint32_t> indices, const CollisionFilter& filter = {},
                       const PhysicsMaterial& material = {});
  // The parts keep their materials; the filter is for the whole. Later changes of the given colliders have no effect.
  static Collider Compound(std::span<const Part> parts, const CollisionFilter& filter = {});

  explicit operator bool() const { return _data != nullptr; }
  ColliderKind Kind() const;
  Aabb LocalBounds() const;
  MassDistribution MassProperties() const;
  Collider Clone() const;

  const CollisionFilter& Filter() const;
  const PhysicsMaterial& Material() const;
  void SetFilter(const CollisionFilter& filter);
  void SetMaterial(const PhysicsMaterial& material);

  // These functions throw for a collider of another kind.
  BoxGeometry AsBox() const;
  SphereGeometry AsSphere() const;
  CapsuleGeometry AsCapsule() const;
  void SetCapsule(const CapsuleGeometry& capsule);
  // The triangles of a mesh. Empty for other kinds.
  std::span<const Vec3> Vertices() const;
  std::span<const uint32_t> Indices() const;
  // The parts of a compound. Empty for other kinds.
  std::span<const Part> Parts() const;

  const ColliderShape& Shape() const;  // for the physics layer

  // Whether both are the same object; two equal colliders are different.
  friend bool operator==(const Collider&, const Collider&) = default;

 private:
  struct Data;

  static Collider Make(const ColliderShape& shape, const CollisionFilter& filter, const PhysicsMaterial& material);
  Data& Required() const;

  std::shared_ptr<Data> _data;
};

struct Collider::Part {
  Collider collider;
  Pose pose;
};

}  // namespace engine
