#pragma once

#include <memory>

#include "meta/shelter/ShelterModuleFoundationData.h"
#include "ui/construction/ModulesListViewData.h"
#include "ui/items/screens/information/ItemViewDataMappers.h"

namespace battle {
class IPhotoStudio;
}
namespace items {
class IAccountChecker;
}
namespace meta {
class ICraftInfoProvider;
class ShelterModulesManager;
}  // namespace meta

namespace ui {

using ModuleInListMap = ICollectionMap<meta::ModuleLeveledId, meta::ModuleLeveledId, ModuleInListViewData>;

// Puts every level of the modules under the account level that it requires. A module's level never comes before the
// levels that have to be built first.
void ListModulesByAccountLevel(const meta::IShelterModuleFoundationDataRepository::Rows& modules,
                               decltype(ModulesLevelsListViewData::LevelsList)& levelsList);

// Shows an account level of the list. All account levels share the mapper for modules.
class BuildModuleLevelMapper final : public IController<int32_t, ModulesLevelUnlockViewData> {
 public:
  using ModuleMapper = IController<meta::ModuleLeveledId, ModuleInListViewData>;

  BuildModuleLevelMapper(const items::IAccountChecker& accountChecker, std::shared_ptr<ModuleMapper> moduleMapper)
      : _accountChecker(accountChecker), _moduleMapper(std::move(moduleMapper)) {}

  void InitializeFrom(const int32_t& level, ModulesLevelUnlockViewData& view) override;
  void Clear(ModulesLevelUnlockViewData& view) override;

 private:
  const items::IAccountChecker& _accountChecker;
  const std::shared_ptr<ModuleMapper> _moduleMapper;
};

// Shows a level of a module in the list: its name, its state, and the recipes that it unlocks.
class ModuleInListMapper final : public BuildModuleLevelMapper::ModuleMapper {
 public:
  struct Services {
    const meta::IShelterModuleFoundationDataRepository& Repository;
    const meta::ShelterModulesManager& ModuleProvider;
    meta::ICraftInfoProvider& CraftInfoProvider;
    const items::IAccountChecker& AccountChecker;
    IUiItemsManager& UiItemsManager;
    battle::IPhotoStudio& PhotoStudio;
  };
  ModuleInListMapper(const Services& services, int32_t maxItemsCount);

  void InitializeFrom(const meta::ModuleLeveledId& moduleId, ModuleInListViewData& view) override;
  void Clear(ModuleInListViewData& view) override;

  // Updates only the state of the module's level. A level that doesn't exist keeps its state.
  void RefreshLockedState(const meta::ModuleLeveledId& moduleId, ModuleInListViewData& view) const;

 private:
  using ModuleState = ModuleInListViewData::ModuleState;
  ModuleState GetBuildState(const meta::ModuleLeveledId& moduleId) const;

  const Services _services;
  const int32_t _maxItemsCount;
  const std::shared_ptr<ItemTemplateInfoController> _itemMapper;
};

}  // namespace ui
