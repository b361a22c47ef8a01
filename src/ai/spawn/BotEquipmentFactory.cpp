/*
 * Builds the equipment of one bot in layers: first the platform, then the entries of the equipment
 * preset, of the bot preset itself and of the loot preset, and at last the ammunition. Each layer
 * of entries goes through the same passes: single items, weapons, contents of containers. Later
 * passes look up the vest or backpack that earlier ones have put on, so the order matters.
 * Generate and all these passes share _generatedItems, which holds just the items of the latest
 * entry. A failed layer makes the whole result null.
 */
#include "ai/spawn/BotEquipmentFactory.h"

#include <algorithm>

#include "battle/rules/character/CharacterReload.h"
#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"

namespace ai {

using core::UniqueId;
using items::Equipment;
using items::EquipmentSlotType;
using items::Item;
using items::ItemPtr;

namespace {

const engine::Logger kLog = engine::Logger::Get("BotEquipmentFactory");

// The cast needs both enums to have the same numbers for slots that can be worn. An index of -1
// means that this equipment has no such slot, which counts as a failure, as does an item that
// EquipItem refuses.
bool TryEquipItem(Equipment& equipment, Item& item, items::BotEquipmentSlotTypes slotType) {
  const int32_t index = equipment.GetSlotTypeIndex(static_cast<EquipmentSlotType>(slotType));
  return index != -1 && equipment.EquipItem(item, index);
}

bool HasLuck(float chance) {
  return core::RandomUtils::NextDouble() <= chance;
}

bool Has(const std::vector<items::BotEquipmentSlotTypes>& types, items::BotEquipmentSlotTypes type) {
  return std::ranges::find(types, type) != types.end();
}

}  // namespace

std::unique_ptr<Equipment> BotEquipmentFactory::TryCreateEquipment() {
  std::unique_ptr<Equipment> equipment = CreatePlatform();
  if (!equipment) {
    kLog.Error("Can't create equipment for preset (BotPresetId={BotPresetId})", _botPreset.Id);
    return nullptr;
  }
  const BotEquipmentPresetData *worn = nullptr, *loot = nullptr;
  // An empty id means that the bot has no such preset and is fine, but an id that isn't found
  // stops the creation. Both presets are looked up before the first entry is generated, so a wrong
  // loot id doesn't leave half the items made.
  if (!_botPreset.EquipmentPresetId.IsEmpty()) {
    worn = _sources.EquipmentPresets.TryGetData(_botPreset.EquipmentPresetId);
    if (!worn) {
      kLog.Error("Can't find bot equipment preset for (BotEquipmentPresetId={BotEquipmentPresetId})",
                 _botPreset.EquipmentPresetId);
      return nullptr;
    }
  }
  if (!_botPreset.LootPresetId.IsEmpty()) {
    loot = _sources.EquipmentPresets.TryGetData(_botPreset.LootPresetId);
    if (!loot) {
      kLog.Error("Can't find bot loot preset for (BotEquipmentPresetId={BotEquipmentPresetId})",
                 _botPreset.LootPresetId);
      return nullptr;
    }
  }
  // Loot comes last because its entries may go into containers from the layers before. For
  // example, a BackpackContent entry of the loot preset lands in the backpack which the equipment
  // preset has put on. Null pointers stand for presets the bot doesn't have.
  for (const Entries* entries :
       {worn ? &worn->Equipment : nullptr, &_botPreset.Equipments, loot ? &loot->Equipment : nullptr})
    if (entries && !TryCreateEquipmentFromEquipmentPresetInternal(*equipment, *entries)) return nullptr;
  // Has to wait for all layers, as the cartridges for a weapon may come with the loot.
  LoadAmmoToWeapon(*equipment);
  return equipment;
}

void BotEquipmentFactory::Generate(const PresetEquipment& entry) {
  _generatedItems.clear();
  // Without a generator the list stays empty. Callers that need exactly one item or a weapon treat
  // this as an error, while CreateContent just adds nothing.
  if (!entry.ItemAtSpawnPoint) return;
  const items::GenerateContext context{.Presets = _sources.ItemPresets,
                                       .Templates = _sources.ItemTemplates,
                                       .WeightModifiers = _sources.WeightModifiers,
                                       .ItemsManager = _sources.ItemsManager,
                                       .PlayerItems = _playerItems};
  entry.ItemAtSpawnPoint->Generate(context, _generatedItems);
}

// Uses each entry without a roll of its chance. The entries are equipped in the order of the
// preset, one item for each.
std::unique_ptr<Equipment> BotEquipmentFactory::CreatePlatform() {
  const BotEquipmentPresetData* preset = _sources.EquipmentPresets.TryGetData(_botPreset.PlatformPresetId);
  if (!preset) {
    kLog.Error("Can't find bot equipment preset for platform (BotEquipmentPresetId={BotEquipmentPresetId})",
               _botPreset.PlatformPresetId);
    return nullptr;
  }
  const Item* platform = _sources.ItemsManager.TryGetTemplate(preset->PlatformTemplateId);
  const auto* component = platform ? platform->GetComponent<items::EquipmentComponent>() : nullptr;
  std::unique_ptr<Equipment> equipment = items::EquipmentFactory::CreateEquipment(
      UniqueId::New(), component ? component->EquipmentSettingsId() : UniqueId(), _sources.EquipmentSettings);
  for (const PresetEquipment& entry : preset->Equipment) {
    Generate(entry);
    if (_generatedItems.size() != 1) {
      kLog.Error("Platform part must contain exactly one item (generatedItemsCount={generatedItemsCount})",
                 _generatedItems.size());
      break;
    }
    Item& part = *_generatedItems.front();
    if (TryEquipItem(*equipment, part, entry.SlotType)) continue;
    kLog.Error("Can't equip platform part to slot (itemTemplateId={ItemTemplateId};slotType={SlotType})",
               part.TemplateId(), entry.SlotType);
    break;
  }
  return equipment;
}

// Runs the passes for one layer. If one fails, the items of the entry that has failed are taken
// out of the items manager before false is returned.
bool BotEquipmentFactory::TryCreateEquipmentFromEquipmentPresetInternal(Equipment& equipment, const Entries& entries) {
  if (!TryCreateSingleItems(equipment, entries)) {
    RemoveGeneratedItem();
    return false;
  }
  // Containers that were just put on are marked as inspected before anything is placed in them.
  // Slots that are empty or hold an item without a container are passed over.
  for (const SlotTypes slotType : _sources.Parameters.GetData().BotPresetContainerWithContentTypes) {
    const Item* item = equipment.GetItemFromSlot(static_cast<EquipmentSlotType>(slotType));
    if (item && item->Container()) item->Container()->SetInspected(true);
  }
  if (!TryCreateWeapons(equipment, entries)) {
    RemoveGeneratedItem();
    return false;
  }
  CreateContent(equipment, entries);
  // Only empties the list. Unlike RemoveGeneratedItem, it leaves the items registered in the
  // manager, because the equipment uses them now.
  _generatedItems.clear();
  return true;
}

// An entry that loses its roll or belongs to another pass is skipped and is no error. An entry
// that is chosen must give exactly one item which fits its slot, or the layer fails.
bool BotEquipmentFactory::TryCreateSingleItems(Equipment& equipment, const Entries& entries) {
  for (const PresetEquipment& entry : entries) {
    // The roll comes before the type check, so entries of other types use up a random number too.
    // Each pass rolls anew: an entry skipped here by its chance may still be taken by the pass
    // that handles its type.
    if (!HasLuck(entry.Chance) || !Has(_sources.Parameters.GetData().BotPresetSingleItemTypes, entry.SlotType))
      continue;
    Generate(entry);
    if (_generatedItems.size() != 1) {
      kLog.Error("Can't generate single item (SlotType={SlotType};Count={Count})", entry.SlotType,
                 _generatedItems.size());
      return false;
    }
    if (TryEquipItem(equipment, *_generatedItems.front(), entry.SlotType)) continue;
    kLog.Error("Can't equip item (SlotType={SlotType})", entry.SlotType);
    return false;
  }
  return true;
}

// One entry can give a weapon along with other items, such as cartridges. The weapon goes to the
// slot of the entry, the rest to the container of the vest.
bool BotEquipmentFactory::TryCreateWeapons(Equipment& equipment, const Entries& entries) {
  // Looked up once before the loop, so the vest must already be worn, which is why single items
  // come first. Without a vest the extra items aren't stored.
  const Item* vest = equipment.GetItemFromSlot(EquipmentSlotType::AssaultVest);
  items::IItemsContainer* pockets = vest ? vest->Container() : nullptr;
  for (const PresetEquipment& entry : entries) {
    if (!HasLuck(entry.Chance) || !Has(_sources.Parameters.GetData().BotPresetWeaponItemTypes, entry.SlotType))
      continue;
    Generate(entry);
    Item* weapon = nullptr;
    for (const ItemPtr& item : _generatedItems) {
      // The first firearm becomes the weapon. A second one in the same batch is stored in the vest
      // like the other extras.
      if (!weapon && item->HasComponent<items::FirearmComponent>())
        weapon = item.get();
      else if (pockets)
        pockets->AddItem(*item);
    }
    if (!weapon) {
      kLog.Error("Can't find weapon within items for weapon slot (SlotType={SlotType})", entry.SlotType);
      // The extras of this entry are already in the vest by now. This empties the vest completely,
      // including what was in it before.
      if (pockets) pockets->RemoveAllItems();
      return false;
    }
    if (TryEquipItem(equipment, *weapon, entry.SlotType)) continue;
    kLog.Error("Can't equip weapon (SlotType={SlotType})", entry.SlotType);
    return false;
  }
  return true;
}

// Adds items to containers that are worn already. The slot types ending in Content name a
// container to fill and not a slot to equip, so they are mapped by hand instead of being cast.
void BotEquipmentFactory::CreateContent(Equipment& equipment, const Entries& entries) {
  const auto containerIn = [&](EquipmentSlotType slotType) {
    const Item* item = equipment.GetItemFromSlot(slotType);
    return item ? item->Container() : nullptr;
  };
  items::IItemsContainer* const vest = containerIn(EquipmentSlotType::AssaultVest);
  items::IItemsContainer* const backpack = containerIn(EquipmentSlotType::Backpack);
  items::IItemsContainer* const invisible = containerIn(EquipmentSlotType::InvisibleStorage);
  items::IItemsContainer* const stash = containerIn(EquipmentSlotType::SafeStash);
  for (const PresetEquipment& entry : entries) {
    if (!HasLuck(entry.Chance)) continue;
    items::IItemsContainer* const container = entry.SlotType == SlotTypes::AssaultVestContent        ? vest
                                              : entry.SlotType == SlotTypes::BackpackContent         ? backpack
                                              : entry.SlotType == SlotTypes::InvisibleStorageContent ? invisible
                                              : entry.SlotType == SlotTypes::SafeStashContent        ? stash
                                                                                                     : nullptr;
    // Covers entries of the other passes as well as contents for a container the bot doesn't wear.
    // Neither is an error, and nothing is generated for them.
    if (!container) continue;
    Generate(entry);
    for (const ItemPtr& item : _generatedItems) container->AddItem(*item);
  }
}

// Clearing the list alone would leave the items registered in the manager, so they are removed
// there by id first.
void BotEquipmentFactory::RemoveGeneratedItem() {
  for (const ItemPtr& item : _generatedItems) _sources.ItemsManager.Remove(item->Id());
  _generatedItems.clear();
}

// Fills the magazines of the equipped weapons with a cartridge type found in the bot's own
// equipment. A weapon without matching cartridges stays unloaded with a warning, and the bot is
// still made.
void BotEquipmentFactory::LoadAmmoToWeapon(const Equipment& equipment) const {
  for (const SlotTypes slotType : _sources.Parameters.GetData().BotPresetWeaponItemTypes) {
    const Item* weapon = equipment.GetItemFromSlot(static_cast<EquipmentSlotType>(slotType));
    const auto* firearm = weapon ? weapon->GetComponent<items::FirearmComponent>() : nullptr;
    if (!firearm) continue;
    Item* magazineItem = firearm->GetItemInSlot(items::WeaponSlotType::Magazine);
    auto* magazine = magazineItem ? magazineItem->GetComponent<items::MagazineComponent>() : nullptr;
    // A magazine that already has cartridges, for instance from the item preset of the weapon, is
    // left as it is.
    if (!magazine || !magazine->IsEmpty()) continue;
    if (const Item* cartridge = battle::CharacterUtils::FindCompatibleCartridgeFor(equipment, *firearm, nullptr))
      magazine->FullLoadWithoutReducingCartridgeQuantity(*cartridge);
    else
      kLog.Warn("BotPreset doesn't have compatible cartridges for equipped weapon (BotPresetId={BotPresetId})",
                _botPreset.Id);
  }
}

}  // namespace ai
