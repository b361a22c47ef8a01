#pragma once

#include "engine/entity/Entity.h"

namespace battle {

// On a collider that is an entity of its own: what it is a part of. Whoever hits it has hit that.
struct HitColliderOwner {
  engine::Entity Value;
};

}  // namespace battle
