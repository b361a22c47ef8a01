#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/input/InputBinding.h"

namespace engine {

enum class InputActionKind : uint8_t { Button, Vector };
void Describe(TypeBuilder<InputActionKind>& t);

// Something that the player can do, whatever key, button or finger it is done with. Reads are those of the frame's
// input step; a disabled action reads 0.
class InputAction {
 public:
  explicit InputAction(const InputActionData& data);

  const std::string& Name() const { return _name; }
  InputActionKind Kind() const { return _kind; }
  const std::vector<InputBinding>& Bindings() const { return _bindings; }

  // An action of kind Vector reads held controls at once; a button that is held counts only when it is pressed anew.
  void Enable();
  void Disable();
  bool IsEnabled() const { return _isEnabled; }

  // The value of the binding that is farthest from 0. Halfway pressed triggers have values in between.
  float Value() const;
  Vec2 Vector() const { return _value; }
  // The value rose over one half in this frame.
  bool TriggeredThisFrame() const { return _isTriggered; }

  // Buttons: whenever triggered. Vectors: in each frame with a new value other than 0.
  [[nodiscard]] Subscription OnPerformed(std::function<void(InputAction&)> f) {
    return _performed.Subscribe(std::move(f));
  }

 private:
  friend class InputActionSet;

  void Update();
  Vec2 Read() const;

  std::string _name;
  InputActionKind _kind;
  std::vector<InputBinding> _bindings;
  bool _isEnabled = false;
  uint32_t _firstPress = 0;  // that counts
  Vec2 _value;
  bool _isNew = false;  // a value that nobody was told of
  bool _isTriggered = false;
  Event<InputAction&> _performed;
};

class InputActionMap {
 public:
  const std::string& Name() const { return _name; }
  const std::vector<std::unique_ptr<InputAction>>& Actions() const { return _actions; }
  InputAction* Find(std::string_view action) const;

  void Enable();
  void Disable();

 private:
  friend class InputActionSet;

  std::string _name;
  std::vector<std::unique_ptr<InputAction>> _actions;
};

// A way to play, such as "Desktop": the bindings of its group count.
struct ControlScheme {
  ENGINE_RECORD(ControlScheme)
  std::string name;
  std::string group;
};

// All actions of the program, made of a text:
//
//   { "schemes": [ {"name": "Desktop", "group": "Desktop"}, {"name": "TouchScreen", "group": "TouchScreen"} ],
//     "maps": [ { "map": "Gameplay", "actions": [
//       { "action": "Jump", "bindings": [ {"path": "<Keyboard>/space"}, {"path": "<Gamepad>/buttonSouth"} ] },
//       { "action": "Look", "kind": "vector", "bindings": [
//         {"path": "<Mouse>/delta", "groups": ["Desktop"], "processors": ["ScaleVector2(x=0.1,y=0.1)"]} ] } ] } ] }
//
// InputBinding.h has the forms of bindings. Everything is disabled at first. Lives no longer than
// InputDevices::Current.
class InputActionSet {
 public:
  // Throws for a text that can't be understood, and for paths and processors that don't exist.
  explicit InputActionSet(std::string_view description);
  InputActionSet(const InputActionSet&) = delete;
  InputActionSet& operator=(const InputActionSet&) = delete;
  ~InputActionSet();

  const std::vector<std::unique_ptr<InputActionMap>>& Maps() const { return _maps; }
  InputActionMap* FindMap(std::string_view name) const;
  // In any map, or "Gameplay/Jump".
  InputAction* FindAction(std::string_view name) const;
  const std::vector<ControlScheme>& Schemes() const { return _schemes; }
  const ControlScheme* FindScheme(std::string_view name) const;

  void Enable();
  void Disable();

  // With a mask only the bindings count that name its group or none at all.
  const std::optional<std::string>& BindingMask() const { return _mask; }
  void SetBindingMask(std::optional<std::string> group);

 private:
  friend class InputDevices;

  void Update();

  std::vector<std::unique_ptr<InputActionMap>> _maps;
  std::vector<ControlScheme> _schemes;
  std::optional<std::string> _mask;
};

}  // namespace engine
