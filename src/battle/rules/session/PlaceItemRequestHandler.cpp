/*
 * Lets a player put quest items into an object of the map in two steps. A PlaceItemRequest is
 * checked against the destinations in the world and the player's active quests, and the resulting
 * operation is kept in _pendingOperations without moving an item. HandleItemsPlacing later
 * executes it when the player uses the object, removes the destination, and tells the player's
 * client and the event listeners. Both steps look for the same player, quest, stage and objective
 * in the object's list of destinations.
 */
#include "battle/rules/session/PlaceItemRequestHandler.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "items/events/ItemEvents.h"
#include "items/operations/moving/PlaceItemOperation.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using engine::DynamicList;

static const engine::Logger kLog = engine::Logger::Get("PlaceItemRequestHandler");

// Finds the quest by id and then the objective by its two indexes. The result is also null if the
// objective there is of another kind.
const meta::PlaceItemObjective* PlaceItemsUtils::TryGetPlaceItemsObjective(
    const PlaceItemDestinationQuestData& destinationData, std::span<const meta::QuestPtr> playerActiveQuests) {
  const auto quest =
      std::ranges::find(playerActiveQuests, destinationData.QuestId, [](const meta::QuestPtr& q) { return q->Id; });
  if (quest == playerActiveQuests.end()) return nullptr;
  return engine::As<meta::PlaceItemObjective>(
      (*quest)->GetObjective(destinationData.StageIndex, destinationData.ObjectiveIndex));
}

PlaceItemRequestHandler::PlaceItemRequestHandler(core::OperationProcessor& operationProcessor,
                                                 BattleSession& battleSession, core::EventManager& eventManager,
                                                 const ServerSessionQuestManager& questManager)
    : _operationProcessor(operationProcessor),
      _battleSession(battleSession),
      _eventManager(eventManager),
      _questManager(questManager),
      _destinationsQuery(
          battleSession.EntityManager().NewQuery().All<ActiveObjectOnScene, DynamicList<PlaceItemDestination>>()) {
  // Paired with the destructor, so that the processor doesn't keep a handler that is gone.
  _operationProcessor.RegisterOperationHandler(*this);
}

PlaceItemRequestHandler::~PlaceItemRequestHandler() {
  _operationProcessor.UnregisterOperationHandler(*this);
}

void PlaceItemRequestHandler::HandleOperation(const PlaceItemRequest& request, const core::ConnectionIdPtr& sender) {
  const auto playerId = _battleSession.FindPlayerIdByConnectionId(sender);
  // An unknown sender gets no response at all, whereas a known player whose request is refused
  // gets one with Confirmed false.
  if (!playerId) return kLog.Error("Operation sender is not recognized");
  PlaceItemResponse response;
  response.Confirmed = TryReserve(*playerId, request);
  _operationProcessor.Send(response, sender);
}

// Returns as many of the desired items as the objective still needs: the rest would be lost.
static std::vector<core::CountedUniqueId> TakeWhatIsMissing(std::span<const core::CountedUniqueId> desired,
                                                            const meta::PlaceItemObjective& objective) {
  // Goes through the items in the order of the request and lowers `missing` with each one taken.
  // With a target of 5, progress of 2 and desired counts of 2 and 4, `missing` starts at 3: the
  // first item gives 2, the second only 1, and later ones are skipped. Desired counts of zero or
  // less are skipped too.
  std::vector<core::CountedUniqueId> items;
  int64_t missing = objective.TargetProgress() - objective.Progress();
  for (const auto& [itemId, desiredCount] : desired) {
    const auto count = static_cast<int32_t>(std::min<int64_t>(desiredCount, missing));
    if (count <= 0) continue;
    items.push_back({itemId, count});
    missing -= count;
  }
  return items;
}

// Replaces the player's earlier choice only when every check passes; a refused request leaves that
// choice waiting.
bool PlaceItemRequestHandler::TryReserve(int32_t playerId, const PlaceItemRequest& request) {
  const PlaceItemDestinationQuestData data{request.QuestId, request.StageIndex, request.ObjectiveIndex};
  // Comes before the objective is looked up, so the indexes sent by the client are used only if
  // they match a destination that the object has for this player.
  if (!HasDestination(request.DestinationObjectId, {playerId, data})) return false;
  const std::vector<meta::QuestPtr> quests = _questManager.GetPlayerActiveQuests(playerId);
  const meta::PlaceItemObjective* objective = PlaceItemsUtils::TryGetPlaceItemsObjective(data, quests);
  if (!objective) return false;
  std::vector<core::CountedUniqueId> items = TakeWhatIsMissing(request.DesiredItemsToPlace, *objective);
  if (items.empty()) return false;
  const auto operation =
      std::make_shared<items::PlaceItemOperation>(playerId, objective->ItemsFilter, std::move(items));
  // Only asks whether the operation would work now. The items may change before the player uses
  // the object, so HandleItemsPlacing still has to deal with a failure.
  if (!_battleSession.ItemsOperationProcessor().CanExecute(*operation)) return false;
  _pendingOperations[playerId] = {data, operation};
  return true;
}

// The player is part of the comparison, so a destination that the object has for somebody else
// doesn't count.
bool PlaceItemRequestHandler::HasDestination(int32_t objectId, const PlaceItemDestination& destination) const {
  const engine::World& world = _battleSession.EntityManager();
  const engine::Entity object = FindActiveObject(world, _destinationsQuery, objectId);
  return object && world.Get<DynamicList<PlaceItemDestination>>(object)->IndexOf(destination) != -1;
}

// Does nothing if the player has no choice waiting or this object isn't its destination. Those
// cases, a missing connection and a failed execution all leave the choice in place, so the player
// can try again.
void PlaceItemRequestHandler::HandleItemsPlacing(int32_t playerId, engine::Entity destination,
                                                 engine::CommandBuffer& commands) {
  const auto reserved = _pendingOperations.find(playerId);
  auto* destinations = _battleSession.EntityManager().Get<DynamicList<PlaceItemDestination>>(destination);
  if (reserved == _pendingOperations.end() || !destinations) return;
  // A copy, since the entry is erased below while both values are still needed.
  const auto [data, operation] = reserved->second;
  const int index = destinations->IndexOf({playerId, data});
  const engine::Entity connection = _battleSession.GetPlayerConnection(playerId);
  if (index == -1 || !connection) return;
  if (!_battleSession.ItemsOperationProcessor().Execute(operation, {}, net::RpcConnectionId::Of(connection))) return;

  _pendingOperations.erase(reserved);
  destinations->RemoveAt(index);
  // Without the list the object no longer matches _destinationsQuery, so later requests for it are
  // refused.
  if (destinations->IsEmpty()) commands.Remove<DynamicList<PlaceItemDestination>>(destination);
  const int32_t objectId = _battleSession.EntityManager().Get<ActiveObjectOnScene>(destination)->Id;
  engine::Call(commands,
               PlaceItemDestinationDeactivationCommand{objectId, data.QuestId, data.StageIndex, data.ObjectiveIndex},
               engine::To(connection));
  // Published after the execution, so that the event carries the count of items actually taken,
  // not the count desired.
  _eventManager.Publish(items::ItemsPlacedEventArgs(operation->ActuallyTakenItemsCount, objectId, playerId,
                                                    data.QuestId, data.StageIndex, data.ObjectiveIndex));
  kLog.Info("HandleItemsPlacing. PlayerId: {PlayerId}, QuestId: {QuestId}, ActiveObjectId: {ActiveObjectId}", playerId,
            data.QuestId, objectId);
}

}  // namespace battle
