#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/locale/Variables.h"

namespace core {
struct LocalizedReference;
}

namespace battle {

// The referenced text in the player's current language; empty for an empty reference.
std::string TextOf(const core::LocalizedReference& reference);
// The text of a string table's entry, with the arguments for its {0}, {1} ...
std::string TextOf(std::string_view table, std::string_view key, std::vector<engine::SmartValue> arguments = {});

}  // namespace battle
