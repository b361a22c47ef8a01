#pragma once

#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "ui/framework/lists/BoundCells.h"
#include "ui/framework/lists/GenericListController.h"

namespace ui {

// Shows a list of view data, with one view for each element, and follows the changes of the list. A described field of
// a view, which binds and clears the list together with itself.
//
//   void Initialize(ShopViewData& data) override { _offers.Bind(data.Offers.Map().AsIndexed()); }
//   void Cleanup(ShopViewData&) override { _offers.Clear(); }
class GenericListView final : public engine::TaskOwner {
 public:
  ENGINE_RECORD(GenericListView)
  ~GenericListView() { EndTasks(); }

  template <class T>
  void Bind(IListBindable<int32_t, T>& viewData) {
    Clear();
    _cells = std::make_unique<BoundCells<T>>(viewData);
    _added = viewData.ItemAdded.Subscribe([this](int32_t index, T&) { AddItem(index); });
    _removed = viewData.ItemRemoved.Subscribe([this](int32_t index) { RemoveItem(index); });
    CreateMissing();
  }
  void Clear();

 private:
  void AddItem(int32_t index);
  void RemoveItem(int32_t index);
  void CreateItem(int32_t index);
  void CreateMissing();
  void CreateBunch(int32_t bunchSize);
  engine::Task<> CreateGradually();

  GenericListController _list;  // shows the elements; a long list may begin with only the first ones
  bool _gradualCreation = false;
  int32_t _createPerTickMax = 5;  // the greatest number of elements that are made in one frame

  std::unique_ptr<engine::IRecyclingSource> _cells;  // null while the list is unbound
  engine::Subscription _added;
  engine::Subscription _removed;
  engine::Task<> _creation;
};

}  // namespace ui
