/*
 * Registers the fields of the equipment settings and their nested records with the engine's type
 * builder. Each Describe pairs a name with a member pointer. The compiler checks the pointer but
 * not the name, so renaming a member means changing both by hand.
 */
#include "items/equipment/EquipmentSettingsData.h"

#include "engine/types/TypeBuilder.h"

namespace items {

using Settings = EquipmentSettingsData;

// Fields without a value keep the defaults from the header: here slot type None and body part 0.
void Settings::EquipmentSlotToBodyPartId::Describe(engine::TypeBuilder<EquipmentSlotToBodyPartId>& t) {
  t.Field("SlotType", &EquipmentSlotToBodyPartId::SlotType);
  t.Field("BodyPartId", &EquipmentSlotToBodyPartId::BodyPartId);
}

void Settings::EquipmentSlotLink::Describe(engine::TypeBuilder<EquipmentSlotLink>& t) {
  t.Field("SlotType", &EquipmentSlotLink::SlotType);
  t.Field("LinkedSlotType", &EquipmentSlotLink::LinkedSlotType);
}

// Order matters among these entries: one with a null filter accepts every item, so entries after
// it are never reached.
void Settings::ItemDefaultSlotData::Describe(engine::TypeBuilder<ItemDefaultSlotData>& t) {
  t.Field("ItemsFilter", &ItemDefaultSlotData::ItemsFilter);
  t.Field("SlotTypeOrder", &ItemDefaultSlotData::SlotTypeOrder);
}

// A slot type in both slot lists offers its item as well as that item's content.
void Settings::MoveItemsToInventoryAfterSessionData::Describe(
    engine::TypeBuilder<MoveItemsToInventoryAfterSessionData>& t) {
  t.Field("UiUnlockRequirements", &MoveItemsToInventoryAfterSessionData::UiUnlockRequirements);
  t.Field("SlotsWithContainers", &MoveItemsToInventoryAfterSessionData::SlotsWithContainers);
  t.Field("SlotsWithItems", &MoveItemsToInventoryAfterSessionData::SlotsWithItems);
}

void Settings::ResetSlotsDurabilityData::Describe(engine::TypeBuilder<ResetSlotsDurabilityData>& t) {
  t.Field("SlotsForReset", &ResetSlotsDurabilityData::SlotsForReset);
}

void Settings::LockedSlotSetting::Describe(engine::TypeBuilder<LockedSlotSetting>& t) {
  t.Field("SlotType", &LockedSlotSetting::SlotType);
  t.Field("ClickLockedMessage", &LockedSlotSetting::ClickLockedMessage);
  t.Field("EquipWhileLockedMessage", &LockedSlotSetting::EquipWhileLockedMessage);
}

void Settings::Describe(engine::TypeBuilder<EquipmentSettingsData>& t) {
  t.Field("Id", &Settings::Id);
  t.Field("Alias", &Settings::Alias);
  // EquipmentSettingsRepository takes the first row with this flag as the default, so marking a
  // second row doesn't change its choice.
  t.Field("IsDefault", &Settings::IsDefault);
  // The one list that the repository fills when no row is marked as default; the other lists stay
  // empty then.
  t.Field("ItemSlots", &Settings::ItemSlots);
  // EquipmentUtils restores and searches body parts only in these slots, in list order. A slot
  // missing here is neither refilled nor found by body part id.
  t.Field("BodyPartSlots", &Settings::BodyPartSlots);
  t.Field("BodyPartIdToSlotMapping", &Settings::BodyPartIdToSlotMapping);
  t.Field("UnlosableItemSlots", &Settings::UnlosableItemSlots);
  t.Field("UndroppableItemSlots", &Settings::UndroppableItemSlots);
  t.Field("DissectableItemSlots", &Settings::DissectableItemSlots);
  t.Field("NonInsuringSlots", &Settings::NonInsuringSlots);
  t.Field("NonWearingSlots", &Settings::NonWearingSlots);
  t.Field("EquippedItemSendToQuestGiverAllowedSlots", &Settings::EquippedItemSendToQuestGiverAllowedSlots);
  t.Field("LinkedItemSlots", &Settings::LinkedItemSlots);
  t.Field("ItemDefaultSlots", &Settings::ItemDefaultSlots);
  t.Field("MoveItemsToInventoryAfterSessionSettings", &Settings::MoveItemsToInventoryAfterSessionSettings);
  t.Field("ResetSlotsDurabilitySettings", &Settings::ResetSlotsDurabilitySettings);
  t.Field("WeaponReloadSlotTypeOrder", &Settings::WeaponReloadSlotTypeOrder);
  t.Field("LockedSlotMessages", &Settings::LockedSlotMessages);
  t.Field("ShowLockedInHudAsEmpty", &Settings::ShowLockedInHudAsEmpty);
  t.Field("LootedAsContainer", &Settings::LootedAsContainer);
}

}  // namespace items
