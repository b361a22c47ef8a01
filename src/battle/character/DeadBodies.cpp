/*
 * Helpers for dead bodies: one counts the parts still attached, the other opens a body to
 * interaction.
 */
#include "battle/character/DeadBodies.h"

#include <algorithm>

#include "battle/items/ItemEntityComponents.h"
#include "battle/world/InteractiveObject.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"

namespace battle::CharacterUtils {

// Parts that can't be dismembered never count: of six parts, four of them removable and one of
// these gone, the result is 3.
int32_t CalculateSurvivedBodyPartsCount(const BodyPartsList& bodyParts) {
  return static_cast<int32_t>(std::ranges::count_if(
      bodyParts, [](const BodyPart& part) { return part.CanBeDismembered() && !part.IsDismembered(); }));
}

void MakeDeadBodyInteractable(engine::CommandBuffer& commands, const engine::World& world, engine::Entity character) {
  // An InteractiveObject that is already there keeps its settings, and Inspectable isn't added
  // then.
  if (world.Has<InteractiveObject>(character)) return;
  commands.Add(character, InteractiveObject{.EasyInteraction = true, .InteractableOnClient = true});
  commands.Add(character, Inspectable());
}

}  // namespace battle::CharacterUtils
