#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// The player of a connection. Servers have it on every connection until the connection is lost.
struct AcceptedConnection {
  int32_t PlayerId = -1;     // -1 until the player is accepted
  core::UniqueId AccountId;  // empty until the player is accepted
};

// Adds AcceptedConnection to new connections. The battle's state decides later which players are accepted.
class AcceptConnectionSystem final : public SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(AcceptConnectionSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newConnections;
};

}  // namespace net
