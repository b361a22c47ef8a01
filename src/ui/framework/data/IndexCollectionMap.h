#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/Error.h"
#include "engine/base/Event.h"
#include "ui/framework/data/IController.h"

namespace ui {

// The view data of a list, with events for the list's view. The events are raised when a change is complete.
template <class TId, class TView>
class IListBindable {
 public:
  virtual ~IListBindable() = default;

  engine::Event<TId, TView&> ItemAdded;
  engine::Event<TId> ItemRemoved;

  virtual TView* Get(TId id) const = 0;  // null if there is no such entry
  virtual int32_t Count() const = 0;
};

template <class TData, class TView>
struct ListEntry {
  TData Data;
  TView* View;
};

// The entries of a list: each has data, and the view data that shows it. The map owns neither. Returns null, nothing or
// an empty value for missing entries. As a mapper, it collects the views of one or more lists. Main thread.
template <class TId, class TData, class TView>
class ICollectionMap : public IListBindable<TId, TView>, public IController<TData, TView> {
 public:
  using Entry = ListEntry<TData, TView>;

  // All entries in their order. The returned list follows later changes.
  virtual const std::vector<Entry>& GetAll() const = 0;
  virtual const std::vector<TId>& GetAllIds() const = 0;

  virtual std::optional<TId> TryFindId(const TView& view) const = 0;  // the last entry with this view
  virtual std::optional<TId> TryFindId(const TData& data) const = 0;  // the first entry with equal data
  virtual const Entry* FindById(TId id) const = 0;                    // valid until the next change
  TData FindDataById(TId id) const {
    const Entry* entry = FindById(id);
    return entry ? entry->Data : TData();
  }
  TView* FindViewById(TId id) const {
    const Entry* entry = FindById(id);
    return entry ? entry->View : nullptr;
  }
  TView* Get(TId id) const final { return FindViewById(id); }

  virtual TId Add(TData data, TView& view) = 0;
  virtual void Add(TId id, TData data, TView& view) = 0;
  virtual void RemoveById(TId id) = 0;
  virtual void Clear() = 0;  // raises no events

  // The same entries, identified by their positions, for list views.
  virtual ICollectionMap<int32_t, TData, TView>& AsIndexed() = 0;

  void InitializeFrom(const TData& data, TView& view) final { Add(data, view); }
  void Clear(TView& view) final {
    if (const auto id = TryFindId(view)) RemoveById(*id);
  }
};

// Entries that are identified by their positions: adding or removing an entry moves all later ones.
template <class TData, class TView>
class IndexCollectionMap final : public ICollectionMap<int32_t, TData, TView> {
 public:
  using typename ICollectionMap<int32_t, TData, TView>::Entry;

  const std::vector<Entry>& GetAll() const override { return _items; }
  const std::vector<int32_t>& GetAllIds() const override { return _ids; }
  int32_t Count() const override { return static_cast<int32_t>(_items.size()); }

  std::optional<int32_t> TryFindId(const TView& view) const override {
    for (int32_t id = Count(); id-- > 0;)
      if (_items[id].View == &view) return id;
    return std::nullopt;
  }
  std::optional<int32_t> TryFindId(const TData& data) const override {
    const auto found = std::ranges::find(_items, data, &Entry::Data);
    if (found == _items.end()) return std::nullopt;
    return static_cast<int32_t>(found - _items.begin());
  }
  const Entry* FindById(int32_t id) const override { return id >= 0 && id < Count() ? &_items[id] : nullptr; }

  int32_t Add(TData data, TView& view) override {
    const int32_t id = Count();
    Add(id, std::move(data), view);
    return id;
  }
  // Adds an entry at this position, which may be one or two positions after the last entry: both append.
  void Add(int32_t id, TData data, TView& view) override {
    if (id < 0 || id > Count() + 1) throw engine::OutOfRange("id");
    id = std::min(id, Count());
    _ids.push_back(Count());
    _items.insert(_items.begin() + id, {std::move(data), &view});
    this->ItemAdded.Raise(id, view);
  }
  void RemoveById(int32_t id) override {
    if (!FindById(id)) throw engine::OutOfRange("id");
    _ids.pop_back();
    _items.erase(_items.begin() + id);
    this->ItemRemoved.Raise(id);
  }
  void Clear() override {
    _ids.clear();
    _items.clear();
  }
  ICollectionMap<int32_t, TData, TView>& AsIndexed() override { return *this; }

 private:
  std::vector<Entry> _items;
  std::vector<int32_t> _ids;  // 0, 1, 2 ...
};

}  // namespace ui
