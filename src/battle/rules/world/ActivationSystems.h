#pragma once

#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

// Activate objects of the map for single players: see ActiveObjects.h.
namespace battle {

class BattleSession;
class PlaceItemRequestHandler;

// Lets players use the objects that their quests need.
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

// Lets players place items in the objects that their quests name. Tells the player's client again at each request.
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

// For clients: lets the player place items in an object, or stops that, as the server's messages say.
class PlaceItemDestinationHandleClientSystem final : public engine::System {
 public:
  ENGINE_TYPE(PlaceItemDestinationHandleClientSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _commands;
  engine::EntityQuery _destinationsObjects;
};

// Places the chosen items when the player uses the object.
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
