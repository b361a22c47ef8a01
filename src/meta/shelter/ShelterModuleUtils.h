#pragma once

#include "core/values/UniqueId.h"
#include "items/model/Item.h"

namespace meta::ShelterModuleUtils {

// Puts the new module into the shelter, unless it is there, and takes the old one out. An empty id is no old one.
void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule, items::Item& shelter);

}  // namespace meta::ShelterModuleUtils
