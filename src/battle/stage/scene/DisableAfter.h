#pragma once

#include "engine/scene/Component.h"

namespace battle {

// Deactivates its object some time after the object was activated.
class DisableAfter final : public engine::Component {
 public:
  ENGINE_TYPE(DisableAfter)

  void OnCreate() override;
  void OnUpdate() override;
  void OnDisable() override { _timer = _duration; }

 private:
  float _duration = 0;  // seconds; with 0 the object is never visible
  float _timer = 0;
};

}  // namespace battle
