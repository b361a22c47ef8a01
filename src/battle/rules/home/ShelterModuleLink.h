#pragma once

#include "core/values/UniqueId.h"

namespace battle {

// On entities for the objects of the shelter that the player can use: the foundation of their block's first module.
struct ShelterModuleLink {
  core::UniqueId Id;
};

}  // namespace battle
