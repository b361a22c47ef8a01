#pragma once

#include "engine/entity/Entity.h"

namespace battle {

// On an object that players can use: the children with its colliders.
struct InteractionColliderLink {
  engine::Entity Value;        // players have to look at this one
  engine::Entity Environment;  // stops characters and shots; may be null
};

}  // namespace battle
