/*
 * Saves and loads the physics components of a world file. The Write functions and ColliderReader
 * go through the same fields in the same order, so a change to one needs the same change in the
 * other. A collider is a kind byte, filter, material and shape, and compounds repeat this for each
 * part. The reader mostly reads on after a bad value and just remembers it in `_isGood`, which is
 * checked before any shape is made.
 */
#include "engine/physics/BodyFile.h"

#include <cmath>
#include <optional>

#include "engine/entity/WorldFile.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/Collider.h"

namespace engine {
namespace {

// The outermost collider has depth 0, so compounds may be at depths 0 to 3, and the parts at depth
// 4 must be simple shapes. This bounds the recursion when reading.
constexpr int kDeepestCompound = 4;

void Write(ByteWriter& w, Vec3 v) {
  w.F32(v.x);
  w.F32(v.y);
  w.F32(v.z);
}

void Write(ByteWriter& w, const Quat& q) {
  Write(w, Vec3{q.x, q.y, q.z});
  w.F32(q.w);
}

void Write(ByteWriter& w, const Collider& collider) {
  w.U8(static_cast<uint8_t>(collider.Kind()));
  // An empty collider is only its kind byte, and Read stops at the same place.
  if (!collider) return;
  const CollisionFilter& filter = collider.Filter();
  w.U32(filter.belongsTo);
  w.U32(filter.collidesWith);
  w.I32(filter.group);
  const PhysicsMaterial& material = collider.Material();
  w.F32(material.friction);
  w.F32(material.restitution);
  w.U8(static_cast<uint8_t>(material.frictionRule));
  w.U8(static_cast<uint8_t>(material.restitutionRule));
  w.U8(static_cast<uint8_t>(material.response));
  w.U8(material.tags);

  switch (collider.Kind()) {
    case ColliderKind::None:
      return;
    case ColliderKind::Box: {
      const BoxGeometry box = collider.AsBox();
      Write(w, box.center);
      Write(w, box.size);
      Write(w, box.rotation);
      return w.F32(box.bevel);
    }
    case ColliderKind::Sphere:
      Write(w, collider.AsSphere().center);
      return w.F32(collider.AsSphere().radius);
    case ColliderKind::Capsule: {
      const CapsuleGeometry capsule = collider.AsCapsule();
      Write(w, capsule.start);
      Write(w, capsule.end);
      return w.F32(capsule.radius);
    }
    case ColliderKind::Mesh:
      // The counts come before their elements, so that the reader can compare them with the bytes
      // left. The vertices come before the indices, which are checked against them.
      w.VarInt(collider.Vertices().size());
      for (const Vec3 vertex : collider.Vertices()) Write(w, vertex);
      w.VarInt(collider.Indices().size());
      for (const uint32_t index : collider.Indices()) w.U32(index);
      return;
    case ColliderKind::Compound:
      w.VarInt(collider.Parts().size());
      for (const Collider::Part& part : collider.Parts()) {
        Write(w, part.pose.position);
        Write(w, part.pose.rotation);
        // Each part is written in full, with its own filter and material, and can be a compound
        // itself.
        Write(w, part.collider);
      }
      return;
  }
}

// Reads colliders and checks all values: the file may come from anywhere.
class ColliderReader {
 public:
  explicit ColliderReader(ByteReader& reader) : _r(reader) {}

  // Returns nullopt for damaged data, but an empty Collider for the kind None, which is valid.
  // Callers have to tell the two apart.
  std::optional<Collider> Read(int depth = 0) {
    const uint8_t kind = _r.U8();
    if (kind == static_cast<uint8_t>(ColliderKind::None)) return Collider();
    CollisionFilter filter;
    filter.belongsTo = _r.U32();
    filter.collidesWith = _r.U32();
    filter.group = _r.I32();
    PhysicsMaterial material;
    material.friction = Number();
    material.restitution = Number();
    // The argument is the highest value accepted. An enumerator added beyond it would be refused
    // until it is named here.
    material.frictionRule = Choice(CombineRule::ArithmeticMean);
    material.restitutionRule = Choice(CombineRule::ArithmeticMean);
    material.response = Choice(CollisionResponse::None);
    material.tags = _r.U8();

    Collider collider;
    // An unknown kind ends in the default case, where the collider stays empty and the result is
    // nullopt.
    switch (static_cast<ColliderKind>(kind)) {
      case ColliderKind::Box: {
        BoxGeometry box;
        box.center = Vector();
        box.size = Vector();
        box.rotation = Rotation();
        box.bevel = Number();
        if (IsGood()) collider = Collider::Box(box, filter, material);
        break;
      }
      case ColliderKind::Sphere: {
        SphereGeometry sphere;
        sphere.center = Vector();
        sphere.radius = Number();
        if (IsGood()) collider = Collider::Sphere(sphere, filter, material);
        break;
      }
      case ColliderKind::Capsule: {
        CapsuleGeometry capsule;
        capsule.start = Vector();
        capsule.end = Vector();
        capsule.radius = Number();
        if (IsGood()) collider = Collider::Capsule(capsule, filter, material);
        break;
      }
      case ColliderKind::Mesh:
        collider = Mesh(filter, material);
        break;
      case ColliderKind::Compound:
        collider = Compound(filter, depth);
        // Collider::Compound takes no material, so the one read above is set afterwards.
        if (collider) collider.SetMaterial(material);
        break;
      default:
        break;
    }
    // A shape that came out empty is a failure too, even if all its numbers were good.
    return IsGood() && collider ? std::optional(collider) : std::nullopt;
  }

 private:
  bool IsGood() const { return _isGood && !_r.Failed(); }

  float Number() {
    const float value = _r.F32();
    // With &= a single bad value counts for the whole collider, since later good ones can't set it
    // back to true.
    _isGood &= std::isfinite(value);
    return value;
  }
  Vec3 Vector() {
    const float x = Number(), y = Number();
    return {x, y, Number()};
  }
  Quat Rotation() {
    const Vec3 v = Vector();
    return {v.x, v.y, v.z, Number()};
  }
  template <class E>
  E Choice(E last) {
    const uint8_t value = _r.U8();
    _isGood &= value <= static_cast<uint8_t>(last);
    return static_cast<E>(value);
  }
  // Reads the number of elements that take at least `bytes` each. The reading fails when there is no room for so many.
  size_t Count(size_t bytes) {
    const uint64_t count = _r.VarInt();
    // This keeps a damaged count from causing a huge allocation: with 24 bytes left there is room
    // for 2 vertices of 12 bytes. Dividing can't overflow, as count * bytes could. After a failure
    // the count is 0, so the callers' loops don't run.
    _isGood &= count <= _r.Left() / bytes;
    return IsGood() ? static_cast<size_t>(count) : 0;
  }

  Collider Mesh(const CollisionFilter& filter, const PhysicsMaterial& material) {
    std::vector<Vec3> vertices(Count(sizeof(Vec3)));
    for (Vec3& vertex : vertices) vertex = Vector();
    std::vector<uint32_t> indices(Count(sizeof(uint32_t)));
    for (uint32_t& index : indices) {
      index = _r.U32();
      // Each index must name one of the vertices read above.
      _isGood &= index < vertices.size();
    }
    _isGood &= indices.size() % 3 == 0;
    return IsGood() ? Collider::Mesh(std::move(vertices), std::move(indices), filter, material) : Collider();
  }

  Collider Compound(const CollisionFilter& filter, int depth) {
    // Checked before Count, which then returns 0, so a compound that is too deep reads no parts
    // and goes no deeper.
    _isGood &= depth < kDeepestCompound;
    // The smallest part is a pose and an empty collider, which is the one byte added here.
    std::vector<Collider::Part> parts(Count(sizeof(Vec3) + sizeof(Quat) + 1));
    for (Collider::Part& part : parts) {
      part.pose.position = Vector();
      part.pose.rotation = Rotation();
      const std::optional<Collider> collider = Read(depth + 1);
      // A bad part ends the whole compound at once. The empty result makes the outer Read return
      // nullopt, and so on up to the first call.
      if (!collider) return {};
      part.collider = *collider;
    }
    return IsGood() ? Collider::Compound(parts, filter) : Collider();
  }

  ByteReader& _r;
  bool _isGood = true;
};

}  // namespace

// InPhysics has no data, so it needs no functions to write and read it.
void AddPhysicsFileTypes(WorldFile& file) {
  file.Add<InPhysics>("InPhysics");
  file.Add<Collider>(
      "Collider", [](ByteWriter& w, const Collider& collider) { Write(w, collider); },
      [](ByteReader& r, Collider& collider) {
        // A new reader for each collider starts with `_isGood` true. The component changes only
        // after everything was read well, and false reports the damage.
        std::optional<Collider> read = ColliderReader(r).Read();
        if (read) collider = std::move(*read);
        return read.has_value();
      });
}

}  // namespace engine
