#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

// Two bodies that touched in the last step, at least one of which raises events.
struct CollisionEvent {
  Entity entityA, entityB;
  int bodyA = 0, bodyB = 0;  // in the collision world that the step began with; A has the lower index
  Vec3 normal;               // of B's surface, towards A
  float impulse = 0;         // 0 of triggers
};

// Moves dynamic bodies. It holds only them and what they can touch.
class DynamicsSolver {
 public:
  struct Handling {
    float gravityFactor = 1;
    Damping damping;
  };
  struct PlacedJoint {
    Entity entity;
    Joint joint;

    friend bool operator==(const PlacedJoint&, const PlacedJoint&) = default;
  };
  struct MovedBody {
    int index = 0;
    Pose pose;
    Velocity velocity;
  };

  DynamicsSolver();
  ~DynamicsSolver();

  // `handling` by the index of the moving body; joints in order of creation.
  void Step(const CollisionWorld& world, std::span<const Handling> handling, std::span<const PlacedJoint> joints,
            Vec3 gravity, int iterations, float seconds);

  // Of the last step.
  std::span<const MovedBody> Moved() const { return _moved; }
  std::span<const CollisionEvent> Events() const { return _events; }

 private:
  class Simulation;

  std::unique_ptr<Simulation> _simulation;
  std::vector<MovedBody> _moved;
  std::vector<CollisionEvent> _events;
};

}  // namespace engine
