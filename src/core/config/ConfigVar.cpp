/*
 * Keeps a config variable's text and its converted numbers in step: SetValue is the one place that
 * changes them, and a reset goes through it too.
 */
#include "core/config/ConfigVar.h"

#include <utility>

#include "engine/base/Text.h"

namespace core {

ConfigVar::ConfigVar(std::string name, std::string description, std::string defaultValue, Flag flags)
    : _name(std::move(name)),
      _description(std::move(description)),
      _defaultValue(std::move(defaultValue)),
      _flags(flags) {}

bool ConfigVar::Has(Flag flag) const {
  return HasAny(_flags, flag);
}

void ConfigVar::SetValue(std::string_view value) {
  // Skipping equal texts is right even for a new variable, whose empty text goes with the zeros
  // that both numbers start with.
  if (value == _value) return;
  _value = value;
  _intValue = engine::ParseInt32(_value).value_or(0);
  _floatValue = engine::ParseFloat(_value).value_or(0);
}

}  // namespace core
