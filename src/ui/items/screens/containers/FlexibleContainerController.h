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

// A grid for items that lie in no container together: as many rows as they need. Items too wide for it are turned.
class FlexibleContainerController final : public GenericController<ItemsContainerView> {
 public:
  ENGINE_TYPE(FlexibleContainerController)

  void InjectFrom(engine::Scope& scope) override;
  // Taps on items go to the handler, if there is one. Every cell goes through the modifier, which may be empty.
  void InitializeFrom(std::vector<items::ItemPtr> items, std::function<void(ItemView&)> itemViewModifier,
                      ItemSelectionController::AdditionalOnSelectItemHandler selectionHandler);

 private:
  void BuildGrid();

  int32_t _containerWidth = 8;  // in cells
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ItemActionListController> _itemActionList;
  items::ItemsContainerSizeCalculator _containerSizeCalculator;
  std::vector<items::ItemPtr> _items;
  std::function<void(ItemView&)> _itemViewModifier;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
};

}  // namespace ui
