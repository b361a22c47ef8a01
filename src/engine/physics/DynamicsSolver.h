#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/physics/CollisionWorld.h"

namespace engine {

// Two bodies that have touched in the last step. At least one of them raises events.
struct CollisionEvent {
  Entity entityA, entityB;
  int bodyA = 0, bodyB = 0;  // indices in the collision world at the start of the step; A has the lower index
  Vec3 normal;               // of B's surface, towards A
  float impulse = 0;         // 0 for triggers
};

// Moves dynamic bodies. Only contains these and the bodies that they can touch.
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

  // `handling` has an entry for each moving body; the joints are in the order of creation.
  void Step(const CollisionWorld& world, std::span<const Handling> handling, std::span<const PlacedJoint> joints,
            Vec3 gravity, int iterations, float seconds);

  // The results of the last step.
  std::span<const MovedBody> Moved() const { return _moved; }
  std::span<const CollisionEvent> Events() const { return _events; }

 private:
  class Simulation;

  std::unique_ptr<Simulation> _simulation;
  std::vector<MovedBody> _moved;
  std::vector<CollisionEvent> _events;
};

}  // namespace engine
