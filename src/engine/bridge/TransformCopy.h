#pragma once

#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Transform.h"

// Entities and scene objects that move together. The entity has a component Ref<Transform> for its scene object, and
// one of these tags for the direction, which may be exchanged at any time. Scales aren't copied. Does nothing when the
// object is destroyed.
namespace engine {

// The entity follows the object: copies the pose to WorldMatrix and, for an entity without parent, to Position and
// Rotation. Bodies are moved before the physics step begins.
struct CopyFromObject {};
// The object follows the entity.
struct CopyToObject {};

class CopyFromObjectSystem final : public System {
 public:
  ENGINE_TYPE(CopyFromObjectSystem)
  static void Place(SystemPlace& p) { p.In("TransformGroup").Before("TransformSystem"); }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  EntityQuery _followers;
};

class CopyToObjectSystem final : public System {
 public:
  ENGINE_TYPE(CopyToObjectSystem)
  static void Place(SystemPlace& p) { p.In("TransformGroup").After("TransformSystem"); }

 private:
  void OnCreate() override;
  void OnUpdate() override;

  EntityQuery _leaders;
};

}  // namespace engine
