#pragma once

#include <cstdint>
#include <vector>

#include "engine/entity/Entity.h"

namespace engine {
class World;
}
namespace items {
class Equipment;
}

namespace battle::InteractionUtils {

// The actions that the character can do with an object, the most usual first: values of InteractionAction. `equipment`
// is the character's own; it may be null.
std::vector<int32_t> GetPossibleInteractionActions(const engine::World& world, engine::Entity characterEntity,
                                                   const items::Equipment* equipment, engine::Entity objectEntity);

}  // namespace battle::InteractionUtils
