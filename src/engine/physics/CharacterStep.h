#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

enum class GroundSupport : uint8_t {
  Unsupported = 0,
  Sliding = 1,  // only ground steeper than the character can walk
  Supported = 2
};

struct CharacterSupport {
  GroundSupport state = GroundSupport::Unsupported;
  Vec3 normal;    // of the flattest ground
  Vec3 velocity;  // of that ground below the character
};

// A push that the character gives to a dynamic body. The caller applies it, see ApplyImpulse.
struct CharacterImpulse {
  Entity entity;
  Vec3 impulse;
  Vec3 point;
};

// Moves a character for one tick: it slides along what it meets, keeps a gap to everything, walks up what isn't too
// steep and rides on what moves. Equal input gives equal bits, so client and server can play the same tick.
class CharacterStep {
 public:
  struct Input {
    const CollisionWorld& world;
    Entity self;  // is never hit
    float seconds = 0;
    Vec3 up = Vec3::Up();
    int maxIterations = 10;
    float tau = 0.4f;      // the share of an overlap that one step takes away
    float damping = 0.9f;  // of pushes
    float skinWidth = 0.02f;
    float contactTolerance = 0.1f;  // ground as near as this supports
    float maxSlope = 0.785398f;     // radians
    float maxSpeed = 10;
  };

  static CharacterSupport CheckSupport(const Collider& collider, const Input& input, const Pose& pose);

  // `pushes`: whether dynamic bodies get impulses, which are appended.
  static void Move(const Input& input, float mass, bool pushes, const Collider& collider, Pose& pose, Vec3& velocity,
                   std::vector<CharacterImpulse>& impulses);
};

}  // namespace engine
