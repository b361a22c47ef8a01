#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <new>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/base/FunctionRef.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"

// Any movable struct or class can be a component. An empty one is a tag and needs no memory. Two constants in the class
// change its behaviour:
//
//   static constexpr bool kIsCleanup = true;   // outlives its entity until it is removed
//   static constexpr bool kIsCopied = false;   // left out of copies that Instantiate makes
//
// Describe a component with ENGINE_RECORD if it refers to entities: copies only adapt references in described fields.
namespace engine {

// The properties of a component type for the storage. There is one object for each type: componentType<T>.
class ComponentType {
 public:
  struct Functions {
    void (*move)(void* to, void* from);        // constructs a new value; null: copies the bytes
    void (*copy)(void* to, const void* from);  // null: copies the bytes, or the type can't be copied
    void (*destroy)(void* value);              // null: not necessary
    const TypeInfo& (*description)();          // null: the type isn't described
    // For a DynamicList; otherwise null.
    void (*makeList)(void* to);
    void (*append)(void* list, void* element);
    const ComponentType* element;
  };

  constexpr ComponentType(const std::type_info& type, size_t size, bool isTag, bool isCleanup, bool isCopied,
                          const Functions& functions)
      : size(static_cast<uint32_t>(size)),
        isTag(isTag),
        isCleanup(isCleanup),
        isCopied(isCopied),
        functions(functions),
        _type(type) {}

  const uint32_t size;
  const bool isTag;
  const bool isCleanup;
  const bool isCopied;
  const Functions functions;

  static constexpr uint32_t kMostTypes = 4096;

  // Starts at 1, in the order of the first use. Differs from run to run, so no results may depend on it.
  uint32_t Number() const {
    const uint32_t number = NumberIfUsed();
    return number ? number : GiveNumber();
  }
  // 0 for a type that was never used: no component of that type exists.
  uint32_t NumberIfUsed() const { return _number.load(std::memory_order_relaxed); }

  std::string Name() const;
  // Whether Instantiate copies components of this type.
  bool CanCopy() const;
  void Move(void* to, void* from) const;
  void Copy(void* to, const void* from) const;
  void Destroy(void* value) const {
    if (functions.destroy) functions.destroy(value);
  }
  // Visits every entity in described fields, also in the elements of a list.
  void EachEntity(void* value, FunctionRef<void(Entity&)> visit) const;

 private:
  uint32_t GiveNumber() const;

  const std::type_info& _type;
  mutable std::atomic<uint32_t> _number = 0;
};

namespace detail {

template <class T>
inline constexpr bool isDynamicList = false;
template <class T>
inline constexpr bool isDynamicList<DynamicList<T>> = true;

template <class T>
constexpr ComponentType MakeComponentType();

}  // namespace detail

template <class T>
inline constinit const ComponentType componentType = detail::MakeComponentType<T>();

namespace detail {

template <class T>
constexpr ComponentType MakeComponentType() {
  static_assert(std::is_class_v<T> && std::is_move_constructible_v<T>);
  static_assert(alignof(T) <= alignof(std::max_align_t));
  ComponentType::Functions functions{};
  if constexpr (!std::is_trivially_copyable_v<T>) {
    functions.move = [](void* to, void* from) { new (to) T(std::move(*static_cast<T*>(from))); };
    if constexpr (std::is_copy_constructible_v<T>)
      functions.copy = [](void* to, const void* from) { new (to) T(*static_cast<const T*>(from)); };
  }
  if constexpr (!std::is_trivially_destructible_v<T>)
    functions.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
  if constexpr (requires { T::StaticType(); }) functions.description = &T::StaticType;
  if constexpr (isDynamicList<T>) {
    using Element = std::remove_cvref_t<decltype(std::declval<T&>()[0])>;
    static_assert(sizeof(T) == sizeof(DynamicListBase));
    functions.makeList = [](void* to) { new (to) T(); };
    functions.append = [](void* list, void* element) {
      static_cast<T*>(list)->Add(std::move(*static_cast<Element*>(element)));
    };
    functions.element = &componentType<Element>;
  }
  return ComponentType(
      typeid(T), sizeof(T), std::is_empty_v<T>, requires { requires T::kIsCleanup; },
      !requires { requires !T::kIsCopied; }, functions);
}

}  // namespace detail
}  // namespace engine
