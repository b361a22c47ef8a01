#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/physics/BodySet.h"
#include "engine/physics/BulletShape.h"

// For the sources of DynamicsSolver.h only.
namespace engine {

// A body as long as the solver holds it.
struct BulletBody {
  BulletBody(const CollisionBody& body, int bodyIndex);

  // Puts it where the step begins. Kinematic bodies go on to where their velocity carries them.
  void Place(const CollisionBody& body, float seconds);

  // Whether it can still stand for that body.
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
