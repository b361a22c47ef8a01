/*
 * Answers which bot belongs to a spawn point for a given player and has its equipment made, with
 * lookups of presets and AI settings beside it. The usual path is TryGetBotPreset with the
 * player's items, then TryCreateEquipment with the preset it returned. Everything here is const
 * and hands out pointers into the repositories, so callers have to check for null and don't own
 * the data.
 */
#include "ai/spawn/BotSpawnPointManager.h"

#include "engine/log/Log.h"
#include "items/model/Requirement.h"

namespace ai {

using core::UniqueId;

static const engine::Logger kLog = engine::Logger::Get("BotSpawnPointManager");

const BotPresetData* BotSpawnPointEquipmentManager::TryGetBotPreset(const UniqueId& spawnPointId,
                                                                    std::span<items::Item* const> items) const {
  const BotSpawnPointData* spawnPoint = _spawnPoints.TryGetData(spawnPointId);
  if (!spawnPoint) {
    kLog.Error("No data for spawn point (BotSpawnPointName={SpawnPointId})", spawnPointId);
    return nullptr;
  }
  // The order of the entries decides. If the first requirement isn't met but the second and third
  // are, the second preset is used. An entry that has no requirement therefore belongs at the end,
  // as those after it would never be reached. If the chosen preset id is unknown the result is
  // null, and later entries aren't tried.
  for (const auto& [requirement, botPresetId] : spawnPoint->LeveledEquipments)
    if (items::IsMet(requirement, items)) return _presets.TryGetData(botPresetId);
  return nullptr;
}

std::unique_ptr<items::Equipment> BotSpawnPointEquipmentManager::TryCreateEquipment(
    const BotPresetData& botPresetData, std::span<items::Item* const> playerItems) const {
  // The factory lives only for this call, so its list of generated items is never shared between
  // bots, and the references it keeps to the preset and items need to last no longer.
  return BotEquipmentFactory(_sources, botPresetData, playerItems).TryCreateEquipment();
}

const BotPresetData* BotSpawnPointManager::TryGetBotPreset(const UniqueId& botPresetId) const {
  const BotPresetData* preset = _presets.TryGetData(botPresetId);
  if (!preset) kLog.Error("Can't find bot preset (BotPresetId={BotPresetId})", botPresetId);
  return preset;
}

const BotEquipmentPresetData* BotSpawnPointManager::TryGetBotEquipmentPreset(
    const UniqueId& botEquipmentPresetId) const {
  const BotEquipmentPresetData* preset = _sources.EquipmentPresets.TryGetData(botEquipmentPresetId);
  if (!preset)
    kLog.Error("Can't find bot equipment preset (BotEquipmentPresetId={BotEquipmentPresetId})", botEquipmentPresetId);
  return preset;
}

const AISettingsData* BotSpawnPointManager::TryGetAiSettings(const UniqueId& aiSettingsId) const {
  const AISettingsData* settings = _aiSettings.TryGetData(aiSettingsId);
  if (!settings) kLog.Error("Can't find AI settings {AISettingId}", aiSettingsId);
  return settings;
}

const AISettingsData* BotSpawnPointManager::TryGetDefaultAiSettings() const {
  const AISettingsData* settings = _aiSettings.TryGetData(_defaultAiSettingsId);
  if (!settings) kLog.Error("Can't find default AI settings {AISettingId}", _defaultAiSettingsId);
  return settings;
}

}  // namespace ai
