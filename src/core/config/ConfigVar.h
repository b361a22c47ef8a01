#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Flags.h"

namespace core {

// A variable that configures the program: a text with a name and a default, which can also be read as a number or a
// switch. The text is converted when it is set, so that reading is fast.
class ConfigVar {
 public:
  // The properties of a config variable. Flags.
  enum class Flag : uint8_t {
    None = 0,
    Save = 2,
    SendToServer = 4,  // clients may send the value along when they join a battle
    SentToClient = 8
  };

  // The value is empty until the first reset.
  ConfigVar(std::string name, std::string description, std::string defaultValue, Flag flags = Flag::None);
  ConfigVar(const ConfigVar&) = delete;
  ConfigVar& operator=(const ConfigVar&) = delete;

  const std::string& Name() const { return _name; }
  const std::string& Description() const { return _description; }
  const std::string& DefaultValue() const { return _defaultValue; }
  bool Has(Flag flag) const;

  const std::string& Value() const { return _value; }
  int32_t IntValue() const { return _intValue; }    // 0 unless the text is a whole number: "300.0" gives 0
  float FloatValue() const { return _floatValue; }  // 0 unless the text is a number, with "."
  bool BoolValue() const { return _value == "true"; }

  void SetValue(std::string_view value);
  void ResetToDefault() { SetValue(_defaultValue); }

 private:
  const std::string _name;
  const std::string _description;
  const std::string _defaultValue;
  const Flag _flags;
  std::string _value;
  int32_t _intValue = 0;
  float _floatValue = 0;
};
ENGINE_FLAGS(ConfigVar::Flag);

}  // namespace core
