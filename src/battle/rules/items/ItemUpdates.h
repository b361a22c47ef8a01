#pragma once

#include "battle/rules/items/ItemMessages.h"
#include "core/wire/IOperationHandler.h"
#include "engine/scope/EntryPoints.h"
#include "items/events/ItemEvents.h"

namespace core {
class EventManager;
class OperationProcessor;
}  // namespace core

// The server's side of single items.
namespace battle {

class BattleSession;

// Tells players about items that they ask for. What is inside they are told as far as they have searched it.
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

// Tells the other players of items that one has changed: SendItemUpdateMessageEventArgs asks for it.
class ItemUpdatedMessageSender final : public engine::IStartable {
 public:
  ItemUpdatedMessageSender(const BattleSession& battleSession, core::EventManager& eventManager,
                           core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _eventManager(eventManager), _operationProcessor(operationProcessor) {}
  ~ItemUpdatedMessageSender() override;

  void Start() override;

 private:
  void SendUpdate(const items::SendItemUpdateMessageEventArgs& eventArgs);
  void SendTo(int32_t playerId, const items::Item& item);

  const BattleSession& _battleSession;
  core::EventManager& _eventManager;
  core::OperationProcessor& _operationProcessor;
};

}  // namespace battle
