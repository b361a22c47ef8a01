#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

// Predicts a word of a row from the same word of three older rows, so that a steady change needs no data. Server and
// client both calculate it, with integers.
class DeltaPredictor {
 public:
  // The tick of the row, and those of the older rows, the newest first. All ticks have to differ.
  DeltaPredictor(uint32_t tick, uint32_t t0, uint32_t t1, uint32_t t2)
      : _check(Factor(t0 - t1, t1 - t2)), _factor(Factor(tick - t0, t0 - t1)) {}

  uint32_t operator()(uint32_t w0, uint32_t w1, uint32_t w2) const {
    if (w0 == w1) return w0;
    const int64_t b0 = static_cast<int32_t>(w0), b1 = static_cast<int32_t>(w1), b2 = static_cast<int32_t>(w2);
    // use the slope only if it would have predicted the newest value better than no change
    const int64_t expected = b1 + (b1 - b2) * _check / 256;
    if (Distance(b0, expected) >= Distance(b0, b1)) return w0;
    return static_cast<uint32_t>(b0 + (b0 - b1) * _factor / 256);
  }

 private:
  // In units of 1/256. The limit keeps the products within 64 bits for all ticks.
  static int64_t Factor(uint32_t span, uint32_t of) {
    return std::min<int64_t>(int64_t{256} * span / std::max(of, 1u), int64_t{1} << 30);
  }
  static int64_t Distance(int64_t a, int64_t b) { return a < b ? b - a : a - b; }

  int64_t _check;
  int64_t _factor;
};

}  // namespace engine
