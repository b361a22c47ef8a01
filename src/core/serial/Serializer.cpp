/*
 * Implements the two formats behind ISerializer, whose templates pass the object as an untyped
 * pointer with its type description. Writing lets exceptions through, whereas reading catches
 * those derived from std::exception and returns false, with the message in `reason` or in the log.
 * JSON gets its type ids from the resolver of the serializer; the check of client messages uses
 * the shared registry.
 */
#include "core/serial/Serializer.h"

#include <exception>
#include <optional>
#include <string>
#include <string_view>

#include "core/wire/AbstractOperation.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"

namespace core {

namespace {

std::string_view NameOf(const engine::ValueKind& kind) {
  // Kinds without a type description, for which `type` is null, get a general name for the log.
  return kind.type ? kind.type().Name() : "value";
}

// Reads the id with a reader of its own, so that Read still starts at the first byte. An unknown
// id is refused too, instead of becoming a null operation.
void CheckClientsMaySend(std::span<const uint8_t> operation) {
  const uint16_t id = engine::MsgPackReader(operation).UInt16();
  const engine::TypeInfo* type = engine::TypeRegistry::Shared().FindById(id);
  if (!type || !type->HasOwnMark(kSentByClients))
    throw engine::MsgPackError("Clients don't send " + (type ? std::string(type->Name()) : "id " + std::to_string(id)));
}

engine::JsonOptions PlainOptions(const TypeResolver& typeResolver) {
  engine::JsonOptions options = engine::JsonOptions::Plain();
  options.types = &typeResolver.Types();
  return options;
}

}  // namespace

std::vector<uint8_t> JsonSerializer::Write(const engine::TypeInfo& type, const void* object) const {
  return engine::ToFramedBytes(engine::ObjectToJson(type, object, PlainOptions(_typeResolver)));
}

bool JsonSerializer::Read(std::span<const uint8_t> data, const engine::ValueKind& kind, void* value,
                          std::string* reason) const {
  static const engine::Logger kLog = engine::Logger::Get("JsonSerializer");
  const std::optional<std::string> text = engine::FromFramedBytes(data);
  try {
    // Thrown inside the try block so that incomplete bytes are reported in the same way as bad
    // JSON.
    if (!text) throw engine::JsonError("the bytes are cut short");
    return engine::ValueFromJson(*text, kind, value, PlainOptions(_typeResolver));
  } catch (const std::exception& exception) {
    if (reason)
      *reason = exception.what();
    else
      kLog.Error(exception, "Can't deserialize data {Data} into type {Type}", text, NameOf(kind));
    return false;
  }
}

std::vector<uint8_t> MessagePackSerializer::Write(const engine::TypeInfo& type, const void* object) const {
  engine::MsgPackWriter writer;
  // Operations are declared as their base class, because the receiver reads them as a pointer to
  // AbstractOperation and needs the id to find the class. Other types are declared as themselves.
  const engine::TypeInfo& declared = type.IsA<AbstractOperation>() ? AbstractOperation::StaticType() : type;
  engine::WriteMsgPackObject(writer, declared, object, type);
  return {writer.Bytes().begin(), writer.Bytes().end()};
}

bool MessagePackSerializer::Read(std::span<const uint8_t> data, const engine::ValueKind& kind, void* value,
                                 std::string* reason) const {
  static const engine::Logger kLog = engine::Logger::Get("MessagePackSerializer");
  try {
    // Applies only when the caller asks for exactly an AbstractOperation, not for another type.
    if (_source == Source::Clients && kind.type && &kind.type() == &AbstractOperation::StaticType())
      CheckClientsMaySend(data);
    engine::MsgPackReader reader(data);
    engine::ReadMsgPackValue(reader, kind, value);
    return true;
  } catch (const std::exception& exception) {
    if (reason)
      *reason = exception.what();
    else
      kLog.Error(exception, "Can't deserialize data into type (Type={Type})", NameOf(kind));
    // The value may be partly filled by now; Deserialize resets it after a false result.
    return false;
  }
}

}  // namespace core
