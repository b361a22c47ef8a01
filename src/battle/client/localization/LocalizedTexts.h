#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/locale/Variables.h"

namespace core {
struct LocalizedReference;
}

namespace battle {

// As it reads now, in the player's language; empty without a reference.
std::string TextOf(const core::LocalizedReference& reference);
// The same for an entry of a string table, with the arguments for its {0}, {1} ...
std::string TextOf(std::string_view table, std::string_view key, std::vector<engine::SmartValue> arguments = {});

}  // namespace battle
