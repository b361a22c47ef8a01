/*
 * Carries permissions to use objects from the server to single players. Request entities name a
 * player and an object; the server systems send a message to that player's connection and record
 * the player in a list on the object. The client system replays the messages about placing items
 * into its own copy of the destination list. On the server, an interaction with an object that has
 * such a list, or a completed hold, goes on to the PlaceItemRequestHandler. Requests and messages
 * are entities that are destroyed as they are handled, so each takes effect once.
 */
#include "battle/rules/world/ActivationSystems.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/PlaceItemRequestHandler.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Interactions.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;
using engine::WorldKind;

// --- Objects that players can use

void ObjectOnSceneActivationServerSystem::Describe(engine::TypeBuilder<ObjectOnSceneActivationServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ObjectOnSceneActivationServerSystem::Place(engine::SystemPlace& p) {
  // OnUpdate dereferences the single GlobalGameTime without a check, so the system must require it
  // here.
  p.In("AfterPredictionSystemGroup").On(WorldKind::Server).Requires<net::GlobalGameTime>().NeedsServices();
}
void ObjectOnSceneActivationServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void ObjectOnSceneActivationServerSystem::OnCreate() {
  _requests = NewQuery().All<ActivateObjectOnSceneRequest>();
  // Objects that are there for everyone keep no list of players. A request that names one finds no
  // match here and ends without a message.
  _objects = NewQuery().All<ActiveObjectOnScene, DynamicList<AvailableFor>>().None<ActiveOnStartAndForEveryoneTag>();
}

void ObjectOnSceneActivationServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_requests, [&](Entity entity) {
    const ActivateObjectOnSceneRequest request = *world.Get<ActivateObjectOnSceneRequest>(entity);
    // Queued before the search, so a request is used up even if no object has its id.
    Commands().Destroy(entity);
    for (const Entity object : _objects.ToList()) {
      if (world.Get<ActiveObjectOnScene>(object)->Id != request.ObjectId) continue;
      // Sent before the list is checked, so a repeated request reaches the client again although
      // the list stays as it is. The server tick goes along because
      // ActiveObjectsOnSceneHandleClientSystem compares ticks to drop outdated messages.
      ClientActivationUtils::SendClientActivationCommand(Commands(), request.ObjectId,
                                                         world.Single<net::GlobalGameTime>()->Time.Tick,
                                                         _battleSession->GetPlayerConnection(request.PlayerId));
      auto& players = *world.Get<DynamicList<AvailableFor>>(object);
      if (std::ranges::count(players, request.PlayerId, &AvailableFor::PlayerId) > 0) continue;
      players.Add({request.PlayerId});
      break;
    }
  });
}

// --- Objects that players place items in

void PlaceItemDestinationActivationServerSystem::Describe(
    engine::TypeBuilder<PlaceItemDestinationActivationServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void PlaceItemDestinationActivationServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(WorldKind::Server).NeedsServices();
}
void PlaceItemDestinationActivationServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void PlaceItemDestinationActivationServerSystem::OnCreate() {
  _requests = NewQuery().All<InitializePlaceItemDestinationRequest>();
  // Unlike the query for activation above, this one doesn't leave out objects that are there for
  // everyone: the right to place items is kept per player on those too.
  _destinationObjects = NewQuery().All<ActiveObjectOnScene>();
}

// Returns the object's list of destinations; adds an empty list if it has none.
static DynamicList<PlaceItemDestination>& DestinationsOf(engine::World& world, Entity object) {
  using List = DynamicList<PlaceItemDestination>;
  List* destinations = world.Get<List>(object);
  // A missing list and an empty one are different things to the queries: the component is added
  // only when the first destination is about to be stored.
  return destinations ? *destinations : *world.Add(object, List());
}

void PlaceItemDestinationActivationServerSystem::OnUpdate() {
  static const engine::Logger kLog = engine::Logger::Get("PlaceItemDestinationActivationServerSystem");
  engine::World& world = GetWorld();
  Each(_requests, [&](Entity entity) {
    const InitializePlaceItemDestinationRequest request = *world.Get<InitializePlaceItemDestinationRequest>(entity);
    // This destroys the entity at once, not through the command buffer. The request was copied
    // above because its component goes with the entity.
    world.Destroy(entity);
    // The list of objects is made once, before DestinationsOf can add a component to one of them.
    for (const Entity object : _destinationObjects.ToList()) {
      if (world.Get<ActiveObjectOnScene>(object)->Id != request.DestinationObjectId) continue;
      ClientActivationUtils::SendClientPlaceItemDestinationActivationCommand(
          Commands(), request.DestinationObjectId, request.Data, _battleSession->GetPlayerConnection(request.PlayerId));
      kLog.Info(
          "Process initialization request new place items destination. "
          "PlayerId: {PlayerId}, QuestId: {QuestId}, ActiveObjectId: {ActiveObjectId}",
          request.PlayerId, request.Data.QuestId, request.DestinationObjectId);
      auto& destinations = DestinationsOf(world, object);
      const PlaceItemDestination destination{request.PlayerId, request.Data};
      // One player can have several destinations in the same object, for example for two quests.
      // Only an entry that is already there is left out, so repeated requests don't pile up.
      if (destinations.IndexOf(destination) != -1) continue;
      destinations.Add(destination);
      break;
    }
  });
}

void PlaceItemDestinationHandleClientSystem::Describe(engine::TypeBuilder<PlaceItemDestinationHandleClientSystem>& t) {
  t.Base<engine::System>();
}
void PlaceItemDestinationHandleClientSystem::Place(engine::SystemPlace& p) {
  p.In("ClientRpcCommandHandleSystemGroup").On(WorldKind::Client, WorldKind::ThinClient).Requires<net::LocalPlayerId>();
}

void PlaceItemDestinationHandleClientSystem::OnCreate() {
  // One query takes both kinds of message, so that a single pass keeps their order. Suppose the
  // player has a destination, and its deactivation and a new activation arrive together. In order,
  // the entry is removed and added again. With all activations first, the activation would find
  // the entry and add nothing, and the deactivation would then remove it.
  _commands = NewQuery()
                  .All<engine::ReceivedFrom>()
                  .Any<PlaceItemDestinationActivationCommand, PlaceItemDestinationDeactivationCommand>();
  _destinationsObjects = NewQuery().All<ActiveObjectOnScene>();
}

void PlaceItemDestinationHandleClientSystem::OnUpdate() {
  static const engine::Logger kLog = engine::Logger::Get("PlaceItemDestinationHandleClientSystem");
  engine::World& world = GetWorld();
  const int32_t playerId = world.Single<net::LocalPlayerId>()->Value;
  const auto activate = [&](Entity entity) {
    const auto command = *world.Get<PlaceItemDestinationActivationCommand>(entity);
    world.Destroy(entity);
    const Entity object = FindActiveObject(world, _destinationsObjects, command.DestinationObjectId);
    // The message entity is already destroyed, so a message for an object that isn't found is
    // dropped, not kept for later.
    if (!object) return;
    kLog.Info(
        "Process place items destination activation. "
        "PlayerId: {PlayerId}, QuestId: {QuestId}, ActiveObjectId: {ActiveObjectId}",
        playerId, command.QuestId, command.DestinationObjectId);
    auto& destinations = DestinationsOf(world, object);
    // The server sends the message to the connection of the player concerned, so the local
    // player's id completes the entry.
    const PlaceItemDestination own{playerId, {command.QuestId, command.StageIndex, command.ObjectiveIndex}};
    if (destinations.IndexOf(own) == -1) destinations.Add(own);
  };
  const auto deactivate = [&](Entity entity) {
    const auto command = *world.Get<PlaceItemDestinationDeactivationCommand>(entity);
    world.Destroy(entity);
    const Entity object = FindActiveObject(world, _destinationsObjects, command.DestinationObjectId);
    auto* destinations = world.Get<DynamicList<PlaceItemDestination>>(object);
    if (!destinations) return;
    const int index = destinations->IndexOf({playerId, {command.QuestId, command.StageIndex, command.ObjectiveIndex}});
    if (index != -1) destinations->RemoveAt(index);
    kLog.Info(
        "Process place items destination deactivation. "
        "PlayerId: {PlayerId}, QuestId: {QuestId}, ActiveObjectId: {ActiveObjectId}",
        playerId, command.QuestId, command.DestinationObjectId);
    // An empty list would still match queries that ask for the component. DestinationsOf adds a
    // new one at the next activation.
    if (destinations->IsEmpty()) world.Remove<DynamicList<PlaceItemDestination>>(object);
  };
  // In the order of their arrival: when a player has placed a part of the items, the destination ends and begins anew.
  Each(_commands, [&](Entity entity) {
    world.Has<PlaceItemDestinationActivationCommand>(entity) ? activate(entity) : deactivate(entity);
  });
}

void PlaceItemInteractionServerSystem::Describe(engine::TypeBuilder<PlaceItemInteractionServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void PlaceItemInteractionServerSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(WorldKind::Server).NeedsServices();
}
void PlaceItemInteractionServerSystem::InjectFrom(engine::Scope& scope) {
  // The handler is optional, hence TryGet instead of Get. Without it OnUpdate returns at once.
  _requestHandler = scope.TryGet<PlaceItemRequestHandler>();
}

void PlaceItemInteractionServerSystem::OnCreate() {
  // Objects that have to be held are left out, since their Interaction only marks the start of the
  // hold. Their items are placed when the performed event arrives.
  _interactions = NewQuery().All<Interaction, DynamicList<PlaceItemDestination>>().None<ContinuouslyInteractive>();
  _performedEvents = NewQuery().All<ContinuouslyInteractionPerformedEvent>();
}

void PlaceItemInteractionServerSystem::OnUpdate() {
  if (!_requestHandler) return;
  const engine::World& world = GetWorld();
  Each(_interactions, [&](Entity object) {
    _requestHandler->HandleItemsPlacing(world.Get<Interaction>(object)->PlayerId, object, Commands());
  });
  // The events stay alive here because ActiveObjectsInteractionSystem reads them too and queues
  // their destruction. They aren't filtered by destination, so the handler is also called for held
  // objects that have no destination list.
  Each(_performedEvents, [&](Entity entity) {
    const auto& performed = *world.Get<ContinuouslyInteractionPerformedEvent>(entity);
    _requestHandler->HandleItemsPlacing(performed.PlayerId, performed.ObjectEntity, Commands());
  });
}

}  // namespace battle
