#pragma once

#include "engine/entity/Entity.h"
#include "engine/entity/SystemGroup.h"
#include "engine/math/Types.h"

// Where entities are. An entity may lack any of these components. An all-zero rotation counts as none.
namespace engine {

class World;

// In metres and inside the parent, if there is one.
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
// When the parent is gone, the child keeps its last place in the world as its own and loses this component.
struct Parent {
  ENGINE_RECORD(Parent)
  Entity value;
};
// Made anew in each transform group from the ones above. What is written directly counts until then.
struct WorldMatrix {
  Mat4 value;
};

// Filled by the bridge to scenes: the poses of scene objects that entities follow.
class IFollowedPoses {
 public:
  virtual ~IFollowedPoses() = default;
  // False when it follows none, or one that is gone.
  virtual bool Find(Entity entity, Pose& pose) const = 0;
};

// In the world, now: that of the scene object that it follows; else of its matrix when it has a parent; else its own
// position and rotation.
Pose PoseOf(const World& world, Entity entity);

// Writes the matrices, parents before children. What reads poses from scene objects runs before it in the transform
// group, what writes them there after it.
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
  std::vector<uint32_t> _passes;  // by entity number: when its matrix was written
  uint32_t _pass = 0;
};

}  // namespace engine
