#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <new>
#include <utility>

namespace engine {

// The part of DynamicList that doesn't depend on the element type. Its memory comes from a pool of blocks, so that
// lists of short-lived entities need no heap allocations.
class DynamicListBase {
 public:
  int Count() const { return static_cast<int>(_count); }
  bool IsEmpty() const { return _count == 0; }

  // For code that only knows the size of the elements.
  void* Data() const { return _data; }

 protected:
  static void* TakeBlock(size_t& bytes);  // rounds the size up
  static void GiveBlock(void* block, size_t bytes);

  void* _data = nullptr;
  uint32_t _count = 0;
  uint32_t _capacity = 0;
};

// An ordered list, for components and other uses. Elements move in memory when the list grows.
template <class T>
class DynamicList : public DynamicListBase {
 public:
  static_assert(alignof(T) <= alignof(std::max_align_t));
  // A list of cleanup components is a cleanup component, too (see ComponentType.h).
  static constexpr bool kIsCleanup = requires { requires T::kIsCleanup; };

  DynamicList() = default;
  DynamicList(std::initializer_list<T> elements) {
    Reserve(elements.size());
    for (const T& element : elements) Add(element);
  }
  DynamicList(const DynamicList& other) requires std::is_copy_constructible_v<T> {
    Reserve(other._count);
    for (const T& element : other) Add(element);
  }
  DynamicList(DynamicList&& other) noexcept { Swap(other); }
  DynamicList& operator=(DynamicList other) noexcept {
    Swap(other);
    return *this;
  }
  ~DynamicList() {
    Clear();
    if (_data) GiveBlock(_data, _capacity * sizeof(T));
  }

  T& operator[](int index) { return begin()[index]; }
  const T& operator[](int index) const { return begin()[index]; }
  T* begin() { return static_cast<T*>(_data); }
  T* end() { return begin() + _count; }
  const T* begin() const { return static_cast<const T*>(_data); }
  const T* end() const { return begin() + _count; }

  T& Add(T element) {
    if (_count == _capacity) Reserve(_count + size_t{1});
    T* added = new (end()) T(std::move(element));
    ++_count;
    return *added;
  }
  void RemoveAt(int index) {  // keeps the order
    std::move(begin() + index + 1, end(), begin() + index);
    std::destroy_at(begin() + --_count);
  }
  void RemoveSwapBack(int index) {  // moves the last element to that index
    if (index + 1 != Count()) begin()[index] = std::move(begin()[_count - 1]);
    std::destroy_at(begin() + --_count);
  }
  int IndexOf(const T& element) const {  // -1: not in the list
    for (int i = 0; i < Count(); ++i)
      if (begin()[i] == element) return i;
    return -1;
  }
  void Resize(int count) {  // new elements have their default values
    while (Count() > count) std::destroy_at(begin() + --_count);
    Reserve(static_cast<size_t>(count));
    while (Count() < count) Add(T{});
  }
  void Clear() {
    std::destroy(begin(), end());
    _count = 0;
  }
  void Reserve(size_t capacity) {
    if (capacity <= _capacity) return;
    size_t bytes = capacity * sizeof(T);
    T* grown = static_cast<T*>(TakeBlock(bytes));
    std::uninitialized_move(begin(), end(), grown);
    std::destroy(begin(), end());
    if (_data) GiveBlock(_data, _capacity * sizeof(T));
    _data = grown;
    _capacity = static_cast<uint32_t>(bytes / sizeof(T));
  }

 private:
  void Swap(DynamicList& other) noexcept {
    std::swap(_data, other._data);
    std::swap(_count, other._count);
    std::swap(_capacity, other._capacity);
  }
};

}  // namespace engine
