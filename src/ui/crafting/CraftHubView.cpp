/*
 * Ties the widgets of the crafting screen and its list entries to view data. Describe registers a
 * view's bindings with the engine by name, Initialize connects them to properties and commands,
 * and Cleanup disconnects them. Values flow from the view data into the widgets, and clicks go
 * back through the commands bound to the buttons. The views make no decisions of their own. A
 * binding appears in all three methods of its view, so adding or removing one means changing all
 * three.
 */
#include "ui/crafting/CraftHubView.h"

#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

// Gives the engine a text name for each state used by the switcher and style bindings. The names
// are separate string literals: renaming an enumerator doesn't change them, and a new state needs
// its own entry.
void Describe(engine::TypeBuilder<IBenchStatusView::CraftBenchViewState>& t) {
  using State = IBenchStatusView::CraftBenchViewState;
  t.Value("CanBeCrafted", State::CanBeCrafted).Value("InProgress", State::InProgress);
  t.Value("ReadyToCollect", State::ReadyToCollect).Value("NotEnoughResources", State::NotEnoughResources);
}

// --- CraftHubView

void CraftHubView::Describe(engine::TypeBuilder<CraftHubView>& t) {
  // Each binding is registered under a string equal to its member name. The compiler checks the
  // member pointer but not the string, so a misspelled name still compiles.
  t.Base<BaseView>();
  t.Field("_modules", &CraftHubView::_modules);
  t.Field("_powerGeneratorView", &CraftHubView::_powerGeneratorView);
  t.Field("_craftItems", &CraftHubView::_craftItems);
  t.Field("_recipeItems", &CraftHubView::_recipeItems);
  t.Field("_recipeNameBinding", &CraftHubView::_recipeNameBinding);
  t.Field("_duration", &CraftHubView::_duration);
  t.Field("_startCraftButton", &CraftHubView::_startCraftButton);
  t.Field("_collectItemsButton", &CraftHubView::_collectItemsButton);
  t.Field("_boostCraftButtonClick", &CraftHubView::_boostCraftButtonClick);
  t.Field("_timer", &CraftHubView::_timer);
  t.Field("_craftButtonsSwitch", &CraftHubView::_craftButtonsSwitch);
  t.Field("_canStartCraft", &CraftHubView::_canStartCraft);
  t.Field("_canCollectResults", &CraftHubView::_canCollectResults);
  t.Field("_startCraftLabel", &CraftHubView::_startCraftLabel);
  t.Field("_nothingToDoLabel", &CraftHubView::_nothingToDoLabel);
  t.Field("_outputsLabel", &CraftHubView::_outputsLabel);
  t.Field("_startCraftLoading", &CraftHubView::_startCraftLoading);
  t.Field("_takeResultsLoading", &CraftHubView::_takeResultsLoading);
  t.Field("_nothingToRecycle", &CraftHubView::_nothingToRecycle);
  t.Field("_boostCraftButtonVisible", &CraftHubView::_boostCraftButtonVisible);
  t.Field("_boostCraftButtonPrice", &CraftHubView::_boostCraftButtonPrice);
  t.Field("_boostCraftButtonBusy", &CraftHubView::_boostCraftButtonBusy);
  t.Field("_boostCraftButtonStyle", &CraftHubView::_boostCraftButtonStyle);
}

void CraftHubView::Initialize(CraftHubViewData& viewData) {
  // A reference, not a copy: the bindings have to attach to the properties that the controller
  // writes. The details of whichever bench is selected arrive through this one object.
  CraftBenchRecipeViewData& bench = viewData.SelectedCraftBenchInfo;
  _modules.Bind(viewData.ModulesList.Modules.Map().AsIndexed());
  _powerGeneratorView.Bind(viewData.PowerGenerator);
  _craftItems.Bind(viewData.ItemsToCraft.Map().AsIndexed());
  _recipeItems.Bind(bench.RecipeItems.Map().AsIndexed());
  _recipeNameBinding.Bind(bench.RecipeName);
  _duration.Bind(bench.Duration);
  _startCraftButton.Bind(bench.StartCraftSelected);
  _collectItemsButton.Bind(bench.CollectResults);
  _boostCraftButtonClick.Bind(bench.BoostCraftSelected);
  // Timer and status are independent properties. The timer can still hold an old value after the
  // status has moved on, so the status, not the timer, tells whether work is running.
  _timer.Bind(bench.Timer);
  _craftButtonsSwitch.Bind(bench.Status);
  // The flag drives a style and is separate from the command bound to the start button. What a
  // click does depends on StartCraftSelected; the same holds for CanCollectResults and
  // CollectResults.
  _canStartCraft.Bind(viewData.CanStartCrafting);
  _canCollectResults.Bind(viewData.CanCollectResults);
  _startCraftLabel.Bind(viewData.StartCraftName);
  _nothingToDoLabel.Bind(viewData.NothingToDoReason);
  // The same flag that makes the mappers swap inputs and outputs also switches this label, which
  // keeps the caption in step with the listed items.
  _outputsLabel.Bind(viewData.RecyclerMode);
  // Starting and collecting share one Loading property, so either operation shows both indicators
  // as busy. Boosting has its own flag, BoostCraftBusy, and doesn't touch these two.
  _startCraftLoading.Bind(bench.Loading);
  _takeResultsLoading.Bind(bench.Loading);
  _nothingToRecycle.Bind(viewData.NothingToCraftOrRecycle);
  // Visibility, price, busy state and style of the boost button are four separate properties.
  // Hiding the button doesn't reset the others, so they need current values when it appears again.
  _boostCraftButtonVisible.Bind(bench.BoostCraftVisible);
  _boostCraftButtonPrice.Bind(bench.BoostCraftPrice);
  _boostCraftButtonBusy.Bind(bench.BoostCraftBusy);
  _boostCraftButtonStyle.Bind(bench.BoostCraftStyle);
}

// The view data isn't needed, since the bindings are cleared through their own members. One left
// out here would stay tied to the view data of the last Initialize.
void CraftHubView::Cleanup(CraftHubViewData&) {
  _modules.Clear();
  _powerGeneratorView.Clear();
  _craftItems.Clear();
  _recipeItems.Clear();
  _recipeNameBinding.Clear();
  _duration.Clear();
  _startCraftButton.Clear();
  _collectItemsButton.Clear();
  _boostCraftButtonClick.Clear();
  _timer.Clear();
  _craftButtonsSwitch.Clear();
  _canStartCraft.Clear();
  _canCollectResults.Clear();
  _startCraftLabel.Clear();
  _nothingToDoLabel.Clear();
  _outputsLabel.Clear();
  _startCraftLoading.Clear();
  _takeResultsLoading.Clear();
  _nothingToRecycle.Clear();
  _boostCraftButtonVisible.Clear();
  _boostCraftButtonPrice.Clear();
  _boostCraftButtonBusy.Clear();
  _boostCraftButtonStyle.Clear();
}

// --- BindableCraftBenchView

void BindableCraftBenchView::Describe(engine::TypeBuilder<BindableCraftBenchView>& t) {
  t.Base<BaseView>();
  t.Field("_itemView", &BindableCraftBenchView::_itemView);
  t.Field("_selectButton", &BindableCraftBenchView::_selectButton);
  t.Field("_selected", &BindableCraftBenchView::_selected);
  t.Field("_statusStyle", &BindableCraftBenchView::_statusStyle);
  t.Field("_statusSwitch", &BindableCraftBenchView::_statusSwitch);
  t.Field("_timerBinding", &BindableCraftBenchView::_timerBinding);
}

// The list entry of a bench, with its own status and timer, apart from those of the selected bench
// in CraftHubView.
void BindableCraftBenchView::Initialize(CraftBenchViewData& viewData) {
  _itemView.Bind(viewData.Item);
  _selectButton.Bind(viewData.SelectCommand);
  // The selection flag belongs to the nested item data, not to the bench data. Code that selects a
  // bench has to set it there.
  _selected.Bind(viewData.Item.Selected);
  // One status feeds two bindings, so a single change to InProgress, for example, updates both the
  // style and the switched content.
  _statusStyle.Bind(viewData.Status);
  _statusSwitch.Bind(viewData.Status);
  _timerBinding.Bind(viewData.Timer);
}

void BindableCraftBenchView::Cleanup(CraftBenchViewData&) {
  _itemView.Clear();
  _selectButton.Clear();
  _selected.Clear();
  _statusStyle.Clear();
  _statusSwitch.Clear();
  _timerBinding.Clear();
}

// --- ItemInRecipeView

void ItemInRecipeView::Describe(engine::TypeBuilder<ItemInRecipeView>& t) {
  t.Base<BaseView>();
  t.Field("_itemViewBinding", &ItemInRecipeView::_itemViewBinding);
  t.Field("_countText", &ItemInRecipeView::_countText);
  t.Field("_hasEnoughStyle", &ItemInRecipeView::_hasEnoughStyle);
}

// Count is finished text and HasEnough a separate flag, so the view never compares numbers. For a
// missing input ItemInRecipeMapper sends "2/3" together with false; both have to be updated
// together.
void ItemInRecipeView::Initialize(ItemResourceViewData& viewData) {
  _itemViewBinding.Bind(viewData.Item);
  _countText.Bind(viewData.Count);
  _hasEnoughStyle.Bind(viewData.HasEnough);
}

void ItemInRecipeView::Cleanup(ItemResourceViewData&) {
  _itemViewBinding.Clear();
  _countText.Clear();
  _hasEnoughStyle.Clear();
}

// --- ModuleView

void ModuleView::Describe(engine::TypeBuilder<ModuleView>& t) {
  t.Base<BaseView>();
  t.Field("_nameLabel", &ModuleView::_nameLabel);
  t.Field("_sprite", &ModuleView::_sprite);
  t.Field("_alertBinding", &ModuleView::_alertBinding);
  t.Field("_selectionStyle", &ModuleView::_selectionStyle);
  t.Field("_selectButton", &ModuleView::_selectButton);
}

// The name already includes the level, composed by ModuleInfoMapper. A level change therefore
// shows only once that text is pushed again.
void ModuleView::Initialize(ModuleInfoViewData& viewData) {
  _nameLabel.Bind(viewData.Name);
  _sprite.Bind(viewData.Icon);
  // Alert and selection are independent: a selected module can still show its alert.
  _alertBinding.Bind(viewData.ShowAlert);
  _selectionStyle.Bind(viewData.Selected);
  _selectButton.Bind(viewData.SelectCommand);
}

void ModuleView::Cleanup(ModuleInfoViewData&) {
  _nameLabel.Clear();
  _sprite.Clear();
  _alertBinding.Clear();
  _selectionStyle.Clear();
  _selectButton.Clear();
}

// --- PowerGeneratorView

void PowerGeneratorView::Describe(engine::TypeBuilder<PowerGeneratorView>& t) {
  t.Base<BaseView>();
  t.Field("_socketsCount", &PowerGeneratorView::_socketsCount);
  t.Field("_fuelAmount", &PowerGeneratorView::_fuelAmount);
  t.Field("_fuelIndicator", &PowerGeneratorView::_fuelIndicator);
  t.Field("_connectButtonBinding", &PowerGeneratorView::_connectButtonBinding);
  t.Field("_connectToggleStyle", &PowerGeneratorView::_connectToggleStyle);
  t.Field("_connectionState", &PowerGeneratorView::_connectionState);
  t.Field("_canConnectSwitcher", &PowerGeneratorView::_canConnectSwitcher);
  t.Field("_addFuelButton", &PowerGeneratorView::_addFuelButton);
}

void PowerGeneratorView::Initialize(PowerGeneratorViewData& viewData) {
  _socketsCount.Bind(viewData.ConnectedModulesCount);
  // The fuel text and the bar read different properties, so a change of the fuel level has to be
  // written to both.
  _fuelAmount.Bind(viewData.FuelAmount);
  _fuelIndicator.Bind(viewData.FuelLevelPercent);
  _connectButtonBinding.Bind(viewData.ConnectModule);
  // One flag sets the look of the toggle and the state shown beside it, so the two can't disagree.
  // Whether connecting is offered at all is a different question, answered by GeneratorAvailable.
  _connectToggleStyle.Bind(viewData.IsConnectedToGenerator);
  _connectionState.Bind(viewData.IsConnectedToGenerator);
  _canConnectSwitcher.Bind(viewData.GeneratorAvailable);
  _addFuelButton.Bind(viewData.AddFuel);
}

void PowerGeneratorView::Cleanup(PowerGeneratorViewData&) {
  _socketsCount.Clear();
  _fuelAmount.Clear();
  _fuelIndicator.Clear();
  _connectButtonBinding.Clear();
  _connectToggleStyle.Clear();
  _connectionState.Clear();
  _canConnectSwitcher.Clear();
  _addFuelButton.Clear();
}

}  // namespace ui
