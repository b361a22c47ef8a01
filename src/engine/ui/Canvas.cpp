/*
 * Fits the topmost canvas to the screen or to its camera's picture, and connects canvases, groups
 * and masks with the rectangle of their object. Only the topmost canvas owns a CanvasTree; a
 * canvas below it just has a place in that tree. Each component puts a pointer to itself into its
 * RectTransform, where the tree reads it, and clears it when it is disabled or, for a canvas,
 * destroyed.
 */
#include "engine/ui/Canvas.h"

#include "engine/base/Error.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/render/IRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/CanvasTree.h"

namespace engine {

void Describe(TypeBuilder<CanvasMode>& t) {
  t.Value("Overlay", CanvasMode::Overlay).Value("Camera", CanvasMode::Camera);
}

void Canvas::Describe(TypeBuilder<Canvas>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&RectTransform::StaticType()}).Mark(Requires::kOnePerObject);
  t.Field("mode", &Canvas::_mode);
  t.Field("camera", &Canvas::_camera);
  t.Field("planeDistance", &Canvas::_planeDistance);
  t.Field("sortOrder", &Canvas::_sortOrder);
  t.Field("receivesInput", &Canvas::_receivesInput);
  t.Field("referenceResolution", &Canvas::_referenceResolution);
  t.Field("matchHeight", &Canvas::_matchHeight);
}

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

// Goes on to the top instead of stopping at the first find, so each canvas higher up replaces the
// one found before.
Canvas* RootCanvas(const SceneObject& object) {
  Canvas* root = nullptr;
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (auto* canvas = above->Find<Canvas>()) root = canvas;
  return root;
}

Camera* Canvas::GetCamera() const {
  return _camera.Get();
}
Camera* Canvas::EventCamera() const {
  return _mode == CanvasMode::Camera ? _camera.Get() : nullptr;
}
void Canvas::SetCamera(Ref<Camera> camera) {
  _camera = camera;
}

void Canvas::SetReceivesInput(bool receives) {
  _receivesInput = receives;
  // A canvas below another one has no tree of its own, so the tree is taken from the rectangle,
  // which points to the one that lists it.
  if (GetRect()._tree) GetRect()._tree->MarkLook();
}

// --- Size and place

void Canvas::SetScaler(Vec2 referenceResolution, float matchHeight) {
  _referenceResolution = referenceResolution;
  _matchHeight = matchHeight;
  if (_tree) Fit();
}

Vec2 Canvas::ScreenSize() const {
  if (const Camera* camera = EventCamera())
    return {static_cast<float>(camera->PixelWidth()), static_cast<float>(camera->PixelHeight())};
  const IRenderer& renderer = IRenderer::Current();
  return {static_cast<float>(renderer.ScreenWidth()), static_cast<float>(renderer.ScreenHeight())};
}

// Multiplies the ratios of width and height, with _matchHeight as their weight. For a reference of
// 1000 x 500, a screen of 2000 x 2000 and a match of 0.5, that is 2^0.5 * 4^0.5, about 2.83. The
// limit of 2000 / 750, about 2.67, is smaller and wins, so the canvas is 750 units wide.
float Canvas::ScaleFactor() const {
  const Vec2 reference = _referenceResolution;
  if (reference.x <= 0 || reference.y <= 0) return 1;
  const Vec2 pixels = ScreenSize();
  const float factor =
      std::pow(pixels.x / reference.x, 1 - _matchHeight) * std::pow(pixels.y / reference.y, _matchHeight);
  // On tall screens everything is smaller instead of cut off: the canvas keeps most of the reference width.
  constexpr float kLeastWidth = 0.75f;
  return std::min(factor, pixels.x / (reference.x * kLeastWidth));
}

void Canvas::Fit() {
  RectTransform& rect = GetRect();
  const Vec2 pixels = ScreenSize();
  const float factor = ScaleFactor();
  // Has to come before the divisions by the factor and by the height, which could be zero.
  if (pixels.x <= 0 || pixels.y <= 0) return;  // a minimized window

  Pose pose = {{pixels.x / 2, pixels.y / 2, 0}, Quat()};
  float scale = factor;
  if (const Camera* camera = EventCamera()) {
    const Transform& eye = camera->GetTransform();
    // The height of the camera's picture at the plane. The constant is pi / 360, which turns
    // degrees into half the angle in radians. A distance of 10 and 60 degrees give 20 * tan(30°),
    // about 11.55; for 1080 pixels and a factor of 1 the scale is then about 0.0107.
    const float height = 2 * _planeDistance * std::tan(camera->FieldOfView() * 0.00872664626f);
    pose = {eye.Position() + eye.Forward() * _planeDistance, eye.Rotation()};
    scale = height / pixels.y * factor;
  }
  rect.SetPivot({0.5f, 0.5f});
  rect.SetSizeDelta(pixels / factor);
  // Writes only on a difference, since this runs each frame and CanvasTree::Refresh can return
  // early only while Transform::Changes stays the same.
  if (rect.LocalScale().x != scale) rect.SetLocalScale({scale, scale, scale});
  if (rect.WorldPose() != pose) rect.SetPose(pose);
}

// --- Callbacks

void Canvas::FindPlace() {
  // A canvas that has come below another one gives up its tree, whose destructor detaches the
  // rectangles. One that stays the topmost keeps its tree with all known nodes.
  const bool isRoot = RootCanvas(Object()) == this;
  if (isRoot && !_tree) _tree = std::make_unique<CanvasTree>(*this);
  if (!isRoot) _tree.reset();
  if (_tree) Fit();
}

void Canvas::OnCreate() {
  // Has to come first, since GetRect casts the transform without a check.
  if (!RectTransform::Of(Object())) throw InvalidOperation("a canvas needs an object with a rectangle");
  GetRect()._canvas = this;
  FindPlace();
}

void Canvas::OnEnable() {
  if (_tree) {
    Fit();
    // If the tree was gathered while the canvas was disabled, it is empty and no rectangle points
    // to it any more. So it is marked directly, not only through the rectangle.
    _tree->MarkStale();
  }
  GetRect().MarkTree();
}

void Canvas::OnDisable() {
  GetRect().MarkTree();
}

void Canvas::OnDestroy() {
  _tree.reset();
  if (RectTransform* rect = RectTransform::Of(Object())) {
    rect->_canvas = nullptr;
    rect->MarkTree();
  }
}

void Canvas::OnParentChanged() {
  FindPlace();
}

// --- Groups

void CanvasGroup::Describe(TypeBuilder<CanvasGroup>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&RectTransform::StaticType()}).Mark(Requires::kOnePerObject);
  t.Field("alpha", &CanvasGroup::_alpha);
  t.Field("interactable", &CanvasGroup::_interactable);
  t.Field("blocksPointer", &CanvasGroup::_blocksPointer);
}

void CanvasGroup::SetAlpha(float alpha) {
  if (std::exchange(_alpha, alpha) != alpha) OnAnimated();
}
void CanvasGroup::SetBlocksPointer(bool blocks) {
  if (std::exchange(_blocksPointer, blocks) != blocks) OnAnimated();
}

// Disabled groups don't count, since OnDisable clears _group. The flag is read afresh on each
// call, so SetInteractable needn't mark anything.
bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (const RectTransform* rect = RectTransform::Of(*above); rect && rect->_group && !rect->_group->IsInteractable())
      return false;
  return true;
}

void CanvasGroup::OnEnable() {
  RectTransform* rect = RectTransform::Of(Object());
  if (!rect) throw InvalidOperation("a canvas group needs an object with a rectangle");
  rect->_group = this;
  OnAnimated();
}

void CanvasGroup::OnDisable() {
  if (RectTransform* rect = RectTransform::Of(Object())) rect->_group = nullptr;
  OnAnimated();
}

void CanvasGroup::OnAnimated() {
  const RectTransform* rect = RectTransform::Of(Object());
  if (rect && rect->_tree) rect->_tree->MarkLook();
}

// --- Masks

void MaskSoftness::Describe(TypeBuilder<MaskSoftness>& t) {
  t.Field("x", &MaskSoftness::x);
  t.Field("y", &MaskSoftness::y);
}

void RectMask::Describe(TypeBuilder<RectMask>& t) {
  t.Base<Component>().Mark(Requires::kSiblings, {&RectTransform::StaticType()}).Mark(Requires::kOnePerObject);
  t.Field("padding", &RectMask::_padding);
  t.Field("softness", &RectMask::_softness);
}

void RectMask::SetPadding(Vec4 padding) {
  if (std::exchange(_padding, padding) != padding) OnAnimated();
}
void RectMask::SetSoftness(MaskSoftness softness) {
  if (std::exchange(_softness, softness) != softness) OnAnimated();
}

void RectMask::OnEnable() {
  RectTransform* rect = RectTransform::Of(Object());
  if (!rect) throw InvalidOperation("a mask needs an object with a rectangle");
  rect->_mask = this;
  // MarkLook wouldn't be enough: the entry in _masks and the runs of masked neighbours are only
  // set up when the tree gathers its nodes.
  rect->MarkTree();
}

void RectMask::OnDisable() {
  RectTransform* rect = RectTransform::Of(Object());
  if (!rect) return;
  rect->_mask = nullptr;
  rect->MarkTree();
}

void RectMask::OnAnimated() {
  const RectTransform* rect = RectTransform::Of(Object());
  if (rect && rect->_tree) rect->_tree->MarkLook();
}

}  // namespace engine
