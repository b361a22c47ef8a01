/*
 * Builds the HUD's item lists for placing quest items and for starting a craft. Both queries walk
 * the player's equipment depth-first through FindItems, which appends matches to a list that the
 * caller passes in. One filters by an active quest objective, the other by the inputs of a
 * machine's recipe. Nothing is cached, so each call reads the session's current state.
 */
#include "battle/raid/hud/PlaceItemsHudManager.h"

#include <algorithm>

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/session/PlaceItemRequestHandler.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ActiveObjects.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/PlaceItemOperation.h"
#include "meta/crafting/CraftProcesses.h"
#include "meta/quests/objectives/RaidObjectives.h"

namespace battle {

// The item is tested before the container check, so a container that the player hasn't searched
// can itself match while its content stays hidden.
void PlaceItemsHudManager::FindItems(Filter fits, items::Item& item, std::vector<items::ItemPtr>& found) const {
  if (fits(item)) found.push_back(item.shared_from_this());
  if (!item.IsContainer() ||
      !items::ItemUtils::IsInspected(item, &_battleSession.GetPlayerItemsProvider(_playerId).ItemStatusProvider()))
    return;
  for (items::Item& content : item.Container()->GetItems(false)) FindItems(fits, content, found);
}

void PlaceItemsHudManager::FindItemsInEquipment(Filter fits, std::vector<items::ItemPtr>& found) const {
  for (const auto& [slotIndex, item] : _battleSession.GetPlayerItemsProvider(_playerId).Equipment()->GetEquippedItems())
    FindItems(fits, item, found);
}

HudPlaceItemsInfo PlaceItemsHudManager::GetPlaceItemInfo(
    std::span<const PlaceItemDestination> clientDestinations) const {
  HudPlaceItemsInfo fallback{.DestinationId = -1};
  const items::Equipment* equipment = _battleSession.GetPlayerItemsProvider(_playerId).Equipment();
  const meta::QuestInfo* quests = _questManager.GetPlayerQuests();
  if (!equipment || !quests) return fallback;
  // Destinations are tried in the caller's order, and the first one with at least one placeable
  // item ends the search.
  for (const PlaceItemDestination& destination : clientDestinations) {
    const auto* objective = PlaceItemsUtils::TryGetPlaceItemsObjective(destination.Data, quests->ActiveQuests);
    if (!objective) continue;
    HudPlaceItemsInfo info{.DestinationId = objective->DestinationObjectId,
                           .QuestId = destination.Data.QuestId,
                           .StageIndex = destination.Data.StageIndex,
                           .ObjectiveIndex = destination.Data.ObjectiveIndex};
    FindItemsInEquipment(
        [&](const items::Item& item) {
          return items::PlaceItemOperation::CanItemBePlaced(objective->ItemsFilter.get(), item, *equipment);
        },
        info.ItemsForSelector);
    if (!info.HasItems()) {
      // Only the first destination without items is remembered. Its item lists stay empty, and the
      // required count isn't computed for it.
      if (fallback.DestinationId == -1) fallback = std::move(info);
      continue;
    }
    info.RequiredItemCount = static_cast<int32_t>(objective->TargetProgress() - objective->Progress());
    // With a target of 5, progress of 2 and four items found, 3 are required and the first three
    // are preselected; with two found, both are. Progress beyond the target makes the difference
    // negative, and without the max it would turn into a huge size_t and preselect everything.
    const auto preselected = std::clamp<size_t>(std::max(info.RequiredItemCount, 0), 0, info.ItemsForSelector.size());
    for (size_t i = 0; i < preselected; ++i) info.PreselectedItems.push_back(info.ItemsForSelector[i]->Id());
    return info;
  }
  return fallback;
}

std::optional<ProcessInteractionInfo> PlaceItemsHudManager::TryGetProcessInteractionInfo(
    const ItemLink& itemComponent) const {
  const items::Item* linked = itemComponent.Item.get();
  // A container that still holds items offers no crafting until it is emptied.
  if (!linked || (linked->IsContainer() && linked->Container()->ItemsCount() > 0)) return std::nullopt;
  // The item is looked up again by its id in the session. A failed lookup passes through the null
  // checks below and ends in an empty result.
  items::Item* machine = _battleSession.ItemsManager().Find(linked->Id());
  const auto* owner = machine ? machine->GetComponent<items::ProcessOwnerComponent>() : nullptr;
  // Only the process at index 0 is considered.
  const auto* recipe = owner ? owner->TryGetProcessDescription<meta::CraftProcessDescription>(0) : nullptr;
  if (!recipe || !_battleSession.GetPlayerItemsProvider(_playerId).Equipment()) return std::nullopt;
  ProcessInteractionInfo info{.ItemForInteract = machine->shared_from_this(),
                              .Recipe = {machine->shared_from_this(), recipe},
                              .InteractionName = recipe->RecipeNameLocalized,
                              .CantStartMessage = recipe->CantStartMessageOverrideLocalized,
                              .IconSettings = recipe->IconSettings()};
  // Matches are grouped by slot first and by recipe input second. No amount is applied here:
  // whatever matches an input's template is listed.
  for (const auto& [slotIndex, item] : _battleSession.GetPlayerItemsProvider(_playerId).Equipment()->GetEquippedItems())
    for (const items::ItemAsResource& input : recipe->Inputs)
      FindItems([&](const items::Item& candidate) { return candidate.TemplateId() == input.ItemTemplateId; }, item,
                info.PreselectedItems);
  return info;
}

}  // namespace battle
