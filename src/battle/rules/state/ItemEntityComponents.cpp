/*
 * Checks a player's items against the requirements on an entity; an entity without that component
 * passes before the items are even looked at.
 */
#include "battle/rules/state/ItemEntityComponents.h"

#include "engine/entity/World.h"
#include "items/model/Requirement.h"

namespace battle {

bool UnlockRequirementsForEntity::IsCompatible(std::span<items::Item* const> allItems, engine::Entity entity,
                                               const engine::World& world) {
  const auto* unlock = world.Get<UnlockRequirementsForEntity>(entity);
  return !unlock || items::IsMet(unlock->Requirements, allItems);
}

}  // namespace battle
