/*
 * Shows the slots of an item, and those of the modules in it, as a grid of tiles, and can mark the
 * slot that a quest guideline points to. InitializeFrom decides whether the grid is shown;
 * SetupModules then collects the slots, creates a tile for each through AddModule, sizes the
 * scroll area and applies the mark. Tiles come from a pool, which needs its scope from InjectFrom
 * first, and _weaponModuleList tracks those in use. The marked slot type is stored apart from the
 * tiles, so it survives a rebuild.
 */
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"

#include <algorithm>

#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/ScrollView.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/items/screens/containers/ItemSlotController.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty;

static const engine::Logger kLog = engine::Logger::Get("SlotItemsContainerInformationController");

namespace {

// Returns the name of a slot, which can differ between kinds of weapons.
engine::LocalizedString NameOf(const items::ItemSlot& slot, const SlotsInfoAsset::SlotInfo& info,
                               const SlotsInfoAsset::CategoryInfo& category, int32_t subCategoryId) {
  // The slot's own name wins. Otherwise the key is built from prefix and type: with the prefix
  // "mod", type 3 gives "mod3", or "mod3_7" if subcategory 7 is listed in OverrideNames.
  if (auto name = CreateLocalizedStringOrNullIfEmpty(slot.LocalizedName())) return *name;
  std::string entry = category.ModuleLocalizationPrefix() + std::to_string(info.SlotType);
  if (std::ranges::find(info.OverrideNames, subCategoryId) != info.OverrideNames.end())
    entry += "_" + std::to_string(subCategoryId);
  return {category.LocalizationTable(), std::move(entry)};
}

void AddSlotsOf(const items::Item& item, engine::OrderedMap<int32_t, items::SlotItemsContainer*>& slots) {
  items::SlotItemsContainer* container = items::GetSlots(item);
  if (!container) return;
  // The type is the key, so a type that occurs in several containers still has one entry. The map
  // doesn't own the containers.
  for (const items::ItemSlot& slot : container->Slots()) slots.Set(slot.Type(), container);
}

}  // namespace

void SlotItemsContainerInformationController::Describe(
    engine::TypeBuilder<SlotItemsContainerInformationController>& t) {
  using C = SlotItemsContainerInformationController;
  t.Base<AbstractController>().Implements<battle::IQuestUiElementGuidelineController>();
  t.Field("_view", &C::_view);
  t.Field("_modulesRoot", &C::_modulesRoot);
  t.Field("_modulesGrid", &C::_modulesGrid);
  t.Field("_scrollElement", &C::_scrollElement);
  t.Field("_autoScrollTo", &C::_autoScrollTo);
  t.Field("_maxModuleRowCount", &C::_maxModuleRowCount);
  t.Field("_modulesPool", &C::_modulesPool);
  t.Field("_defaultInfo", &C::_defaultInfo);
  t.Field("_slotsInfo", &C::_slotsInfo);
}

void SlotItemsContainerInformationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _modulesPool.SetContainer(scope);
}

void SlotItemsContainerInformationController::InitializeFrom(items::Item& item, bool enableInteraction, bool hasSlots,
                                                             bool hideInSlotContainer) {
  _enableInteraction = enableInteraction;
  // An item counts as a module if its parent has slots. With hideInSlotContainer such an item gets
  // no grid, while the same item without a parent, or in one without slots, still does.
  const bool isModule = item.Parent() && items::GetSlots(*item.Parent());
  const bool isShown = hasSlots && !(hideInSlotContainer && isModule);
  if (isShown) SetupModules(item);
  _modulesRoot->SetActive(isShown);
  SetVisible(isShown);
}

void SlotItemsContainerInformationController::SetupModules(items::Item& item) {
  // Runs before the early return, so an item without slots or category doesn't keep the tiles of
  // the previous one.
  ClearModules();
  const items::SlotItemsContainer* ownSlots = items::GetSlots(item);
  const auto* category = item.GetComponent<items::CategoryComponent>();
  if (!ownSlots || !category) return;
  Slots slots;
  AddSlotsOf(item, slots);
  for (const items::Item& module : ownSlots->GetItems(true)) AddSlotsOf(module, slots);

  if (const auto* categoryInfo = _slotsInfo->GetSlotsInfoByCategoryId(category->CategoryId())) {
    // Starts with all slots and loses those that the asset describes. With slots 1, 2 and 5 and
    // descriptions for 2, 1 and 9, the tiles are 2, 1 and then 5 from the loop below; 9 is
    // skipped, as no container has it.
    Slots undescribed = slots;
    for (const SlotsInfoAsset::SlotInfo& info : categoryInfo->SlotInfos()) {
      items::SlotItemsContainer* const* container = slots.Find(info.SlotType);
      // Erase fails for a type that has already been handled, so a type described twice still gets
      // one tile.
      if (!container || !undescribed.Erase(info.SlotType)) continue;
      // The slot must exist, because AddSlotsOf took this type from the slots of this very
      // container.
      const items::ItemSlot& slot = *(*container)->FindSlot(info.SlotType);
      AddModule(**container, info.SlotType, NameOf(slot, info, *categoryInfo, category->SubCategoryId()),
                info.ModuleIcon);
    }
    // Slots that the asset doesn't know still get a tile, with no name and the default icon.
    for (const auto& [slotType, container] : undescribed) AddModule(*container, slotType, {}, _defaultInfo.ModuleIcon);
  } else {
    // Without information on the category, the tiles follow the item's own slots in their order,
    // without icons. At finds each type, since AddSlotsOf has added them above.
    for (const items::ItemSlot& slot : ownSlots->Slots())
      AddModule(*slots.At(slot.Type()), slot.Type(),
                CreateLocalizedStringOrNullIfEmpty(slot.LocalizedName()).value_or(engine::LocalizedString()), {});
  }
  SetupScrollArea(slots.Count());
  // The tiles are new, so the mark has to be set on them again.
  UpdateGuideline();
}

void SlotItemsContainerInformationController::SetGuidelineVisible(
    bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) {
  const auto* slot = engine::As<meta::QuestSlotInContainerGuidelineNotificationData>(notification);
  // Another kind of notification is logged and leaves the current mark alone. A null notification
  // is no error: it removes the mark, as hiding does.
  if (notification && !slot)
    return kLog.Error("The element doesn't support this type of notification (Element={Element}; Type={Type})",
                      Object().Name(), notification->GetType().Name());
  _guidelineSlotType = visible && slot ? std::optional(slot->SlotType) : std::nullopt;
  UpdateGuideline();
}

void SlotItemsContainerInformationController::UpdateGuideline() {
  // Stays null if no tile matches below.
  _lastElementObjectWithEnabledGuideline = nullptr;
  for (const ItemSlotController* module : _weaponModuleList) {
    // An empty optional equals no slot type, so without a guideline every tile is unmarked.
    const bool isMarked = module->SlotType() == _guidelineSlotType;
    module->SetGuidelineVisible(isMarked);
    if (!isMarked) continue;
    _lastElementObjectWithEnabledGuideline = &module->Object();
    // Brings the marked tile into view, but only if the grid lies inside an object that can scroll
    // to it.
    if (auto* autoScrollTo = module->Object().FindAbove<ScrollViewAutoScrollTo>())
      autoScrollTo->ScrollToWithDelay(*module->Find<engine::RectTransform>(),
                                      {.Position = ScrollToOptions::ClampPosition::Center, .ClampToEnd = true}, 1, 0);
  }
}

void SlotItemsContainerInformationController::ClearModules() {
  for (ItemSlotController* module : _weaponModuleList) {
    // Has to precede Destroy, which hands the tile's object back to the pool. The list is emptied
    // last, as its pointers are no longer ours to use.
    module->Clear();
    _modulesPool.Destroy(module->Object());
  }
  _weaponModuleList.clear();
}

void SlotItemsContainerInformationController::AddModule(items::SlotItemsContainer& container, int32_t slotType,
                                                        const engine::LocalizedString& name,
                                                        const engine::AssetRef<engine::Sprite>& icon) {
  auto& module = _modulesPool.Instantiate<ItemSlotController>(_modulesGrid->Object());
  module.InitializeFrom(*_itemSelectionController, container, slotType, name, icon, _enableInteraction);
  // Has to follow InitializeFrom, which tells the tile the container and slot in which it looks up
  // its item.
  module.SetItem(module.GetItemInSlot());
  _weaponModuleList.push_back(&module);
}

// Makes the scroll area as high as its tiles, up to _maxModuleRowCount rows and a bit of the next one, which shows that
// there is more.
void SlotItemsContainerInformationController::SetupScrollArea(size_t slotsCount) {
  const engine::GridGroup& grid = *_modulesGrid;
  const float cell = grid.CellSize().y, spacing = grid.Spacing().y;
  // Must be at least 1, because the row count is divided by it.
  const auto columns = static_cast<size_t>(grid.ConstraintCount());
  // There is one gap fewer than rows: with cells of 60 and a spacing of 6, 3 rows take 66 * 3 - 6
  // = 192.
  const auto heightOf = [&](size_t rows) { return (cell + spacing) * static_cast<float>(rows) - spacing; };
  // Rounds up to whole rows: 7 slots in 3 columns give (7 + 2) / 3 = 3 rows.
  const float content = heightOf((slotsCount + columns - 1) / columns);
  // With cells of 60, a spacing of 6 and at most 2 rows, this is 20 + 126 = 146. The gap uses up 6
  // of the 20, so 14 of the third row stay visible. Content of 192 is cut to 146 and scrolls;
  // content of 126 fits and doesn't. Padding is added to the height only afterwards and plays no
  // part in this comparison.
  const float limit = cell / 3 + heightOf(static_cast<size_t>(_maxModuleRowCount));
  _scrollElement->SetPreferred(engine::Axis::Y, std::min(content, limit) + grid.Padding().top + grid.Padding().bottom);
  ScrollViewAutoScrollTo& scroll = *_autoScrollTo;
  scroll.Find<engine::ScrollView>()->SetScrolls(engine::Axis::Y, content > limit);
  scroll.ResetScroll();
  // Applies the new sizes at once, before SetupModules goes on to UpdateGuideline, which may
  // scroll to a tile.
  engine::RebuildNow(*_modulesRoot->Find<engine::RectTransform>());
}

}  // namespace ui
