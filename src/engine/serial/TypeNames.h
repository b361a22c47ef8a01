#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace engine {

// Design data as people write it names types: "$type": "@ItemSlot". Gives it with their numbers, as programs read it:
// "$type": 59620. Tests leave the quotation marks out. A name is only asked about with `isKnown`; the first that it
// denies is thrown as a JsonError with its line.
std::string WithTypeIds(std::string text, const std::function<bool(std::string_view name)>& isKnown = {});

}  // namespace engine
