#include "battle/client/services/IUiManager.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "items/operations/ErrorInfo.h"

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
  configuration.Message.Variables().Set("operation-error-message",
                                        std::make_shared<engine::StringVariable>(TextOf(errorInfo.ErrorMessage)));
  ShowMessageBox(configuration, {});
}

}  // namespace battle
