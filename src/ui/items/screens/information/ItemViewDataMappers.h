#pragma once

#include <unordered_map>

#include "ui/framework/data/IController.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace ui {

class DraggableItemController;
class IItemSelectionController;
class IUiItemsManager;

// Fills in the item and its icon.
class ItemInfoController final : public IController<items::ItemPtr, ItemViewData> {
 public:
  struct Options {
    bool RotationEnabled = false;
    bool SetupSize = false;
    bool InteractionEnabled = false;
  };

  ItemInfoController(battle::IPhotoStudio& photoStudio, Options options)
      : _photoStudio(photoStudio), _options(options) {}

  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  battle::IPhotoStudio& _photoStudio;
  const Options _options;
};

// Fills in the price of an item that is for sale and isn't free. With `saysEach`, the price of a stack tells that it is
// the price of one unit.
class ItemPriceController final : public IController<items::ItemPtr, ItemViewData> {
 public:
  explicit ItemPriceController(bool saysEach = false) : _saysEach(saysEach) {}
  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  const bool _saysEach;
};

// Shows an item template as an item, which is only created for the screen.
class ItemTemplateInfoController final : public IController<core::UniqueId, ItemViewData> {
 public:
  ItemTemplateInfoController(IUiItemsManager& uiItemsManager, battle::IPhotoStudio& photoStudio)
      : _uiItemsManager(uiItemsManager), _itemInfoController(photoStudio, {}) {}

  void InitializeFrom(const core::UniqueId& templateId, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  IUiItemsManager& _uiItemsManager;
  ItemInfoController _itemInfoController;
};

// Connects all tiles of a list with the handlers for taps and drags, and with the service that highlights targets for
// dragged items. The list's view data owns the properties.
class ItemEventsHandlerMapper final : public IController<items::ItemPtr, ItemViewData> {
 public:
  using HighlightingProvider = Property<ItemsContainerView::IHighlightingDataProvider*>;

  ItemEventsHandlerMapper(Property<IItemSelectionController*>& selectionController,
                          Property<DraggableItemController*>& dragItemController,
                          HighlightingProvider& highlightingDataProvider)
      : _selectionController(selectionController),
        _dragItemController(dragItemController),
        _highlightingDataProvider(highlightingDataProvider) {}

  void InitializeFrom(const items::ItemPtr& item, ItemViewData& view) override;
  void Clear(ItemViewData& view) override;

 private:
  struct Changes {
    engine::Subscription SelectionController;
    engine::Subscription DragItemController;
    engine::Subscription HighlightingDataProvider;
  };

  Property<IItemSelectionController*>& _selectionController;
  Property<DraggableItemController*>& _dragItemController;
  HighlightingProvider& _highlightingDataProvider;
  std::unordered_map<ItemViewData*, Changes> _changes;
};

}  // namespace ui
