/*
 * Stores a pose relative to the parent and derives the world matrix only when it is read. Setters
 * mark the matrix stale and raise a counter shared by all transforms; a read that finds the
 * counter moved first brings the parents up to date, then recalculates only if the own pose or the
 * parent's matrix has changed. World setters convert their value into the parent's space and end
 * in the local setters, so both ways mark the change alike.
 */
#include "engine/scene/Transform.h"

#include "engine/math/Matrix.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Transform::Describe(TypeBuilder<Transform>& t) {
  t.Base<Component>();
  t.Field("position", &Transform::_position);
  t.Field("rotation", &Transform::_rotation);
  t.Field("scale", &Transform::_scale);
}

// --- Local pose

void Transform::PutAt(Vec3 localPosition) {
  _position = localPosition;
  MarkStale();
}

void Transform::SetLocalPosition(Vec3 position) {
  PutAt(position);
  OnPlaced();
}

void Transform::SetLocalRotation(const Quat& rotation) {
  _rotation = Normalize(rotation);
  MarkStale();
}

void Transform::SetLocalScale(Vec3 scale) {
  _scale = scale;
  MarkStale();
}

void Transform::SetLocalPose(Vec3 position, const Quat& rotation) {
  // Written before the position, so that OnPlaced sees the complete pose and a single mark covers
  // both values.
  _rotation = Normalize(rotation);
  SetLocalPosition(position);
}

// --- World pose

Quat Transform::Rotation() const {
  Quat rotation = _rotation;
  for (const Transform* above = _parent; above; above = above->_parent) rotation = above->_rotation * rotation;
  return rotation;
}

Vec3 Transform::Scale() const {
  return ScaleOf(WorldMatrix());
}

void Transform::SetPosition(Vec3 position) {
  SetLocalPosition(_parent ? _parent->ToLocal(position) : position);
}

void Transform::SetRotation(const Quat& rotation) {
  SetLocalRotation(_parent ? Inverse(_parent->Rotation()) * rotation : rotation);
}

void Transform::SetPose(Vec3 position, const Quat& rotation) {
  SetRotation(rotation);
  SetPosition(position);
}

void Transform::Turn(Vec3 degrees, Space space) {
  const Quat turn = Quat::Euler(degrees);
  if (space == Space::Self) {
    SetLocalRotation(_rotation * turn);
  } else {
    SetRotation(turn * Rotation());
  }
}

Vec3 Transform::ToWorld(Vec3 point) const {
  return TransformPoint(WorldMatrix(), point);
}

Vec3 Transform::ToLocal(Vec3 point) const {
  return TransformPoint(Inverse(WorldMatrix()), point);
}

void Transform::Refresh() const {
  if (_parent) {
    // The parent has to come first: its version rises only when it recalculates, so the comparison
    // below would otherwise miss a change higher up.
    _parent->WorldMatrix();
    if (_parent->_version != _parentVersion) _isStale = true;
  }
  if (_isStale) {
    const Mat4 local = ToMatrix(_position, _rotation, _scale);
    _world = _parent ? _parent->_world * local : local;
    _parentVersion = _parent ? _parent->_version : 0;
    ++_version;
    _isStale = false;
  }
  _checkedAt = _changes;
}

void Transform::MarkStale() {
  _isStale = true;
  ++_changes;
  if (_parent) ++_parent->_childChanges;
}

void Transform::MoveTo(Transform* parent, bool keepWorld) {
  // The world values have to be read while the old parent is still set.
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Vec3 oldScale = _parent ? _parent->Scale() : Vec3::One();
  const Vec3 newScale = parent ? parent->Scale() : Vec3::One();
  _parent = parent;
  MarkStale();
  if (keepWorld) {
    // Keeps the product of own and parent scale on each axis: 2 below a parent of 3 becomes 2 * 3
    // / 6 = 1 below a parent of 6. A new parent scale of 0 can't be divided by, so the value stays
    // as it is.
    auto keep = [](float scale, float from, float to) { return from == to || to == 0 ? scale : scale * from / to; };
    _scale = {keep(_scale.x, oldScale.x, newScale.x), keep(_scale.y, oldScale.y, newScale.y),
              keep(_scale.z, oldScale.z, newScale.z)};
    SetPose(position, rotation);
  }
  OnReparented(keepWorld);
}

// --- Fields written from outside

void Transform::OnFieldsSet() {
  _rotation = Normalize(_rotation);
  MarkStale();
}

void Transform::OnAnimated() {
  OnFieldsSet();
}

}  // namespace engine
