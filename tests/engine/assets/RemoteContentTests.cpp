/*
 * Tests downloaded content against a local HTTP server: a catalog is fetched, the files it lists
 * are downloaded and checked, and the result is then adopted by the asset service. The usual order
 * is UpdateCatalogs(), DownloadDependencies(), AdoptCatalogs(). The server answers from the fields
 * of the fixture, so a test changes what is sent by assigning to them. Addresses are rewritten
 * twice: the id transform turns the catalog's localhost into content.test, and TestContent sends
 * that to the port of the local server.
 */
#include <filesystem>

#include "engine/assets/RemoteContent.h"
#include "engine/files/Files.h"
#include "engine/process/FrameHost.h"
#include "engine/tasks/FrameWaits.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalHttpServer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

std::string HashOf(std::string_view text) {
  return ToHex(Sha256::Of(BytesOf(text)));
}

// Content whose address "https://content.test/" leads to a server on this machine.
class TestContent final : public RemoteContent {
 public:
  TestContent(AssetService& assets, std::vector<std::string> catalogs, const LocalHttpServer& server)
      : RemoteContent(assets, std::move(catalogs)), _server(server) {}

 protected:
  std::string UrlOf(const std::string& location) const override {
    return _server.Url(location.substr(std::string_view("https://content.test").size()));
  }

 private:
  const LocalHttpServer& _server;
};

struct RemoteContentTest : testing::Test {
  void Download(RemoteContent& content) {
    const Task<std::vector<ContentLocator>> update = content.UpdateCatalogs();
    const std::vector<ContentLocator>& locators = Await(update);
    // A failed ASSERT leaves only this function; the calling test goes on with the download it had
    // before.
    ASSERT_EQ(locators.size(), 1u);
    download = content.DownloadDependencies({"Quests"});
    // The number of rounds is limited, so a stuck download fails the test instead of hanging it. A
    // failed download counts as done too, hence the tests check IsSucceeded() themselves.
    for (int i = 0; i < 500 && !download.IsDone(); ++i) Await(Delay(5));
    EXPECT_TRUE(download.IsDone());
  }
  std::string LoadText(std::string_view address) {
    auto text = assets.Load<TextAsset>(address);
    text.Wait();
    return text.IsSucceeded() ? text.Result()->Text() : "none";
  }

  TemporaryFolder folder;
  FrameHost frames;
  AssetService assets{Catalog()};
  // The sizes are the byte counts of the served texts: 9 for "ten tasks" and 4 for "icon". Quests
  // depends on Icons, so asking for Quests alone fetches both.
  std::string catalog = R"({"format": 1, "files": {
      "Quests": {"file": "https://localhost/quests", "size": 9, "sha256": ")" +
                        HashOf("ten tasks") +
                        R"(", "dependencies": ["Icons"]},
      "Icons": {"file": "https://localhost/icons", "size": 4, "sha256": ")" +
                        HashOf("icon") + R"("}}})";
  std::string icons = "icon";
  // The handler reads catalog and icons at each request. Both are declared before the server, so
  // they outlive it. Paths other than the two named get the icons.
  LocalHttpServer server{[this](const HttpRequest& request) {
    const std::string& path = request.url;
    return HttpResponse{200, path == "/catalog" ? catalog : path == "/quests" ? "ten tasks" : icons};
  }};
  TestContent content{assets, {"https://localhost/catalog"}, server};
  ContentDownload download;

  static std::string ToServer(const std::string& location) {
    return "https://content.test" + location.substr(std::string_view("https://localhost").size());
  }
};

TEST_F(RemoteContentTest, LoadsCachedFiles) {
  content.SetIdTransform(ToServer);
  Download(content);
  EXPECT_TRUE(download.IsSucceeded());
  EXPECT_EQ(LoadText("Quests"), "none") << "downloaded files count only after AdoptCatalogs()";
  EXPECT_TRUE(content.AdoptCatalogs());
  // 9 bytes of Quests and 4 of its dependency Icons.
  EXPECT_EQ(download.TotalBytes(), 13u);
  EXPECT_EQ(download.DownloadedBytes(), 13u);
  EXPECT_EQ(LoadText("Quests"), "ten tasks");

  // The next start reads the cache and needs no server. With packaged content only, the cache is ignored.
  AssetService later{Catalog()};
  TestContent cached(later, {"https://localhost/catalog"}, server);
  // No update is called on this second content: setting the transform is enough for the cached
  // catalog to appear in the catalog of its service.
  cached.SetIdTransform(ToServer);
  EXPECT_NE(later.GetCatalog().Find("Icons"), nullptr);
  cached.SetIdTransform([](const std::string&) { return "catalog"; });
  EXPECT_EQ(later.GetCatalog().Find("Icons"), nullptr);

  // An empty catalog leaves both files without an entry. It has to be adopted before the cleaning,
  // because until then the old catalog still lists them.
  catalog = R"({"format": 1, "files": {}})";
  const Task<std::vector<ContentLocator>> update = content.UpdateCatalogs();
  Await(update);
  content.AdoptCatalogs();
  content.RemoveUnusedFiles();
  EXPECT_EQ(LoadText("Quests"), "none");
  const std::filesystem::directory_iterator files(RemoteContent::CacheFolder());
  EXPECT_EQ(std::distance(begin(files), end(files)), 1);  // only the catalog is left in the cache
}

TEST_F(RemoteContentTest, RefusesFilesWithAWrongHash) {
  content.SetIdTransform(ToServer);
  // As long as "icon", so the size in the catalog fits and only the hash gives the change away.
  icons = "evil";
  Download(content);
  EXPECT_FALSE(download.IsSucceeded());
  content.AdoptCatalogs();
  EXPECT_EQ(LoadText("Icons"), "none");
}

TEST_F(RemoteContentTest, AnUpdateThatBreaksLeavesTheOldContentWhole) {
  content.SetIdTransform(ToServer);
  Download(content);
  content.AdoptCatalogs();
  // The new entry promises the 5 bytes of "fresh", but its address serves "icon", so the download
  // fails. It is never adopted, and Quests must still give the old text.
  catalog = R"({"format": 1, "files": {
      "Quests": {"file": "https://localhost/icons", "size": 5, "sha256": ")" +
            HashOf("fresh") + R"("}}})";
  Download(content);
  EXPECT_FALSE(download.IsSucceeded());
  EXPECT_EQ(LoadText("Quests"), "ten tasks");
  // The server still answers with status 200, so only the text itself shows that this is no
  // catalog.
  catalog = "<html>Please log in to this network</html>";
  const Task<std::vector<ContentLocator>> update = content.UpdateCatalogs();
  EXPECT_ANY_THROW(Await(update));

  // A new service on the same cache must still find both entries, so neither broken update may
  // have replaced the stored catalog.
  AssetService later{Catalog()};
  TestContent cached(later, {"https://localhost/catalog"}, server);
  cached.SetIdTransform(ToServer);
  EXPECT_NE(later.GetCatalog().Find("Quests"), nullptr);
  EXPECT_NE(later.GetCatalog().Find("Icons"), nullptr);
}

TEST_F(RemoteContentTest, RefusesFilesOutsideTheServersFolder) {
  for (const char* place :
       {"http://content.test/catalog", "https://content.test/../catalog", "/etc/passwd", "file:a"}) {
    // A new capture in each round starts the count at 0. The refusal is logged as soon as the
    // transform is set, before a download is asked for.
    LogCapture log;
    content.SetIdTransform([&](const std::string&) { return place; });
    EXPECT_EQ(log.Count(LogLevel::Error, "is refused"), 1) << place;
  }
}

}  // namespace
}  // namespace engine
