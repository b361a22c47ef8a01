#pragma once

#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/System.h"

namespace battle {

// For clients with presentation: shows dropped items.
class DroppedItemVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(DroppedItemVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  // False when the visual isn't ready and the next update has to try again.
  bool TryInitializeVisual(engine::Entity entity);
  // Uses the visual that the item had in its owner's hands.
  bool TryBorrowVisual(engine::Entity entity, const core::UniqueId& itemId, TransformationCopyType copyType);

  engine::EntityQuery _newItems;
  engine::EntityQuery _newVisuals;
};

}  // namespace battle
