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

// An action of the player, independent of the key, button or finger that triggers it. Its values are those of the
// frame's input step; a disabled action has the value 0.
class InputAction {
 public:
  explicit InputAction(const InputActionData& data);

  const std::string& Name() const { return _name; }
  InputActionKind Kind() const { return _kind; }
  const std::vector<InputBinding>& Bindings() const { return _bindings; }

  // An action of kind Vector uses controls that are already held; a held button has to be pressed again.
  void Enable();
  void Disable();
  bool IsEnabled() const { return _isEnabled; }

  // The binding's value with the greatest distance from 0. Half-pressed triggers have values between 0 and 1.
  float Value() const;
  Vec2 Vector() const { return _value; }
  // Whether the value has risen above one half in this frame.
  bool TriggeredThisFrame() const { return _isTriggered; }

  // Called for buttons when they are triggered, and for vectors in each frame with a new value other than 0.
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
  uint32_t _firstPress = 0;  // earlier presses are ignored
  Vec2 _value;
  bool _isNew = false;  // the value wasn't reported yet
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

// A way of controlling the game, such as "Desktop": selects the bindings of its group.
struct ControlScheme {
  ENGINE_RECORD(ControlScheme)
  std::string name;
  std::string group;
};

// All actions of the program, made from a text:
//
//   { "schemes": [ {"name": "Desktop", "group": "Desktop"}, {"name": "TouchScreen", "group": "TouchScreen"} ],
//     "maps": [ { "map": "Gameplay", "actions": [
//       { "action": "Jump", "bindings": [ {"path": "<Keyboard>/space"}, {"path": "<Gamepad>/buttonSouth"} ] },
//       { "action": "Look", "kind": "vector", "bindings": [
//         {"path": "<Mouse>/delta", "groups": ["Desktop"], "processors": ["ScaleVector2(x=0.1,y=0.1)"]} ] } ] } ] }
//
// InputBinding.h describes the forms of bindings. All actions are disabled at first. InputDevices::Current has to
// outlive the set.
class InputActionSet {
 public:
  // Throws for an invalid text, and for unknown paths and processors.
  explicit InputActionSet(std::string_view description);
  InputActionSet(const InputActionSet&) = delete;
  InputActionSet& operator=(const InputActionSet&) = delete;
  ~InputActionSet();

  const std::vector<std::unique_ptr<InputActionMap>>& Maps() const { return _maps; }
  InputActionMap* FindMap(std::string_view name) const;
  // Finds an action by its name in any map, or by "Gameplay/Jump".
  InputAction* FindAction(std::string_view name) const;
  const ControlScheme* FindScheme(std::string_view name) const;

  void Enable();
  void Disable();

  // With a mask, only the bindings of that group and those without a group are used.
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
