#pragma once

#include <cstddef>
#include <span>

#include "engine/base/FunctionRef.h"
#include "items/filters/IItemsFilter.h"

// How filters judge lists.
namespace items::ItemFilterUtils {

// Asks for each of `count` members, up to the one that decides. Of no members, none passes: true for WithNone only.
bool IsCompatible(FilterPolicy filterPolicy, size_t count, engine::FunctionRef<bool(size_t)> isCompatibleMember);
// What most filters answer for a list: each item is judged alone.
bool IsCompatibleItemList(std::span<Item* const> items, FilterPolicy itemsFilterPolicy, const IItemsFilter& filter);

}  // namespace items::ItemFilterUtils
