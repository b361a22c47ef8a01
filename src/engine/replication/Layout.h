#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/Flags.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {

class World;

// How a component's field is stored in a row of 32-bit words, and sent.
enum class FieldForm : uint8_t {
  Signed,     // an integer or enumeration, extended to 32 bits
  Unsigned,   // the same without a sign
  Bool,       // 1 or 0; any other word is read as true
  Quantized,  // a float times its factor, rounded, halves to even; one word per axis
  Float,      // the bits of a float; one word per axis
  Opaque,     // ids and states of random generators: copied unchanged, never predicted
  Reference,  // an entity: the id and the spawn tick of its replica, or 0 for an entity without replica
};

// How an interpolated copy calculates a field between two snapshots.
enum class Smoothing : uint8_t {
  None,         // uses the older value
  Interpolate,  // linear; without a later snapshot, the newest value
  Extrapolate,  // linear; without a later snapshot, continues the movement
  Turn,         // for rotations: like Interpolate, along the shorter way, and normalised
  Angle,        // for degrees: like Interpolate, along the shorter way
};

struct FieldOptions {
  float factor = 0;  // 0: floats are sent unchanged
  Smoothing smoothing = Smoothing::None;
};
// Rounds to steps of 1/factor: Factor(1000) keeps millimetres.
constexpr FieldOptions Factor(float factor, Smoothing smoothing = Smoothing::None) {
  return {factor, smoothing};
}

// One field of a replicated component.
struct FieldLayout {
  std::string name;
  FieldForm form = FieldForm::Signed;
  uint8_t words = 1;
  uint8_t size = 4;  // in memory, in bytes
  uint32_t offset = 0;
  FieldOptions options;
  // For a property with functions instead of a member; written after all plain fields.
  std::function<float(const void*)> get;
  std::function<void(void*, float)> set;

  bool IsForetold() const { return form != FieldForm::Float && form != FieldForm::Opaque; }
};

// Sets of copies (interpolated or predicted) and of receivers (other clients or the owner).
enum class Copies : uint8_t { Interpolated = 1, Predicted = 2, All = 3 };
ENGINE_FLAGS(Copies);
enum class Receivers : uint8_t { Others = 1, Owner = 2, All = 3 };
ENGINE_FLAGS(Receivers);
constexpr bool Includes(Copies copies, bool predicted) {
  return HasAny(copies, predicted ? Copies::Predicted : Copies::Interpolated);
}
constexpr bool Includes(Receivers receivers, bool owner) {
  return HasAny(receivers, owner ? Receivers::Owner : Receivers::Others);
}

// The name of a replica in messages: its id, starting with 1, and the tick in which it was made.
struct ReplicaId {
  int32_t id = 0;
  uint32_t spawnTick = 0;
  friend bool operator==(const ReplicaId&, const ReplicaId&) = default;
};

// Converts between entities and the names of replicas.
class IReplicaNames {
 public:
  virtual ~IReplicaNames() = default;
  virtual ReplicaId NameOf(Entity entity) const = 0;     // zeros for an entity without replica
  virtual Entity FindReplica(ReplicaId name) const = 0;  // null for a replica that doesn't exist here
};

// The state of an interpolated copy between two rows, or of any copy at one row (then both are the same).
struct RowBlend {
  const uint32_t* before = nullptr;
  const uint32_t* after = nullptr;
  float factor = 0;     // 0 for `before`, 1 for `after`; above 1 beyond the newest row
  bool beyond = false;  // there is no later row: `after` is the newest
};

// The layout of one component: which of its fields are sent, in what order and format. Other fields stay as each side
// has them, even when a prediction is corrected. Replicated components have to be plain data that can be copied as
// bytes.
class ComponentLayout {
 public:
  const std::string& Name() const { return _name; }
  const std::string& Variant() const { return _variant; }
  const std::vector<FieldLayout>& Fields() const { return _fields; }
  size_t Words() const { return _words; }  // for a component, or for one element of a list
  size_t Size() const { return _size; }    // in memory, for the same
  bool IsList() const { return _isList; }
  Copies SentTo() const { return _sentTo; }  // the kinds of copies that receive the component
  Copies KeptOn() const { return _keptOn; }  // other copies lose the component; servers always have it
  Receivers SentToOwner() const { return _receivers; }
  bool OnMembers() const { return _onMembers; }  // also sent for linked entities, not only for the root
  uint64_t Hash() const;

  // The component of an entity; null when it has none.
  void* Find(World& world, Entity entity) const { return _find(world, entity); }
  void Remove(World& world, Entity entity) const { _remove(world, entity); }
  // For lists: access to the elements, which move in memory when the list is resized.
  std::span<std::byte> Elements(void* list) const { return _elements(list); }
  void Resize(void* list, size_t count) const { _resize(list, count); }

  void Write(const void* component, uint32_t* words, const IReplicaNames& names) const;
  void Read(void* component, const RowBlend& row, const IReplicaNames& names) const;
  // Copies the replicated fields from another component.
  void Restore(void* component, const void* backup) const;

 private:
  template <class T>
  friend class LayoutBuilder;
  friend class LayoutRegistry;

  std::string _name;
  std::string _variant;
  std::vector<FieldLayout> _fields;
  size_t _words = 0;
  size_t _size = 0;
  bool _isList = false;
  Copies _sentTo = Copies::All;
  Copies _keptOn = Copies::All;
  Receivers _receivers = Receivers::All;
  bool _onMembers = true;
  uint64_t _version = 0;
  void* (*_find)(World&, Entity) = nullptr;
  void (*_remove)(World&, Entity) = nullptr;
  std::span<std::byte> (*_elements)(void*) = nullptr;
  void (*_resize)(void*, size_t) = nullptr;
};

namespace detail {

template <class M>
inline constexpr bool isFloats = std::is_same_v<M, float> || std::is_same_v<M, Vec2> || std::is_same_v<M, Vec3> ||
                                 std::is_same_v<M, Vec4> || std::is_same_v<M, Quat>;

// The format for a member of this type.
template <class M>
FieldLayout FieldOf(FieldOptions options) {
  FieldLayout field{.size = sizeof(M), .options = options};
  if constexpr (std::is_same_v<M, bool>) {
    field.form = FieldForm::Bool;
  } else if constexpr (std::is_integral_v<M>) {
    static_assert(sizeof(M) <= 4, "a field of 64 bits doesn't fit a word");
    field.form = std::is_signed_v<M> ? FieldForm::Signed : FieldForm::Unsigned;
  } else if constexpr (std::is_enum_v<M>) {
    return FieldOf<std::underlying_type_t<M>>(options);
  } else if constexpr (isFloats<M>) {
    field.form = options.factor > 0 ? FieldForm::Quantized : FieldForm::Float;
    field.words = sizeof(M) / 4;
  } else if constexpr (std::is_same_v<M, Entity>) {
    field.form = FieldForm::Reference;
    field.words = 2;
  } else {
    static_assert(std::is_trivially_copyable_v<M> && (sizeof(M) == 4 || sizeof(M) == 16),
                  "name the members of a record one by one");
    field.form = FieldForm::Opaque;
    field.words = sizeof(M) / 4;
  }
  return field;
}

template <class T, class M>
uint32_t OffsetOf(M T::*member) {
  alignas(T) static constexpr std::byte kPlace[sizeof(T)] = {};
  const T& object = reinterpret_cast<const T&>(kPlace);
  return static_cast<uint32_t>(reinterpret_cast<const std::byte*>(&(object.*member)) - kPlace);
}

}  // namespace detail

// Adds fields to the layout of a component. They are sent in the order of addition.
template <class T>
class LayoutBuilder {
 public:
  explicit LayoutBuilder(ComponentLayout& layout) : _layout(layout) {}

  // Supports integers, enumerations, bools, floats and vectors, entities, and ids or generator states of 4 or 16 bytes.
  template <class M>
  LayoutBuilder& Field(std::string name, M T::*member, FieldOptions options = {}) {
    return Add(std::move(name), detail::FieldOf<M>(options), detail::OffsetOf(member));
  }
  // Adds a member of a record in the component.
  template <class Record, class M>
  LayoutBuilder& Field(std::string name, Record T::*record, M Record::*member, FieldOptions options = {}) {
    return Add(std::move(name), detail::FieldOf<M>(options), detail::OffsetOf(record) + detail::OffsetOf(member));
  }
  // Adds a float with functions for reading and writing; it is set after all plain fields.
  LayoutBuilder& Property(std::string name, float (*get)(const T&), void (*set)(T&, float), FieldOptions options = {}) {
    FieldLayout field = detail::FieldOf<float>(options);
    field.get = [get](const void* component) { return get(*static_cast<const T*>(component)); };
    field.set = [set](void* component, float value) { set(*static_cast<T*>(component), value); };
    return Add(std::move(name), std::move(field), 0);
  }

  LayoutBuilder& SendTo(Copies copies) { return _layout._sentTo = copies, *this; }
  LayoutBuilder& KeepOn(Copies copies) { return _layout._keptOn = copies, *this; }
  LayoutBuilder& SendToOwner(Receivers receivers) { return _layout._receivers = receivers, *this; }
  LayoutBuilder& RootOnly() { return _layout._onMembers = false, *this; }
  // Any number. Change it when a field gets another meaning without a change of its name and format: peers with another
  // version can't connect.
  LayoutBuilder& Version(uint64_t version) { return _layout._version = version, *this; }

 private:
  LayoutBuilder& Add(std::string name, FieldLayout field, uint32_t offset) {
    field.name = std::move(name);
    field.offset = offset;
    _layout._words += field.words;
    _layout._fields.push_back(std::move(field));
    return *this;
  }

  ComponentLayout& _layout;
};

}  // namespace engine
