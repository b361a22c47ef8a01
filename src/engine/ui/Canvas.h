#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

namespace engine {

class Camera;
class CanvasTree;

// Overlay is drawn over everything on the screen; Camera is in front of a camera, and fills its picture.
enum class CanvasMode : uint8_t { Overlay, Camera };
void Describe(TypeBuilder<CanvasMode>& t);

// Shows the graphics below it in the order of the tree, later ones on top. Sets the size of its own rectangle to that
// of the screen, in canvas units, which are larger on larger screens.
//
// A canvas below another one is drawn as a part of that canvas, at its place in the tree. It only has its own settings
// for being enabled and for receiving input.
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
  // Higher canvases are on top; for equal orders the later one in the tree. Overlays are always above camera canvases.
  int SortOrder() const { return _sortOrder; }
  void SetSortOrder(int order) { _sortOrder = order; }
  // Whether the pointer can hit the graphics of the canvas.
  bool ReceivesInput() const { return _receivesInput; }
  void SetReceivesInput(bool receives);

  // The screen size in pixels at which a canvas unit is one pixel; (0, 0) means always. `match` decides which side of
  // other screens is used: 0 the width, 1 the height, or a value between them.
  Vec2 ReferenceResolution() const { return _referenceResolution; }
  float MatchHeight() const { return _matchHeight; }
  void SetScaler(Vec2 referenceResolution, float matchHeight);
  // Pixels per canvas unit.
  float ScaleFactor() const;

  // The rectangle of the canvas itself.
  RectTransform& GetRect() const { return static_cast<RectTransform&>(GetTransform()); }
  // Null for overlays, and while there is no camera.
  Camera* EventCamera() const;

  // Adapts the rectangle to the screen, and the position to the camera. Called once a frame.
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
  std::unique_ptr<CanvasTree> _tree;  // only set for a canvas without another one above
};

// The topmost canvas among the object and its parents; null when there is none.
Canvas* RootCanvas(const SceneObject& object);

// Changes all graphics below it together. For nested groups, the alphas are multiplied, and a restriction by any group
// applies.
class CanvasGroup final : public Component {
 public:
  ENGINE_TYPE(CanvasGroup)

  float Alpha() const { return _alpha; }
  void SetAlpha(float alpha);
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }
  // Whether the pointer hits the graphics below, or passes through them.
  bool BlocksPointer() const { return _blocksPointer; }
  void SetBlocksPointer(bool blocks);

  // Whether all enabled groups of the object and its parents allow interaction.
  static bool AllowsInteraction(const SceneObject& object);

  void OnEnable() override;
  void OnDisable() override;
  void OnAnimated() override;

 private:
  float _alpha = 1;
  bool _interactable = true;
  bool _blocksPointer = true;
};

// The width of the soft border inside a mask's edges, in canvas units.
struct MaskSoftness {
  ENGINE_RECORD(MaskSoftness)
  int x = 0, y = 0;

  friend bool operator==(const MaskSoftness&, const MaskSoftness&) = default;
};

// Hides all graphics below it outside of its rectangle, also for the pointer. Nested masks show the common part of
// their rectangles. Masks are always parallel to the canvas's axes, even if they are rotated.
class RectMask final : public Component {
 public:
  ENGINE_TYPE(RectMask)

  // Left, bottom, right, top; positive values make the mask smaller.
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
