#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Handle the use of objects of the map: see ActiveObjects.h.
namespace core {
class EventManager;
}

namespace battle {

class BattleSession;

// For servers. Publishes the use of objects for quests and scripts. Afterwards the player can't use the object until it
// is activated again, unless it is there for everyone. Objects that have to be held count when their duration is over.
class ActiveObjectsInteractionSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                             public engine::IInjectable {
 public:
  ENGINE_TYPE(ActiveObjectsInteractionSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Use(engine::Entity object, int32_t playerId, uint32_t tick);

  engine::EntityQuery _usedObjects, _heldObjects, _performedEvents;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// For servers: measures how long players hold objects. A player who does something else, or dies, has let go.
class ContinuouslyInteractionUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(ContinuouslyInteractionUpdateSystem)
  static void Place(engine::SystemPlace& p);
  // Call it for an object with an Interaction: the character begins to hold it. `isCountable` is returned in the
  // ContinuouslyInteractionPerformedEvent.
  static void StartInteraction(engine::World& world, engine::CommandBuffer& commands, engine::Entity object,
                               bool isCountable);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _heldObjects;
};

// For clients: lets the player use an object, or stops that, as the server's messages say.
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
