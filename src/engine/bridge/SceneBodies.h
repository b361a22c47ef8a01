#pragma once

#include "engine/physics/Bodies.h"
#include "engine/scene/SceneObject.h"

// Components for objects that physics moves.
namespace engine {

// Gives the body of the object's PhysicsShape a mass, so that it moves. Its entity has no parent: physics moves it.
class PhysicsBody final : public Component {
 public:
  ENGINE_TYPE(PhysicsBody)
  void Convert(ConvertContext& context) override;

 private:
  float _mass = 1;  // in kilograms
};

// Connects two bodies with a joint at the position of its object; see Joint.
class PhysicsJoint final : public Component {
 public:
  ENGINE_TYPE(PhysicsJoint)
  void Convert(ConvertContext& context) override;

 private:
  Ref<SceneObject> _bodyA, _bodyB;
  Joint _settings;  // all other values of the joint
};

}  // namespace engine
