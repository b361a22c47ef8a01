/*
 * Binds the members of the design data structs for bots to named fields through the engine's
 * TypeBuilder. The nested structs have descriptions of their own, since the vectors of their
 * parents hold them as elements. The strings don't follow the C++ names: renaming a member leaves
 * its field name as it was, while changing a string changes the described field.
 */
#include "ai/spawn/BotPresets.h"

#include "engine/types/TypeBuilder.h"

namespace ai {

void BotEquipmentPresetData::PresetEquipment::Describe(engine::TypeBuilder<PresetEquipment>& t) {
  t.Field("SlotType", &PresetEquipment::SlotType);
  t.Field("ItemAtSpawnPoint", &PresetEquipment::ItemAtSpawnPoint);
  t.Field("Chance", &PresetEquipment::Chance);
}

void BotEquipmentPresetData::Describe(engine::TypeBuilder<BotEquipmentPresetData>& t) {
  t.Field("Id", &BotEquipmentPresetData::Id);
  t.Field("Alias", &BotEquipmentPresetData::Alias);
  t.Field("PlatformTemplateId", &BotEquipmentPresetData::PlatformTemplateId);
  t.Field("Equipment", &BotEquipmentPresetData::Equipment);
}

// Equipments has the same element type as the Equipment list of BotEquipmentPresetData, so a bot
// can carry entries of its own besides the presets it refers to by id.
void BotPresetData::Describe(engine::TypeBuilder<BotPresetData>& t) {
  t.Field("Id", &BotPresetData::Id);
  t.Field("Alias", &BotPresetData::Alias);
  t.Field("AISettingId", &BotPresetData::AISettingId);
  t.Field("PlatformPresetId", &BotPresetData::PlatformPresetId);
  t.Field("EquipmentPresetId", &BotPresetData::EquipmentPresetId);
  t.Field("LootPresetId", &BotPresetData::LootPresetId);
  t.Field("Equipments", &BotPresetData::Equipments);
  t.Field("OverrideBotAccountLevel", &BotPresetData::OverrideBotAccountLevel);
}

void BotSpawnPointData::LeveledEquipment::Describe(engine::TypeBuilder<LeveledEquipment>& t) {
  t.Field("UnlockRequirement", &LeveledEquipment::UnlockRequirement);
  t.Field("BotPresetId", &LeveledEquipment::BotPresetId);
}

void BotSpawnPointData::Describe(engine::TypeBuilder<BotSpawnPointData>& t) {
  t.Field("Id", &BotSpawnPointData::Id);
  t.Field("LeveledEquipments", &BotSpawnPointData::LeveledEquipments);
}

}  // namespace ai
