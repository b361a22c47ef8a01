#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "core/serial/TypeResolver.h"
#include "engine/types/ValueKind.h"

namespace core {

// Turns objects of described classes into bytes and back.
class ISerializer {
 public:
  virtual ~ISerializer() = default;

  // Throws when the class can't travel this way.
  template <class T>
  std::vector<uint8_t> Serialize(const T& object) const {
    if constexpr (std::is_polymorphic_v<T>) {
      return Write(object.GetType(), dynamic_cast<const void*>(&object));
    } else {
      return Write(T::StaticType(), &object);
    }
  }
  // For a class that others derive from, ask for a pointer. Bytes that don't hold a T are logged: then the answer is
  // false, and `object` has its default value. Who gives a `reason` gets it instead of the log.
  template <class T>
  bool Deserialize(std::span<const uint8_t> data, T& object, std::string* reason = nullptr) const {
    object = T();
    if (Read(data, engine::valueKind<T>, &object, reason)) return true;
    object = T();
    return false;
  }

 protected:
  virtual std::vector<uint8_t> Write(const engine::TypeInfo& type, const void* object) const = 0;
  virtual bool Read(std::span<const uint8_t> data, const engine::ValueKind& kind, void* value,
                    std::string* reason) const = 0;
};

// The length of a JSON text, then the text.
class JsonSerializer final : public ISerializer {
 public:
  explicit JsonSerializer(const TypeResolver& typeResolver) : _typeResolver(typeResolver) {}

 protected:
  std::vector<uint8_t> Write(const engine::TypeInfo& type, const void* object) const override;
  bool Read(std::span<const uint8_t> data, const engine::ValueKind& kind, void* value,
            std::string* reason) const override;

 private:
  const TypeResolver& _typeResolver;
};

// MessagePack. Operations are written with their type id, to be read as a pointer to an AbstractOperation: null for one
// that this program doesn't know.
class MessagePackSerializer final : public ISerializer {
 public:
  // Whose bytes are read. Of a client's operations all but those that clients may send are refused once their id is
  // read: a few bytes can become a large object.
  enum class Source { Anybody, Clients };
  explicit MessagePackSerializer(Source source = Source::Anybody) : _source(source) {}

 protected:
  std::vector<uint8_t> Write(const engine::TypeInfo& type, const void* object) const override;
  bool Read(std::span<const uint8_t> data, const engine::ValueKind& kind, void* value,
            std::string* reason) const override;

 private:
  const Source _source;
};

}  // namespace core
