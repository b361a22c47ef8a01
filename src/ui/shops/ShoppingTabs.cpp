/*
 * Runs the two trading tabs of a shop: a shared base connects a grid of items with a cart, and the
 * buying and selling classes supply the rules and the request. InitializeFrom comes first, as it
 * stores the selection controller that the grid, SetVisible and the trade use; Shutdown undoes it.
 * A confirmed cart goes through ShopOperation to MakeOperation and then to the operations
 * processor. After a success the cart is emptied and the grid updated. Quest guidelines run beside
 * this and remember one cell to scroll to.
 */
#include "ui/shops/ShoppingTabs.h"

#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/filters/ItemStateFilters.h"
#include "items/model/IItemsManager.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/SellOperation.h"
#include "meta/shops/ShopEvents.h"
#include "ui/framework/layout/ScrollViewAutoScrollTo.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/screens/ScreenOperation.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ErrorCodes;
using Highlighting = HighlightingView::Highlighting;

void AbstractShoppingTabController::Describe(engine::TypeBuilder<AbstractShoppingTabController>& t) {
  using Self = AbstractShoppingTabController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_shopCartController", &Self::_shopCartController);
  t.Field("_itemsContainerController", &Self::_itemsContainerController);
  t.Field("_accountBalance", &Self::_accountBalance);
  t.Field("_itemsContainerTemplateId", &Self::_itemsContainerTemplateId);
  t.Field("_autoScrollToItemViewDelay", &Self::_autoScrollToItemViewDelay);
  t.Field("_confirmOperationUiElementId", &Self::_confirmOperationUiElementId);
  t.Field("_operationQuestionMessage", &Self::_operationQuestionMessage);
  t.Field("_itemWithoutAvailableQuantityMessage", &Self::_itemWithoutAvailableQuantityMessage);
  t.Field("_cantDecreaseBalanceMessage", &Self::_cantDecreaseBalanceMessage);
  t.Field("_itemWithoutCommodityMessage", &Self::_itemWithoutCommodityMessage);
  t.Field("_shopCartBackgroundText", &Self::_shopCartBackgroundText);
  t.Field("_totalMoneyText", &Self::_totalMoneyText);
}

void AbstractShoppingTabController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_uiManager, _itemsOperationProcessor, _itemsManager, _questGuidelineManager, _eventManager);
}

void AbstractShoppingTabController::InitializeFrom(ItemSelectionController& itemSelectionController,
                                                   ItemActionListController& itemActionList) {
  _itemSelectionController = &itemSelectionController;
  _itemActionList = &itemActionList;
  const auto templateId = core::UniqueId::Parse(_itemsContainerTemplateId);
  // A template id that can't be parsed leaves the cart without an item. Otherwise the item exists
  // in the manager until Shutdown erases it.
  _shopCartItem = templateId ? _itemsManager->Create(*templateId) : nullptr;
  Cart().InitializeFrom(
      {.Background = _shopCartBackgroundText,
       .TotalMoneyTitle = _totalMoneyText,
       .Confirm = _operationQuestionMessage,
       .ItemWithoutAvailableQuantity = _itemWithoutAvailableQuantityMessage,
       .CantDecreaseBalance = _cantDecreaseBalanceMessage,
       .ItemWithoutCommodity = _itemWithoutCommodityMessage},
      {.RootContainerId =
           [this] {
             // Looked up at each call and not captured, because the grid may be given another
             // container later. Without a container the cart gets the empty id.
             const items::IItemsContainer* container = ItemsContainer();
             return container ? container->OwnerId() : core::UniqueId::Empty;
           },
       .ItemViewProvider = [this](const core::UniqueId& itemId) { return Grid().FindItemView(itemId); },
       .ValidateDrop = [this](const items::Item& item, auto& message) { return ValidateDrop(item, message); },
       .Confirm = [this](const ShopCartController::Items& items) { ShopOperation(items); }},
      itemSelectionController, _shopCartItem);
}

// Does nothing before InitializeFrom or on a second call, since a null selection controller marks
// the tab as uninitialized.
void AbstractShoppingTabController::Shutdown() {
  if (!_itemSelectionController) return;
  Cart().Shutdown();
  // The cart is shut down first, as it was given this item to work with.
  if (_shopCartItem) _itemsManager->Erase(_shopCartItem->Id());
  _shopCartItem = nullptr;
  Grid().Shutdown();
  _itemSelectionController = nullptr;
}

void AbstractShoppingTabController::SetVisible(bool value) {
  // Before InitializeFrom and after Shutdown there is no cart or selection to manage, so just the
  // visibility changes.
  if (!_itemSelectionController) return AbstractController::SetVisible(value);
  Cart().Clear();
  Cart().SetVisible(value);
  if (value) {
    _itemSelectionController->InitializeFrom(
        [this](const core::UniqueId& itemId) { return _itemsManager->Find(itemId); }, _itemActionList,
        {.EnableClickInteraction = EnableClickInteraction(),
         .DoNotUpdateItemPrice = true,
         .AdditionalOnDropHandler = [this](items::Item& droppedItem, items::Item& target, const auto& defaultHandler) {
           return AdditionalOnDropHandler(droppedItem, target, defaultHandler);
         }});
  } else {
    _itemSelectionController->ResetSelection();
  }
  // Has to precede SetVisibleItemsContainer, which shows the grid only if IsVisible() is already
  // true. In the reverse order an opening tab would leave its grid hidden.
  AbstractController::SetVisible(value);
  SetVisibleItemsContainer(value);
  ScrollToGuidedItem();
}

// --- The grid

void AbstractShoppingTabController::InitializeItemsContainerController(items::IItemsContainer& itemsContainer,
                                                                       const GridOptions& options) {
  SetVisibleItemsContainer(true);
  // Needs InitializeFrom to have run, as the selection controller is dereferenced. Naming this as
  // the highlighting provider routes the grid's questions to the three highlighting methods below,
  // two of which ask the grid's own provider in turn.
  Grid().InitializeFrom(itemsContainer, *_itemSelectionController,
                        {.Grid = {.AdditionalOnDropHandler =
                                      [this](items::IItemsContainer& container, const core::UniqueId& itemId,
                                             items::Cell cell, bool, const auto& defaultHandler) {
                                        return AdditionalOnDropHandler(container, itemId, cell, defaultHandler);
                                      },
                                  .ItemViewModifier = [this](ItemView& itemView) { ItemViewModifier(itemView); },
                                  .SelfDropBanned = options.SelfDropBanned,
                                  .EnableInteraction = options.EnableHighlighting,
                                  .ClampContainerGridByItemHeight = options.ClampContainerGridByItemHeight,
                                  .OverrideHighlightingDataProvider = this}});
}

void AbstractShoppingTabController::UpdateItemsContainerController() const {
  if (Grid().IsVisible()) Grid().ForceUpdate();
}

// Combines the request with the tab's own visibility: true on a hidden tab still means a hidden
// grid. If the state is already right, the grid isn't touched.
void AbstractShoppingTabController::SetVisibleItemsContainer(bool value) const {
  const bool isVisible = value && IsVisible();
  if (Grid().IsVisible() != isVisible) Grid().SetVisible(isVisible);
}

bool AbstractShoppingTabController::AdditionalOnDropHandler(items::IItemsContainer&, const core::UniqueId&, items::Cell,
                                                            const std::function<void()>& defaultHandler) {
  defaultHandler();
  return true;
}

// By default a drop on another item has the outcome of the default handler; an empty handler means
// a refusal.
bool AbstractShoppingTabController::AdditionalOnDropHandler(items::Item&, items::Item&,
                                                            const std::function<bool()>& defaultHandler) {
  return defaultHandler && defaultHandler();
}

Highlighting AbstractShoppingTabController::GetHighlighting(const engine::PointerEvent& e, items::Item& item,
                                                            items::Cell& position, items::ItemSize& size,
                                                            core::UniqueId& itemAtCellId) {
  // Has to finish before itemAtCellId is read, as the call fills that reference. A cell that holds
  // an item is then NotAvailable whatever the grid answered; an empty id keeps the grid's answer.
  const Highlighting highlighting =
      Grid().GetHighlightingDataProvider().GetHighlighting(e, item, position, size, itemAtCellId);
  return itemAtCellId.IsEmpty() ? highlighting : Highlighting::NotAvailable;
}

Highlighting AbstractShoppingTabController::GetOutlineHighlightingForItem(items::Item&, const core::UniqueId&,
                                                                          bool& isInvalidOperation, bool& showLinkMark,
                                                                          bool& showLockedView) {
  isInvalidOperation = showLinkMark = showLockedView = false;
  return Highlighting::Normal;
}

Highlighting AbstractShoppingTabController::GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                                          const ItemsContainerView& view,
                                                                          items::ItemSize& size,
                                                                          items::Cell& position) {
  return Grid().GetHighlightingDataProvider().GetOutlineHighlightingForCell(item, cell, view, size, position);
}

// --- The shop

void AbstractShoppingTabController::SetShopState(meta::ShopStatus status,
                                                 const std::optional<engine::LocalizedString>& unlockRequirement) {
  Cart().SetShopStatus(status, unlockRequirement);
}

void AbstractShoppingTabController::SetAccountCurrencies(const std::string& currencies) const {
  engine::SetText(_accountBalance, currencies);
}

// The items are passed by value, so they live in the coroutine and don't depend on the cart's own
// list, which is cleared on success.
engine::Task<> AbstractShoppingTabController::ShopOperation(ShopCartController::Items items) {
  if (items.IsEmpty()) {
    Cart().SetBusyIndicator(false);
    _uiManager->ShowMessageBox(battle::LocalizationConstantsAsset::Instance()->DefaultErrorCodeMessage, {});
    co_return;
  }
  std::vector<core::CountedUniqueId> counts;
  // Makes one entry per item with its count: three units of an item become one entry with 3, not
  // three entries.
  for (const auto& [itemId, count] : items) counts.emplace_back(itemId, count);
  // Uses the ids from SetShopId and SetNpcId, so both have to be set before a trade is confirmed.
  const items::ItemOperationPtr operation = MakeOperation(_shopId, _npcId, std::move(counts));
  _itemSelectionController->ResetSelection();
  // A failure comes back in the result, so the code below can choose the message by its error
  // code.
  const auto result = co_await ExecuteWithoutMessage(*_uiManager, *_itemsOperationProcessor, operation);
  if (result.Success) {
    Cart().Clear();
    UpdateItemsContainerController();
    co_return;
  }
  Cart().SetBusyIndicator(false);
  // Asks for fresh shops before telling the player, because the refused request was built on
  // outdated shop data and a retry needs the new data.
  if (result.ErrorInfo.ErrorCode == ErrorCodes::ShopOutdated) {
    _eventManager->Publish(meta::RequestUpdateShopsEventArgs());
    _uiManager->ShowMessageBox(battle::LocalizationConstantsAsset::Instance()->ShopOutdated, {});
  } else {
    _uiManager->ShowMessageBox(result.ErrorInfo, true);
  }
}

// --- Guidelines of quests

bool AbstractShoppingTabController::UpdateGuidelines(const engine::RefTarget& owner) {
  // Forgets the cell of the previous run first, so that the early return below leaves nothing to
  // scroll to.
  _itemViewForAutoScroll = nullptr;
  const items::IItemsContainer* container = ItemsContainer();
  if (!IsVisible() || !container) return false;
  for (const items::Item& item : container->GetItems(false)) {
    ItemView* itemView = Grid().FindItemView(item.Id());
    // Items without a cell are skipped. Each hit replaces the one before it, so with guided items
    // in second and fourth place the tab scrolls to the fourth.
    if (itemView && _questGuidelineManager->ShowItemGuideline(item, *itemView, owner))
      _itemViewForAutoScroll = itemView;
  }
  Cart().SetConfirmationGuided(_questGuidelineManager->HasUiElementsGuidelines(_confirmOperationUiElementId));
  ScrollToGuidedItem();
  // Reports guided items alone; a guideline on the confirm button doesn't count.
  return static_cast<bool>(_itemViewForAutoScroll);
}

void AbstractShoppingTabController::ScrollToGuidedItem() const {
  if (const ItemView* itemView = _itemViewForAutoScroll.Get())
    Grid().AutoScrollTo().ScrollToWithDelay(*itemView->Find<engine::RectTransform>(),
                                            {.Position = ScrollToOptions::ClampPosition::Center, .ClampToEnd = true}, 1,
                                            _autoScrollToItemViewDelay);
}

// --- ShoppingBuyController

void ShoppingBuyController::Describe(engine::TypeBuilder<ShoppingBuyController>& t) {
  t.Base<AbstractShoppingTabController>();
}

items::ItemOperationPtr ShoppingBuyController::MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                                             std::vector<core::CountedUniqueId> items) const {
  auto operation = std::make_shared<meta::BuyItemOperationRequest>();
  operation->ShopId = shopId;
  operation->NpcId = npcId;
  operation->BuyingItems = std::move(items);
  return operation;
}

// Hides the cell of an item that is gone from the container, has no commodity data or isn't
// available; other cells get the offered quantity.
void ShoppingBuyController::ItemViewModifier(ItemView& itemView) const {
  const items::Item* item = ItemsContainer() ? ItemsContainer()->GetItem(itemView.ItemId()) : nullptr;
  const auto* commodity = item ? item->GetComponent<items::CommodityComponent>() : nullptr;
  if (!commodity || !commodity->IsAvailable()) return itemView.SetVisible(false);
  const bool isStackable = item->HasComponent<items::StackableComponent>();
  // A negative count stands for an unlimited supply and is shown as kMaxQuantity with a plus sign.
  // A count of 5 is shown as 5.
  const bool isEndless = commodity->Count < 0;
  // A single unit of an item that can't stack needs no number. A stackable item shows its number
  // even at 1, and so does an endless one, as a negative count differs from 1.
  itemView.SetGoodsQuantityVisible(isStackable || commodity->Count != 1);
  itemView.SetGoodsQuantity(isEndless ? ItemMessageBoxController::kMaxQuantity : commodity->Count,
                            isEndless ? "+" : "");
  itemView.SetQuantityVisible(item->HasComponent<items::DurabilityComponent>());
  Cart().TryUpdateDimItemViewInContainer(&itemView);
}

// --- ShoppingSellController

void ShoppingSellController::Describe(engine::TypeBuilder<ShoppingSellController>& t) {
  t.Base<AbstractShoppingTabController>();
  t.Field("_sellUnavailableItemError", &ShoppingSellController::_sellUnavailableItemError);
  t.Field("_sellContainerWithItemsError", &ShoppingSellController::_sellContainerWithItemsError);
}

items::ItemOperationPtr ShoppingSellController::MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                                              std::vector<core::CountedUniqueId> items) const {
  auto operation = std::make_shared<meta::SellItemOperationRequest>();
  operation->ShopId = shopId;
  operation->NpcId = npcId;
  operation->SellingItems = std::move(items);
  return operation;
}

// Checks in this order: the item is in this grid, the filter accepts it, and IsEmptyContainer
// holds for it. The first failing check decides the outcome; on success the message is left as it
// was.
bool ShoppingSellController::IsItemAllowedToSell(const items::Item& item,
                                                 std::optional<battle::MessageBoxConfiguration>& message) const {
  if (!ItemsContainer() || !ItemsContainer()->ContainsItem(item)) return false;
  const items::FilterResult result =
      _itemsFilter ? items::IsCompatibleDetailed(*_itemsFilter, item) : items::FilterResult{.IsCompatible = true};
  if (!result.IsCompatible) {
    // The general refusal is set first and replaced if the mint filter was the one that refused. A
    // null filter makes the dynamic_cast yield null, which keeps the general text.
    message = _sellUnavailableItemError;
    if (dynamic_cast<const items::ItemMintFilter*>(result.IncompatibleFilter)) {
      message = battle::LocalizationConstantsAsset::Instance()->SellNonMintItemMessage;
      message->ShowCancelButton = false;  // there is nothing to decide
    }
    return false;
  }
  if (items::ItemsContainerUtils::IsEmptyContainer(item)) return true;
  message = _sellContainerWithItemsError;
  return false;
}

void ShoppingSellController::ItemViewModifier(ItemView& itemView) const {
  // When the cart reports that it updated the cell, the highlighting below is skipped.
  if (Cart().TryUpdateDimItemViewInContainer(&itemView)) return;
  const items::Item* item = ItemsContainer() ? ItemsContainer()->GetItem(itemView.ItemId()) : nullptr;
  const auto* commodity = item ? item->GetComponent<items::CommodityComponent>() : nullptr;
  std::optional<battle::MessageBoxConfiguration> message;
  // The order matters: commodity is non-null only if item is, so *item is dereferenced after that
  // test. The message is thrown away, since the cell just shows yes or no.
  const bool canBeSold = commodity && commodity->IsAvailable() && IsItemAllowedToSell(*item, message);
  itemView.SetShoppingHighlighting(canBeSold ? Highlighting::Available : Highlighting::NotAvailable);
}

bool ShoppingSellController::AdditionalOnDropHandler(items::IItemsContainer& itemsContainer,
                                                     const core::UniqueId& droppedItemId, items::Cell cell,
                                                     const std::function<void()>& defaultHandler) {
  const items::Item* itemAtCell = itemsContainer.GetItemAt(cell);
  // The dropped item may overlap its own old place. Shifting an item two cells wide by one cell
  // can find the item itself at the target, which still counts as free.
  const bool isFree = !itemAtCell || itemAtCell->Id() == droppedItemId;
  // Moves are limited to the container or page on display; a drop elsewhere, or on a cell held by
  // another item, ends in the message below.
  if (isFree && Grid().IsCurrentContainerOrPage(itemsContainer.OwnerId())) {
    defaultHandler();
    return true;
  }
  _uiManager->ShowMessageBox(items::ErrorInfo(ErrorCodes::NotPerformOnCurrentScreen), true);
  return false;
}

bool ShoppingSellController::AdditionalOnDropHandler(items::Item&, items::Item& target,
                                                     const std::function<bool()>& defaultHandler) {
  // Compares addresses, so the target has to be the very item that owns the shown container. Drops
  // into other items are refused without running the handler.
  return ItemsContainer() && &target == ItemsContainer()->Owner() && defaultHandler();
}

}  // namespace ui
