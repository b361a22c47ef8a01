/*
 * Brings the interaction components of an item's entity in line with the item itself. Update works
 * out whether the item can be dissected and whether it offers anything besides its main use, and
 * UpdateUse then copies the counts and derives the flags. The entity only mirrors the item, so
 * Update has to run again after a change.
 */
#include "battle/rules/items/ItemInteractions.h"

#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/World.h"
#include "items/components/DissectableComponent.h"
#include "items/components/UsageComponents.h"
#include "items/interactions/InteractionComponents.h"

namespace battle::ItemInteractions {

using engine::Entity;

namespace {

void UpdateUse(engine::World& world, Entity entity, const items::InteractableComponent& interactable,
               bool hasOtherUse) {
  auto& object = *world.Get<InteractiveObject>(entity);
  object.InteractionsMaxCount = interactable.InteractionsMaxCount();
  object.InteractionsCount = interactable.InteractionsCount();
  // For a container whose uses are spent, hasOtherUse keeps IsUsedUp false: clients still offer
  // the search, while the server disables the object and refuses the use.
  object.IsUsedUp = !interactable.IsInteractionPossible() && !hasOtherUse;
  // Clients offer nothing at all on a disabled object; servers only refuse to use it.
  object.IsDisabled = world.IsServer() ? !interactable.IsInteractionPossible() : object.IsUsedUp;
  world.Add(entity, Interactable());
  if (!interactable.RequiredItems().empty()) world.Add(entity, InteractionRequiresItemTag());
  if (!interactable.ContinuousInteraction()) return;
  world.Add(entity, ContinuouslyInteractive{interactable.InteractionDuration()});
  using Holds = engine::DynamicList<ContinuouslyInteractionState>;
  // Update runs repeatedly on the same entity, so an existing list is kept; a new one would lose
  // the holds in progress.
  if (world.IsServer() && !world.Has<Holds>(entity)) world.Add(entity, Holds());
}

}  // namespace

void Update(engine::World& world, Entity entity, const items::Item& item) {
  // UpdateUse dereferences InteractiveObject unchecked and relies on this return.
  if (!world.Has<InteractiveObject>(entity)) return;
  const auto* dissectable = item.GetComponent<items::DissectableComponent>();
  const bool isDissectable = dissectable && dissectable->CurrentDissectsLeft() > 0;
  isDissectable ? void(world.Add(entity, Dissectable())) : world.Remove<Dissectable>(entity);
  const bool hasOtherUse = isDissectable || item.IsContainer() || item.HasComponent<items::IsPickableComponent>();
  if (const auto* interactable = item.GetComponent<items::InteractableComponent>())
    UpdateUse(world, entity, *interactable, hasOtherUse);
}

}  // namespace battle::ItemInteractions
