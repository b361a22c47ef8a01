#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/scene/Ref.h"
#include "meta/guidance/FingerHints.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class Canvas;
}

// Animated fingers in front of all screens, which show beginners where to tap, or what to drag where.
namespace ui {

using FingerHintPtr = std::shared_ptr<const meta::FingerHintConfiguration>;

// An element of a screen to which a finger points.
class FingerHintAnchorInfo {
 public:
  FingerHintAnchorInfo(const meta::AbstractFingerHintAnchor& anchor, const engine::Component& element);

  int32_t AnchorOrder() const { return _order; }
  // The element's position in the space of its topmost canvas. Nothing when the element is gone.
  std::optional<engine::Vec2> RelatedPosition() const;

 private:
  int32_t _order;
  engine::Ref<const engine::SceneObject> _element;
  engine::Ref<const engine::Canvas> _rootCanvas;
};

// Moves one finger.
class IFingerHintController {
 public:
  ENGINE_TYPE(IFingerHintController)
  virtual ~IFingerHintController() = default;

  virtual bool IsShown() const = 0;
  virtual void Show(bool value) = 0;
  // The list is only valid during the call.
  virtual void InitializeFrom(std::span<const FingerHintAnchorInfo> anchors) = 0;
  // Moves the finger to its place at once.
  virtual void ForceUpdate() = 0;
};

class FingerHintCanvasView final : public BaseView {
 public:
  ENGINE_TYPE(FingerHintCanvasView)

  struct FingerHintControllerData {
    ENGINE_RECORD(FingerHintControllerData)
    int32_t AppearanceId = 0;
    engine::Ref<engine::SceneObject> FingerHint;  // has an IFingerHintController
  };

  IFingerHintController* FindController(int32_t appearanceId) const;  // null if there is none
  void OnCreate() override;                                           // hides all fingers

 private:
  std::vector<FingerHintControllerData> _fingerHintControllers;
};

// Shows hints: each one after its delay, and for its time. Hints of the same appearance share a finger.
class FingerHintCanvasController final : public GenericController<FingerHintCanvasView> {
 public:
  ENGINE_TYPE(FingerHintCanvasController)
  using Anchors = std::span<const FingerHintAnchorInfo>;

  // Ignores hints that have already been shown for their time.
  void ShowFingerHint(const FingerHintPtr& hint, Anchors anchors);
  // Hides hints that may be shown again later.
  void HideAllActiveFingerHints();
  // Asks for the present anchors of each hint; hides those for which there are none.
  void UpdateAllActiveFingerHints(const std::function<Anchors(const FingerHintPtr&)>& findAnchors);
  // Lets the hints that still wait appear in the next frame.
  void SkipAllDelays();

  bool HasActiveFingerHint() const { return _activeFingerHints.Count() > 0; }
  bool IsFingerHintActive(const FingerHintPtr& hint) const { return _activeFingerHints.Has(hint); }
  bool IsOver(const FingerHintPtr& hint) const;

  void OnUpdate() override;

 private:
  struct ActiveFingerHint {
    IFingerHintController* Controller;  // belongs to the view
    float Delay;                        // seconds until the finger appears
    float Lifetime;                     // seconds that it stays; only counts for hints without a loop
    bool IsNew = true;                  // since the last frame
  };

  engine::OrderedMap<FingerHintPtr, ActiveFingerHint> _activeFingerHints;
  std::vector<FingerHintPtr> _deadFingerHints;  // they never return
};

}  // namespace ui
