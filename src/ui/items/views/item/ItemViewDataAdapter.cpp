/*
 * Keeps one or two item cells, and the price, buy, cancel, select and take parts around them, in
 * step with the view data. Initialize shows the current values at once and subscribes to later
 * ones; Cleanup ends both the subscriptions and the bindings. What an item looks like goes to both
 * cells through ForCells, while the handlers and the published rectangle belong to InputCell
 * alone. The helper methods read the view data again instead of taking it as an argument, so they
 * need ViewData() to be set.
 */
#include "ui/items/views/item/ItemViewDataAdapter.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void ItemViewDataAdapter::Describe(engine::TypeBuilder<ItemViewDataAdapter>& t) {
  using Self = ItemViewDataAdapter;
  t.Base<BaseView>();
  t.Field("_itemView", &Self::_itemView);
  t.Field("_iconItemView", &Self::_iconItemView);
  t.Field("_nameOverride", &Self::_nameOverride);
  t.Field("_price", &Self::_price);
  t.Field("_priceInShop", &Self::_priceInShop);
  t.Field("_hasPrice", &Self::_hasPrice);
  t.Field("_showPriceLabel", &Self::_showPriceLabel);
  t.Field("_canBuy", &Self::_canBuy);
  t.Field("_buyButton", &Self::_buyButton);
  t.Field("_buyButtonVisible", &Self::_buyButtonVisible);
  t.Field("_hasEnoughMoney", &Self::_hasEnoughMoney);
  t.Field("_processingBuy", &Self::_processingBuy);
  t.Field("_cancelButton", &Self::_cancelButton);
  t.Field("_cancelButtonVisible", &Self::_cancelButtonVisible);
  t.Field("_cancelTimerVisible", &Self::_cancelTimerVisible);
  t.Field("_cancelTimerTimeLeft", &Self::_cancelTimerTimeLeft);
  t.Field("_selectButton", &Self::_selectButton);
  t.Field("_takeButton", &Self::_takeButton);
  t.Field("_canTake", &Self::_canTake);
  t.Field("_hasEnoughSpace", &Self::_hasEnoughSpace);
}

void ItemViewDataAdapter::Initialize(ItemViewData& data) {
  // The item comes first because Follow calls its function immediately: the size and the quantity
  // override further down work on cells that already show the item.
  Follow(data.Item, [this](const auto&) { InitializeItem(); });
  // A new item takes this flag along through InitializeFrom; SetSize handles a change of the flag
  // while the item stays the same.
  Follow(data.SetupSize, [this](bool) { SetSize(); });
  Follow(data.CanInteract, [this](bool value) { ForCells([&](ItemView& cell) { cell.SetInteractionUsing(value); }); });
  Follow(data.Sprite, [this](const auto& sprite) { ForCells([&](ItemView& cell) { cell.SetItemIcon(sprite); }); });
  Follow(data.Busy, [this](bool value) { ForCells([&](ItemView& cell) { cell.SetBusyIndicatorVisible(value); }); });
  // Only one cell gets the handlers, so a tap or drag isn't reported by both cells.
  Follow(data.ClickEventsHandler, [this](auto* handler) { InputCell().ClickEventsHandler = handler; });
  Follow(data.DragEventsHandler, [this](auto* handler) { InputCell().EventsHandler = handler; });
  Follow(data.GuidelineVisible,
         [this](bool value) { ForCells([&](ItemView& cell) { cell.SetGuidelineVisible(value); }); });
  Follow(data.QuantityOverride, [this](std::optional<int32_t> quantity) { OverrideQuantity(quantity); });
  // Gives the view data access to the cell that receives the input; Cleanup takes both references
  // back.
  data.ElementObject = engine::Ref(&InputCell().Object());
  data.ItemRect.OnNext(engine::Ref(engine::RectTransform::Of(InputCell().Object())));

  _nameOverride.Bind(data.NameOverride);
  _price.Bind(data.Price);
  _priceInShop.Bind(data.Price);
  BindingExtensions::Bind(_hasPrice, data.HasPrice);
  // Follows CanBuy just as _canBuy does, so the two switch together. HasPrice drives only the
  // _hasPrice views.
  _showPriceLabel.Bind(data.CanBuy);
  _canBuy.Bind(data.CanBuy);
  _buyButton.Bind(data.Buy);
  _buyButtonVisible.Bind(data.BuyButtonVisible);
  _hasEnoughMoney.Bind(data.HasEnoughFunds);
  _processingBuy.Bind(data.ProcessingBuy);
  _cancelButton.Bind(data.Cancel);
  _cancelButtonVisible.Bind(data.CancelButtonVisible);
  _cancelTimerVisible.Bind(data.CancelTimerVisible);
  _cancelTimerTimeLeft.Bind(data.CancelTimerTimeLeft);
  _selectButton.Bind(data.SelectCommand);
  _takeButton.Bind(data.Take);
  _canTake.Bind(data.CanTake);
  _hasEnoughSpace.Bind(data.HasEnoughSpaceToTake);
}

void ItemViewDataAdapter::Cleanup(ItemViewData& data) {
  // The subscribed functions use this adapter and its ViewData(), so they must not outlive the
  // binding to the data.
  _changes.clear();
  data.ElementObject = {};
  data.ItemRect.OnNext();

  _nameOverride.Clear();
  _price.Clear();
  _priceInShop.Clear();
  BindingExtensions::Clear(_hasPrice);
  _showPriceLabel.Clear();
  _canBuy.Clear();
  _buyButton.Clear();
  _buyButtonVisible.Clear();
  _hasEnoughMoney.Clear();
  _processingBuy.Clear();
  _cancelButton.Clear();
  _cancelButtonVisible.Clear();
  _cancelTimerVisible.Clear();
  _cancelTimerTimeLeft.Clear();
  _selectButton.Clear();
  _takeButton.Clear();
  _canTake.Clear();
  _hasEnoughSpace.Clear();
}

// Fills the cells from scratch, with a null item giving empty cells. It runs for each new item,
// and reads SetupSize and CanInteract afresh so that the new item starts with their current
// values.
void ItemViewDataAdapter::InitializeItem() {
  const ItemViewData& data = *ViewData();
  ForCells([&](ItemView& cell) {
    cell.InitializeFrom(data.Item.Value().get(), data.SetupSize.Value(), data.CanInteract.Value());
  });
}

void ItemViewDataAdapter::SetSize() {
  const ItemViewData& data = *ViewData();
  const items::ItemPtr& item = data.Item.Value();
  // Without an item there is no size to apply. Turning SetupSize off leaves the cells at the size
  // they already have.
  if (!item || !data.SetupSize.Value()) return;
  const items::ItemSize size = item->Size();
  ForCells([&](ItemView& cell) {
    cell.SetSize(size.Width, size.Height);
    // Only undoes a rotation; where rotating is allowed, the icon keeps its current turn.
    // CanRotate and ShowSize aren't followed, so a change to them shows the next time this method
    // runs.
    if (!data.CanRotate.Value()) cell.SetRotated(false);
    cell.SetSizeVisualGrid(data.ShowSize.Value());
  });
}

void ItemViewDataAdapter::OverrideQuantity(std::optional<int32_t> quantity) {
  const items::ItemPtr& item = ViewData()->Item.Value();
  // The override replaces the count of a stack or magazine, but not an item's durability or health.
  const bool showsState =
      item && (item->HasComponent<items::DurabilityComponent>() || item->HasComponent<items::BodyPartComponent>());
  ForCells([&](ItemView& cell) {
    // Without an override only the goods label is hidden, and the item's own quantity label stays
    // as it is.
    cell.SetGoodsQuantityVisible(quantity.has_value());
    if (!quantity) return;
    const bool isEndless = *quantity < 0;
    // A negative override means an endless supply: -1 is passed on as 200 with the suffix "+",
    // while 30 is passed on as 30 without a suffix.
    cell.SetGoodsQuantity(isEndless ? 200 : *quantity, isEndless ? "+" : "");
    // Hides the count that the override replaces, but keeps durability or health visible next to
    // it. An empty cell's label is left alone.
    if (item) cell.SetQuantityVisible(showsState);
  });
}

}  // namespace ui
