#include "battle/client/services/IUiManager.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/locale/LocalizationUtils.h"
#include "items/operations/processing/ErrorInfo.h"

namespace battle {

void IUiManager::ShowMessageBox(const engine::LocalizedString& message) {
  MessageBoxConfiguration configuration;
  configuration.Message = message;
  ShowMessageBox(configuration, {});
}

void IUiManager::ShowMessageBox(const items::ErrorInfo& errorInfo, bool showDefaultError) {
  const bool hasReason = errorInfo.ErrorCode != items::ErrorCodes::None || !errorInfo.ErrorMessage.IsEmpty();
  if (!hasReason && !showDefaultError) return;
  MessageBoxConfiguration configuration =
      LocalizationConstantsAsset::Instance()->GetMessageForErrorCodeNotNull(errorInfo.ErrorCode);
  if (!errorInfo.ErrorMessage.IsEmpty()) {  // the rule's own words, which may hold the general ones
    engine::LocalizedString message = core::LocalizationUtils::CreateLocalizedString(errorInfo.ErrorMessage);
    message.Variables().Set("operation-error-message",
                            std::make_shared<engine::LocalizedString>(std::move(configuration.Message)));
    configuration.Message = message;
  }
  ShowMessageBox(configuration, {});
}

}  // namespace battle
