#pragma once

#include <functional>

#include "items/operations/processing/AbstractItemOperation.h"

namespace battle {
class IUiManager;
}
namespace items {
class AmbiguousItemOperation;
}

namespace ui {

// Questions to the player before an item is used. If the player closes the message, nothing happens to the item.
namespace AmbiguousInteractionHelper {

using OperationCallback = std::function<void(const items::ItemOperationPtr&)>;

// Asks which of two operations to execute. If the check only allows one of them, asks whether to execute that one.
void ShowPrompt(battle::IUiManager& uiManager, const items::AmbiguousItemOperation& ambiguousOperation,
                const std::function<bool(items::AbstractItemOperation&)>& operationExecuteCheck,
                const OperationCallback& selectedOperationCallback);
// Asks whether to use the item up.
void ShowUsePrompt(battle::IUiManager& uiManager, const items::ItemOperationPtr& operation,
                   const OperationCallback& selectedOperationCallback);

}  // namespace AmbiguousInteractionHelper
}  // namespace ui
