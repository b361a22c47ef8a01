#pragma once

#include "items/containers/SlotItemsContainer.h"
#include "items/operations/processing/ErrorInfo.h"
#include "ui/controllers/AbstractController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/views/containers/SlotContainerView.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"

namespace battle {
class IUiManager;
}
namespace engine {
class LocalizedString;
}
namespace items {
class IItemsOperationProcessor;
}

namespace ui {

class IItemSelectionController;
class IItemsInteractionManager;
class QuestGuidelineManager;

// One slot of a weapon, with the module in it. A module that the player drops on the slot, or holds while tapping the
// slot, is installed; cartridges go into the magazine in the slot.
class ItemSlotController final : public GenericController<SlotContainerView>,
                                 public DraggableItemController::IDropItemHandler,
                                 public IHighlightingHandler,
                                 public SlotContainerView::IEventsHandler {
 public:
  ENGINE_TYPE(ItemSlotController)

  void InjectFrom(engine::Scope& scope) override;
  // The container and the selection controller have to stay valid until the next call, or the end of this object.
  void InitializeFrom(IItemSelectionController& itemSelectionController, items::SlotItemsContainer& itemsContainer,
                      int32_t slotType, const engine::LocalizedString& slotName,
                      const engine::AssetRef<engine::Sprite>& slotIcon, bool enableInteraction);
  // Shows the item in the slot; null for an empty slot.
  void SetItem(items::Item* item);
  void Clear() { View().ClearItemView(); }

  void SetGuidelineVisible(bool visible) const { View().SetGuidelineVisible(visible); }
  bool IsGuidelineVisible() const { return View().IsGuidelineVisible(); }

  int32_t SlotType() const { return _slotType; }
  items::Item* GetItemInSlot() const { return _itemsContainer->GetItemInSlot(_slotType); }

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  void ClickInSlot() override;
  void UpdateOverlayHighlighters(const engine::PointerEvent& e, items::Item& item) override;
  void DisableOverlayHighlighters() override;
  void UpdateOutlineHighlighters(items::Item& item) override;
  void DisableOutlineHighlighters() override;

 private:
  struct Check {
    bool CanAdd = false;
    bool HasOperation = false;
    items::Item* Target = nullptr;  // the item in the slot, if it takes the new item
    items::ErrorInfo Error;
  };
  Check CanAddItem(items::Item& item) const;
  void DropItemInSlot(items::Item* item);
  bool IsLocked(const items::Item* item) const;

  int32_t _slotType = 0;
  items::SlotItemsContainer* _itemsContainer = nullptr;
  items::Cell _slotCell = items::Cell::None;
  IItemSelectionController* _itemSelectionController = nullptr;
  bool _enableInteraction = false;
  bool _isLocked = false;  // the player can't take the module out

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
