#pragma once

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

// Sends an item that one player has changed to the other players: when SendItemUpdateMessageEventArgs asks for it, and
// after changes to the parts of a weapon that lies in the world, since it looks different then. Also tells players who
// loot the same container what the others take.
class ItemUpdatedMessageSender final : public engine::IStartable {
 public:
  ItemUpdatedMessageSender(const BattleSession& battleSession, core::EventManager& eventManager,
                           core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _eventManager(eventManager), _operationProcessor(operationProcessor) {}
  ~ItemUpdatedMessageSender() override;

  void Start() override;

 private:
  void SendUpdate(const items::SendItemUpdateMessageEventArgs& eventArgs);
  void SendTo(int32_t playerId, const items::Item& item, bool withContents = false);
  void OnItemRemoved(const items::ItemRemovedEventArgs& eventArgs);
  void OnItemAdded(const items::ItemAddedEventArgs& eventArgs);
  // Calls `tell` for each player who knows the contents of the container, except the one who has taken something. Does
  // nothing unless it is a crate, a machine or a dead player's.
  void TellLooters(const items::Item& container, std::optional<int32_t> takenBy,
                   engine::FunctionRef<void(int32_t playerId, const core::ConnectionIdPtr& connection)> tell) const;
  // Lets an item that was taken out of a container disappear for the other looters.
  void SendTakenItem(const items::ItemRemovedEventArgs& eventArgs, std::optional<int32_t> takenBy) const;
  // Tells the other looters how much of a stack is left when a player has taken a part of it.
  void SendRestOfStack(const items::ItemTakenServerOnlyEventArgs& eventArgs) const;
  // Does nothing for other containers. The player who has made the change knows it already.
  void SendLyingWeapon(const core::UniqueId& containerId, std::optional<int32_t> changedBy);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
  core::OperationProcessor& _operationProcessor;
  core::UniqueId _lastRemovedItemId;        // a moved item is removed from one container and then added to another
  std::optional<int32_t> _lastRemovedFrom;  // the player who had that item
};

}  // namespace battle
