#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scene/Ref.h"
#include "items/model/Item.h"
#include "ui/controllers/GuidelineMapper.h"
#include "ui/framework/data/SelectionController.h"
#include "ui/items/views/containers/ItemsContainerView.h"
#include "ui/items/views/item/ItemView.h"

namespace engine {
class RectTransform;
class SceneObject;
}  // namespace engine

namespace ui {

// The data of an item's tile in a list: of offers, rewards, or the items in a container. The mappers in
// ItemViewDataMappers.h fill it; an ItemViewDataAdapter shows it.
struct ItemViewData final : battle::IIconListener, ISelectableView, ICanShowGuideline {
  Property<items::ItemPtr> Item;
  Property<engine::AssetRef<engine::Sprite>> Sprite;
  Property<bool> Busy;  // true until the icon is loaded
  Property<std::optional<int32_t>> QuantityOverride;
  Property<engine::LocalizedString> NameOverride;
  Property<bool> SetupSize;  // the tile gets the size of the item
  Property<bool> ShowSize;
  Property<bool> CanRotate;
  Property<bool> Selected;

  // --- Taps and drags

  Property<bool> CanInteract;
  Property<ItemView::IClickEventsHandler*> ClickEventsHandler;
  Property<ItemView::IEventsHandler*> DragEventsHandler;
  Property<ItemsContainerView::IHighlightingDataProvider*> HighlightingDataProvider;

  // --- Taking the item

  Property<Unit> Take;
  Property<bool> CanTake;
  Property<bool> HasEnoughSpaceToTake;
  engine::Subscription HasEnoughSpaceUpdate;  // the subscription of the code that updates HasEnoughSpace

  // --- Buying the item

  Property<std::string> Price;
  Property<bool> HasPrice;
  Property<Unit> Buy;
  Property<bool> CanBuy;
  Property<bool> BuyButtonVisible;
  Property<bool> HasEnoughFunds;
  Property<bool> ProcessingBuy;

  // --- Withdrawing an offer

  Property<Unit> Cancel;
  Property<bool> CancelButtonVisible;
  Property<bool> CancelTimerVisible;
  Property<float> CancelTimerTimeLeft;  // seconds

  // The tile's place on the screen while it is visible. The view writes this and ElementObject.
  Property<engine::Ref<engine::RectTransform>> ItemRect;

  void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) override { Sprite.OnNext(sprite); }
  void SetBusyIndicatorVisible(bool visible) override { Busy.OnNext(visible); }
  void SetSelected(bool value) override { Selected.OnNext(value); }
};

}  // namespace ui
