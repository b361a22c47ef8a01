#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

// Describes classes, records and enumerations at run time: names, bases,
// fields, methods. Including this header is cheap. The description of a type
// is in its Describe function, whose source file includes TypeBuilder.h.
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

// The description of one type. There is one object for each type, so its address identifies the type. It is filled at
// the first use, on any thread, even for a type that isn't registered.
class TypeInfo {
 public:
  using Describer = void (*)(void* builder);

  constexpr TypeInfo(std::string_view name, Describer describe, bool isAbstract)
      : _name(name), _describe(describe), _isAbstract(isAbstract) {}
  TypeInfo(const TypeInfo&) = delete;
  TypeInfo& operator=(const TypeInfo&) = delete;

  // The declared name, without namespace and outer class.
  std::string_view Name() const { return _name; }
  // The stable text from which the 16-bit id is calculated; empty for a type without an id. TypeRegistry has the ids.
  std::string_view TypeIdText() const;

  bool IsAbstract() const { return _isAbstract; }
  const TypeInfo* Base() const;
  // Includes the interfaces of base classes.
  std::span<const TypeInfo* const> Interfaces() const;
  // Whether the type is `other`, derives from it or implements it. Compare the addresses to check for exactly one type.
  bool IsA(const TypeInfo& other) const;
  template <class X>
  bool IsA() const {
    return IsA(X::StaticType());
  }

  // Converts the start of an object of exactly this type to its part of that class or interface; null when it has none.
  void* Cast(void* object, const TypeInfo& to) const;

  // False for abstract classes and for those without a default constructor.
  bool CanCreate() const;
  // Makes an object of exactly this type. Throws when CanCreate is false.
  void* New() const;
  // Destroys an object that New has made.
  void Delete(void* object) const;
  // Makes an object and returns it as a class or interface X; null if it is no X. X needs a virtual destructor, or has
  // to be exactly this type.
  template <class X>
  std::unique_ptr<X> Create() const {
    if (!IsA<X>()) return nullptr;
    return std::unique_ptr<X>(static_cast<X*>(Cast(New(), X::StaticType())));
  }

  // Whether a new object only consists of zeros: true for plain values like ids and cells.
  bool IsZeroByDefault() const;

  // The base class's fields come first, then its own in the order of their declaration.
  std::span<const FieldInfo> Fields() const;
  const MethodInfo* FindMethod(std::string_view name) const;

  // Marks are labels in a class's description. Each may have a list of types.
  bool HasOwnMark(std::string_view mark) const;
  bool HasMark(std::string_view mark) const;  // also checks the base classes
  std::span<const TypeInfo* const> MarkTypes(std::string_view mark) const;

  // Null for a type that is no enumeration.
  const EnumInfo* Enum() const;
  // Only set for records that are a single text, or have their own MessagePack format.
  const TextForm* Text() const;
  const MsgPackForm* MsgPack() const;
  // The number of elements in the MessagePack array; -1 for a type that can't be sent as MessagePack.
  int MsgPackCount() const;
  // For each MessagePack key, the index of its field in Fields(); -1 for a gap.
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
// Extracts the name of an enumeration from the compiler's text "... [with E = game::Door::State; ...]".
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

// The description of a type. Also works for enumerations.
template <class T>
const TypeInfo& TypeOf() {
  if constexpr (std::is_enum_v<T>) {
    return detail::enumType<T>;
  } else {
    return T::StaticType();
  }
}

// Converts a pointer to a described class or interface to another class or interface of the same object; null when the
// object has no such part. Keeps const.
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

// For classes with virtual functions. GetType() returns the exact type of an object. A derived class without its own
// description uses that of its base, which then has to be its first base.
#define ENGINE_TYPE(X)                                \
  ENGINE_RECORD(X)                                    \
  virtual const ::engine::TypeInfo& GetType() const { \
    return StaticType();                              \
  }

// For interfaces. Classes have to name each interface that they implement in Describe.
#define ENGINE_INTERFACE(X)                                      \
  static const ::engine::TypeInfo& StaticType() {                \
    static constinit ::engine::TypeInfo type{#X, nullptr, true}; \
    return type;                                                 \
  }                                                              \
  virtual const ::engine::TypeInfo& GetType() const = 0;         \
  virtual ~X() = default;
