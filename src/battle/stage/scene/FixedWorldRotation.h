#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Keeps the rotation of its object in world space, however its parents turn.
class FixedWorldRotation final : public engine::Component {
 public:
  ENGINE_TYPE(FixedWorldRotation)

  void OnStart() override;
  void OnLateUpdate() override;

 private:
  engine::Vec3 _worldRotationEuler;  // degrees
  engine::Quat _worldRotation;
};

// Marks an object for tools that edit the content.
class FlatHierarchyTag final : public engine::Component {
 public:
  ENGINE_TYPE(FlatHierarchyTag)
};

}  // namespace battle
