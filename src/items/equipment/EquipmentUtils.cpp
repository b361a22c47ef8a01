/*
 * Checks, searches and changes the items of an equipment, without any state of its own. Being in a
 * slot or container and being known to the items manager are separate things here: moving an item
 * doesn't erase it, and erasing needs its own call. Functions that create an item and then can't
 * place it therefore erase it again. Searches that need content at any depth use a flat list from
 * GatherItems or walk the containers recursively.
 */
#include "items/equipment/EquipmentUtils.h"

#include <algorithm>
#include <ranges>

#include "core/utils/ObjectPool.h"
#include "items/components/BodyComponents.h"
#include "items/components/OriginComponents.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace items::EquipmentUtils {

using ItemsPool = core::ObjectPool<std::vector<Item*>>;

// Applies only when an armored item goes into one of the two slots; a vest without armor may join
// a plate.
bool IsTryingEquipSecondArmor(const Equipment& equipment, const Item& item, int32_t slotIndex) {
  using enum EquipmentSlotType;
  const EquipmentSlotType type = equipment.GetSlotType(slotIndex);
  if ((type != AssaultVest && type != Armor) || !item.HasComponent<ArmorComponent>()) return false;
  const auto hasArmorIn = [&](EquipmentSlotType slotType) {
    const Item* equipped = equipment.GetItemFromSlot(slotType);
    return equipped && equipped->HasComponent<ArmorComponent>();
  };
  // Looks at both slots, the target included: with an armored vest already worn, a second armored
  // vest for the same slot also gives true.
  return hasArmorIn(Armor) || hasArmorIn(AssaultVest);
}

// --- Body parts

std::optional<core::UniqueId> TryGetDefaultBodyPartTemplateId(
    const IItemsManager& itemsManager, const Equipment& equipment,
    std::span<const core::UniqueId> defaultBodyPartTemplateIds, int32_t slotIndex) {
  for (const core::UniqueId& templateId : defaultBodyPartTemplateIds) {
    // Tests the template itself, so no item has to be created just to see whether it fits. Ids
    // without a template are skipped.
    const Item* itemTemplate = itemsManager.TryGetTemplate(templateId);
    if (itemTemplate && equipment.IsAcceptItemInSlot(*itemTemplate, slotIndex)) return templateId;
  }
  return std::nullopt;
}

std::vector<core::UniqueId> RestoreMissingBodyParts(IItemsManager& itemsManager, Equipment& equipment,
                                                    std::span<const core::UniqueId> defaultBodyPartTemplateIds) {
  std::vector<core::UniqueId> restoredIds;
  for (const EquipmentSlotType type : equipment.Settings().BodyPartSlots) {
    if (equipment.GetItemFromSlot(type)) continue;
    const int32_t slotIndex = equipment.GetSlotTypeIndex(type);
    const auto templateId =
        TryGetDefaultBodyPartTemplateId(itemsManager, equipment, defaultBodyPartTemplateIds, slotIndex);
    // No fitting template and a failed creation both end as null, and the slot then stays empty.
    const ItemPtr bodyPart = templateId ? itemsManager.Create(*templateId) : nullptr;
    if (!bodyPart) continue;
    if (equipment.EquipItem(*bodyPart, slotIndex)) {
      restoredIds.push_back(bodyPart->Id());
    } else {
      itemsManager.Erase(bodyPart->Id());  // the slot is locked, and nothing else would ever use the new part
    }
  }
  return restoredIds;
}

// Compares the id in the item's component, not the slot's type. Empty slots and items without that
// component are passed over.
Item* FindEquippedItemByBodyPartId(const Equipment& equipment, int32_t bodyPartId) {
  for (const EquipmentSlotType type : equipment.Settings().BodyPartSlots) {
    Item* item = equipment.GetItemFromSlot(type);
    const auto* bodyPart = item ? item->GetComponent<BodyPartComponent>() : nullptr;
    if (bodyPart && bodyPart->BodyPartId() == bodyPartId) return item;
  }
  return nullptr;
}

// --- Weapons

static bool HasRequiredModules(const Item& item) {
  const std::vector<WeaponModuleSlot>* slots = WeaponModuleSlot::GetModificationSlots(item);
  const SlotItemsContainer* container = GetSlots(item);
  // Items without module slots pass, and empty slots count only if they are required. The slot
  // type's number serves as the index in the container.
  return !slots || !container || std::ranges::all_of(*slots, [&](const WeaponModuleSlot& slot) {
    return !slot.IsRequiredToEquip || container->GetItemInSlot(static_cast<int32_t>(slot.Type));
  });
}

bool IsPartOfBody(const Item& item) {
  // A part stored inside another item has a parent, and so doesn't count.
  return item.HasComponent<BodyPartComponent>() && !item.HasParent();
}

bool IsRequiredPartsEquipped(const Item& item) {
  if (!item.IsContainer()) return true;
  if (!HasRequiredModules(item)) return false;
  // Goes through all depths, so a module that lacks a required module of its own fails the whole
  // weapon. An incomplete weapon in a bag fails the bag as well.
  for (const Item& inside : item.Container()->GetItems(true))
    if (!HasRequiredModules(inside)) return false;
  return true;
}

bool IsEquippedItemRequired(const Item& ownerItem, const Item& item) {
  // HasParent comes first because the next test dereferences the parent. That parent may be
  // `ownerItem` itself or lie deeper: for a sight on a rail on a rifle, the rail is the parent,
  // and it is inside the rifle.
  return item.HasParent() && ItemUtils::IsSameOrInside(item.Parent(), ownerItem) &&
         WeaponModuleSlot::IsRequiredWhereItIs(item);
}

// --- Finding items

void GatherAllCompatibleItemsFromItemsContainer(const IItemsContainer* container, ItemPredicate isCompatible,
                                                std::vector<Item*>& items) {
  for (Item& item : ItemsEnumerable(container, true))
    if (isCompatible(item)) items.push_back(&item);
}

// Appends to `items` without clearing it, so results of several calls can be collected in one
// list.
void GatherAllCompatibleItemsFromEquipmentSlots(const Equipment& equipment, ItemPredicate isCompatible,
                                                engine::FunctionRef<bool(EquipmentSlotType)> isCompatibleSlot,
                                                std::vector<Item*>& items) {
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) {
    if (!isCompatibleSlot(equipment.GetSlotType(slotIndex))) continue;
    if (isCompatible(item)) items.push_back(&item);
    // The slot filter applies just to the top level. Content is searched even when its container
    // isn't compatible itself.
    GatherAllCompatibleItemsFromItemsContainer(item.Container(), isCompatible, items);
  }
}

Item* FindItemWithTemplateId(const Equipment& equipment, const core::UniqueId& templateId) {
  const auto items = ItemsPool::Get();
  equipment.GatherItems(*items, true);
  // With several matches, the first in the order of GatherItems wins.
  const auto found = std::ranges::find(*items, templateId, &Item::TemplateId);
  return found == items->end() ? nullptr : *found;
}

// --- Weight

float CalculateOverallWeight(const Equipment& equipment) {
  // A weightless slot leaves out its item together with the content. With 2.5 and 1 in normal
  // slots and 4 in a weightless one, the result is 3.5.
  float weight = 0;
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (!equipment.IsSlotWeightless(slotIndex)) weight += ItemUtils::CalculateWeight(item);
  return weight;
}

// --- Statuses

void SetNonMint(Equipment& equipment) {
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    ItemUtils::SetStatusRecursively(item, ItemStatusId::Mint, StatusMode::Remove);
}

// Items in these slots that aren't containers keep their mint status.
void SetNonMintForUnlosableSlots(Equipment& equipment, std::span<const EquipmentSlotType> slotTypes) {
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems())
    if (item.IsContainer() && std::ranges::find(slotTypes, equipment.GetSlotType(slotIndex)) != slotTypes.end())
      ItemUtils::SetStatusRecursively(item, ItemStatusId::Mint, StatusMode::Remove);
}

// --- Items of accounts

void TryToReplaceDefaultSafeStash(Equipment& equipment, Item* specialSafeStash) {
  const int32_t slotIndex = equipment.GetSlotTypeIndex(EquipmentSlotType::SafeStash);
  // All conditions are tested before anything changes, because the steps below have no way back:
  // the old stash is taken out and the result of EquipItem isn't looked at.
  if (!specialSafeStash || !equipment.IsAcceptItemInSlot(*specialSafeStash, slotIndex) ||
      !equipment.IsSlotContainItem(slotIndex) || !equipment.IsSlotAvailable(slotIndex))
    return;
  if (specialSafeStash->IsContainer()) specialSafeStash->Container()->RemoveAllItems();
  const ItemPtr stash = specialSafeStash->shared_from_this();  // keeps the stash alive while it is in no container
  // The stash has to leave its old container before it enters the slot, or it would be in two
  // places.
  if (stash->HasParent()) stash->Parent()->Container()->RemoveItem(*stash);
  equipment.RemoveItemFromSlot(slotIndex);
  equipment.EquipItem(*stash, slotIndex);
}

// Creates the item that was bought originally, still marked as bought. Returns null when its template no longer exists.
static ItemPtr CreateOrigin(IItemsManager& itemsManager, const TrackingComponent& tracking) {
  if (!itemsManager.TryGetTemplate(tracking.OriginItemTemplateId())) return nullptr;
  ItemPtr origin = itemsManager.Create(tracking.OriginItemTemplateId());
  if (!origin) return nullptr;
  // The new item may bring a tracking component from its template, which is removed so that the
  // purchase's data takes its place. In that case the new component gets only the tracking type
  // and id; otherwise the whole component is cloned.
  const bool isTracked = origin->TryRemoveComponent<TrackingComponent>();
  origin->AddComponent(isTracked ? std::make_unique<TrackingComponent>(tracking.TrackingType(), tracking.TrackingId())
                                 : tracking.Clone());
  return origin;
}

// Puts the replacement in the item's place. Returns false when it doesn't fit: the item then stays.
static bool ReplaceItem(Equipment& equipment, Item& item, Item& replacement) {
  // An index of -1 means that the item isn't directly in a slot, so it is looked for in its
  // parent's container. With neither, nothing changes and the result is false.
  if (const int32_t slotIndex = equipment.GetSlotIndexForItem(item.Id()); slotIndex != -1) {
    // The old item has to go first to free the slot, and is put back if the replacement is
    // refused.
    equipment.RemoveItemFromSlot(slotIndex);
    if (equipment.EquipItem(replacement, slotIndex)) return true;
    equipment.EquipItem(item, slotIndex);
  } else if (item.HasParent()) {
    IItemsContainer& container = *item.Parent()->Container();
    // Remembered so that a failed attempt can restore the exact place. The replacement itself goes
    // wherever AddItem finds room.
    const Cell position = container.GetItemPosition(item);
    container.RemoveItem(item);
    if (container.AddItem(replacement)) return true;
    container.AddItem(item, position);
  }
  return false;
}

static std::vector<Item*> GetContents(const Item& item) {
  // Lists direct content only, so nested containers move with everything in them. The list is a
  // copy and outlasts the emptying of the container.
  return ItemsEnumerable(item.Container(), false).ToList();
}

static bool HasRoomFor(const Item& newItem, const std::vector<Item*>& contents) {
  std::vector<core::UniqueId> fittingIds;
  // An item without content can be replaced even by one that isn't a container.
  return contents.empty() || (newItem.IsContainer() && newItem.Container()->CanAddItems(contents, fittingIds, false));
}

void TryToReplaceCraftedItemsToOrigin(bool equipmentIgnoresPartialWipe, Equipment& equipment,
                                      IItemsManager& itemsManager) {
  if (!equipmentIgnoresPartialWipe) return;
  const auto items = ItemsPool::Get();
  // Gathered up front, since the loop changes slots and containers while it runs.
  equipment.GatherItems(*items, true);
  for (Item* item : *items) {
    const auto* tracking = item->GetComponent<TrackingComponent>();
    // Only items from a purchase that name both their tracking id and their original template are
    // replaced.
    if (!tracking || tracking->TrackingId().IsEmpty() || tracking->TrackingType() != TrackingType::InAppPurchase ||
        tracking->OriginItemTemplateId().IsEmpty())
      continue;
    const ItemPtr origin = CreateOrigin(itemsManager, *tracking);
    if (!origin) continue;
    const std::vector<Item*> contents = GetContents(*item);
    // Room for the content is checked first, so the old item doesn't leave its place if its
    // content would be lost.
    const bool isReplaced = HasRoomFor(*origin, contents) && ReplaceItem(equipment, *item, *origin);
    if (isReplaced && !contents.empty()) {
      // Moves the content out before the old item is erased. These items may come later in
      // `items`, and must still exist then.
      item->Container()->RemoveAllItems();
      origin->Container()->AddAllItems(contents);
    }
    // Exactly one of the two is erased: the old item after a replacement, otherwise the unused new
    // one. This comes last because the old item is still read above.
    itemsManager.Erase(isReplaced ? item->Id() : origin->Id());
  }
}

void Erase(const Equipment& equipment, IItemsManager& itemsManager) {
  const auto items = ItemsPool::Get();
  // The list has a container before its content: a bag, a box in it and a pill in the box are
  // erased as pill, box, bag.
  equipment.GatherItems(*items, true);
  // Erases contents before their container: removing the container first would leave their ids taken.
  for (const Item* item : *items | std::views::reverse) itemsManager.Erase(item->Id());
}

}  // namespace items::EquipmentUtils
