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

// A value on its way into a text; lives as long as the call. Takes numbers, texts, durations and whatever has a
// `std::string ToString() const`.
class FormatArg {
 public:
  enum class Kind : uint8_t { Null, Bool, Int, UInt, Float, Double, Text, Duration, Object };
  using Append = void (*)(std::string& out, const void* object);

  FormatArg(std::nullptr_t) : _kind(Kind::Null) {}
  FormatArg(char) = delete;  // a number or a text? write which one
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
  // For types that know another way to their text.
  FormatArg(const void* object, Append append) : _kind(Kind::Object), _object{object, append} {}

  Kind GetKind() const { return _kind; }

  // An empty format writes integers plainly, floats as the shortest text that reads back the same, bools as True and
  // False, null as nothing. Numbers take these formats:
  //   N0          grouped, no decimals (N: 2)
  //   F, F1, F3   2, 1, 3 decimals
  //   X           upper-case hexadecimal without leading zeros
  //   00, 0.#, +0.#;-0.#;+0   digits that are always there (0) or only when they count (#), a comma between them for
  //               groups; sections for positive, negative and zero, which is whatever prints as zero
  // They round the shortest decimal text of the value in its own width, halves away from zero, and never print a minus
  // before zeros only. Durations take those of FormatDuration.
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

// Letters of a pattern: d, h, m, s are the parts of the duration, not totals; f (F) its fraction (without trailing
// zeros); repeated for more digits. A backslash makes the next character plain, quotes do so for what is between them,
// and anything else stands for itself. There is no sign: "mm\:ss" of 3,700 seconds is 01:40.
std::string FormatDuration(Duration value, std::string_view pattern);

// Like FormatDuration, with the letters d, M, yy, yyyy, H (0 to 23), h (1 to 12), m, s, f, F and tt (AM or PM).
std::string FormatDate(const LocalTime& time, std::string_view pattern);
// Short date and long time.
std::string FormatDateAndTime(const LocalTime& time, const Culture& culture);

// Fills the holes {0}, {1:F1} ... of a pattern; {{ and }} are braces. A hole without argument stays as written.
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
