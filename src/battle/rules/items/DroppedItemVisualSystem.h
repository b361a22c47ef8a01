#pragma once

#include "battle/stage/scene/HybridCompanion.h"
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
  // False when it has to be tried again.
  bool TryInitializeVisual(engine::Entity entity);
  // The one in its owner's hands.
  bool TryBorrowVisual(engine::Entity entity, const core::UniqueId& itemId, TransformationCopyType copyType);

  engine::EntityQuery _newItems;
  engine::EntityQuery _newVisuals;
};

}  // namespace battle
