/*
 * Shows one container either as a list or as a grid, and switches the grid between pages when the
 * container has them. InitializeFrom stores the origin container, on which the page lookups and
 * the page bar depend; it is null before that and after Shutdown. Page changes run from a tab
 * index through FindPage and ShowPage to ShowContainer, which gives the page's container to the
 * grid. Opening sets up the page and the container's own item and subscribes to container changes,
 * and closing unsubscribes. Items dropped on a tab go through DropItem and don't change the shown
 * page.
 */
#include "ui/items/screens/containers/PageItemsContainerController.h"

#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/services/IUiManager.h"
#include "battle/rules/world/InteractionData.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ContainerComponents.h"
#include "items/components/UsageComponents.h"
#include "items/containers/SplittedItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/sorting/ItemsContainerSorter.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("PageItemsContainerController");

// The strings are separate from the member names, so renaming a member doesn't rename the
// described field.
void PageItemsContainerController::Describe(engine::TypeBuilder<PageItemsContainerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &PageItemsContainerController::_view);
  t.Field("_listItemsContainerController", &PageItemsContainerController::_listItemsContainerController);
  t.Field("_itemsContainerController", &PageItemsContainerController::_itemsContainerController);
  t.Field("_autoScrollTo", &PageItemsContainerController::_autoScrollTo);
  t.Field("_containerPageBarController", &PageItemsContainerController::_containerPageBarController);
  t.Field("_inspectionView", &PageItemsContainerController::_inspectionView);
  t.Field("_inspectionProgressController", &PageItemsContainerController::_inspectionProgressController);
  t.Field("_containerItemViewParent", &PageItemsContainerController::_containerItemViewParent);
  t.Field("_containerView", &PageItemsContainerController::_containerView);
  t.Field("_overrideItemsContainerViewTemplate", &PageItemsContainerController::_overrideItemsContainerViewTemplate);
}

void PageItemsContainerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _uiManager, _photoStudioManager, _interactionDataRepository, _itemsInteractionManager,
            _draggableItemController);
  // Creates the callbacks object, which UpdatePageBar dereferences for paged containers. There is
  // no container yet, so the bar is just hidden.
  SetAddPageCallback({}, {});
}

void PageItemsContainerController::InitializeFrom(items::IItemsContainer& originItemsContainer,
                                                  IItemSelectionController& itemSelectionController, Options options) {
  // Set before anything else, because IsPageContainer and FindPage below read it.
  _originItemsContainer = &originItemsContainer;
  _itemSelectionController = &itemSelectionController;
  // Copied before options.Grid is moved into the grid; DropItem needs its own handler for drops on
  // tabs.
  _additionalOnDropHandler = options.Grid.AdditionalOnDropHandler;
  // A container split into several grids is shown as a grid even if a list was asked for.
  _showAsList = options.ShowAsList && !dynamic_cast<const items::SplittedItemsContainer*>(&originItemsContainer);
  if (_showAsList) {
    _listItemsContainerController->InitializeFrom(originItemsContainer, itemSelectionController,
                                                  options.Grid.OverrideHighlightingDataProvider,
                                                  std::move(options.Dissect));
  } else {
    ItemsContainerController& grid = *_itemsContainerController;
    grid.OverrideItemsContainerViewTemplate(_overrideItemsContainerViewTemplate);
    // The grid starts with the first page, so that SetupDefaultContainer finds it already in
    // place. A paged container without pages is shown itself.
    const items::Item* page = IsPageContainer() ? FindPage(0) : nullptr;
    grid.InitializeFrom(page ? *page->Container() : originItemsContainer, itemSelectionController,
                        std::move(options.Grid));
  }
  SetupDefaultContainer();
}

void PageItemsContainerController::InitializeFrom(items::Equipment& equipment) {
  _listItemsContainerController->InitializeFrom(equipment);
}

void PageItemsContainerController::Shutdown() {
  _listItemsContainerController->Clear();
  _itemsContainerController->Clear();
  // The icon requested in SetupContainerView may still be pending.
  _photoStudioManager->CancelRequestForItemView(*_containerView);
  _eventManager->UnsubscribeByKey(this);
  _originItemsContainer = nullptr;
  _onPageChangedCallback = nullptr;  // another screen may use this widget next
  // Runs after the container is reset, so that UpdatePageBar hides the bar. It also drops the old
  // callbacks, which may belong to the previous screen.
  SetAddPageCallback({}, {});
}

// The list shows the origin container whole, while the grid may hold one of its pages.
items::IItemsContainer* PageItemsContainerController::ItemsContainer() const {
  return _showAsList ? _originItemsContainer : _itemsContainerController->ItemsContainer();
}

ScrollViewAutoScrollTo& PageItemsContainerController::AutoScrollTo() const {
  return *_autoScrollTo;
}

// The owner item's component decides, so a container without an owner has no pages.
bool PageItemsContainerController::IsPageContainer() const {
  const items::Item* owner = _originItemsContainer ? _originItemsContainer->Owner() : nullptr;
  return owner && owner->HasComponent<items::PagedContainerViewComponent>();
}

// Checks against the origin container, not the shown page, and gives false when no container is
// set.
bool PageItemsContainerController::IsCurrentContainer(const core::UniqueId& itemId) const {
  return _originItemsContainer &&
         (_originItemsContainer->OwnerId() == itemId || _originItemsContainer->FindItem(itemId, true));
}

void PageItemsContainerController::SortContainer() {
  // Sorts what the grid holds, so for a paged container this is the shown page only.
  _itemsContainerController->SortContainer(items::SortingData::CreateDefault());
  _autoScrollTo->ResetScroll();  // the lower rows can be empty now
}

void PageItemsContainerController::SetVisible(bool value) {
  // Has to be tested before the base call below changes the visibility. Calling this again while
  // visible skips the setup and so keeps the selected page.
  if (value && !IsVisible()) {
    SetupDefaultContainer();
    SetupContainerView();
  }
  AbstractController::SetVisible(value);
  _autoScrollTo->Object().SetActive(!_showAsList);  // only the grid uses this scroll area
  // Both children are set each time, so the one not in use is hidden after a change between list
  // and grid.
  _itemsContainerController->SetVisible(value && !_showAsList);
  _listItemsContainerController->SetVisible(value && _showAsList);
}

void PageItemsContainerController::OnAfterOpen() {
  if (_originItemsContainer && !_showAsList) _itemsContainerController->InitializeSubscriptions();
  // The handler captures this and is registered under this as its key; OnBeforeClose and Shutdown
  // remove it by the same key.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) {
        // Also returns when no container is set, so the pointer can be used below.
        if (!IsCurrentContainer(eventArgs.ContainerItemId)) return;
        // The change may have added or removed a page.
        UpdatePageBar();
        // The search is over, so the cover and its progress go away and the container's own item
        // can be taken again.
        if (_originItemsContainer->IsInspected()) SetInspectionViewVisible(false, false);
      },
      this);
}

void PageItemsContainerController::OnBeforeClose() {
  // The origin container is kept, so SetVisible can set up the grid again without another
  // InitializeFrom.
  _itemsContainerController->Clear();
  _eventManager->UnsubscribeByKey(this);
}

// --- The grid

ItemView* PageItemsContainerController::FindItemView(const core::UniqueId& itemId) const {
  return _itemsContainerController->View().FindItemView(itemId);
}

engine::RectTransform* PageItemsContainerController::FindCellView(items::Cell cell) const {
  return _itemsContainerController->View().FindCellView(cell);
}

ItemsContainerView::IHighlightingDataProvider& PageItemsContainerController::GetHighlightingDataProvider() const {
  return *_itemsContainerController;
}

void PageItemsContainerController::ForceUpdate() {
  _itemsContainerController->ForceUpdate();
}

// --- Pages

items::Item* PageItemsContainerController::FindPage(int32_t index) const {
  // The index is lowered only at containers. With a bag, a rifle and a second bag, index 1 drops
  // to 0 at the first bag, skips the rifle and matches the second bag. A negative index matches
  // nothing. The origin container must be set.
  for (items::Item& item : _originItemsContainer->GetItems(false))
    if (item.IsContainer() && index-- == 0) return &item;
  return nullptr;
}

void PageItemsContainerController::SetAddPageCallback(std::function<void()> addPageCallback,
                                                      std::function<bool()> addPageCheck) {
  // A new object is made instead of changing the old one, which the page bar may still share.
  _pageBarCallbacks = std::make_shared<PageBarController::Callbacks>(
      PageBarController::Callbacks{.pageSelectCallback = [this](int32_t index) { OnPageTabClicked(index); },
                                   .pageCreateCallback = std::move(addPageCallback),
                                   .pageCreateCheck = std::move(addPageCheck)});
  UpdatePageBar();
}

void PageItemsContainerController::UpdatePageBar() {
  PageBarController& bar = *_containerPageBarController;
  // The list shows the whole container, so it has no use for tabs.
  if (!IsPageContainer() || _showAsList) return bar.SetVisible(false);
  int32_t count = 0;
  while (FindPage(count)) ++count;
  // A single page needs no tabs unless there is one for adding a page.
  bar.SetVisible(count > 1 || _pageBarCallbacks->pageCreateCallback);
  // Makes the bar ask CanDropItem and DropItem of this class about items dragged onto tabs.
  bar.SetEventsHandler(this);
  // Passes the bar's own selection back, so that an update doesn't jump to another page.
  bar.InitializeFrom(count, _pageBarCallbacks, bar.SelectedPage);
}

void PageItemsContainerController::SetupDefaultContainer() {
  // Comes before the null check, so that the bar is hidden even without a container.
  UpdatePageBar();
  if (!_originItemsContainer) return;
  if (IsPageContainer() && !_showAsList && FindPage(0)) return ShowPage(0);
  ShowContainer(*_originItemsContainer);
}

void PageItemsContainerController::OnPageTabClicked(int32_t index) {
  if (!_originItemsContainer) return;
  items::Item* held = _itemSelectionController->InteractionItem();
  if (!held) return ShowPage(index);
  // Keeps the item alive through DropItem, which may take it out of the container that owns it.
  const items::ItemPtr item = held->shared_from_this();
  DropItem(*item, index);
  // The selection ends even if the drop failed; DropItem has already shown the error by then.
  _itemSelectionController->ResetSelection();
}

void PageItemsContainerController::ShowPage(int32_t index) {
  const items::Item* page = FindPage(index);
  // The page may have gone since the tab was drawn. The shown page and the selected tab then stay
  // as they are.
  if (!page)
    return kLog.Error("Item at index not found (ItemId={ItemId};Index={Index}", _originItemsContainer->OwnerId(),
                      index);
  _containerPageBarController->SetSelected(index);
  ShowContainer(*page->Container());
}

void PageItemsContainerController::ShowContainer(items::IItemsContainer& container) {
  // The held item is let go before the content changes, so a page change ends an interaction in
  // progress.
  _itemSelectionController->ResetInteractionItem();
  _autoScrollTo->ResetScroll();
  ItemsContainerController& grid = *_itemsContainerController;
  // Setting the same container again is avoided, for example after InitializeFrom has already
  // given the first page to the grid.
  if (!_showAsList && grid.ItemsContainer() != &container) grid.SetItemsContainer(container);
  // Also called when the grid already held this container, as on opening.
  if (_onPageChangedCallback) _onPageChangedCallback();
}

bool PageItemsContainerController::CanDropItem(items::Item& item, int32_t index) {
  const items::Item* page = _originItemsContainer ? FindPage(index) : nullptr;
  // The shown page's tab refuses items, because their place there is chosen in the grid.
  return page && index != _containerPageBarController->SelectedPage && page->Container()->AddItemCheck(item);
}

// Checks the page again but not whether it takes the item; a refusal comes back from the
// interaction and is shown to the player.
void PageItemsContainerController::DropItem(items::Item& item, int32_t index) {
  items::Item* page = _originItemsContainer ? FindPage(index) : nullptr;
  if (!page || index == _containerPageBarController->SelectedPage) return;
  items::ErrorInfo errorInfo;
  bool isDone = false;
  // Captures local variables by reference, so a handler has to call it before returning and must
  // not keep it.
  const auto dropByDefault = [&] { isDone = _itemsInteractionManager->Interact(&item, page, errorInfo, {}, {}); };
  if (_additionalOnDropHandler) {
    // The handler's return value overwrites what dropByDefault stored in isDone, so a handler that
    // calls it has to return the outcome itself.
    isDone = _additionalOnDropHandler(*page->Container(), item.Id(), items::Cell::None, false, dropByDefault);
  } else {
    dropByDefault();
  }
  if (!isDone) _uiManager->ShowMessageBox(errorInfo, false);
}

// --- The container's own item

void PageItemsContainerController::SetupContainerView() {
  items::Item* owner = _originItemsContainer ? _originItemsContainer->Owner() : nullptr;
  // Lists have a row for the container's own item.
  const bool isShown = !_showAsList && owner && owner->HasComponent<items::IsPickableComponent>();
  _containerItemViewParent->SetActive(isShown);
  if (!isShown) return;
  ItemView& view = *_containerView;
  view.InitializeFrom(owner, true, true);
  // The cell shows the item upright, whatever its rotation.
  view.SetRotated(false);
  // SetInspectionViewVisible clears and restores these two handlers. As they are set here on
  // opening, a cover has to be applied after SetVisible(true), or the item could be taken while
  // covered.
  view.EventsHandler = _draggableItemController;
  view.ClickEventsHandler = _itemSelectionController;
  _photoStudioManager->SetItemIcon(owner, view, true);
}

void PageItemsContainerController::SetInspectionViewVisible(bool visible, bool progressVisible) {
  ItemView& view = *_containerView;
  // Without handlers the cell passes on neither drags nor clicks.
  view.EventsHandler = visible ? nullptr : _draggableItemController;
  view.ClickEventsHandler = visible ? nullptr : _itemSelectionController;
  view.SetIsInspected(!visible);
  _inspectionView->SetVisible(visible);
  _inspectionProgressController->SetVisible(progressVisible);
}

void PageItemsContainerController::SetupInspectingProgressController(float duration, engine::UtcTime endDateTime,
                                                                     std::function<void()> onCancelInspect) {
  InteractionProgressController& progress = *_inspectionProgressController;
  progress.InitializeFrom(_interactionDataRepository->GetDataOrDefault(items::InteractionId::InspectContainer),
                          std::move(onCancelInspect));
  // Takes the whole duration and the seconds left, so a search already running resumes midway:
  // with a duration of 10 and an end 4 seconds ahead, it gets 10 and 4.
  progress.StartInteraction(duration, static_cast<float>((endDateTime - core::DateTimeUtils::UtcNow()).Seconds()));
  progress.SetVisible(true);
}

}  // namespace ui
