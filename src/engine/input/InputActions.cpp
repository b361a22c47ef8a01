/*
 * Builds maps of actions from a text and turns the values of their bindings into action values and
 * events. A set registers itself with the input devices, whose input step calls its Update in each
 * frame. Each enabled action then reads its strongest binding, compares the result with its
 * previous value and calls its handlers if it was triggered or has a new value. A binding mask
 * only switches bindings on and off; the actions stay the same.
 */
#include "engine/input/InputActions.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/input/Devices.h"
#include "engine/math/Vector.h"
#include "engine/serial/Json.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

struct MapData {
  ENGINE_RECORD(MapData)
  std::string map;
  std::vector<InputActionData> actions;
};

struct SetData {
  ENGINE_RECORD(SetData)
  std::vector<ControlScheme> schemes;
  std::vector<MapData> maps;
};

void MapData::Describe(TypeBuilder<MapData>& t) {
  t.Field("map", &MapData::map);
  t.Field("actions", &MapData::actions);
}

void SetData::Describe(TypeBuilder<SetData>& t) {
  t.Field("schemes", &SetData::schemes);
  t.Field("maps", &SetData::maps);
}

template <class T>
T* FindByName(const std::vector<std::unique_ptr<T>>& list, std::string_view name) {
  const auto found = std::ranges::find(list, name, [](const auto& each) -> const std::string& { return each->Name(); });
  return found == list.end() ? nullptr : found->get();
}

}  // namespace

void Describe(TypeBuilder<InputActionKind>& t) {
  t.Value("button", InputActionKind::Button).Value("vector", InputActionKind::Vector);
}

void InputActionData::Describe(TypeBuilder<InputActionData>& t) {
  t.Field("action", &InputActionData::action);
  t.Field("kind", &InputActionData::kind);
  t.Field("bindings", &InputActionData::bindings);
}

void ControlScheme::Describe(TypeBuilder<ControlScheme>& t) {
  t.Field("name", &ControlScheme::name);
  t.Field("group", &ControlScheme::group);
}

// --- One action

InputAction::InputAction(const InputActionData& data) : _name(data.action), _kind(data.kind) {
  for (const InputBindingData& binding : data.bindings) _bindings.emplace_back(binding);
}

void InputAction::Enable() {
  // Enabling twice must not move _firstPress, or a button held since the first call would be
  // ignored.
  if (std::exchange(_isEnabled, true)) return;
  if (_kind == InputActionKind::Button) {
    // If the last press has number 7, only presses from 8 on count. That excludes a button held
    // now, and also a press that was sent but isn't visible yet.
    _firstPress = InputControl::LastPress() + 1;
  } else {
    _value = Read();
    // The value is taken at once, so the next Update may see no change; this flag makes it report
    // the value anyway.
    _isNew = true;
  }
}

void InputAction::Disable() {
  _isEnabled = false;
  _value = {};
  _isTriggered = false;
}

float InputAction::Value() const {
  return _kind == InputActionKind::Button ? _value.x : Length(_value);
}

Vec2 InputAction::Read() const {
  Vec2 strongest;
  for (const InputBinding& binding : _bindings) {
    const Vec2 value = binding.Read(_firstPress);
    // With equal lengths, the earlier binding wins.
    if (LengthSquared(value) > LengthSquared(strongest)) strongest = value;
  }
  return strongest;
}

void InputAction::Update() {
  if (!_isEnabled) return;
  const Vec2 before = std::exchange(_value, Read());
  // A change from 0.3 to 0.6 triggers the action, one from 0.6 to 0.9 doesn't.
  _isTriggered = Length(_value) >= InputControl::kPressPoint && Length(before) < InputControl::kPressPoint;
  // The exchange stands first because || would skip it after a change of the value, and the flag
  // would stay set.
  const bool isNew = std::exchange(_isNew, false) || _value != before;
  if (_kind == InputActionKind::Button ? _isTriggered : isNew && _value != Vec2()) _performed.Raise(*this);
}

// --- Maps and sets

InputAction* InputActionMap::Find(std::string_view action) const {
  return FindByName(_actions, action);
}

void InputActionMap::Enable() {
  for (const auto& action : _actions) action->Enable();
}
void InputActionMap::Disable() {
  for (const auto& action : _actions) action->Disable();
}

InputActionSet::InputActionSet(std::string_view description) {
  auto data = FromJson<SetData>(description, JsonOptions::Plain());
  _schemes = std::move(data.schemes);
  for (const MapData& mapData : data.maps) {
    InputActionMap& map = *_maps.emplace_back(std::make_unique<InputActionMap>());
    map._name = mapData.map;
    for (const InputActionData& action : mapData.actions) map._actions.push_back(std::make_unique<InputAction>(action));
  }
  // Comes last: if reading the text or a binding throws, no destructor runs, and the list would
  // keep a pointer to a dead set.
  InputDevices::Current()._actionSets.push_back(this);
}

InputActionSet::~InputActionSet() {
  // Replaces instead of erasing, because the input step may be going through the list right now.
  std::ranges::replace(InputDevices::Current()._actionSets, this, nullptr);
}

InputActionMap* InputActionSet::FindMap(std::string_view name) const {
  return FindByName(_maps, name);
}

InputAction* InputActionSet::FindAction(std::string_view name) const {
  const size_t slash = name.find('/');
  // With a slash, only the named map is searched; an unknown map gives null.
  if (slash != std::string_view::npos) {
    const InputActionMap* map = FindMap(name.substr(0, slash));
    return map ? map->Find(name.substr(slash + 1)) : nullptr;
  }
  // If several maps have an action of this name, the first map in the text wins.
  for (const auto& map : _maps)
    if (InputAction* action = map->Find(name)) return action;
  return nullptr;
}

const ControlScheme* InputActionSet::FindScheme(std::string_view name) const {
  const auto scheme = std::ranges::find(_schemes, name, &ControlScheme::name);
  return scheme == _schemes.end() ? nullptr : &*scheme;
}

void InputActionSet::Enable() {
  for (const auto& map : _maps) map->Enable();
}
void InputActionSet::Disable() {
  for (const auto& map : _maps) map->Disable();
}

void InputActionSet::SetBindingMask(std::optional<std::string> group) {
  _mask = std::move(group);
  // Without a mask, every binding passes and becomes active again.
  for (const auto& map : _maps)
    for (const auto& action : map->_actions)
      for (InputBinding& binding : action->_bindings) binding.SetActive(binding.Passes(_mask));
}

void InputActionSet::Update() {
  // Handlers run within each action's Update, so one that reads a later action of the set finds
  // its previous value.
  for (const auto& map : _maps)
    for (const auto& action : map->_actions) action->Update();
}

}  // namespace engine
