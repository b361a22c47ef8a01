/*
 * Runs the shelter screen on which the player crafts or recycles at benches, boosts a running job
 * and collects results. InitializeFrom builds a State that holds the view data, and OnAfterOpen
 * subscribes to it and to game events. From then on a change of module refills the bench list in
 * SetCraftList, and a change of bench refills the details in ShowSelectedBench. Commands from the
 * view start coroutines that wait for the craft manager or a payment; Shutdown may drop the State
 * meanwhile, so they check _state again before they write to it. OnBeforeClose undoes OnAfterOpen
 * but keeps the State.
 */
#include "ui/crafting/CraftHub.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "battle/client/localization/PriceLocalizationService.h"
#include "battle/client/services/AnalyticManager.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Numeric.h"
#include "engine/base/TextFormat.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/crafting/ResourcesConsumer.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/payments/PaymentServices.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ItemAsResource;
using meta::CraftBenchDto;
using meta::CraftRecipeData;

static const engine::Logger kLog = engine::Logger::Get("CraftHub");

// StartRecycling divides this by the cells that one batch fills, to limit the number of batches.
static constexpr float kMaxRecycledCells = 60;  // inventory cells that the results of one recycling may fill

void CraftHub::Describe(engine::TypeBuilder<CraftHub>& t) {
  t.Base<AbstractController>().Implements<IShelterScreen>();
  t.Field("_view", &CraftHub::_view);
  t.Field("_moduleTitle", &CraftHub::_moduleTitle);
  t.Field("_moduleLevel", &CraftHub::_moduleLevel);
  t.Field("_startCraft", &CraftHub::_startCraft);
  t.Field("_recycle", &CraftHub::_recycle);
  t.Field("_nothingToMake", &CraftHub::_nothingToMake);
  t.Field("_nothingToRecycle", &CraftHub::_nothingToRecycle);
  t.Field("_craftDuration", &CraftHub::_craftDuration);
  t.Field("_recycleDuration", &CraftHub::_recycleDuration);
  t.Field("_notEnoughResources", &CraftHub::_notEnoughResources);
  t.Field("_notEnoughSpaceMessage", &CraftHub::_notEnoughSpaceMessage);
  t.Field("_noFuelMessage", &CraftHub::_noFuelMessage);
  t.Field("_tankIsFullMessage", &CraftHub::_tankIsFullMessage);
  t.Field("_doYouWantToContinueMessage", &CraftHub::_doYouWantToContinueMessage);
  t.Field("_craftCompletedAfterBoost", &CraftHub::_craftCompletedAfterBoost);
  t.Field("_craftResultsCollected", &CraftHub::_craftResultsCollected);
  t.Field("_itemsSelectionController", &CraftHub::_itemsSelectionController);
  t.Field("_itemSelectionController", &CraftHub::_itemSelectionController);
}

void CraftHub::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_craftManager, _uiItemsManager, _photoStudioManager, _eventManager, _questGuidelineManager,
            _alertNotificationManager, _shelterModulesManager, _splitItemController, _powerGenerator, _uiManager,
            _sparseUpdateManager, _itemActionListController, _priceLocalization, _paymentService, _analyticManager);
}

// --- Opening and closing

CraftHub::State::State(CraftHub& hub, IItemsChecker& itemsProvider)
    : ItemsProvider(itemsProvider),
      BenchStatus(std::make_shared<BenchStatusMapper>(*hub._craftManager, itemsProvider)),
      ModulesList(*hub._eventManager, *hub._shelterModulesManager, ViewData.ModulesList),
      PowerGenerator({.PowerGenerator = *hub._powerGenerator,
                      .UiManager = *hub._uiManager,
                      .EventManager = *hub._eventManager,
                      .ItemsChecker = itemsProvider,
                      .ItemsSelectionController = *hub._itemsSelectionController,
                      .NoFuelMessage = hub._noFuelMessage,
                      .TankIsFullMessage = hub._tankIsFullMessage},
                     ViewData.PowerGenerator, ViewData.ModulesList.SelectedModuleItemId) {}

void CraftHub::InitializeFrom(const ShelterScreenContext& context) {
  // Drops the State of an earlier call first, and with it the subscriptions that it holds, so that
  // a command is not handled twice.
  Shutdown();
  _state = std::make_unique<State>(*this, context.ItemsCache);
  SetupLists(*_state);
  CraftBenchRecipeViewData& bench = _state->ViewData.SelectedCraftBenchInfo;
  // The subscriptions in Commands last as long as the State, while those in Changes are made on
  // each opening and cleared on each closing.
  _state->Commands.push_back(bench.StartCraftSelected.Subscribe([this](const Unit&) { StartCraft(); }));
  _state->Commands.push_back(bench.CollectResults.Subscribe([this](const Unit&) { CollectCraftResults(); }));
  _state->Commands.push_back(bench.BoostCraftSelected.Subscribe([this](const Unit&) { BoostCraftSelected(); }));
  _itemSelectionController->InitializeFrom(
      [this](const core::UniqueId& id) { return _uiItemsManager->GetTemplateAsItem(id).get(); }, nullptr, {});
}

void CraftHub::SetupLists(State& state) {
  using ModuleSelection = SelectionController<int32_t, core::UniqueId, ModuleInfoViewData>;
  using ModuleAlerts = AlertMapper<int32_t, core::UniqueId, ModuleInfoViewData>;
  using BenchSelection = SelectionController<core::UniqueId, core::UniqueId, CraftBenchViewData>;
  CraftHubViewData& data = state.ViewData;
  auto& modules = data.ModulesList.Modules;
  modules.AddSelection(data.ModulesList.SelectedModuleIndex, ModuleSelection::Options{.SelectFirst = true});
  modules.AddController(std::make_shared<ModuleInfoMapper>(*_shelterModulesManager, _moduleTitle, _moduleLevel))
      .AddController(std::make_shared<ModuleAlerts>(
          modules.Map(), *_alertNotificationManager,
          [this](const core::UniqueId& foundationId) { return ModuleHasAlerts(foundationId); }));

  const auto itemMapper = std::make_shared<ItemTemplateInfoController>(*_uiItemsManager, *_photoStudioManager);
  // Benches are selected by their id and not by their position, so the selection still means the
  // same bench after SetCraftList has sorted or shortened the list.
  data.ItemsToCraft.AddSelection(data.SelectedCraftBenchIndex, BenchSelection::Options{.SelectFirst = true});
  data.ItemsToCraft.AddController(state.BenchStatus)
      .AddController(std::make_shared<CraftBenchMapper>(*_craftManager, itemMapper, data.RecyclerMode));
  // RecyclerMode goes to this mapper and to the one for benches because recycling swaps the roles:
  // the rows then hold what comes out, and the bench stands for what goes in.
  data.SelectedCraftBenchInfo.RecipeItems.AddController(
      std::make_shared<ItemInRecipeMapper>(state.ItemsProvider, *_itemSelectionController, itemMapper,
                                           data.RecyclerMode, data.SelectedCraftBenchInfo.Multiplier));
}

void CraftHub::Shutdown() {
  if (!_state) return;
  // Hiding comes before the reset because OnBeforeClose does nothing without a State; the event
  // subscriptions would then stay, and their handlers use _state without a check.
  SetVisible(false);
  _state.reset();
}

void CraftHub::OnAfterOpen() {
  if (!_state) return;
  ItemSelectionController& selection = *_itemSelectionController;
  _itemActionListController->InitializeFrom(selection,
                                            {.InfoOnlyAvailableCheck = [](const items::Item&) { return true; }});
  // The action list comes from the scope and does not belong to this screen, so OnBeforeClose sets
  // this flag back and detaches the list from the selection controller.
  _itemActionListController->SetHideInfoOnClose(true);
  _itemActionListController->SetVisible(false);
  selection.SetItemActionList(_itemActionListController);

  // The three event subscriptions have this object as their key, so that one UnsubscribeByKey call
  // in OnBeforeClose ends them together.
  _eventManager->Subscribe<meta::CraftBenchesInitializedEventArgs>([this](const auto&) { SetCraftList(); }, this);
  _eventManager->Subscribe<meta::CraftBenchUpdatedEventArgs>(
      [this](const meta::CraftBenchUpdatedEventArgs& update) { OnCraftBenchUpdate(update.CraftBenchId); }, this);
  // A change in a container can alter which recipes a recycler offers, whether the inputs suffice
  // and whether the results fit, so the list and the details are built again.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>([this](const auto&) { SetCraftList(); }, this);
  _sparseUpdateManager->Add(_state->PowerGenerator);
  CraftHubViewData& data = _state->ViewData;
  View().Bind(data);
  auto& changes = _state->Changes;
  changes.push_back(data.ModulesList.SelectedModuleItemId.Subscribe([this](const auto&) { SetCraftList(); }));
  changes.push_back(
      data.PowerGenerator.IsConnectedToGenerator.Subscribe([this](bool) { RefreshCraftBenchStatuses(); }));
  changes.push_back(data.SelectedCraftBenchIndex.Subscribe([this](const auto&) { UpdateSelectedBenchData(); }));
  // Catches up with benches and items that changed while the screen was closed, when the events
  // above did not reach it.
  SetCraftList();
}

void CraftHub::OnBeforeClose() {
  if (!_state) return;
  // Goes first so that clearing the modules and the generator below cannot call SetCraftList or
  // RefreshCraftBenchStatuses on a screen that is being closed.
  _state->Changes.clear();
  _sparseUpdateManager->Remove(_state->PowerGenerator);
  _state->ModulesList.Clear();
  _state->PowerGenerator.Clear();
  View().Clear();
  _eventManager->UnsubscribeByKey(this);
  _itemActionListController->SetVisible(false);
  _itemActionListController->SetHideInfoOnClose(false);
  _itemSelectionController->SetItemActionList(nullptr);
}

bool CraftHub::CanBecomeInvisible() const {
  // The screen has to stay visible as long as the guideline manager requires the player to follow
  // a guideline on it.
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

// --- Modules

void CraftHub::UpdateWithDisplayList(std::span<const core::UniqueId> moduleIds) {
  // An empty list is ignored, so the modules that were shown before stay.
  if (!_state || moduleIds.empty()) return;
  // The modules are filled before the generator, which was given the selected module's item id
  // from their view data when the State was built.
  _state->ModulesList.InitializeFrom(moduleIds);
  _state->PowerGenerator.InitializeFrom();
}

void CraftHub::SelectModule(const core::UniqueId& foundationId) {
  if (_state) _state->ModulesList.SelectModuleWithFoundationId(foundationId);
}

void CraftHub::SelectBench(const core::UniqueId& benchId) {
  // The id is not checked here. If the list has no such bench, FindSelectedBench treats it as no
  // selection.
  if (_state) _state->ViewData.SelectedCraftBenchIndex.OnNext(benchId);
}

bool CraftHub::ModuleHasAlerts(const core::UniqueId& foundationId) const {
  // One finished bench is enough for an alert on the module; a module without benches has none.
  return std::ranges::any_of(_craftManager->GetCraftBenchesByFoundationId(foundationId),
                             [](const CraftBenchDto& bench) { return bench.Status == meta::CraftBenchStatus::Done; });
}

void CraftHub::RefreshSelectedModule() {
  const ModulesListViewData& modules = _state->ViewData.ModulesList;
  // The alert in a module's row comes from the statuses of its benches, through ModuleHasAlerts.
  // The row therefore has to be refreshed when a bench changes, for example when the results of
  // the last finished one are taken.
  if (const auto& index = modules.SelectedModuleIndex.Value()) _state->ViewData.ModulesList.Modules.Refresh(*index);
}

// --- Benches

CraftHub::SelectedBench CraftHub::FindSelectedBench() const {
  const auto& id = _state->ViewData.SelectedCraftBenchIndex.Value();
  // The result holds both pointers or neither, so callers need to test only the bench. No selected
  // id, an id that is not in the list, an unknown bench and a bench without recipe data all give
  // the empty result.
  const bool isListed = id && _state->ViewData.ItemsToCraft.Map().FindById(*id);
  const CraftBenchDto* bench = isListed ? _craftManager->GetCraftBench(*id) : nullptr;
  const CraftRecipeData* recipe = bench ? _craftManager->GetCraftRecipeData(bench->CraftRecipeDataId) : nullptr;
  return recipe ? SelectedBench{bench, recipe} : SelectedBench();
}

void CraftHub::SetCraftList() {
  CraftHubViewData& data = _state->ViewData;
  const auto& moduleId = data.ModulesList.SelectedModuleItemId.Value();
  // The selection holds the id of the module's item; its component leads to the foundation, and
  // the foundation to the benches. Without a module or component the list becomes empty, while the
  // mode and its texts keep their last values.
  const auto* component = moduleId ? _shelterModulesManager->TryGetShelterModuleComponentByItemId(*moduleId) : nullptr;
  struct Offer {
    core::UniqueId BenchId;
    int32_t OrderNumber;
  };
  std::vector<Offer> offers;
  if (component) {
    const core::UniqueId& foundationId = component->ShelterModuleFoundationId;
    const bool isRecycler = _shelterModulesManager->TryGetShelterModuleByFoundationId(foundationId)
                                ->HasComponent<items::RecyclerComponent>();
    // Has to be set before the loop below, because IsOffered reads the mode from the view data.
    data.RecyclerMode.OnNext(isRecycler);
    data.StartCraftName.OnNext(isRecycler ? _recycle : _startCraft);
    data.NothingToDoReason.OnNext(isRecycler ? _nothingToRecycle : _nothingToMake);
    for (const CraftBenchDto& bench : _craftManager->GetCraftBenchesByFoundationId(foundationId)) {
      const CraftRecipeData* recipe = _craftManager->GetCraftRecipeData(bench.CraftRecipeDataId);
      if (!recipe || !IsOffered(bench, *recipe)) continue;
      // An order number below 1 means that the recipe has no place of its own and goes to the end:
      // the numbers 0, 2 and 1 are listed as 1, 2, 0.
      offers.push_back({bench.Id, recipe->OrderNumber < 1 ? std::numeric_limits<int32_t>::max() : recipe->OrderNumber});
    }
  }
  // The sort is stable, so recipes with equal numbers, among them those moved to the end, keep the
  // order in which the craft manager gave them.
  std::ranges::stable_sort(offers, {}, &Offer::OrderNumber);
  std::vector<core::UniqueId> benchIds;
  std::ranges::transform(offers, std::back_inserter(benchIds), &Offer::BenchId);
  data.ItemsToCraft.InitializeFrom(benchIds);
  data.NothingToCraftOrRecycle.OnNext(benchIds.empty());
  // Publishes the same id again, so that UpdateSelectedBenchData shows the details anew for the
  // rebuilt list and the present inventory although the selection has not changed.
  data.SelectedCraftBenchIndex.OnNext(data.SelectedCraftBenchIndex.Value());
}

// Tells whether a bench is listed. A recycler lists only recipes for items that the player has.
bool CraftHub::IsOffered(const CraftBenchDto& bench, const CraftRecipeData& recipe) const {
  // A running bench stays in a recycler's list without a look at the inventory, since the items it
  // was started with may be gone from there.
  if (!_state->ViewData.RecyclerMode.Value() || bench.IsInProgress()) return true;
  return std::ranges::any_of(
      _state->ItemsProvider.GetItems(ItemsCollectionType::Inventory), [&recipe](const items::Item* item) {
        // A matching template is not enough. Containers that hold something and loaded magazines
        // don't count, and StartCraft leaves loaded magazines out as well, so a recipe with
        // nothing but those is not offered.
        return recipe.ContainsInput(item->TemplateId()) && items::ItemsContainerUtils::IsEmptyContainer(*item) &&
               !meta::ResourcesConsumer::IsLoadedMagazine(*item);
      });
}

void CraftHub::UpdateSelectedBenchData() {
  // Hidden before anything else, because the new selection may have no row, item or cell, and the
  // actions of the former item would then stay on the screen.
  _itemActionListController->SetVisible(false);
  ShowSelectedBench();
  const auto& id = _state->ViewData.SelectedCraftBenchIndex.Value();
  const CraftBenchViewData* row = id ? _state->ViewData.ItemsToCraft.Map().FindViewById(*id) : nullptr;
  if (!row) return;
  const items::ItemPtr& item = row->Item.Item.Value();
  engine::RectTransform* cell = row->Item.ItemRect.Value().Get();
  if (item && cell) _itemActionListController->StartInteraction(*item, false, *cell, false, {}, false);
}

void CraftHub::ShowSelectedBench() {
  // Stands before the early return so that the boost button is also hidden when no bench is
  // selected.
  UpdateBoostCraft();
  const auto [bench, recipe] = FindSelectedBench();
  if (!bench) return;
  CraftHubViewData& data = _state->ViewData;
  CraftBenchRecipeViewData& info = data.SelectedCraftBenchInfo;
  const bool isRecycler = data.RecyclerMode.Value();
  // A running job shows the amounts for the batches it was started with, an idle bench those for a
  // single batch.
  info.Multiplier.OnNext(bench->IsInProgress() ? bench->StackableMultiplier : 1);
  // A craft is named after its first output and a recycling after its first input. If a recycler
  // turns 1 radio into 3 wires, the title names the radio and the rows list the wires.
  const std::vector<ItemAsResource>& named = isRecycler ? recipe->Inputs : recipe->Outputs;
  const items::ItemPtr item =
      named.empty() ? nullptr : _uiItemsManager->CreateWithoutRegistration(named.front().ItemTemplateId);
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  if (!base) return;
  info.RecipeName.OnNext(core::LocalizationUtils::CreateLocalizedString(base->LocalizedName()));
  info.RecipeItems.InitializeFrom(isRecycler ? recipe->Outputs : recipe->Inputs);
  ShowDuration(*bench, *recipe);
  // The details have view data of their own, apart from the bench's row in the list, so the status
  // has to be written to both.
  _state->BenchStatus->UpdateStatus(bench->Id, info);
  // StartCraft relies on this value and does not count the inputs again. It stays current because
  // SetCraftList runs on each container change and publishes the selection, which leads back here.
  data.CanStartCrafting.OnNext(std::ranges::all_of(recipe->Inputs, [this](const ItemAsResource& input) {
    int32_t left = 0;
    return _state->ItemsProvider.HasEnoughResourcesFor(input, ItemsCollectionType::Inventory, left);
  }));
  data.CanCollectResults.OnNext(
      _state->ItemsProvider.HasEnoughSpaceInInventoryFor(recipe->Outputs, bench->StackableMultiplier));
}

// Shows the time for one batch. A recycler can do several, but the player chooses their number only when he starts it.
void CraftHub::ShowDuration(const CraftBenchDto& bench, const CraftRecipeData& recipe) {
  // A copy, so that setting the multiplier to 1 leaves the craft manager's bench as it is.
  CraftBenchDto single = bench;
  single.StackableMultiplier = 1;
  const float seconds = _craftManager->GetCraftDuration(single, recipe).FullDuration;
  engine::LocalizedString text = _state->ViewData.RecyclerMode.Value() ? _recycleDuration : _craftDuration;
  // The time is rounded up to whole seconds: 89.2 seconds appear as 00:01:30, and a short time
  // above zero does not appear as 00:00:00.
  LocalizationHelper::ApplyOrAddValue(
      text, "time", engine::FormatDuration(engine::Duration::FromSeconds(std::ceil(seconds)), R"(hh\:mm\:ss)"));
  _state->ViewData.SelectedCraftBenchInfo.Duration.OnNext(std::move(text));
}

void CraftHub::OnCraftBenchUpdate(const core::UniqueId& benchId) {
  CraftHubViewData& data = _state->ViewData;
  CraftBenchViewData* row = data.ItemsToCraft.Map().FindViewById(benchId);
  // The event comes for benches of other modules, too; those have no row here and are ignored.
  if (!row) return;
  _state->BenchStatus->UpdateStatus(benchId, *row);
  // The details and the module's row are refreshed only for the selected bench; for another one
  // the status in its row is enough.
  if (data.SelectedCraftBenchIndex.Value() != benchId) return;
  ShowSelectedBench();
  RefreshSelectedModule();
}

void CraftHub::RefreshCraftBenchStatuses() {
  CraftHubViewData& data = _state->ViewData;
  // Runs when the connection to the generator changes. This concerns the listed benches together,
  // so the status of each row is computed again, then the duration and status in the details; the
  // names and recipe rows are left as they are.
  for (const auto& [benchId, row] : data.ItemsToCraft.GetAll()) _state->BenchStatus->UpdateStatus(benchId, *row);
  const auto [bench, recipe] = FindSelectedBench();
  if (!bench) return;
  ShowDuration(*bench, *recipe);
  _state->BenchStatus->UpdateStatus(bench->Id, data.SelectedCraftBenchInfo);
}

// --- Starting to craft or recycle

void CraftHub::StartCraft() {
  const auto [bench, recipe] = FindSelectedBench();
  // Start and CollectCraftResults set Loading while their request runs, so a click during either
  // of them is ignored.
  if (!bench || _state->ViewData.SelectedCraftBenchInfo.Loading.Value()) return;
  if (!_state->ViewData.CanStartCrafting.Value()) return _uiManager->ShowMessageBox(_notEnoughResources, {});
  const std::span<items::Item* const> inventory = _state->ItemsProvider.GetItems(ItemsCollectionType::Inventory);
  std::vector<items::Item*> compatibleItems;
  items::ItemAsResourceUtils::FindCompatibleItems(inventory, recipe->Inputs, compatibleItems);
  // This can remove the last candidate, so the list is tested for being empty after it and not
  // before. StartRecycling depends on that test, since it reads the first item.
  std::erase_if(compatibleItems,
                [](const items::Item* item) { return meta::ResourcesConsumer::IsLoadedMagazine(*item); });
  if (compatibleItems.empty()) return _uiManager->ShowMessageBox(_notEnoughResources, {});
  if (_state->ViewData.RecyclerMode.Value()) return StartRecycling(*bench, *recipe, compatibleItems);
  // Crafting makes one batch from a complete set of inputs. The callback takes a copy of the
  // bench's id and not the pointer, because the player may pick much later, when the bench data
  // may have been replaced.
  _itemsSelectionController->PickResources(
      compatibleItems, recipe->Inputs, MultipleItemsSelectionController::Selection::AllowOnlyFull,
      [this, benchId = bench->Id](const ItemIds& selected) { Start(benchId, selected, 1); });
}

void CraftHub::StartRecycling(const CraftBenchDto& bench, const CraftRecipeData& recipe,
                              const std::vector<items::Item*>& compatibleItems) {
  // The number of batches is limited by the items at hand and by the cells that the results fill.
  // With items for 20 batches and 4 cells per batch, the limit is 60 / 4 = 15, so 15 batches are
  // possible.
  const int32_t available = items::ItemAsResourceUtils::CountItemsMultiplier(compatibleItems, recipe.Inputs);
  // A recipe without results divides by 0, which TruncToInt32 makes the smallest integer: one batch is recycled.
  const int32_t multiplier =
      std::min(available, engine::TruncToInt32(std::floor(double{kMaxRecycledCells} / CalculateOutputsSize(recipe))));
  ItemIds all;
  for (const items::Item* item : compatibleItems) all.push_back(item->Id());
  // Below 2 there is nothing to choose, so one batch is confirmed directly. That includes 0, which
  // comes out when a single batch fills more than the limit: 60 / 75 is rounded down to 0.
  if (multiplier < 2 || !items::ItemAsResourceUtils::IsStackableMultiplierApplicable(recipe.Inputs))
    return ConfirmRecycling(bench.Id, std::move(all), 1);

  // The first item decides for the whole list: stackable items get a dialog for the quantity,
  // others are picked one by one.
  if (compatibleItems.front()->HasComponent<items::StackableComponent>()) {
    return _splitItemController->InitializeFrom(
        recipe.Inputs.front().ItemTemplateId, multiplier,
        [this, benchId = bench.Id, all](int32_t quantity) { ConfirmRecycling(benchId, all, quantity); }, {}, true);
  }
  ItemIds preselected;
  const auto empty = std::ranges::find_if(
      compatibleItems, [](const items::Item* item) { return items::ItemsContainerUtils::IsEmptyContainer(*item); });
  // At most one item is preselected, the first that counts as an empty container. The others
  // remain in the list for the player to pick.
  if (empty != compatibleItems.end()) preselected.push_back((*empty)->Id());
  // The requirement is the highest possible number of batches, and AllowPartial lets the player
  // settle for fewer.
  const auto required = items::ItemAsResourceUtils::Multiply(recipe.Inputs, multiplier);
  _itemsSelectionController->PickResources(
      compatibleItems, *required, MultipleItemsSelectionController::Selection::AllowPartial,
      [this, benchId = bench.Id](const ItemIds& selected) {
        // Each picked item counts as one batch: if 5 are possible and the player picks 3, the
        // multiplier is 3.
        ConfirmRecycling(benchId, selected, static_cast<int32_t>(selected.size()));
      },
      &preselected);
}

float CraftHub::CalculateOutputsSize(const CraftRecipeData& recipe) const {
  float size = 0;
  for (const ItemAsResource& output : recipe.Outputs) {
    const items::ItemPtr item = _uiItemsManager->CreateWithoutRegistration(output.ItemTemplateId);
    // An output that cannot be created or has no base component adds nothing to the size.
    if (!item || !item->HasComponent<items::BaseComponent>()) continue;
    const auto cells = static_cast<float>(item->Size().Width * item->Size().Height);
    const auto* stack = item->GetComponent<items::StackableComponent>();
    // An item that does not stack counts as a stack of 1, and the lower bound keeps a capacity of
    // 0 from becoming a divisor.
    const int32_t capacity = stack ? std::max(stack->StackCapacity(), 1) : 1;
    // A part of a stack counts as a part of its cells, since the result is used for several
    // batches. For example, 30 pieces of a 2 x 1 item with a capacity of 60 give 2 * 30 / 60 = 1
    // cell.
    size += cells * static_cast<float>(output.Count) / static_cast<float>(capacity);
  }
  return size;
}

void CraftHub::ConfirmRecycling(const core::UniqueId& benchId, ItemIds items, int32_t multiplier) {
  // With nothing picked there is nothing to ask about, so the message box does not appear.
  if (items.empty()) return;
  _uiManager->ShowMessageBox(
      _doYouWantToContinueMessage,
      [this, benchId, items = std::move(items), multiplier] { Start(benchId, items, multiplier); }, true);
}

// The parameters are taken by value because the coroutine goes on after its caller has returned,
// when references to the callback's data may no longer be valid.
engine::Task<> CraftHub::Start(core::UniqueId benchId, ItemIds items, int32_t multiplier) {
  if (items.empty() || !_state) co_return;
  _state->ViewData.SelectedCraftBenchInfo.Loading.OnNext(true);
  auto operation = _craftManager->StartCraft(benchId, std::move(items), multiplier);
  co_await ExecuteBesideOthers(*_uiManager, std::move(operation));
  // Shutdown may have run during the wait. Otherwise Loading ends here whether or not the start
  // succeeded, so that the player can try again.
  if (_state) _state->ViewData.SelectedCraftBenchInfo.Loading.OnNext(false);
}

// --- Taking the results

engine::Task<> CraftHub::CollectCraftResults() {
  const auto [bench, recipe] = FindSelectedBench();
  if (!bench || _state->ViewData.SelectedCraftBenchInfo.Loading.Value()) co_return;
  // Measures the space at the moment of the click. The multiplier matters, since a job of 3
  // batches needs room for three times the outputs.
  if (!_state->ItemsProvider.HasEnoughSpaceInInventoryFor(recipe->Outputs, bench->StackableMultiplier)) {
    _uiManager->ShowMessageBox(_notEnoughSpaceMessage, {});
    co_return;
  }
  // Copied because the recipe pointer is not kept over the wait, while the id is needed afterwards
  // to find the alert.
  const core::UniqueId recipeId = recipe->Id;
  _state->ViewData.SelectedCraftBenchInfo.Loading.OnNext(true);
  auto operation = _craftManager->TakeCraftResults(recipeId);
  const auto result = co_await ExecuteBesideOthers(*_uiManager, std::move(operation));
  // Stands before the check of _state because the alert has to go and the player has to be told
  // even if the screen was shut down meanwhile; nothing in this block uses the State.
  if (result.Success) {
    _alertNotificationManager->DeactivateAlert<meta::CraftNotification>(
        [&recipeId](const meta::CraftNotification& craft) { return craft.CraftRecipeDataId == recipeId; });
    _uiManager->ShowMessageBox(_craftResultsCollected, {});
  }
  if (!_state) co_return;
  _state->ViewData.SelectedCraftBenchInfo.Loading.OnNext(false);
  RefreshSelectedModule();
}

// --- Boosting

void CraftHub::UpdateBoostCraft() {
  CraftBenchRecipeViewData& info = _state->ViewData.SelectedCraftBenchInfo;
  const CraftBenchDto* bench = FindSelectedBench().Bench;
  // Only a running job can be boosted; for other benches the price stays null.
  const std::shared_ptr<const meta::IPrice> price =
      bench && bench->IsInProgress() ? _craftManager->TryGetBoostPrice() : nullptr;
  const auto text = _priceLocalization->LocalizeForCraft(price.get());
  // A price that cannot be put into words is logged, and the button is hidden below, so the player
  // is not offered a boost without seeing what it costs.
  if (price && !text)
    kLog.Error("Invalid configuration, not localizing price (priceType={priceType})", price->GetType().Name());
  if (text) {
    // The colour only tells whether the player can pay now. BoostCraftSelected asks again on the
    // click and shows the reason if he can't.
    const bool canPay = _paymentService->CanPay(*price) == items::ErrorCodes::None;
    info.BoostCraftStyle.OnNext(canPay ? UiStyle::Yellow : UiStyle::Red);
    info.BoostCraftPrice.OnNext(*text);
  }
  info.BoostCraftVisible.OnNext(text.has_value());
}

engine::Task<> CraftHub::BoostCraftSelected() {
  const CraftBenchDto* bench = FindSelectedBench().Bench;
  if (!bench || !bench->IsInProgress()) co_return;
  // This reference points into the State and may be used only before the first wait; the last
  // lines go through _state again because Shutdown may have destroyed it by then.
  Property<bool>& busy = _state->ViewData.SelectedCraftBenchInfo.BoostCraftBusy;
  const std::shared_ptr<const meta::IPrice> price = _craftManager->TryGetBoostPrice();
  if (!price || busy.Value()) co_return;
  if (const items::ErrorCodes error = _paymentService->CanPay(*price); error != items::ErrorCodes::None) {
    _uiManager->ShowMessageBox(items::ErrorInfo(error), true);
    co_return;
  }
  _analyticManager->RewardedAdWatched(meta::ShelterTabId::AllCraft);
  // The bench pointer is not used after the wait, so the id is copied for the payment and the
  // boost.
  const core::UniqueId benchId = bench->Id;
  // Set before the payment starts, so that a second click ends at the busy check above and does
  // not pay again.
  busy.OnNext(true);
  const bool isPaid = co_await PayForBoost(benchId, price);
  // Stays false if the boost is cancelled, so a cancelled and a refused boost show the same
  // general error.
  bool isBoosted = false;
  // Without a payment there is no boost. No message is needed for that case, because PayForBoost
  // has already shown the error.
  if (isPaid) {
    try {
      isBoosted = co_await _craftManager->BoostCraft(benchId);
    } catch (const engine::TaskCancelled&) {
      // An operation that waited behind a refused one never gets an answer.
    }
    if (isBoosted)
      _uiManager->ShowMessageBox(_craftCompletedAfterBoost, {});
    else
      _uiManager->ShowMessageBox(items::ErrorInfo(), true);
  }
  if (!_state) co_return;
  _state->ViewData.SelectedCraftBenchInfo.BoostCraftBusy.OnNext(false);
  // The boost may have ended the job, so the button's price, colour and visibility are worked out
  // again.
  UpdateBoostCraft();
}

engine::Task<bool> CraftHub::PayForBoost(core::UniqueId benchId, std::shared_ptr<const meta::IPrice> price) {
  // Starts as a failure: if the wait is cancelled, nothing is assigned, and the code below logs
  // and shows this error like that of a refused payment.
  meta::PaymentResult payment{.Error = items::ErrorCodes::ServiceUnavailable};
  try {
    payment = co_await meta::PayAsync(*_paymentService, benchId, price);
  } catch (const engine::TaskCancelled&) {
    // The payment never gets an answer: treat it as failed.
  }
  if (payment.Error == items::ErrorCodes::None) co_return true;
  kLog.Error("Got error while pay for boosting craft (error={error};priceType={priceType};benchId={benchId}",
             payment.Error, price->GetType().Name(), benchId);
  _uiManager->ShowMessageBox(items::ErrorInfo(payment.Error), true);
  co_return false;
}

}  // namespace ui
