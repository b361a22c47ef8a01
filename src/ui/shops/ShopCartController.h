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

// The cart of a shop, for buying as for selling: counts what the player has put in and what it costs, and asks before
// it hands all of it to its owner. What may go in, and what is done with it, is the owner's to say.
class ShopCartController final : public GenericController<ShopCartView>,
                                 public ShopCartView::IEventsHandler,
                                 public ItemView::IEventsHandler,
                                 public ItemView::IClickEventsHandler {
 public:
  ENGINE_TYPE(ShopCartController)

  using Items = engine::OrderedMap<core::UniqueId, int32_t>;  // the units of each
  struct Texts {
    engine::LocalizedString Background;
    engine::LocalizedString TotalMoneyTitle;  // of the button, with {count}
    battle::MessageBoxConfiguration Confirm;  // with {money-count}; empty for no question
    engine::LocalizedString ItemWithoutAvailableQuantity;
    engine::LocalizedString CantDecreaseBalance;
    engine::LocalizedString ItemWithoutCommodity;
  };
  struct Rules {
    // The grid from which the things come: only what lies directly in it can be put into the cart.
    std::function<core::UniqueId()> RootContainerId;
    std::function<ItemView*(const core::UniqueId& itemId)> ItemViewProvider;  // null for what isn't seen there
    // A message is shown whatever the answer is.
    std::function<bool(const items::Item& item, std::optional<battle::MessageBoxConfiguration>& message)> ValidateDrop;
    // The cart is busy from now on, until its owner empties it or says that it isn't.
    std::function<void(const Items& items)> Confirm;
  };

  void InjectFrom(engine::Scope& scope) override;
  // What the selection holds for the player, a tap on the cart puts in. `shopCartItem` gets copies of all that is
  // there.
  void InitializeFrom(Texts texts, Rules rules, IItemSelectionController& selection, items::ItemPtr shopCartItem);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // A quest has the player confirm: the question shows where to press, and can't be refused.
  void SetConfirmationGuided(bool guided);
  // Of whoever pays.
  void SetBalance(const items::PriceDto& balance);
  const items::PriceDto& GetBalance() const { return _balance; }
  // Empties it.
  void SetShopStatus(meta::ShopStatus status, const std::optional<engine::LocalizedString>& unlockRequirement);
  void SetBusyIndicator(bool busy) const { View().SetBusyIndicator(busy); }
  void Clear();

  bool HasItems() const { return !_items.IsEmpty(); }
  const items::PriceDto& TotalPrice() const { return _totalPrice; }
  // Marks the cell in the grid when its item is in the cart. False for others, which aren't marked any more.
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
    int32_t Available = 0;  // units; negative without a limit
    items::PriceDto Price;  // of one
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
