#pragma once

#include <bit>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "engine/types/EnumInfo.h"
#include "engine/types/FieldInfo.h"
#include "engine/types/TypeData.h"
#include "engine/types/ValueKind.h"

// Only for source files with Describe functions:
//
//   void ItemListFilterGroup::Describe(engine::TypeBuilder<ItemListFilterGroup>& t) {
//     t.TypeId("ItemListFilterGroup").Base<AbstractFilter>().Implements<IFilterGroup>();
//     t.Field("_filtersList", &ItemListFilterGroup::_filtersList).Key(0);
//     t.Method("Reset", &ItemListFilterGroup::Reset);
//   }
//
//   void Describe(engine::TypeBuilder<DoorState>& t) {
//     t.Value("Closed", DoorState::Closed).Value("Open", DoorState::Open);
//   }
//
// All texts must stay valid forever: use literals.

namespace engine {

// Sets the options of a field.
class FieldSetup {
 public:
  explicit FieldSetup(FieldInfo& field) : _field(field) {}

  // The index in the MessagePack array. A type without its own keys and without Layout() can't be sent as MessagePack.
  FieldSetup& Key(int key) {
    _field.key = static_cast<int16_t>(key);
    return *this;
  }
  // MessagePack: the field is written, but ignored when reading.
  FieldSetup& Dropped() {
    _field.isDropped = true;
    return *this;
  }
  // JSON: the field is read, but never written.
  FieldSetup& NotWritten() {
    _field.isWritten = false;
    return *this;
  }

 private:
  FieldInfo& _field;
};

// The part of a builder that doesn't depend on the type. TypeInfo makes it.
class TypeBuilderBase {
 public:
  TypeBuilderBase(const TypeInfo& type, TypeData& data) : _type(type), _data(data) {}

 protected:
  void AddBase(const TypeInfo& base, ptrdiff_t offset);
  void AddInterface(const TypeInfo& interface, ptrdiff_t offset);
  FieldInfo& AddField(const char* name, const ValueKind& kind, ptrdiff_t offset);
  void AddMethod(std::string_view name, MethodInfo::Argument argument, const TypeInfo* argumentType,
                 const MemberPointer& method, bool (*call)(const MethodInfo&, void*, const AnyValue&));
  void AddMark(std::string_view name, std::initializer_list<const TypeInfo*> types);
  void AddValue(std::string_view name, int64_t value, size_t size, bool isSigned);
  TypeData& Data() { return _data; }

  void SetSetter(FieldInfo& field, const MemberPointer& setter, bool (*assign)(const FieldInfo&, void*, ValueReader));

  // Returns the stored pointer to a member function. P has to be exactly the stored type.
  template <class P>
  static P Load(const MethodInfo& method) {
    return std::bit_cast<P>(method._method);
  }
  template <class P>
  static P Load(const FieldInfo& field) {
    return std::bit_cast<P>(field._setter);
  }
  static void* Owner(const FieldInfo& field, void* object) {
    return static_cast<std::byte*>(object) + field._ownerOffset;
  }

 private:
  const TypeInfo& _type;
  TypeData& _data;
};

// Describes a class or record. A TypeBuilder has no members besides those of its base: TypeInfo, which doesn't know T,
// makes a TypeBuilderBase and passes it as the builder.
template <class T>
class TypeBuilder : public TypeBuilderBase {
 public:
  // The stable text from which the 16-bit id is calculated. May differ from the class's name.
  TypeBuilder& TypeId(std::string_view text) {
    Class().typeIdText = text;
    return *this;
  }
  template <class B>
  TypeBuilder& Base() {
    Class();
    AddBase(B::StaticType(), OffsetOf<B>());
    return *this;
  }
  // Name every interface, even those that another interface extends.
  template <class... I>
  TypeBuilder& Implements() {
    Class();
    (AddInterface(I::StaticType(), OffsetOf<I>()), ...);
    return *this;
  }
  // For a class without any content: the Describe function of a concrete class has to call at least one function.
  void Nothing() { Class(); }
  // A mark that code looks up by its name.
  TypeBuilder& Mark(std::string_view name, std::initializer_list<const TypeInfo*> types = {}) {
    Class();
    AddMark(name, types);
    return *this;
  }

  // Stores a pointer to a field as its offset in the class. Inlined, because that compiles faster than a function for
  // every field.
  template <class M, class O>
  [[gnu::always_inline]] FieldSetup Field(const char* name, M O::*member) {
    M T::*own = member;
    Class();
    return FieldSetup(AddField(name, valueKind<M>, __builtin_bit_cast(ptrdiff_t, own)));
  }
  // Readers pass the new value to the setter instead of storing it. They do this after all plain fields.
  template <class M, class O, class P, class A>
  FieldSetup Field(const char* name, M O::*member, void (P::*setter)(A)) {
    using Setter = void (T::*)(A);
    Setter own = setter;
    M T::*ownMember = member;
    Class();
    FieldInfo& field = AddField(name, valueKind<M>, __builtin_bit_cast(ptrdiff_t, ownMember));
    SetSetter(field, std::bit_cast<MemberPointer>(own), [](const FieldInfo& info, void* object, ValueReader read) {
      M value = *static_cast<const M*>(info.In(object));
      if (!read(&value)) return false;
      (static_cast<T*>(Owner(info, object))->*Load<Setter>(info))(std::move(value));
      return true;
    });
    return FieldSetup(field);
  }

  // For methods that files or messages call by name, without an argument or with one: a number, a text or a pointer to
  // a described object.
  template <class R, class O>
  TypeBuilder& Method(std::string_view name, R (O::*method)()) {
    Class();
    R (T::*own)() = method;
    AddMethod(name, MethodInfo::Argument::None, nullptr, std::bit_cast<MemberPointer>(own),
              [](const MethodInfo& info, void* object, const AnyValue&) {
                (static_cast<T*>(object)->*Load<R (T::*)()>(info))();
                return true;
              });
    return *this;
  }
  template <class R, class O, class A>
  TypeBuilder& Method(std::string_view name, R (O::*method)(A)) {
    using Value = std::remove_cvref_t<A>;
    using Argument = MethodInfo::Argument;
    Class();
    R (T::*own)(A) = method;
    auto add = [&](Argument argument, const TypeInfo* type, auto convert) {
      AddMethod(name, argument, type, std::bit_cast<MemberPointer>(own),
                [](const MethodInfo& info, void* object, const AnyValue& value) {
                  auto converted = decltype(convert)()(value);
                  if (!converted) return false;
                  (static_cast<T*>(object)->*Load<R (T::*)(A)>(info))(static_cast<A>(*converted));
                  return true;
                });
    };
    if constexpr (std::is_pointer_v<Value>) {
      using Object = std::remove_cv_t<std::remove_pointer_t<Value>>;
      add(Argument::Object, &Object::StaticType(), [](const AnyValue& value) {
        Object* object = value.AsObject<Object>();
        return object || value.IsNull() ? std::optional(object) : std::nullopt;
      });
    } else if constexpr (std::is_floating_point_v<Value>) {
      add(Argument::Float, nullptr, [](const AnyValue& value) { return value.AsDouble(); });
    } else if constexpr (std::is_integral_v<Value> || std::is_enum_v<Value>) {
      add(Argument::Int, nullptr, [](const AnyValue& value) {
        std::optional<int64_t> number = value.AsInt64();
        return number && static_cast<int64_t>(static_cast<Value>(*number)) == *number ? number : std::nullopt;
      });
    } else {
      add(Argument::Text, nullptr, [](const AnyValue& value) { return value.AsText(); });
    }
    return *this;
  }

  // For a record that is a single text in files. `Write` is a member function without parameters that returns
  // std::string, `Parse` a static one that returns std::optional<T>.
  template <auto Write, auto Parse>
  TypeBuilder& AsText() {
    static constexpr TextForm form{
        [](const void* value) -> std::string { return (static_cast<const T*>(value)->*Write)(); },
        [](std::string_view text, void* value) {
          std::optional<T> parsed = Parse(text);
          if (parsed) *static_cast<T*>(value) = *parsed;
          return parsed.has_value();
        }};
    Class().text = &form;
    return *this;
  }

  // For a record with its own MessagePack format, by functions void(MsgPackWriter&, const T&) and void(MsgPackReader&,
  // T&).
  template <auto Write, auto Read>
  TypeBuilder& AsMsgPack() {
    static constexpr MsgPackForm form{
        [](MsgPackWriter& w, const void* value) { Write(w, *static_cast<const T*>(value)); },
        [](MsgPackReader& r, void* value) { Read(r, *static_cast<T*>(value)); }};
    Class().msgPack = &form;
    return *this;
  }
  // Sets the minimum length of the MessagePack array: for records that end with gaps, or add no keys to their base.
  TypeBuilder& Layout(int count) {
    Class().msgPackCount = count;
    return *this;
  }

 private:
  // Called by all functions for classes. Not inlined, because it would be compiled for each field.
  [[gnu::noinline]] TypeData& Class() {
    TypeData& data = Data();
    data.isDescribed = true;
    data.isPolymorphic = std::is_polymorphic_v<T>;
    if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
      data.create = []() -> void* { return new T(); };
      data.destroy = [](void* object) { delete static_cast<T*>(object); };
    }
    return data;
  }
  template <class B>
  static ptrdiff_t OffsetOf() {
    static_assert(std::is_base_of_v<B, T>);
    // any address works: without virtual bases, the offset of a base is constant
    auto* object = reinterpret_cast<T*>(uintptr_t{1} << 16);
    return reinterpret_cast<std::byte*>(static_cast<B*>(object)) - reinterpret_cast<std::byte*>(object);
  }
};

// Describes an enumeration. The names are used in files and texts.
template <class E>
requires std::is_enum_v<E>
class TypeBuilder<E> : public TypeBuilderBase {
 public:
  TypeBuilder& Value(std::string_view name, E value) {
    using Number = std::underlying_type_t<E>;
    AddValue(name, static_cast<int64_t>(value), sizeof(Number), std::is_signed_v<Number>);
    return *this;
  }
};

}  // namespace engine
