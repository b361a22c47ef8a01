#pragma once

#include <optional>
#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/DataRecords.h"
#include "engine/tasks/Task.h"
#include "items/model/IItemsFilter.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "meta/state/AccountShop.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/shops/ShopCartController.h"

namespace engine {
class Label;
}

namespace ui {

class ItemActionListController;

// A grid with items for trading, and a cart beside it. The confirmed cart is traded in a single operation; if it is
// refused, the cart keeps its items. Derived classes have to describe this class as their base.
class AbstractShoppingTabController : public GenericController<BaseView>,
                                      public ItemsContainerView::IHighlightingDataProvider {
 public:
  ENGINE_TYPE(AbstractShoppingTabController)

  void InjectFrom(engine::Scope& scope) override;
  // Both arguments have to stay valid until Shutdown.
  void InitializeFrom(ItemSelectionController& itemSelectionController, ItemActionListController& itemActionList);
  void Shutdown();

  // Opening and closing the tab empties the cart.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  // --- The grid

  struct GridOptions {
    bool SelfDropBanned = false;
    bool EnableHighlighting = true;  // the player can move items within the grid
    bool ClampContainerGridByItemHeight = false;
  };
  void InitializeItemsContainerController(items::IItemsContainer& itemsContainer, const GridOptions& options);
  void UpdateItemsContainerController() const;
  // Only has an effect while the tab itself is visible.
  void SetVisibleItemsContainer(bool value) const;

  // --- The shop

  void SetShopId(const core::UniqueId& shopId) { _shopId = shopId; }
  void SetNpcId(const core::UniqueId& npcId) { _npcId = npcId; }
  // Also empties the cart.
  void SetShopState(meta::ShopStatus status, const std::optional<engine::LocalizedString>& unlockRequirement);
  // Sets the money of the buyer.
  void SetBalance(const items::PriceDto& balance) const { Cart().SetBalance(balance); }
  // Sets the player's money.
  void SetAccountCurrencies(const std::string& currencies) const;
  bool HasItemsInShopCart() const { return Cart().HasItems(); }

  // Marks the items that the player should trade for a quest. Returns whether there are any.
  bool UpdateGuidelines(const engine::RefTarget& owner);

  HighlightingView::Highlighting GetHighlighting(const engine::PointerEvent& e, items::Item& item,
                                                 items::Cell& position, items::ItemSize& size,
                                                 core::UniqueId& itemAtCellId) override;
  HighlightingView::Highlighting GetOutlineHighlightingForItem(items::Item& item,
                                                               const core::UniqueId& destinationItemId,
                                                               bool& isInvalidOperation, bool& showLinkMark,
                                                               bool& showLockedView) override;
  HighlightingView::Highlighting GetOutlineHighlightingForCell(items::Item& item, items::Cell cell,
                                                               const ItemsContainerView& view, items::ItemSize& size,
                                                               items::Cell& position) override;

 protected:
  // Whether a tap holds an item, so that a tap on the cart adds it.
  virtual bool EnableClickInteraction() const { return false; }
  virtual bool AdditionalOnDropHandler(items::IItemsContainer& itemsContainer, const core::UniqueId& droppedItemId,
                                       items::Cell cell, const std::function<void()>& defaultHandler);
  virtual bool AdditionalOnDropHandler(items::Item& droppedItem, items::Item& target,
                                       const std::function<bool()>& defaultHandler);
  virtual items::ItemOperationPtr MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                                std::vector<core::CountedUniqueId> items) const = 0;
  // Shows on the cell of an item in the grid whether it can be traded.
  virtual void ItemViewModifier(ItemView& itemView) const = 0;
  virtual bool ValidateDrop(const items::Item&, std::optional<battle::MessageBoxConfiguration>&) const { return true; }

  ShopCartController& Cart() const { return *_shopCartController; }
  PageItemsContainerController& Grid() const { return *_itemsContainerController; }
  const items::IItemsContainer* ItemsContainer() const { return Grid().ItemsContainer(); }

  UiManager* _uiManager = nullptr;

 private:
  engine::Task<> ShopOperation(ShopCartController::Items items);
  void ScrollToGuidedItem() const;

  engine::Ref<ShopCartController> _shopCartController;
  engine::Ref<PageItemsContainerController> _itemsContainerController;
  engine::Ref<engine::Label> _accountBalance;                 // may be null
  std::string _itemsContainerTemplateId;                      // for the item that gets copies of the cart's items
  float _autoScrollToItemViewDelay = 0;                       // seconds
  int32_t _confirmOperationUiElementId = 0;                   // the id of the cart's button for quests
  battle::MessageBoxConfiguration _operationQuestionMessage;  // contains {money-count}
  engine::LocalizedString _itemWithoutAvailableQuantityMessage;
  engine::LocalizedString _cantDecreaseBalanceMessage;
  engine::LocalizedString _itemWithoutCommodityMessage;
  engine::LocalizedString _shopCartBackgroundText;
  engine::LocalizedString _totalMoneyText;  // contains {count}

  core::UniqueId _shopId;
  core::UniqueId _npcId;
  items::ItemPtr _shopCartItem;
  ItemSelectionController* _itemSelectionController = nullptr;
  ItemActionListController* _itemActionList = nullptr;
  engine::Ref<ItemView> _itemViewForAutoScroll;  // the cell at which a guideline points

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// The merchant's items, with their prices and available units.
class ShoppingBuyController final : public AbstractShoppingTabController {
 public:
  ENGINE_TYPE(ShoppingBuyController)

 private:
  items::ItemOperationPtr MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                        std::vector<core::CountedUniqueId> items) const override;
  void ItemViewModifier(ItemView& itemView) const override;
};

// The player's items, which the merchant may buy. The player can also move items within their grid, but not into each
// other.
class ShoppingSellController final : public AbstractShoppingTabController {
 public:
  ENGINE_TYPE(ShoppingSellController)

  // Accepts the items that the merchant buys; null for all items.
  void SetItemsFilter(items::ItemsFilterPtr filter) { _itemsFilter = std::move(filter); }
  // Sets no message for an item that isn't in this grid.
  bool IsItemAllowedToSell(const items::Item& item, std::optional<battle::MessageBoxConfiguration>& message) const;

 private:
  bool EnableClickInteraction() const override { return true; }
  bool AdditionalOnDropHandler(items::IItemsContainer& itemsContainer, const core::UniqueId& droppedItemId,
                               items::Cell cell, const std::function<void()>& defaultHandler) override;
  bool AdditionalOnDropHandler(items::Item& droppedItem, items::Item& target,
                               const std::function<bool()>& defaultHandler) override;
  items::ItemOperationPtr MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                        std::vector<core::CountedUniqueId> items) const override;
  void ItemViewModifier(ItemView& itemView) const override;
  bool ValidateDrop(const items::Item& item, std::optional<battle::MessageBoxConfiguration>& message) const override {
    return IsItemAllowedToSell(item, message);
  }

  battle::MessageBoxConfiguration _sellUnavailableItemError;
  battle::MessageBoxConfiguration _sellContainerWithItemsError;
  items::ItemsFilterPtr _itemsFilter;
};

}  // namespace ui
