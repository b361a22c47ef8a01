#pragma once

#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"

namespace core {
class EventManager;
}

namespace battle {

class BattleSession;

// Has players pick up what lies around, and clears away what they have taken, whichever way.
class DroppedItemPickupServerSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(DroppedItemPickupServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void PickUp(engine::Entity entity);

  engine::EntityQuery _interactions;
  engine::EntityQuery _pickableItems;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
