#pragma once

#include "engine/entity/Entity.h"

namespace battle {

// On an object that players can use: the child whose collider they have to look at.
struct InteractionColliderLink {
  engine::Entity Value;
};

}  // namespace battle
