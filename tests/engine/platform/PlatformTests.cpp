/*
 * Checks which addresses OpenAddress passes on to the platform: https pages and market links
 * arrive at Open, while the others are refused with a warning.
 */
#include "engine/platform/Platform.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/Phone.h"

namespace engine {
namespace {

class Recorder final : public Phone {
 public:
  std::vector<std::string> opened;

  bool Open(const std::string& address) override {
    opened.push_back(address);
    return true;
  }
};

TEST(Platform, OpensOnlyWebPagesAndTheStore) {
  Recorder platform;
  LogCapture log;
  EXPECT_TRUE(OpenAddress("https://example.org/a?b=$(c)"));
  EXPECT_TRUE(OpenAddress("market://details?id=com.duskhaul.game"));
  for (const char* refused : {"", "http://example.org", "file:///etc/passwd", "-h", "javascript:alert(1)"})
    EXPECT_FALSE(OpenAddress(refused)) << refused;
  EXPECT_EQ(platform.opened.size(), 2u);
  // One warning for each of the five refused addresses, the empty one included.
  EXPECT_EQ(log.Count(LogLevel::Warn), 5);
}

}  // namespace
}  // namespace engine
