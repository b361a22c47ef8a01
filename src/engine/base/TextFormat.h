#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/Culture.h"
#include "engine/base/Time.h"

namespace engine {

// An argument for formatting functions, only valid during the call. Accepts numbers, texts, durations and all types
// with a function `std::string ToString() const`.
class FormatArg {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, UInt, Float, Double, Text, Duration, Object };
  using Append = void (*)(std::string& out, const void* object);

  FormatArg(std::nullptr_t) : _kind(Kind::Null) {}
  FormatArg(char) = delete;  // ambiguous: pass a number or a text
  FormatArg(std::same_as<bool> auto value) : _kind(Kind::Bool), _uint(value) {}
  FormatArg(std::signed_integral auto value) : _kind(Kind::Int), _int(value) {}
  template <std::unsigned_integral T>
  requires(!std::same_as<T, bool>) FormatArg(T value) : _kind(Kind::UInt), _uint(value) {}
  FormatArg(float value) : _kind(Kind::Float), _float(value) {}
  FormatArg(double value) : _kind(Kind::Double), _double(value) {}
  FormatArg(Duration value) : _kind(Kind::Duration), _int(value.Ticks()) {}
  template <class T>
  requires std::convertible_to<const T&, std::string_view> FormatArg(const T& text)
      : FormatArg(std::string_view(text), 0) {}
  template <class T>
  requires requires(const T& object) {
    { object.ToString() } -> std::convertible_to<std::string>;
  }
  FormatArg(const T& object)
      : FormatArg(&object, [](std::string& out, const void* o) { out += static_cast<const T*>(o)->ToString(); }) {}
  // For types with another conversion to text.
  FormatArg(const void* object, Append append) : _kind(Kind::Object), _object{object, append} {}

  Kind GetKind() const { return _kind; }

  // Without a format, writes integers without grouping, floats as the shortest text that reads back the same, bools as
  // True and False, and nothing for null. Numbers accept these formats:
  //   N0          grouped, no decimals (N: 2)
  //   F, F1, F3   2, 1, 3 decimals
  //   X           upper-case hexadecimal without leading zeros
  //   00, 0.#, +0.#;-0.#;+0   required (0) and optional (#) digits, a comma between them for grouping; sections for
  //               positive, negative and zero values, which includes all that are printed as zero
  // Rounds the shortest decimal text of the value, halves away from zero, and never prints "-0". Durations accept
  // the formats of FormatDuration.
  void AppendTo(std::string& out, std::string_view format = {}, const Culture& culture = Culture::Invariant()) const;

 private:
  struct Object {
    const void* object;
    Append append;
  };

  FormatArg(std::string_view text, int) : _kind(Kind::Text), _text(text) {}

  Kind _kind;
  union {
    int64_t _int;
    uint64_t _uint;
    float _float;
    double _double;
    std::string_view _text;
    Object _object;
  };
};

std::string FormatNumber(const FormatArg& value, std::string_view format,
                         const Culture& culture = Culture::Invariant());

// The letters d, h, m, s are the parts of the duration, not totals; f is its fraction, F the same without trailing
// zeros. Repeated letters give more digits. A backslash makes the next character literal, and quotes all characters
// between them; other characters are copied. There is no sign: "mm\:ss" of 3,700 seconds is 01:40.
std::string FormatDuration(Duration value, std::string_view pattern);

// Formats a date like FormatDuration. Letters: d, M, yy, yyyy, H (0 to 23), h (1 to 12), m, s, f, F, tt (AM or PM).
std::string FormatDate(const LocalTime& time, std::string_view pattern);
// Returns the short date and the long time.
std::string FormatDateAndTime(const LocalTime& time, const Culture& culture);

// Replaces {0}, {1:F1} ... in a pattern by the arguments; {{ and }} are braces. Numbers without an argument stay.
std::string FormatList(const Culture& culture, std::string_view pattern, std::span<const FormatArg> args);

template <class... Args>
std::string Format(const Culture& culture, std::string_view pattern, const Args&... args) {
  const FormatArg list[] = {FormatArg(args)..., nullptr};
  return FormatList(culture, pattern, std::span(list, sizeof...(args)));
}
template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
  return Format(Culture::Invariant(), pattern, args...);
}

}  // namespace engine
