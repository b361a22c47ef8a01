/*
 * Declares the object that receives four kinds of item messages on a client, with one handler base
 * class for each. The bases are private, so only the class itself can pass itself on as a handler,
 * which it does while it is constructed and destroyed. Handlers take the messages in, and the
 * Apply overloads and their helpers change the session.
 */
#pragma once

#include <memory>
#include <unordered_map>

#include "battle/rules/items/ItemMessages.h"
#include "core/wire/IOperationHandler.h"
#include "items/equipment/Equipment.h"

namespace core {
class IEventPublisher;
class OperationProcessor;
}  // namespace core
namespace items {
class IEquipmentSettingsRepository;
}

namespace battle {

class BattleSession;

// Updates a client's items from the server's messages, as long as it lives.
class ClientItemHandlers final : private core::GenericOperationHandler<ItemUpdatedMessage>,
                                 private core::GenericOperationHandler<RefreshItemsContainerResponse>,
                                 private core::GenericOperationHandler<EquipmentUpdatedMessage>,
                                 private core::GenericOperationHandler<RequestSpawnItemMessage> {
 public:
  // Registers for the messages at once. All four arguments are kept as references and must outlive
  // this object; the destructor still uses the session and the processor.
  ClientItemHandlers(BattleSession& battleSession,
                     const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                     core::IEventPublisher& eventPublisher, core::OperationProcessor& operationProcessor);
  ~ClientItemHandlers() override;

 private:
  void HandleOperation(const ItemUpdatedMessage& message, const core::ConnectionIdPtr& sender) override;
  void HandleOperation(const RefreshItemsContainerResponse& response, const core::ConnectionIdPtr& sender) override;
  void HandleOperation(const EquipmentUpdatedMessage& message, const core::ConnectionIdPtr& sender) override;
  void HandleOperation(const RequestSpawnItemMessage& message, const core::ConnectionIdPtr& sender) override;

  // These overloads are called within BattleSession::ApplyState; a new caller should keep to that.
  void Apply(const ItemUpdatedMessage& message);
  void Apply(const RefreshItemsContainerResponse& response);
  void Apply(const EquipmentUpdatedMessage& message);
  void ApplyEquipmentChanges(items::Equipment& equipment, const items::EquipmentDto& changes);
  void AddEquipment(int32_t playerId, const items::EquipmentDto& dto);

  BattleSession& _battleSession;
  const items::IEquipmentSettingsRepository& _equipmentSettingsRepository;
  core::IEventPublisher& _eventPublisher;
  core::OperationProcessor& _operationProcessor;
  // By player id. The session holds plain pointers to these objects, so an entry may go only after
  // the session has dropped or replaced its pointer.
  std::unordered_map<int32_t, std::unique_ptr<items::Equipment>> _equipments;  // of the other players
};

}  // namespace battle
