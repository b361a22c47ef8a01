#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Keeps its object turned as it is told, whatever its parents do.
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
