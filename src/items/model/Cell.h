#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

#include "engine/types/TypeInfo.h"

namespace items {

// A place in a grid of items: column and row, counted from the upper left.
struct Cell {
  ENGINE_RECORD(Cell)
  int32_t I = 0;
  int32_t J = 0;

  static const Cell None;  // no cell; Cell() is the first cell

  std::string ToLogText() const;  // "(3, 1)"

  friend constexpr Cell operator+(Cell a, Cell b) { return {a.I + b.I, a.J + b.J}; }
  friend constexpr Cell operator-(Cell a, Cell b) { return {a.I - b.I, a.J - b.J}; }
  friend constexpr bool operator==(Cell, Cell) = default;
};

inline constexpr Cell Cell::None{-1, -1};

// The size of an item, in cells.
struct ItemSize {
  ENGINE_RECORD(ItemSize)
  int32_t Width = 0;
  int32_t Height = 0;

  static const ItemSize Zero;

  constexpr ItemSize Swapped() const { return {Height, Width}; }
  std::string ToLogText() const;  // "Width=2;Height=1"

  friend constexpr ItemSize operator+(ItemSize a, ItemSize b) { return {a.Width + b.Width, a.Height + b.Height}; }
  friend constexpr ItemSize operator-(ItemSize a, ItemSize b) { return {a.Width - b.Width, a.Height - b.Height}; }
  friend constexpr bool operator==(ItemSize, ItemSize) = default;
};

inline constexpr ItemSize ItemSize::Zero{};

// The hash of a pair of coordinates, the same on every platform.
constexpr int32_t HashOf(Cell cell) {
  return static_cast<int32_t>(static_cast<uint32_t>(cell.J) ^ (static_cast<uint32_t>(cell.I) * 397));
}
constexpr int32_t HashOf(ItemSize size) {
  return HashOf(Cell{size.Width, size.Height});
}

}  // namespace items

template <>
struct std::hash<items::Cell> {
  size_t operator()(items::Cell cell) const noexcept { return static_cast<uint32_t>(items::HashOf(cell)); }
};
template <>
struct std::hash<items::ItemSize> {
  size_t operator()(items::ItemSize size) const noexcept { return static_cast<uint32_t>(items::HashOf(size)); }
};
