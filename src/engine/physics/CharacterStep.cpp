#include "engine/physics/CharacterStep.h"

#include <algorithm>
#include <array>
#include <span>
#include <tuple>

#include "engine/base/DetMath.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"

namespace engine {
namespace {

constexpr float kUpright = 0.01f;  // upward part of a surface's normal: below this, the surface is a wall and no ground
// In m/s. A character that slides along a body approaches it a little by rounding; if that counted, the body would hold
// the character.
constexpr float kSliding = 1e-3f;

Vec3 BodyVelocityAt(const CollisionWorld& world, const CollisionHit& hit) {
  const CollisionBody& body = world.Body(hit.body);
  return VelocityAt(body.velocity, body.mass, body.pose, hit.position);
}

std::tuple<float, int, uint32_t> PlaceOf(const CollisionHit& hit) {
  return {hit.fraction, hit.body, hit.colliderKey};
}

// Finds the flattest ground of all hits, whatever order they come in.
class FlattestGround final : public HitCollector {
 public:
  FlattestGround(Entity self, Vec3 up) : _self(self), _up(up) {}

  bool AddHit(const CollisionHit& hit) override {
    const float flatness = Dot(hit.normal, _up);
    if (hit.entity == _self || flatness < kUpright || flatness < this->flatness) return false;
    if (flatness == this->flatness && PlaceOf(closest) < PlaceOf(hit)) return false;
    this->flatness = flatness;
    closest = hit;
    return true;
  }

  float flatness = 0;

 private:
  Entity _self;
  Vec3 _up;
};

// Keeps the deepest overlaps, deepest first.
class Overlaps final : public HitCollector {
 public:
  explicit Overlaps(Entity self) : _self(self) {}

  bool AddHit(const CollisionHit& hit) override {
    if (hit.entity == _self) return false;
    const auto end = _hits.begin() + count;
    const auto place =
        std::find_if(_hits.begin(), end, [&](const CollisionHit& h) { return PlaceOf(hit) < PlaceOf(h); });
    if (place == _hits.end()) return false;
    count = std::min(count + 1, static_cast<int>(_hits.size()));
    std::move_backward(place, _hits.begin() + count - 1, _hits.begin() + count);
    *place = hit;
    return true;
  }
  std::span<const CollisionHit> Hits() const { return {_hits.data(), static_cast<size_t>(count)}; }

 private:
  std::array<CollisionHit, 8> _hits;
  Entity _self;
};

// Finds the first body that the character runs into. Ignores bodies that the character slides along, or that give way
// as fast as it comes.
class Obstacle final : public HitCollector {
 public:
  Obstacle(const CollisionWorld& world, Entity self, Vec3 velocity) : _world(world), _self(self), _velocity(velocity) {}

  bool AddHit(const CollisionHit& hit) override {
    if (hit.entity == _self || Dot(_velocity - BodyVelocityAt(_world, hit), hit.normal) >= -kSliding) return false;
    return Accept(hit);
  }

 private:
  const CollisionWorld& _world;
  Entity _self;
  Vec3 _velocity;
};

// Surfaces that the velocity must not lead into. Each moves with its body.
class Planes {
 public:
  void Add(Vec3 normal, Vec3 velocity) {
    const Plane plane{normal, Dot(velocity, normal)};
    for (int i = 0; i < _count; ++i) {
      if (Dot(_planes[i].normal, normal) > kSame) {
        _planes[i] = plane;
        return;
      }
    }
    if (_count < kMax) _planes[_count++] = plane;
  }

  // Returns the allowed velocity nearest to the wanted one: along one plane, else along the crease between two, else
  // none.
  Vec3 Allowed(Vec3 wanted) const {
    if (IsAllowed(wanted)) return wanted;
    for (int i = 0; i < _count; ++i) {
      const Vec3 along = wanted + _planes[i].normal * Missing(i, wanted);
      if (IsAllowed(along)) return along;
    }
    for (int i = 0; i < _count; ++i) {
      for (int j = i + 1; j < _count; ++j) {
        const float both = Dot(_planes[i].normal, _planes[j].normal);
        const float square = 1 - both * both;
        if (square < 1e-6f) continue;  // parallel planes
        const float a = Missing(i, wanted);
        const float b = Missing(j, wanted);
        const Vec3 along =
            wanted + _planes[i].normal * ((a - both * b) / square) + _planes[j].normal * ((b - both * a) / square);
        if (IsAllowed(along)) return along;
      }
    }
    return {};
  }

 private:
  struct Plane {
    Vec3 normal;
    float speed = 0;  // along the normal
  };
  static constexpr int kMax = 16;
  static constexpr float kSame = 0.9999f;

  float Missing(int plane, Vec3 velocity) const { return _planes[plane].speed - Dot(velocity, _planes[plane].normal); }
  bool IsAllowed(Vec3 velocity) const {
    for (int i = 0; i < _count; ++i)
      if (Missing(i, velocity) > kSliding) return false;
    return true;
  }

  Plane _planes[kMax];
  int _count = 0;
};

void LeaveOverlaps(const CharacterStep::Input& input, const Collider& collider, Pose& pose) {
  Overlaps overlaps(input.self);
  input.world.Distance(collider, pose, input.skinWidth - GlideSlack(input.skinWidth), overlaps);
  Vec3 moved;
  for (const CollisionHit& hit : overlaps.Hits()) {
    const float depth = input.skinWidth - hit.fraction - Dot(moved, hit.normal);
    if (depth > 0) moved += hit.normal * (depth * input.tau);
  }
  pose.position += moved;
}

// Adds the impulse that ends the approach of character and body, as if they were two free masses.
void Push(const CharacterStep::Input& input, float mass, const CollisionHit& hit, Vec3 velocity,
          std::vector<CharacterImpulse>& impulses) {
  const CollisionBody& body = input.world.Body(hit.body);
  Velocity answer;  // the body's, to an impulse of 1
  ApplyImpulse(answer, body.mass, body.pose, -hit.normal, hit.position);
  const float yielding = -Dot(VelocityAt(answer, body.mass, body.pose, hit.position), hit.normal);
  const float approach = -Dot(velocity - BodyVelocityAt(input.world, hit), hit.normal);
  const float impulse = approach / (1 / mass + yielding) * input.damping;
  impulses.push_back({hit.entity, -hit.normal * impulse, hit.position});
}

}  // namespace

CharacterSupport CharacterStep::CheckSupport(const Collider& collider, const Input& input, const Pose& pose) {
  FlattestGround ground(input.self, input.up);
  // A standing character keeps the skin's width above the ground: that has to be in reach, whatever the tolerance.
  const float reach = std::max(input.contactTolerance, 2 * input.skinWidth);
  if (!input.world.Distance(collider, pose, reach, ground)) return {};
  const bool walkable = ground.flatness >= det::Cos(input.maxSlope);
  return {walkable ? GroundSupport::Supported : GroundSupport::Sliding, ground.closest.normal,
          BodyVelocityAt(input.world, ground.closest)};
}

void CharacterStep::Move(const Input& input, float mass, bool pushes, const Collider& collider, Pose& pose,
                         Vec3& velocity, std::vector<CharacterImpulse>& impulses) {
  LeaveOverlaps(input, collider, pose);

  const float flattestWall = det::Cos(input.maxSlope);
  const Vec3 wanted = velocity;
  float left = input.seconds;
  Planes planes;
  for (int i = 0; i < input.maxIterations && left > 0; ++i) {
    const Vec3 way = velocity * left;
    Obstacle obstacle(input.world, input.self, velocity);
    if (!input.world.GlideCollider(collider, pose, way, input.skinWidth, obstacle)) {
      pose.position += way;
      break;
    }
    const CollisionHit& hit = obstacle.closest;
    pose.position += way * hit.fraction;
    left *= 1 - hit.fraction;
    if (pushes && input.world.Body(hit.body).IsDynamic()) Push(input, mass, hit, velocity, impulses);

    const Vec3 surface = BodyVelocityAt(input.world, hit);
    const float flatness = Dot(hit.normal, input.up);
    const Vec3 along = velocity - hit.normal * Dot(velocity - surface, hit.normal);
    const bool climbs = flatness > 0 && flatness < flattestWall && Dot(along, input.up) > 0;
    planes.Add(climbs ? Normalize(hit.normal - input.up * flatness) : hit.normal, surface);
    velocity = planes.Allowed(wanted);
  }

  const float speed = Length(velocity);
  if (speed > input.maxSpeed) velocity *= input.maxSpeed / speed;
}

}  // namespace engine
