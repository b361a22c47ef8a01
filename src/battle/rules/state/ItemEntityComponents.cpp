#include "battle/rules/state/ItemEntityComponents.h"

#include "engine/entity/World.h"

namespace battle {

bool UnlockRequirementsForEntity::IsCompatible(std::span<items::Item* const> allItems, engine::Entity entity,
                                               const engine::World& world) {
  const auto* unlock = world.Get<UnlockRequirementsForEntity>(entity);
  return !unlock || !unlock->Requirements || unlock->Requirements->IsCompatible(allItems, items::FilterPolicy::WithAny);
}

}  // namespace battle
