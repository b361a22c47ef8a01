#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <tuple>
#include <vector>

#include "core/random/RandomUtils.h"
#include "engine/base/OrderedMap.h"

namespace core {

// Selects an index by a random number. Its weight decides how likely an index is.
class IndexByWeightSelector {
 public:
  // Throws for a negative weight.
  void Add(float value);
  void AddRange(std::span<const float> values);
  void Clear();

  // Returns the index for a random number in [0, 1]; at a border the lower index. A single weight is always selected;
  // -1 when there are no weights, or only zeros.
  int32_t GetIndex(float weight) const;

 private:
  std::vector<float> _weightList;
  float _overallWeight = 0;
};

// Selects a random element among those with the highest ratings.
template <class T>
class KeyByRatingSelector {
 public:
  // `ratingCupCapacity` is the number of elements with the highest ratings to choose from.
  explicit KeyByRatingSelector(size_t ratingCupCapacity) : _ratingCupCapacity(ratingCupCapacity) {}

  // Among elements with equal ratings, the choice is random. Throws for empty ratings.
  const T& Select(const engine::OrderedMap<T, int32_t>& ratings) {
    std::vector<std::tuple<int32_t, int32_t, const T*>> order;
    for (const auto& [key, rating] : ratings) order.emplace_back(rating, RandomUtils::Next(), &key);
    std::ranges::stable_sort(order, [](const auto& a, const auto& b) {
      return std::tie(std::get<0>(b), std::get<1>(a)) < std::tie(std::get<0>(a), std::get<1>(b));
    });
    order.resize(std::min(order.size(), _ratingCupCapacity));
    _currentCup.clear();
    for (const auto& [rating, shuffle, key] : order) _currentCup.push_back(*key);
    return _currentCup.at(static_cast<size_t>(RandomUtils::Next(static_cast<int32_t>(_currentCup.size()))));
  }

  // The elements among which the last call of Select has chosen.
  const std::vector<T>& CurrentCup() const { return _currentCup; }

 private:
  const size_t _ratingCupCapacity;
  std::vector<T> _currentCup;
};

// Replaces every element of `actual` by a different one of `values`. A replaced element can be used for later ones.
// False when there are too few values: then `result` has the elements so far, or stays unchanged if there are fewer
// values than elements.
template <class T>
struct UniqueValuesAssigner {
  static bool Execute(std::span<const T> values, std::span<const T> actual, std::vector<T>& result) {
    if (values.size() < actual.size()) return false;
    result.clear();
    std::vector<T> pool(values.begin(), values.end());
    for (const T& replaced : actual) {
      if (auto same = std::ranges::find(pool, replaced); same != pool.end()) pool.erase(same);
      if (pool.empty()) return false;
      const auto drawn = pool.begin() + RandomUtils::Next(static_cast<int32_t>(pool.size()));
      result.push_back(*drawn);
      pool.erase(std::ranges::find(pool, result.back()));
      pool.push_back(replaced);
    }
    return true;
  }
};

}  // namespace core
