#pragma once

#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "ai/spawn/BotPresets.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"

namespace ai {

// The design data for making bots. All of it has to outlive its users.
struct BotEquipmentSources {
  const IBotEquipmentPresetDataRepository& EquipmentPresets;
  const items::IItemPresetDataRepository& ItemPresets;
  const items::IItemTemplatesRepository& ItemTemplates;
  const items::IUnclassifiedGameParametersDataRepository& Parameters;
  const items::IEquipmentSettingsRepository& EquipmentSettings;
  items::IItemsManager& ItemsManager;
  std::unordered_map<core::UniqueId, float> WeightModifiers;
};

// Makes the equipment of one bot: its body, its clothes and armor, its loaded weapons and its loot.
class BotEquipmentFactory {
 public:
  // Requirements in the presets are checked against `playerItems`.
  BotEquipmentFactory(const BotEquipmentSources& sources, const BotPresetData& botPreset,
                      std::span<items::Item* const> playerItems)
      : _sources(sources), _botPreset(botPreset), _playerItems(playerItems) {}

  // Null when the bot can't be made as its preset describes; the log has the reason.
  std::unique_ptr<items::Equipment> TryCreateEquipment();

 private:
  using SlotTypes = BotEquipmentPresetData::EquipmentSlotTypes;
  using PresetEquipment = BotEquipmentPresetData::PresetEquipment;
  using Entries = std::vector<PresetEquipment>;

  std::unique_ptr<items::Equipment> CreatePlatform();
  bool TryCreateEquipmentFromEquipmentPresetInternal(items::Equipment& equipment, const Entries& entries);
  bool TryCreateSingleItems(items::Equipment& equipment, const Entries& entries);
  bool TryCreateWeapons(items::Equipment& equipment, const Entries& entries);
  void CreateContent(items::Equipment& equipment, const Entries& entries);
  void LoadAmmoToWeapon(const items::Equipment& equipment) const;
  void RemoveGeneratedItem();
  // Replaces the content of _generatedItems.
  void Generate(const PresetEquipment& entry);

  const BotEquipmentSources& _sources;
  const BotPresetData& _botPreset;
  const std::span<items::Item* const> _playerItems;
  std::vector<items::ItemPtr> _generatedItems;
};

}  // namespace ai
