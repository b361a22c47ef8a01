#pragma once

#include <optional>
#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/DataRecords.h"
#include "engine/tasks/Task.h"
#include "items/filters/IItemsFilter.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "meta/shops/AccountShop.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/shops/ShopCartController.h"

namespace engine {
class Label;
}

namespace ui {

class ItemActionListController;

// The grid of things that can be traded, with a cart beside it. Once the cart is confirmed, all of it becomes one
// operation; when that is refused, the cart stays as it was. Describe derived ones with this as their base.
class AbstractShoppingTabController : public GenericController<BaseView>,
                                      public ItemsContainerView::IHighlightingDataProvider {
 public:
  ENGINE_TYPE(AbstractShoppingTabController)

  void InjectFrom(engine::Scope& scope) override;
  // Both have to stay until Shutdown.
  void InitializeFrom(ItemSelectionController& itemSelectionController, ItemActionListController& itemActionList);
  void Shutdown();

  // Opening and closing empty the cart.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  // --- The grid

  struct GridOptions {
    bool SelfDropBanned = false;
    bool EnableHighlighting = true;  // things can be moved in it
    bool ClampContainerGridByItemHeight = false;
  };
  void InitializeItemsContainerController(items::IItemsContainer& itemsContainer, const GridOptions& options);
  void UpdateItemsContainerController() const;
  // As far as the tab itself is visible.
  void SetVisibleItemsContainer(bool value) const;

  // --- The shop

  void SetShopId(const core::UniqueId& shopId) { _shopId = shopId; }
  void SetNpcId(const core::UniqueId& npcId) { _npcId = npcId; }
  // Empties the cart.
  void SetShopState(meta::ShopStatus status, const std::optional<engine::LocalizedString>& unlockRequirement);
  // Of whoever pays.
  void SetBalance(const items::PriceDto& balance) const { Cart().SetBalance(balance); }
  // The player's.
  void SetAccountCurrencies(const std::string& currencies) const;
  bool HasItemsInShopCart() const { return Cart().HasItems(); }

  // Marks what quests want the player to trade. True when there is any such thing.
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
  // A tap holds the thing, and a tap on the cart puts it in.
  virtual bool EnableClickInteraction() const { return false; }
  virtual bool AdditionalOnDropHandler(items::IItemsContainer& itemsContainer, const core::UniqueId& droppedItemId,
                                       items::Cell cell, const std::function<void()>& defaultHandler);
  virtual bool AdditionalOnDropHandler(items::Item& droppedItem, items::Item& target,
                                       const std::function<bool()>& defaultHandler);
  virtual items::ItemOperationPtr MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                                std::vector<core::CountedUniqueId> items) const = 0;
  // How the cell of a thing in the grid shows what can be done with it.
  virtual void ItemViewModifier(ItemView& itemView) const = 0;
  virtual bool ValidateDrop(const items::Item&, std::optional<battle::MessageBoxConfiguration>&) const { return true; }

  ShopCartController& Cart() const { return *_shopCartController.Get(); }
  PageItemsContainerController& Grid() const { return *_itemsContainerController.Get(); }
  const items::IItemsContainer* ItemsContainer() const { return Grid().ItemsContainer(); }

  UiManager* _uiManager = nullptr;

 private:
  engine::Task<> ShopOperation(ShopCartController::Items items);
  void ScrollToGuidedItem() const;

  engine::Ref<ShopCartController> _shopCartController;
  engine::Ref<PageItemsContainerController> _itemsContainerController;
  engine::Ref<engine::Label> _accountBalance;                 // may be none
  std::string _itemsContainerTemplateId;                      // of the item that gets copies of what is in the cart
  float _autoScrollToItemViewDelay = 0;                       // seconds
  int32_t _confirmOperationUiElementId = 0;                   // under which quests know the cart's button
  battle::MessageBoxConfiguration _operationQuestionMessage;  // with {money-count}
  engine::LocalizedString _itemWithoutAvailableQuantityMessage;
  engine::LocalizedString _cantDecreaseBalanceMessage;
  engine::LocalizedString _itemWithoutCommodityMessage;
  engine::LocalizedString _shopCartBackgroundText;
  engine::LocalizedString _totalMoneyText;  // with {count}

  core::UniqueId _shopId;
  core::UniqueId _npcId;
  items::ItemPtr _shopCartItem;
  ItemSelectionController* _itemSelectionController = nullptr;
  ItemActionListController* _itemActionList = nullptr;
  engine::Ref<ItemView> _itemViewForAutoScroll;  // that a quest points at

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  core::EventManager* _eventManager = nullptr;
};

// What the merchant sells, with prices and how many there are.
class ShoppingBuyController final : public AbstractShoppingTabController {
 public:
  ENGINE_TYPE(ShoppingBuyController)

 private:
  items::ItemOperationPtr MakeOperation(const core::UniqueId& shopId, const core::UniqueId& npcId,
                                        std::vector<core::CountedUniqueId> items) const override;
  void ItemViewModifier(ItemView& itemView) const override;
};

// What the player has, and the merchant may buy. Things can be moved within their grid meanwhile, but not into each
// other.
class ShoppingSellController final : public AbstractShoppingTabController {
 public:
  ENGINE_TYPE(ShoppingSellController)

  // What the merchant buys; null for everything.
  void SetItemsFilter(items::ItemsFilterPtr filter) { _itemsFilter = std::move(filter); }
  // Without a message for what isn't here at all.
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
