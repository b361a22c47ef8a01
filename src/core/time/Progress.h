#pragma once

#include <cstdint>

namespace core {

// The progress of an operation, in bytes or any other unit.
struct Progress {
  enum class Bytes : uint8_t { B, KB, MB, GB };
  struct Amount {
    float Value;
    Bytes Unit;
  };

  float Current = 0;
  float Target = 0;

  float GetPercent() const;  // 0 without a target
  // Uses the largest unit in which the amount is at least 1.
  static Amount ConvertBytes(float bytes);
  Amount ConvertCurretBytes() const { return ConvertBytes(Current); }
  Amount ConvertTargetBytes() const { return ConvertBytes(Target); }
};

}  // namespace core
