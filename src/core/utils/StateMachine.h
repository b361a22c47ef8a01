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

// A described enumeration's name, any other one's number.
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

// Runs one of several states, each an identifier with up to three functions. It never steps itself: the owner calls
// Update in its own step, and Shutdown at the end. Any function of a state may switch to another one.
template <class T>
class StateMachine {
 public:
  using StateFunc = std::function<void()>;

  StateMachine() : _name("[Generic SM]") {}
  explicit StateMachine(std::string_view name) : _name("[" + std::string(name) + " SM]") {}
  StateMachine(const StateMachine&) = delete;
  StateMachine& operator=(const StateMachine&) = delete;

  bool LogEnabled = true;

  // Throws for an identifier that is there already.
  void Add(T id, StateFunc enter, StateFunc update = {}, StateFunc leave = {}) {
    State state{id, std::move(enter), std::move(update), std::move(leave)};
    if (!_states.try_emplace(id, std::move(state)).second)
      throw engine::Argument("The state is there already: " + detail::StateText(id));
  }

  bool HasCurrentState() const { return _currentState; }
  // Throws when there is none.
  const T& CurrentState() const {
    if (!_currentState) throw engine::InvalidOperation(_name + " has no current state");
    return _currentState->Id;
  }
  bool CurrentStateIs(const T& id) const { return _currentState && _currentState->Id == id; }

  // Leaves the current state and enters the other one, which may be the same. While the former is left it is still the
  // current one. Throws for an unknown identifier, as SwitchToOnNextUpdate does.
  void SwitchTo(const T& id) { SwitchTo(Find(id)); }
  // The last request before the update counts.
  void SwitchToOnNextUpdate(const T& id) { _nextState = &Find(id); }

  void Update() {
    if (_nextState) SwitchTo(*std::exchange(_nextState, nullptr));
    if (_currentState) Run(_currentState->Update);
  }

  // Leaves the current state. A switch that was asked for still comes with the next update.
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
  std::unordered_map<T, State> _states;  // its nodes stay where they are
  const State* _currentState = nullptr;
  const State* _nextState = nullptr;
};

}  // namespace core
