#pragma once

#include "engine/entity/System.h"
#include "engine/types/TypeInfo.h"

namespace net {

// A replica that a client must not see. The connection has a list of them when the player is ready for battle. Other
// systems add replicas; destroyed ones are removed automatically.
struct GhostIrrelevantCollection {
  ENGINE_RECORD(GhostIrrelevantCollection)
  engine::Entity GhostEntity;
};

// Hides the replicas in these lists from their clients, in each tick before the snapshots.
class GhostRelevancyUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostRelevancyUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
};

// Sets the position of each connection to that of the player's character, so that near objects are sent first.
class GhostConnectionPositionUpdateServerSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostConnectionPositionUpdateServerSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
};

}  // namespace net
