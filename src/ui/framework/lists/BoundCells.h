#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/RecyclingScrollView.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/IndexCollectionMap.h"

namespace ui {

// Binds the elements of a list to their view data. The template of an element has a BoundView<T> on its root.
template <class T>
class BoundCells final : public engine::IRecyclingSource {
 public:
  explicit BoundCells(const IListBindable<int32_t, T>& viewData) : _viewData(viewData) {}

  int Count() override { return _viewData.Count(); }
  void SetCell(engine::SceneObject& cell, int i) override {
    T* element = _viewData.Get(i);
    if (auto* view = ViewOf(cell); view && element) view->Bind(*element);
  }
  void ClearCell(engine::SceneObject& cell) override {
    if (auto* view = ViewOf(cell)) view->Clear();
  }

 private:
  static BoundView<T>* ViewOf(const engine::SceneObject& cell) {
    for (const auto& component : cell.Components())
      if (auto* view = dynamic_cast<BoundView<T>*>(component.get())) return view;
    return nullptr;
  }

  const IListBindable<int32_t, T>& _viewData;
};

}  // namespace ui
