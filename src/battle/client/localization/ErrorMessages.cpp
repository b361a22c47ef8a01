/*
 * Chooses the message for a refused operation, starting from the configuration of its error code
 * and replacing only the text if the error brings its own.
 */
#include "battle/client/localization/ErrorMessages.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/locale/LocalizationUtils.h"
#include "items/operations/processing/ErrorInfo.h"

namespace battle {

MessageBoxConfiguration MessageFor(const items::ErrorInfo& errorInfo) {
  MessageBoxConfiguration configuration =
      LocalizationConstantsAsset::Instance()->GetMessageForErrorCodeNotNull(errorInfo.ErrorCode);
  if (errorInfo.ErrorMessage.IsEmpty()) return configuration;
  // The general text is moved into a variable of the specific one, so configuration.Message has to
  // be filled again before the return.
  engine::LocalizedString message = core::LocalizationUtils::CreateLocalizedString(errorInfo.ErrorMessage);
  // The specific message may contain the general one of its error code.
  message.Variables().Set("operation-error-message",
                          std::make_shared<engine::LocalizedString>(std::move(configuration.Message)));
  configuration.Message = message;
  return configuration;
}

}  // namespace battle
