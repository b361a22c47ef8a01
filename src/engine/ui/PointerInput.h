#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/input/Devices.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

// Converts the input of fingers and the mouse to the events of PointerEvents.h.
class PointerInput {
 public:
  // Sends the events of a frame in their order. All movements of a pointer up to its next press or release are combined
  // to one event.
  void Dispatch(std::span<const PointerChange> changes);
  // Scrolls the innermost list under the mouse that is longer than its view.
  static void TurnWheel(Vec2 mouse, float turns);

  bool IsOverUi(int id) const;
  SceneObject* Selected() const;
  void Select(SceneObject* object);

 private:
  // The state of one pointer from press to release.
  struct Gesture {
    PointerEvent event;
    Vec2 pressPosition;
    Ref<SceneObject> clickCandidate;
    bool isPressed = false;
    bool isReleaseSent = false;
    bool isDragBegun = false;
  };

  Gesture& Find(int id);
  void Press(Gesture& gesture);
  void Move(Gesture& gesture);
  void Release(Gesture& gesture);
  void BeginDrag(Gesture& gesture);

  std::vector<std::unique_ptr<Gesture>> _gestures;  // for all pointers that were ever used
  Ref<SceneObject> _selected;
};

}  // namespace engine
