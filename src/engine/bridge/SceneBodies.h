#pragma once

#include "engine/physics/Bodies.h"
#include "engine/scene/SceneObject.h"

// Templates of things that physics moves.
namespace engine {

// Gives the body of its PhysicsShape a weight, so that it moves. It leaves its parent: physics alone places it.
class PhysicsBody final : public Component {
 public:
  ENGINE_TYPE(PhysicsBody)
  void Convert(ConvertContext& context) override;

 private:
  float _mass = 1;  // kilograms
};

// Ties two bodies together. Its object stands where they meet; see Joint.
class PhysicsJoint final : public Component {
 public:
  ENGINE_TYPE(PhysicsJoint)
  void Convert(ConvertContext& context) override;

 private:
  Ref<SceneObject> _bodyA, _bodyB;
  Joint _settings;  // the rest of it
};

}  // namespace engine
