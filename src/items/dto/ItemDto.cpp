/*
 * Registers the fields of the DTO records with the type builder, each under a text name and, in
 * most records, under a number as well. The numbers count from 0 within their own record, so equal
 * numbers in different records have nothing to do with each other.
 */
#include "items/dto/ItemDto.h"

#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"

namespace items {

// Leaves out IsInspected and AdditionalData, so two items with equal texts can still differ in
// state.
std::string ItemDto::ToLogText() const {
  return engine::Format("Id={0};TemplateId={1};ParentId={2};Position={3}", Id.ToString(), TemplateId.ToString(),
                        ParentId.ToString(), Position.ToLogText());
}

// The keys 0 to 5 are each given once; a new field needs a number that no other field of this
// record has.
void ItemDto::Describe(engine::TypeBuilder<ItemDto>& t) {
  t.Field("Id", &ItemDto::Id).Key(0);
  t.Field("ParentId", &ItemDto::ParentId).Key(1);
  t.Field("TemplateId", &ItemDto::TemplateId).Key(2);
  t.Field("IsInspected", &ItemDto::IsInspected).Key(3);
  t.Field("Position", &ItemDto::Position).Key(4);
  t.Field("AdditionalData", &ItemDto::AdditionalData).Key(5);
}

void ItemsContainerDto::Describe(engine::TypeBuilder<ItemsContainerDto>& t) {
  t.Field("OwnerItemId", &ItemsContainerDto::OwnerItemId).Key(0);
  t.Field("Items", &ItemsContainerDto::Items).Key(1);
}

void ItemWithContainerDto::Describe(engine::TypeBuilder<ItemWithContainerDto>& t) {
  t.Field("Item", &ItemWithContainerDto::Item).Key(0);
  t.Field("Container", &ItemWithContainerDto::Container).Key(1);
}

// The fields here have names but no keys. Each member is called like its type, which is why the
// names are given as plain text next to the member pointer.
void InventoryDto::Describe(engine::TypeBuilder<InventoryDto>& t) {
  t.Field("ItemDto", &InventoryDto::ItemDto);
  t.Field("ItemsContainerDto", &InventoryDto::ItemsContainerDto);
}

// SlotInfo is a record of its own with its own keys, although it is nested in EquipmentDto.
void EquipmentDto::SlotInfo::Describe(engine::TypeBuilder<SlotInfo>& t) {
  t.Field("Index", &SlotInfo::Index).Key(0);
  t.Field("ItemId", &SlotInfo::ItemId).Key(1);
}

void EquipmentDto::Describe(engine::TypeBuilder<EquipmentDto>& t) {
  t.Field("Id", &EquipmentDto::Id).Key(0);
  t.Field("SettingsId", &EquipmentDto::SettingsId).Key(1);
  t.Field("SlotsInfo", &EquipmentDto::SlotsInfo).Key(2);
  t.Field("Items", &EquipmentDto::Items).Key(3);
}

// Registered by name only, like InventoryDto.
void EquipmentDtoResult::Describe(engine::TypeBuilder<EquipmentDtoResult>& t) {
  t.Field("EquipmentDto", &EquipmentDtoResult::EquipmentDto);
  t.Field("AutoRepairStartedAtUtc", &EquipmentDtoResult::AutoRepairStartedAtUtc);
  t.Field("AutoRepairLastUpdatedAtUtc", &EquipmentDtoResult::AutoRepairLastUpdatedAtUtc);
  t.Field("AutoRepairWillBeDoneAtUtc", &EquipmentDtoResult::AutoRepairWillBeDoneAtUtc);
  t.Field("AutoRepairInitialWillBeDoneAtUtc", &EquipmentDtoResult::AutoRepairInitialWillBeDoneAtUtc);
}

void SessionEquipmentDto::Describe(engine::TypeBuilder<SessionEquipmentDto>& t) {
  t.Field("AccountId", &SessionEquipmentDto::AccountId);
  t.Field("SessionId", &SessionEquipmentDto::SessionId);
  t.Field("LeftInSessionItems", &SessionEquipmentDto::LeftInSessionItems);
}

}  // namespace items
