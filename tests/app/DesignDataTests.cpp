#include <filesystem>

#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/serial/TypeNames.h"

namespace app {

// What people edit and what the program reads must not part. When they have: build/dev/import_content art content
TEST(DesignData, IsWhatItsSourcesSay) {
  namespace fs = std::filesystem;
  const std::string content = engine::PackagedFolder();
  const std::string art = (fs::path(content).parent_path() / "art").string();
  int count = 0;
  for (const fs::directory_entry& entry : fs::directory_iterator(content + "/Repositories")) {
    const std::string file = "Repositories/" + entry.path().filename().string();
    const std::optional<std::string> source = engine::ReadText(art, file);
    ASSERT_TRUE(source) << "art/" << file << " is missing";
    EXPECT_TRUE(engine::WithTypeIds(*source) == engine::ReadText(content, file)) << file;
    ++count;
  }
  EXPECT_GT(count, 0);
}

}  // namespace app
