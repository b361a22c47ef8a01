#pragma once

#include <exception>
#include <string_view>

namespace engine::detail {

// Logs at Error what nobody is there to catch.
void LogFailure(std::string_view text, const std::exception_ptr& failure);

}  // namespace engine::detail
