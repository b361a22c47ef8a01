#pragma once

#include <cstdint>
#include <string>

namespace ui {

// The name, activity and side of a figure on the global map.
struct UnitDescription {
  enum class State : uint8_t { None, Searching, OnTheWay };

  std::string Name;
  State CurrentState = State::None;
  bool IsEnemy = false;
};

}  // namespace ui
