#pragma once

#include "battle/scene/EntityVisuals.h"
#include "engine/entity/System.h"

namespace battle {

// Clients that show something: lets players see what lies around.
class DroppedItemVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _newItems;
  engine::EntityQuery _takenItems;
  EntityVisuals _visuals;
};

}  // namespace battle
