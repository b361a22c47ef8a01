#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Replaces the names of types in design data by their ids: "$type": "@ItemSlot", as people write it, becomes
// "$type": 59620, as programs read it. Tests may leave out the quotation marks. With `isKnown`, throws a JsonError with
// the line of the first name for which it returns false.
std::string WithTypeIds(std::string text, const std::function<bool(std::string_view name)>& isKnown = {});

}  // namespace engine
