/*
 * Prints a failure to stderr, with its message if it is a std::exception; a null failure prints
 * nothing.
 */
#include "engine/tasks/TaskLog.h"

#include <cstdio>

namespace engine::detail {

void LogFailure(std::string_view text, const std::exception_ptr& failure) {
  try {
    if (failure) std::rethrow_exception(failure);
  } catch (const std::exception& e) {
    // The precision bounds the text, which needn't end with a zero.
    std::fprintf(stderr, "%.*s: %s\n", static_cast<int>(text.size()), text.data(), e.what());
  } catch (...) {
    std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
  }
}

}  // namespace engine::detail
