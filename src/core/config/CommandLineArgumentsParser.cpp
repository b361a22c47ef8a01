/*
 * Splits a command line once, in the constructor, into options and their parameters; the getters
 * then only look up the stored texts and fall back to the caller's default.
 */
#include "core/config/CommandLineArgumentsParser.h"

#include "engine/base/Text.h"
#include "engine/log/Log.h"

namespace core {

static const engine::Logger kLog = engine::Logger::Get("CommandLineArgumentsParser");

CommandLineArgumentsParser::CommandLineArgumentsParser(std::span<const std::string> arguments, bool verbose) {
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& argument = arguments[i];
    if (!IsArgument(argument)) continue;
    // The last argument has no successor, so it gets an empty parameter. With "run -port 80 -log",
    // "run" is skipped, "-port" takes "80", and "-log" stays empty.
    const bool hasParameter = i + 1 < arguments.size() && !IsArgument(arguments[i + 1]);
    // Advancing i here consumes the parameter, so that the loop goes on behind it.
    const std::string& parameter = _parameters.Set(argument, hasParameter ? arguments[++i] : std::string());
    if (verbose) kLog.Trace("Parsed arg: {argument} with parameter: {parameter}", argument, parameter);
  }
}

std::string CommandLineArgumentsParser::Get(std::string_view name, std::string_view defaultValue) const {
  const std::string* parameter = _parameters.Find(name);
  return parameter ? *parameter : std::string(defaultValue);
}

int32_t CommandLineArgumentsParser::GetAsInt(std::string_view name, int32_t defaultValue) const {
  const std::string* parameter = _parameters.Find(name);
  return parameter ? engine::ParseInt32(*parameter).value_or(defaultValue) : defaultValue;
}

}  // namespace core
