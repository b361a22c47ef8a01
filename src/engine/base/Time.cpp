/*
 * Calculates with durations and points in time as 64-bit tick counts and converts them to and from
 * text. Times count from the start of 0001-01-01; CalendarTime splits such a count into calendar
 * fields and joins them again, and date texts go through it both ways. LocalTime holds the ticks
 * of the local clock with its offset, so ToUtc has to subtract what From added. Sums and
 * differences stop at the smallest or largest duration instead of overflowing. The parsers read
 * with a TextCursor, which remembers a failure until IsDone is asked.
 */
#include "engine/base/Time.h"

#include <chrono>
#include <cmath>

#include "engine/base/Error.h"
#include "engine/base/Text.h"

namespace engine {

namespace {

constexpr int64_t kSecond = Duration::kTicksPerSecond;
constexpr int64_t kMinute = 60 * kSecond;
constexpr int64_t kHour = 60 * kMinute;
constexpr int64_t kDay = 24 * kHour;

// Tick 0 is midnight of this day, so dividing ticks by kDay gives the days to add to it.
constexpr std::chrono::sys_days kFirstDay{std::chrono::year{1} / 1 / 1};

std::chrono::year_month ToMonth(int year, int month) {
  return std::chrono::year(year) / std::chrono::month(static_cast<unsigned>(month));
}

// Appends ".1234567" without trailing zeros, and nothing for 0.
void AppendFraction(std::string& out, int fraction) {
  // Without this, the loop below would remove all seven zeros and leave the point. Otherwise it
  // stops at a digit other than zero: 5,000,000 becomes ".5".
  if (!fraction) return;
  out += '.';
  AppendPadded(out, fraction, 7);
  while (out.back() == '0') out.pop_back();
}

// Writes no zone; the callers add "Z" or the offset.
std::string DateText(int64_t ticks) {
  const CalendarTime c = CalendarTime::From(ticks);
  std::string out;
  AppendPadded(out, c.year, 4);
  AppendPadded(out += '-', c.month, 2);
  AppendPadded(out += '-', c.day, 2);
  AppendPadded(out += 'T', c.hour, 2);
  AppendPadded(out += ':', c.minute, 2);
  AppendPadded(out += ':', c.second, 2);
  AppendFraction(out, c.fraction);
  return out;
}

// Reads a text from the left. Once something doesn't fit, everything after it fails, too.
class TextCursor {
 public:
  explicit TextCursor(std::string_view text) : _text(text) {}

  bool Take(char c) {
    if (_text.empty() || _text.front() != c) return false;
    _text.remove_prefix(1);
    return true;
  }
  // Unlike Take, which tries an optional character, this records a mismatch. The parsers can so
  // read on to the end and check once.
  void Expect(char c) { _ok &= Take(c); }
  int64_t Number(size_t minDigits, size_t maxDigits) {
    int64_t value = 0;
    size_t count = 0;
    // Stops at maxDigits even if more digits follow; these then fail at the next Expect or in
    // IsDone. The limit also keeps the value from overflowing.
    for (; count < maxDigits && IsDigit(); ++count) value = value * 10 + TakeDigit();
    _ok &= count >= minDigits;
    return value;
  }
  // Reads the digits after a point, in units of 100 ns. Digits beyond the seventh are cut.
  int Fraction() {
    int value = 0, count = 0;
    for (; IsDigit(); ++count) {
      const int digit = TakeDigit();
      // Digits beyond the seventh are read but not used. Shorter fractions are filled up below:
      // ".5" is 5 and then 5,000,000.
      if (count < 7) value = value * 10 + digit;
    }
    _ok &= count > 0;
    for (; count < 7; ++count) value *= 10;
    return value;
  }
  bool IsDigit() const { return !_text.empty() && _text.front() >= '0' && _text.front() <= '9'; }
  bool IsDone() const { return _ok && _text.empty(); }

 private:
  int TakeDigit() {
    const int digit = _text.front() - '0';
    _text.remove_prefix(1);
    return digit;
  }

  std::string_view _text;
  bool _ok = true;
};

}  // namespace

Duration Duration::FromSeconds(double seconds) {
  const double ticks = std::round(seconds * kTicksPerSecond);
  // NaN has to be caught first: it passes both comparisons below, and converting it to an integer
  // is undefined.
  if (std::isnan(ticks)) return Duration();
  // 2^63 is the first double that is too large for int64_t, while -2^63 still fits, hence ">="
  // here and "<" below.
  if (ticks >= 0x1p63) return Max();
  if (ticks < -0x1p63) return Min();
  return Duration(static_cast<int64_t>(ticks));
}

Duration Duration::operator-() const {
  // The subtraction handles the smallest duration, whose negation doesn't fit: the result is Max.
  return Duration() - *this;
}

Duration operator+(Duration a, Duration b) {
  int64_t sum;
  if (!__builtin_add_overflow(a._ticks, b._ticks, &sum)) return Duration(sum);
  // A sum overflows just when both have the same sign, so the sign of one tells the direction.
  return b._ticks > 0 ? Duration::Max() : Duration::Min();
}

Duration operator-(Duration a, Duration b) {
  int64_t difference;
  if (!__builtin_sub_overflow(a._ticks, b._ticks, &difference)) return Duration(difference);
  // Here a negative b is what pushes the difference above the largest value.
  return b._ticks < 0 ? Duration::Max() : Duration::Min();
}

std::string Duration::ToString() const {
  std::string out(_ticks < 0 ? "-" : "");
  // As an unsigned number, the size of the smallest duration fits too.
  const uint64_t ticks = _ticks < 0 ? 0 - static_cast<uint64_t>(_ticks) : static_cast<uint64_t>(_ticks);
  // Days are written if there are any: 26 hours and half a second are "1.02:00:00.5000000".
  if (ticks >= kDay) out += std::to_string(ticks / kDay) + '.';
  AppendPadded(out, static_cast<int64_t>(ticks / kHour % 24), 2);
  AppendPadded(out += ':', static_cast<int64_t>(ticks / kMinute % 60), 2);
  AppendPadded(out += ':', static_cast<int64_t>(ticks / kSecond % 60), 2);
  if (const auto fraction = static_cast<int>(ticks % kSecond)) AppendPadded(out += '.', fraction, 7);
  return out;
}

std::optional<Duration> Duration::Parse(std::string_view text) {
  TextCursor in(text);
  const bool isNegative = in.Take('-');
  // Whether the first number means days or hours shows just afterwards: a point behind it makes it
  // days, as in "1.02:03:04".
  int64_t days = 0, hours = in.Number(1, 8);
  if (in.Take('.')) {
    days = hours;
    hours = in.Number(1, 2);
  }
  in.Expect(':');
  const int64_t minutes = in.Number(1, 2);
  in.Expect(':');
  const int64_t seconds = in.Number(1, 2);
  const int fraction = in.Take('.') ? in.Fraction() : 0;
  // The hours are limited even without days, so "24:00:00" is refused and has to be "1.00:00:00".
  if (!in.IsDone() || hours > 23 || minutes > 59 || seconds > 59) return std::nullopt;
  // Sums negative ticks, because the smallest duration has no positive counterpart.
  int64_t ticks;
  // Eight digits of days can exceed the range, so both steps are checked.
  if (__builtin_mul_overflow(-days, kDay, &ticks) ||
      __builtin_sub_overflow(ticks, hours * kHour + minutes * kMinute + seconds * kSecond + fraction, &ticks))
    return std::nullopt;
  if (isNegative) return Duration(ticks);
  // Without a minus, this value would need a positive counterpart, which doesn't exist.
  if (ticks == std::numeric_limits<int64_t>::min()) return std::nullopt;
  return Duration(-ticks);
}

UtcTime UtcTime::FromUnixSeconds(double seconds) {
  return FromTicks(kUnixEpochTicks) + seconds;
}

UtcTime UtcTime::FromDate(int year, int month, int day, int hour, int minute, int second) {
  // Throws for a date that doesn't exist, such as February 30, because ToTicks checks the fields.
  return UtcTime(CalendarTime{year, month, day, hour, minute, second}.ToTicks());
}

UtcTime UtcTime::Date() const {
  // The remainder is the time of day, since tick 0 is a midnight.
  return UtcTime(_ticks - _ticks % kDay);
}

UtcTime operator+(UtcTime t, Duration d) {
  // Goes through Duration for its addition, which stops at the limits, where adding the plain
  // integers could overflow.
  return UtcTime::FromTicks((Duration::FromTicks(t._ticks) + d).Ticks());
}

UtcTime operator-(UtcTime t, Duration d) {
  return UtcTime::FromTicks((Duration::FromTicks(t._ticks) - d).Ticks());
}

std::string UtcTime::ToString() const {
  return DateText(_ticks) + 'Z';
}

std::optional<UtcTime> UtcTime::Parse(std::string_view text) {
  const auto local = LocalTime::Parse(text);
  // "2024-01-01T02:00+02:00" gives midnight in UTC. A text without a zone has the offset 0 and so
  // counts as UTC.
  return local ? std::optional(local->ToUtc()) : std::nullopt;
}

LocalTime LocalTime::From(UtcTime utc, Duration offset) {
  return {(utc + offset).Ticks(), offset};
}

UtcTime LocalTime::ToUtc() const {
  return UtcTime::FromTicks(ticks) - offset;
}

std::string LocalTime::ToString() const {
  std::string out = DateText(ticks);
  // The sign is written separately and the rest from the absolute value: -90 minutes are "-01:30".
  // Parts of a minute are cut.
  const int64_t minutes = offset.Ticks() / kMinute;
  out += minutes < 0 ? '-' : '+';
  AppendPadded(out, std::abs(minutes) / 60, 2);
  AppendPadded(out += ':', std::abs(minutes) % 60, 2);
  return out;
}

std::optional<LocalTime> LocalTime::Parse(std::string_view text) {
  TextCursor in(text);
  CalendarTime c;
  c.year = static_cast<int>(in.Number(4, 4));
  in.Expect('-');
  c.month = static_cast<int>(in.Number(2, 2));
  in.Expect('-');
  c.day = static_cast<int>(in.Number(2, 2));
  // The time may be missing, and so may the seconds: "2024-05-06" and "2024-05-06 07:08" are both
  // accepted.
  if (in.Take('T') || in.Take(' ')) {
    c.hour = static_cast<int>(in.Number(2, 2));
    in.Expect(':');
    c.minute = static_cast<int>(in.Number(2, 2));
    if (in.Take(':')) c.second = static_cast<int>(in.Number(2, 2));
    if (in.Take('.')) c.fraction = in.Fraction();
  }
  int64_t offset = 0;
  const bool isWest = in.Take('-');
  if (isWest || in.Take('+')) {
    const int64_t hours = in.Number(2, 2);
    // The colon is optional: "+0200" is the same as "+02:00".
    in.Take(':');
    const int64_t minutes = in.Number(2, 2);
    if (hours > 14 || minutes > 59) return std::nullopt;
    offset = (hours * kHour + minutes * kMinute) * (isWest ? -1 : 1);
  } else {
    in.Take('Z');
  }
  // Checks the fields before ToTicks, which would throw for a wrong date instead of returning
  // nothing.
  if (!in.IsDone() || !c.IsValid()) return std::nullopt;
  return LocalTime{c.ToTicks(), Duration::FromTicks(offset)};
}

int CalendarTime::DaysInMonth(int year, int month) {
  // Takes leap years into account: February 2024 has 29 days. The month has to be from 1 to 12.
  const std::chrono::year_month_day_last last = ToMonth(year, month) / std::chrono::last;
  return static_cast<int>(static_cast<unsigned>(last.day()));
}

CalendarTime CalendarTime::From(int64_t ticks) {
  const std::chrono::sys_days day = kFirstDay + std::chrono::days(ticks / kDay);
  const std::chrono::year_month_day date(day);
  CalendarTime c;
  c.year = static_cast<int>(date.year());
  c.month = static_cast<int>(static_cast<unsigned>(date.month()));
  c.day = static_cast<int>(static_cast<unsigned>(date.day()));
  // The ticks are divided by the unit, and the remainder drops the larger units: 26 hours make day
  // 1 and hour 2.
  c.hour = static_cast<int>(ticks / kHour % 24);
  c.minute = static_cast<int>(ticks / kMinute % 60);
  c.second = static_cast<int>(ticks / kSecond % 60);
  c.fraction = static_cast<int>(ticks % kSecond);
  // Sunday is 0 and Saturday 6.
  c.dayOfWeek = static_cast<int>(std::chrono::weekday(day).c_encoding());
  return c;
}

bool CalendarTime::IsValid() const {
  // The month is checked before DaysInMonth is called, which needs a valid one. The day of the
  // week isn't checked, and ToTicks doesn't use it.
  return year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 && day <= DaysInMonth(year, month) &&
         hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60 && fraction >= 0 &&
         fraction < kSecond;
}

int64_t CalendarTime::ToTicks() const {
  if (!IsValid()) throw Argument("There is no such date.");
  const std::chrono::sys_days date = ToMonth(year, month) / day;
  const int64_t days = (date - kFirstDay).count();
  // The constants are int64_t, so the products are calculated in 64 bits. 0001-01-02 01:00 gives
  // one kDay plus one kHour.
  return days * kDay + hour * kHour + minute * kMinute + second * kSecond + fraction;
}

}  // namespace engine
