#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class Camera;
class CanvasTree;

// Overlay lies over everything on the screen; Camera stands at a distance before a camera and fills its picture.
enum class CanvasMode : uint8_t { Overlay, Camera };
void Describe(TypeBuilder<CanvasMode>& t);

// Shows the graphics below it, in tree order, later ones on top. It sizes its own rectangle to the screen, counted in
// canvas units, which are larger on larger screens.
//
// A canvas below another one is drawn as a part of that, at its place in the tree; what it has of its own is whether it
// is enabled and receives input.
class Canvas final : public Component {
 public:
  ENGINE_TYPE(Canvas)
  Canvas();
  ~Canvas() override;

  CanvasMode Mode() const { return _mode; }
  void SetMode(CanvasMode mode) { _mode = mode; }
  Camera* GetCamera() const;
  void SetCamera(Ref<Camera> camera);
  float PlaneDistance() const { return _planeDistance; }
  void SetPlaneDistance(float distance) { _planeDistance = distance; }
  // Higher ones lie on top; of equals the later one in the tree. Overlays lie over camera canvases in any case.
  int SortOrder() const { return _sortOrder; }
  void SetSortOrder(int order) { _sortOrder = order; }
  // Whether the pointer can hit anything on it.
  bool ReceivesInput() const { return _receivesInput; }
  void SetReceivesInput(bool receives);

  // The screen size in pixels at which a canvas unit is one pixel; (0, 0) for always. `match` tells which side of
  // another screen decides: 0 its width, 1 its height, and anything between.
  Vec2 ReferenceResolution() const { return _referenceResolution; }
  float MatchHeight() const { return _matchHeight; }
  void SetScaler(Vec2 referenceResolution, float matchHeight);
  // Pixels a canvas unit.
  float ScaleFactor() const;

  // The canvas's own rectangle.
  RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }
  // Null for overlays, and as long as there is no camera.
  Camera* EventCamera() const;

  // Fits the rectangle to the screen and the place to the camera. Done once a frame.
  void Fit();

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnParentChanged() override;

 private:
  void FindPlace();
  Vec2 ScreenSize() const;

  CanvasMode _mode = CanvasMode::Overlay;
  Ref<Camera> _camera;
  float _planeDistance = 10;
  int _sortOrder = 0;
  bool _receivesInput = true;
  Vec2 _referenceResolution;
  float _matchHeight = 0;
  std::unique_ptr<CanvasTree> _tree;  // only of those without another canvas above
};

// The topmost canvas above the object, itself included; null when there is none.
Canvas* RootCanvas(const SceneObject& object);

// Changes all graphics below it together. Where groups lie in each other, their alphas multiply, and what one of them
// forbids is forbidden.
class CanvasGroup final : public Component {
 public:
  ENGINE_TYPE(CanvasGroup)

  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha);
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }
  // Whether the pointer hits what lies below it, or falls through.
  bool BlocksPointer() const { return _blocksPointer; }
  void SetBlocksPointer(bool blocks);

  // What all enabled groups above the object, itself included, agree on.
  static bool AllowsInteraction(const SceneObject& object);

  void OnEnable() override;
  void OnDisable() override;
  void OnAnimated() override;

 private:
  float _alpha = 1;
  bool _interactable = true;
  bool _blocksPointer = true;
};

// How far inside the edges of a mask its content fades in, in canvas units.
struct MaskSoftness {
  ENGINE_RECORD(MaskSoftness)
  int x = 0, y = 0;

  friend bool operator==(const MaskSoftness&, const MaskSoftness&) = default;
};

// Hides whatever below it lies outside its rectangle, from the eye and from the pointer. Masks within each other show
// what all of them show. They go along the canvas's axes, however they are turned.
class RectMask final : public Component {
 public:
  ENGINE_TYPE(RectMask)

  // Left, bottom, right, top; positive ones make it smaller.
  Vec4 Padding() const { return _padding; }
  void SetPadding(Vec4 padding);
  MaskSoftness Softness() const { return _softness; }
  void SetSoftness(MaskSoftness softness);

  void OnEnable() override;
  void OnDisable() override;
  void OnAnimated() override;

 private:
  Vec4 _padding;
  MaskSoftness _softness;
};

}  // namespace engine
