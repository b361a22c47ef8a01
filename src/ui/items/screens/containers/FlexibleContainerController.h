#pragma once

#include <functional>
#include <vector>

#include "items/containers/ItemsContainerSizeCalculator.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/views/containers/ItemsContainerView.h"

namespace battle {
class IPhotoStudio;
}

namespace ui {

class DraggableItemController;

// A grid for items from different places, with as many rows as needed. Items that are too wide for the grid are turned.
class FlexibleContainerController final : public GenericController<ItemsContainerView> {
 public:
  ENGINE_TYPE(FlexibleContainerController)

  void InjectFrom(engine::Scope& scope) override;
  // The handler, if there is one, gets the taps on items. The modifier (may be empty) is called for each cell.
  void InitializeFrom(std::vector<items::ItemPtr> items, std::function<void(ItemView&)> itemViewModifier,
                      ItemSelectionController::AdditionalOnSelectItemHandler selectionHandler);

 private:
  void BuildGrid();

  int32_t _containerWidth = 8;  // the number of columns
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ItemActionListController> _itemActionList;
  items::ItemsContainerSizeCalculator _containerSizeCalculator;
  std::vector<items::ItemPtr> _items;
  std::function<void(ItemView&)> _itemViewModifier;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
