#pragma once

#include "engine/entity/System.h"

namespace battle {

// Hides dropped items with an ItemGhostIrrelevant from all clients that are there now: these have made the item by
// themselves. Clients that come later get it like any other.
class ItemRelevancyUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(ItemRelevancyUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _items;
  engine::EntityQuery _connections;
};

}  // namespace battle
