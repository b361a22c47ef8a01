/*
 * Adds the items module's data repositories to a list that the caller owns. Each call pairs a
 * concrete class, the first template argument, with the interface that it is registered for, the
 * second. The function keeps no state of its own and returns nothing, so the list passed in is its
 * whole result.
 */
#include "core/data/RepositoryList.h"
#include "items/Register.h"
#include "items/attributes/AttributeData.h"
#include "items/attributes/AttributeModificationsData.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/spawn/ItemPresets.h"
#include "items/spawn/RandomByCriteriaSettings.h"
#include "items/weapons/WeaponAnimationSettingsData.h"

namespace items {

void RegisterRepositories(core::RepositoryList& repositories) {
  repositories.Add<ItemTemplatesRepository, IItemTemplatesRepository>();
  repositories.Add<ItemStatusDataRepository, IItemStatusDataRepository>();
  repositories.Add<ItemPresetDataRepository, IItemPresetDataRepository>();
  repositories.Add<RandomByCriteriaSettingsDataRepository, IRandomByCriteriaSettingsDataRepository>();
  repositories.Add<WeaponAnimationSettingsDataRepository, IWeaponAnimationSettingsDataRepository>();
  repositories.Add<GameplayConstantsDataRepository, IGameplayConstantsDataRepository>();
  repositories.Add<UnclassifiedGameParametersDataRepository, IUnclassifiedGameParametersDataRepository>();
  // Equipment settings and default equipment are separate repositories, each with its own
  // interface, so one can be replaced without touching the other.
  repositories.Add<EquipmentSettingsRepository, IEquipmentSettingsRepository>();
  repositories.Add<DefaultEquipmentDataRepository, IDefaultEquipmentDataRepository>();
  repositories.Add<AttributeDataRepository, IAttributeDataRepository>();
  repositories.Add<AttributeModificationsDataRepository, IAttributeModificationsDataRepository>();
  // Start, offline, tutorial and demo equipment each have a type of their own, which lets code ask
  // for one kind by its interface.
  repositories.Add<StartEquipmentDataRepository, IStartEquipmentDataRepository>();
  repositories.Add<OfflineEquipmentDataRepository, IOfflineEquipmentDataRepository>();
  repositories.Add<TutorialEquipmentDataRepository, ITutorialEquipmentDataRepository>();
  repositories.Add<DemoEquipmentDataRepository, IDemoEquipmentDataRepository>();
  // Inventories are registered for default, offline and demo only; start and tutorial have
  // equipment but no inventory here.
  repositories.Add<DefaultInventoryDataRepository, IDefaultInventoryDataRepository>();
  repositories.Add<OfflineInventoryDataRepository, IOfflineInventoryDataRepository>();
  repositories.Add<DemoInventoryDataRepository, IDemoInventoryDataRepository>();
}

}  // namespace items
