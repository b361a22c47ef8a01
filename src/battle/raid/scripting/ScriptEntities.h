#pragma once

#include "core/scripting/Properties.h"
#include "engine/entity/Entity.h"

// Converts between engine::Entity and the form in which script variables store entities.
namespace battle {

constexpr engine::Entity ToEntity(const core::EntityData& entity) {
  return {static_cast<uint32_t>(entity.Index), static_cast<uint32_t>(entity.Version)};
}
constexpr core::EntityData ToEntityData(engine::Entity entity) {
  return {static_cast<int32_t>(entity.index), static_cast<int32_t>(entity.version)};
}

}  // namespace battle
