/*
 * Turns characters, dead bodies above all, into objects that players can interact with. The
 * changes to components are recorded in a command buffer: first the general set for any character,
 * then, for a body linked to an item, that item's highlight and the permission to dissect it. A
 * config variable for looting living characters is registered and read here as well.
 */
#include "battle/rules/character/DeadBodies.h"

#include <algorithm>

#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/InteractiveObject.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "items/components/DissectableComponent.h"
#include "net/world/PlayerComponents.h"

namespace battle::CharacterUtils {

// Null until RegisterConfigVars has run. IsLootAliveCharactersEnabled uses it without a check, so
// registration has to come first.
static core::ConfigVar* _lootAliveCharacters;

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_lootAliveCharacters,
                         {"character.loot_alive_characters", "false", "Is looting of alive characters enabled"});
}

bool IsLootAliveCharactersEnabled() {
  return _lootAliveCharacters->BoolValue();
}

int32_t CalculateSurvivedBodyPartsCount(const BodyPartsList& bodyParts) {
  // Parts that can't be dismembered don't count: of six parts, with four that can be and one of
  // those already gone, 3 remain.
  return static_cast<int32_t>(std::ranges::count_if(
      bodyParts, [](const BodyPart& part) { return part.CanBeDismembered() && !part.IsDismembered(); }));
}

void MakeInteractable(engine::CommandBuffer& commands, engine::Entity character) {
  commands.Add(character, InteractiveObject{.EasyInteraction = true, .InteractableOnClient = true});
  commands.Add(character, Inspectable());
  commands.Add(character, HighlightedObject::Create(HighlightedObject::HighlightType::Available,
                                                    EffectHighlightType::Default, false, false, true));
}

void MakeDeadBodyInteractable(engine::CommandBuffer& commands, const engine::World& world, engine::Entity character) {
  // The component serves as a mark that the character is already interactable, so its highlight
  // isn't reset by a repeated call.
  if (world.Has<InteractiveObject>(character)) return;
  MakeInteractable(commands, character);
  const auto* link = world.Get<ItemLink>(character);
  if (!link || !link->Item) return;
  // Recorded after the default highlight from MakeInteractable, so the order of these commands
  // matters. A client's own character keeps the default.
  if (world.IsClient() && !world.Has<net::UnderPlayerControlTag>(character)) {
    if (const auto highlight = HighlightUtils::TryGetHighlightedObject(*link->Item))
      commands.Add(character, *highlight);
  }
  auto* dissectable = link->Item->GetComponent<items::DissectableComponent>();
  if (!dissectable || !dissectable->IsDismemberBodyPartsResult()) return;
  const auto* parts = world.Get<BodyPartsList>(character);
  // Has to come before the dissections left are read below. An empty list also counts as 0.
  if (world.IsServer() && parts && CalculateSurvivedBodyPartsCount(*parts) == 0)
    dissectable->SetDissectNumber(dissectable->MaxDissectsCount());  // no body part is left to cut off
  if (dissectable->CurrentDissectsLeft() > 0) commands.Add(character, Dissectable());
}

}  // namespace battle::CharacterUtils
