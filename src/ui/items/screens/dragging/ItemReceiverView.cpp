/*
 * Passes an item to the listener in two ways: a drop brings the item along, while a tap asks the
 * selection controller for the held one.
 */
#include "ui/items/screens/dragging/ItemReceiverView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"

namespace ui {

void ItemReceiverView::Describe(engine::TypeBuilder<ItemReceiverView>& t) {
  t.Base<BaseView>().Implements<DraggableItemController::IDropItemHandler, engine::IPointerHandler>();
  t.Field("_topLabel", &ItemReceiverView::_topLabel);
  t.Field("_bottomLabel", &ItemReceiverView::_bottomLabel);
}

void ItemReceiverView::SetAvailable(bool available) const {
  // Either label may be missing from the template.
  for (const auto& label : {_topLabel, _bottomLabel})
    if (engine::SceneObject* object = label.Get()) object->SetActive(available);
}

void ItemReceiverView::OnDropItem(engine::PointerEvent&, items::Item& item) {
  if (_listener) _listener->ProcessReceivedItem(item);
}

void ItemReceiverView::OnPointer(engine::PointerKind, engine::PointerEvent&) {
  items::Item* item = _selection ? _selection->InteractionItem() : nullptr;
  // InitializeFrom sets the selection and the listener together, so a held item implies a
  // listener. A tap with nothing held does nothing.
  if (item) _listener->ProcessReceivedItem(*item);
}

}  // namespace ui
