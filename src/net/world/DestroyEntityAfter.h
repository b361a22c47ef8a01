#pragma once

#include "engine/types/TypeInfo.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// Destroys its entity at the end of the first tick in which Duration is negative.
struct DestroyEntityAfter {
  ENGINE_RECORD(DestroyEntityAfter)
  float Duration = 0;  // seconds left
};

class DestroyEntityAfterSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(DestroyEntityAfterSystem)

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _entities;
};

}  // namespace net
