#pragma once

#include <unordered_set>

#include "engine/entity/Query.h"
#include "engine/entity/System.h"

namespace battle {

// For servers: sets dropped items at rest that have lain still for a second, so that much loot costs little.
// DroppedItemBody wakes them when their bodies change.
class DroppedItemRestSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemRestSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _items;
  std::unordered_set<engine::Entity> _seen;  // items that were there the last time
};

}  // namespace battle
