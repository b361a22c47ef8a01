#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace battle {

// Lets players use its object. Its collider is what they have to look at or stand by.
class InteractiveObjectAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(InteractiveObjectAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _easyInteraction = false;
  int32_t _initialState = 0;
};

}  // namespace battle
