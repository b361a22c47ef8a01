#pragma once

#include <cstdint>
#include <optional>

#include "core/values/LocalizedReference.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/controllers/AlertMapper.h"
#include "ui/controllers/GuidelineMapper.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/PropertyValues.h"
#include "ui/items/screens/information/ItemViewData.h"

// The data of the list of all modules that can be built. The mappers in ModulesListMappers.h fill it.
namespace ui {

// One level of a module.
struct ModuleInListViewData final : ISelectableView, ICanShowGuideline, IAlertListener {
  // The odd values between these are for selected entries.
  enum class ModuleState : int32_t { Locked = 0, ReadyToBuild = 2, Built = 4, Building = 6 };
  struct LeveledName {
    core::LocalizedReference Module;
    int32_t Level = 0;
  };

  Property<SpriteData> Icon;
  Property<LeveledName> Name;
  Property<bool> Selected;
  Property<ModuleState> State;
  Property<TimerValue> BuildTime;  // set while the level is being built
  ListViewData<core::UniqueId, core::UniqueId, ItemViewData> NewItems{[](const core::UniqueId& id) { return id; }};
  Property<bool> MoreThanMaxItems;  // the level unlocks more recipes than are shown

  void SetSelected(bool value) override { Selected.OnNext(value); }
};

// The levels of modules that an account can build from this account level on.
struct ModulesLevelUnlockViewData {
  Property<int32_t> AccountLevel;
  Property<bool> Available;
  ListViewData<meta::ModuleLeveledId, meta::ModuleLeveledId, ModuleInListViewData> Modules{
      [](const meta::ModuleLeveledId& module) { return module; }};
};

struct ModulesLevelsListViewData {
  Property<std::optional<meta::ModuleLeveledId>> SelectedModule;
  ListViewData<int32_t, int32_t, ModulesLevelUnlockViewData> LevelsList;  // the lowest account level first
};

}  // namespace ui
