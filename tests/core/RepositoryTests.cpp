/*
 * Tests data repositories alone and under the manager that loads them from assets. The first test
 * feeds texts directly to a repository and checks that a refused text leaves rows and hash as they
 * were. The fixture then writes files into a folder, registers repositories in a scope and lets
 * LoadableRepositoryManager find and fill them. The last test ends a scope while a file is being
 * read on another thread, which must neither crash nor leave the task waiting.
 */
#include <atomic>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <thread>

#include <gtest/gtest.h>

#include "core/data/LoadableRepositoryManager.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/data/SingleObjectDataRepository.h"
#include "core/values/UniqueId.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/types/TypeBuilder.h"

namespace core {

namespace {

using engine::LogCapture;
using engine::LogLevel;

struct Perk {
  ENGINE_RECORD(Perk)
  int32_t Id = 0;
  std::string Name;
  int32_t GetId() const { return Id; }
};
void Perk::Describe(engine::TypeBuilder<Perk>& t) {
  t.Field("Id", &Perk::Id);
  t.Field("Name", &Perk::Name);
}

using IPerkRepository = IMultiObjectDataRepository<Perk, int32_t>;
class PerkRepository final : public MultiObjectDataRepository<Perk, int32_t> {
 public:
  std::string_view FilePath() const override { return "perks.json"; }
};
class BestPerkRepository final : public SingleObjectDataRepository<Perk> {
 public:
  std::string_view FilePath() const override { return "best_perk.json"; }
};

// Shared by all tests here and handed to the managers, so it has to outlive their scopes.
const TypeResolver typeResolver;

// Catches only the engine's errors; an empty text means that nothing was thrown.
std::string ErrorOf(const std::function<void()>& f) {
  try {
    f();
  } catch (const engine::Error& error) {
    return error.what();
  }
  return "";
}

}  // namespace

TEST(DataRepository, ABadFileChangesNothing) {
  LogCapture log;
  PerkRepository perks;
  perks.InitializeFrom(JsonAbstractionSerializer(typeResolver, JsonAbstractionSerializer::Form::DesignData));
  EXPECT_EQ(ErrorOf([&] { perks.GetAllData(); }), "Load data before calling GetAllData!");
  // The text null is accepted but brings no data, so the next access still fails as if nothing had
  // been loaded.
  EXPECT_TRUE(perks.Load("null"));
  EXPECT_EQ(ErrorOf([&] { perks.TryGetData(1); }), "Load data before calling TryGetData!");

  ASSERT_TRUE(perks.Load(R"([{"Id": 7, "Name": "Thrift"}, {"Id": 3, "Name": "Haste"}])", {{1, 2}}));
  // Kept across the reload below, to see whether the reference stays valid.
  const Perk& haste = perks.GetData(3);
  // In turn: a duplicate id, a cut-off list, a null row, an object in place of a list, no text,
  // and only white space. Each gives one error, not several.
  for (const char* bad : {R"([{"Id": 1}, {"Id": 1}])", "[", "[null]", R"({"Id": 1})", "", " \n"}) {
    log.Clear();
    EXPECT_FALSE(perks.Load(bad)) << bad;
    EXPECT_EQ(log.Count(LogLevel::Error, " from perks.json"), 1) << log.Text();
  }
  // Rows keep the order of the file, so id 7 comes before id 3.
  EXPECT_EQ(perks.GetAllData()[0]->Name, "Thrift");
  EXPECT_EQ(perks.GetDataHash(), (ILoadableRepository::Hash{1, 2}));
  // Id 1 stood in the first refused text, so this also shows that no row of it slipped in.
  // TryGetData answers null where GetData throws.
  EXPECT_EQ(perks.TryGetData(1), nullptr);
  const std::string unknown = ErrorOf([&] { perks.GetData(1); });
  EXPECT_TRUE(unknown.ends_with("PerkRepository;keyValue=1)")) << unknown;

  // The result follows the order asked for: 3 appears twice and the unknown 1 is skipped.
  const std::vector<int32_t> ids{3, 1, 7, 3};
  std::string names;
  for (const auto& perk : perks.GetDataByIds(ids)) names += perk->Name + " ";
  EXPECT_EQ(names, "Haste Thrift Haste ");

  std::ostringstream saved;
  EXPECT_TRUE(perks.Save(saved));
  EXPECT_TRUE(perks.Load(saved.str()));
  // A load without a hash removes the old one, which no longer describes the rows.
  EXPECT_EQ(perks.GetDataHash(), std::nullopt);
  EXPECT_EQ(haste.Name, "Haste");  // rows from before the reload stay valid
  EXPECT_EQ(perks.GetData(3).Name, "Haste");
}

namespace {

// Sets up two repositories with valid files and a manager, but loads nothing yet, so each test
// decides when and over which files.
class RepositoryLoading : public testing::Test {
 protected:
  RepositoryLoading() {
    std::filesystem::create_directory(_folder.Path() + "/Repositories");
    Write("perks.json", R"([{"Id": 1, "Name": "Old"}])");
    Write("best_perk.json", R"({"Name": "Best"})");
    engine::ScopeBuilder builder;
    // The manager finds repositories as ILoadableRepository; the second interface lets other code
    // ask for the perks directly.
    builder.Single<PerkRepository>().As<IPerkRepository>().As<ILoadableRepository>();
    builder.Single<BestPerkRepository>().As<ILoadableRepository>();
    builder.Make<LoadableRepositoryManager>(
        [](engine::Scope& scope) { return std::make_unique<LoadableRepositoryManager>(scope, typeResolver); });
    _scope = builder.Build();
    _manager = &_scope->Get<LoadableRepositoryManager>();
  }
  void Write(const std::string& name, std::string_view text) {
    // The temporary stream closes at the end of this statement, so the file is complete before the
    // catalog is built from the folder again.
    std::ofstream(_folder.Path() + "/Repositories/" + name) << text;
    _assets.SetCatalog(engine::Catalog::OfFolder(_folder.Path()));
  }
  void Load(bool reload = false) { engine::Await(_manager->LoadRepositories(reload)); }

  const engine::TemporaryFolder _folder;
  engine::FrameHost _frames;
  engine::AssetService _assets{engine::Catalog()};
  LogCapture _log;
  // Declared after the folder, the frames and the assets, so it is destroyed before them. It owns
  // the manager that _manager points to.
  std::unique_ptr<engine::Scope> _scope;
  LoadableRepositoryManager* _manager;
};

}  // namespace

TEST_F(RepositoryLoading, FindsRepositoriesByClassAndInterface) {
  // Before the first load a lookup logs an error and gives null instead of an empty repository.
  EXPECT_EQ(_manager->GetRepository<IPerkRepository>(), nullptr);
  EXPECT_EQ(_log.Count(LogLevel::Error, "You must load repositories before get data"), 1);
  EXPECT_FALSE(_manager->GetProgress());
  Load();
  const auto progress = _manager->GetProgress();
  ASSERT_TRUE(progress);
  EXPECT_EQ(progress->GetPercent(), 100);
  EXPECT_EQ(_manager->GetRepository<IPerkRepository>(), _manager->GetRepository<PerkRepository>());
  // This repository was registered as ILoadableRepository alone, yet it is found by its data
  // interface too.
  EXPECT_EQ(_manager->GetRepository<ISingleObjectDataRepository<Perk>>()->GetData().Name, "Best");
  EXPECT_EQ(_manager->GetRepository<engine::IDisposable>(), nullptr);
  EXPECT_EQ(_log.Count(LogLevel::Error, "Unknown repository type (Type=engine::IDisposable)"), 1) << _log.Text();
}

TEST_F(RepositoryLoading, ReloadsOnlyWhenToldAndKeepsRowsOfABrokenFile) {
  Write("best_perk.json", "{");
  Load();
  EXPECT_EQ(_log.Count(LogLevel::Error, "Repository BestPerkRepository was loaded unsuccessfully"), 1) << _log.Text();
  const auto* perks = _manager->GetRepository<PerkRepository>();
  const auto* best = _manager->GetRepository<BestPerkRepository>();
  EXPECT_TRUE(perks->GetDataHash());
  EXPECT_FALSE(best->GetDataHash()) << "a repository that failed to load has no hash";
  // Unlike a missing file, a broken one doesn't fail the whole load: the perks are there, and just
  // this repository stays empty.
  EXPECT_THROW(best->GetData(), engine::Error);

  Write("perks.json", R"([{"Id": 1, "Name": "New"}])");
  // The file has changed, but without the reload flag a finished load isn't repeated.
  Load();
  EXPECT_EQ(perks->GetData(1).Name, "Old");
  Load(true);
  EXPECT_EQ(perks->GetData(1).Name, "New");
  Write("perks.json", "[1]");
  // An empty object is valid and gives a perk with default values, whereas the list with a number
  // above is refused and keeps the rows.
  Write("best_perk.json", "{}");
  Load(true);
  EXPECT_EQ(perks->GetData(1).Name, "New");
  EXPECT_EQ(best->GetData().Name, "");
}

TEST_F(RepositoryLoading, AfterAMissingFileTheNextCallBeginsAnew) {
  std::filesystem::remove(_folder.Path() + "/Repositories/best_perk.json");
  const engine::Task<> first = _manager->LoadRepositories(false);
  // Started before the first task has been awaited; both must end with the error, and neither may
  // hang.
  const engine::Task<> second = _manager->LoadRepositories(true);
  EXPECT_EQ(ErrorOf([&] { engine::Await(first); }), "Failed to load Repositories/best_perk.json");
  EXPECT_EQ(ErrorOf([&] { engine::Await(second); }), "Failed to load Repositories/best_perk.json");
  Write("best_perk.json", R"({"Name": "Best"})");
  // Works without the reload flag, because a failed load doesn't count as done.
  Load();
  EXPECT_EQ(_manager->GetRepository<BestPerkRepository>()->GetData().Name, "Best");
}

namespace {

// Atomic, because it is set on the loading thread and read by the test.
std::atomic<bool> isReading;

class SlowRepository final : public ILoadableRepository {
 public:
  // The repository must not be destroyed while its Load is still running.
  ~SlowRepository() override { EXPECT_FALSE(isReading); }
  std::string_view FilePath() const override { return "perks.json"; }
  void InitializeFrom(const JsonAbstractionSerializer&) override {}
  bool Load(std::string_view, std::optional<Hash>) override {
    isReading = true;
    // Long enough for the test to end the scope in the middle of the read.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    isReading = false;
    return true;
  }
  bool Save(std::ostream&) const override { return false; }
  bool IsMultiObject() const override { return true; }
  std::optional<Hash> GetDataHash() const override { return std::nullopt; }
};

}  // namespace

TEST_F(RepositoryLoading, NothingIsReadIntoAScopeThatHasEnded) {
  engine::ScopeBuilder builder;
  builder.Make<LoadableRepositoryManager>(
      [](engine::Scope& scope) { return std::make_unique<LoadableRepositoryManager>(scope, typeResolver); });
  builder.Single<SlowRepository>().As<ILoadableRepository>();
  std::unique_ptr<engine::Scope> scope = builder.Build();
  // The loop below steps frames until the read has begun; ending the scope sooner would miss the
  // case.
  const engine::Task<> load = scope->Get<LoadableRepositoryManager>().LoadRepositories(false);
  while (!isReading) _frames.Step(0.001);
  // Has to wait for the running read, which still uses the repository that the scope owns.
  scope.reset();
  EXPECT_FALSE(isReading);
  EXPECT_EQ(load.State(), engine::TaskState::Cancelled);
}

}  // namespace core
