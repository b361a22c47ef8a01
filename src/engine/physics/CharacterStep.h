#pragma once

#include <cstdint>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

enum class GroundSupport : uint8_t {
  Unsupported = 0,
  Sliding = 1,  // the ground is too steep for the character
  Supported = 2
};

struct CharacterSupport {
  GroundSupport state = GroundSupport::Unsupported;
  Vec3 normal;    // of the flattest ground
  Vec3 velocity;  // of that ground at the character's position
};

// The impulse that the character gives to a dynamic body. The caller has to apply it, see ApplyImpulse.
struct CharacterImpulse {
  Entity entity;
  Vec3 impulse;
  Vec3 point;
};

// Moves a character for one tick: it slides along obstacles, keeps a gap to them, walks up slopes and is carried by
// moving ground. Equal input gives exactly equal results, so that client and server can run the same tick.
class CharacterStep {
 public:
  struct Input {
    const CollisionWorld& world;
    Entity self;  // ignored in all queries
    float seconds = 0;
    Vec3 up = Vec3::Up();
    int maxIterations = 10;
    float tau = 0.4f;      // the fraction of an overlap that one step removes
    float damping = 0.9f;  // for impulses on other bodies
    float skinWidth = 0.02f;
    float contactTolerance = 0.1f;  // ground within this distance supports the character
    float maxSlope = 0.785398f;     // in radians
    float maxSpeed = 10;
  };

  static CharacterSupport CheckSupport(const Collider& collider, const Input& input, const Pose& pose);

  // If `pushes` is set, appends the impulses for dynamic bodies.
  static void Move(const Input& input, float mass, bool pushes, const Collider& collider, Pose& pose, Vec3& velocity,
                   std::vector<CharacterImpulse>& impulses);
};

}  // namespace engine
