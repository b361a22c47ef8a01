#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "items/containers/ItemsContainerSizeCalculator.h"
#include "items/data/PriceDto.h"
#include "meta/state/AccountShop.h"
#include "ui/framework/data/ItemTargets.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/items/views/containers/ItemsContainerView.h"
#include "ui/shops/BalanceAnimation.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class Label;
class LocalizedText;
}  // namespace engine

namespace ui {

class ButtonController;

// The items that the player has chosen for buying or selling: a grid that grows downward, the total price, and the
// buyer's money. The whole panel accepts dropped items.
class ShopCartView final : public BaseView,
                           public IDropItemHandler,
                           public IHighlightingHandler,
                           public ItemsContainerView::IEventHandler,
                           public engine::IPointerHandler,
                           public engine::IInjectable {
 public:
  ENGINE_TYPE(ShopCartView)

  struct ItemInCart {
    items::ItemPtr Item;
    int32_t Count = 0;
    items::Cell Cell;
  };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnClick(engine::PointerEvent& e) = 0;
    virtual void OnDropItem(items::Item& item) = 0;
    // The player wants to know the requirement of a closed shop.
    virtual void ShowLockInformation(const engine::LocalizedString& requirement) = 0;
  };
  struct Options {
    engine::LocalizedString BackgroundText;  // shown while the cart is empty
    engine::LocalizedString TotalPriceText;  // the text of the button; contains {count}
    std::function<void()> ClearCallback;
    std::function<void()> ConfirmCallback;
    ItemView::IEventsHandler* ItemViewEventsHandler = nullptr;  // these handlers get the events of the cells
    ItemView::IClickEventsHandler* ItemViewClickEventsHandler = nullptr;
    IEventsHandler* EventsHandler = nullptr;
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(Options options);
  void Clear();

  // Each call adds a new cell. Returns false if the item is wider than the cart.
  bool AddItem(items::Item& item, int32_t count, const items::PriceDto& price);
  // Returns the entry of the cell. The entry is empty if the cell isn't in this cart.
  ItemInCart Remove(ItemView& itemView);

  void SetTotalCount(std::string price);
  void SetBalance(std::string balance);
  void SetEnoughBalance(bool enough) const { _enoughBalanceStyleConfig.SetValue(enough); }
  void SetShopStatus(meta::ShopStatus status, const std::optional<engine::LocalizedString>& unlockRequirement);
  void OnClickLockInformation();  // called by the template
  void SetBusyIndicator(bool busy) const;
  ButtonController& ConfirmButton() const { return *_confirmButton; }

  void OnCreate() override;
  engine::PointerKinds Handles() const override { return engine::Pointer::Press | engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

  // --- Drops

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  void DisableOverlayHighlighters() override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) override;
  void DisableOutlineHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;

  void OnDropItemInContainer(engine::PointerEvent& e, items::Item& item) override { OnDropItem(e, item); }
  bool CanDropItemToContainer(const items::Item&, const ItemsContainerView&) const override { return true; }
  void OnClickInContainer(engine::PointerEvent& e) override;
  void OnInspect(SplittedItemsContainerView&) override {}

 private:
  struct Entry {
    ItemView* View = nullptr;
    ItemInCart Item;
  };

  void ResizeGrid();
  void UpdateState();

  int32_t _containerWidth = 6;         // the number of columns
  float _balanceAnimationTime = 0.5f;  // seconds
  engine::Ref<ItemsContainerView> _itemsContainerView;
  engine::Ref<engine::LocalizedText> _backgroundText;
  engine::Ref<engine::Label> _balanceLabel;
  engine::Ref<ButtonController> _confirmButton;
  engine::Ref<ButtonController> _clearButton;
  engine::LocalizedString _clearTitle;
  engine::Ref<engine::LocalizedText> _unlockRequirementLocalizeStringEvent;
  GenericSwitcher<bool> _viewSwitcher;  // whether the cart contains items
  engine::Ref<HighlightingView> _outlineHighlighting;
  engine::Ref<HighlightingView> _overlayHighlighting;
  UiStyleGroupConfig<bool> _enoughBalanceStyleConfig;
  GenericSwitcher<meta::ShopStatus> _shopStatusSwitcher;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  Options _options;
  std::vector<Entry> _itemViews;
  items::ItemsContainerSizeCalculator _containerSizeCalculator;
  BalanceAnimation _balanceAnimation;
  std::optional<engine::LocalizedString> _unlockRequirementText;
};

}  // namespace ui
