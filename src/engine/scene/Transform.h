#pragma once

#include "engine/math/Rotation.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {

enum class Space : uint8_t { Self, World };

// The position, rotation and scale of an object, relative to its parent. Every scene object has exactly one transform:
// its first component, which can't be disabled or removed. World values are calculated on demand.
//
// Derived classes place the object by other rules, such as rectangles in the user interface: they calculate a local
// position from their fields, and are notified when other code sets one.
class Transform : public Component {
 public:
  ENGINE_TYPE(Transform)

  Vec3 LocalPosition() const { return _position; }
  const Quat& LocalRotation() const { return _rotation; }
  Vec3 LocalScale() const { return _scale; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(const Quat& rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalPose(Vec3 position, const Quat& rotation);

  Vec3 Position() const { return WorldMatrix().columns[3].Xyz(); }
  Quat Rotation() const;
  Vec3 Scale() const;  // the lengths of the axes
  Pose WorldPose() const { return {Position(), Rotation()}; }
  void SetPosition(Vec3 position);
  void SetRotation(const Quat& rotation);
  void SetPose(Vec3 position, const Quat& rotation);
  void SetPose(const Pose& pose) { SetPose(pose.position, pose.rotation); }

  // In degrees; each returned angle is in [0, 360).
  Vec3 EulerDegrees() const { return EulerAngles(Rotation()); }
  // Rotates by yaw(y) * pitch(x) * roll(z) about the object's own axes, or about those of the world.
  void Turn(Vec3 degrees, Space space = Space::Self);

  // Directions in world space with length 1.
  Vec3 Right() const { return RightOf(Rotation()); }
  Vec3 Up() const { return UpOf(Rotation()); }
  Vec3 Forward() const { return ForwardOf(Rotation()); }

  // Convert from the object's local space to world space and back. Directions are only rotated, not moved or scaled.
  Vec3 ToWorld(Vec3 point) const;
  Vec3 ToLocal(Vec3 point) const;
  Vec3 DirectionToWorld(Vec3 direction) const { return Rotate(Rotation(), direction); }
  Vec3 DirectionToLocal(Vec3 direction) const { return Rotate(Inverse(Rotation()), direction); }

  const Mat4& WorldMatrix() const {
    if (_checkedAt != _changes) Refresh();
    return _world;
  }

  // Increases with every change of any transform: callers can compare it instead of checking all transforms.
  static uint64_t Changes() { return _changes; }
  // Increases when the position, rotation, scale or size of an object directly below changes relative to this one.
  uint32_t ChildChanges() const { return _childChanges; }

  void OnFieldsSet() override;
  void OnAnimated() override;

 protected:
  // Called when one of the functions above has set the position.
  virtual void OnPlaced() {}
  // Called when the object has a new parent. With `keepWorld` its pose in the world hasn't changed.
  virtual void OnReparented(bool keepWorld) { static_cast<void>(keepWorld); }
  // For derived classes: moves the object without calling OnPlaced.
  void PutAt(Vec3 localPosition);

 private:
  friend class SceneObject;

  void Refresh() const;
  void MarkStale();
  void MoveTo(Transform* parent, bool keepWorld);

  // Counts the changes of all transforms. A matrix that was checked since the last change is valid.
  static inline uint64_t _changes = 1;

  Transform* _parent = nullptr;
  uint32_t _childChanges = 0;
  mutable uint64_t _checkedAt = 0;
  mutable uint32_t _version = 0;        // the version of the matrix
  mutable uint32_t _parentVersion = 0;  // the version of the parent's matrix from which this one was calculated
  mutable bool _isStale = true;         // the local pose has changed since the last calculation
  Vec3 _position;
  Quat _rotation;
  Vec3 _scale = Vec3::One();
  mutable Mat4 _world;
};

}  // namespace engine
