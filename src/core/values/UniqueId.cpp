#include "core/values/UniqueId.h"

#include "engine/types/TypeBuilder.h"

namespace core {

std::optional<UniqueId> UniqueId::Parse(std::string_view text) {
  const std::optional<engine::Guid> value = engine::Guid::Parse(text);
  return value ? std::optional(UniqueId{*value}) : std::nullopt;
}

// Reads an id from a file, in which an empty text stands for the empty id.
static std::optional<UniqueId> ParseInFile(std::string_view text) {
  return text.empty() ? UniqueId::Empty : UniqueId::Parse(text);
}

void UniqueId::Describe(engine::TypeBuilder<UniqueId>& t) {
  t.AsText<&UniqueId::ToString, &ParseInFile>();
  t.Field("Value", &UniqueId::Value).Key(0);
}

}  // namespace core
