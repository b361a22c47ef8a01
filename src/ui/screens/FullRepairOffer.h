#pragma once

#include <optional>
#include <string>

#include "items/operations/processing/ItemsOperationContext.h"

namespace ui {

// The player's whole body repaired at once, for money: by a RepairFullBodyOperationRequest.
struct FullRepairOffer {
  std::string Price;
  bool CanPay = true;
};
// Nothing when there is nothing to repair.
std::optional<FullRepairOffer> GetFullRepairOffer(const items::ItemsOperationContext::IDataProvider& dataProvider);

}  // namespace ui
