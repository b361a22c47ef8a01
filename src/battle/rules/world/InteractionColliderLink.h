#pragma once

#include "engine/entity/Entity.h"

namespace battle {

// On an object that players reach for: the child whose collider they have to touch.
struct InteractionColliderLink {
  engine::Entity Value;
};

}  // namespace battle
