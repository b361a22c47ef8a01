#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace core {

// Counts samples by ranges of values, for tables of statistics.
class HistogramCounter {
 public:
  // `rangeSet` has the inclusive upper bounds in ascending order; a last range has all larger values. Throws if empty.
  explicit HistogramCounter(std::span<const int32_t> rangeSet);

  void RecordValue(float value);
  void Reset();

  const std::string& GetColumns() const { return _columns; }  // "10;20;21+"
  std::string GetValues() const;                              // "4;0;2"

 private:
  struct Bucket {
    int32_t MaxValue;
    int32_t Count = 0;
  };

  std::vector<Bucket> _buckets;
  std::string _columns;
};

}  // namespace core
