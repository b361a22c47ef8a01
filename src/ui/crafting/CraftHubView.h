/*
 * Declares the views of the crafting screen, each tied to one view data type through BoundView.
 * The main view holds lists and a nested generator view next to the bindings for the selected
 * bench; the smaller views show single entries. The members are bindings, not state: what is shown
 * lives in the view data, between Initialize and Cleanup.
 */
#pragma once

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/crafting/CraftHubViewData.h"
#include "ui/framework/lists/GenericListView.h"

namespace ui {

// The craft benches: modules, benches of the selected module, and the recipe of the selected bench.
class CraftHubView final : public BoundView<CraftHubViewData> {
 public:
  // Declares the static Describe that the source file defines. Being a member, it can register the
  // private bindings.
  ENGINE_TYPE(CraftHubView)

 private:
  // Private on purpose of access: these are reached through the base class, which supplies the
  // view data.
  void Initialize(CraftHubViewData& viewData) override;
  void Cleanup(CraftHubViewData& viewData) override;

  GenericListView _modules;
  NestedViewBinding<PowerGeneratorViewData> _powerGeneratorView;
  GenericListView _craftItems;
  GenericListView _recipeItems;
  LocalizedTextBinding _recipeNameBinding;
  LocalizedTextBinding _duration;
  ButtonBinding _startCraftButton;
  ButtonBinding _collectItemsButton;
  ButtonBinding _boostCraftButtonClick;
  TimerBinding _timer;
  // Chooses among the bench's buttons by state; the bool styles below only change how things look.
  SwitcherBinding<IBenchStatusView::CraftBenchViewState> _craftButtonsSwitch;
  UiStyleBinding<bool> _canStartCraft;
  UiStyleBinding<bool> _canCollectResults;
  LocalizedTextBinding _startCraftLabel;
  LocalizedTextBinding _nothingToDoLabel;
  SwitcherBinding<> _outputsLabel;
  // Two indicators for one operation flag, one for each of the start and collect buttons.
  OperationInProgressBinding _startCraftLoading;
  OperationInProgressBinding _takeResultsLoading;
  SwitcherBinding<> _nothingToRecycle;
  BaseViewBinding _boostCraftButtonVisible;
  LocalizedTextBinding _boostCraftButtonPrice;
  OperationInProgressBinding _boostCraftButtonBusy;
  ButtonStyleBinding _boostCraftButtonStyle;
};

// Shows a bench as an item with status and timer. The item part is a nested view with its own view
// data.
class BindableCraftBenchView final : public BoundView<CraftBenchViewData> {
 public:
  ENGINE_TYPE(BindableCraftBenchView)

 private:
  void Initialize(CraftBenchViewData& viewData) override;
  void Cleanup(CraftBenchViewData& viewData) override;

  NestedViewBinding<ItemViewData> _itemView;
  ButtonBinding _selectButton;
  BaseViewBinding _selected;
  UiStyleBinding<IBenchStatusView::CraftBenchViewState> _statusStyle;
  SwitcherBinding<IBenchStatusView::CraftBenchViewState> _statusSwitch;
  TimerBinding _timerBinding;
};

// Shows one resource of a recipe: an input with owned and needed counts, or a product when
// recycling.
class ItemInRecipeView final : public BoundView<ItemResourceViewData> {
 public:
  ENGINE_TYPE(ItemInRecipeView)

 private:
  void Initialize(ItemResourceViewData& viewData) override;
  void Cleanup(ItemResourceViewData& viewData) override;

  NestedViewBinding<ItemViewData> _itemViewBinding;
  TextBinding _countText;
  UiStyleBinding<bool> _hasEnoughStyle;
};

// Shows one module of the list and lets the player select it.
class ModuleView final : public BoundView<ModuleInfoViewData> {
 public:
  ENGINE_TYPE(ModuleView)

 private:
  void Initialize(ModuleInfoViewData& viewData) override;
  void Cleanup(ModuleInfoViewData& viewData) override;

  // Takes finished text, unlike the LocalizedTextBinding members of CraftHubView, because the
  // mapper has already filled in name and level.
  TextBinding _nameLabel;
  SpriteBinding _sprite;
  BaseViewBinding _alertBinding;
  UiStyleBinding<bool> _selectionStyle;
  ButtonBinding _selectButton;
};

// Shows the generator's fuel and connections, with commands to connect the module and add fuel.
class PowerGeneratorView final : public BoundView<PowerGeneratorViewData> {
 public:
  ENGINE_TYPE(PowerGeneratorView)

 private:
  void Initialize(PowerGeneratorViewData& viewData) override;
  void Cleanup(PowerGeneratorViewData& viewData) override;

  TextBinding _socketsCount;
  TextBinding _fuelAmount;
  ProgressBarBinding _fuelIndicator;
  ButtonBinding _connectButtonBinding;
  UiStyleBinding<bool> _connectToggleStyle;
  SwitcherBinding<> _connectionState;
  SwitcherBinding<> _canConnectSwitcher;
  ButtonBinding _addFuelButton;
};

// An enum can't have member functions, so its description is a free function. It has to stay in
// namespace ui, where argument-dependent lookup finds it through the enum.
void Describe(engine::TypeBuilder<IBenchStatusView::CraftBenchViewState>& t);

}  // namespace ui
