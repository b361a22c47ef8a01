/*
 * Keeps features in a shared list from creation to destruction, which is why they can be found by
 * name while disabled, and lets two kinds of features add passes to a picture. Each asks the
 * builder for a pass on its layers and then changes the pass that it gets back: outlines set the
 * material and the marks, layer features set the view.
 */
#include "engine/render/RenderFeature.h"

#include "engine/log/Log.h"
#include "engine/math/Matrix.h"
#include "engine/render/Camera.h"
#include "engine/render/PictureBuilder.h"
#include "engine/render/RenderLists.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Core.Render");

}  // namespace

void RenderFeature::Describe(TypeBuilder<RenderFeature>& t) {
  t.Base<Component>();
  t.Field("order", &RenderFeature::_order);
}

std::string_view RenderFeature::Name() const {
  return Object().Name();
}
void RenderFeature::OnCreate() {
  RenderLists::Get().features.push_back(this);
}
void RenderFeature::OnDestroy() {
  std::erase(RenderLists::Get().features, this);
}

// Compares with the current names of the objects. If several features share a name, the one that
// was created first is found.
RenderFeature* FindFeature(std::string_view name) {
  const std::vector<RenderFeature*>& features = RenderLists::Get().features;
  const auto found = std::ranges::find(features, name, &RenderFeature::Name);
  if (found != features.end()) return *found;
  kLog.Error("Can't find reader feature with name {RenderFeatureName}", name);
  return nullptr;
}

// --- OutlineFeature
// The tint also marks the object's pixels. The line is the object drawn larger, and spares marked pixels.

void OutlineFeature::Describe(TypeBuilder<OutlineFeature>& t) {
  t.Base<RenderFeature>();
  t.Field("layers", &OutlineFeature::_layers);
  t.Field("color", &OutlineFeature::_color);
  t.Field("fill", &OutlineFeature::_fill);
  t.Field("width", &OutlineFeature::_width);
  t.Field("isXray", &OutlineFeature::_isXray);
}

// The colours and the width are copied to the materials here and not again in AddPasses. Code that
// changes these fields later has to update the materials too.
void OutlineFeature::OnCreate() {
  RenderFeature::OnCreate();
  for (Material* material : {&_tint, &_line}) material->SetRenderType(std::string(Material::kTransparent));
  _tint.SetColor(PropertyId("_Color"), _fill);
  _line.SetColor(PropertyId("_Color"), _color);
  _line.SetFloat(PropertyId("_Width"), _width);
}

void OutlineFeature::AddPasses(PictureBuilder& to) const {
  const auto add = [&](const Material& material, PassMarks marks) {
    PicturePass& pass = to.AddPass(_order, Name(), _layers, Surfaces::Shapes);
    // The pass points to the feature's own material, so the feature has to live as long as the
    // pass is in use.
    pass.material = &material;
    pass.ignoresDepth = _isXray;
    pass.marks = marks;
  };
  // The tint is added first, because the line needs its marks. For the same reason the pass is
  // added even if the fill has alpha 0, as by default.
  add(_tint, _fill.a > 0 ? PassMarks::Set : PassMarks::SetOnly);
  if (_color.a > 0) add(_line, PassMarks::DrawOutside);
}

// --- LayerFeature

void LayerFeature::Describe(TypeBuilder<LayerFeature>& t) {
  t.Base<RenderFeature>();
  t.Field("layers", &LayerFeature::_layers);
  t.Field("isTransparent", &LayerFeature::_isTransparent);
  t.Field("fieldOfView", &LayerFeature::_fieldOfView);
  t.Field("cameraOffset", &LayerFeature::_cameraOffset);
}

void LayerFeature::AddPasses(PictureBuilder& to) const {
  PicturePass& pass = to.AddPass(_order, Name(), _layers, _isTransparent ? Surfaces::Transparent : Surfaces::Opaque);
  const Camera& camera = to.GetCamera();
  // The pass gets its own copy of the camera's view, so the other passes keep theirs.
  PictureView& view = pass.view.emplace(to.Picture().view);
  // The view matrix converts from world to camera space, so moving the camera up by 0.1 means
  // moving everything else down by 0.1: hence the minus, and the offset on the left, where it is
  // applied last. The position has to be moved to match.
  view.view = ToMatrix(-_cameraOffset, {}) * view.view;
  view.position = TransformPoint(camera.GetTransform().WorldPose(), _cameraOffset);
  if (_fieldOfView > 0)
    view.projection = Camera::Projection(_fieldOfView, camera.Aspect(), camera.Near(), camera.Far());
}

}  // namespace engine
