#pragma once

#include <unordered_set>

#include "battle/rules/items/ItemMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/base/FunctionRef.h"
#include "engine/scope/EntryPoints.h"
#include "items/events/ItemEvents.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core

// Answers and updates about single items, for servers.
namespace battle {

class BattleSession;

// Sends players the items that they request, with the contents that the player has already searched, and those of
// machines.
class ItemUpdateRequestHandler final : public core::GenericOperationHandler<ItemUpdateRequest> {
 public:
  ItemUpdateRequestHandler(const BattleSession& battleSession, core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _operationProcessor(operationProcessor) {}

 protected:
  void HandleOperation(const ItemUpdateRequest& request, const core::ConnectionIdPtr& sender) override;

 private:
  const BattleSession& _battleSession;
  core::OperationProcessor& _operationProcessor;
};

// Keeps players informed of what nobody alive has: things that lie in the world, and the contents of crates, machines
// and bodies that they have searched. Whoever takes such a thing is told once more what it is like. Also sends items
// when SendItemUpdateMessageEventArgs asks for it.
class ItemUpdatedMessageSender final : public engine::IStartable {
 public:
  ItemUpdatedMessageSender(const BattleSession& battleSession, core::EventManager& eventManager,
                           core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _eventManager(eventManager), _operationProcessor(operationProcessor) {}
  ~ItemUpdatedMessageSender() override;

  void Start() override;

 private:
  void SendUpdate(const items::SendItemUpdateMessageEventArgs& eventArgs);
  // With the contents that the player knows, unless the player works on something inside.
  void SendTo(int32_t playerId, const items::Item& item) const;
  // Tells a living player what one of his items is like. His client may have been wrong about an item that it has used,
  // for example about the size of a stack that he has picked up from the ground.
  void SendToOwner(const core::UniqueId& itemId) const;
  void OnItemRemoved(const items::ItemRemovedEventArgs& eventArgs);
  void OnItemAdded(const items::ItemAddedEventArgs& eventArgs) const;
  void OnItemChanged(const core::UniqueId& itemId);
  void OnItemTaken(const items::ItemTakenServerOnlyEventArgs& eventArgs) const;
  // Calls `tell` for each player who knows the contents of the container, except the one who has changed them. Does
  // nothing unless it is a crate, a machine or a dead player's.
  void TellLooters(const items::Item& container, std::optional<int32_t> changedBy,
                   engine::FunctionRef<void(int32_t playerId)> tell) const;
  // Lets an item that was taken out of a container disappear for the other looters.
  void SendTakenItem(const items::ItemRemovedEventArgs& eventArgs, std::optional<int32_t> takenBy) const;
  // Sends an item, or the weapon that it is a part of, to those who know it. Does nothing when a living player has it.
  void SendLoot(const core::UniqueId& itemId, std::optional<int32_t> changedBy = {}) const;
  bool IsSeenOnBody(const items::Item& item) const;
  bool IsWorkedOnBy(int32_t playerId, const items::Item& item) const;

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
  core::OperationProcessor& _operationProcessor;
  core::UniqueId _lastRemovedItemId;        // a moved item is removed from one container and then added to another
  std::optional<int32_t> _lastRemovedFrom;  // the player who had that item
  std::unordered_set<core::UniqueId> _itemsInUse;
};

}  // namespace battle
