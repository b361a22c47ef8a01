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

// One slot of a weapon, with the module in it. What is dropped on it, or tapped there while the player holds it, is
// installed; cartridges go into the magazine that is there.
class ItemSlotController final : public GenericController<SlotContainerView>,
                                 public DraggableItemController::IDropItemHandler,
                                 public IHighlightingHandler,
                                 public SlotContainerView::IEventsHandler {
 public:
  ENGINE_TYPE(ItemSlotController)

  void InjectFrom(engine::Scope& scope) override;
  // Container and selection have to outlive it, or the next call.
  void InitializeFrom(IItemSelectionController& itemSelectionController, items::SlotItemsContainer& itemsContainer,
                      int32_t slotType, const engine::LocalizedString& slotName,
                      const engine::AssetRef<engine::Sprite>& slotIcon, bool enableInteraction);
  // What to show in the slot; null for nothing.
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
    items::Item* Target = nullptr;  // that takes it instead of the slot, which is occupied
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
  bool _isLocked = false;  // the module can't be taken out

  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  IItemsInteractionManager* _itemsInteractionManager = nullptr;
  battle::IUiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
