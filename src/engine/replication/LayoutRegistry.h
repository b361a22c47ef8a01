#pragma once

#include <algorithm>
#include <cstring>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/FixedText.h"
#include "engine/base/Flags.h"
#include "engine/entity/World.h"
#include "engine/replication/BitStream.h"
#include "engine/replication/Layout.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/RemoteCall.h"

namespace engine {

enum class Direction : uint8_t { ToServer = 1, ToClient = 2, Both = 3 };
ENGINE_FLAGS(Direction);

// A type of remote call.
struct CallLayout {
  std::string name;
  Direction direction = Direction::Both;
  std::string form;  // describes the fields, for the hash
  std::function<void(BitWriter&, const void*)> write;
  std::function<void(BitReader&, void*)> read;
  // The message of an entity; null when the entity has another one.
  const void* (*find)(World&, Entity) = nullptr;
  // Makes the entity for a received call. False, without an entity, for an invalid payload.
  bool (*receive)(World&, Entity connection, const CallLayout&, BitReader&) = nullptr;
};

// The type of player command. A program has only one.
struct CommandLayout {
  // Writes the newest commands in an entity's ring.
  std::function<void(World&, Entity, BitWriter&)> write;
  // Reads commands into an entity's ring, ignoring invalid ones. An entity without a ring loses them.
  std::function<void(World&, Entity, BitReader&, uint32_t serverTick)> read;
};

namespace detail {

// Values of calls are written as whole bytes: numbers, enumerations and bools in 4 bytes, texts after their length, ids
// as in memory.
template <class M>
void WriteWhole(BitWriter& writer, const M& value) {
  if constexpr (requires { value.View(); }) {
    writer.Text(value.View(), M::kCapacity);
  } else if constexpr (std::is_enum_v<M>) {
    WriteWhole(writer, static_cast<std::underlying_type_t<M>>(value));
  } else if constexpr (std::is_integral_v<M> && sizeof(M) <= 4) {
    writer.U32(static_cast<uint32_t>(value));
  } else {
    static_assert(std::is_trivially_copyable_v<M>);
    writer.Bytes({reinterpret_cast<const uint8_t*>(&value), sizeof(M)});
  }
}

template <class M>
void ReadWhole(BitReader& reader, M& value) {
  if constexpr (requires { value.View(); }) {
    value.TryAssign(reader.Text(M::kCapacity));
  } else if constexpr (std::is_same_v<M, bool>) {
    value = reader.U32() != 0;
  } else if constexpr ((std::is_integral_v<M> || std::is_enum_v<M>)&&sizeof(M) <= 4) {
    value = static_cast<M>(reader.U32());
  } else if constexpr (isFloats<M>) {
    float floats[sizeof(M) / 4];
    for (float& part : floats) part = reader.F32();
    std::memcpy(&value, floats, sizeof(M));
  } else {
    reader.Bytes({reinterpret_cast<uint8_t*>(&value), sizeof(M)});
  }
}

constexpr uint32_t kCommandsSent = 4;
constexpr uint32_t kCommandsAhead = 64;  // commands that are further from the current tick are invalid

// Writes the newest commands of a ring: their number, the newest tick, then each command with its distance to the
// previous one. The first is written against an all-zero command, the others against the previous one as the reader
// received it, because rounding may have changed that.
template <class Command>
void WriteCommands(const CommandRing<Command>* ring, BitWriter& writer,
                   void (*write)(BitWriter&, const Command&, const Command&),
                   void (*read)(BitReader&, Command&, const Command&)) {
  const uint32_t count = ring ? std::min(ring->Count(), kCommandsSent) : 0;
  writer.Bits(count, 3);
  Command baseline{};
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t at = ring->Count() - 1 - i;
    i == 0 ? writer.U32(ring->Tick(at)) : writer.PackedUInt(ring->Tick(at + 1) - ring->Tick(at), 1);
    const size_t start = writer.LengthInBits();
    write(writer, (*ring)[at], baseline);
    BitReader reader(writer.Data(), start);
    Command received{};
    read(reader, received, baseline);
    baseline = received;
  }
}

template <class Command>
void ReadCommands(CommandRing<Command>* ring, BitReader& reader, uint32_t now,
                  void (*read)(BitReader&, Command&, const Command&)) {
  const uint32_t count = reader.Bits(3);
  Command commands[kCommandsSent]{};
  uint32_t ticks[kCommandsSent]{};
  bool sound[kCommandsSent]{};
  if (count > kCommandsSent) return reader.Fail();
  for (uint32_t i = 0; i < count; ++i) {
    ticks[i] = i == 0 ? reader.U32() : ticks[i - 1] - reader.PackedUInt(1);
    read(reader, commands[i], i == 0 ? Command{} : commands[i - 1]);
    sound[i] = !reader.TakeNotFinite() && ticks[i] - now + kCommandsAhead <= 2 * kCommandsAhead;
  }
  if (!ring || reader.Failed() || reader.BitsLeft() >= 8) return;
  for (uint32_t i = count; i-- > 0;)
    if (sound[i]) ring->Put(ticks[i], commands[i]);
}

}  // namespace detail

template <class Message>
class CallBuilder {
 public:
  explicit CallBuilder(CallLayout& call) : _call(call) {}

  // Adds fixed texts, numbers, vectors and ids, in the order in which they are sent.
  template <class... M>
  void Fields(M Message::*... members) {
    ((_call.form += std::to_string(sizeof(M)) + (std::is_floating_point_v<M> ? 'f'
                                                 : std::is_signed_v<M>       ? 'i'
                                                                             : 'u')),
     ...);
    Through([=](BitWriter& writer, const Message& message) { (detail::WriteWhole(writer, message.*members), ...); },
            [=](BitReader& reader, Message& message) { (detail::ReadWhole(reader, message.*members), ...); });
  }
  // Sets functions for an own format.
  void Through(std::function<void(BitWriter&, const Message&)> write, std::function<void(BitReader&, Message&)> read) {
    _call.write = [write = std::move(write)](BitWriter& writer, const void* message) {
      write(writer, *static_cast<const Message*>(message));
    };
    _call.read = [read = std::move(read)](BitReader& reader, void* message) {
      read(reader, *static_cast<Message*>(message));
    };
  }

 private:
  CallLayout& _call;
};

// Everything that is sent between the worlds of this program: replicated components, remote calls and player commands.
// Servers and clients have to register the same, in the same order, before the first connection of their world.
class LayoutRegistry {
 public:
  LayoutRegistry();  // adds positions in steps of a centimetre, and rotations
  LayoutRegistry(const LayoutRegistry&) = delete;
  LayoutRegistry& operator=(const LayoutRegistry&) = delete;

  // Adds a component. A variant replaces the component's normal layout for replicas whose settings name it.
  template <class T>
  LayoutBuilder<T> Component(std::string name, std::string variant = {}) {
    ComponentLayout& layout = Add<T>(std::move(name), std::move(variant));
    layout._find = [](World& world, Entity entity) -> void* { return world.Get<T>(entity); };
    layout._remove = [](World& world, Entity entity) { world.Remove<T>(entity); };
    return LayoutBuilder<T>(layout);
  }
  // Adds a DynamicList<T>. The fields are those of an element.
  template <class T>
  LayoutBuilder<T> List(std::string name) {
    ComponentLayout& layout = Add<T>(std::move(name), {});
    layout._isList = true;
    layout._find = [](World& world, Entity entity) -> void* { return world.Get<DynamicList<T>>(entity); };
    layout._remove = [](World& world, Entity entity) { world.Remove<DynamicList<T>>(entity); };
    layout._elements = [](void* list) {
      auto& elements = *static_cast<DynamicList<T>*>(list);
      return std::as_writable_bytes(std::span(elements.begin(), elements.end()));
    };
    layout._resize = [](void* list, size_t count) {
      auto& elements = *static_cast<DynamicList<T>*>(list);
      while (elements.Count() > static_cast<int>(count)) elements.RemoveAt(elements.Count() - 1);
      while (elements.Count() < static_cast<int>(count)) elements.Add(T());
    };
    return LayoutBuilder<T>(layout);
  }

  template <class Message>
  CallBuilder<Message> Call(std::string name, Direction direction) {
    CallLayout& call = AddCall(std::move(name), direction);
    call.write = [](BitWriter&, const void*) {};
    call.read = [](BitReader&, void*) {};
    call.find = [](World& world, Entity entity) -> const void* { return world.Get<Message>(entity); };
    call.receive = [](World& world, Entity connection, const CallLayout& layout, BitReader& reader) {
      Message message{};
      layout.read(reader, &message);
      if (reader.Failed() || reader.BitsLeft() > 0 || (world.IsServer() && reader.TakeNotFinite())) return false;
      const Entity entity = world.Create();
      world.Add(entity, std::move(message));
      world.Add(entity, ReceivedFrom{connection});
      return true;
    };
    return CallBuilder<Message>(call);
  }

  // Sets the format of commands. It may use a second command as the baseline, which both sides have.
  template <class Command>
  void Commands(void (*write)(BitWriter&, const Command& value, const Command& baseline),
                void (*read)(BitReader&, Command& value, const Command& baseline)) {
    _commands.write = [write, read](World& world, Entity entity, BitWriter& writer) {
      detail::WriteCommands(world.Get<CommandRing<Command>>(entity), writer, write, read);
    };
    _commands.read = [read](World& world, Entity entity, BitReader& reader, uint32_t now) {
      detail::ReadCommands(world.Get<CommandRing<Command>>(entity), reader, now, read);
    };
  }

  // The layouts for a replica with these variants.
  std::vector<const ComponentLayout*> Select(const std::vector<std::string>& variants) const;
  const std::vector<CallLayout>& Calls() const { return _calls; }
  const CommandLayout& Commands() const { return _commands; }

  // The hash of everything that is sent, compared when connecting. Development versions may leave out the calls.
  uint64_t Hash(bool withCalls = true) const;
  // Further registrations throw.
  void Close() { _closed = true; }

 private:
  template <class T>
  ComponentLayout& Add(std::string name, std::string variant) {
    static_assert(std::is_trivially_copyable_v<T>);
    return AddComponent(std::move(name), std::move(variant), sizeof(T));
  }
  ComponentLayout& AddComponent(std::string name, std::string variant, size_t size);
  CallLayout& AddCall(std::string name, Direction direction);

  std::vector<std::unique_ptr<ComponentLayout>> _components;
  std::vector<CallLayout> _calls;
  CommandLayout _commands;
  bool _closed = false;
};

}  // namespace engine
