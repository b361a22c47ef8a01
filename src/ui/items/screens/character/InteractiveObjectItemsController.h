#pragma once

#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/views/item/InformationObjectView.h"

namespace ui {

// An object in a raid that wants items from the player: its line in the list of what he can do there, and the choice of
// the items.
class InteractiveObjectItemsController : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(InteractiveObjectItemsController)

  // True when the list is to look as usual, false while the player chooses.
  using SetState = std::function<void(bool normal)>;

  void SetIconEnabled(bool value) const { _informationObjectView.Get()->SetIconEnabled(value); }
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 protected:
  // An object without a name gets a usual one, and no status. The callbacks may be empty.
  void ShowObject(const engine::LocalizedString& localizedName, InformationObjectView::State state,
                  const engine::LocalizedString& status, std::function<void()> serverConfirmationCallback,
                  SetState setStateHandler);

  MultipleItemsSelectionController& ItemsSelection() const { return *_itemsSelectionController.Get(); }
  // Once it is set up.
  void OpenItemsSelection();
  // The player may choose again.
  void CloseItemsSelection();
  // The object has got what it wanted.
  void Finish();
  // Nobody waits for answers any more when neither is to be seen.
  bool IsWaiting() const { return IsVisible() || ItemsSelection().IsVisible(); }

  virtual void OnConfirmClick(const MultipleItemsSelectionController::ItemIds& selectedItems) = 0;

 private:
  engine::Ref<MultipleItemsSelectionController> _itemsSelectionController;
  engine::Ref<engine::SceneObject> _interactiveObjectActionsListViewRaycastBlocker;  // active while he chooses
  engine::Ref<InformationObjectView> _informationObjectView;
  engine::LocalizedString _placeItemFallbackLabel;

  std::function<void()> _serverConfirmationCallback;
  SetState _setStateHandler;
};

}  // namespace ui
