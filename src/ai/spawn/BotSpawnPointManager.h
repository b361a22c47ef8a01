#pragma once

#include <memory>
#include <span>

#include "ai/settings/AiSettings.h"
#include "ai/spawn/BotEquipmentFactory.h"
#include "ai/spawn/BotPresets.h"
#include "items/data/GameplayConstantsData.h"

namespace ai {

// Chooses the bots of spawn points, and makes their equipment.
class BotSpawnPointEquipmentManager {
 public:
  BotSpawnPointEquipmentManager(const IBotSpawnPointDataRepository& spawnPoints,
                                const IBotPresetDataRepository& presets, BotEquipmentSources sources)
      : _spawnPoints(spawnPoints), _presets(presets), _sources(std::move(sources)) {}

  // The preset for a player with these items, which include the player's account item. Null: none.
  const BotPresetData* TryGetBotPreset(const core::UniqueId& spawnPointId, std::span<items::Item* const> items) const;
  // Null, with an error in the log, when the equipment can't be made.
  std::unique_ptr<items::Equipment> TryCreateEquipment(const BotPresetData& botPresetData,
                                                       std::span<items::Item* const> playerItems) const;

 protected:
  const IBotSpawnPointDataRepository& _spawnPoints;
  const IBotPresetDataRepository& _presets;
  const BotEquipmentSources _sources;
};

// Also gives access to the design data of bots. Functions return null, with an error in the log, for missing data.
class BotSpawnPointManager final : public BotSpawnPointEquipmentManager {
 public:
  BotSpawnPointManager(const IBotSpawnPointDataRepository& spawnPoints, const IBotPresetDataRepository& presets,
                       BotEquipmentSources sources, const IAISettingsDataRepository& aiSettings,
                       const items::IGameplayConstantsDataRepository& gameplayConstants)
      : BotSpawnPointEquipmentManager(spawnPoints, presets, std::move(sources)),
        _aiSettings(aiSettings),
        _defaultAiSettingsId(gameplayConstants.GetData().AISettings.AIPlayerDefaultSettings) {}

  using BotSpawnPointEquipmentManager::TryGetBotPreset;
  const BotPresetData* TryGetBotPreset(const core::UniqueId& botPresetId) const;
  const BotEquipmentPresetData* TryGetBotEquipmentPreset(const core::UniqueId& botEquipmentPresetId) const;
  const AISettingsData* TryGetAiSettings(const core::UniqueId& aiSettingsId) const;
  const AISettingsData* TryGetDefaultAiSettings() const;

 private:
  const IAISettingsDataRepository& _aiSettings;
  const core::UniqueId _defaultAiSettingsId;
};

}  // namespace ai
