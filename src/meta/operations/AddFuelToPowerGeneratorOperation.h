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

// Pours fuel into the shelter's generator, item after item, until its tank is full. Emptied cans stay.
class AddFuelToPowerGeneratorOperationRequest final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorOperationRequest)
  AddFuelToPowerGeneratorOperationRequest() = default;
  explicit AddFuelToPowerGeneratorOperationRequest(std::vector<core::UniqueId> selectedItemIds)
      : SelectedItemIds(std::move(selectedItemIds)) {}

  std::vector<core::UniqueId> SelectedItemIds;  // in this order, each once

  // Only checks: the response brings the change.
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
  // Nothing when it can't be done.
  std::optional<Refuelling> Prepare(const items::ItemsOperationContext& context,
                                    const core::ConnectionIdPtr& player) const;
};

class AddFuelToPowerGeneratorOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(AddFuelToPowerGeneratorOperationResponse)
  std::vector<core::UniqueId> DeletedItems;
  std::vector<items::ItemDto> ChangedItems;  // the fuel, then the generator

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace meta
