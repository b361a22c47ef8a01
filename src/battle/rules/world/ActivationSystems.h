#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Have objects of the map be there for a player: see ActiveObjects.h.
namespace battle {

class BattleSession;
class PlaceItemRequestHandler;

// Lets players use objects that their quests are about.
class ObjectOnSceneActivationServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                                  public engine::IInjectable {
 public:
  ENGINE_TYPE(ObjectOnSceneActivationServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _requests;
  engine::EntityQuery _objects;
  BattleSession* _battleSession = nullptr;
};

// Lets players place items in objects, for tasks of their quests. Tells them again whenever it is asked.
class PlaceItemDestinationActivationServerSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(PlaceItemDestinationActivationServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _requests;
  engine::EntityQuery _destinationObjects;
  BattleSession* _battleSession = nullptr;
};

// The same on the client, as the server says.
class PlaceItemDestinationHandleClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(PlaceItemDestinationHandleClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _activations;
  engine::EntityQuery _deactivations;
  engine::EntityQuery _destinationsObjects;
};

// Places items when the player uses the object.
class PlaceItemInteractionServerSystem final : public net::SystemBaseWithCommandBuffer<engine::EndSimulationPoint>,
                                               public engine::IInjectable {
 public:
  ENGINE_TYPE(PlaceItemInteractionServerSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _interactions;
  engine::EntityQuery _performedEvents;
  PlaceItemRequestHandler* _requestHandler = nullptr;  // null in the shelter
};

}  // namespace battle
