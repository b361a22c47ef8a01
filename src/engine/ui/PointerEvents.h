#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Flags.h"
#include "engine/math/Types.h"
#include "engine/scene/Ref.h"

namespace engine {

class Camera;
class SceneObject;

// The events of an object under a finger or the mouse.
enum class PointerKind : uint8_t {
  Press = 1,
  Release = 2,
  Click = 4,
  PossibleDrag = 8,  // pressed, but not moved yet
  BeginDrag = 16,
  Drag = 32,
  EndDrag = 64
};
ENGINE_FLAGS(PointerKind);
using PointerKinds = PointerKind;  // a set of event kinds: Pointer::Press | Pointer::Click

namespace Pointer {
using enum PointerKind;
inline constexpr PointerKinds AnyDrag = PossibleDrag | BeginDrag | Drag | EndDrag;

// The ids of the mouse buttons. The ids of fingers start at 0.
inline constexpr int kLeftButton = -1;
inline constexpr int kRightButton = -2;
inline constexpr int kMiddleButton = -3;
}  // namespace Pointer

// The data of a gesture, from press to release. Receivers may only change fields whose comments say so.
struct PointerEvent {
  int id = 0;
  Vec2 position;  // in pixels from the bottom left
  Vec2 delta;     // since the previous event of the gesture

  Ref<SceneObject> pressHit;     // the topmost object under the pointer when it was pressed
  Ref<SceneObject> pressTarget;  // the object that got the press, or would get the click
  Ref<SceneObject> dragTarget;   // the object that gets the drag events; may be changed; null: none
  bool isDragging = false;
  bool useThreshold = true;  // may be changed in PossibleDrag: false starts the drag at any movement

  Ref<Camera> pressCamera;  // the camera of the pressed canvas; null for overlays
  Ref<Camera> camera;       // the camera of the canvas under the pointer; null for overlays
};

// For components that receive pointer events. An event is sent to the hit object, or to its nearest parent that has a
// handler for that kind of event. All enabled components of that object that handle the kind receive it.
class IPointerHandler {
 public:
  ENGINE_INTERFACE(IPointerHandler)

  virtual PointerKinds Handles() const = 0;
  virtual void OnPointer(PointerKind kind, PointerEvent& e) = 0;
};

// Pass an event on: to the handlers of that object, or of the nearest object from there upwards that has one. False
// when there is none. For example, lists can scroll although their cells handle drags themselves.
bool SendPointer(SceneObject& object, PointerKind kind, PointerEvent& e);
bool SendUp(SceneObject& from, PointerKind kind, PointerEvent& e);

// All objects with graphics under a point of the screen, the topmost first.
std::vector<SceneObject*> HitAll(Vec2 point);
// Whether the pointer with that id is over any graphic that can be hit. It has to have been pressed or moved before.
bool IsPointerOverUi(int id = Pointer::kLeftButton);

// The last pressed selectable, see Widgets.h; null after a press elsewhere.
SceneObject* SelectedObject();
void SelectObject(SceneObject* object);

}  // namespace engine
