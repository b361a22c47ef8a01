/*
 * Resolves what the character is looking at into a usable entity and answers the shelter screen
 * from it. Both methods go through FindInteractiveEntity on each call, so they follow the world
 * without keeping state.
 */
#include "battle/raid/hud/ShelterHudDataProvider.h"

#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/home/ShelterModuleLink.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/entity/World.h"

namespace battle {

engine::Entity FindInteractiveEntity(const engine::World& world, engine::Entity character) {
  const auto* lookingAt = world.Get<CharacterLookingAt>(character);
  if (!lookingAt) return {};
  const auto* object = world.Get<InteractiveObject>(lookingAt->InteractiveObject);
  // An entity without an InteractiveObject component still counts; only one marked as disabled is
  // dropped.
  return object && object->IsDisabled ? engine::Entity() : lookingAt->InteractiveObject;
}

bool ShelterHudDataProvider::IsInteractiveObjectInView() const {
  const auto* state = _world.Get<CharacterState>(_character);
  return state && state->Action != CharacterBase::Action::PerformingInteraction &&
         FindInteractiveEntity(_world, _character);
}

// Unlike the check above, this ignores the character's current action, so the id stays available
// during an interaction.
core::UniqueId ShelterHudDataProvider::GetShelterModuleUniqueId() const {
  const auto* link = _world.Get<ShelterModuleLink>(FindInteractiveEntity(_world, _character));
  return link ? link->Id : core::UniqueId();
}

}  // namespace battle
