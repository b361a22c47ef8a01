#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// On every connection of a server, until it is lost: the player who came over it.
struct AcceptedConnection {
  int32_t PlayerId = -1;     // -1 until a player is let in
  core::UniqueId AccountId;  // empty until then
};

// Notes new connections. Who may play is decided later, by the state of the battle.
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
