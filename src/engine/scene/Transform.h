#pragma once

#include "engine/math/Rotation.h"
#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace engine {

enum class Space : uint8_t { Self, World };

// Where an object is: position, rotation and scale within its parent. Every scene object has exactly one, its first
// component, which is never disabled and can't be removed. World values are worked out when asked for.
//
// Classes derived from it place the object by rules of their own (rectangles in the user interface): they turn their
// fields into a local position, and are told when others set one.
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
  Vec3 Scale() const;  // the length of the axes
  Pose WorldPose() const { return {Position(), Rotation()}; }
  void SetPosition(Vec3 position);
  void SetRotation(const Quat& rotation);
  void SetPose(Vec3 position, const Quat& rotation);
  void SetPose(const Pose& pose) { SetPose(pose.position, pose.rotation); }

  // Degrees, each in [0, 360) when read.
  Vec3 LocalEulerAngles() const { return EulerAngles(_rotation); }
  Vec3 EulerDegrees() const { return EulerAngles(Rotation()); }
  // Turns by yaw(y) * pitch(x) * roll(z) about the object's own axes or those of the world.
  void Turn(Vec3 degrees, Space space = Space::Self);

  // Of length 1, in world space.
  Vec3 Right() const { return RightOf(Rotation()); }
  Vec3 Up() const { return UpOf(Rotation()); }
  Vec3 Forward() const { return ForwardOf(Rotation()); }

  // From the object's own space to the world's and back. Points are moved, turned and scaled, directions only turned.
  Vec3 ToWorld(Vec3 point) const;
  Vec3 ToLocal(Vec3 point) const;
  Vec3 DirectionToWorld(Vec3 direction) const { return Rotate(Rotation(), direction); }
  Vec3 DirectionToLocal(Vec3 direction) const { return Rotate(Inverse(Rotation()), direction); }

  const Mat4& WorldMatrix() const {
    if (_checkedAt != _changes) Refresh();
    return _world;
  }

  // Grows with every change of any transform: for those who would else have to look at all of them.
  static uint64_t Changes() { return _changes; }

  void OnFieldsSet() override;
  void OnAnimated() override;

 protected:
  // The described place was set from outside, by one of the functions above.
  virtual void OnPlaced() {}
  // The object hangs on another parent now. With `keepWorld` its world pose is what it was.
  virtual void OnReparented(bool keepWorld) { static_cast<void>(keepWorld); }
  // For derived classes: moves the object without telling OnPlaced.
  void PutAt(Vec3 localPosition);

 private:
  friend class SceneObject;

  void Refresh() const;
  void MarkStale();
  void MoveTo(Transform* parent, bool keepWorld);

  // Of all transforms. A matrix that was looked at since the last one is right; else a look at the parents tells.
  static inline uint64_t _changes = 1;

  Transform* _parent = nullptr;
  mutable uint64_t _checkedAt = 0;
  mutable uint32_t _version = 0;        // of the matrix
  mutable uint32_t _parentVersion = 0;  // that the matrix was made with
  mutable bool _isStale = true;         // the place below has changed since
  Vec3 _position;
  Quat _rotation;
  Vec3 _scale = Vec3::One();
  mutable Mat4 _world;
};

}  // namespace engine
