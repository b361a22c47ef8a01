#pragma once

#include <optional>
#include <vector>

#include "engine/ui/PointerEvents.h"

namespace engine {

// Turns presses and moves into the events of PointerEvents.h. Devices, on-screen or scripted, tell what happened;
// Dispatch sends the events of a frame.
class PointerInput {
 public:
  void Press(int id, Vec2 position);
  void Move(int id, Vec2 position);
  void Release(int id, Vec2 position);

  // In the order in which it happened; all moves of a pointer up to its next press or release are one event.
  void Dispatch();

  bool IsOverUi(int id) const;
  SceneObject* Selected() const;
  void Select(SceneObject* object);

 private:
  enum class Change : uint8_t { Press, Move, Release };
  struct Happening {
    Change change;
    int id;
    Vec2 position;
  };
  struct Gesture {
    PointerEvent event;
    Vec2 pressPosition;
    Ref<SceneObject> clickCandidate;
    bool isPressed = false;
    bool isReleased = false;  // pressTarget was told
    bool hasBegunDrag = false;
    Ref<SceneObject> draggedFrom;  // got BeginDrag
  };

  Gesture& Find(int id);
  void Press(Gesture& gesture);
  void Move(Gesture& gesture);
  void Release(Gesture& gesture);
  void BeginDrag(Gesture& gesture);

  std::vector<Happening> _happenings;
  std::vector<std::unique_ptr<Gesture>> _gestures;  // of all pointers that were ever seen
  Ref<SceneObject> _selected;
};

}  // namespace engine
