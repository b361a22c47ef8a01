#pragma once

#include "engine/entity/System.h"
#include "engine/types/TypeInfo.h"

namespace net {

// A replica that this client must not see: a list on its connection, there once the player is ready for battle. Others
// add to it; what is gone leaves it by itself.
struct GhostIrrelevantCollection {
  ENGINE_RECORD(GhostIrrelevantCollection)
  engine::Entity GhostEntity;
};

// Hides what is on those lists, in each tick before the snapshots.
class GhostRelevancyUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(GhostRelevancyUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _connections;
};

// Puts each connection where its player's character is, so that it gets what is near first.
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
