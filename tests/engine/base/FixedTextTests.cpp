#include <gtest/gtest.h>

#include "engine/base/FixedText.h"

namespace engine {

TEST(FixedText, CutsLongTextsAtWholeCharacters) {
  static_assert(sizeof(FixedText<64>) == 64 && std::is_trivially_copyable_v<FixedText<64>>);
  FixedText<64> text;
  EXPECT_TRUE(text.TryAssign(std::string(61, 'a')));
  EXPECT_FALSE(text.TryAssign(std::string(62, 'b')));
  EXPECT_EQ(text, std::string(61, 'a'));
  std::string longer(60, 'c');
  longer += "\u00E9";
  text.AssignCut(longer);  // one byte too long, and the last character has two bytes
  EXPECT_EQ(text, longer.substr(0, 61));

  FixedText<64> other;
  other.AssignCut("short");
  text.AssignCut("short");
  EXPECT_EQ(std::memcmp(&text, &other, sizeof text), 0);
}

}  // namespace engine
