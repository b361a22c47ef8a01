#pragma once

#include <optional>
#include <string>

#include "items/operations/processing/ItemsOperationContext.h"

namespace ui {

// The price for repairing the player's whole body at once, with a RepairFullBodyOperationRequest.
struct FullRepairOffer {
  std::string Price;
  bool CanPay = true;
};
// Returns nothing if there is nothing to repair.
std::optional<FullRepairOffer> GetFullRepairOffer(const items::ItemsOperationContext::IDataProvider& dataProvider);

}  // namespace ui
