#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace battle {

// Lets players use its object. Players have to look at the object's collider, or stand near it.
class InteractiveObjectAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(InteractiveObjectAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _easyInteraction = false;
  int32_t _initialState = 0;
};

}  // namespace battle
