#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/Error.h"
#include "ui/framework/data/IndexCollectionMap.h"

namespace ui {

// A list of view data, identified by position, that a list view can show without any other data. The list doesn't own
// the view data. Only change the list by Insert and RemoveAt, so that list views are told.
template <class T>
class ViewDataList final : public IListBindable<int32_t, T> {
 public:
  T* Get(int32_t index) const override { return index >= 0 && index < Count() ? _views[index] : nullptr; }
  int32_t Count() const override { return static_cast<int32_t>(_views.size()); }
  // Returns -1 if the item isn't in the list.
  int32_t IndexOf(const T& item) const {
    const auto found = std::ranges::find(_views, &item);
    return found == _views.end() ? -1 : static_cast<int32_t>(found - _views.begin());
  }

  void Add(T& item) { Insert(Count(), item); }
  void Insert(int32_t index, T& item) {
    if (index < 0 || index > Count()) throw engine::OutOfRange("index");
    _views.insert(_views.begin() + index, &item);
    this->ItemAdded.Raise(index, item);
  }
  void RemoveAt(int32_t index) {
    if (!Get(index)) throw engine::OutOfRange("index");
    _views.erase(_views.begin() + index);
    this->ItemRemoved.Raise(index);
  }
  bool Remove(const T& item) {
    const int32_t index = IndexOf(item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  // Removes all items, from the last to the first.
  void Clear() {
    while (Count() > 0) RemoveAt(Count() - 1);
  }

 private:
  std::vector<T*> _views;
};

}  // namespace ui
