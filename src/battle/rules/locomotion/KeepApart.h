#pragma once

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "net/time/GameTime.h"

namespace engine {
class World;
}

namespace battle {

// Returns the velocity with which a living character stops in front of others, or leaves those in whose place it is.
// `ground` is the normal of the ground, along which the character moves.
//
// Nobody walks through a player, and no player through anybody. Bots squeeze past each other: their paths don't avoid
// others, and two of them would block a door for ever.
engine::Vec3 KeepApart(const engine::World& world, engine::Entity character, engine::Vec3 velocity, engine::Vec3 ground,
                       const net::GameTime& time);

}  // namespace battle
