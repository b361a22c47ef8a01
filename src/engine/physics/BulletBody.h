#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/physics/BodySet.h"
#include "engine/physics/BulletShape.h"

// Only for the source files of DynamicsSolver.h.
namespace engine {

// A body in the solver.
struct BulletBody {
  BulletBody(const CollisionBody& body, int bodyIndex);

  // Sets the pose at the start of the step. Kinematic bodies are set to the pose at its end.
  void Place(const CollisionBody& body, float seconds);

  // Whether this object can be reused for that body.
  bool Matches(const CollisionBody& body) const;
  bool IsDynamic() const { return mass.inverseMass > 0; }
  bool RaisesEvents() const {
    return material.response == CollisionResponse::CollideAndRaiseEvents ||
           material.response == CollisionResponse::Trigger;
  }

  static const BulletBody& Of(const btCollisionObject& object) {
    return *static_cast<const BulletBody*>(object.getUserPointer());
  }

  Entity entity;
  CollisionFilter filter;
  PhysicsMaterial material;
  Mass mass;
  ColliderShape shape;
  int index;  // in the collision world of the step
  BulletShape bulletShape;
  btRigidBody rigid;
};

std::unique_ptr<btTypedConstraint> MakeConstraint(const Joint& joint, BulletBody& a, BulletBody& b);

}  // namespace engine
