#pragma once

#include "core/values/UniqueId.h"

namespace battle {

// On the entity of an object of the map: by this id data, scripts and quests name it on servers and clients alike.
struct SceneObject {
  core::UniqueId Id;
};

}  // namespace battle
