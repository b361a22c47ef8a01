/*
 * Checks that the written forms of a Guid lead to the same value, that its four words and its
 * order fit together, and that new ones are random.
 */
#include <gtest/gtest.h>

#include "engine/base/Guid.h"

namespace engine {

TEST(Guid, ReadsAllItsForms) {
  const std::string text = "00112233-4455-6677-8899-aabbccddeeff";
  for (const char* form : {"00112233-4455-6677-8899-AABBCCDDEEFF", " 00112233445566778899aabbccddeeff\n",
                           "{00112233-4455-6677-8899-aabbccddeeff}", "(00112233-4455-6677-8899-aabbccddeeff)",
                           "{0x00112233,0x4455,0X6677,{0x88,0x99,0xaa,0xbb,0xcc,0xdd,0xee,0xff}}"})
    EXPECT_EQ(Guid::Parse(form).value().ToString(), text) << form;
  // The brackets must match, each digit must be hexadecimal, and "0x" must be spelled out.
  for (const char* broken : {"", "{00112233-4455-6677-8899-aabbccddeeff)", "00112233-4455-6677-8899-aabbccddeefg",
                             "{0$00112233,0x4455,0x6677,{0x88,0x99,0xaa,0xbb,0xcc,0xdd,0xee,0xff}}"})
    EXPECT_FALSE(Guid::Parse(broken)) << broken;
}

TEST(Guid, WordsAndOrderFollowTheLayout) {
  const Guid first = Guid::Parse("00000001-0000-0000-0000-000000000000").value();
  const Guid last = Guid::Parse("00000000-0000-0000-0000-000000000001").value();
  EXPECT_EQ(first.Words()[0], 1u);
  // The last byte of the text is the highest byte of the last word: 00 00 00 01 is read as
  // 0x01000000.
  EXPECT_EQ(last.Words()[3], 0x01000000u);
  EXPECT_EQ(Guid::FromWords(last.Words()), last);
  // Ids are ordered by their words; compared byte by byte, the second id would come first.
  EXPECT_LT(Guid::Parse("00000100-0000-0000-0000-000000000000").value(),
            Guid::Parse("01000000-0000-0000-0000-000000000000").value());
  EXPECT_LT(last, first);
}

TEST(Guid, NewGuidsAreRandomVersionFour) {
  const std::string text = Guid::New().ToString();
  // Counting the dashes, character 14 is the version and character 19 starts with the variant bits
  // 10, which leaves the digits 8 to b.
  EXPECT_EQ(text[14], '4');
  EXPECT_NE(std::string("89ab").find(text[19]), std::string::npos);
  EXPECT_NE(Guid::New().ToString(), text);
}

}  // namespace engine
