#include "battle/rules/world/InteractionUtils.h"

#include <algorithm>

#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/weapons/WeaponState.h"
#include "battle/rules/world/Interactions.h"
#include "engine/entity/World.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/RepairComponents.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"

namespace battle {

using engine::Entity;
using items::Item;

namespace {

using Actions = std::vector<int32_t>;

const Item* FindItem(const engine::World& world, Entity entity) {
  const auto* link = world.Get<ItemLink>(entity);
  return link ? link->Item.get() : nullptr;
}

// Adds what the tool does to the target. False when it isn't made for it.
bool TryGetToolActions(const Item* tool, const Item* target, Actions& actions) {
  const auto* component = tool ? tool->GetComponent<items::ToolItemComponent>() : nullptr;
  if (!component || !target) return false;
  for (const auto& settings : component->ActionsByItem()) {
    if (!settings.CompatibleItemsFilter || !settings.CompatibleItemsFilter->IsCompatible(*target)) continue;
    const bool dissects = std::ranges::any_of(settings.InteractionActions, [](items::InteractiveActionType type) {
      return type == items::InteractiveActionType::DissectItem || type == items::InteractiveActionType::DissectVictim;
    });
    if (dissects) actions.push_back(InteractionAction::kDissect);
    return true;
  }
  return false;
}

enum class ProcessOffer { None, Start, DefaultActions };

// Something that can run a process and doesn't. What lies in it can be taken out first.
ProcessOffer GetProcessOffer(const Item* item) {
  const auto* owner = item ? item->GetComponent<items::ProcessOwnerComponent>() : nullptr;
  if (!owner || owner->Process) return ProcessOffer::None;
  const bool holdsItems = item->IsContainer() && item->Container()->ItemsCount() > 0;
  return holdsItems ? ProcessOffer::DefaultActions : ProcessOffer::Start;
}

void AddDefaultActions(const engine::World& world, const items::Equipment* equipment, Entity object, Actions& actions) {
  const Item* item = FindItem(world, object);
  const bool isInspectable = world.Has<Inspectable>(object);
  if (isInspectable) actions.push_back(InteractionAction::kInspect);
  if (world.Has<Pickable>(object)) {
    if (!isInspectable) actions.push_back(InteractionAction::kPickUp);
    if (!isInspectable || (item && item->IsContainer() && item->Container()->IsInspected()))
      actions.insert(actions.end(), {InteractionAction::kSwapSecond, InteractionAction::kSwapFirst});
  }
  const Item* grinder = equipment ? equipment->GetItemFromSlot(items::EquipmentSlotType::AngleGrinder) : nullptr;
  if (!TryGetToolActions(grinder, item, actions) && actions.empty()) actions.push_back(InteractionAction::kMain);
}

}  // namespace

std::vector<int32_t> InteractionUtils::GetPossibleInteractionActions(const engine::World& world, Entity characterEntity,
                                                                     const items::Equipment* equipment,
                                                                     Entity objectEntity) {
  Actions actions;
  const Item* target = FindItem(world, objectEntity);
  const auto* inHands = world.Get<WeaponLink>(characterEntity);
  const bool isToolInHands = inHands && TryGetToolActions(FindItem(world, inHands->Value), target, actions);
  const ProcessOffer process = GetProcessOffer(target);
  if (process == ProcessOffer::Start) actions.push_back(InteractionAction::kMain);
  if (process == ProcessOffer::DefaultActions || (process == ProcessOffer::None && !isToolInHands))
    AddDefaultActions(world, equipment, objectEntity, actions);
  return actions;
}

}  // namespace battle
