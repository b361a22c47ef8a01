#pragma once

#include <cstdint>
#include <vector>

#include "engine/replication/RowLayout.h"

namespace engine {

// The newest rows of one replica by tick. The server stores the rows that it has written, a client those that it has
// received. Unchanged rows share one entry, so an unmoving replica needs only one.
class RowHistory {
 public:
  // The server changes a row at most once a tick, and clients confirm up to 32 ticks back. So the client still has
  // every confirmed row that the server has.
  static constexpr size_t kSize = 34;

  struct Entry {
    uint32_t first = 0;  // in ticks
    uint32_t last = 0;
    RowWords words;
  };

  // `tick` has to be later than all others. Takes over the words; afterwards `words` has memory for the next row.
  void Store(uint32_t tick, RowWords& words);
  // The row that was valid at that tick; null when there was none yet, or when it isn't stored any more.
  const RowWords* At(uint32_t tick) const;
  void Clear() { _count = 0; }

  // Access by age: 0 is the newest.
  size_t Count() const { return _count; }
  bool IsEmpty() const { return _count == 0; }
  const Entry& operator[](size_t age) const { return _entries[(_newest + _entries.size() - age) % _entries.size()]; }

 private:
  std::vector<Entry> _entries;  // a ring buffer that grows up to kSize
  size_t _newest = 0;
  size_t _count = 0;
};

}  // namespace engine
