#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/locale/LocalizedString.h"

namespace core {

struct LocalizedReference;

// The way from data to the texts on the screens. Main thread.
namespace LocalizationUtils {

// Whole numbers in groups, the same in every language: 1,234,567.
std::string FormatWithLocalization(int32_t value);
std::string FormatWithLocalization(uint64_t value);

// An empty reference gives a text that shows that it is missing.
engine::LocalizedString CreateLocalizedString(const LocalizedReference& localizedReference);
std::optional<engine::LocalizedString> CreateLocalizedStringOrNullIfEmpty(const LocalizedReference& localizedReference);
// Points an existing text, and with it whoever watches it, at the reference.
void CopyFrom(engine::LocalizedString& localizedString, const LocalizedReference& localizedReference);

}  // namespace LocalizationUtils
}  // namespace core
