#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}
namespace items {
class ContainerChangedEventArgs;
class ItemBrokenEventArgs;
}  // namespace items

namespace battle {

class BattleSession;
class ObjectsPool;

// For clients with presentation: the clothes of figures show when something in them breaks, or is put into them.
// CharacterVisualSystem dresses the figures.
class EquipmentPresentationUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(EquipmentPresentationUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnItemBroken(const items::ItemBrokenEventArgs& eventArgs) const;
  void OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs) const;

  engine::EntityQuery _newFigures;
  ObjectsPool* _objectsPool = nullptr;
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
