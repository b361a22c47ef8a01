#pragma once

#include <functional>

#include "ui/framework/data/IndexCollectionMap.h"

namespace ui {

// Entries that are identified by an id in their data, in the order of adding. If several entries have the same id, it
// stands for the first of them. Unknown ids are ignored.
template <class TId, class TData, class TView>
class KeyedMap final : public ICollectionMap<TId, TData, TView> {
 public:
  using typename ICollectionMap<TId, TData, TView>::Entry;

  explicit KeyedMap(std::function<TId(const TData&)> idRetrieve) : _idRetrieve(std::move(idRetrieve)) {}

  const std::vector<Entry>& GetAll() const override { return _indexedMap.GetAll(); }
  const std::vector<TId>& GetAllIds() const override { return _ids; }
  int32_t Count() const override { return _indexedMap.Count(); }

  std::optional<TId> TryFindId(const TView& view) const override { return IdAt(_indexedMap.TryFindId(view)); }
  std::optional<TId> TryFindId(const TData& data) const override { return IdAt(_indexedMap.TryFindId(data)); }
  const Entry* FindById(TId id) const override { return _indexedMap.FindById(Position(id)); }

  TId Add(TData data, TView& view) override {
    TId id = _idRetrieve(data);
    Add(id, std::move(data), view);
    return id;
  }
  void Add(TId id, TData data, TView& view) override {
    _ids.push_back(id);
    _indexedMap.Add(std::move(data), view);
    this->ItemAdded.Raise(id, view);
  }
  void RemoveById(TId id) override {
    const int32_t position = Position(id);
    if (position == Count()) return;
    _ids.erase(_ids.begin() + position);
    _indexedMap.RemoveById(position);
    this->ItemRemoved.Raise(id);
  }
  void Clear() override {
    _ids.clear();
    _indexedMap.Clear();
  }
  ICollectionMap<int32_t, TData, TView>& AsIndexed() override { return _indexedMap; }

 private:
  // The position of the first entry with the id, or the number of entries if there is none.
  int32_t Position(const TId& id) const { return static_cast<int32_t>(std::ranges::find(_ids, id) - _ids.begin()); }
  std::optional<TId> IdAt(std::optional<int32_t> position) const {
    return position ? std::optional(_ids[*position]) : std::nullopt;
  }

  IndexCollectionMap<TData, TView> _indexedMap;
  const std::function<TId(const TData&)> _idRetrieve;
  std::vector<TId> _ids;
};

}  // namespace ui
