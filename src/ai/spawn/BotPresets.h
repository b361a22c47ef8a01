#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/model/IItemsFilter.h"
#include "items/spawn/ItemPresets.h"
#include "items/spawn/RandomByCriteriaSettings.h"

// Design data for making bots.
namespace ai {

// A set of items: a body, equipment or loot, depending on the field that refers to it.
struct BotEquipmentPresetData {
  ENGINE_RECORD(BotEquipmentPresetData)

  using EquipmentSlotTypes = items::BotEquipmentSlotTypes;
  struct PresetEquipment {
    ENGINE_RECORD(PresetEquipment)
    EquipmentSlotTypes SlotType{};
    std::shared_ptr<const items::IItemAtSpawnPoint> ItemAtSpawnPoint;
    float Chance = 0;  // 0 to 1; ignored for bodies
  };

  core::UniqueId Id;
  std::string Alias;  // for designers
  core::UniqueId PlatformTemplateId;
  std::vector<PresetEquipment> Equipment;

  const core::UniqueId& GetId() const { return Id; }
};

// A type of bot.
struct BotPresetData {
  ENGINE_RECORD(BotPresetData)
  core::UniqueId Id;
  std::string Alias;  // for designers
  core::UniqueId AISettingId;
  // Ids of BotEquipmentPresetData. EquipmentPresetId and LootPresetId may be empty.
  core::UniqueId PlatformPresetId;
  core::UniqueId EquipmentPresetId;
  core::UniqueId LootPresetId;
  std::vector<BotEquipmentPresetData::PresetEquipment> Equipments;
  int32_t OverrideBotAccountLevel = 0;

  const core::UniqueId& GetId() const { return Id; }
};

// The bots of a spawn point.
struct BotSpawnPointData {
  ENGINE_RECORD(BotSpawnPointData)

  struct LeveledEquipment {
    ENGINE_RECORD(LeveledEquipment)
    items::ItemsFilterPtr UnlockRequirement;  // for the player who triggers the spawn; null: no requirement
    core::UniqueId BotPresetId;
  };

  core::UniqueId Id;                                // the id of the spawn point's SceneObject
  std::vector<LeveledEquipment> LeveledEquipments;  // the first with a met requirement is used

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

// The weights for the random items of bots.
class IBotRandomByCriteriaSettingsDataRepository : public items::RandomByCriteriaSettings {};

class BotRandomByCriteriaSettingsDataRepository final
    : public core::MultiObjectDataRepository<items::RandomByCriteriaSettingsData, core::UniqueId,
                                             IBotRandomByCriteriaSettingsDataRepository> {
 public:
  std::string_view FilePath() const override { return "bot_random_by_criteria_settings.json"; }
};

}  // namespace ai
