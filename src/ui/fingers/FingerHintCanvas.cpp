/*
 * Runs the hints that are being shown: ShowFingerHint gives a hint its finger and its times, and
 * OnUpdate counts these down, shows the finger and retires hints that are over. A hint is
 * identified by its pointer in both the active map and the list of dead hints. The view owns the
 * fingers and finds them by appearance, while the anchors supply the positions.
 */
#include "ui/fingers/FingerHintCanvas.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace ui {

using meta::FingerHintLoopType;

static const engine::Logger kLog = engine::Logger::Get("FingerHintCanvasController");

// --- FingerHintAnchorInfo

FingerHintAnchorInfo::FingerHintAnchorInfo(const meta::AbstractFingerHintAnchor& anchor,
                                           const engine::Component& element)
    : _order(anchor.AnchorOrder), _element(&element.Object()), _rootCanvas(engine::RootCanvas(element.Object())) {}

// Works out the position on each call, so the result follows an element that moves. The depth is
// dropped.
std::optional<engine::Vec2> FingerHintAnchorInfo::RelatedPosition() const {
  if (!_element || !_rootCanvas) return {};
  const engine::Vec3 position = _rootCanvas->GetTransform().ToLocal(_element->GetTransform().Position());
  return engine::Vec2(position.x, position.y);
}

void IFingerHintController::Describe(engine::TypeBuilder<IFingerHintController>& t) {
  t.Nothing();
}

// --- FingerHintCanvasView

void FingerHintCanvasView::Describe(engine::TypeBuilder<FingerHintCanvasView>& t) {
  t.Base<BaseView>();
  t.Field("_fingerHintControllers", &FingerHintCanvasView::_fingerHintControllers);
}

void FingerHintCanvasView::FingerHintControllerData::Describe(engine::TypeBuilder<FingerHintControllerData>& t) {
  t.Field("AppearanceId", &FingerHintControllerData::AppearanceId);
  t.Field("FingerHint", &FingerHintControllerData::FingerHint);
}

// Entries without an object are skipped. The first other entry with this appearance decides the
// result, even if its object has no controller.
IFingerHintController* FingerHintCanvasView::FindController(int32_t appearanceId) const {
  for (const FingerHintControllerData& data : _fingerHintControllers)
    if (data.AppearanceId == appearanceId && data.FingerHint) return data.FingerHint->Find<IFingerHintController>();
  return nullptr;
}

void FingerHintCanvasView::OnCreate() {
  for (const FingerHintControllerData& data : _fingerHintControllers)
    if (auto* controller = data.FingerHint ? data.FingerHint->Find<IFingerHintController>() : nullptr)
      controller->Show(false);
}

// --- FingerHintCanvasController

void FingerHintCanvasController::Describe(engine::TypeBuilder<FingerHintCanvasController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &FingerHintCanvasController::_view);
}

void FingerHintCanvasController::ShowFingerHint(const FingerHintPtr& hint, Anchors anchors) {
  if (!hint) return kLog.Error("Incorrect arguments: can't show finger hint: {FingerHint}", "null");
  if (anchors.empty()) return kLog.Error("Incorrect arguments: anchors points count: {Count}", anchors.size());
  if (IsFingerHintActive(hint))
    return kLog.Error("Incorrect arguments: finger hint already is showing: {FingerHint}", hint->Appearance);
  // Comes without an error, unlike the checks above: callers may keep offering a hint that has had
  // its time.
  if (IsOver(hint)) return;
  IFingerHintController* controller = View().FindController(hint->Appearance);
  if (!controller)
    return kLog.Error("Incorrect arguments: can't find controller with Appearance: {AppearanceId}", hint->Appearance);
  controller->InitializeFrom(anchors);
  // Only registers the hint; OnUpdate shows the finger once the delay has passed.
  _activeFingerHints.Add(hint, {.Controller = controller,
                                .Delay = hint->LoopSettings.FirstTimeDelayDuration,
                                .Lifetime = hint->LoopSettings.RepeatDelayDuration});
}

// Doesn't mark the hints as over, so showing one again starts with its full delay and lifetime.
void FingerHintCanvasController::HideAllActiveFingerHints() {
  for (const auto& [hint, active] : _activeFingerHints) active.Controller->Show(false);
  _activeFingerHints = {};
}

void FingerHintCanvasController::UpdateAllActiveFingerHints(
    const std::function<Anchors(const FingerHintPtr&)>& findAnchors) {
  // The predicate does the work as well: it hands the present anchors to the finger, or hides it
  // and drops the hint. Hints that remain keep their delay and lifetime.
  _activeFingerHints.EraseIf([&](const auto& entry) {
    const auto& [hint, active] = entry;
    const Anchors anchors = findAnchors(hint);
    anchors.empty() ? active.Controller->Show(false) : active.Controller->InitializeFrom(anchors);
    return anchors.empty();
  });
}

void FingerHintCanvasController::SkipAllDelays() {
  for (auto& [hint, active] : _activeFingerHints) active.Delay = 0;
}

// Compares pointers, not contents, so another configuration object with equal values counts as a
// different hint.
bool FingerHintCanvasController::IsOver(const FingerHintPtr& hint) const {
  return std::ranges::find(_deadFingerHints, hint) != _deadFingerHints.end();
}

void FingerHintCanvasController::OnUpdate() {
  const float delta = engine::FrameClock::Get().Delta();
  for (auto& [hint, active] : _activeFingerHints) {
    const bool isOnce = hint->LoopSettings.Loop == FingerHintLoopType::Once;
    if (active.Controller->IsShown()) {
      // Lifetime runs only while the finger is shown, and only for hints that play once. Others
      // stay until they are hidden or lose their anchors.
      if (isOnce && (active.Lifetime -= delta) <= 0) _deadFingerHints.push_back(hint);
    } else if (!std::exchange(active.IsNew, false)) {
      // The first update only clears IsNew, as its frame time may include time before the hint was
      // added. With a delay of 1 second and frames of 0.25, the finger appears in the fifth
      // update.
      active.Delay -= delta;
      if (active.Delay > 0) continue;
      // Puts the finger in place before it becomes visible, so that it doesn't appear at an old
      // position.
      active.Controller->ForceUpdate();
      active.Controller->Show(true);
    }
  }
  // Removes finished hints after the loop, since erasing inside it would disturb the iteration
  // over the map.
  _activeFingerHints.EraseIf([this](const auto& entry) {
    const bool isOver = IsOver(entry.first);
    if (isOver) entry.second.Controller->Show(false);
    return isOver;
  });
}

}  // namespace ui
