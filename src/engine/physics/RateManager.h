#pragma once

#include "engine/entity/SystemGroup.h"

namespace engine {

// Runs a group in steps of a fixed length, as many as fit into the world's time; the rest stays for the next update.
// During a step, the world's time is that of the step. The fixed-step group has such a manager by default.
class FixedRateManager final : public IRateManager {
 public:
  explicit FixedRateManager(float interval = 1 / 60.0f) : _interval(interval) {}

  bool ShouldUpdate(SystemGroup& group) override;

 private:
  float _interval;
  double _owed = 0;
  int _left = 0;  // the steps left in this update, including the running one
};

}  // namespace engine
