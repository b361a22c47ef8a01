/*
 * Turns the description of a binding into pointers to controls and a list of processors, then
 * computes the binding's value on request. Paths and processors are resolved once, in the
 * constructor, so mistakes in the text appear when it is loaded. Read picks the stronger of the
 * real and virtual control, applies the conditions on presses and modifiers, and processes the
 * value.
 */
#include "engine/input/InputBinding.h"

#include <cmath>

#include "engine/base/Error.h"
#include "engine/base/Text.h"
#include "engine/input/Devices.h"
#include "engine/input/InputActions.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

float ApplyDeadzone(float value) {
  constexpr float kStart = 0.125f, kEnd = 0.925f;
  // Rescales the range between the limits and keeps the sign: -0.5 gives -(0.5 - 0.125) / 0.8 =
  // -0.46875.
  return std::copysign(std::clamp((std::abs(value) - kStart) / (kEnd - kStart), 0.0f, 1.0f), value);
}

void InputBindingData::Describe(TypeBuilder<InputBindingData>& t) {
  t.Field("path", &InputBindingData::path);
  t.Field("modifier", &InputBindingData::modifier);
  t.Field("up", &InputBindingData::up);
  t.Field("down", &InputBindingData::down);
  t.Field("left", &InputBindingData::left);
  t.Field("right", &InputBindingData::right);
  t.Field("groups", &InputBindingData::groups);
  t.Field("processors", &InputBindingData::processors);
}

InputBinding::InputBinding(const InputBindingData& data) : _data(data) {
  if (!data.path.empty()) _source = FindSource(data.path);
  if (!data.modifier.empty()) _modifier = FindSource(data.modifier);
  _isComposite = data.path.empty();
  // Without a path, all four directions are required, since FindSource throws for an empty one.
  if (_isComposite)
    _directions = {FindSource(data.up), FindSource(data.down), FindSource(data.left), FindSource(data.right)};
  for (const std::string& processor : data.processors) _processors.push_back(ReadProcessor(processor));
}

InputBinding::Source InputBinding::FindSource(const std::string& path) {
  InputDevices& devices = InputDevices::Current();
  const Source source = {devices.Find(path), devices.FindVirtual(path)};
  // Checking the first is enough: the virtual gamepad has the same control names as the real one.
  if (!source[0]) throw Argument("there is no control " + path);
  return source;
}

InputBinding::Processor InputBinding::ReadProcessor(std::string_view text) {
  constexpr std::string_view kScaleX = "ScaleVector2(x=", kScaleY = ",y=";
  if (text == "AxisDeadzone") return {.isDeadzone = true};
  const size_t middle = text.find(kScaleY);
  // In "ScaleVector2(x=0.1,y=0.2)", x is the text between the two markers, and y the rest without
  // the bracket.
  if (text.starts_with(kScaleX) && text.ends_with(')') && middle != std::string_view::npos) {
    const auto x = ParseFloat(text.substr(kScaleX.size(), middle - kScaleX.size()));
    const auto y = ParseFloat(text.substr(middle + kScaleY.size(), text.size() - middle - kScaleY.size() - 1));
    if (x && y) return {.scale = {*x, *y}};
  }
  throw Argument("there is no input processor " + std::string(text));
}

bool InputBinding::Passes(const std::optional<std::string>& mask) const {
  return !mask || _data.groups.empty() || std::ranges::count(_data.groups, *mask) > 0;
}

const InputControl& InputBinding::Strongest(const Source& source) {
  return LengthSquared(source[1]->Value()) > LengthSquared(source[0]->Value()) ? *source[1] : *source[0];
}

Vec2 InputBinding::Read(uint32_t firstPress) const {
  if (!_isActive) return {};
  Vec2 value;
  if (_isComposite) {
    const auto held = [this](size_t direction) { return Strongest(_directions[direction]).IsPressed() ? 1.0f : 0.0f; };
    // Opposite keys cancel each other; up and right give (1, 1), shortened to about (0.71, 0.71).
    value = NormalizeOrZero(Vec2{held(3) - held(2), held(0) - held(1)});
  } else {
    const InputControl& control = Strongest(_source);
    // The number matters only while the control is pressed, because a released one keeps that of
    // its last press.
    if (control.IsPressed() && control.PressNumber() < firstPress) return {};
    if (_modifier[0]) {
      const InputControl& modifier = Strongest(_modifier);
      // Press numbers show the order: modifier 5 and key 6 count, key 5 and modifier 6 don't.
      if (!modifier.IsPressed() || modifier.PressNumber() > control.PressNumber()) return {};
    }
    value = control.Value();
  }
  // Processors run in the order of the text, each on the result of the one before.
  for (const Processor& processor : _processors)
    value = processor.isDeadzone ? Vec2{ApplyDeadzone(value.x), ApplyDeadzone(value.y)} : value * processor.scale;
  return value;
}

}  // namespace engine
