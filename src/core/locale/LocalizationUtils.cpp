#include "core/locale/LocalizationUtils.h"

#include "core/values/LocalizedReference.h"
#include "engine/base/TextFormat.h"

namespace core::LocalizationUtils {

std::string FormatWithLocalization(int32_t value) {
  return engine::Format("{0:N0}", value);
}

std::string FormatWithLocalization(uint64_t value) {
  return engine::Format("{0:N0}", value);
}

engine::LocalizedString CreateLocalizedString(const LocalizedReference& localizedReference) {
  return CreateLocalizedStringOrNullIfEmpty(localizedReference).value_or(engine::LocalizedString("Missing", "Missing"));
}

std::optional<engine::LocalizedString> CreateLocalizedStringOrNullIfEmpty(
    const LocalizedReference& localizedReference) {
  if (localizedReference.IsEmpty()) return std::nullopt;
  return engine::LocalizedString(*localizedReference.TableReference, localizedReference.TableEntryReference);
}

void CopyFrom(engine::LocalizedString& localizedString, const LocalizedReference& localizedReference) {
  localizedString.SetReference(localizedReference.TableReference.value_or(""), localizedReference.TableEntryReference);
}

}  // namespace core::LocalizationUtils
