#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "core/serial/TypeResolver.h"
#include "engine/types/ValueKind.h"

namespace core {

// Converts objects of described classes to bytes and back.
class ISerializer {
 public:
  virtual ~ISerializer() = default;

  // Throws for a class that can't be serialized in this format.
  template <class T>
  std::vector<uint8_t> Serialize(const T& object) const {
    if constexpr (std::is_polymorphic_v<T>) {
      return Write(object.GetType(), dynamic_cast<const void*>(&object));
    } else {
      return Write(T::StaticType(), &object);
    }
  }
  // For a class with derived classes, use a pointer as T. False, with a log entry, for bytes that don't contain a T:
  // then `object` has its default value. If `reason` is given, it gets the error message instead of the log.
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

// Writes the length of a JSON text, then the text.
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

// Writes MessagePack. Operations are written with their type id, and read as a pointer to an AbstractOperation: null
// for an unknown type id.
class MessagePackSerializer final : public ISerializer {
 public:
  // The sender of the bytes. From clients, only operations that clients may send are accepted; others are refused after
  // reading their id, because a few bytes can become a large object.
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
