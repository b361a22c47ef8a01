#pragma once

#include "engine/anim/Seen.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Component.h"

namespace engine {

// A sphere around all meshes below its object, such as a figure with its clothes and weapons. Pictures that show
// neither the sphere nor its shadow skip these meshes without a look at each. Particles and lines don't belong to the
// group: they may leave the sphere.
class RendererGroup final : public Component, public ISeen {
 public:
  ENGINE_TYPE(RendererGroup)

  // The group of the meshes on that object; null for none. The nearest enabled group above counts.
  static RendererGroup* Of(const SceneObject& object);

  // Whether a camera saw any mesh of the group, or its shadow, in the previous frame.
  bool IsVisible() const override { return IsEnabled() && _lastSeen.IsRecent(); }
  bool IsForAllBelow() const override { return IsEnabled(); }

  void OnEnable() override;
  void OnDisable() override;
  void OnParentChanged() override;

 private:
  friend class PictureBuilder;

  // Marks this group and those around it.
  void MarkSeen();

  Ref<Transform> _center;
  float _radius = 1;  // in metres of the centre's local space
  LastSeen _lastSeen;
  RendererGroup* _around = nullptr;  // the nearest enabled group above; only valid while this one is enabled
  // For the picture that is being built:
  bool _isHeadless = false;
  bool _isOutside = false;
  bool _isInside = false;  // the whole sphere is in the picture, and in reach of the shadows
};

}  // namespace engine
