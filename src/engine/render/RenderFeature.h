#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/LayerMask.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class PictureBuilder;

// Base class of named passes that are added to the pictures of all base cameras while enabled. The name is that of the
// object. Derived classes that have an OnCreate or OnDestroy of their own call these.
class RenderFeature : public Component {
 public:
  ENGINE_TYPE(RenderFeature)

  std::string_view Name() const;
  // Its place among the other passes, see PassOrder: 300 is after opaque surfaces.
  int Order() const { return _order; }

  // Layers that it draws, whether the camera shows them or not.
  virtual LayerMask Layers() const { return LayerMask::Nothing(); }
  virtual void AddPasses(PictureBuilder& to) const = 0;

  void OnCreate() override;
  void OnDestroy() override;

 protected:
  int _order = 300;
};

// The feature of that name, enabled or not, if it was ever active; null and an Error when there is none.
RenderFeature* FindFeature(std::string_view name);

// Draws lines around the objects of some layers, and tints them.
class OutlineFeature final : public RenderFeature {
 public:
  ENGINE_TYPE(OutlineFeature)
  LayerMask Layers() const override { return _layers; }
  void AddPasses(PictureBuilder& to) const override;
  void OnCreate() override;

 private:
  LayerMask _layers = LayerMask::Nothing();
  Color _color;                // of the line, no opacity: none
  Color _fill = {1, 1, 1, 0};  // over the object
  float _width = 3;            // pixels on a screen 1080 pixels high
  bool _isXray = false;        // shown through what stands in front
  Material _line{"Outline"};
  Material _tint{"Outline"};
};

// Draws the objects of some layers with a field of view and a place of the camera of its own.
class LayerFeature final : public RenderFeature {
 public:
  ENGINE_TYPE(LayerFeature)
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  void SetCameraOffset(Vec3 offset) { _cameraOffset = offset; }

  LayerMask Layers() const override { return _layers; }
  void AddPasses(PictureBuilder& to) const override;

 private:
  LayerMask _layers = LayerMask::Nothing();
  bool _isTransparent = false;  // which of the surfaces it draws
  float _fieldOfView = 0;       // 0: the camera's
  Vec3 _cameraOffset;           // in the camera's space
};

}  // namespace engine
