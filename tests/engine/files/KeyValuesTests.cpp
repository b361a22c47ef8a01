/*
 * Checks that stored values can be read by a later object and that an unreadable file counts as
 * holding no values.
 */
#include "engine/files/Files.h"
#include "engine/files/KeyValues.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

TEST(KeyValues, OutliveTheProgram) {
  TemporaryFolder folder;
  {
    KeyValues values("values.json");
    values.Set("language", "de");
    values.Set("runs", 5);
    values.Set("volume", 2.0f);
    values.Set("gone", 1);
    values.Delete("gone");
    EXPECT_TRUE(values.Save());
  }
  // The first object is gone, so these values can only come from the file.
  const KeyValues values("values.json");
  EXPECT_EQ(values.GetText("language"), "de");
  EXPECT_EQ(values.GetInt("runs"), 5);
  EXPECT_EQ(values.GetFloat("volume"), 2.0f);
  // A text is not converted to a number, so the fallback 7 is returned.
  EXPECT_EQ(values.GetInt("language", 7), 7);
  EXPECT_FALSE(values.Has("gone"));
}

TEST(KeyValues, SurviveABrokenFile) {
  TemporaryFolder folder;
  LogCapture log;
  ReplaceFile("values.json", "{\"a\":");
  EXPECT_FALSE(KeyValues("values.json").Has("a"));
  EXPECT_EQ(log.Count(LogLevel::Error), 1) << log.Text();
}

}  // namespace
}  // namespace engine
