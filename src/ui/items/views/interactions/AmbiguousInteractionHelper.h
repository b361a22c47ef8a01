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

// What the player is asked before an item is used. Whoever closes the message does nothing with it.
namespace AmbiguousInteractionHelper {

using OperationCallback = std::function<void(const items::ItemOperationPtr&)>;

// Which of the two operations it shall be; when the check lets only one of them pass, whether it shall be that one.
void ShowPrompt(battle::IUiManager& uiManager, const items::AmbiguousItemOperation& ambiguousOperation,
                const std::function<bool(items::AbstractItemOperation&)>& operationExecuteCheck,
                const OperationCallback& selectedOperationCallback);
// Whether to use the item up.
void ShowUsePrompt(battle::IUiManager& uiManager, const items::ItemOperationPtr& operation,
                   const OperationCallback& selectedOperationCallback);

}  // namespace AmbiguousInteractionHelper
}  // namespace ui
