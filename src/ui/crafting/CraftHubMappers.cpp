/*
 * Turns module ids, bench ids and recipe resources into the view data of the crafting screen. A
 * mapper looks up the current model data and pushes the results into the properties it is given; a
 * failed lookup ends it early and leaves those properties as they were. Nothing here subscribes to
 * changes: recycler mode, multiplier and inventory are read during the call, so a later change
 * shows after another call.
 */
#include "ui/crafting/CraftHubMappers.h"

#include <algorithm>

#include "core/locale/LocalizationUtils.h"
#include "items/model/BaseComponent.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "ui/items/views/containers/ItemsProviderCache.h"

namespace ui {

// --- Modules

ModuleInfoMapper::ModuleInfoMapper(const meta::ShelterModulesManager& modules,
                                   const engine::LocalizedString& moduleTitle,
                                   const engine::LocalizedString& moduleLevel)
    : _modules(modules), _moduleTitle(moduleTitle) {
  // Both texts use the same variable name at different levels. In the title, {module-level} stands
  // for this whole text; inside this text it stands for the number. With the title "{module-name}
  // {module-level}" and the level text "Lv. {module-level}", a Workbench at level 3 gives
  // "Workbench Lv. 3".
  const auto level = std::make_shared<engine::LocalizedString>(moduleLevel);
  level->Variables().Set("module-level", _moduleLevel);
  _moduleTitle.Variables().Set("module-name", _moduleName);
  _moduleTitle.Variables().Set("module-level", level);
}

// One title object serves each module that this mapper shows, so level and name have to be set
// before Text() is read; otherwise the title would carry the previous module's values.
void ModuleInfoMapper::InitializeFrom(const core::UniqueId& foundationId, ModuleInfoViewData& view) {
  const meta::ShelterModuleFoundationData* foundation = _modules.TryGetShelterModuleFoundation(foundationId);
  const auto* module = _modules.TryGetShelterModuleComponent(foundationId);
  if (!foundation || !module) return;
  _moduleLevel->Set(module->CurrentLevel);
  core::LocalizationUtils::CopyFrom(*_moduleName, foundation->LocalizedName);
  view.Icon.OnNext({foundation->IconAtlasName, foundation->IconSpriteName});
  view.Name.OnNext(_moduleTitle.Text());
}

void ModuleInfoMapper::Clear(ModuleInfoViewData& view) {
  view.Icon.OnNext();
  view.Name.OnNext();
}

// --- Benches

static void ShowName(ItemViewData& view) {
  // Reads the item that the item mapper has put into the view, so it has to run after that mapper.
  // Without an item or its BaseComponent the name stays untouched.
  const items::ItemPtr& item = view.Item.Value();
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  if (base) view.NameOverride.OnNext(core::LocalizationUtils::CreateLocalizedString(base->LocalizedName()));
}

// Only the first entry of the list represents the bench: outputs of 5 bolts and 2 nuts show bolts
// with the quantity 5. An empty list shows nothing new.
void CraftBenchMapper::InitializeFrom(const core::UniqueId& benchId, CraftBenchViewData& view) {
  const meta::CraftBenchDto* bench = _craftManager.GetCraftBench(benchId);
  const meta::CraftRecipeData* recipe = bench ? _craftManager.GetCraftRecipeData(bench->CraftRecipeDataId) : nullptr;
  if (!recipe) return;
  const std::vector<items::ItemAsResource>& shown = _recyclerMode.Value() ? recipe->Inputs : recipe->Outputs;
  if (shown.empty()) return;
  _itemMapper->InitializeFrom(shown.front().ItemTemplateId, view.Item);
  ShowName(view.Item);
  view.Item.QuantityOverride.OnNext(shown.front().Count);
}

void BenchStatusMapper::Clear(CraftBenchViewData& view) {
  view.Timer.OnNext();
  view.Status.OnNext(IBenchStatusView::CraftBenchViewState::ReadyToCollect);
}

// Crafting and Done come from the bench itself; for the remaining states the inventory decides.
// The timer is written only while crafting, so other states leave its last value in place.
void BenchStatusMapper::UpdateStatus(const core::UniqueId& benchId, IBenchStatusView& view) const {
  using State = IBenchStatusView::CraftBenchViewState;
  using meta::CraftBenchStatus;
  const meta::CraftBenchDto* bench = _craftManager.GetCraftBench(benchId);
  const meta::CraftRecipeData* recipe = bench ? _craftManager.GetCraftRecipeData(bench->CraftRecipeDataId) : nullptr;
  if (!recipe || bench->Status == CraftBenchStatus::Locked) return;
  if (bench->Status == CraftBenchStatus::Crafting) {
    const auto [left, full] = _craftManager.GetCraftDuration(*bench, *recipe);
    view.Status.OnNext(State::InProgress);
    view.Timer.OnNext({left, full});
  } else if (bench->Status == CraftBenchStatus::Done) {
    view.Status.OnNext(State::ReadyToCollect);
  } else {
    // A recipe without inputs counts as craftable, because all_of is true for an empty range. The
    // call needs left as an argument, but its value isn't used.
    const bool hasEnough = std::ranges::all_of(recipe->Inputs, [this](const items::ItemAsResource& input) {
      int32_t left = 0;
      return _itemsChecker.HasEnoughResourcesFor(input, ItemsCollectionType::Inventory, left);
    });
    view.Status.OnNext(hasEnough ? State::CanBeCrafted : State::NotEnoughResources);
  }
}

// --- Resources of a recipe

void ItemInRecipeMapper::InitializeFrom(const items::ItemAsResource& resource, ItemResourceViewData& view) {
  _itemsMapper->InitializeFrom(resource.ItemTemplateId, view.Item);
  ShowName(view.Item);
  view.Item.ClickEventsHandler.OnNext(&_clickEventsHandler);
  // These are products, not costs, so nothing can be lacking. The count is widened to 64 bits
  // before multiplying, which keeps the product of two 32-bit numbers from overflowing: 3 items
  // with multiplier 4 give "12".
  if (_recycleMode.Value()) {
    view.HasEnough.OnNext(true);
    view.Count.OnNext(std::to_string(int64_t{resource.Count} * _multiplier.Value()));
    return;
  }
  const int32_t have = items::ItemAsResourceUtils::CountTotal(_itemsChecker.GetItems(ItemsCollectionType::Inventory),
                                                              resource.ItemTemplateId);
  // An exact match is enough: 3/3 passes, 2/3 doesn't.
  view.HasEnough.OnNext(have >= resource.Count);
  view.Count.OnNext(std::to_string(have) + "/" + std::to_string(resource.Count));
}

}  // namespace ui
