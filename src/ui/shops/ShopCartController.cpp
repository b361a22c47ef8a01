/*
 * Runs the cart of a shop: checks items that are dropped or tapped into it, counts them, sums up
 * their price and hands them to the owner's rules for the trade. An added item goes through
 * OnDropItem, perhaps a question for the amount, and AddItem; a removed one goes through
 * RemoveItem. Both keep three records in step: _items with the units for each item, the view with
 * a cell for each stack, and _shopCartItems with the copies. The total price and the marks in the
 * grid are derived from _items, so they are updated after it. InitializeFrom has to come after
 * InjectFrom, since it uses the injected managers.
 */
#include "ui/shops/ShopCartController.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/events/EventManager.h"
#include "engine/locale/Variables.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/events/ItemEvents.h"
#include "items/resources/ShoppingUtils.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/UiManager.h"

namespace ui {

using battle::CurrencyTypeUtils::GetAsString;
using meta::ShopStatus;
using Highlighting = HighlightingView::Highlighting;

void ShopCartController::Describe(engine::TypeBuilder<ShopCartController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ShopCartController::_view);
}

void ShopCartController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _uiItemsManager, _questGuidelineManager, _itemMessageBoxController, _draggableItemController,
            _eventManager);
}

void ShopCartController::InitializeFrom(Texts texts, Rules rules, IItemSelectionController& selection,
                                        items::ItemPtr shopCartItem) {
  _texts = std::move(texts);
  _rules = std::move(rules);
  _itemSelection = &selection;
  _shopCartItems.InitializeFrom(std::move(shopCartItem), *_uiItemsManager, *_eventManager);
  View().InitializeFrom({.BackgroundText = _texts.Background,
                         .TotalPriceText = _texts.TotalMoneyTitle,
                         .ClearCallback = [this] { OnClickClear(); },
                         .ConfirmCallback = [this] { OnClickConfirm(); },
                         .ItemViewEventsHandler = this,
                         .ItemViewClickEventsHandler = this,
                         .EventsHandler = this});
  // Needs the rules, texts and view set above: it takes the marks off items left from an earlier
  // use and resets the total price.
  Clear();
  // Removes the subscription of an earlier InitializeFrom, so that a repeated call doesn't leave
  // two handlers.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& changed) {
        // Changes that arrive while the cart is hidden are ignored here; SetVisible catches up on
        // them.
        if (IsVisible() && changed.ContainerItemId == _rules.RootContainerId()) UpdateDim();
      },
      this);
}

void ShopCartController::Shutdown() {
  // The selection doubles as the sign that the cart is in use, so a second call, or one without
  // InitializeFrom, does nothing.
  if (!_itemSelection) return;
  _eventManager->UnsubscribeByKey(this);
  _shopCartItems.Clear();
  _itemSelection = nullptr;
}

void ShopCartController::SetVisible(bool value) {
  if (value) UpdateDim();
  AbstractController::SetVisible(value);
}

void ShopCartController::SetConfirmationGuided(bool guided) {
  _texts.Confirm.GuideConfirmButton = guided;
  _texts.Confirm.ShowCancelButton = !guided;
}

void ShopCartController::SetBalance(const items::PriceDto& balance) {
  _balance = balance;
  // CanDecreaseBalance reads _balance, so the new value has to be stored before the view is told.
  View().SetBalance(GetAsString(balance));
  View().SetEnoughBalance(CanDecreaseBalance());
}

void ShopCartController::SetShopStatus(ShopStatus status,
                                       const std::optional<engine::LocalizedString>& unlockRequirement) {
  Clear();
  _shopStatus = status;
  _unlockRequirements = unlockRequirement;
  View().SetShopStatus(status, unlockRequirement);
}

void ShopCartController::Clear() {
  // _items is emptied before the loop starts, so anything that asks for the cart's content
  // meanwhile finds it empty.
  for (const auto& [itemId, entry] : std::exchange(_items, {}))
    if (ItemView* itemView = _rules.ItemViewProvider(itemId))
      itemView->SetShoppingHighlighting(Highlighting::Available);
  View().Clear();
  _shopCartItems.Clear();
  // Has to follow the view's Clear, which marks the balance as sufficient without comparing it
  // with a price.
  UpdateTotalPrice();
}

// --- Adding items

void ShopCartController::OnClick(engine::PointerEvent&) {
  TryDropHeldItem();
}

bool ShopCartController::TryDropHeldItem() {
  items::Item* held = _itemSelection->InteractionItem();
  if (!held) return false;
  // Keeps the item alive until OnDropItem is done, even if StopInteraction drops the selection's
  // own reference to it.
  const items::ItemPtr item = held->shared_from_this();
  _itemSelection->StopInteraction();
  OnDropItem(*item);
  return true;
}

void ShopCartController::ShowLockInformation(const engine::LocalizedString& requirement) {
  _uiManager->ShowMessageBox(requirement);
}

// Goes through the conditions for an item and ends at the first that fails. A stackable item with
// more than one unit left, or with no limit, leads to a question for the amount; any other is
// added as one unit at once.
void ShopCartController::OnDropItem(items::Item& item) {
  if (!_questGuidelineManager->IsCorrectGuidelineItemInteraction(item, true)) return;
  // Only explains the lock; the next line is what stops the drop, and it does so for each status
  // but Opened, with or without a requirement.
  if (_shopStatus == ShopStatus::Locked && _unlockRequirements) ShowLockInformation(*_unlockRequirements);
  if (_shopStatus != ShopStatus::Opened) return;
  if (!item.Parent() || item.Parent()->Id() != _rules.RootContainerId()) return;

  std::optional<battle::MessageBoxConfiguration> message;
  const bool isAllowed = _rules.ValidateDrop(item, message);
  // A message doesn't mean a refusal: the rules may allow the item and still have something to
  // say.
  if (message) _uiManager->ShowMessageBox(*message, {});
  if (!isAllowed) return;

  const auto* commodity = item.GetComponent<items::CommodityComponent>();
  if (!commodity || !commodity->IsAvailable()) return _uiManager->ShowMessageBox(_texts.ItemWithoutCommodity);
  const Entry* entry = _items.Find(item.Id());
  const bool isLimited = commodity->Count > 0;
  // With 10 units on offer and 4 in the cart, 6 remain. An unlimited commodity has a negative
  // count, which is kept as it is and so passes neither for 0 nor for 1.
  const int32_t remaining = commodity->Count - (entry && isLimited ? entry->Count : 0);
  if (remaining == 0) return _uiManager->ShowMessageBox(_texts.ItemWithoutAvailableQuantity);
  if (!item.HasComponent<items::StackableComponent>() || remaining == 1) return AddItem(item, 1);

  using namespace items::ShoppingUtils;
  // The money that would be left after paying for the present cart: a balance of 500 and a total
  // of 120 give 380.
  const items::PriceDto left = IncreaseCurrencies(_balance, Multiply(_totalPrice, -1));
  _itemMessageBoxController->InitializeFrom(ItemMessageBoxController::Purpose::AddToCart, item, remaining,
                                            GetAsString(left),
                                            [self = engine::Ref(this), item = item.shared_from_this()](int32_t count) {
                                              if (self) self->AddItems(*item, count);
                                            });
  _itemMessageBoxController->SetVisible(true);
}

// Adds as many full stacks as `count` gives, then the rest.
void ShopCartController::AddItems(items::Item& item, int32_t count) {
  // The item must be stackable, as the component isn't tested here. A capacity below 1 is raised
  // to 1, or the loop below would never end. With a capacity of 100, a count of 250 is added as
  // 100, 100 and 50.
  const int32_t capacity = std::max(item.GetComponent<items::StackableComponent>()->StackCapacity(), 1);
  for (; count > 0; count -= capacity) AddItem(item, std::min(count, capacity));
}

void ShopCartController::AddItem(items::Item& item, int32_t count) {
  const auto* commodity = item.GetComponent<items::CommodityComponent>();
  if (!commodity) return;  // the item is no longer on offer
  const Entry* known = _items.Find(item.Id());
  const int32_t inCart = known ? known->Count : 0;
  // Checks the limit again, because the cart or the offer may have changed since the amount was
  // asked for. With 10 on offer and 8 in the cart, a count of 5 becomes 2.
  if (commodity->Count >= 0) count = std::min(count, commodity->Count - inCart);
  if (count < 1) return;
  // The view is asked first since it may have no room for the item. Then nothing has been recorded
  // yet and nothing needs to be undone.
  if (!View().AddItem(item, count, items::ShoppingUtils::Multiply(commodity->Price, count))) return;
  // Overwrites limit and price with the current ones, so units that were added earlier are also
  // counted at the latest price.
  _items.Set(item.Id(), {inCart + count, commodity->Count, commodity->Price});
  UpdateTotalPrice();
  TryUpdateDimItemViewInContainer(_rules.ItemViewProvider(item.Id()));
  _shopCartItems.Add(item, count);
}

// --- Removing items

void ShopCartController::OnItemClick(engine::PointerEvent&, ItemView& itemView, bool, bool& playSound) {
  playSound = false;
  // A tap on an item in the cart has two meanings: with an item held by the selection it adds that
  // one, otherwise it removes the tapped one.
  if (!TryDropHeldItem()) RemoveItem(itemView);
}

void ShopCartController::OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) {
  _draggableItemController->OnItemBeginDrag(e, itemView, highlighting);
}

void ShopCartController::OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) {
  _draggableItemController->OnItemDrag(e, itemView, highlighting);
}

// Removes an item that was dropped anywhere but on the cart.
void ShopCartController::OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) {
  _draggableItemController->HandleEndDrag();
  const std::vector<engine::SceneObject*> hits = engine::HitAll(e.position);
  // Only the first hit counts: if something else lies over the cart at that point, the item is
  // removed.
  if (hits.empty() || hits.front()->FindAbove<ShopCartView>() != &View()) RemoveItem(itemView);
}

void ShopCartController::OnDisabled(ItemView& itemView) {
  _draggableItemController->OnDisabled(itemView);
}

void ShopCartController::RemoveItem(ItemView& itemView) {
  if (_questGuidelineManager->IsFollowingGuidelineRequired(*this)) return;
  itemView.PlayDropSound();
  const ShopCartView::ItemInCart removed = View().Remove(itemView);
  if (!removed.Item) return;
  // A reference into the item, which stays valid because `removed` holds the item to the end of
  // the method.
  const core::UniqueId& itemId = removed.Item->Id();
  Entry* entry = _items.Find(itemId);
  if (!entry) return;
  entry->Count -= removed.Count;
  if (entry->Count <= 0) _items.Erase(itemId);
  UpdateTotalPrice();
  // Must follow the change of _items. If the last units are gone, no entry is found and the cell
  // becomes available again.
  TryUpdateDimItemViewInContainer(_rules.ItemViewProvider(itemId));
  // The copy is searched by template and amount, which works because AddItem gave the view and the
  // copies the same count.
  _shopCartItems.Remove(removed.Item->TemplateId(), removed.Count);
}

// --- Total price

void ShopCartController::UpdateTotalPrice() {
  std::vector<items::PriceDto> prices;
  for (const auto& [itemId, entry] : _items) prices.push_back(items::ShoppingUtils::Multiply(entry.Price, entry.Count));
  _totalPrice = items::ShoppingUtils::SumPrices(prices);
  // An empty cart has no prices to make a text from, so a plain zero is shown.
  View().SetTotalCount(HasItems() ? GetAsString(_totalPrice) : battle::CurrencyTypeUtils::FormatCurrency(0));
  View().SetEnoughBalance(CanDecreaseBalance());
}

bool ShopCartController::CanDecreaseBalance() const {
  const items::ShoppingUtils::Amounts balance = items::ShoppingUtils::ToDictionary(_balance);
  // Each currency has to suffice by itself, and one that the balance lacks counts as 0. An empty
  // cart has no prices and therefore passes.
  return std::ranges::all_of(_totalPrice.Items, [&](const auto& price) {
    const int32_t* amount = balance.Find(price.ItemTemplateId);
    return (amount ? *amount : 0) >= price.Count;
  });
}

// --- Buttons

void ShopCartController::OnClickConfirm() {
  if (!CanDecreaseBalance()) return _uiManager->ShowMessageBox(_texts.CantDecreaseBalance);
  if (_texts.Confirm.IsEmpty()) return Continue();
  battle::MessageBoxConfiguration message = _texts.Confirm;
  message.Message.Variables().Set("money-count", std::make_shared<engine::StringVariable>(GetAsString(_totalPrice)));
  _uiManager->ShowMessageBox(
      message,
      [self = engine::Ref(this)] {
        if (self) self->Continue();
      },
      message.ShowCancelButton);
}

void ShopCartController::Continue() {
  Items counts;
  for (const auto& [itemId, entry] : _items) counts.Add(itemId, entry.Count);
  // Has to come before Confirm. If the owner empties the cart within that call, Clear ends the
  // busy state; set afterwards, it would stay on.
  SetBusyIndicator(true);
  _rules.Confirm(counts);
}

void ShopCartController::OnClickClear() {
  if (!_questGuidelineManager->IsFollowingGuidelineRequired(*this)) Clear();
}

// --- Dimmed items in the grid

bool ShopCartController::TryUpdateDimItemViewInContainer(ItemView* itemView) const {
  if (!itemView) return false;
  const Entry* entry = _items.Find(itemView->ItemId());
  // A limit below 1 never counts as used up here. With 10 on offer, 4 in the cart give Action and
  // 10 give NotAvailable.
  const bool hasMore = entry && (entry->Available < 1 || entry->Count < entry->Available);
  itemView->SetShoppingHighlighting(!entry    ? Highlighting::Available
                                    : hasMore ? Highlighting::Action
                                              : Highlighting::NotAvailable);
  return entry != nullptr;
}

void ShopCartController::UpdateDim() const {
  for (const auto& [itemId, entry] : _items) TryUpdateDimItemViewInContainer(_rules.ItemViewProvider(itemId));
}

}  // namespace ui
