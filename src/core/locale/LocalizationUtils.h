#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/locale/LocalizedString.h"

namespace core {

struct LocalizedReference;

// Converts design data to texts for the screens. Main thread only.
namespace LocalizationUtils {

// Formats integers with separators, the same in every language: 1,234,567.
std::string FormatWithLocalization(int32_t value);
std::string FormatWithLocalization(uint64_t value);

// For an empty reference, the text shows that it is missing.
engine::LocalizedString CreateLocalizedString(const LocalizedReference& localizedReference);
std::optional<engine::LocalizedString> CreateLocalizedStringOrNullIfEmpty(const LocalizedReference& localizedReference);
// Changes the reference of an existing text, and updates all its observers.
void CopyFrom(engine::LocalizedString& localizedString, const LocalizedReference& localizedReference);

}  // namespace LocalizationUtils
}  // namespace core
