#pragma once

#include <memory>
#include <span>

#include "ai/settings/AiSettings.h"
#include "ai/spawn/BotEquipmentFactory.h"
#include "ai/spawn/BotPresets.h"
#include "items/data/GameplayConstantsData.h"

namespace ai {

// Chooses the bots of places, and makes their loadouts.
class BotSpawnPointEquipmentManager {
 public:
  BotSpawnPointEquipmentManager(const IBotSpawnPointDataRepository& spawnPoints,
                                const IBotPresetDataRepository& presets, BotEquipmentSources sources)
      : _spawnPoints(spawnPoints), _presets(presets), _sources(std::move(sources)) {}

  // For a player with these items, his account item among them. Null: none.
  const BotPresetData* TryGetBotPreset(const core::UniqueId& spawnPointId, std::span<items::Item* const> items) const;
  // Null, with an Error in the log, when that is impossible.
  std::unique_ptr<items::Equipment> TryCreateEquipment(const BotPresetData& botPresetData,
                                                       std::span<items::Item* const> playerItems) const;

 protected:
  const IBotSpawnPointDataRepository& _spawnPoints;
  const IBotPresetDataRepository& _presets;
  const BotEquipmentSources _sources;
};

// Knows the design data of bots, too. What is missing gives null, and an Error in the log.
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
