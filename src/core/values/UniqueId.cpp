#include "core/values/UniqueId.h"

#include "engine/types/TypeBuilder.h"

namespace core {

std::optional<UniqueId> UniqueId::Parse(std::string_view text) {
  const std::optional<engine::Guid> value = engine::Guid::Parse(text);
  return value ? std::optional(UniqueId{*value}) : std::nullopt;
}

void UniqueId::Describe(engine::TypeBuilder<UniqueId>& t) {
  t.AsText<&UniqueId::ToString, &UniqueId::Parse>();
  t.Field("Value", &UniqueId::Value).Key(0);
}

}  // namespace core
