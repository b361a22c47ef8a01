/*
 * Checks the reading of numbers, the handling of UTF-8, the change of case and the escaping of
 * markup, mostly with inputs at the edge of what is accepted.
 */
#include <cmath>

#include <gtest/gtest.h>

#include "engine/base/Text.h"

namespace engine {

TEST(Text, ParsesWholeNumbersOnly) {
  for (auto [text, value] : {std::pair{" +45 ", 45}, {"-2147483648", INT32_MIN}, {"007", 7}})
    EXPECT_EQ(ParseInt32(text), value) << text;
  for (const char* text : {"", " ", "+", "+-5", "300.0", "1e3", "2147483648", "4 5", "0x10"})
    EXPECT_FALSE(ParseInt32(text)) << text;
  // Numbers that are too large become infinite and those that are too small become zero; neither
  // counts as broken.
  for (auto [text, value] : {std::pair{"300.0", 300.f},
                             {" 1e3", 1000.f},
                             {"+.5", 0.5f},
                             {"1e99", INFINITY},
                             {"-1e-99", 0.f},
                             {"-Infinity", -INFINITY}})
    EXPECT_EQ(ParseFloat(text), value) << text;
  for (const char* text : {"", "1,5", "inf", "nan", "1e", "0x1p3", "1_000"}) EXPECT_FALSE(ParseFloat(text)) << text;
}

TEST(Text, ChecksAndSplitsUtf8) {
  // The four characters take 1, 2, 3 and 4 bytes.
  const std::string text = "a\u00E9\u20AC\U0001F600";
  EXPECT_TRUE(IsValidUtf8(text));
  // The replacement character is valid text itself and must not be mistaken for a sign of broken
  // input.
  EXPECT_TRUE(IsValidUtf8("\uFFFD"));
  EXPECT_EQ(CountCharacters(text), 4u);
  std::string copy;
  // TakeCharacter shortens rest from the front, which is what ends this loop.
  for (std::string_view rest = text; !rest.empty();) AppendCharacter(copy, TakeCharacter(rest));
  EXPECT_EQ(copy, text);
  // In this order: a lone continuation byte, an overlong form, half of a surrogate pair, a code point beyond the last,
  // and a character that is cut off.
  for (const char* broken : {"12345678\x80", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80", "\xE2\x82"})
    EXPECT_FALSE(IsValidUtf8(broken));
}

TEST(Text, CaseIsTheSameInEveryLanguage) {
  EXPECT_EQ(ToUpperInvariant("mix 1 \u00E4\u00FF\u0161\u03C9\u0436\u0451\u00DF"),
            "MIX 1 \u00C4\u0178\u0160\u03A9\u0416\u0401\u00DF");
  // Both small forms of sigma share one capital, so the way back can't restore the final form.
  EXPECT_EQ(ToUpperInvariant("\u03C3\u03C2"), "\u03A3\u03A3");
  EXPECT_EQ(ToLowerInvariant("\u03A3"), "\u03C3");
  EXPECT_EQ(ToLowerInvariant("MIX 1 \u00C4\u0178\u0160\u03A9\u0416\u0401"),
            "mix 1 \u00E4\u00FF\u0161\u03C9\u0436\u0451");
}

TEST(Text, EscapedMarkupOpensNoTag) {
  EXPECT_EQ(EscapeMarkup("<b>x</b>").find("<b"), std::string::npos);
  EXPECT_EQ(EscapeMarkup("a > b"), "a > b");
}

}  // namespace engine
