#pragma once

#include <optional>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationResponses.h"

namespace items {
class DurabilityComponent;
class Item;
}  // namespace items

namespace meta {

// Fills the tank of the shelter's generator from fuel items, one after the other. Keeps empty cans.
class AddFuelToPowerGeneratorOperationRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorOperationRequest)
  AddFuelToPowerGeneratorOperationRequest() = default;
  explicit AddFuelToPowerGeneratorOperationRequest(std::vector<core::UniqueId> selectedItemIds)
      : SelectedItemIds(std::move(selectedItemIds)) {}

  std::vector<core::UniqueId> SelectedItemIds;  // in the order of their use, without duplicates

  // Only checks the request: the response changes the items.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  struct Refuelling {
    items::Item* generator;
    items::DurabilityComponent* tank;
    std::vector<items::Item*> fuel;
  };
  // Nothing when the request is refused.
  std::optional<Refuelling> Prepare(const items::ItemsOperationContext& context,
                                    const core::ConnectionIdPtr& player) const;
};

class AddFuelToPowerGeneratorOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorOperationResponse)
  std::vector<core::UniqueId> DeletedItems;
  std::vector<items::ItemDto> ChangedItems;  // the fuel items, then the generator

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
