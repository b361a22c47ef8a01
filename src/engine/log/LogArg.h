#pragma once

#include <array>
#include <cstddef>
#include <exception>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/base/TextFormat.h"
#include "engine/log/ReadableName.h"
#include "engine/types/EnumInfo.h"

namespace engine {

// Converts a value for the log. Types with `std::string ToLogText() const` use that; numbers, texts, ids and vectors
// are written as by Format; described enumerations by name, others as numbers; pointers and optionals as their value,
// or null; lists and maps as their elements, separated by commas; a pair as key=value; exceptions by their message; all
// others by their class name.
template <class T>
FormatArg LogArg(const T& value) {
  if constexpr (requires { value.ToLogText(); }) {
    return FormatArg(&value, [](std::string& out, const void* o) { out += static_cast<const T*>(o)->ToLogText(); });
  } else if constexpr (std::is_convertible_v<const T&, const char*> && !std::is_array_v<T>) {
    const char* text = value;
    return text ? FormatArg(text) : FormatArg(nullptr);
  } else if constexpr (std::is_constructible_v<FormatArg, const T&>) {
    return FormatArg(value);
  } else if constexpr (std::is_enum_v<T>) {
    if constexpr (requires(TypeBuilder<T> & t) { Describe(t); }) {
      return FormatArg(&value, [](std::string& out, const void* o) { out += EnumText(*static_cast<const T*>(o)); });
    } else {
      return FormatArg(static_cast<std::underlying_type_t<T>>(value));
    }
  } else if constexpr (std::is_base_of_v<std::exception, T>) {
    return FormatArg(value.what());
  } else if constexpr (requires { *value, static_cast<bool>(value); }) {
    return value ? LogArg(*value) : FormatArg(nullptr);
  } else if constexpr (requires { value.begin() != value.end(); }) {
    return FormatArg(&value, [](std::string& out, const void* o) {
      bool first = true;
      for (const auto& element : *static_cast<const T*>(o)) {
        if (!first) out += ", ";
        first = false;
        AppendLogArg(out, LogArg(element));
      }
    });
  } else if constexpr (requires { value.first, value.second; }) {
    return FormatArg(&value, [](std::string& out, const void* o) {
      const T& pair = *static_cast<const T*>(o);
      AppendLogArg(out, LogArg(pair.first));
      out += '=';
      AppendLogArg(out, LogArg(pair.second));
    });
  } else {
    return FormatArg(
        &value, [](std::string& out, const void* o) { out += SimpleClassName(typeid(*static_cast<const T*>(o))); });
  }
}

// Writes "null" for null, and other values in the given format.
void AppendLogArg(std::string& out, const FormatArg& arg, std::string_view format = {});

// The arguments of one log call, only valid during the call.
template <class... Args>
class LogArgs {
 public:
  explicit LogArgs(const Args&... args) : _list{LogArg(args)...} {}

  operator std::span<const FormatArg>() const { return _list; }

 private:
  std::array<FormatArg, sizeof...(Args)> _list;
};

// Replaces the placeholders of a log text by the rules of Logger.
std::string FillLogText(std::string_view text, std::span<const FormatArg> args);

}  // namespace engine
