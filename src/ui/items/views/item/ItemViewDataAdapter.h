#pragma once

#include <vector>

#include "ui/controllers/UiStyleBinding.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace ui {

// The tile of an item in a list: updates its cell from the view data. A second cell may draw the icon; then the second
// cell also receives taps and drags. Parts that the template doesn't have are ignored.
class ItemViewDataAdapter final : public BoundView<ItemViewData> {
 public:
  ENGINE_TYPE(ItemViewDataAdapter)

 private:
  void Initialize(ItemViewData& data) override;
  void Cleanup(ItemViewData& data) override;

  // Calls the function with the current value, and with every later one.
  template <class T, class F>
  void Follow(Property<T>& property, F show) {
    show(property.Value());
    _changes.push_back(property.Subscribe(std::move(show)));
  }
  template <class F>
  void ForCells(F f) const {
    if (ItemView* icon = _iconItemView.Get()) f(*icon);
    f(*_itemView);
  }
  ItemView& InputCell() const { return _iconItemView ? *_iconItemView : *_itemView; }

  void InitializeItem();
  void SetSize();
  void OverrideQuantity(std::optional<int32_t> quantity);

  engine::Ref<ItemView> _itemView;
  engine::Ref<ItemView> _iconItemView;

  LocalizedTextBinding _nameOverride;
  TextBinding _price;
  TextBinding _priceInShop;
  std::vector<BaseViewBinding> _hasPrice;
  BaseViewBinding _showPriceLabel;
  BaseViewBinding _canBuy;
  ButtonBinding _buyButton;
  BaseViewBinding _buyButtonVisible;
  UiStyleBinding<bool> _hasEnoughMoney;
  BaseViewBinding _processingBuy;
  ButtonBinding _cancelButton;
  BaseViewBinding _cancelButtonVisible;
  BaseViewBinding _cancelTimerVisible;
  TimeLeftBinding _cancelTimerTimeLeft;
  ButtonBinding _selectButton;
  ButtonBinding _takeButton;
  BaseViewBinding _canTake;
  UiStyleBinding<bool> _hasEnoughSpace;

  std::vector<engine::Subscription> _changes;
};

}  // namespace ui
