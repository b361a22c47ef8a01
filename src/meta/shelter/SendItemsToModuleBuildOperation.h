/*
 * Declares the request by which a client sends items to a shelter module, and the response that
 * carries the result back. The request's local steps only check it; the client's items and module
 * change when the response is executed locally.
 */
#pragma once

#include <utility>
#include <vector>

#include "core/values/DataRecords.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace meta {

// Sends items for the next level of a shelter module. Nothing changes on the client before the meta server's answer.
class SendItemsToModuleBuildRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(SendItemsToModuleBuildRequest)
  SendItemsToModuleBuildRequest() = default;
  SendItemsToModuleBuildRequest(const core::UniqueId& shelterModuleItemId,
                                std::vector<core::CountedUniqueId> itemsToGive)
      : ShelterModuleItemId(shelterModuleItemId), ItemIds(std::move(itemsToGive)) {}

  // The id of the module's item, by which the context finds it, not that of its foundation.
  core::UniqueId ShelterModuleItemId;
  std::vector<core::CountedUniqueId> ItemIds;  // with the number to send of each

  // Looks only at the request's own fields, so client and server come to the same answer. Whether
  // the items exist is not tested here.
  bool CanExecute(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override {
    return !ShelterModuleItemId.IsEmpty() && !ItemIds.empty();
  }
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override {
    return CanExecute(context, owner);
  }
  // ExecuteLocally has changed nothing, so there is nothing to undo.
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Made only when at least one entry was taken.
class SendItemsToModuleBuildResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemsToModuleBuildResponse)
  std::vector<core::CountedUniqueId> TakenItemIds;
  // The same id as the request's ShelterModuleItemId.
  core::UniqueId ModuleId;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
