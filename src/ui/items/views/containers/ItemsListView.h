#pragma once

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/lists/GenericListView.h"
#include "ui/items/screens/information/ItemViewData.h"

namespace ui {

class DraggableItemController;
class IItemSelectionController;

// The data of a list of items, and of a second list below it: the items in the opened parts of a body.
struct ItemsListViewData {
  using List = ListViewData<core::UniqueId, items::ItemPtr, ItemViewData>;
  static core::UniqueId IdOf(const items::ItemPtr& item) { return item->Id(); }

  ItemViewData ContainerItem;  // the container whose content is listed
  Property<bool> CanTakeContainer;
  List Items{&IdOf};
  List Intestines{&IdOf};
  Property<bool> CanBuyItems;                   // the items are offers
  Property<core::UniqueId> ShopPricesProvider;  // the shop that provides the prices
  Property<bool> ListIsEmpty;
  Property<bool> IntestinesListIsEmpty;
  Property<bool> ShowEquipmentDivider;
  Property<bool> CanDissectContainer;  // the container has closed parts that can be opened
  Property<bool> HasDiskToDissect;     // the player has an angle grinder that can cut
  Property<Unit> DissectContainer;

  // --- For all tiles

  Property<IItemSelectionController*> SelectionController;
  Property<DraggableItemController*> DragItemController;
  Property<ItemsContainerView::IHighlightingDataProvider*> HighlightingDataProvider;

  // Searches both lists. Returns null if there is no such item.
  ItemViewData* FindById(const core::UniqueId& id) const {
    ItemViewData* view = Items.Map().Get(id);
    return view ? view : Intestines.Map().Get(id);
  }
};

class ItemsListView final : public BoundView<ItemsListViewData> {
 public:
  ENGINE_TYPE(ItemsListView)

 private:
  void Initialize(ItemsListViewData& data) override;
  void Cleanup(ItemsListViewData& data) override;

  NestedViewBinding<ItemViewData> _containerItemView;
  BaseViewBinding _canTakeContainer;
  GenericListView _items;
  GenericListView _intestines;
  BaseViewBinding _listIsEmpty;
  BaseViewBinding _intestinesListIsEmpty;
  BaseViewBinding _showEquipmentDivider;
  BaseViewBinding _canDissectContainer;
  UiStyleBinding<bool> _hasDiskToDissect;
  ButtonBinding _dissectButton;
};

}  // namespace ui
