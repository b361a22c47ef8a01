#pragma once

#include <memory>
#include <string>
#include <unordered_map>

#include "battle/stage/scene/HybridCompanion.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace items {
class Item;
}
namespace battle {

class ISoundSystem;
struct DroppedItemModel;

// Finds the visuals of dropped items, and gives the items a body of the same shape. Clients show the visuals. Other
// worlds load each kind of visual once to measure it, and make one only for items that need their own: weapons with
// parts, and containers that throw out items.
class DroppedItemVisualSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemVisualSystem)
  DroppedItemVisualSystem();
  ~DroppedItemVisualSystem() override;
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  // False when the visual isn't ready and the next update has to try again.
  bool TryInitializeDroppedItemVisual(engine::Entity entity);
  // Uses the visual that the item had on its owner.
  bool TryInitializeDroppedItemFromEquipmentVisual(engine::Entity entity, const core::UniqueId& itemId,
                                                   TransformationCopyType copyType);
  void RequestVisual(engine::Entity entity, const std::string& address, TransformationCopyType copyType);
  // False while the model is loaded, and when the item gets a visual of its own instead.
  bool TryMeasureModel(engine::Entity entity);
  void UpdateParts(engine::Entity entity);
  void CompleteVisual(engine::Entity entity);
  void OnItemVisualChangedHandler(const core::UniqueId& itemId);

  engine::EntityQuery _newItems;
  engine::EntityQuery _changedItems;
  engine::EntityQuery _changedVisuals;
  ISoundSystem* _soundSystem = nullptr;
  core::EventManager* _eventManager = nullptr;
  std::unordered_map<std::string, std::unique_ptr<DroppedItemModel>> _models;  // by address
  engine::Ref<engine::SceneObject> _measuringPlace;
};

}  // namespace battle
