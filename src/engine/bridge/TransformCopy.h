#pragma once

#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Transform.h"

// Entities and scene objects that move together. An entity names its scene object by a component Ref<Transform>; one of
// these tags beside it says who leads, and may be exchanged at any time. Scales are left alone; while the object is
// gone, nothing is copied.
namespace engine {

// The entity goes where the object is: its WorldMatrix and, without a parent, its Position and Rotation. As a body, it
// is there already when the physics step begins.
struct CopyFromObject {};
// The object goes where the entity is.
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
