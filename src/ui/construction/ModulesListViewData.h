#pragma once

#include <cstdint>
#include <optional>

#include "core/values/LocalizedReference.h"
#include "meta/shelter/ShelterNotifications.h"
#include "ui/controllers/AlertMapper.h"
#include "ui/controllers/GuidelineMapper.h"
#include "ui/framework/ListViewData.h"
#include "ui/framework/PropertyValues.h"
#include "ui/items/screens/information/ItemViewData.h"

// What the list of everything that can be built shows. ModulesListMappers.h fills it.
namespace ui {

// One level of a module.
struct ModuleInListViewData final : ISelectableView, ICanShowGuideline, IAlertListener {
  // The odd numbers between are the same, selected.
  enum class ModuleState : int32_t { Locked = 0, ReadyToBuild = 2, Built = 4, Building = 6 };
  struct LeveledName {
    core::LocalizedReference Module;
    int32_t Level = 0;
  };

  Property<SpriteData> Icon;
  Property<LeveledName> Name;
  Property<bool> Selected;
  Property<ModuleState> State;
  Property<TimerValue> BuildTime;  // while it is being built
  ListViewData<core::UniqueId, core::UniqueId, ItemViewData> NewItems{[](const core::UniqueId& id) { return id; }};
  Property<bool> MoreThanMaxItems;  // it brings recipes that aren't shown

  void SetSelected(bool value) override { Selected.OnNext(value); }
};

// All that an account of that level can build, and one of the level before can't.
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
