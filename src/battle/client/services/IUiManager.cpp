/*
 * Turns the short forms of ShowMessageBox into calls of the virtual one, without button functions
 * or a cancel button.
 */
#include "battle/client/services/IUiManager.h"

#include "battle/client/localization/ErrorMessages.h"
#include "items/operations/processing/ErrorInfo.h"

namespace battle {

void IUiManager::ShowMessageBox(const engine::LocalizedString& message) {
  MessageBoxConfiguration configuration;
  configuration.Message = message;
  ShowMessageBox(configuration, {});
}

void IUiManager::ShowMessageBox(const items::ErrorInfo& errorInfo, bool showDefaultError) {
  // Either part is enough: an error with the code None but with a message is shown even without
  // `showDefaultError`.
  const bool hasReason = errorInfo.ErrorCode != items::ErrorCodes::None || !errorInfo.ErrorMessage.IsEmpty();
  if (!hasReason && !showDefaultError) return;
  ShowMessageBox(MessageFor(errorInfo), {});
}

}  // namespace battle
