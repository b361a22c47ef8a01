#pragma once

#include <algorithm>
#include <initializer_list>
#include <vector>

#include "engine/base/Error.h"
#include "engine/types/EnumInfo.h"

namespace core::EnumUtils {

// The declared values of an enumeration, ordered by their numbers as unsigned integers. `exceptValues` are left out;
// they have to be different declared values.
template <class E>
std::vector<E> GetValues(std::initializer_list<E> exceptValues = {}) {
  std::vector<E> values;
  const auto entries = engine::TypeOf<E>().Enum()->Entries();
  for (const engine::EnumInfo::Entry& entry : entries)
    if (std::ranges::find(exceptValues, static_cast<E>(entry.value)) == exceptValues.end())
      values.push_back(static_cast<E>(entry.value));
  if (values.size() + exceptValues.size() != entries.size())
    throw engine::Argument("The values are repeated or not declared", "exceptValues");
  return values;
}

}  // namespace core::EnumUtils
