#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// What happens when players use objects of the map: see ActiveObjects.h.
namespace core {
class EventManager;
}

namespace battle {

class BattleSession;

// Servers. Whoever has used an object can't use it again until it is activated for him anew, unless it is there for
// everyone. Quests and scripts hear of it. Objects that have to be held are used when they were held long enough.
class ActiveObjectsInteractionSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(ActiveObjectsInteractionSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void StartHolding(engine::Entity object);
  void Use(engine::Entity object, int32_t playerId, uint32_t tick);

  engine::EntityQuery _usedObjects, _heldObjects, _performedEvents;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// Servers: the clock of all that has to be held. Who does something else meanwhile, or dies, has let go.
class ContinuouslyInteractionUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ContinuouslyInteractionUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _heldObjects;
};

// Clients: lets the player use an object, or no longer, as the server says.
class ActiveObjectsOnSceneHandleClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(ActiveObjectsOnSceneHandleClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _activations, _deactivations, _objects;
};

}  // namespace battle
