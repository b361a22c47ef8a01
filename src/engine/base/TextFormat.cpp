/*
 * Formats numbers, durations and other arguments by format strings and fills them into patterns.
 * FormatList finds the holes of a pattern and hands the text behind the colon to
 * FormatArg::AppendTo, which chooses a function by the kind of the argument. Finite numbers with a
 * format other than "X" become a Decimal, so that rounding works on decimal digits instead of
 * binary fractions. AppendDecimal sends N and F formats to AppendFixed and others to AppendCustom,
 * which rounds before it settles on a section. Output is appended to the caller's string.
 */
#include "engine/base/TextFormat.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

namespace engine {

namespace {

// A number as its decimal digits: 0.d1d2d3... times ten to the power of `point`. Zero has none.
class Decimal {
 public:
  explicit Decimal(uint64_t size) {
    _count = static_cast<int>(std::to_chars(_digits, std::end(_digits), size).ptr - _digits);
    // An integer has its point behind the last digit: 1200 has the point at 4 and keeps the digits
    // "12" once the zeros are dropped.
    _point = _count;
    DropZeros();
  }
  // Takes the digits of the shortest text that reads back as the same number.
  template <std::floating_point T>
  explicit Decimal(T size) {
    char text[32];
    const char* end = std::to_chars(text, std::end(text), size, std::chars_format::scientific).ptr;
    const char* exponent = std::find(static_cast<const char*>(text), end, 'e');
    for (const char* c = text; c < exponent; ++c)
      if (*c != '.') _digits[_count++] = *c;
    // from_chars doesn't know a "+", so it is skipped. The exponent counts from behind the first
    // digit, but _point from before it, hence the increment: 12.5 is "1.25e+01" and gets the
    // digits 125 and the point 2.
    std::from_chars(exponent[1] == '+' ? exponent + 2 : exponent + 1, end, _point);
    ++_point;
    DropZeros();
  }

  // Rounds halves away from zero.
  void Round(int decimals) {
    // The number of leading digits that remain. If it is negative, even the first digit lies
    // beyond the place that decides, so the value becomes zero: 0.0009 with two decimals.
    const int kept = _point + decimals;
    if (kept >= _count) return;
    const bool isUp = kept >= 0 && _digits[kept] >= '5';
    _count = std::max(kept, 0);
    // Nines at the end would turn into zeros and are dropped instead, and the digit before them
    // goes up. If none is left, a new 1 moves the point: 9.96 with one decimal keeps "99", which
    // becomes 1 with the point at 2, or 10.
    if (isUp) {
      while (_count > 0 && _digits[_count - 1] == '9') --_count;
      if (_count > 0) {
        ++_digits[_count - 1];
      } else {
        _digits[_count++] = '1';
        ++_point;
      }
    }
    DropZeros();
  }

  bool IsZero() const { return _count == 0; }
  int WholeDigits() const { return IsZero() ? 0 : std::max(_point, 0); }
  int Decimals() const { return std::max(_count - _point, 0); }
  // Returns the digit that stands for ten to the power of `place`.
  char Digit(int place) const {
    // For 12.5 with the point at 2, place 0 is index 1 ("2") and place -1 is index 2 ("5"). Places
    // outside the stored digits are zeros.
    const int at = _point - 1 - place;
    return at >= 0 && at < _count ? _digits[at] : '0';
  }

 private:
  // Keeps the form that the other methods count on: no zeros at the end, and the point at 0 for
  // zero. Otherwise Decimals would be too large and IsZero could miss a zero.
  void DropZeros() {
    while (_count > 0 && _digits[_count - 1] == '0') --_count;
    if (_count == 0) _point = 0;
  }

  char _digits[24];
  int _count = 0;
  int _point = 0;
};

// One of the sections of a format such as "+#,##0.0#".
class Section {
 public:
  // Counts the placeholders in advance, because AppendTo has to know at the first one how many
  // whole places follow. "#,##0.0#" has four whole places, one of them required, and one to two
  // decimals.
  explicit Section(std::string_view pattern) : _pattern(pattern) {
    bool isAfterPoint = false;
    int commasAt = 0;
    ForEach([&](char c, bool isPlain) {
      if (isPlain) return;
      if (c == '.') isAfterPoint = true;
      if (c == ',' && !isAfterPoint) commasAt = _whole;
      if (c != '0' && c != '#') return;
      if (isAfterPoint) {
        ++_mostDecimals;
        if (c == '0') _leastDecimals = _mostDecimals;
      } else {
        // A comma groups just between two whole placeholders; one before the first or behind the
        // last has no effect.
        if (commasAt > 0) _isGrouped = true;
        ++_whole;
        // After the first "0", a "#" counts as required too, since the places to the right of a
        // required digit can't be left out.
        if (c == '0' || _leastWhole > 0) ++_leastWhole;
      }
    });
  }

  int MostDecimals() const { return _mostDecimals; }

  void AppendTo(std::string& out, const Decimal& value, const Culture& culture) const {
    int place = _whole;  // of the previous placeholder
    bool isAfterPoint = false;
    ForEach([&](char c, bool isPlain) {
      if (isPlain) {
        out += c;
      } else if (c == '.') {
        // Leaves out the point if no decimals follow: 5 in "0.#" is "5".
        if (!isAfterPoint && (_leastDecimals > 0 || value.Decimals() > 0)) out += culture.decimalPoint;
        isAfterPoint = true;
        place = 0;
      } else if (c != ',') {
        // The first placeholder also prints the leading digits that have no placeholder.
        int first = place - 1;
        if (place == _whole && !isAfterPoint) first = std::max(first, value.WholeDigits() - 1);
        // With 1234 in "#0", the first placeholder prints places 3 to 1 and the second place 0.
        // Without surplus digits each prints one place, or nothing if AppendDigit refuses it.
        for (--place; first >= place; --first) AppendDigit(out, value, first, culture);
      }
    });
  }

 private:
  // Calls f(character, isPlain) for each character. Plain ones stand for themselves.
  template <class F>
  void ForEach(F f) const {
    char quote = 0;
    for (size_t i = 0; i < _pattern.size(); ++i) {
      const char c = _pattern[i];
      if (quote) {
        c == quote ? void(quote = 0) : f(c, true);
      } else if (c == '\'' || c == '"') {
        quote = c;
      } else if (c == '\\' && i + 1 < _pattern.size()) {
        f(_pattern[++i], true);
      } else {
        f(c, c != '0' && c != '#' && c != '.' && c != ',');
      }
    }
  }
  void AppendDigit(std::string& out, const Decimal& value, int place, const Culture& culture) const {
    // Skips optional places that the value doesn't fill: 1.5 in "0.0#" prints nothing for place
    // -2, as one decimal is required and the value has one.
    if (place < 0 ? -place > std::max(_leastDecimals, value.Decimals())
                  : place >= std::max(_leastWhole, value.WholeDigits()))
      return;
    out += value.Digit(place);
    if (_isGrouped && place > 0 && place % 3 == 0) out += culture.groupSeparator;
  }

  std::string_view _pattern;
  int _whole = 0, _leastWhole = 0;
  int _leastDecimals = 0, _mostDecimals = 0;
  bool _isGrouped = false;
};

void AppendFixed(std::string& out, Decimal value, bool isNegative, int decimals, bool isGrouped,
                 const Culture& culture) {
  value.Round(decimals);
  if (isNegative && !value.IsZero()) out += '-';
  // Starts at place 0 at least, so 0.5 gets its leading zero. Without decimals the loop ends
  // before the point is written.
  for (int place = std::max(value.WholeDigits(), 1) - 1; place >= -decimals; --place) {
    if (place == -1) out += culture.decimalPoint;
    out += value.Digit(place);
    if (isGrouped && place > 0 && place % 3 == 0) out += culture.groupSeparator;
  }
}

// Appends a value in a format with up to three sections: "positive;negative;zero".
void AppendCustom(std::string& out, const Decimal& value, bool isNegative, std::string_view format,
                  const Culture& culture) {
  std::string_view patterns[3];
  size_t count = 0;
  // "<=" lets an empty format, or one that ends with ";", still yield an empty section. Sections
  // behind the third are ignored.
  for (size_t start = 0; count < 3 && start <= format.size(); ++count) {
    const size_t end = std::min(format.find(';', start), format.size());
    patterns[count] = format.substr(start, end - start);
    start = end + 1;
  }

  const bool hasOwnSection = isNegative && !patterns[1].empty();
  Section section(patterns[hasOwnSection]);
  Decimal rounded = value;
  rounded.Round(section.MostDecimals());
  // The rounded value decides, so -0.04 in "+0.#;-0.#;+0" prints "+0". Without a zero section the
  // first one is used, and no minus is written.
  if (rounded.IsZero()) {
    section = Section(patterns[count == 3 && !patterns[2].empty() ? 2 : 0]);
  } else if (isNegative && !hasOwnSection) {
    // The sign goes before the whole section, with its plain characters: -5 in "(0)" is "-(5)".
    out += '-';
  }
  section.AppendTo(out, rounded, culture);
}

void AppendDecimal(std::string& out, const Decimal& value, bool isNegative, std::string_view format,
                   const Culture& culture) {
  // The format mustn't be empty here; the callers handle that case themselves.
  if (format[0] == 'N' || format[0] == 'F') {
    int decimals = 2;
    const char* end = format.data() + format.size();
    // For the letter alone, from_chars reads nothing and leaves the 2 in place. Formats with
    // something else behind the letter, such as "F1x", are taken as custom ones.
    const auto parsed = std::from_chars(format.data() + 1, end, decimals);
    if (parsed.ptr == end && decimals >= 0 && decimals <= 99)
      return AppendFixed(out, value, isNegative, decimals, format[0] == 'N', culture);
  }
  AppendCustom(out, value, isNegative, format, culture);
}

template <class T>
void AppendFloat(std::string& out, T value, std::string_view format, const Culture& culture) {
  // NaN and the infinities have no digits to format and are written by name.
  if (!format.empty() && std::isfinite(value))
    return AppendDecimal(out, Decimal(std::abs(value)), value < 0, format, culture);
  const size_t start = out.size();
  AppendNumber(out, value);
  // Searches from the start of this number, as points in the text before it have to stay.
  if (const size_t point = out.find('.', start); point != out.npos) out.replace(point, 1, culture.decimalPoint);
}

void AppendInteger(std::string& out, uint64_t size, bool isNegative, std::string_view format, const Culture& culture) {
  if (format.empty()) {
    if (isNegative) out += '-';
    AppendPadded(out, size, 1);
  } else if (format == "X") {
    char text[16];
    // Negative numbers appear in two's complement with 64 bits, whatever their type was: -1 gives
    // 16 times F, which just fills the buffer.
    const char* end = std::to_chars(text, std::end(text), isNegative ? 0 - size : size, 16).ptr;
    for (const char* c = text; c < end; ++c) out += *c >= 'a' ? static_cast<char>(*c - 'a' + 'A') : *c;
  } else {
    AppendDecimal(out, Decimal(size), isNegative, format, culture);
  }
}

}  // namespace

void FormatArg::AppendTo(std::string& out, std::string_view format, const Culture& culture) const {
  switch (_kind) {
    case Kind::Null:
      break;
    case Kind::Bool:
      out += _uint ? "True" : "False";
      break;
    case Kind::Int:
      // Negates as unsigned, because the smallest int64_t has no positive counterpart.
      AppendInteger(out, _int < 0 ? 0 - static_cast<uint64_t>(_int) : static_cast<uint64_t>(_int), _int < 0, format,
                    culture);
      break;
    case Kind::UInt:
      AppendInteger(out, _uint, false, format, culture);
      break;
    case Kind::Float:
      AppendFloat(out, _float, format, culture);
      break;
    case Kind::Double:
      AppendFloat(out, _double, format, culture);
      break;
    case Kind::Text:
      out += _text;
      break;
    case Kind::Duration: {
      const Duration duration = Duration::FromTicks(_int);
      out += format.empty() ? duration.ToString() : FormatDuration(duration, format);
      break;
    }
    case Kind::Object:
      _object.append(out, _object.object);
      break;
  }
}

std::string FormatNumber(const FormatArg& value, std::string_view format, const Culture& culture) {
  std::string out;
  value.AppendTo(out, format, culture);
  return out;
}

std::string FormatList(const Culture& culture, std::string_view pattern, std::span<const FormatArg> args) {
  std::string out;
  for (size_t i = 0; i < pattern.size(); ++i) {
    const char c = pattern[i];
    if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
      out += c;
      ++i;
      continue;
    }
    const size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
    // A single "}" and a "{" that is never closed are copied as they are.
    if (end == pattern.npos) {
      out += c;
      continue;
    }
    const std::string_view hole = pattern.substr(i + 1, end - i - 1);
    const size_t colon = std::min(hole.find(':'), hole.size());
    const auto index = ParseUInt64(hole.substr(0, colon));
    if (index && *index < args.size()) {
      // Without a colon the format is empty; the minimum keeps substr from starting behind the
      // end, where it would throw. Braces in the inserted text aren't replaced in turn, since the
      // loop reads just the pattern.
      args[*index].AppendTo(out, hole.substr(std::min(colon + 1, hole.size())), culture);
    } else {
      out += pattern.substr(i, end - i + 1);
    }
    i = end;
  }
  return out;
}

}  // namespace engine
