#pragma once

#include <utility>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace meta {

// Gives a module of the shelter items for its next level. Nothing changes on the client before the meta side's answer.
class SendItemsToModuleBuildRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(SendItemsToModuleBuildRequest)
  SendItemsToModuleBuildRequest() = default;
  SendItemsToModuleBuildRequest(const core::UniqueId& shelterModuleItemId,
                                std::vector<core::CountedUniqueId> itemsToGive)
      : ShelterModuleItemId(shelterModuleItemId), ItemIds(std::move(itemsToGive)) {}

  core::UniqueId ShelterModuleItemId;
  std::vector<core::CountedUniqueId> ItemIds;  // and how many of each

  bool CanExecute(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return !ShelterModuleItemId.IsEmpty() && !ItemIds.empty();
  }
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override {
    return CanExecute(context, owner);
  }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class SendItemsToModuleBuildResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemsToModuleBuildResponse)
  std::vector<core::CountedUniqueId> TakenItemIds;
  core::UniqueId ModuleId;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
