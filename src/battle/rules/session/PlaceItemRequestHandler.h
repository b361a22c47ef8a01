#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>

#include "battle/rules/session/QuestMessages.h"
#include "battle/rules/world/ActiveObjects.h"
#include "core/wire/IOperationHandler.h"
#include "engine/entity/Query.h"
#include "meta/quests/Quest.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core
namespace items {
class PlaceItemOperation;
}
namespace meta {
class PlaceItemObjective;
}

namespace battle {

class BattleSession;
class ServerSessionQuestManager;

namespace PlaceItemsUtils {

// The player's objective with that destination; null when there is none.
const meta::PlaceItemObjective* TryGetPlaceItemsObjective(const PlaceItemDestinationQuestData& destinationData,
                                                          std::span<const meta::QuestPtr> playerActiveQuests);

}  // namespace PlaceItemsUtils

// Lets players place items in objects of the map, for their quests. The player first chooses the items, and then uses
// the object. Each player has at most one choice waiting; a newer choice replaces it.
class PlaceItemRequestHandler final : private core::GenericOperationHandler<PlaceItemRequest> {
 public:
  // All arguments have to outlive the handler.
  PlaceItemRequestHandler(core::OperationProcessor& operationProcessor, BattleSession& battleSession,
                          core::EventManager& eventManager, const ServerSessionQuestManager& questManager);
  ~PlaceItemRequestHandler() override;

  // Places the chosen items. Call it when the player uses the object.
  void HandleItemsPlacing(int32_t playerId, engine::Entity destination, engine::CommandBuffer& commands);

 private:
  struct PlaceItemOperationData {
    PlaceItemDestinationQuestData PlaceItemDestinationData;
    std::shared_ptr<items::PlaceItemOperation> Operation;
  };

  void HandleOperation(const PlaceItemRequest& request, const core::ConnectionIdPtr& sender) override;
  bool TryReserve(int32_t playerId, const PlaceItemRequest& request);
  bool HasDestination(int32_t objectId, const PlaceItemDestination& destination) const;

  core::OperationProcessor& _operationProcessor;
  BattleSession& _battleSession;
  core::EventManager& _eventManager;
  const ServerSessionQuestManager& _questManager;
  const engine::EntityQuery _destinationsQuery;
  std::unordered_map<int32_t, PlaceItemOperationData> _pendingOperations;
};

}  // namespace battle
