/*
 * Tests how assets are loaded, shared, freed and loaded again after a failure. Most tests give
 * their files to a HeadlessApp, where a load completes during a Step() or a blocking Wait(), so a
 * test decides when a handle becomes done. The last test does without the app and reads real files
 * from a temporary folder through a service of its own.
 */
#include <filesystem>
#include <fstream>

#include "engine/assets/AssetService.h"
#include "engine/process/FrameHost.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/types/TypeBuilder.h"

namespace engine {
namespace {

TEST(AssetService, SharesAssetsWhileTheyAreHeld) {
  HeadlessApp app;
  app.Assets().AddFile("a", "text");
  std::string told;
  auto first = Load<TextAsset>("a");
  Subscription one = first.OnDone([&] { told += "1"; });
  app.Step();
  EXPECT_EQ(told, "1");
  auto second = Load<TextAsset>("a");
  Subscription two = second.OnDone([&] { told += "2"; });
  Subscription ended = second.OnDone([&] { told += "!"; });
  // Ended before the next step, this subscription must never add its "!", although the asset is
  // already loaded.
  ended.End();
  EXPECT_EQ(told, "1");  // handlers never run inside OnDone
  app.Step();
  EXPECT_EQ(told, "12");
  EXPECT_EQ(first.Result().Get(), second.Result().Get());
  EXPECT_EQ(app.Assets().ReadCount("a"), 1);

  // Two handles share one asset: the first release must leave it loaded, the second one frees it.
  first.Release();
  EXPECT_TRUE(app.Assets().IsLoaded("a", TextAsset::StaticType()));
  second.Release();
  EXPECT_FALSE(app.Assets().IsLoaded("a", TextAsset::StaticType()));
}

TEST(AssetService, FailuresAreNotRemembered) {
  HeadlessApp app;
  LogCapture log;
  app.Assets().AddFile("a", "text");
  // The held file keeps the load pending, so that FailLoad() has something to fail.
  app.Assets().Hold("a");
  auto handle = Load<TextAsset>("a");
  app.FailLoad("a");
  app.Step();
  EXPECT_TRUE(handle.IsDone());
  EXPECT_FALSE(handle.IsSucceeded());
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't load a"), 1);
  handle = Load<TextAsset>("a");
  handle.Wait();
  EXPECT_EQ(handle.Result()->Text(), "text");
}

// An asset that is ready two frames after its file.
class SlowAsset final : public Asset {
 public:
  ENGINE_TYPE(SlowAsset)

 protected:
  void Read(AssetFile&) override {}
  void Finish(AssetNeeds& needs) override {
    // Calls 1 and 2 postpone and call 3 lets the load finish, which matches the three steps of the
    // test below. The count belongs to the object, so a newly made asset starts again at 0.
    if (++_calls < 3) needs.Postpone();
  }

 private:
  int _calls = 0;
};
void SlowAsset::Describe(TypeBuilder<SlowAsset>& t) {
  t.Base<Asset>();
}

TEST(AssetService, AssetsMayWaitForLaterFrames) {
  HeadlessApp app;
  app.Assets().AddFile("a", "");
  auto handle = Load<SlowAsset>("a");
  for (int frame = 1; frame <= 3; ++frame) {
    EXPECT_FALSE(handle.IsDone()) << frame;
    app.Step();
  }
  EXPECT_TRUE(handle.IsSucceeded());
  // This was the only handle, so the next load makes a new asset that postpones twice again.
  handle.Release();
  handle = Load<SlowAsset>("a");
  handle.Wait();  // Wait() blocks, so it doesn't wait for frames
  EXPECT_TRUE(handle.IsSucceeded());
}

TEST(AssetService, ReadsFilesOnWorkers) {
  const TemporaryFolder folder;
  std::filesystem::create_directory(folder.Path() + "/Storages");
  // The unnamed stream is closed at the end of this statement, so the whole file is on disk before
  // the service reads it.
  std::ofstream(folder.Path() + "/Storages/quests.json") << std::string(200'000, 'q');
  const FrameHost frames;
  AssetService service(Catalog::OfFolder(folder.Path()));
  auto handle = service.Load<TextAsset>("Storages/quests");
  Await(handle.Finished());
  ASSERT_TRUE(handle.IsSucceeded());
  EXPECT_EQ(handle.Result()->Text().size(), 200'000u);
  // The text was found without the file's ending; the raw bytes are asked for with it. Both
  // addresses lead to the same file.
  auto bytes = service.Load<BytesAsset>("Storages/quests.json");
  bytes.Wait();
  EXPECT_EQ(bytes.Result()->Bytes().size(), 200'000u);
}

}  // namespace
}  // namespace engine
