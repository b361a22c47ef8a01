/*
 * Looks a table entry's text up at each call; an empty reference returns before its table is
 * dereferenced.
 */
#include "battle/localization/LocalizedTexts.h"

#include "core/values/LocalizedReference.h"
#include "engine/locale/LocalizedString.h"

namespace battle {

std::string TextOf(const core::LocalizedReference& reference) {
  if (reference.IsEmpty()) return {};
  return engine::LocalizedString(*reference.TableReference, reference.TableEntryReference).Text();
}

}  // namespace battle
