/*
 * Picks what an account keeps when it starts anew: marked letters, permanent counters, and bought
 * or unwipeable items. For the items it first gathers candidates from the inventory, the goods on
 * sale and the equipment, then filters them in one loop. Survivors are created anew from their
 * template as rewards, except for an equipped bought safe stash, which is passed on as the same
 * object. The three public functions share no state and can be called in any order.
 */
#include "meta/account/PartialWipeUtils.h"

#include <utility>

#include "items/components/OriginComponents.h"
#include "items/components/UsageComponents.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/shelter/InventoryManagerUtils.h"

namespace meta::PartialWipeUtils {

// Copies the letters in their old order. A letter without a description can't carry the mark, so
// it is dropped.
std::vector<items::Letter> ProcessLetters(const items::Mailbox& beforeWipe) {
  std::vector<items::Letter> letters;
  for (const items::Letter& letter : beforeWipe)
    if (letter.LetterDescription && letter.LetterDescription->IgnoresPartialWipe) letters.push_back(letter);
  return letters;
}

items::AccountCounters ProcessCounters(const items::AccountCounters& beforeWipe) {
  items::AccountCounters counters;
  counters.InitializeFrom<items::PermanentAccountCounters>(beforeWipe);
  // Comes after the copy so that it raises the number carried over: an account with 2 earlier
  // wipes ends up with 3.
  counters.AddToValue(items::CounterType::PartialWipesCount, 1);
  return counters;
}

// Adds the contents of the inventory's pages to the candidates. Pages that survive the wipe are announced by an event.
static void GatherInventoryItems(const items::Item& inventory, core::IEventPublisher& eventPublisher,
                                 std::vector<items::Item*>& candidates) {
  // Collects the surviving pages' templates, so that one event covers them all. The pages
  // themselves don't become candidates, only their contents do.
  InventoryPagesUpgradeEventArgs pages;
  for (const items::Item& page : items::ItemsEnumerable(inventory.Container(), false)) {
    items::ItemsEnumerable(page.Container(), true).AppendToList(candidates);
    if (page.HasComponent<items::NotWipeableComponent>()) pages.InventoryPagesTemplates.push_back(page.TemplateId());
  }
  // No event is sent when no page survives.
  if (!pages.InventoryPagesTemplates.empty()) eventPublisher.Publish(std::move(pages));
}

NotWipeableItems ProcessNotWipeableItems(const items::InventoryDto& inventoryDto,
                                         const items::EquipmentDto& equipmentDto, std::span<const items::ItemPtr> goods,
                                         items::IItemsManager& itemsManager, core::IEventPublisher& eventPublisher,
                                         const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                         bool equipmentIgnoresPartialWipe) {
  // These are raw pointers. `inventory`, `goods` and `equipment` own the items and must stay alive
  // until the loop below has ended.
  std::vector<items::Item*> candidates;
  const items::ItemPtr inventory = InventoryManagerUtils::GetInventoryItem(inventoryDto, itemsManager);
  if (inventory) GatherInventoryItems(*inventory, eventPublisher, candidates);
  for (const items::ItemPtr& item : goods) {
    candidates.push_back(item.get());
    items::ItemsEnumerable(item->Container(), true).AppendToList(candidates);
  }
  // Built even if the equipment ignores the wipe, because the loop needs it for the slot checks.
  // In that case its items don't become candidates, so no rewards are made from them.
  const std::unique_ptr<items::Equipment> equipment =
      items::EquipmentFactory::CreateEquipment(itemsManager, equipmentSettingsRepository, equipmentDto);
  if (!equipmentIgnoresPartialWipe) equipment->GatherItems(candidates, true);
  const int32_t safeStashSlot = equipment->GetSlotTypeIndex(items::EquipmentSlotType::SafeStash);

  NotWipeableItems survivors;
  for (items::Item* item : candidates) {
    // Count is fixed at 1 whatever the old stack held: a stack of 30 gives one unit.
    items::ItemWithOptionalContainer description{.Count = 1, .ItemTemplateId = item->TemplateId()};
    const auto* tracking = item->GetComponent<items::TrackingComponent>();
    if (tracking) {
      // Tracking decides before NotWipeableComponent is looked at: an item with tracking is
      // dropped unless it has an id and was bought in the app, even if it also has that component.
      if (tracking->TrackingId().IsEmpty() || tracking->TrackingType() != items::TrackingType::InAppPurchase) continue;
      // Both checks are needed: a bought item that would fit the safe stash slot but isn't
      // equipped goes on to become a normal reward.
      if (equipment->IsAcceptItemInSlot(*item, safeStashSlot) && equipment->IsEquipped(*item)) {
        survivors.SpecialSafeStash = item->shared_from_this();
        continue;
      }
      // Gives back the template recorded as the origin, if there is one, instead of the item's
      // present one.
      if (!tracking->OriginItemTemplateId().IsEmpty()) description.ItemTemplateId = tracking->OriginItemTemplateId();
    } else if (!item->HasComponent<items::NotWipeableComponent>()) {
      continue;
    }
    // Passes the old tracking on to the new item; it is null for items kept through
    // NotWipeableComponent.
    const auto created = items::ItemWithOptionalContainerUtils::CreateItems(description, itemsManager, true, tracking);
    // If nothing could be created, the item is skipped and the loop goes on with the next one.
    if (created)
      items::ItemWithOptionalContainerUtils::CreateRewardsFromItems(*created, survivors.Rewards,
                                                                    items::ItemStatusId::None);
  }
  return survivors;
}

}  // namespace meta::PartialWipeUtils
