/*
 * Loads a fixed list of design data repositories from the packaged folder as soon as the object is
 * constructed, and hands them out by type. The constructor calls Add for each repository type, Add
 * reads its JSON file and keeps the result, and Find later searches what was kept.
 */
#include "battletest/ProgramRepositories.h"

#include <string>

#include <gtest/gtest.h>

#include "battle/raid/loot/ItemSpawnPointData.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/projectiles/ProjectileData.h"
#include "battle/rules/world/InteractionData.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/files/Files.h"
#include "items/attributes/AttributeData.h"
#include "items/attributes/AttributeModificationsData.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/spawn/ItemPresets.h"
#include "items/spawn/RandomByCriteriaSettings.h"
#include "items/weapons/WeaponAnimationSettingsData.h"
#include "meta/experience/LevelProgressSettingsData.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/QuestData.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/skills/SkillData.h"

namespace battle {

ProgramRepositories::ProgramRepositories() {
  Add<items::ItemTemplatesRepository>();
  Add<items::EquipmentSettingsRepository>();
  Add<items::GameplayConstantsDataRepository>();
  Add<items::StartEquipmentDataRepository>();
  Add<meta::ShopTemplateDataRepository>();
  Add<meta::ShopRandomByCriteriaSettingsDataRepository>();
  Add<meta::MapSettingsDataRepository>();
  Add<items::AttributeDataRepository>();
  Add<items::AttributeModificationsDataRepository>();
  Add<meta::SkillDataRepository>();
  Add<meta::LevelProgressSettingsDataRepository>();
  Add<meta::QuestDataRepository>();
  Add<InteractionDataRepository>();
  Add<items::WeaponAnimationSettingsDataRepository>();
  Add<items::ItemPresetDataRepository>();
  Add<items::RandomByCriteriaSettingsDataRepository>();
  Add<ItemSpawnPointDataRepository>();
  Add<ItemSpawnPointGroupDataRepository>();
  Add<DroppedItemSpawnPointDataRepository>();
  Add<DroppedItemSpawnPointGroupDataRepository>();
  Add<CharacterAnimationSettingsDataRepository>();
  Add<ProjectileDataRepository>();
}
ProgramRepositories::~ProgramRepositories() = default;

// This template can stay out of the header because the constructor above is its one caller.
template <class Repository>
void ProgramRepositories::Add() {
  auto repository = std::make_unique<Repository>();
  // The repository gets its serializer before Load, which has to turn the text into objects.
  repository->InitializeFrom(
      core::JsonAbstractionSerializer(_types, core::JsonAbstractionSerializer::Form::DesignData));
  const std::string file = "Repositories/" + std::string(repository->FilePath());
  // A failed load marks the test as failed but does not stop it: the repository is still stored
  // below, and Find can still return it.
  EXPECT_TRUE(repository->Load(engine::ReadText(engine::PackagedFolder(), file).value()));
  _repositories.push_back(std::move(repository));
}

// The type info is ignored, since the cast function already knows the wanted type and returns null
// for a repository that does not fit. The caller gets a pointer to an object that stays owned by
// this class.
void* ProgramRepositories::Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const {
  // The first match in the order of the constructor wins.
  for (const auto& repository : _repositories)
    if (void* found = cast(*repository)) return found;
  return nullptr;
}

}  // namespace battle
