#pragma once

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"

namespace engine {

// Tweens for the pose of an object. The transform owns them, so they end with it.

inline ValueTween<Vec3> MoveTo(Transform& transform, Vec3 worldPosition, float seconds) {
  return TweenTo<Vec3>(
      &transform, [&transform] { return transform.Position(); },
      [&transform](Vec3 value) { transform.SetPosition(value); }, worldPosition, seconds);
}
inline ValueTween<Vec3> ScaleTo(Transform& transform, Vec3 localScale, float seconds) {
  return TweenTo<Vec3>(
      &transform, [&transform] { return transform.LocalScale(); },
      [&transform](Vec3 value) { transform.SetLocalScale(value); }, localScale, seconds);
}

}  // namespace engine
