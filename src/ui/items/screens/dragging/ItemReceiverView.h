#pragma once

#include "engine/ui/PointerEvents.h"
#include "ui/framework/data/BaseView.h"
#include "ui/items/screens/dragging/DraggableItemController.h"

namespace ui {

class ItemSelectionController;

// A button for an item: the player drops the item on the button, or taps the button while holding the item.
class ItemReceiverView final : public BaseView,
                               public DraggableItemController::IDropItemHandler,
                               public engine::IPointerHandler {
 public:
  ENGINE_TYPE(ItemReceiverView)

  class IAddItemButtonListener {
   public:
    virtual ~IAddItemButtonListener() = default;
    virtual void ProcessReceivedItem(items::Item& item) = 0;
  };

  // Both arguments have to outlive the view.
  void InitializeFrom(ItemSelectionController& selection, IAddItemButtonListener& itemsListener) {
    _selection = &selection;
    _listener = &itemsListener;
  }
  // Shows or hides the button's text.
  void SetAvailable(bool available) const;

  void OnDropItem(engine::PointerEvent& e, items::Item& item) override;
  engine::PointerKinds Handles() const override { return engine::Pointer::Click; }
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;

 private:
  engine::Ref<engine::SceneObject> _topLabel;
  engine::Ref<engine::SceneObject> _bottomLabel;
  IAddItemButtonListener* _listener = nullptr;
  ItemSelectionController* _selection = nullptr;
};

}  // namespace ui
