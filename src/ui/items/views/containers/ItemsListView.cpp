/*
 * Connects the widgets of an items list to the properties of ItemsListViewData and disconnects
 * them again. The view holds no logic of its own: whoever fills the data decides what is shown,
 * and the bindings carry it to the widgets.
 */
#include "ui/items/views/containers/ItemsListView.h"

#include "engine/types/TypeBuilder.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void ItemsListView::Describe(engine::TypeBuilder<ItemsListView>& t) {
  t.Base<BaseView>();
  t.Field("_containerItemView", &ItemsListView::_containerItemView);
  t.Field("_canTakeContainer", &ItemsListView::_canTakeContainer);
  t.Field("_items", &ItemsListView::_items);
  t.Field("_intestines", &ItemsListView::_intestines);
  t.Field("_listIsEmpty", &ItemsListView::_listIsEmpty);
  t.Field("_intestinesListIsEmpty", &ItemsListView::_intestinesListIsEmpty);
  t.Field("_showEquipmentDivider", &ItemsListView::_showEquipmentDivider);
  t.Field("_canDissectContainer", &ItemsListView::_canDissectContainer);
  t.Field("_hasDiskToDissect", &ItemsListView::_hasDiskToDissect);
  t.Field("_dissectButton", &ItemsListView::_dissectButton);
}

// A new binding needs a line in Describe, here and in Cleanup. Not all of the data is bound: the
// selection, drag and highlighting controllers, for example, are not used by this view.
void ItemsListView::Initialize(ItemsListViewData& data) {
  _containerItemView.Bind(data.ContainerItem);
  _canTakeContainer.Bind(data.CanTakeContainer);
  // Both lists are bound through an indexed form of their map, not through the map itself.
  _items.Bind(data.Items.Map().AsIndexed());
  _intestines.Bind(data.Intestines.Map().AsIndexed());
  _listIsEmpty.Bind(data.ListIsEmpty);
  _intestinesListIsEmpty.Bind(data.IntestinesListIsEmpty);
  _showEquipmentDivider.Bind(data.ShowEquipmentDivider);
  _canDissectContainer.Bind(data.CanDissectContainer);
  _hasDiskToDissect.Bind(data.HasDiskToDissect);
  _dissectButton.Bind(data.DissectContainer);
}

// Clears what Initialize has bound, so that the view can be bound to other data. The bindings need
// no argument for this, hence the unnamed parameter.
void ItemsListView::Cleanup(ItemsListViewData&) {
  _containerItemView.Clear();
  _canTakeContainer.Clear();
  _items.Clear();
  _intestines.Clear();
  _listIsEmpty.Clear();
  _intestinesListIsEmpty.Clear();
  _showEquipmentDivider.Clear();
  _canDissectContainer.Clear();
  _hasDiskToDissect.Clear();
  _dissectButton.Clear();
}

}  // namespace ui
