#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/World.h"

namespace net {

// A system whose changes of the world are applied later, at a certain point of the tick:
//
//   class DoorClosingSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
//     ...
//     void OnUpdate() override { Commands().Remove<IsOpen>(door); }
//   };
//
// In Describe, use engine::System as the base.
template <class Point>
class SystemBaseWithCommandBuffer : public engine::System {
 protected:
  Point& CommandBufferSystem() const {
    if (!_commandBufferSystem) _commandBufferSystem = &GetWorld().template GetOrCreate<Point>();
    return *_commandBufferSystem;
  }
  engine::CommandBuffer& Commands() const { return CommandBufferSystem().Commands(); }

 private:
  mutable Point* _commandBufferSystem = nullptr;  // found at the first use
};

}  // namespace net
