#pragma once

#include "ui/framework/lists/BoundCells.h"

namespace ui {

// Shows a long list of view data in a scroll view that only has elements for the visible part. Use it like a
// GenericListView; the scroll view belongs to the same screen.
class RecyclableListController final {
 public:
  ENGINE_RECORD(RecyclableListController)

  template <class T>
  void Bind(IListBindable<int32_t, T>& viewData) {
    Clear();
    _cells = std::make_unique<BoundCells<T>>(viewData);
    _added = viewData.ItemAdded.Subscribe([this](int32_t index, T&) { _scroll->Added(index); });
    _removed = viewData.ItemRemoved.Subscribe([this](int32_t index) { _scroll->Removed(index); });
    _scroll->Reload(_cells.get());
  }
  // Unbinds the list, and leaves the scroll view empty.
  void Clear();

 private:
  engine::Ref<engine::RecyclingScrollView> _scroll;
  std::unique_ptr<engine::IRecyclingSource> _cells;  // null while the list is unbound
  engine::Subscription _added;
  engine::Subscription _removed;
};

}  // namespace ui
