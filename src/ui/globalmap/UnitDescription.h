#pragma once

#include <cstdint>
#include <string>

namespace ui {

// What the global map says of one of its figures.
struct UnitDescription {
  enum class State : uint8_t { None, Searching, OnTheWay };

  std::string Name;
  State CurrentState = State::None;
  bool IsEnemy = false;
};

}  // namespace ui
