#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// Describes classes, records and enumerations at run time: names, bases, fields, methods. This header costs its
// includers next to nothing. What there is to tell about a type stands in its Describe function, whose source includes
// TypeBuilder.h.
//
//   class Door : public Furniture, public IUsable {       struct Cell {
//    public:                                                 ENGINE_RECORD(Cell)
//     ENGINE_TYPE(Door)                                      int32_t X = 0;
//     ...                                                    int32_t Y = 0;
//   };                                                     };
//
//   enum class DoorState : uint8_t { Closed, Open };
//   void Describe(engine::TypeBuilder<DoorState>& t);      // inside a class: friend void Describe(...)

namespace engine {

class EnumInfo;
struct FieldInfo;
struct MethodInfo;
struct TextForm;
struct MsgPackForm;
struct TypeData;
template <class T>
class TypeBuilder;

// The description of one type. There is one object for each, so its address names the type. It is filled on first
// use, from any thread, whether the type was registered or not.
class TypeInfo {
 public:
  using Describer = void (*)(void* builder);

  constexpr TypeInfo(std::string_view name, Describer describe, bool isAbstract)
      : _name(name), _describe(describe), _isAbstract(isAbstract) {}
  TypeInfo(const TypeInfo&) = delete;
  TypeInfo& operator=(const TypeInfo&) = delete;

  // As declared, without namespace and outer class.
  std::string_view Name() const { return _name; }
  // The stable text that the 16-bit id is made of, empty without one. TypeRegistry knows the id.
  std::string_view TypeIdText() const;

  bool IsInterface() const { return !_describe; }
  bool IsAbstract() const { return _isAbstract; }
  const TypeInfo* Base() const;
  // Those of the base classes included.
  std::span<const TypeInfo* const> Interfaces() const;
  // Whether it is that type, derived from it or implements it. To ask for exactly one type, compare the addresses.
  bool IsA(const TypeInfo& other) const;
  template <class X>
  bool IsA() const {
    return IsA(X::StaticType());
  }

  // From the start of an object of exactly this type to its part of that class or interface, null when it has none.
  void* Cast(void* object, const TypeInfo& to) const;

  // Abstract classes and those without a default constructor can't be made.
  bool CanCreate() const;
  // A new object of exactly this type; throws when it can't be made.
  void* New() const;
  // Ends an object that New made.
  void Delete(void* object) const;
  // A new object as a class or interface of it, null when it isn't one. X needs a virtual destructor, or to be the
  // type.
  template <class X>
  std::unique_ptr<X> Create() const {
    if (!IsA<X>()) return nullptr;
    return std::unique_ptr<X>(static_cast<X*>(Cast(New(), X::StaticType())));
  }

  // Whether a new one has nothing but zeros: true for plain values like ids and cells.
  bool IsZeroByDefault() const;

  // The base class's fields first, then the own ones as declared.
  std::span<const FieldInfo> Fields() const;
  const FieldInfo* FindField(std::string_view name) const;
  const MethodInfo* FindMethod(std::string_view name) const;

  // Marks are labels that a class gives itself, each with an optional list of types.
  bool HasOwnMark(std::string_view mark) const;
  bool HasMark(std::string_view mark) const;  // or one of its bases has it
  std::span<const TypeInfo* const> MarkTypes(std::string_view mark) const;

  // Null when it isn't an enumeration.
  const EnumInfo* Enum() const;
  // Set for records that travel as one text or have a MessagePack form of their own.
  const TextForm* Text() const;
  const MsgPackForm* MsgPack() const;
  // The number of elements of its MessagePack array, -1 when it has no layout and can't travel that way.
  int MsgPackCount() const;
  // The places of its fields in Fields() by MessagePack key, -1 for a gap.
  std::span<const int16_t> MsgPackFields() const;

 private:
  friend class TypeBuilderBase;

  const TypeData& Data() const {
    const TypeData* data = _data.load(std::memory_order_acquire);
    return data ? *data : Fill();
  }
  const TypeData& Fill() const;

  std::string_view _name;
  Describer _describe;
  bool _isAbstract;
  mutable std::atomic<const TypeData*> _data = nullptr;
};

template <class T>
const TypeInfo& TypeOf();

namespace detail {

template <class E>
void DescribeEnum(void* builder) {
  Describe(*static_cast<TypeBuilder<E>*>(builder));
}
// The compiler's "... [with E = game::Door::State; ...]" without all but the last name.
template <class E>
constexpr std::string_view EnumName() {
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find("E = ") + 4);
  text = text.substr(0, text.find_first_of(";]"));
  return text.substr(text.rfind(':') + 1);
}
template <class E>
inline constinit TypeInfo enumType{EnumName<E>(), &DescribeEnum<E>, false};

}  // namespace detail

// Works for enumerations, too.
template <class T>
const TypeInfo& TypeOf() {
  if constexpr (std::is_enum_v<T>) {
    return detail::enumType<T>;
  } else {
    return T::StaticType();
  }
}

// Converts a pointer to any described class or interface into another one of the same object, null when it isn't one.
// Keeps const.
template <class X, class P>
auto* As(P* object) {
  using Result = std::conditional_t<std::is_const_v<P>, const X, X>;
  if (!object) return static_cast<Result*>(nullptr);
  void* start = const_cast<void*>(dynamic_cast<const void*>(object));
  return static_cast<Result*>(object->GetType().Cast(start, X::StaticType()));
}
template <class X, class P>
auto As(const std::shared_ptr<P>& object) {
  auto* part = As<X>(object.get());
  using Result = std::shared_ptr<std::remove_pointer_t<decltype(part)>>;
  return part ? Result(object, part) : Result();
}

}  // namespace engine

// For plain values: adds no virtual function, so that aggregates stay aggregates.
#define ENGINE_RECORD(X)                                                           \
  static const ::engine::TypeInfo& StaticType() {                                  \
    static constinit ::engine::TypeInfo type{#X, &DescribeThis, __is_abstract(X)}; \
    return type;                                                                   \
  }                                                                                \
  static void Describe(::engine::TypeBuilder<X>& t);                               \
  static void DescribeThis(void* builder) {                                        \
    Describe(*static_cast<::engine::TypeBuilder<X>*>(builder));                    \
  }

// For classes with virtual functions. GetType() is the exact type of an object. A derived class without a description
// of its own passes for its base, which then has to be the first of its bases.
#define ENGINE_TYPE(X)                                \
  ENGINE_RECORD(X)                                    \
  virtual const ::engine::TypeInfo& GetType() const { \
    return StaticType();                              \
  }

// For interfaces; the classes below name them in Describe, each that they implement.
#define ENGINE_INTERFACE(X)                                      \
  static const ::engine::TypeInfo& StaticType() {                \
    static constinit ::engine::TypeInfo type{#X, nullptr, true}; \
    return type;                                                 \
  }                                                              \
  virtual const ::engine::TypeInfo& GetType() const = 0;         \
  virtual ~X() = default;
