#pragma once

#include "engine/render/VirtualCamera.h"

namespace battle {

// Shakes the camera whenever its object appears.
class ImpulseOnEnable final : public engine::Component {
 public:
  ENGINE_TYPE(ImpulseOnEnable)

  void OnStart() override;
  void OnEnable() override;

 private:
  engine::Ref<engine::ImpulseSource> _source;
  bool _started = false;
};

}  // namespace battle
