/*
 * Defines a script property that holds one preset id and a list property built from it, so that
 * nodes can take presets from the blackboard.
 */
#pragma once

#include "core/scripting/ListProperties.h"
#include "core/values/UniqueId.h"

// Script variables with types of bots.
namespace ai {

class BotPresetIdProperty final : public core::ValueProperty<BotPresetIdProperty, core::UniqueId> {
 public:
  ENGINE_TYPE(BotPresetIdProperty)
  using ValueProperty::ValueProperty;
};
class ListBotPresetIdProperty final : public core::ListProperty<ListBotPresetIdProperty, BotPresetIdProperty> {
 public:
  ENGINE_TYPE(ListBotPresetIdProperty)
};

namespace BotPresetIdPropertyExtension {

// A null property yields a default-constructed id, so callers can pass an optional parameter
// unchecked.
inline core::UniqueId GetUniqueIdValueOrDefault(const BotPresetIdProperty* property) {
  return property ? property->Value : core::UniqueId();
}

}  // namespace BotPresetIdPropertyExtension
}  // namespace ai
