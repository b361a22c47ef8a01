#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

namespace detail {

// Finds the index of a key in a vector of entries. Up to 8 entries have a tag of one byte each, and all tags are
// compared at once; with more entries it is a hash table with open addressing, whose slots have the index + 1 (0 is
// free). `KeyAt(i)` returns the key at an index.
template <class Key, class Hash>
class OrderedIndex {
 public:
  template <class K, class KeyAt>
  size_t Find(const K& key, size_t count, KeyAt keyAt) const {
    if (_slots.empty()) {
      const uint64_t different = _tags ^ (kOnes * Tag(key));
      // The lowest set bit marks a byte that is zero; above it there may be false marks.
      for (uint64_t same = (different - kOnes) & ~different & (kOnes << 7); same; same &= same - 1) {
        const size_t place = static_cast<size_t>(std::countr_zero(same)) / 8;
        if (place < count && keyAt(place) == key) return place;
      }
      return count;
    }
    for (size_t at = Mix(key) & Mask(); _slots[at]; at = (at + 1) & Mask())
      if (keyAt(_slots[at] - 1) == key) return _slots[at] - 1;
    return count;
  }

  // Call it when an entry was appended at the index count - 1.
  template <class KeyAt>
  void Appended(size_t count, KeyAt keyAt) {
    if (count <= kTags) return SetTag(keyAt(count - 1), count - 1);
    if (count * 2 > _slots.size()) return Rebuild(count, keyAt);
    Insert(keyAt(count - 1), count - 1);
  }

  // Call it after any other change.
  template <class KeyAt>
  void Rebuild(size_t count, KeyAt keyAt) {
    _slots.clear();
    if (count <= kTags) {
      for (size_t i = 0; i < count; ++i) SetTag(keyAt(i), i);
      return;
    }
    size_t size = 32;
    while (size < count * 4) size *= 2;
    _slots.assign(size, 0);
    for (size_t i = 0; i < count; ++i) Insert(keyAt(i), i);
  }

 private:
  static constexpr size_t kTags = 8;
  static constexpr uint64_t kOnes = 0x0101010101010101;
  static constexpr uint64_t kSpread = 0x9E3779B97F4A7C15;

  size_t Mask() const { return _slots.size() - 1; }
  // Texts of any type have the same hash, so that a lookup needs no copy.
  template <class K>
  static uint64_t HashOf(const K& key) {
    if constexpr (std::is_same_v<Hash, std::hash<std::string>>) {
      return std::hash<std::string_view>()(key);
    } else {
      return Hash()(key);
    }
  }
  template <class K>
  static size_t Mix(const K& key) {
    const uint64_t h = HashOf(key) * kSpread;
    return h ^ (h >> 32);
  }
  // The tag of a text is made of its length and its last characters, which is faster than a hash.
  template <class K>
  static uint8_t Tag(const K& key) {
    if constexpr (std::is_convertible_v<const K&, std::string_view>) {
      const std::string_view text = key;
      return text.empty() ? 0 : static_cast<uint8_t>(text.size() * 37 + static_cast<uint8_t>(text.back()));
    } else {
      return static_cast<uint8_t>((HashOf(key) * kSpread) >> 56);
    }
  }
  void SetTag(const Key& key, size_t place) {
    const size_t shift = place * 8;
    _tags = (_tags & ~(uint64_t{0xFF} << shift)) | uint64_t{Tag(key)} << shift;
  }
  void Insert(const Key& key, size_t place) {
    size_t at = Mix(key) & Mask();
    while (_slots[at]) at = (at + 1) & Mask();
    _slots[at] = static_cast<uint32_t>(place + 1);
  }

  uint64_t _tags = 0;
  std::vector<uint32_t> _slots;
};

}  // namespace detail

// The standard map of this program. Its order is that of the first insertion, so that rules, files and packets never
// depend on a hash. Setting an existing key keeps its position; erasing moves all later entries. Iterators and pointers
// are valid until the next insertion or removal.
template <class Key, class Value, class Hash = std::hash<Key>>
class OrderedMap {
 public:
  using value_type = std::pair<Key, Value>;  // don't change `first` through an iterator
  using key_type = Key;
  using mapped_type = Value;
  using iterator = typename std::vector<value_type>::iterator;
  using const_iterator = typename std::vector<value_type>::const_iterator;

  OrderedMap() = default;
  OrderedMap(std::initializer_list<value_type> entries) {
    for (const auto& [key, value] : entries) Set(key, value);
  }

  size_t Count() const { return _entries.size(); }
  bool IsEmpty() const { return _entries.empty(); }
  template <class K>
  bool Has(const K& key) const {
    return Place(key) < _entries.size();
  }

  // Null for a missing key.
  template <class K>
  Value* Find(const K& key) {
    size_t at = Place(key);
    return at < _entries.size() ? &_entries[at].second : nullptr;
  }
  template <class K>
  const Value* Find(const K& key) const {
    return const_cast<OrderedMap*>(this)->Find(key);
  }
  // Throws for a missing key.
  template <class K>
  const Value& At(const K& key) const {
    const Value* found = Find(key);
    if (!found) throw std::out_of_range("OrderedMap: no such key");
    return *found;
  }
  template <class K>
  Value& At(const K& key) {
    return const_cast<Value&>(std::as_const(*this).At(key));
  }
  // Adds a default value for a missing key.
  Value& operator[](const Key& key) {
    if (Value* found = Find(key)) return *found;
    return Append(key, Value());
  }

  // False, without changes, for an existing key.
  bool Add(Key key, Value value) {
    if (Has(key)) return false;
    Append(std::move(key), std::move(value));
    return true;
  }
  Value& Set(Key key, Value value) {
    if (Value* found = Find(key)) return *found = std::move(value);
    return Append(std::move(key), std::move(value));
  }
  template <class K>
  bool Erase(const K& key) {
    size_t at = Place(key);
    if (at == _entries.size()) return false;
    _entries.erase(_entries.begin() + static_cast<ptrdiff_t>(at));
    _index.Rebuild(_entries.size(), KeyAt());
    return true;
  }
  template <class Test>
  size_t EraseIf(Test test) {
    size_t erased = std::erase_if(_entries, test);
    if (erased) _index.Rebuild(_entries.size(), KeyAt());
    return erased;
  }
  void Clear() {
    _entries.clear();
    _index.Rebuild(0, KeyAt());
  }
  void Reserve(size_t count) { _entries.reserve(count); }

  iterator begin() { return _entries.begin(); }
  iterator end() { return _entries.end(); }
  const_iterator begin() const { return _entries.begin(); }
  const_iterator end() const { return _entries.end(); }

  friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a._entries == b._entries; }

 private:
  auto KeyAt() const {
    return [this](size_t i) -> const Key& { return _entries[i].first; };
  }
  template <class K>
  size_t Place(const K& key) const {
    return _index.Find(key, _entries.size(), KeyAt());
  }
  Value& Append(Key key, Value value) {
    _entries.emplace_back(std::move(key), std::move(value));
    _index.Appended(_entries.size(), KeyAt());
    return _entries.back().second;
  }

  std::vector<value_type> _entries;
  detail::OrderedIndex<Key, Hash> _index;
};

// A set with the properties of OrderedMap.
template <class Key, class Hash = std::hash<Key>>
class OrderedSet {
 public:
  using value_type = Key;
  using const_iterator = typename std::vector<Key>::const_iterator;

  OrderedSet() = default;
  OrderedSet(std::initializer_list<Key> keys) {
    for (const Key& key : keys) Add(key);
  }

  size_t Count() const { return _keys.size(); }
  bool IsEmpty() const { return _keys.empty(); }
  template <class K>
  bool Has(const K& key) const {
    return _index.Find(key, _keys.size(), KeyAt()) < _keys.size();
  }
  // False for an existing key.
  bool Add(Key key) {
    if (Has(key)) return false;
    _keys.push_back(std::move(key));
    _index.Appended(_keys.size(), KeyAt());
    return true;
  }
  template <class K>
  bool Erase(const K& key) {
    size_t at = _index.Find(key, _keys.size(), KeyAt());
    if (at == _keys.size()) return false;
    _keys.erase(_keys.begin() + static_cast<ptrdiff_t>(at));
    _index.Rebuild(_keys.size(), KeyAt());
    return true;
  }
  void Clear() {
    _keys.clear();
    _index.Rebuild(0, KeyAt());
  }

  const_iterator begin() const { return _keys.begin(); }
  const_iterator end() const { return _keys.end(); }

  friend bool operator==(const OrderedSet& a, const OrderedSet& b) { return a._keys == b._keys; }

 private:
  auto KeyAt() const {
    return [this](size_t i) -> const Key& { return _keys[i]; };
  }

  std::vector<Key> _keys;
  detail::OrderedIndex<Key, Hash> _index;
};

}  // namespace engine
