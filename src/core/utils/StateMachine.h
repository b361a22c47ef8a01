#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>

#include "engine/base/Error.h"
#include "engine/types/EnumInfo.h"

namespace core {

namespace detail {

void LogStateSwitch(std::string_view machine, std::string_view from, std::string_view to);

// The name of a value for described enumerations, otherwise its number.
template <class T>
std::string StateText(const T& id) {
  if constexpr (requires(engine::TypeBuilder<T> & t) { Describe(t); }) {
    return engine::EnumText(id);
  } else if constexpr (std::is_enum_v<T>) {
    return std::to_string(static_cast<std::underlying_type_t<T>>(id));
  } else if constexpr (std::is_arithmetic_v<T>) {
    return std::to_string(id);
  } else {
    return std::string(id);
  }
}

}  // namespace detail

// Runs one of several states, each with an identifier and up to three functions. The owner has to call Update
// regularly, and Shutdown at the end. Any function of a state may switch to another state.
template <class T>
class StateMachine {
 public:
  using StateFunc = std::function<void()>;

  StateMachine() : _name("[Generic SM]") {}
  explicit StateMachine(std::string_view name) : _name("[" + std::string(name) + " SM]") {}
  StateMachine(const StateMachine&) = delete;
  StateMachine& operator=(const StateMachine&) = delete;

  bool LogEnabled = true;

  // Throws for a duplicate identifier.
  void Add(T id, StateFunc enter, StateFunc update = {}, StateFunc leave = {}) {
    State state{id, std::move(enter), std::move(update), std::move(leave)};
    if (!_states.try_emplace(id, std::move(state)).second)
      throw engine::Argument("The state is there already: " + detail::StateText(id));
  }

  bool HasCurrentState() const { return _currentState; }
  // Throws when there is no current state.
  const T& CurrentState() const {
    if (!_currentState) throw engine::InvalidOperation(_name + " has no current state");
    return _currentState->Id;
  }
  bool CurrentStateIs(const T& id) const { return _currentState && _currentState->Id == id; }

  // Leaves the current state and enters the other one, which may be the same. The old state is still the current one
  // while its leave function runs. Throws for an unknown identifier, like SwitchToOnNextUpdate.
  void SwitchTo(const T& id) { SwitchTo(Find(id)); }
  // If it is called several times before the update, the last call counts.
  void SwitchToOnNextUpdate(const T& id) { _nextState = &Find(id); }

  void Update() {
    if (_nextState) SwitchTo(*std::exchange(_nextState, nullptr));
    if (_currentState) Run(_currentState->Update);
  }

  // Leaves the current state. A switch for the next update still happens.
  void Shutdown() {
    if (_currentState) Run(_currentState->Leave);
    _currentState = nullptr;
  }

 private:
  struct State {
    T Id;
    StateFunc Enter, Update, Leave;
  };

  const State& Find(const T& id) const {
    auto found = _states.find(id);
    if (found == _states.end()) throw engine::KeyNotFound(detail::StateText(id));
    return found->second;
  }
  void SwitchTo(const State& state) {
    if (LogEnabled)
      detail::LogStateSwitch(_name, _currentState ? detail::StateText(_currentState->Id) : std::string(),
                             detail::StateText(state.Id));
    if (_currentState) Run(_currentState->Leave);
    _currentState = &state;
    Run(state.Enter);
  }
  static void Run(const StateFunc& function) {
    if (function) function();
  }

  const std::string _name;
  std::unordered_map<T, State> _states;  // references to the states stay valid
  const State* _currentState = nullptr;
  const State* _nextState = nullptr;
};

}  // namespace core
