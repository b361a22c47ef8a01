/*
 * Checks Roman numerals at the edges of their range and the fallbacks of localized strings.
 */
#include <gtest/gtest.h>

#include "core/locale/LocalizationUtils.h"
#include "core/locale/RomanNumeralConverter.h"
#include "core/values/LocalizedReference.h"
#include "engine/testing/LogCapture.h"

namespace core {

TEST(RomanNumeralConverter, KnowsItsRange) {
  engine::LogCapture log;
  struct Case {
    int32_t number;
    const char* text;
  };
  for (const Case& c : {Case{4, "IV"}, {1994, "MCMXCIV"}, {3999, "MMMCMXCIX"}, {0, "0"}, {4000, "4000"}, {-1, "-1"}})
    EXPECT_EQ(RomanNumeralConverter::ToRomanNumeral(c.number), c.text);
  // 0, 4000 and -1 lie outside the range, so each comes back as plain digits and logs one error.
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 3);
}

TEST(LocalizationUtils, MissingReferencesShow) {
  EXPECT_EQ(LocalizationUtils::FormatWithLocalization(1234567), "1,234,567");
  EXPECT_EQ(LocalizationUtils::CreateLocalizedString({"Shop", 7}).Entry().id, 7);
  // Entry id 0 counts as a missing reference and yields the table named Missing.
  EXPECT_EQ(LocalizationUtils::CreateLocalizedString({"Shop", 0}).Table(), "Missing");
  EXPECT_FALSE(LocalizationUtils::CreateLocalizedStringOrNullIfEmpty({}));
}

}  // namespace core
