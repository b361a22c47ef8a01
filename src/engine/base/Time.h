#pragma once

#include <compare>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A duration in units of 100 ns. The smallest and the largest value are usable; sums are limited to them.
class Duration {
 public:
  static constexpr int64_t kTicksPerSecond = 10'000'000;

  constexpr Duration() = default;
  static constexpr Duration FromTicks(int64_t ticks) { return Duration(ticks); }
  // Rounds to the nearest 100 ns and limits the result; NaN counts as 0.
  static Duration FromSeconds(double seconds);
  static Duration FromMilliseconds(double milliseconds) { return FromSeconds(milliseconds / 1000); }
  static Duration FromMinutes(double minutes) { return FromSeconds(minutes * 60); }
  static Duration FromHours(double hours) { return FromSeconds(hours * 3600); }
  static Duration FromDays(double days) { return FromSeconds(days * 86400); }
  static constexpr Duration Min() { return Duration(std::numeric_limits<int64_t>::min()); }
  static constexpr Duration Max() { return Duration(std::numeric_limits<int64_t>::max()); }

  constexpr int64_t Ticks() const { return _ticks; }
  double Seconds() const { return static_cast<double>(_ticks) / kTicksPerSecond; }
  double Milliseconds() const { return static_cast<double>(_ticks) / (kTicksPerSecond / 1000); }
  double Minutes() const { return Seconds() / 60; }
  double Hours() const { return Seconds() / 3600; }
  double Days() const { return Seconds() / 86400; }

  // The format in files: "[-][d.]hh:mm:ss[.fffffff]".
  std::string ToString() const;
  static std::optional<Duration> Parse(std::string_view text);

  Duration operator-() const;
  Duration& operator+=(Duration other) { return *this = *this + other; }
  Duration& operator-=(Duration other) { return *this = *this - other; }
  friend Duration operator+(Duration a, Duration b);
  friend Duration operator-(Duration a, Duration b);
  friend constexpr auto operator<=>(Duration, Duration) = default;

 private:
  constexpr explicit Duration(int64_t ticks) : _ticks(ticks) {}

  int64_t _ticks = 0;
};

// A time in UTC, counted in units of 100 ns since 0001-01-01T00:00Z. Min (the default) and Max can be used as special
// values: every sum is limited to them.
class UtcTime {
 public:
  static constexpr int64_t kUnixEpochTicks = 621'355'968'000'000'000;
  static constexpr int64_t kMaxTicks = 3'155'378'975'999'999'999;  // 9999-12-31T23:59:59.9999999

  constexpr UtcTime() = default;
  // Limits the value to the range from Min to Max.
  static constexpr UtcTime FromTicks(int64_t ticks) {
    return UtcTime(ticks < 0 ? 0 : ticks > kMaxTicks ? kMaxTicks : ticks);
  }
  static UtcTime FromUnixSeconds(double seconds);
  // Throws for a date that doesn't exist.
  static UtcTime FromDate(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  static constexpr UtcTime Min() { return UtcTime(); }
  static constexpr UtcTime Max() { return UtcTime(kMaxTicks); }

  constexpr int64_t Ticks() const { return _ticks; }
  double UnixSeconds() const { return static_cast<double>(_ticks - kUnixEpochTicks) / Duration::kTicksPerSecond; }
  // The start of the same day.
  UtcTime Date() const;

  // The format "2026-12-22T17:40:37.1234567Z", with the fraction's trailing zeros left out. Parse also accepts an
  // offset; a text without a time zone means UTC.
  std::string ToString() const;
  static std::optional<UtcTime> Parse(std::string_view text);

  UtcTime& operator+=(Duration d) { return *this = *this + d; }
  UtcTime& operator-=(Duration d) { return *this = *this - d; }
  friend UtcTime operator+(UtcTime t, Duration d);
  friend UtcTime operator-(UtcTime t, Duration d);
  friend Duration operator-(UtcTime a, UtcTime b) { return Duration::FromTicks(a._ticks - b._ticks); }
  friend UtcTime operator+(UtcTime t, double seconds) { return t + Duration::FromSeconds(seconds); }
  friend UtcTime operator-(UtcTime t, double seconds) { return t - Duration::FromSeconds(seconds); }
  friend constexpr auto operator<=>(UtcTime, UtcTime) = default;

 private:
  constexpr explicit UtcTime(int64_t ticks) : _ticks(ticks) {}

  int64_t _ticks = 0;
};

// A local time: the local date and time as a count of 100 ns, and the offset to UTC (local minus UTC).
struct LocalTime {
  int64_t ticks = 0;
  Duration offset;

  static LocalTime From(UtcTime utc, Duration offset);
  UtcTime ToUtc() const;

  // The format "2026-12-22T18:40:37.1234567+01:00". Parse treats a text without a time zone as UTC.
  std::string ToString() const;
  static std::optional<LocalTime> Parse(std::string_view text);

  friend constexpr bool operator==(const LocalTime&, const LocalTime&) = default;
};

// The date and time of a count of 100 ns since 0001-01-01.
struct CalendarTime {
  int year = 1, month = 1, day = 1;  // month and day start at 1
  int hour = 0, minute = 0, second = 0;
  int fraction = 0;   // in units of 100 ns
  int dayOfWeek = 1;  // 0 is Sunday

  static CalendarTime From(int64_t ticks);
  // Whether the date and time exist; ignores `dayOfWeek`.
  bool IsValid() const;
  // Throws for an invalid date or time.
  int64_t ToTicks() const;

  static int DaysInMonth(int year, int month);
};

}  // namespace engine
