/*
 * Works out which actions a character is offered on an object, and whether the equipment holds the
 * items that an object demands. GetPossibleInteractionActions starts with the tool in hands, then
 * looks at the process that the target can run, and adds the default actions unless one of these
 * has settled the matter. The helpers add to and remove from one shared list, so the order of the
 * steps decides the result. The checks for required items end in FindRequiredItem, which looks
 * inside equipped items before it looks at the items themselves.
 */
#include "battle/rules/world/InteractionUtils.h"

#include <algorithm>

#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/Interactions.h"
#include "engine/entity/World.h"
#include "items/components/DissectableComponent.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/RepairComponents.h"
#include "items/equipment/Equipment.h"
#include "items/interactions/InteractionComponents.h"
#include "items/model/IItemsContainer.h"

namespace battle {

using engine::Entity;
using items::Item;

namespace {

using Actions = std::vector<int32_t>;

const Item* FindItem(const engine::World& world, Entity entity) {
  const auto* link = world.Get<ItemLink>(entity);
  return link ? link->Item.get() : nullptr;
}

// Removes the first match only, and does nothing when the action isn't in the list.
void Remove(Actions& actions, int32_t action) {
  if (const auto found = std::ranges::find(actions, action); found != actions.end()) actions.erase(found);
}

// A target without the component keeps the action: only a component that rules it out takes it
// away.
void CleanupImpossibleActions(const Item& target, Actions& actions) {
  const auto* dissectable = target.GetComponent<items::DissectableComponent>();
  if (dissectable && dissectable->CurrentDissectsLeft() == 0) Remove(actions, InteractionAction::kDissect);
  const auto* interactable = target.GetComponent<items::InteractableComponent>();
  if (interactable && !interactable->IsInteractionPossible()) Remove(actions, InteractionAction::kMain);
}

// Adds the actions that the tool has for this kind of item. False when the tool has no actions for it.
bool TryGetActionsByItem(const items::ToolItemComponent& tool, const Item& target, Actions& actions) {
  for (const auto& settings : tool.ActionsByItem()) {
    // Settings without a filter match nothing. The first compatible settings decide, and the tool
    // counts as fit even if they hold no dissect action.
    if (!settings.CompatibleItemsFilter || !settings.CompatibleItemsFilter->IsCompatible(target)) continue;
    const bool dissects = std::ranges::any_of(settings.InteractionActions, [](items::InteractiveActionType type) {
      return type == items::InteractiveActionType::DissectItem || type == items::InteractiveActionType::DissectVictim;
    });
    if (dissects) actions.push_back(InteractionAction::kDissect);
    return true;
  }
  return false;
}

// Adds the tool's actions for the target, and removes all that are impossible. False when the tool isn't made for the
// target.
bool TryGetToolActions(const Item* tool, const Item* target, Actions& actions) {
  const auto* component = tool ? tool->GetComponent<items::ToolItemComponent>() : nullptr;
  if (!component || !target) return false;
  const bool isCompatible = TryGetActionsByItem(*component, *target, actions);
  // Runs even when the tool isn't compatible, so it can also take away actions that the caller has
  // put in the list before.
  CleanupImpossibleActions(*target, actions);
  return isCompatible;
}

bool IsProcessRunning(const Item* item) {
  const auto* owner = item ? item->GetComponent<items::ProcessOwnerComponent>() : nullptr;
  return owner && owner->Process;
}

enum class ProcessOffer { None, Start, DefaultActions };

// Returns what players can do with an item that can run a process and isn't running one. A filled container can be
// emptied before it is started.
ProcessOffer GetProcessOffer(const Item* item) {
  const auto* owner = item ? item->GetComponent<items::ProcessOwnerComponent>() : nullptr;
  if (!owner || owner->Process) return ProcessOffer::None;
  const bool holdsItems = item->IsContainer() && item->Container()->ItemsCount() > 0;
  const bool takesItem =
      item->HasComponent<items::InteractableComponent>() && item->HasComponent<items::PlaceItemInteractionComponent>();
  // An item that holds nothing and lacks one of the two components gives Start. With one item
  // inside, it gives DefaultActions.
  return holdsItems || takesItem ? ProcessOffer::DefaultActions : ProcessOffer::Start;
}

void AddDefaultActions(const engine::World& world, const items::Equipment* equipment, Entity object, Actions& actions) {
  const Item* item = FindItem(world, object);
  const bool isInspectable = world.Has<Inspectable>(object);
  if (world.Has<Interactable>(object)) actions.push_back(InteractionAction::kMain);
  if (isInspectable) actions.push_back(InteractionAction::kInspect);
  // Without Interactable, an object that is only Pickable gives kPickUp, kSwapSecond, kSwapFirst.
  // One that is also Inspectable gives just kInspect until its container has been inspected, then
  // the two swaps as well.
  if (world.Has<Pickable>(object)) {
    if (!isInspectable) actions.push_back(InteractionAction::kPickUp);
    if (!isInspectable || (item && item->IsContainer() && item->Container()->IsInspected()))
      actions.insert(actions.end(), {InteractionAction::kSwapSecond, InteractionAction::kSwapFirst});
  }
  const Item* grinder = equipment ? equipment->GetItemFromSlot(items::EquipmentSlotType::AngleGrinder) : nullptr;
  // Taken before the grinder's step, which may empty the list: an object whose only action, kMain,
  // is removed there as impossible doesn't get it back below.
  const bool hasActions = !actions.empty();
  const bool isToolFit = TryGetToolActions(grinder, item, actions);
  // A body is taken apart once as a whole. What is left on it is cut off part by part, in the screen of the body.
  if (world.Has<DissectedTag>(object)) Remove(actions, InteractionAction::kDissect);
  if (isToolFit || hasActions) return;
  // Offered even without a tool: the player then learns which tool is missing.
  const auto* dissectable = item ? item->GetComponent<items::DissectableComponent>() : nullptr;
  // Without the component the object gets kMain. With it and no dissects left, nothing is added.
  if (!dissectable) return actions.push_back(InteractionAction::kMain);
  if (dissectable->CurrentDissectsLeft() > 0) actions.push_back(InteractionAction::kDissect);
}

}  // namespace

std::vector<int32_t> InteractionUtils::GetPossibleInteractionActions(const engine::World& world, Entity characterEntity,
                                                                     const items::Equipment* equipment,
                                                                     Entity objectEntity) {
  Actions actions;
  const Item* target = FindItem(world, objectEntity);
  const auto* inHands = world.Get<WeaponLink>(characterEntity);
  // Comes first, so that the tool's kDissect stands ahead of a kMain that is added later.
  const bool isToolInHands = inHands && TryGetToolActions(FindItem(world, inHands->Value), target, actions);
  const ProcessOffer process = GetProcessOffer(target);
  if (process == ProcessOffer::Start) actions.push_back(InteractionAction::kMain);
  // A fit tool in hands replaces the default actions, except on an item whose process offers them.
  // Start skips them too, as it has already added kMain.
  if (process == ProcessOffer::DefaultActions || (process == ProcessOffer::None && !isToolInHands))
    AddDefaultActions(world, equipment, objectEntity, actions);
  // Has to come last: a running process gives ProcessOffer::None, so AddDefaultActions may just
  // have added kMain.
  if (IsProcessRunning(target)) Remove(actions, InteractionAction::kMain);
  return actions;
}

// --- Required items

static Item* FindInside(const Item& container, const items::IItemsFilter& filter) {
  if (!container.IsContainer()) return nullptr;
  for (Item& item : container.Container()->GetItems(true))
    if (filter.IsCompatible(item)) return &item;
  return nullptr;
}

bool InteractionUtils::ContainsAllRequiredItems(const items::Equipment& equipment,
                                                const items::InteractableComponent& interactable) {
  // A condition without a filter can't be met, so it makes the whole check fail.
  return std::ranges::all_of(interactable.RequiredItems(), [&](const auto& condition) {
    return condition.ItemFilter &&
           ContainsRequiredItem(equipment, *condition.ItemFilter, condition.IgnoreCarryingItems);
  });
}

bool InteractionUtils::ContainsRequiredItem(const items::Equipment& equipment, const items::IItemsFilter& filter,
                                            bool ignoreCarryingItems) {
  return FindRequiredItem(equipment, filter, ignoreCarryingItems, true) != nullptr;
}

Item* InteractionUtils::FindRequiredItem(const items::Equipment& equipment, const items::IItemsFilter& filter,
                                         bool ignoreCarryingItems, bool checkEquippedItemsItself) {
  const std::vector<items::Equipment::EquippedItem> equipped = equipment.GetEquippedItems();
  // The contents of all slots come first: a match inside the last slot wins over a matching item
  // that is itself in the first.
  if (!ignoreCarryingItems)
    for (const auto& [slotIndex, item] : equipped)
      if (Item* found = FindInside(item, filter)) return found;
  // The binding refers to the equipped item and not to a copy in the local vector, so its address
  // can be returned.
  if (checkEquippedItemsItself)
    for (const auto& [slotIndex, item] : equipped)
      if (filter.IsCompatible(item)) return &item;
  return nullptr;
}

}  // namespace battle
