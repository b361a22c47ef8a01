/*
 * Builds the text of the current call stack with libbacktrace, which calls AppendCall for each
 * frame to add a line to the string.
 */
#include <backtrace.h>

#include "engine/log/Log.h"
#include "engine/log/ReadableName.h"

namespace engine {

namespace {

int AppendCall(void* out, uintptr_t, const char* file, int line, const char* function) {
  // Returning 0 continues the walk; a frame with neither name nor file adds no line.
  if (!function && !file) return 0;
  std::string& text = *static_cast<std::string*>(out);
  if (!text.empty()) text += '\n';
  text += "at " + (function ? ReadableName(function) : "?");
  if (file) text += " in " + std::string(file) + ":" + std::to_string(line);
  return 0;
}

void IgnoreError(void*, const char*, int) {}  // without debug data the names are missing

}  // namespace

std::string CurrentStackText() {
  static backtrace_state* state = backtrace_create_state(nullptr, 1, IgnoreError, nullptr);
  std::string text;
  // Skips one frame, so that the text starts with the caller of this function.
  backtrace_full(state, 1, AppendCall, IgnoreError, &text);
  return text;
}

}  // namespace engine
