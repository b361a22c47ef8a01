/*
 * Turns a table and an entry key into text through a temporary LocalizedString.
 */
#include "battle/client/localization/LocalizedTexts.h"

#include "core/values/LocalizedReference.h"
#include "engine/locale/LocalizedString.h"

namespace battle {

std::string TextOf(const core::LocalizedReference& reference) {
  // Has to come first, because the next statement dereferences TableReference.
  if (reference.IsEmpty()) return {};
  return engine::LocalizedString(*reference.TableReference, reference.TableEntryReference).Text();
}

std::string TextOf(std::string_view table, std::string_view key, std::vector<engine::SmartValue> arguments) {
  engine::LocalizedString text{std::string(table), std::string(key)};
  text.SetArguments(std::move(arguments));
  return text.Text();
}

}  // namespace battle
