/*
 * Turns the changes of fingers and mouse buttons into events for components. Dispatch finds the
 * gesture of each pointer, updates its position and calls Move, Release and Press in that order.
 * Press looks for the topmost object under the pointer and climbs from there to the nearest
 * handlers; the gesture keeps these targets, so later events reach them even when the pointer has
 * left them. Targets are held as Refs and checked at each send, because handlers can change the
 * scene in between.
 */
#include "engine/ui/PointerInput.h"

#include "engine/device/IDevice.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiHost.h"
#include "engine/ui/Widgets.h"

namespace engine {

namespace {

struct PointerHit {
  SceneObject* object = nullptr;
  Camera* camera = nullptr;
};

// Returns the topmost object at a point of the screen, and the camera of its canvas.
PointerHit HitTop(Vec2 point) {
  PointerHit hit;
  const std::vector<CanvasTree*> trees = CanvasTree::InOrder();
  // Backwards from the topmost canvas. The camera is set before the test, so after a hit it
  // belongs to the right canvas; without a hit it is a leftover, which the last line drops.
  for (size_t i = trees.size(); i-- > 0 && !hit.object;) {
    hit.camera = trees[i]->GetCanvas().EventCamera();
    trees[i]->Hit(point, [&](Graphic& graphic) {
      hit.object = &graphic.Object();
      return true;
    });
  }
  return hit.object ? hit : PointerHit();
}

// A disabled component counts as no handler, so the search for a target climbs past it.
IPointerHandler* HandlerOf(Component& component, PointerKind kind) {
  auto* handler = component.IsEnabled() ? dynamic_cast<IPointerHandler*>(&component) : nullptr;
  return handler && HasAny(handler->Handles(), kind) ? handler : nullptr;
}

bool HandlesAny(const SceneObject& object, PointerKind kind) {
  return std::ranges::any_of(object.Components(), [&](const auto& each) { return HandlerOf(*each, kind) != nullptr; });
}

SceneObject* FindHandler(SceneObject* from, PointerKind kind) {
  while (from && !HandlesAny(*from, kind)) from = from->Parent();
  return from;
}

bool Send(const Ref<SceneObject>& target, PointerKind kind, PointerEvent& e) {
  SceneObject* object = target.Get();
  return object && SendPointer(*object, kind, e);
}

// Returns how far a pointer has to move to begin a drag: about a sixteenth of an inch.
float DragThreshold() {
  // The factor never falls below 1: 320 dpi gives 20 pixels, 96 dpi still gives 10.
  return 10 * std::max(1.0f, IDevice::Current().Dpi() / 160);
}

}  // namespace

bool SendPointer(SceneObject& object, PointerKind kind, PointerEvent& e) {
  if (!object.IsActiveInHierarchy()) return false;
  // Collected before the calls, because a handler may add or remove components. The result tells
  // whether there were handlers at this point, even if an earlier one switches the others off.
  std::vector<Component*> handlers;
  for (const auto& component : object.Components())
    if (HandlerOf(*component, kind)) handlers.push_back(component.get());
  SceneHost::Current().Life().CallAll(handlers, "OnPointer", [&](Component& component) {
    // An earlier handler may have switched this one off.
    if (IPointerHandler* handler = HandlerOf(component, kind)) handler->OnPointer(kind, e);
  });
  return !handlers.empty();
}

bool SendUp(SceneObject& from, PointerKind kind, PointerEvent& e) {
  SceneObject* target = FindHandler(&from, kind);
  return target && SendPointer(*target, kind, e);
}

std::vector<SceneObject*> HitAll(Vec2 point) {
  std::vector<SceneObject*> objects;
  const std::vector<CanvasTree*> trees = CanvasTree::InOrder();
  for (size_t i = trees.size(); i-- > 0;)
    trees[i]->Hit(point, [&](Graphic& graphic) {
      // Several graphics of one object in a row count once: A, A, B gives A, B.
      if (objects.empty() || objects.back() != &graphic.Object()) objects.push_back(&graphic.Object());
      return false;
    });
  return objects;
}

bool IsPointerOverUi(int id) {
  return UiHost::Current().Pointers().IsOverUi(id);
}
SceneObject* SelectedObject() {
  return UiHost::Current().Pointers().Selected();
}
void SelectObject(SceneObject* object) {
  UiHost::Current().Pointers().Select(object);
}

// --- Pointers

PointerInput::Gesture& PointerInput::Find(int id) {
  for (const auto& gesture : _gestures)
    if (gesture->event.id == id) return *gesture;
  // Each gesture has its own allocation, so references to it stay valid when handlers cause the
  // vector to grow.
  Gesture& gesture = *_gestures.emplace_back(std::make_unique<Gesture>());
  gesture.event.id = id;
  return gesture;
}

bool PointerInput::IsOverUi(int id) const {
  // Mouse buttons have negative ids and also count while they merely hover.
  for (const auto& gesture : _gestures)
    // A finger that was lifted is over nothing.
    if (gesture->event.id == id && (id < 0 || gesture->isPressed))
      return HitTop(gesture->event.position).object != nullptr;
  return false;
}

SceneObject* PointerInput::Selected() const {
  return _selected.Get();
}
void PointerInput::Select(SceneObject* object) {
  _selected = object;
}

// --- Events

void PointerInput::Dispatch(std::span<const PointerChange> changes) {
  for (size_t i = 0; i < changes.size(); ++i) {
    const PointerChange& change = changes[i];
    const auto rest = changes.subspan(i + 1);
    // Positions are absolute, so a move can be dropped when the same pointer moves again before
    // its next press or release. Moves to 10, 14 and 20 become one move to 20, with the delta from
    // the last position that was handled.
    const auto next = std::ranges::find(rest, change.id, &PointerChange::id);
    if (change.kind == PointerChange::Kind::Move && next != rest.end() && next->kind == PointerChange::Kind::Move)
      continue;

    Gesture& gesture = Find(change.id);
    PointerEvent& e = gesture.event;
    e.delta = change.position - e.position;
    e.position = change.position;
    // A release at a new position moves the pointer there first, so a drag gets its last step
    // before it ends.
    if (gesture.isPressed && e.delta != Vec2()) Move(gesture);
    if (change.kind == PointerChange::Kind::Move) continue;
    if (gesture.isPressed) Release(gesture);  // also when a second press tells that the release got lost
    if (change.kind == PointerChange::Kind::Press) Press(gesture);
  }
}

void PointerInput::TurnWheel(Vec2 mouse, float turns) {
  for (SceneObject* object = HitTop(mouse).object; object; object = object->Parent()) {
    // A view whose Turn returns false leaves the wheel to the next view above it.
    auto* view = object->Find<ScrollView>();
    if (view && view->IsEnabled() && view->Turn(turns)) return;
  }
}

void PointerInput::Press(Gesture& gesture) {
  const Vec2 position = gesture.event.position;
  const int id = gesture.event.id;
  // Clears targets and flags of the previous gesture. Id and position were saved above, because
  // this resets them too; the delta becomes zero.
  gesture = Gesture();
  gesture.isPressed = true;
  gesture.pressPosition = position;
  PointerEvent& e = gesture.event;
  e.id = id;
  e.position = position;

  const PointerHit hit = HitTop(position);
  e.pressHit = hit.object;
  e.pressCamera = e.camera = hit.camera;
  SceneObject* selected = hit.object;
  const auto canSelect = [](const SceneObject& object) {
    const auto* selectable = object.Find<Selectable>();
    return selectable && selectable->IsInteractable();
  };
  while (selected && !canSelect(*selected)) selected = selected->Parent();
  // Selected before the press is sent, so a handler of the press sees the new selection and can
  // replace it.
  Select(selected);

  // Each kind has its own search: for a button in a list, click and press can find the button
  // while drag finds the list. All targets are chosen before the first event, which may change the
  // scene.
  SceneObject* click = FindHandler(hit.object, Pointer::Click);
  SceneObject* press = FindHandler(hit.object, Pointer::Press);
  gesture.clickCandidate = click;
  e.pressTarget = press ? press : click;
  e.dragTarget = FindHandler(hit.object, Pointer::Drag);
  Send(e.pressTarget, Pointer::Press, e);
  Send(e.dragTarget, Pointer::PossibleDrag, e);
}

void PointerInput::Move(Gesture& gesture) {
  PointerEvent& e = gesture.event;
  e.camera = HitTop(e.position).camera;
  if (!e.dragTarget) return;
  if (!gesture.isDragBegun) {
    // Measured from the press and not from the last event, so that slow movements add up. At 160
    // dpi, steps of 6 and 6 pixels begin the drag at the second one, and its Drag event has a
    // delta of 6.
    if (e.useThreshold && Distance(e.position, gesture.pressPosition) < DragThreshold()) return;
    BeginDrag(gesture);
  }
  Send(e.dragTarget, Pointer::Drag, e);
}

void PointerInput::BeginDrag(Gesture& gesture) {
  PointerEvent& e = gesture.event;
  gesture.isDragBegun = e.isDragging = true;
  // Compared before BeginDrag is sent, because its handler may change the drag target. When a list
  // takes over the drag from a button, the button is released at once and loses its click; a
  // target that handles both keeps them until the pointer is lifted.
  const bool isForeign = e.pressTarget != e.dragTarget;
  Send(e.dragTarget, Pointer::BeginDrag, e);
  if (!isForeign || gesture.isReleaseSent) return;
  gesture.isReleaseSent = true;
  gesture.clickCandidate = {};
  Send(e.pressTarget, Pointer::Release, e);
}

void PointerInput::Release(Gesture& gesture) {
  PointerEvent& e = gesture.event;
  gesture.isPressed = false;
  if (!gesture.isReleaseSent) Send(e.pressTarget, Pointer::Release, e);
  // A click needs the same click handler under the pointer as at the press. The hit graphics may
  // differ: from the icon of a button to its label is still a click.
  const PointerHit hit = HitTop(e.position);
  e.camera = hit.camera;
  if (gesture.clickCandidate && gesture.clickCandidate == Ref<SceneObject>(FindHandler(hit.object, Pointer::Click)))
    Send(gesture.clickCandidate, Pointer::Click, e);
  if (gesture.isDragBegun) Send(e.dragTarget, Pointer::EndDrag, e);
  // Reset last, so that handlers of Release, Click and EndDrag can still tell that there was a
  // drag.
  e.isDragging = false;
}

}  // namespace engine
