/*
 * Logs errors with the call stack; the template packs its arguments for the overload that takes a
 * span.
 */
#pragma once

#include <span>
#include <string_view>

#include "engine/log/Log.h"

namespace core::LoggerUtils {

void ErrorWithCallstack(const engine::Logger& logger, std::string_view message,
                        std::span<const engine::FormatArg> args);

// Logs an error with the call stack.
template <class... Args>
void ErrorWithCallstack(const engine::Logger& logger, std::string_view message, const Args&... args) {
  // The explicit span type selects that overload instead of this template again.
  ErrorWithCallstack(logger, message, std::span<const engine::FormatArg>(engine::LogArgs<Args...>(args...)));
}

}  // namespace core::LoggerUtils
