#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/World.h"

namespace net {

// A system that leaves its changes of the world to be made at one point of the tick:
//
//   class DoorClosingSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
//     ...
//     void OnUpdate() override { Commands().Remove<IsOpen>(door); }
//   };
//
// In Describe its base is engine::System. One that overrides OnCreate calls this one's first.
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
