/*
 * Shows the cart: a grid with a cell for each added stack, the total price on the confirm button,
 * the balance and the state of the shop. It makes no decisions about trading; taps, drops and
 * buttons are passed on to the callbacks and handlers in the options. AddItem finds a free cell,
 * resizes the grid and records the new view in _itemViews, and Remove takes the record out and
 * returns what was in it. InitializeFrom and Clear both bring the cart back to its empty state.
 */
#include "ui/shops/ShopCartView.h"

#include <algorithm>
#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/locale/Variables.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "items/components/StackableComponent.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/GenericSwitcherType.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;

void ShopCartView::Describe(engine::TypeBuilder<ShopCartView>& t) {
  using Self = ShopCartView;
  t.Base<BaseView>().Implements<IDropItemHandler, IHighlightingHandler, engine::IPointerHandler, engine::IInjectable>();
  t.Field("_containerWidth", &Self::_containerWidth);
  t.Field("_balanceAnimationTime", &Self::_balanceAnimationTime);
  t.Field("_itemsContainerView", &Self::_itemsContainerView);
  t.Field("_backgroundText", &Self::_backgroundText);
  t.Field("_balanceLabel", &Self::_balanceLabel);
  t.Field("_confirmButton", &Self::_confirmButton);
  t.Field("_clearButton", &Self::_clearButton);
  t.Field("_clearTitle", &Self::_clearTitle);
  t.Field("_unlockRequirementLocalizeStringEvent", &Self::_unlockRequirementLocalizeStringEvent);
  t.Field("_viewSwitcher", &Self::_viewSwitcher);
  t.Field("_outlineHighlighting", &Self::_outlineHighlighting);
  t.Field("_overlayHighlighting", &Self::_overlayHighlighting);
  t.Field("_enoughBalanceStyleConfig", &Self::_enoughBalanceStyleConfig);
  t.Field("_shopStatusSwitcher", &Self::_shopStatusSwitcher);
  t.Method("OnClickLockInformation", &Self::OnClickLockInformation);
}

void ShopCartView::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager);
  scope.Get<IItemHighlightingManager>().RegisterHandler(*this, Object());
}

void ShopCartView::OnCreate() {
  const auto call = [](const std::function<void()>& callback) {
    if (callback) callback();
  };
  // The callback is read from the options at each click, so a later InitializeFrom can replace it
  // without registering the button again. An empty callback is ignored.
  _confirmButton->OnClick().Add(this, [this, call] { call(_options.ConfirmCallback); });
  _clearButton->OnClick().Add(this, [this, call] { call(_options.ClearCallback); });
  _clearButton->SetName(_clearTitle);
}

void ShopCartView::OnClickLockInformation() {
  // Does nothing without a requirement, so a tap on the lock then has no effect.
  if (_unlockRequirementText && _options.EventsHandler)
    _options.EventsHandler->ShowLockInformation(*_unlockRequirementText);
}

void ShopCartView::InitializeFrom(Options options) {
  // Has to be stored before Clear, which builds the button's text from the options.
  _options = std::move(options);
  ItemsContainerView& grid = *_itemsContainerView;
  grid.EventHandler = this;
  grid.OverrideHighlightingHandler = this;
  _backgroundText->SetString(_options.BackgroundText);
  Clear();
}

void ShopCartView::Clear() {
  SetEnoughBalance(true);
  SetTotalCount(battle::CurrencyTypeUtils::FormatCurrency(0));
  // The calculator has to be reset before ResizeGrid, which takes the grid's height from it.
  _containerSizeCalculator.InitializeFrom(_containerWidth);
  _itemViews.clear();
  _itemsContainerView->ClearItemViews();
  ResizeGrid();
  // Reads _itemViews, so it has to follow the emptying of that list.
  UpdateState();
  // Emptying the cart also ends the busy state of its buttons, which the controller's trade relies
  // on.
  SetBusyIndicator(false);
}

// --- Items

bool ShopCartView::AddItem(items::Item& item, int32_t count, const items::PriceDto& price) {
  // Reserves a place in the calculator. Without one the method returns before anything in the view
  // has changed, and the caller can drop the item.
  const items::Cell cell = _containerSizeCalculator.AddItem(item, true);
  if (cell == items::Cell::None) return false;
  // The reserved cell may lie below the present grid, so the grid has to grow before the view is
  // placed.
  ResizeGrid();
  ItemsContainerView& grid = *_itemsContainerView;
  ItemView& itemView = grid.AddItemView();
  // The cell and the count are kept because Remove needs them: the one to free the place, the
  // other to tell the controller how many units left the cart.
  _itemViews.push_back({&itemView, {item.shared_from_this(), count, cell}});
  itemView.InitializeFrom(&item, true, false);
  itemView.SetRotated(item.IsRotated());
  if (item.HasComponent<items::StackableComponent>()) itemView.SetQuantity(count, false);
  itemView.SetPrice(battle::CurrencyTypeUtils::GetAsString(price));
  itemView.SetShoppingHighlighting(Highlighting::Normal);
  itemView.SetGoodsQuantityVisible(false);
  _photoStudioManager->SetItemIcon(&item, itemView, true);
  itemView.EventsHandler = _options.ItemViewEventsHandler;
  itemView.ClickEventsHandler = _options.ItemViewClickEventsHandler;
  grid.SetItemViewPosition(itemView, cell);
  itemView.SetVisible(true);
  itemView.PlayDropSound();
  UpdateState();
  return true;
}

ShopCartView::ItemInCart ShopCartView::Remove(ItemView& itemView) {
  // Matches the view itself and not its item, since an item that is split into several stacks has
  // a view for each. An unknown view gives an empty result.
  const auto entry = std::ranges::find(_itemViews, &itemView, &Entry::View);
  if (entry == _itemViews.end()) return {};
  // Moved out before the erase, which destroys the entry.
  ItemInCart removed = std::move(entry->Item);
  _itemViews.erase(entry);
  // Has to run before the view is given back to the grid, as its size is read here. The grid isn't
  // resized on removal; that waits for the next AddItem or Clear.
  _containerSizeCalculator.RemoveItem(removed.Cell, itemView.Size());  // the item itself may have been turned
  _itemsContainerView->RemoveItemView(itemView);
  UpdateState();
  return removed;
}

void ShopCartView::ResizeGrid() {
  ItemsContainerView& grid = *_itemsContainerView;
  // Sets up the grid again only if its size has changed. The size of its rectangle is set in any
  // case.
  if (grid.ContainerHeight() != _containerSizeCalculator.Height() || grid.ContainerWidth() != _containerWidth)
    grid.Initialize(_containerWidth, _containerSizeCalculator.Height(), [](const core::UniqueId&) { return true; });
  engine::RectTransform::Of(grid.Object())->SetSizeDelta(grid.VisualGridSize());
}

void ShopCartView::UpdateState() {
  _viewSwitcher.SetState(!_itemViews.empty());
}

// --- Texts and looks

void ShopCartView::SetTotalCount(std::string price) {
  engine::LocalizedString text = _options.TotalPriceText;
  // In spite of its name, the variable receives the formatted price and not a number of items.
  text.Variables().Set("count", std::make_shared<engine::StringVariable>(std::move(price)));
  _confirmButton->SetName(text);
}

void ShopCartView::SetBalance(std::string balance) {
  _balanceAnimation.Show(*_balanceLabel, std::move(balance), _balanceAnimationTime);
}

void ShopCartView::SetShopStatus(meta::ShopStatus status,
                                 const std::optional<engine::LocalizedString>& unlockRequirement) {
  _shopStatusSwitcher.SetState(status);
  // Kept for OnClickLockInformation. A status without a requirement clears it, so an old reason
  // can't be shown later.
  _unlockRequirementText = unlockRequirement;
  if (unlockRequirement) _unlockRequirementLocalizeStringEvent->SetString(*unlockRequirement);
}

void ShopCartView::SetBusyIndicator(bool busy) const {
  _confirmButton->SetOperationInProgress(busy);
  _clearButton->SetOperationInProgress(busy);
}

// --- Taps and drops

void ShopCartView::OnPointer(engine::PointerKind kind, engine::PointerEvent& e) {
  // A click that ends a drag isn't taken for a tap on the cart.
  if (kind == engine::Pointer::Click && !e.isDragging) OnClickInContainer(e);
}

void ShopCartView::OnClickInContainer(engine::PointerEvent& e) {
  if (_options.EventsHandler) _options.EventsHandler->OnClick(e);
}

void ShopCartView::OnDropItem(engine::PointerEvent&, items::Item& item) {
  if (_options.EventsHandler) _options.EventsHandler->OnDropItem(item);
}

void ShopCartView::DisableOverlayHighlighters() {
  _overlayHighlighting->SetHighlighting(Highlighting::Normal);
}

// Lights up for whatever item is dragged, without looking at it. Whether the cart takes the item
// is decided only when it is dropped.
void ShopCartView::UpdateOverlayHighlighters(const engine::PointerEvent&, items::Item&) {
  _overlayHighlighting->SetHighlighting(Highlighting::Available);
}

void ShopCartView::DisableOutlineHighlighters() {
  _outlineHighlighting->SetHighlighting(Highlighting::Normal);
}

// Like the overlay, the outline doesn't depend on the item.
void ShopCartView::UpdateOutlineHighlighters(items::Item&) {
  _outlineHighlighting->SetHighlighting(Highlighting::Available);
}

}  // namespace ui
