#pragma once

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"

// The components for the places of entities. An entity may lack any of them. An all-zero rotation means no rotation.
namespace engine {

class World;

// In metres, relative to the parent, if there is one.
struct Position {
  ENGINE_RECORD(Position)
  Vec3 value;
};
struct Rotation {
  ENGINE_RECORD(Rotation)
  Quat value;
};
struct Scale {
  ENGINE_RECORD(Scale)
  float value = 1;
};
// When the parent is destroyed, the child keeps its current place in the world, and loses this component.
struct Parent {
  ENGINE_RECORD(Parent)
  Entity value;
};
// Calculated in each transform group from the components above. A value set by other code is valid until then.
struct WorldMatrix {
  Mat4 value;
};

// The poses of scene objects that entities follow. Implemented by the bridge to scenes.
class IFollowedPoses {
 public:
  virtual ~IFollowedPoses() = default;
  // False when the entity follows no object, or a destroyed one.
  virtual bool Find(Entity entity, Pose& pose) const = 0;
};

// The current pose in the world: of the scene object that the entity follows; otherwise from the entity's matrix if it
// has a parent; otherwise its own position and rotation.
Pose PoseOf(const World& world, Entity entity);

// Calculates the world matrices, parents before children. In the transform group, systems that copy poses from scene
// objects run before it, and those that copy poses to scene objects run after it.
class TransformSystem final : public System {
 public:
  ENGINE_TYPE(TransformSystem)
  static void Place(SystemPlace& p) { p.In("TransformGroup"); }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void LeaveParent(Entity child);
  Mat4 MatrixOf(Entity entity, int depth = 0);

  EntityQuery _children, _placed;
  std::vector<uint32_t> _passes;  // by entity number: the pass in which the matrix was calculated
  uint32_t _pass = 0;
};

}  // namespace engine
