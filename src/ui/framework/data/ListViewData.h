#pragma once

#include <memory>

#include "ui/framework/data/CompositeController.h"
#include "ui/framework/data/KeyedMap.h"
#include "ui/framework/data/SelectionController.h"

namespace ui {

// The view data of a list: creates the view data of each element, lets the mappers fill it, and reuses it later. The
// screen adds the mappers first, then the data; the list's view binds to Map().AsIndexed().
//
//   ListViewData<int32_t, Hint, HintViewData> Hints;  // by position
//   ListViewData<core::UniqueId, Offer, OfferViewData> Offers{[](const Offer& offer) { return offer.Id; }};
//
// Views are told of a new element before the mappers fill it, and of a removed element after the mappers have cleared
// it. Elements that aren't in the list are ignored.
template <class TId, class TData, class TView>
class ListViewData final : public IControllerBuilder<TData, TView> {
 public:
  ListViewData() : _map(std::make_unique<IndexCollectionMap<TData, TView>>()) {}
  explicit ListViewData(std::function<TId(const TData&)> idRetrieve)
      : _map(std::make_unique<KeyedMap<TId, TData, TView>>(std::move(idRetrieve))) {}
  ~ListViewData() override { Clear(); }

  ICollectionMap<TId, TData, TView>& Map() const { return *_map; }
  int32_t Count() const { return _map->Count(); }
  const auto& GetAll() const { return _map->GetAll(); }

  CompositeController<TData, TView>& AddController(std::shared_ptr<IController<TData, TView>> mapper) override {
    return _controller.AddController(std::move(mapper));
  }
  ListViewData& AddSelection(Property<std::optional<TId>>& selected,
                             typename SelectionController<TId, TData, TView>::Options options) {
    AddController(std::make_shared<SelectionController<TId, TData, TView>>(*_map, selected, options));
    return *this;
  }

  template <class TRange>
  void InitializeFrom(const TRange& data) {
    Clear();
    for (const auto& element : data) Add(element);
  }
  // Removes all elements, from the last to the first.
  void Clear() {
    for (const auto& ids = _map->GetAllIds(); !ids.empty();) RemoveById(ids.back());
  }

  TView& Add(const TData& data) {
    TView& view = TakeView();
    _map->Add(data, view);
    _controller.InitializeFrom(data, view);
    return view;
  }
  // Adds an element at this position. Lists with their own ids add the element at the end, under this id.
  TView& Add(TId id, const TData& data) {
    TView& view = TakeView();
    _map->Add(id, data, view);
    _controller.InitializeFrom(data, view);
    return view;
  }
  // Clears the element's view data, and lets the mappers fill it again.
  void Refresh(TId id) {
    const auto* entry = _map->FindById(id);
    if (!entry) return;
    const auto [data, view] = *entry;
    _controller.Clear(*view);
    _controller.InitializeFrom(data, *view);
  }
  void AddOrRefresh(const TData& data) {
    if (const auto id = _map->TryFindId(data))
      Refresh(*id);
    else
      Add(data);
  }
  void Replace(TId id, const TData& newData) {
    RemoveById(id);
    Add(id, newData);
  }
  void Remove(const TData& data) {
    if (const auto id = _map->TryFindId(data)) RemoveById(*id);
  }
  void RemoveById(TId id) {
    TView* view = _map->FindViewById(id);
    if (!view) return;
    _controller.Clear(*view);
    _map->RemoveById(id);
    _freeViews.push_back(view);
  }

 private:
  TView& TakeView() {
    if (_freeViews.empty()) return *_views.emplace_back(std::make_unique<TView>());
    TView* view = _freeViews.back();
    _freeViews.pop_back();
    return *view;
  }

  std::vector<std::unique_ptr<TView>> _views;  // all view data that was ever created, for reuse
  std::vector<TView*> _freeViews;
  const std::unique_ptr<ICollectionMap<TId, TData, TView>> _map;
  CompositeController<TData, TView> _controller;
};

}  // namespace ui
