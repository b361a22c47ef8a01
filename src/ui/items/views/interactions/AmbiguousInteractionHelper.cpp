/*
 * Puts a choice or a confirmation in a message box and passes the chosen operation to the caller's
 * callback; the operation isn't executed here. ShowPrompt first runs the caller's check on both
 * operations, then either lets the player choose or offers the one that passed. The message texts
 * and the names of the actions come from the LocalizationConstantsAsset instance.
 */
#include "ui/items/views/interactions/AmbiguousInteractionHelper.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/services/IUiManager.h"
#include "items/operations/processing/AmbiguousItemOperation.h"

namespace ui::AmbiguousInteractionHelper {
namespace {

using battle::LocalizationConstantsAsset;

engine::LocalizedString ActionName(const items::ItemOperationPtr& operation) {
  return LocalizationConstantsAsset::Instance()->GetActionNameByItemOperation(operation.get());
}

void SetVariable(battle::MessageBoxConfiguration& configuration, std::string name,
                 const engine::LocalizedString& value) {
  configuration.Message.Variables().Set(std::move(name), std::make_shared<engine::LocalizedString>(value));
}

void OfferTheOtherOne(battle::IUiManager& uiManager, const items::ItemOperationPtr& possible,
                      const items::ItemOperationPtr& refused, const OperationCallback& selectedOperationCallback) {
  const LocalizationConstantsAsset& texts = *LocalizationConstantsAsset::Instance();
  battle::MessageBoxConfiguration message = texts.SelectActionOneOperationErrorMessage;
  // Without a text nothing is shown and the callback isn't called, unlike in ShowUsePrompt, which
  // then goes ahead without asking.
  if (message.IsEmpty()) return;
  // ErrorCode is read after ShowPrompt has run the check on the refused operation.
  SetVariable(message, "error", texts.GetMessageForErrorCodeNotNull(refused->ErrorCode).Message);
  SetVariable(message, "executable", ActionName(possible));
  // The lambda holds its own copies of the callback and the operation, so it stays usable if the
  // player answers after this function has returned.
  uiManager.ShowMessageBox(
      message, [selectedOperationCallback, possible] { selectedOperationCallback(possible); }, true);
}

}  // namespace

void ShowPrompt(battle::IUiManager& uiManager, const items::AmbiguousItemOperation& ambiguousOperation,
                const std::function<bool(items::AbstractItemOperation&)>& operationExecuteCheck,
                const OperationCallback& selectedOperationCallback) {
  const items::ItemOperationPtr& a = ambiguousOperation.OperationA();
  const items::ItemOperationPtr& b = ambiguousOperation.OperationB();
  const bool canExecuteA = operationExecuteCheck(*a);
  const bool canExecuteB = operationExecuteCheck(*b);
  // Exactly one operation passed. If both passed or both failed, the player gets the full choice
  // below.
  if (canExecuteA != canExecuteB)
    return OfferTheOtherOne(uiManager, canExecuteA ? a : b, canExecuteA ? b : a, selectedOperationCallback);

  battle::MessageBoxConfiguration message = LocalizationConstantsAsset::Instance()->SelectActionMessage;
  // Both buttons carry action names instead of their usual texts. The flags are set on a local
  // copy, so those in the asset's configuration don't change.
  message.OverrideConfirmButton = message.OverrideCancelButton = true;
  message.ConfirmButton = ActionName(a);
  message.CancelButton = ActionName(b);  // the second choice: only the close button refuses both
  message.ShowCloseButton = true;
  uiManager.ShowMessageBox(
      message, [selectedOperationCallback, a] { selectedOperationCallback(a); }, true,
      [selectedOperationCallback, b] { selectedOperationCallback(b); });
}

void ShowUsePrompt(battle::IUiManager& uiManager, const items::ItemOperationPtr& operation,
                   const OperationCallback& selectedOperationCallback) {
  battle::MessageBoxConfiguration message = LocalizationConstantsAsset::Instance()->ConfirmActionMessage;
  if (message.IsEmpty()) return selectedOperationCallback(operation);
  SetVariable(message, "executable", ActionName(operation));
  uiManager.ShowMessageBox(message, [selectedOperationCallback, operation] { selectedOperationCallback(operation); });
}

}  // namespace ui::AmbiguousInteractionHelper
