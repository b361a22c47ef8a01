/*
 * Stores rows in a ring that grows on demand, joins equal neighbours into one entry with a range
 * of ticks, and finds the row for a tick.
 */
#include "engine/replication/RowHistory.h"

#include "engine/replication/Ticks.h"

namespace engine {

void RowHistory::Store(uint32_t tick, RowWords& words) {
  if (_count > 0 && _entries[_newest].words == words) {
    _entries[_newest].last = tick;
    return;
  }
  if (_count == _entries.size() && _count < kSize) {
    // Before the ring grows, its entries are put in order, the oldest first.
    std::rotate(_entries.begin(), _entries.begin() + static_cast<ptrdiff_t>(_count ? (_newest + 1) % _count : 0),
                _entries.end());
    _entries.emplace_back();
    _newest = _count;
  } else {
    _newest = (_newest + 1) % _entries.size();
  }
  _count = std::min(_count + 1, _entries.size());
  Entry& entry = _entries[_newest];
  entry.first = entry.last = tick;
  std::swap(entry.words, words);
}

const RowWords* RowHistory::At(uint32_t tick) const {
  for (size_t age = 0; age < _count; ++age) {
    const Entry& entry = (*this)[age];
    // Goes from new to old, so the first entry that began by this tick is the one. A tick between
    // two entries gets the older row.
    if (!IsNewer(entry.first, tick)) return &entry.words;
  }
  return nullptr;
}

}  // namespace engine
