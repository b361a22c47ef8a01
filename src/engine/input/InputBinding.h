#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

class InputControl;
enum class InputActionKind : uint8_t;

// A binding of an action, as the text describes it. It has one of these forms:
//
//   {"path": "<Gamepad>/rightTrigger", "processors": ["AxisDeadzone"], "groups": ["Desktop", "TouchScreen"]}
//   {"up": "<Keyboard>/w", "down": "<Keyboard>/s", "left": "<Keyboard>/a", "right": "<Keyboard>/d"}
//   {"modifier": "<Keyboard>/leftShift", "path": "<Keyboard>/t"}
//
// Four keys form a vector of length 1 at most. A modifier has to be held first; other bindings of the key still work.
// Processors: "AxisDeadzone" reads 0 up to 0.125 and 1 from 0.925 on, "ScaleVector2(x=0.1,y=0.1)" multiplies.
struct InputBindingData {
  ENGINE_RECORD(InputBindingData)
  std::string path;
  std::string modifier;
  std::string up, down, left, right;
  std::vector<std::string> groups;
  std::vector<std::string> processors;
};

struct InputActionData {
  ENGINE_RECORD(InputActionData)
  std::string action;
  InputActionKind kind = {};
  std::vector<InputBindingData> bindings;
};

// Compensates for worn sticks and triggers, which don't reach exactly 0 and 1.
float ApplyDeadzone(float value);

class InputBinding {
 public:
  // Throws for unknown paths and processors.
  explicit InputBinding(const InputBindingData& data);

  const InputBindingData& Data() const { return _data; }

  bool Passes(const std::optional<std::string>& mask) const;
  void SetActive(bool active) { _isActive = active; }

  // Ignores presses before `firstPress`, see InputControl::PressNumber.
  Vec2 Read(uint32_t firstPress) const;

 private:
  // The controls of a path: for "<Gamepad>" the real and the virtual one, for all others twice the same control.
  using Source = std::array<const InputControl*, 2>;
  struct Processor {
    bool isDeadzone = false;
    Vec2 scale = {1, 1};
  };

  static Source FindSource(const std::string& path);
  static Processor ReadProcessor(std::string_view text);
  static const InputControl& Strongest(const Source& source);

  InputBindingData _data;
  bool _isComposite;  // made of four keys
  Source _source = {};
  Source _modifier = {};
  std::array<Source, 4> _directions = {};  // up, down, left, right
  std::vector<Processor> _processors;
  bool _isActive = true;  // false: excluded by the mask
};

}  // namespace engine
