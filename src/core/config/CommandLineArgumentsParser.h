#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace core {

// The options of a command line: texts that begin with "-". The next text is the option's parameter unless it is an
// option, too: so "--port -1" are two options. For a repeated option the last parameter is used.
class CommandLineArgumentsParser {
 public:
  // With `verbose`, logs all options.
  explicit CommandLineArgumentsParser(std::span<const std::string> arguments, bool verbose = false);

  static bool IsArgument(std::string_view text) { return text.starts_with('-'); }

  // Option names include their dashes.
  bool Has(std::string_view name) const { return _parameters.Has(name); }
  // Returns the default for a missing option, and an empty text for an option without parameter.
  std::string Get(std::string_view name, std::string_view defaultValue) const;
  // Returns the default for a missing option, and for a parameter that is no number.
  int32_t GetAsInt(std::string_view name, int32_t defaultValue) const;

 private:
  engine::OrderedMap<std::string, std::string> _parameters;
};

}  // namespace core
