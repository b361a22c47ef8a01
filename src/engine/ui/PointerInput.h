#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/input/Devices.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

// Turns what fingers and the mouse do into the events of PointerEvents.h.
class PointerInput {
 public:
  // Sends the events of a frame, in the order in which it happened; all moves of a pointer up to its next press or
  // release are one event.
  void Dispatch(std::span<const PointerChange> changes);

  bool IsOverUi(int id) const;
  SceneObject* Selected() const;
  void Select(SceneObject* object);

 private:
  // What one pointer does from press to release.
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

  std::vector<std::unique_ptr<Gesture>> _gestures;  // of all pointers that were ever seen
  Ref<SceneObject> _selected;
};

}  // namespace engine
