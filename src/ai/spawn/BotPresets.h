#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/filters/IItemsFilter.h"
#include "items/spawn/ItemPresets.h"
#include "items/spawn/RandomByCriteriaSettings.h"

// What bots are made of.
namespace ai {

// A body, what is worn, or loot: which one, whoever refers to it knows.
struct BotEquipmentPresetData {
  ENGINE_RECORD(BotEquipmentPresetData)

  using EquipmentSlotTypes = items::BotEquipmentSlotTypes;
  struct PresetEquipment {
    ENGINE_RECORD(PresetEquipment)
    EquipmentSlotTypes SlotType{};
    std::shared_ptr<const items::IItemAtSpawnPoint> ItemAtSpawnPoint;
    float Chance = 0;  // 0 to 1; doesn't count for bodies
  };

  core::UniqueId Id;
  std::string Alias;  // for designers
  core::UniqueId PlatformTemplateId;
  std::vector<PresetEquipment> Equipment;

  const core::UniqueId& GetId() const { return Id; }
};

// A kind of bot.
struct BotPresetData {
  ENGINE_RECORD(BotPresetData)
  core::UniqueId Id;
  std::string Alias;  // for designers
  core::UniqueId AISettingId;
  // Of BotEquipmentPresetData. The last two may be empty.
  core::UniqueId PlatformPresetId;
  core::UniqueId EquipmentPresetId;
  core::UniqueId LootPresetId;
  std::vector<BotEquipmentPresetData::PresetEquipment> Equipments;
  int32_t OverrideBotAccountLevel = 0;

  const core::UniqueId& GetId() const { return Id; }
};

// Which bots a place gets.
struct BotSpawnPointData {
  ENGINE_RECORD(BotSpawnPointData)

  struct LeveledEquipment {
    ENGINE_RECORD(LeveledEquipment)
    items::ItemsFilterPtr UnlockRequirement;  // asked of the player who triggers the bot; null: none
    core::UniqueId BotPresetId;
  };

  core::UniqueId Id;                                // of the place's SceneObject
  std::vector<LeveledEquipment> LeveledEquipments;  // the first that fits

  const core::UniqueId& GetId() const { return Id; }
};

using IBotPresetDataRepository = core::IMultiObjectDataRepository<BotPresetData, core::UniqueId>;
using IBotEquipmentPresetDataRepository = core::IMultiObjectDataRepository<BotEquipmentPresetData, core::UniqueId>;
using IBotSpawnPointDataRepository = core::IMultiObjectDataRepository<BotSpawnPointData, core::UniqueId>;

class BotPresetDataRepository final : public core::MultiObjectDataRepository<BotPresetData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "bot_presets.json"; }
};
class BotEquipmentPresetDataRepository final
    : public core::MultiObjectDataRepository<BotEquipmentPresetData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "bot_equipment_presets.json"; }
};
class BotSpawnPointDataRepository final : public core::MultiObjectDataRepository<BotSpawnPointData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "bot_spawn_points.json"; }
};

// Those of what bots carry.
class IBotRandomByCriteriaSettingsDataRepository : public items::RandomByCriteriaSettings {};

class BotRandomByCriteriaSettingsDataRepository final
    : public core::MultiObjectDataRepository<items::RandomByCriteriaSettingsData, core::UniqueId,
                                             IBotRandomByCriteriaSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "bot_random_by_criteria_settings.json"; }
};

}  // namespace ai
