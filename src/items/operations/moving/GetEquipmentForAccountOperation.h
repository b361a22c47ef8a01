#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {

// Asks for the equipment of another player, for leaderboards. Changes nothing.
class GetEquipmentForAccountOperationRequest final : public AbstractItemOperation, public IExecuteAuthoritativeAsync {
 public:
  ENGINE_TYPE(GetEquipmentForAccountOperationRequest)
  GetEquipmentForAccountOperationRequest() = default;
  explicit GetEquipmentForAccountOperationRequest(const core::UniqueId& accountId) : AccountId(accountId) {}

  core::UniqueId AccountId;

  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  ItemOperationPtr ExecuteAuthoritative(ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return ExecuteAuthoritativeNotImplemented();
  }
  engine::Task<ItemOperationPtr> ExecuteAuthoritativeAsync(ItemsOperationContext& context,
                                                           core::ConnectionIdPtr sender) override;
};

class GetEquipmentForAccountOperationResponse final : public AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(GetEquipmentForAccountOperationResponse)
  // The items that others may see, without the content of containers. Nothing for an account without equipment.
  std::optional<items::EquipmentDto> EquipmentDto;

  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

}  // namespace items
