#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Guid.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Time.h"
#include "engine/types/AnyValue.h"
#include "engine/types/TypeInfo.h"

namespace engine {

// A callback that reads a value of unknown type: gets the value's address, and returns whether it could read the value.
class ValueReader {
 public:
  template <class F>
  explicit ValueReader(F& f) : _context(&f), _call([](void* c, void* value) { return (*static_cast<F*>(c))(value); }) {}
  bool operator()(void* value) const { return _call(_context, value); }

 private:
  void* _context;
  bool (*_call)(void*, void*);
};

// The properties of a C++ type that readers, writers and copy functions need. There is one constant for each type,
// `valueKind<T>`, so its address identifies the type. Most functions are ordinary code that uses this description; only
// the small functions below are compiled for each type.
struct ValueKind {
  enum class Form : uint8_t {
    // Plain memory of `size` bytes.
    Bool,
    Int,
    Float,
    Double,
    Enum,
    Guid,
    UtcTime,
    LocalTime,
    Duration,
    // For std::string, std::vector<uint8_t> and AnyValue.
    Text,
    Bytes,
    Any,
    // These forms use the function pointers below.
    Record,
    Pointer,
    Optional,
    List,
    Map,
    Custom
  };
  static constexpr Form kLastPlain = Form::Duration;

  struct PointerOps {
    // The start of the object and its exact type; empty for a null pointer.
    struct Target {
      void* object = nullptr;
      const TypeInfo* type = nullptr;
    };
    Target (*get)(const void* pointer);
    // Takes over an object, given by its start and its exact type, which has to fit. Null clears the pointer.
    void (*set)(void* pointer, void* object, const TypeInfo* type);
    // Makes both pointers share the object; null for pointers that can't share.
    void (*share)(void* pointer, const void* other);
  };
  struct OptionalOps {
    void* (*get)(const void* optional);  // null for an empty optional
    void* (*emplace)(void* optional);    // makes a new value, and replaces an existing one
    void (*reset)(void* optional);
  };
  struct ListOps {
    void* (*data)(const void* list, size_t& count);  // the distance between elements is `element->size` bytes
    void (*add)(void* list, ValueReader read);       // adds a new element, which `read` fills
    void (*clear)(void* list);
  };
  struct MapOps {
    size_t (*count)(const void* map);
    void* (*entry)(const void* map, size_t place, const void*& key);  // returns the value
    // Returns the value for the key that `readKey` reads. Null when `readKey` returns false.
    void* (*add)(void* map, ValueReader readKey, bool& isNew);
    void (*clear)(void* map);
  };

  Form form;
  bool isSigned = false;  // for Int and Enum
  uint32_t size = 0;
  const TypeInfo& (*type)() = nullptr;  // for Enum and Record; for a Pointer the declared type
  const ValueKind* element = nullptr;   // for Optional, List and Map; for Custom the family
  const ValueKind* key = nullptr;       // for Map
  union {
    const void* none = nullptr;
    const PointerOps* pointer;
    const OptionalOps* optional;
    const ListOps* list;
    const MapOps* map;
    void (*copy)(void* to, const void* from);  // for Custom
  };
};

// A library can add its own value type by specializing this variable to true. Code that reads and writes such fields
// identifies them by the address of their kind; serializers call the library's hook. They are copied by assignment, or
// by a static function CopyField(to, from) of the type.
//
// Instances of a class template with a common base class, such as weak references, use two member types instead:
// `ValueFamily` is the base class, which is a value type itself, and `ValueTarget` is the template's argument. Their
// kind has that of the family as `element`, and the target as `type`.
template <class T>
inline constexpr bool isCustomValue = requires {
  typename T::ValueFamily;
};

namespace detail {

template <class T>
constexpr ValueKind MakeKind();

}  // namespace detail

template <class T>
inline constexpr ValueKind valueKind = detail::MakeKind<T>();

// Copies a value. Owned and shared objects are cloned, except const ones, which stay shared.
void CopyValue(const ValueKind& kind, void* to, const void* from);
// Copies all fields of an object to another of the same type.
void CopyFields(const TypeInfo& type, void* to, const void* from);
// Makes such a copy: for an object with virtual functions, a new object of its exact type in a unique_ptr; otherwise a
// value.
template <class T>
auto DeepCopy(const T& value) {
  if constexpr (std::is_polymorphic_v<T>) {
    const TypeInfo& type = value.GetType();
    std::unique_ptr<T> copy = type.Create<T>();
    CopyFields(type, dynamic_cast<void*>(copy.get()), dynamic_cast<const void*>(&value));
    return copy;
  } else {
    T copy{};
    CopyValue(valueKind<T>, &copy, &value);
    return copy;
  }
}
// Whether the value is 0, false or a record of such values. Never true for texts, lists and the like.
bool IsZero(const ValueKind& kind, const void* value);

namespace detail {

template <class T, template <class...> class Template>
inline constexpr bool isOf = false;
template <class... A, template <class...> class Template>
inline constexpr bool isOf<Template<A...>, Template> = true;

template <class P>
struct PointerFunctions {
  using Element = typename P::element_type;
  using Object = std::remove_const_t<Element>;

  static ValueKind::PointerOps::Target Get(const void* pointer) {
    auto* object = const_cast<Object*>(static_cast<const P*>(pointer)->get());
    if (!object) return {};
    if constexpr (std::is_polymorphic_v<Object>) {
      return {dynamic_cast<void*>(object), &object->GetType()};
    } else {
      return {object, &Object::StaticType()};
    }
  }
  static void Set(void* pointer, void* object, const TypeInfo* type) {
    auto* part = object ? static_cast<Object*>(type->Cast(object, Object::StaticType())) : nullptr;
    static_cast<P*>(pointer)->reset(part);
  }
  static void Share(void* pointer, const void* other) {
    if constexpr (std::is_copy_assignable_v<P>) *static_cast<P*>(pointer) = *static_cast<const P*>(other);
  }
  static constexpr bool kShares = std::is_copy_assignable_v<P> && std::is_const_v<Element>;
  static constexpr ValueKind::PointerOps kOps{&Get, &Set, kShares ? &Share : nullptr};
};

template <class T>
struct OptionalFunctions {
  using Optional = std::optional<T>;

  static void* Get(const void* optional) {
    auto& held = *static_cast<Optional*>(const_cast<void*>(optional));
    return held ? &*held : nullptr;
  }
  static void* Emplace(void* optional) { return &static_cast<Optional*>(optional)->emplace(); }
  static void Reset(void* optional) { static_cast<Optional*>(optional)->reset(); }
  static constexpr ValueKind::OptionalOps kOps{&Get, &Emplace, &Reset};
};

template <class T>
struct ListFunctions {
  using List = std::vector<T>;

  static void* Data(const void* list, size_t& count) {
    auto& held = *static_cast<List*>(const_cast<void*>(list));
    count = held.size();
    return held.data();
  }
  static void Add(void* list, ValueReader read) { read(&static_cast<List*>(list)->emplace_back()); }
  static void Clear(void* list) { static_cast<List*>(list)->clear(); }
  static constexpr ValueKind::ListOps kOps{&Data, &Add, &Clear};
};

template <class T>
struct SetFunctions {
  using Set = OrderedSet<T>;

  static void* Data(const void* set, size_t& count) {
    const auto& held = *static_cast<const Set*>(set);
    count = held.Count();
    return const_cast<T*>(std::to_address(held.begin()));
  }
  static void Add(void* set, ValueReader read) {
    T key{};
    read(&key);
    static_cast<Set*>(set)->Add(std::move(key));
  }
  static void Clear(void* set) { static_cast<Set*>(set)->Clear(); }
  static constexpr ValueKind::ListOps kOps{&Data, &Add, &Clear};
};

template <class Map>
struct MapFunctions {
  static size_t Count(const void* map) { return static_cast<const Map*>(map)->Count(); }
  static void* Entry(const void* map, size_t place, const void*& key) {
    auto entry = static_cast<Map*>(const_cast<void*>(map))->begin() + static_cast<ptrdiff_t>(place);
    key = &entry->first;
    return &entry->second;
  }
  static void* Add(void* map, ValueReader readKey, bool& isNew) {
    typename Map::key_type key{};
    if (!readKey(&key)) return nullptr;
    auto& held = *static_cast<Map*>(map);
    size_t before = held.Count();
    void* value = &held[key];
    isNew = held.Count() > before;
    return value;
  }
  static void Clear(void* map) { static_cast<Map*>(map)->Clear(); }
  static constexpr ValueKind::MapOps kOps{&Count, &Entry, &Add, &Clear};
};

template <class T>
constexpr ValueKind MakeKind() {
  using Form = ValueKind::Form;
  ValueKind kind{.form = Form::Custom, .size = sizeof(T)};
  if constexpr (isCustomValue<T>) {
    kind.copy = [](void* to, const void* from) {
      if constexpr (requires(T & value) { T::CopyField(value, value); }) {
        T::CopyField(*static_cast<T*>(to), *static_cast<const T*>(from));
      } else {
        *static_cast<T*>(to) = *static_cast<const T*>(from);
      }
    };
    if constexpr (requires { typename T::ValueTarget; }) {
      kind.element = &valueKind<typename T::ValueFamily>;
      kind.type = &TypeOf<typename T::ValueTarget>;
    }
  } else if constexpr (std::is_same_v<T, bool>) {
    kind.form = Form::Bool;
  } else if constexpr (std::is_enum_v<T>) {
    kind.form = Form::Enum;
    kind.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
    kind.type = &TypeOf<T>;
  } else if constexpr (std::is_integral_v<T>) {
    kind.form = Form::Int;
    kind.isSigned = std::is_signed_v<T>;
  } else if constexpr (std::is_floating_point_v<T>) {
    kind.form = sizeof(T) == sizeof(float) ? Form::Float : Form::Double;
  } else if constexpr (std::is_same_v<T, Guid>) {
    kind.form = Form::Guid;
  } else if constexpr (std::is_same_v<T, UtcTime>) {
    kind.form = Form::UtcTime;
  } else if constexpr (std::is_same_v<T, LocalTime>) {
    kind.form = Form::LocalTime;
  } else if constexpr (std::is_same_v<T, Duration>) {
    kind.form = Form::Duration;
  } else if constexpr (std::is_same_v<T, std::string>) {
    kind.form = Form::Text;
  } else if constexpr (std::is_same_v<T, std::vector<uint8_t>>) {
    kind.form = Form::Bytes;
  } else if constexpr (std::is_same_v<T, AnyValue>) {
    kind.form = Form::Any;
  } else if constexpr (isOf<T, std::unique_ptr> || isOf<T, std::shared_ptr>) {
    kind.form = Form::Pointer;
    kind.type = &TypeOf<std::remove_const_t<typename T::element_type>>;
    kind.pointer = &PointerFunctions<T>::kOps;
  } else if constexpr (isOf<T, std::optional>) {
    kind.form = Form::Optional;
    kind.element = &valueKind<typename T::value_type>;
    kind.optional = &OptionalFunctions<typename T::value_type>::kOps;
  } else if constexpr (isOf<T, std::vector>) {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "its elements have no address: use std::vector<uint8_t>");
    kind.form = Form::List;
    kind.element = &valueKind<typename T::value_type>;
    kind.list = &ListFunctions<typename T::value_type>::kOps;
  } else if constexpr (isOf<T, OrderedSet>) {
    kind.form = Form::List;
    kind.element = &valueKind<typename T::value_type>;
    kind.list = &SetFunctions<typename T::value_type>::kOps;
  } else if constexpr (isOf<T, OrderedMap>) {
    kind.form = Form::Map;
    kind.key = &valueKind<typename T::key_type>;
    kind.element = &valueKind<typename T::mapped_type>;
    kind.map = &MapFunctions<T>::kOps;
  } else {
    static_assert(std::is_class_v<T>, "no kind of value");
    kind.form = Form::Record;
    kind.type = &TypeOf<T>;
  }
  return kind;
}

}  // namespace detail
}  // namespace engine
