/*
 * Appends the current call stack to an error message. Without arguments, the message is used
 * unchanged and not treated as a template.
 */
#include "core/utils/LoggerUtils.h"

#include <string>

namespace core::LoggerUtils {

void ErrorWithCallstack(const engine::Logger& logger, std::string_view message,
                        std::span<const engine::FormatArg> args) {
  const std::string text = args.empty() ? std::string(message) : engine::FillLogText(message, args);
  logger.Error(text + "\n" + engine::CurrentStackText());
}

}  // namespace core::LoggerUtils
