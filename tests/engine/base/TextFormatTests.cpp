/*
 * Checks the texts made from numbers, durations, dates and format strings with holes. The numbers
 * go through a table of value, format and expected text while the process has a locale with a
 * decimal comma. After that, cultures are named explicitly, which is the one way a comma may get
 * into a text.
 */
#include <cmath>
#include <locale>

#include <gtest/gtest.h>

#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "engine/base/TextFormat.h"

namespace engine {

TEST(TextFormat, FormatsNumbers) {
  struct Case {
    FormatArg value;
    const char* format;
    const char* text;
  };
  // With three sections the sign is judged after rounding: -0.04 becomes zero at one digit and
  // takes the third section, giving "+0". Digits beyond the pattern go in front, so "00-00" gives
  // "12345-67".
  const Case cases[] = {
      {12.45f, "F1", "12.5"},  // rounds the shortest text 12.45, not the binary value just below it
      {12.45, "F1", "12.5"},
      {-0.5f, "F0", "-1"},
      {-0.04f, "F1", "0.0"},
      {999.996, "F", "1000.00"},
      {1e22, "F1", "10000000000000000000000.0"},
      {1234567, "N0", "1,234,567"},
      {-123456, "N0", "-123,456"},
      {1234.5f, "N", "1,234.50"},
      {-0.04f, "0.#", "0"},
      {-0.04f, "+0.#,;-0.#;+0", "+0"},
      {-1.25f, "+0.#,;-0.#;+0", "-1.3"},
      {3.14f, "+0.#,;-0.#;+0", "+3.1"},
      {5, "00", "05"},
      {123, "00", "123"},
      {0.5f, "#.00", ".50"},
      {7, "0.000", "7.000"},
      {1234567.5, "#,##0.##", "1,234,567.5"},
      {1234567, "00-00", "12345-67"},
      {3, "0'0 m'\\#", "30 m#"},
      {255, "X", "FF"},
      {uint8_t{65}, "", "65"},
      {INT64_MIN, "", "-9223372036854775808"},
      {UINT64_MAX, "N0", "18,446,744,073,709,551,615"},
      {0.1f, "", "0.1"},
      {1e-7, "", "1E-07"},
      {NAN, "F1", "NaN"},
      {true, "", "True"},
  };
  // The process locale has a decimal comma, which must not change any text.
  struct WithComma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
  };
  // The locale owns the new facet and deletes it. The old locale is kept because the change
  // affects the whole process.
  const std::locale before = std::locale::global(std::locale(std::locale(), new WithComma()));
  for (const Case& c : cases) EXPECT_EQ(FormatNumber(c.value, c.format), c.text) << c.format;
  EXPECT_EQ(ParseFloat("1.5"), 1.5f);
  std::locale::global(before);

  EXPECT_EQ(FormatNumber(1234.5, "N1", Culture::Find("de-AT")), "1.234,5");
  EXPECT_EQ(FormatNumber(0.5, "", Culture::Find("ru-RU")), "0,5");
}

TEST(TextFormat, FormatsDurationsAndDates) {
  // 3700 s are 1 h 1 min 40 s: mm is the minute within the hour, not 61.
  EXPECT_EQ(FormatDuration(Duration::FromSeconds(3700), "mm\\:ss"), "01:40");
  EXPECT_EQ(FormatDuration(Duration::FromSeconds(125.9), "mm\\_ss"), "02_05");
  // The format writes no sign, and FFF drops the trailing zero of 050.
  EXPECT_EQ(FormatDuration(Duration::FromSeconds(-90061.05), "d'd' h:mm:ss.ff|FFF"), "1d 1:01:01.05|05");
  const LocalTime time = LocalTime::Parse("2026-02-03T00:07:09").value();
  EXPECT_EQ(FormatDateAndTime(time, Culture::Find("en-US")), "2/3/2026 12:07:09 AM");
  EXPECT_EQ(FormatDateAndTime(time, Culture::Find("de-DE")), "03.02.2026 00:07:09");
}

TEST(TextFormat, FillsHoles) {
  const Guid id;
  EXPECT_EQ(Format("{0}/{1} {0:F1} {{{1}}}", 1.25f, std::string("x")), "1.25/x 1.3 {x}");
  EXPECT_EQ(Format("{0} {1:hh\\:mm}", id, Duration::FromHours(2)), "00000000-0000-0000-0000-000000000000 02:00");
  // Holes without an argument, with a name or without an end stay as they are.
  EXPECT_EQ(Format("{2} {name} {0", "a"), "{2} {name} {0");
}

}  // namespace engine
