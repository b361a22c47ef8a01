#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/scene/Ref.h"

namespace engine {

class Camera;
class SceneObject;

// What can happen to an object under a finger or the mouse.
enum class PointerKind : uint8_t {
  Press = 1,
  Release = 2,
  Click = 4,
  PossibleDrag = 8,  // pressed, and not moved yet
  BeginDrag = 16,
  Drag = 32,
  EndDrag = 64
};

// A set of them: Pointer::Press | Pointer::Click.
struct PointerKinds {
  constexpr PointerKinds() = default;
  constexpr PointerKinds(PointerKind kind) : bits(static_cast<uint8_t>(kind)) {}

  constexpr bool Has(PointerKind kind) const { return (bits & static_cast<uint8_t>(kind)) != 0; }
  friend constexpr PointerKinds operator|(PointerKinds a, PointerKinds b) {
    a.bits |= b.bits;
    return a;
  }

  uint8_t bits = 0;
};
constexpr PointerKinds operator|(PointerKind a, PointerKind b) {
  return PointerKinds(a) | PointerKinds(b);
}

namespace Pointer {
using enum PointerKind;
inline constexpr PointerKinds AnyDrag = PossibleDrag | BeginDrag | Drag | EndDrag;

// The ids of the mouse's buttons; fingers count from 0.
inline constexpr int kLeftButton = -1;
inline constexpr int kRightButton = -2;
inline constexpr int kMiddleButton = -3;
}  // namespace Pointer

// One gesture, from press to release. Receivers may change what says so.
struct PointerEvent {
  int id = 0;
  Vec2 position;  // pixels from the bottom left
  Vec2 delta;     // since its last event

  Ref<SceneObject> pressHit;     // the topmost object under the pointer at the press
  Ref<SceneObject> pressTarget;  // that got the press, or would get the click
  Ref<SceneObject> dragTarget;   // gets the drags. May be changed; none: nobody gets them
  bool isDragging = false;
  bool useThreshold = true;  // may be changed on PossibleDrag: false has any movement begin the drag

  Ref<Camera> pressCamera;  // of the canvas that was pressed; none for overlays
  Ref<Camera> camera;       // of the canvas that is below the pointer now
};

// For components that the pointer can reach. An event goes to the object that was hit or, when nothing there handles
// its kind, to the nearest one above that does; all of its enabled components that handle the kind get it.
class IPointerHandler {
 public:
  ENGINE_INTERFACE(IPointerHandler)

  virtual PointerKinds Handles() const = 0;
  virtual void OnPointer(PointerKind kind, PointerEvent& e) = 0;
};

// Pass an event on unchanged: to the handlers of that very object, or of the nearest one from there upwards. False when
// there were none. Lists scroll in this way under cells that handle drags themselves.
bool SendTo(SceneObject& object, PointerKind kind, PointerEvent& e);
bool SendUp(SceneObject& from, PointerKind kind, PointerEvent& e);

// All objects whose graphics lie under a point of the screen, topmost first.
std::vector<SceneObject*> HitAll(Vec2 point);
// Whether the pointer of that id, which was pressed or moved before, is over any graphic that can be hit.
bool IsPointerOverUi(int id = Pointer::kLeftButton);

// The selectable that was pressed last, see Widgets.h; null after a press elsewhere.
SceneObject* SelectedObject();
void SelectObject(SceneObject* object);

}  // namespace engine
