#pragma once

#include <string_view>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/LayerMask.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

class PictureBuilder;

// Base class of passes that are added to the pictures of all base cameras while the component is enabled. A feature has
// the name of its object. Overrides of OnCreate and OnDestroy have to call those of this class.
class RenderFeature : public Component {
 public:
  ENGINE_TYPE(RenderFeature)

  std::string_view Name() const;
  // The position among the other passes, see PassOrder: 300 is after opaque surfaces.
  int Order() const { return _order; }

  // The layers that the feature draws, even if the camera doesn't show them.
  virtual LayerMask Layers() const { return LayerMask::Nothing(); }
  virtual void AddPasses(PictureBuilder& to) const = 0;

  void OnCreate() override;
  void OnDestroy() override;

 protected:
  int _order = 300;
};

// The feature with that name, enabled or not, if it was ever active; null, with an error in the log, without one.
RenderFeature* FindFeature(std::string_view name);

// Draws outlines around the objects of some layers, and tints them.
class OutlineFeature final : public RenderFeature {
 public:
  ENGINE_TYPE(OutlineFeature)
  LayerMask Layers() const override { return _layers; }
  void AddPasses(PictureBuilder& to) const override;
  void OnCreate() override;

 private:
  LayerMask _layers = LayerMask::Nothing();
  Color _color;                // the outline's colour; transparent: no outline
  Color _fill = {1, 1, 1, 0};  // the tint of the object
  float _width = 3;            // in pixels on a screen that is 1080 pixels high
  bool _isXray = false;        // also visible behind other objects
  Material _line{"Outline"};
  Material _tint{"Outline"};
};

// Draws the objects of some layers with another field of view and another camera position.
class LayerFeature final : public RenderFeature {
 public:
  ENGINE_TYPE(LayerFeature)
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  void SetCameraOffset(Vec3 offset) { _cameraOffset = offset; }

  LayerMask Layers() const override { return _layers; }
  void AddPasses(PictureBuilder& to) const override;

 private:
  LayerMask _layers = LayerMask::Nothing();
  bool _isTransparent = false;  // draws transparent surfaces, otherwise opaque ones
  float _fieldOfView = 0;       // 0: that of the camera
  Vec3 _cameraOffset;           // in the camera's space
};

}  // namespace engine
