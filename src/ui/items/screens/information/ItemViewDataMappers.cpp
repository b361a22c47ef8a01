/*
 * Fills the view data of item tiles, with one mapper for each aspect: the item and its icon, the
 * price, the event handlers. InitializeFrom pushes values into the view's properties, and Clear
 * releases what the mapper holds for that view. Both must get the same ItemViewData object,
 * because icon requests and subscriptions are tied to it. The mapper for templates first turns the
 * id into an item and then delegates to ItemInfoController.
 */
#include "ui/items/screens/information/ItemViewDataMappers.h"

#include <algorithm>

#include "battle/client/localization/CurrencyTexts.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "items/components/EconomicComponents.h"
#include "items/components/UsageComponents.h"
#include "items/model/Item.h"
#include "items/model/ItemUtils.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/IItemSelectionController.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {

// --- ItemInfoController

void ItemInfoController::InitializeFrom(const items::ItemPtr& item, ItemViewData& view) {
  view.Item.OnNext(item);
  // This and CanRotate have to be set before SetupSize, or the tile would be laid out with the
  // flags of the item it showed before.
  view.ShowSize.OnNext(item->HasComponent<items::IsPickableComponent>() &&
                       !item->HasComponent<items::PhantomItemComponent>());
  view.CanRotate.OnNext(_options.RotationEnabled);
  view.SetupSize.OnNext(_options.SetupSize);  // lays the tile out by ShowSize and CanRotate
  view.CanInteract.OnNext(_options.InteractionEnabled);
  // The goods inside a category of the market are no parts of the thing that stands for it.
  _photoStudio.SetItemIcon(item.get(), view, !item->HasComponent<items::FleaMarketCategory>());
}

// The view is the listener for the icon, so its request is cancelled here. The item stays in the
// view, which ItemTemplateInfoController::Clear relies on.
void ItemInfoController::Clear(ItemViewData& view) {
  _photoStudio.CancelRequestForItemView(view);
}

// --- ItemPriceController

void ItemPriceController::InitializeFrom(const items::ItemPtr& item, ItemViewData& view) {
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  // A price whose counts are all zero is treated as no price: {0, 0} hides it, {0, 50} shows it.
  const bool hasPrice = commodity && std::ranges::any_of(commodity->Price.Items, [](const auto& p) { return p.Count; });
  view.HasPrice.OnNext(hasPrice);
  std::string price = hasPrice ? battle::CurrencyTypeUtils::GetAsString(commodity->Price) : "";
  // A stack of 30 gets the text for a unit price, while a single item shows the plain price even
  // with _saysEach.
  if (hasPrice && _saysEach && items::ItemUtils::GetQuantity(*item) > 1)
    price = battle::TextOf("ItemInformation", "price-each", {std::move(price)});
  view.Price.OnNext(std::move(price));
}

void ItemPriceController::Clear(ItemViewData& view) {
  view.HasPrice.OnNext(false);
  view.Price.OnNext("");
}

// --- ItemTemplateInfoController

void ItemTemplateInfoController::InitializeFrom(const core::UniqueId& templateId, ItemViewData& view) {
  // If the template yields no item, the view is left as it is.
  if (const items::ItemPtr item = _uiItemsManager.GetTemplateAsItem(templateId))
    _itemInfoController.InitializeFrom(item, view);
}

void ItemTemplateInfoController::Clear(ItemViewData& view) {
  _itemInfoController.Clear(view);
  // Comes after the icon request is cancelled, as that request was made for this item. The view is
  // the only place where the created item's id is kept; it's null if none was created.
  if (const items::ItemPtr& item = view.Item.Value()) _uiItemsManager.TryRemove(item->Id());
}

// --- ItemEventsHandlerMapper

void ItemEventsHandlerMapper::InitializeFrom(const items::ItemPtr&, ItemViewData& view) {
  const auto setClicks = [&view](IItemSelectionController* handler) { view.ClickEventsHandler.OnNext(handler); };
  const auto setDrags = [&view](DraggableItemController* handler) { view.DragEventsHandler.OnNext(handler); };
  const auto setHighlighting = [&view](auto* provider) { view.HighlightingDataProvider.OnNext(provider); };
  // The setters keep a reference to the view, so Clear has to run before the view is destroyed.
  // Initializing the same view again replaces its subscriptions.
  _changes[&view] = {_selectionController.Subscribe(setClicks), _dragItemController.Subscribe(setDrags),
                     _highlightingDataProvider.Subscribe(setHighlighting)};
  // Pushes the current values once, so the tile doesn't have to wait for the next change to get
  // its handlers.
  setClicks(_selectionController.Value());
  setDrags(_dragItemController.Value());
  setHighlighting(_highlightingDataProvider.Value());
}

void ItemEventsHandlerMapper::Clear(ItemViewData& view) {
  // The subscriptions go first, so that a later change can't write a handler into a view that has
  // been reset.
  _changes.erase(&view);
  view.ClickEventsHandler.OnNext(nullptr);
  view.DragEventsHandler.OnNext(nullptr);
  view.HighlightingDataProvider.OnNext(nullptr);
}

}  // namespace ui
