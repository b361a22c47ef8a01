#pragma once

#include "engine/entity/SystemGroup.h"

namespace engine {

// Runs a group in steps of a fixed length, as many as the world's time has room for; what is left of it stays for the
// next update. During a step the world's time is that of the step. The fixed-step group starts with one of these.
class FixedRateManager final : public IRateManager {
 public:
  explicit FixedRateManager(float interval = 1 / 60.0f) : _interval(interval) {}

  bool ShouldUpdate(SystemGroup& group) override;

 private:
  float _interval;
  double _owed = 0;
  int _left = 0;  // steps of this update, with the running one
};

}  // namespace engine
