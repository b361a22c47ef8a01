/*
 * Checks that files are replaced as a whole, can keep their previous content and stay inside their
 * folder. A TemporaryFolder comes first in each test, because the names given to ReplaceFile are
 * relative and are read back below its path.
 */
#include <signal.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/files/Files.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

TEST(Files, AreWholeWheneverTheirWriterDies) {
  TemporaryFolder folder;
  // Two large contents of equal length but different letters, so that a mixed or cut file is easy
  // to notice.
  const std::string contents[] = {std::string(1'000'000, 'a'), std::string(1'000'000, 'b')};
  ASSERT_TRUE(ReplaceFile("save/world.json", contents[0]));
  int replaced = 0;
  // On a busy machine it takes longer until a child has replaced the file.
  for (int i = 0; i < 100 || (replaced == 0 && i < 1000); ++i) {
    // The child writes without end until it is killed. The wait grows from 500 microseconds in
    // round 0 to 10103 in round 99, so the kill hits different moments of the replacement.
    const pid_t child = ::fork();
    if (child == 0)
      for (int n = 1;; ++n) ReplaceFile("save/world.json", contents[n % 2], true);
    ::usleep(static_cast<useconds_t>(500 + 97 * i));
    ::kill(child, SIGKILL);
    ::waitpid(child, nullptr, 0);
    const std::string found = ReadText(folder.Path(), "save/world.json").value_or("missing");
    ASSERT_TRUE(found == contents[0] || found == contents[1]) << "after " << i << " kills: " << found.size();
    // The file starts with the first content and the child begins with the second, so finding the
    // second proves that a replacement was completed.
    replaced += found == contents[1];
  }
  EXPECT_GT(replaced, 0);
  struct stat status {};
  ASSERT_EQ(::stat((folder.Path() + "/save/world.json").c_str(), &status), 0);
  EXPECT_EQ(status.st_mode & 0777, 0600u);
}

TEST(Files, KeepThePreviousContent) {
  TemporaryFolder folder;
  EXPECT_FALSE(ReadText(folder.Path(), "a.txt"));
  for (const char* text : {"one", "two", "three"}) EXPECT_TRUE(ReplaceFile("a.txt", text, true));
  EXPECT_TRUE(ReplaceFile("a.txt", ""));
  EXPECT_EQ(ReadText(folder.Path(), "a.txt"), "");
  // The last write did not ask to keep the old content, so the previous text is still the one
  // saved when "three" replaced "two".
  EXPECT_EQ(ReadPrevious("a.txt"), "two");
}

TEST(Files, RefuseNamesThatLeaveTheirFolder) {
  TemporaryFolder folder;
  LogCapture log;
  // The explicit length of 3 keeps the zero byte inside the name, where a plain literal would end
  // at it.
  const std::string_view names[] = {"../x", "a/../../x", "/tmp/x", "a\\b", std::string_view("a\0b", 3), ""};
  for (std::string_view name : names) {
    EXPECT_FALSE(ReplaceFile(name, "x")) << name;
    EXPECT_FALSE(ReadText("/", name)) << name;
  }
  // Six names, each refused once for writing and once for reading.
  EXPECT_EQ(log.Count(LogLevel::Error, "Refused file name"), 12);
  // Dots within a longer name do not climb out of the folder.
  EXPECT_TRUE(ReplaceFile("a..b/..c", "x"));
}

}  // namespace
}  // namespace engine
