#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"

namespace core {

// The options of a command line: texts that begin with "-", each with the text behind it as its parameter unless that
// is an option, too. So "--port -1" are two options. Of a repeated one the last parameter counts.
class CommandLineArgumentsParser {
 public:
  // Logs what it finds when verbose.
  explicit CommandLineArgumentsParser(std::span<const std::string> arguments, bool verbose = false);

  static bool IsArgument(std::string_view text) { return text.starts_with('-'); }

  // Names are given with their dashes.
  bool Has(std::string_view name) const { return _parameters.Has(name); }
  // The default stands for a missing option; one without parameter gives an empty text.
  std::string Get(std::string_view name, std::string_view defaultValue) const;
  // The default stands for a parameter that is no number, too.
  int32_t GetAsInt(std::string_view name, int32_t defaultValue) const;

 private:
  engine::OrderedMap<std::string, std::string> _parameters;
};

}  // namespace core
