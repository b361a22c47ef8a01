#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "items/data/PriceDto.h"
#include "ui/controllers/AlertMapper.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/PropertyValues.h"
#include "ui/framework/style/StylePresets.h"
#include "ui/items/screens/information/ItemViewData.h"

// The data of the screen for craft benches. The mappers in CraftHubMappers.h fill it.
namespace ui {

// The status of a craft bench. BenchStatusMapper sets it.
struct IBenchStatusView {
  enum class CraftBenchViewState { CanBeCrafted = 0, InProgress = 1, ReadyToCollect = 2, NotEnoughResources = 3 };

  Property<CraftBenchViewState> Status;
  Property<TimerValue> Timer;  // set while the bench is working
};

// One bench in the list, shown by its product or, for a recycler, by the item that it takes apart.
struct CraftBenchViewData final : ISelectableView, IBenchStatusView {
  ItemViewData Item;
  void SetSelected(bool value) override { Item.SetSelected(value); }
};

// An ingredient of a recipe, or a product of the recycler.
struct ItemResourceViewData {
  ItemViewData Item;
  Property<std::string> Count;
  Property<bool> HasEnough;
};

// The selected bench.
struct CraftBenchRecipeViewData final : IBenchStatusView {
  ListViewData<int32_t, items::ItemAsResource, ItemResourceViewData> RecipeItems;
  Property<engine::LocalizedString> RecipeName;
  Property<int32_t> Multiplier;  // the number of recipes that the bench works on at once
  Property<bool> Loading;        // the bench is being started or emptied
  Property<Unit> StartCraftSelected;
  Property<engine::LocalizedString> Duration;  // of a craft that the player would start now
  Property<Unit> CollectResults;
  Property<Unit> BoostCraftSelected;
  Property<bool> BoostCraftVisible;
  Property<bool> BoostCraftBusy;
  Property<UiStyle> BoostCraftStyle;  // shows whether the player can pay
  Property<engine::LocalizedString> BoostCraftPrice;
};

struct ModuleInfoViewData final : ISelectableView, IAlertListener {
  Property<std::string> Name;
  Property<SpriteData> Icon;
  Property<bool> Selected;
  void SetSelected(bool value) override { Selected.OnNext(value); }
};

// The built modules of the open block, by their foundations, since a build replaces the module's item.
struct ModulesListViewData {
  ListViewData<int32_t, core::UniqueId, ModuleInfoViewData> Modules;
  Property<std::optional<int32_t>> SelectedModuleIndex;
  Property<std::optional<core::UniqueId>> SelectedModuleItemId;
};

// The shelter's generator, and whether it powers the selected module.
struct PowerGeneratorViewData {
  Property<bool> GeneratorAvailable;  // the selected module can be connected
  Property<bool> IsConnectedToGenerator;
  Property<std::string> FuelAmount;
  Property<float> FuelLevelPercent;
  Property<std::string> ConnectedModulesCount;
  Property<Unit> AddFuel;
  Property<Unit> ConnectModule;
};

struct CraftHubViewData {
  ModulesListViewData ModulesList;
  ListViewData<core::UniqueId, core::UniqueId, CraftBenchViewData> ItemsToCraft{
      [](const core::UniqueId& benchId) { return benchId; }};
  Property<std::optional<core::UniqueId>> SelectedCraftBenchIndex;  // the id of the bench
  CraftBenchRecipeViewData SelectedCraftBenchInfo;
  PowerGeneratorViewData PowerGenerator;
  Property<engine::LocalizedString> StartCraftName;
  Property<bool> RecyclerMode;
  Property<bool> CanStartCrafting;
  Property<bool> CanCollectResults;
  Property<bool> NothingToCraftOrRecycle;
  Property<engine::LocalizedString> NothingToDoReason;
};

}  // namespace ui
