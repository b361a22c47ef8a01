#pragma once

#include <cstdint>
#include <vector>

#include "engine/replication/RowLayout.h"

namespace engine {

// The newest rows of one replica by tick. The server keeps what it wrote, a client what it received. Rows that didn't
// change share one entry, so what stands still costs one row however long it stands.
class RowHistory {
 public:
  // The server changes a row at most once a tick and clients confirm up to 32 ticks back, so a confirmed row that the
  // server still has is still here on the client.
  static constexpr size_t kSize = 34;

  struct Entry {
    uint32_t first = 0;  // ticks
    uint32_t last = 0;
    RowWords words;
  };

  // Later ticks only. The words are taken; what is left in their place is memory for the next row.
  void Store(uint32_t tick, RowWords& words);
  // The row that held at that tick; null when there was none yet or it is forgotten.
  const RowWords* At(uint32_t tick) const;
  void Clear() { _count = 0; }

  // By age, 0 is the newest.
  size_t Count() const { return _count; }
  bool IsEmpty() const { return _count == 0; }
  const Entry& operator[](size_t age) const { return _entries[(_newest + _entries.size() - age) % _entries.size()]; }

 private:
  std::vector<Entry> _entries;  // a ring that grows up to kSize
  size_t _newest = 0;
  size_t _count = 0;
};

}  // namespace engine
