#pragma once

#include <functional>
#include <optional>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/data/PriceDto.h"
#include "ui/controllers/AbstractController.h"
#include "ui/shops/ShopCartItems.h"
#include "ui/shops/ShopCartView.h"

namespace core {
class EventManager;
}

namespace ui {

class DraggableItemController;
class IItemSelectionController;
class ItemMessageBoxController;
class QuestGuidelineManager;
class UiManager;

// The cart of a shop, for buying and for selling: contains the items that the player has chosen, and their total price,
// and asks for a confirmation before its owner trades them. The owner's rules decide which items may be added.
class ShopCartController final : public GenericController<ShopCartView>,
                                 public ShopCartView::IEventsHandler,
                                 public ItemView::IEventsHandler,
                                 public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(ShopCartController)

  using Items = engine::OrderedMap<core::UniqueId, int32_t>;  // the number of units for each item
  struct Texts {
    engine::LocalizedString Background;
    engine::LocalizedString TotalMoneyTitle;  // the text of the button; contains {count}
    battle::MessageBoxConfiguration Confirm;  // contains {money-count}; empty: no question
    engine::LocalizedString ItemWithoutAvailableQuantity;
    engine::LocalizedString CantDecreaseBalance;
    engine::LocalizedString ItemWithoutCommodity;
  };
  struct Rules {
    // The container of the grid with the items: only items directly inside can be put into the cart.
    std::function<core::UniqueId()> RootContainerId;
    std::function<ItemView*(const core::UniqueId& itemId)> ItemViewProvider;  // null if the item isn't visible
    // Decides whether an item may be added. If it sets a message, the message is shown in any case.
    std::function<bool(const items::Item& item, std::optional<battle::MessageBoxConfiguration>& message)> ValidateDrop;
    // Trades the items. The cart stays busy until its owner empties it or ends the busy state.
    std::function<void(const Items& items)> Confirm;
  };

  void InjectFrom(engine::Scope& scope) override;
  // A tap on the cart adds the item that the selection holds for the player. `shopCartItem` gets copies of the items in
  // the cart.
  void InitializeFrom(Texts texts, Rules rules, IItemSelectionController& selection, items::ItemPtr shopCartItem);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // With true, the message for the confirmation marks its button, and can't be refused. For guidelines of quests.
  void SetConfirmationGuided(bool guided);
  // Sets the money of the buyer.
  void SetBalance(const items::PriceDto& balance);
  const items::PriceDto& GetBalance() const { return _balance; }
  // Also empties the cart.
  void SetShopStatus(meta::ShopStatus status, const std::optional<engine::LocalizedString>& unlockRequirement);
  void SetBusyIndicator(bool busy) const { View().SetBusyIndicator(busy); }
  void Clear();

  bool HasItems() const { return !_items.IsEmpty(); }
  const items::PriceDto& TotalPrice() const { return _totalPrice; }
  // Marks the cell in the grid if its item is in the cart. Otherwise, removes the mark and returns false.
  bool TryUpdateDimItemViewInContainer(ItemView* itemView) const;

  void OnClick(engine::PointerEvent& e) override;
  void OnDropItem(items::Item& item) override;
  void ShowLockInformation(const engine::LocalizedString& requirement) override;
  void OnItemBeginDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemDrag(engine::PointerEvent& e, ItemView& itemView, bool highlighting) override;
  void OnItemEndDrag(engine::PointerEvent& e, ItemView& itemView) override;
  void OnDisabled(ItemView& itemView) override;
  void OnItemClick(engine::PointerEvent& e, ItemView& itemView, bool enableClickInteraction, bool& playSound) override;
  void ResetClick(engine::PointerEvent&, ItemView&) override {}

 private:
  struct Entry {
    int32_t Count = 0;
    int32_t Available = 0;  // units; negative: unlimited
    items::PriceDto Price;  // the price of one unit
  };

  bool TryDropHeldItem();
  void AddItems(items::Item& item, int32_t count);
  void AddItem(items::Item& item, int32_t count);
  void RemoveItem(ItemView& itemView);
  void UpdateTotalPrice();
  bool CanDecreaseBalance() const;
  void OnClickConfirm();
  void OnClickClear();
  void Continue();
  void UpdateDim() const;

  Texts _texts;
  Rules _rules;
  engine::OrderedMap<core::UniqueId, Entry> _items;
  items::PriceDto _totalPrice;
  items::PriceDto _balance;
  meta::ShopStatus _shopStatus = meta::ShopStatus::Opened;
  std::optional<engine::LocalizedString> _unlockRequirements;
  ShopCartItems _shopCartItems;
  IItemSelectionController* _itemSelection = nullptr;

  UiManager* _uiManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  ItemMessageBoxController* _itemMessageBoxController = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
