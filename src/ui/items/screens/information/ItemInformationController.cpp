/*
 * Shows one item in a movable panel and remembers the containers through which the player reached
 * it. ShowInfo either extends this history or starts it anew; SetState then adds the entry and
 * fills the views, the container's grid and the description state, in that order. Rotating,
 * unloading, splitting and closing are passed to the events handler, so InitializeFrom has to come
 * before ShowInfo. While the panel is open, item events fill the views again from the last history
 * entry. The wanted position is kept in `_position`, and Place limits it to the parent's area.
 */
#include "ui/items/screens/information/ItemInformationController.h"

#include <algorithm>
#include <utility>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/rules/world/InteractionData.h"
#include "core/events/EventManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "items/components/EconomicComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/ItemUtils.h"
#include "meta/shops/PriceManagers.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/InteractionProgressController.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/items/screens/dragging/DraggableViewController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemAttributesInformationController.h"
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/item/ItemInformationView.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("ItemInformationController");

namespace {

bool IsInspected(const items::Item& item) {
  return items::ItemUtils::IsInspected(item, nullptr);
}

// Containers with slots are left out: their content appears as modules, so they get neither the
// grid nor the inspection progress.
bool HasGrid(const items::Item& item) {
  return item.IsContainer() && !items::GetSlots(item);
}

}  // namespace

void ItemInformationController::Describe(engine::TypeBuilder<ItemInformationController>& t) {
  using C = ItemInformationController;
  t.Base<AbstractController>().Implements<DraggableItemController::IDropItemHandler, IHighlightingHandler>();
  t.Field("_view", &C::_view);
  t.Field("_mainInformationRoot", &C::_mainInformationRoot);
  t.Field("_descriptionRoot", &C::_descriptionRoot);
  t.Field("_actionButtonsRoot", &C::_actionButtonsRoot);
  t.Field("_inspectionRoot", &C::_inspectionRoot);
  t.Field("_itemInformationView", &C::_itemInformationView);
  t.Field("_descriptionItemView", &C::_descriptionItemView);
  t.Field("_attributesController", &C::_attributesController);
  t.Field("_modulesController", &C::_modulesController);
  t.Field("_containerInformationView", &C::_containerInformationView);
  t.Field("_itemsContainerController", &C::_itemsContainerController);
  t.Field("_containerScroll", &C::_containerScroll);
  t.Field("_containerScrollElement", &C::_containerScrollElement);
  t.Field("_containerContentGroup", &C::_containerContentGroup);
  t.Field("_maxContainerViewSize", &C::_maxContainerViewSize);
  t.Field("_inspectionProgress", &C::_inspectionProgress);
  t.Field("_dragHandle", &C::_dragHandle);
  t.Field("_alignedGroups", &C::_alignedGroups);
  t.Field("_infoButton", &C::_infoButton);
  t.Field("_rotateButton", &C::_rotateButton);
  t.Field("_unloadCartridgesButton", &C::_unloadCartridgesButton);
  t.Field("_splitButton", &C::_splitButton);
  t.Field("_closeButton", &C::_closeButton);
  t.Field("_backButton", &C::_backButton);
  t.Field("_offsetPosition", &C::_offsetPosition);
  t.Field("_spacingTop", &C::_spacingTop);
  t.Field("_spacingBottom", &C::_spacingBottom);
  t.Field("_spacingLeft", &C::_spacingLeft);
  t.Field("_spacingRight", &C::_spacingRight);
}

void ItemInformationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_eventManager, _itemActionListManager, _photoStudioManager, _priceManager, _interactionDataRepository);
}

void ItemInformationController::InitializeFrom(
    IEventsHandler& eventsHandler, ItemSelectionController& itemSelectionController,
    ItemsContainerController::AdditionalOnDropItemHandler additionalOnDropItemHandler) {
  _eventsHandler = &eventsHandler;
  _itemSelectionController = &itemSelectionController;
  _additionalOnDropItemHandler = std::move(additionalOnDropItemHandler);
  _modulesController->InitializeFrom(itemSelectionController);
}

void ItemInformationController::Shutdown() {
  // The flag makes repeated calls harmless: closing and destroying the panel both end up here.
  if (std::exchange(_isSubscribed, false)) _eventManager->UnsubscribeByKey(this);
}

void ItemInformationController::OnCreate() {
  // Builds a click handler from a method of the events handler. The returned lambda copies `this`
  // and the method pointer, so it stays valid after `ask` is gone. Without an item, a click does
  // nothing.
  const auto ask = [this](void (IEventsHandler::*request)(ItemInformationController&, items::Item&)) {
    return [this, request] {
      if (_item) (_eventsHandler->*request)(*this, *_item);
    };
  };
  _rotateButton->OnClick().Add(this, ask(&IEventsHandler::RotateItem));
  _unloadCartridgesButton->OnClick().Add(this, ask(&IEventsHandler::UnloadCartridges));
  _splitButton->OnClick().Add(this, ask(&IEventsHandler::SplitItem));
  _closeButton->OnClick().Add(this, [this] { _eventsHandler->Close(*this); });
  _infoButton->OnClick().Add(this, [this] {
    if (!_item) return;
    kLog.Debug("Show item description by info button click");
    SetDescriptionState(true);
  });
  _backButton->OnClick().Add(this, [this] {
    // An opened description is a step of its own: the first click leaves it, and the next one goes
    // back in the history.
    if (!_isDescriptionState) return OnBackClick();
    kLog.Debug("Back to previous item information");
    SetDescriptionState(false);
  });
  _dragHandle->OnDragDelta().Add(this, [this](engine::Vec2 delta) {
    // Starts from the limited position on the screen, not from `_position`. If `_position.x` is
    // 900 but the panel is held at 540, a drag by -10 moves it to 530 at once, instead of first
    // using up the 360 units beyond the edge.
    _position = engine::RectTransform::Of(Object())->AnchoredPosition() + delta;
    Place();
  });
}

// --- Showing an item

void ItemInformationController::ShowInfo(items::Item& item, std::optional<items::ItemStatusId> additionalStatuses,
                                         bool infoOnly, bool doNotUpdateItemPrice,
                                         const engine::RectTransform& target) {
  const auto place = _itemActionListManager->IsEquippedItemOrInEquipment(&item);
  // Comes before SetState, so that the price is set when the views are filled.
  if (!doNotUpdateItemPrice) _priceManager->ConfigureSellPrice(item);
  const items::Item* shown = _history.empty() ? nullptr : _history.back().Item.get();
  // An item found at some depth in the shown container continues the history: a box opened from a
  // bag gives bag, box, and the back button leads to the bag. Otherwise the path starts anew with
  // this item.
  if (!shown || !shown->IsContainer() || !shown->Container()->FindItem(item.Id(), /*recursively=*/true))
    _history.clear();

  // Has to be read before SetState, which adds an entry.
  const bool isFirst = _history.empty();
  SetVisible(true);
  SetState({.Item = item.shared_from_this(),
            .Statuses = additionalStatuses.value_or(items::ItemStatusId::None),
            .OnlyInfo = infoOnly});
  _isFromScreen = place.has_value();
  // Later steps leave the panel where it is, also if the player has dragged it.
  if (!isFirst) return;
  // PlaceBeside and Place read the panel's size, so the layout has to take in the new content
  // first.
  engine::RebuildNow(*engine::RectTransform::Of(Object()));
  // The panel of an equipped weapon has a place of its own.
  if (place && place->TargetPosition && item.HasComponent<items::FirearmComponent>()) {
    _position = MiddleOf(*place->TargetPosition);
  } else {
    _position = PlaceBeside(target, place.has_value());
  }
  Place();
}

bool ItemInformationController::HasLostItem() const {
  // Items that were shown from elsewhere have no place to vanish from, so they are not reported as
  // lost.
  return _item && _isFromScreen && !_itemActionListManager->IsEquippedItemOrInEquipment(_item.get());
}

// Serves both new items and steps back. SetDescriptionState has to come last: it reads which
// modules, grid and buttons the fill methods have made visible, and counts the history entries for
// the back button.
void ItemInformationController::SetState(HistoryState state) {
  _item = state.Item;
  kLog.Debug("Show item information (ItemId={ItemId};ParentId={ParentId};ItemTemplateId={ItemTemplateId})", _item->Id(),
             _item->Parent() ? _item->Parent()->Id() : core::UniqueId::Empty, _item->TemplateId());
  _eventsHandler->SetItem(*this, *_item);
  _history.push_back(std::move(state));
  FillViews(_history.back());
  FillContainer(_history.back().OnlyInfo);
  SetDescriptionState(_eventsHandler->ShowDescriptionFirst(*_item));
}

// Runs again on each relevant change of the item. The grid is left to FillContainer, because
// filling it anew would also reset its scroll position.
void ItemInformationController::FillViews(const HistoryState& state) {
  FillActionButtons(state.OnlyInfo);
  _itemInformationView->InitializeFrom(*_item, state.Statuses);
  if (HasGrid(*_item) && !IsInspected(*_item)) ShowInspectionProgress();
  _modulesController->InitializeFrom(*_item, /*enableInteraction=*/!state.OnlyInfo,
                                     /*hasSlots=*/items::GetSlots(*_item) != nullptr,
                                     /*hideInSlotContainer=*/true);
  _attributesController->InitializeFrom(*_item);

  ItemView& picture = *_descriptionItemView;
  picture.InitializeFrom(_item.get(), /*setupSize=*/false, /*enableClickInteraction=*/false);
  // The description shows the item upright, however it lies in its container.
  picture.SetRotated(false);
  _photoStudioManager->SetItemIcon(_item.get(), picture, /*recursive=*/items::GetSlots(*_item) != nullptr);
}

void ItemInformationController::FillActionButtons(bool onlyInfo) const {
  const ItemActionListManager& actions = *_itemActionListManager;
  // Only an item that lies in something can be turned, hence the test for a parent.
  _rotateButton->SetVisible(!onlyInfo && _item->HasParent() && actions.CheckCanRotate(_item.get()));
  _unloadCartridgesButton->SetVisible(!onlyInfo && actions.CheckCanUnloadCartridges(_item.get()));
  _splitButton->SetVisible(!onlyInfo && actions.CheckCanBeSplitted(_item.get()));
}

void ItemInformationController::FillContainer(bool onlyInfo) const {
  // The handler is asked last, only for containers with a grid that have already been searched.
  const bool isShown = HasGrid(*_item) && IsInspected(*_item) && _eventsHandler->IsNeedShowContainerView(*this, *_item);
  _containerInformationView->SetVisible(isShown);
  if (!isShown) return;
  _itemsContainerController->InitializeFrom(*_item->Container(), *_itemSelectionController,
                                            {.AdditionalOnDropHandler = _additionalOnDropItemHandler,
                                             .SelfDropBanned = onlyInfo,
                                             .EnableInteraction = !onlyInfo});
  UpdateContainerSize();
}

void ItemInformationController::ShowInspectionProgress() const {
  InteractionProgressController& progress = *_inspectionProgress;
  const auto& operation = _item->GetComponent<items::BaseComponent>()->ParticipateInOperation();
  progress.SetVisible(operation.has_value());
  if (!operation) return;
  progress.InitializeFrom(_interactionDataRepository->GetDataOrDefault(items::InteractionId::InspectContainer));
  // The time left comes from the operation's end, so a panel opened midway continues the progress:
  // for an operation of 10 seconds that ends in 4, the bar starts with 4 seconds left.
  const engine::Duration left = operation->GetEndDateTime() - core::DateTimeUtils::UtcNow();
  progress.StartInteraction(operation->OperationDuration, static_cast<float>(left.Seconds()));
}

// Makes the container view as large as its grid, up to the largest size. Larger grids scroll.
void ItemInformationController::UpdateContainerSize() const {
  const SplittedItemsContainerView& grid = _itemsContainerController->View();
  const engine::Vec2 size = grid.VisualGridSize();
  // The height of the largest grid shown without scrolling. If it is 360, a grid of 600 gets 360
  // plus padding and scrolls, while a grid of 300 gets 300 plus padding and does not. The width is
  // not limited here.
  const float maxHeight = grid.CalculateGridSizeFor(_maxContainerViewSize.Width, _maxContainerViewSize.Height).y;
  const engine::LayoutPadding& padding = _containerContentGroup->Padding();
  engine::LayoutElement& element = *_containerScrollElement;
  element.SetPreferred(engine::Axis::X, size.x);
  element.SetPreferred(engine::Axis::Y, std::min(size.y, maxHeight) + padding.Sum(engine::Axis::Y));
  ScrollViewAutoScrollTo& scroll = *_containerScroll;
  scroll.Find<engine::ScrollView>()->SetScrolls(engine::Axis::Y, size.y > maxHeight);
  scroll.ResetScroll();
}

void ItemInformationController::SetDescriptionState(bool descriptionState) {
  // Stores only the requested state. `isDescribed` below can be true without it, and then the back
  // button does not appear merely because of the description.
  _isDescriptionState = descriptionState;
  const bool isInspected = IsInspected(*_item);
  const bool hasAttributes = _attributesController->HasAttributes();
  const bool hasMain = isInspected && (_containerInformationView->IsVisible() || _modulesController->IsVisible());
  // Items without content, modules and attributes show their description at once.
  const bool isDescribed = descriptionState || (isInspected && !hasMain && !hasAttributes);

  _mainInformationRoot->SetActive(hasMain && !descriptionState);
  _attributesController->SetVisible(hasAttributes && !descriptionState);
  _descriptionRoot->SetActive(isDescribed);
  _inspectionRoot->SetActive(!isInspected);
  _infoButton->SetVisible(!isDescribed);
  _backButton->SetVisible(descriptionState || _history.size() > 1);
  // Reads the info button's new visibility, so this has to follow the lines above. The row
  // disappears when its last button does.
  const bool hasButtons =
      std::ranges::any_of(std::array{_infoButton, _rotateButton, _unloadCartridgesButton, _splitButton},
                          [](const auto& button) { return button->IsVisible(); });
  _actionButtonsRoot->SetActive(hasButtons && isInspected);
}

void ItemInformationController::OnBackClick() {
  kLog.Debug("Back to previous item information");
  if (_history.empty())
    return kLog.Error("Calling OnBackClickInternal with empty stack (StackTrace={StackTract})",
                      engine::CurrentStackText());
  _history.pop_back();
  // The history is already empty when the handler is told to close the panel.
  if (_history.empty()) return _eventsHandler->Close(*this);
  _eventsHandler->Back(*this);
  // SetState adds its entry again, so the previous one is taken out first: from bag, box, the box
  // is dropped, the bag is moved out, and SetState makes the history just the bag. The local copy
  // is needed because pop_back destroys the entry.
  HistoryState previous = std::move(_history.back());
  _history.pop_back();
  SetState(std::move(previous));
}

// --- Changes

void ItemInformationController::OnAfterOpen() {
  _isSubscribed = true;
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnItemChanged(eventArgs.ContainerItemId); }, this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const auto& eventArgs) { OnItemChanged(eventArgs.ItemId); }, this);
}

void ItemInformationController::OnAfterClose() {
  // Unsubscribes first, so that no event reaches the panel while its item and history are being
  // cleared.
  Shutdown();
  if (_item) kLog.Debug("Close item information (ItemId={ItemId})", _item->Id());
  _itemsContainerController->Clear();
  // Releases the shared references, so that a closed panel does not keep items alive.
  _item = nullptr;
  _history.clear();
}

void ItemInformationController::OnItemChanged(const core::UniqueId& itemId) {
  if (!_item) return;
  // Changes at every depth inside the shown container matter too; events about other items are
  // ignored.
  if (itemId != _item->Id() && !(_item->IsContainer() && _item->Container()->FindItem(itemId, /*recursively=*/true)))
    return;
  // Items with a CommodityComponent keep the price they have.
  if (!_item->HasComponent<items::CommodityComponent>()) _priceManager->ConfigureSellPrice(*_item);
  const bool wasShown = _containerInformationView->IsVisible();
  FillViews(_history.back());
  // The grid follows its container by itself, once it has been searched.
  if (!wasShown) FillContainer(_history.back().OnlyInfo);
  // Passes the current state again, so a player who is reading the description stays there while
  // buttons and sections are updated.
  SetDescriptionState(_isDescriptionState);
}

// --- Position in the space of the panel's parent. The panel hangs on the middle of its upper edge.

engine::Vec2 ItemInformationController::MiddleOf(const engine::RectTransform& rect) const {
  const engine::Rect area = rect.LocalRect();
  // Goes through world space, because the rectangle may have a different parent than the panel.
  const engine::Vec3 middle = rect.ToWorld({area.x + area.width / 2, area.y + area.height / 2, 0});
  const engine::Vec3 local = engine::RectTransform::Of(Object())->ParentRect()->ToLocal(middle);
  return {local.x, local.y};
}

// The largest x at which the panel's right edge keeps its spacing, measured from the parent's
// middle. With a parent 1920 wide, a panel of 600 and a spacing of 120, it is 540: the right edge
// is then at 840, which is 120 short of 960.
float ItemInformationController::MaxX() const {
  const engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  return (rect.ParentRect()->Size().x - rect.Size().x) / 2 - _spacingRight;
}

engine::Vec2 ItemInformationController::PlaceBeside(const engine::RectTransform& target, bool isEquipped) const {
  engine::Vec2 place = MiddleOf(target);
  // The distance between the two middles when the edges touch: 350 for a cell of 100 and a panel
  // of 600.
  const float half = (target.Size().x + engine::RectTransform::Of(Object())->Size().x) / 2;
  bool isLeft = _preferLeftAlignment;
  if (isEquipped) {
    // Bags open to the right, but at the right edge their content would hide them.
    const float covered = place.x + half - MaxX();
    // `covered` is how far Place would push the panel back over the target. With MaxX at 540 and
    // `half` at 350, a bag at x 300 gives 110, more than half its width of 100, so the panel goes
    // left; at x 220 it gives 30, and the panel stays right.
    isLeft = _item->IsContainer() ? covered > target.Size().x / 2 : isLeft;
  } else {
    // A preference for the left is given up only for a target in the left half, and only if the
    // right side has room.
    if (isLeft && place.x < 0) isLeft = place.x + half + _offsetPosition > MaxX();
    // The gap is one offset on the left and two on the right. With an offset of 50, a cell of 100
    // at x 200 puts a panel of 600 at 200 - 50 - 350 = -200, so its right edge is at 100, 50
    // before the cell. Equipped items get no gap.
    place.x += isLeft ? -_offsetPosition : 2 * _offsetPosition;
  }
  // The groups lean towards the target: a panel to its left aligns their children to the right.
  for (const auto& group : _alignedGroups)
    group->SetChildAlignment(isLeft ? engine::Alignment::UpperRight : engine::Alignment::UpperLeft);
  // The panel's upper edge ends up one offset above the target's upper edge.
  return {place.x + (isLeft ? -half : half), place.y + _offsetPosition + target.Size().y / 2};
}

// Leaves `_position` unchanged, so a panel that was pushed in returns to its wanted place when the
// area grows again.
void ItemInformationController::Place() const {
  if (!_item) return;
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::Vec2 area = rect.ParentRect()->Size(), size = rect.Size();
  // The lowest y still has to fit the whole panel below it: for a parent 1080 high, a panel of 700
  // and a spacing of 30, it is 190, which puts the lower edge at -510.
  const float minX = (size.x - area.x) / 2 + _spacingLeft, minY = size.y - area.y / 2 + _spacingBottom;
  // The upper limits are applied last and win if the panel is larger than the area, so its top and
  // right edges stay in view. std::clamp would not allow limits that cross.
  rect.SetAnchoredPosition(
      {std::min(std::max(_position.x, minX), MaxX()), std::min(std::max(_position.y, minY), area.y / 2 - _spacingTop)});
}

}  // namespace ui
