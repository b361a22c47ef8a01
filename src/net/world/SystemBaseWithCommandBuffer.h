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
// In Describe, use engine::System as the base. An override of OnCreate has to call this class's OnCreate first.
template <class Point>
class SystemBaseWithCommandBuffer : public engine::System {
 protected:
  void OnCreate() override { _commandBufferSystem = &GetWorld().template GetOrCreate<Point>(); }

  Point& CommandBufferSystem() const { return *_commandBufferSystem; }
  engine::CommandBuffer& Commands() const { return _commandBufferSystem->Commands(); }

 private:
  Point* _commandBufferSystem = nullptr;
};

}  // namespace net
