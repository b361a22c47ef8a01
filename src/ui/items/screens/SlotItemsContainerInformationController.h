#pragma once

#include "ui/controllers/AbstractController.h"

namespace items {
class Item;
}

namespace ui {

class IItemSelectionController;

// The modules of a weapon: a tile for each of its slots, and for those of its modules. Tiles take what is dropped or
// tapped on them.
class SlotItemsContainerInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(SlotItemsContainerInformationController)

  void InjectFrom(engine::Scope& scope) override;
  // Has to outlive it.
  void InitializeFrom(IItemSelectionController& itemSelectionController);
  // Shows itself only for an item with slots, and with `hideInSlotContainer` not for one that is a module itself.
  void InitializeFrom(items::Item& item, bool enableInteraction, bool hasSlots, bool hideInSlotContainer);
};

}  // namespace ui
