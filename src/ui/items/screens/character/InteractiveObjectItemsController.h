#pragma once

#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/views/item/InformationObjectView.h"

namespace ui {

// An object in a raid to which the player can give items: its row in the list of the player's possible actions, and the
// window for choosing the items.
class InteractiveObjectItemsController : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractiveObjectItemsController)

  // Called with true for the usual look of the list, and with false while the player chooses items.
  using SetState = std::function<void(bool normal)>;

  void SetIconEnabled(bool value) const { _informationObjectView->SetIconEnabled(value); }
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 protected:
  // An object without a name gets a default name, and no status. The callbacks may be empty.
  void ShowObject(const engine::LocalizedString& localizedName, InformationObjectView::State state,
                  const engine::LocalizedString& status, std::function<void()> serverConfirmationCallback,
                  SetState setStateHandler);

  MultipleItemsSelectionController& ItemsSelection() const { return *_itemsSelectionController; }
  // Opens the window for choosing items, once that is set up.
  void OpenItemsSelection();
  // Closes the window. The player may open it again.
  void CloseItemsSelection();
  // Call it when the object has received the items.
  void Finish();
  // Whether answers are still needed: the row or the window for choosing items is visible.
  bool IsWaiting() const { return IsVisible() || ItemsSelection().IsVisible(); }

  virtual void OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) = 0;

 private:
  engine::Ref<MultipleItemsSelectionController> _itemsSelectionController;
  engine::Ref<engine::SceneObject> _interactiveObjectActionsListViewRaycastBlocker;  // active during the choice
  engine::Ref<InformationObjectView> _informationObjectView;
  engine::LocalizedString _placeItemFallbackLabel;

  std::function<void()> _serverConfirmationCallback;
  SetState _setStateHandler;
};

}  // namespace ui
