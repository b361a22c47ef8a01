#pragma once

#include <unordered_map>

#include "ui/framework/data/IndexCollectionMap.h"
#include "ui/framework/data/Property.h"

namespace ui {

// The view data of an element that players can select.
class ISelectableView {
 public:
  virtual ~ISelectableView() = default;

  Property<Unit> SelectCommand;
  virtual void SetSelected(bool value) = 0;
};

// Keeps at most one element of a list selected. The screen shares the property, and may write it, too. Add this mapper
// after the one that fills the map, if there is such a mapper.
template <class TId, class TData, class TView>
class SelectionController final : public IController<TData, TView> {
 public:
  struct Options {
    bool SelectFirst = false;      // selects a new element if none is selected
    bool CanBeDeselected = false;  // by selecting it again; also allows ids that aren't in the list
  };

  SelectionController(ICollectionMap<TId, TData, TView>& map, Property<std::optional<TId>>& selected, Options options)
      : _listMap(map),
        _selectionHandler(selected),
        _options(options),
        _changes(selected.Subscribe([this](const std::optional<TId>& id) { OnSelected(id); })) {}

  void InitializeFrom(const TData&, TView& view) override {
    if (_selectedId) view.SetSelected(_listMap.TryFindId(view) == _selectedId);
    _clicks[&view] = view.SelectCommand.Subscribe([this, &view](const Unit&) { SelectElement(view); });
    if (_options.SelectFirst && !_selectedId) SelectElement(view);
  }
  void Clear(TView& view) override {
    view.SetSelected(false);
    _clicks.erase(&view);
  }

 private:
  // Looks up the element's id only now: positions change when other elements are added or removed.
  void SelectElement(const TView& view) {
    if (const auto id = _listMap.TryFindId(view)) Select(*id);
  }
  void Select(const TId& id) {
    const bool again = _options.CanBeDeselected && id == _selectedId;
    _selectionHandler.OnNext(again ? std::nullopt : std::optional(id));
  }

  void OnSelected(std::optional<TId> id) {
    if (_selectedId) Mark(*_selectedId, false);
    _selectedId = id;
    if (!id || Mark(*id, true) || _options.CanBeDeselected) return;
    if (const auto& ids = _listMap.GetAllIds(); !ids.empty()) Select(TId(ids.front()));
  }
  bool Mark(const TId& id, bool selected) const {
    TView* view = _listMap.FindViewById(id);
    if (view) view->SetSelected(selected);
    return view;
  }

  ICollectionMap<TId, TData, TView>& _listMap;
  Property<std::optional<TId>>& _selectionHandler;
  const Options _options;
  std::optional<TId> _selectedId;
  std::unordered_map<TView*, engine::Subscription> _clicks;
  engine::Subscription _changes;
};

}  // namespace ui
