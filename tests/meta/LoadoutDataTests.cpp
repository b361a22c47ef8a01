/*
 * Loads the packaged design data in full and builds the equipment and stashes it describes, to see
 * whether an item gets lost on the way. Types and repositories are registered first, then the
 * manager loads the data, and then each loadout and inventory goes through the factories. What
 * comes out is counted against what the data lists.
 */
#include <gtest/gtest.h>

#include "core/data/LoadableRepositoryManager.h"
#include "core/data/RepositoryList.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/process/FrameHost.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "items/Register.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/model/IItemsContainer.h"
#include "items/model/MetaItemsManager.h"
#include "meta/Register.h"

namespace items {

// Items that the program gives to players have to fit into their cells, or players never get them.
TEST(LoadoutData, EverythingFitsIntoItsPlace) {
  const engine::FrameHost frames;
  const engine::AssetService assets(engine::Catalog::OfFolder(engine::PackagedFolder()));
  RegisterTypes(engine::TypeRegistry::Shared());
  meta::RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver typeResolver;
  engine::ScopeBuilder builder;
  core::RepositoryList repositories(builder);
  items::RegisterRepositories(repositories);
  const std::unique_ptr<engine::Scope> scope = builder.Build();
  core::LoadableRepositoryManager manager(*scope, typeResolver);
  // Starts before loading, so the check at the end covers errors from reading the data as well as
  // from building the items.
  engine::LogCapture log(engine::LogLevel::Error);
  engine::Await(manager.LoadRepositories(false));

  std::vector<EquipmentData> loadouts = {
      scope->Get<IStartEquipmentDataRepository>().GetData(), scope->Get<IOfflineEquipmentDataRepository>().GetData(),
      scope->Get<ITutorialEquipmentDataRepository>().GetData(), scope->Get<IDemoEquipmentDataRepository>().GetData()};
  for (const auto& collection : scope->Get<IDefaultEquipmentDataRepository>().GetAllData())
    loadouts.insert(loadouts.end(), collection->Equipments.begin(), collection->Equipments.end());
  // Four single loadouts and one from the default collections; another default loadout means a new
  // number here.
  ASSERT_EQ(loadouts.size(), 5u);
  for (const EquipmentData& loadout : loadouts) {
    // A manager for each loadout keeps its items apart from those of the others.
    MetaItemsManager items(scope->Get<IItemTemplatesRepository>());
    const auto equipment =
        EquipmentFactory::CreateEquipment(items, scope->Get<IEquipmentSettingsRepository>(), loadout.CreateDto());
    const EquipmentDto dto = EquipmentFactory::CreateDtoFrom(*equipment);
    // Slots and items that found no place are missing from the DTO, so a smaller count shows a
    // loss.
    EXPECT_EQ(dto.SlotsInfo->size(), loadout.SlotsInfo.size());
    EXPECT_EQ(dto.Items->size(), loadout.Items.size());
  }

  for (const InventoryData& inventory : {scope->Get<IDefaultInventoryDataRepository>().GetData(),
                                         scope->Get<IOfflineInventoryDataRepository>().GetData(),
                                         scope->Get<IDemoInventoryDataRepository>().GetData()}) {
    MetaItemsManager items(scope->Get<IItemTemplatesRepository>());
    const ItemPtr stash = items.Create(inventory.ItemDto);
    // The next step writes into the container, so the test has to stop if the template gives none.
    ASSERT_TRUE(stash && stash->IsContainer());
    ItemsContainerFactory::ApplyChanges(items, *stash->Container(), inventory.ItemsContainerDto);
    EXPECT_EQ(stash->Container()->GetItems(true).ToList().size(), inventory.ItemsContainerDto.Items->size());
  }
  EXPECT_EQ(log.Text(), "");
}

}  // namespace items
