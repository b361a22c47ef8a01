/*
 * Registers the fields of a group's view and hands its parts to the controller that fills them.
 * The view decides nothing itself: the controller sets the name, the items, the button and the
 * state from outside. The accessors return references without testing the fields first, so every
 * part has to be assigned before it is asked for.
 */
#include "ui/loot/MoveItemsGroupView.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/items/views/containers/ItemsContainerView.h"
#include "ui/screens/UiElements.h"

namespace ui {

// A free function, since an enum can't have a member Describe as the classes do.
void Describe(engine::TypeBuilder<MoveItemsGroupView::State>& t) {
  using State = MoveItemsGroupView::State;
  t.Value("Normal", State::Normal);
  t.Value("NoItems", State::NoItems);
  t.Value("CantTakeItems", State::CantTakeItems);
}

void MoveItemsGroupView::Describe(engine::TypeBuilder<MoveItemsGroupView>& t) {
  t.Base<BaseView>();
  t.Field("_containerView", &MoveItemsGroupView::_containerView);
  t.Field("_containerViewElement", &MoveItemsGroupView::_containerViewElement);
  t.Field("_transferButton", &MoveItemsGroupView::_transferButton);
  t.Field("_transferButtonView", &MoveItemsGroupView::_transferButtonView);
  t.Field("_transferButtonElement", &MoveItemsGroupView::_transferButtonElement);
  t.Field("_containerNameLabel", &MoveItemsGroupView::_containerNameLabel);
  t.Field("_uiStyleGroupConfig", &MoveItemsGroupView::_uiStyleGroupConfig);
}

ItemsContainerView& MoveItemsGroupView::ContainerView() const {
  return *_containerView;
}
engine::LayoutElement& MoveItemsGroupView::ContainerViewElement() const {
  return *_containerViewElement;
}
// The button is reached through three parts: this one takes the name and the click handler,
// TransferButtonView switches its visibility, and TransferButtonElement carries its element id.
ButtonController& MoveItemsGroupView::TransferButton() const {
  return *_transferButton;
}
BaseView& MoveItemsGroupView::TransferButtonView() const {
  return *_transferButtonView;
}
UiElementComponent& MoveItemsGroupView::TransferButtonElement() const {
  return *_transferButtonElement;
}
engine::LocalizedText& MoveItemsGroupView::ContainerNameLabel() const {
  return *_containerNameLabel;
}

}  // namespace ui
