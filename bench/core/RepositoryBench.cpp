/*
 * Measures three ways to read the same text 63 times: a bare JSON parse, repositories filled one
 * after another, and the whole path from files through the asset service and the manager. The gap
 * between the first two is the cost of turning JSON into rows. The third steps frames by hand
 * while the load runs, and also reports the longest of them.
 */
#include <algorithm>
#include <chrono>
#include <deque>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include <benchmark/benchmark.h>

#include "core/data/LoadableRepositoryManager.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/values/DataRecords.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Clock.h"
#include "engine/log/LogTarget.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/JsonTree.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/types/TypeBuilder.h"

// The design data of a grown game: 63 files, 20 MB. The time to read it against that of a bare parse.
namespace core {

namespace {

struct Row {
  ENGINE_RECORD(Row)
  UniqueId Id;
  std::string Name;
  std::vector<float> Prices;
  std::vector<CountedUniqueId> Needs;
  int32_t Level = 0;
  const UniqueId& GetId() const { return Id; }
};
void Row::Describe(engine::TypeBuilder<Row>& t) {
  t.Field("Id", &Row::Id);
  t.Field("Name", &Row::Name);
  t.Field("Prices", &Row::Prices);
  t.Field("Needs", &Row::Needs);
  t.Field("Level", &Row::Level);
}

// The number keeps the names apart, rows0.json to rows62.json. FilePath returns a view into the
// member, valid only as long as the repository lives.
class RowRepository final : public MultiObjectDataRepository<Row, UniqueId> {
 public:
  explicit RowRepository(int number) : _fileName("rows" + std::to_string(number) + ".json") {}
  std::string_view FilePath() const override { return _fileName; }

 private:
  const std::string _fileName;
};

constexpr int kFiles = 63;
const TypeResolver typeResolver;

// Each of the 560 rows has an id of its own and four needs with counts 1 to 4, so one text holds
// 2,800 ids.
std::string MakeText() {
  std::vector<std::shared_ptr<const Row>> rows;
  for (int i = 0; i < 560; ++i) {
    Row row{UniqueId::New(), "Row of design data " + std::to_string(i), {1.5f, 20.25f, 300}, {}, i};
    for (int n = 0; n < 4; ++n) row.Needs.push_back({UniqueId::New(), n + 1});
    rows.push_back(std::make_shared<Row>(std::move(row)));
  }
  return JsonAbstractionSerializer(typeResolver, JsonAbstractionSerializer::Form::DesignData).SerializeObject(rows);
}

const std::string& Text() {
  static const std::string text = MakeText();
  return text;
}

void BareParse(benchmark::State& state) {
  for (auto _ : state)
    for (int i = 0; i < kFiles; ++i) benchmark::DoNotOptimize(engine::JsonTree(Text()).Root());
  state.counters["MB"] = static_cast<double>(Text().size()) * kFiles / 1e6;
}

void ReadOnOneThread(benchmark::State& state) {
  for (auto _ : state) {
    // A deque leaves its elements in place as it grows, so a repository needn't be movable.
    std::deque<RowRepository> repositories;
    for (int i = 0; i < kFiles; ++i) {
      RowRepository& repository = repositories.emplace_back(i);
      repository.InitializeFrom(JsonAbstractionSerializer(typeResolver, JsonAbstractionSerializer::Form::DesignData));
      if (!repository.Load(Text())) state.SkipWithError("the text is wrong");
    }
    // Destroying the rows isn't part of reading. Without the clear here, the deque would be
    // destroyed at the end of the iteration, with the timer running again.
    state.PauseTiming();
    repositories.clear();
    state.ResumeTiming();
  }
}

// Files included, as the program does it.
void LoadRepositories(benchmark::State& state) {
  engine::SetLogTargets({});
  const engine::TemporaryFolder folder;
  std::filesystem::create_directory(folder.Path() + "/Repositories");
  // The temporary stream closes at the end of the statement, so each file is complete before the
  // catalog of the folder is made.
  for (int i = 0; i < kFiles; ++i)
    std::ofstream(folder.Path() + "/Repositories/" + std::string(RowRepository(i).FilePath())) << Text();
  engine::FrameHost frames;
  const engine::AssetService assets(engine::Catalog::OfFolder(folder.Path()));
  double longestFrame = 0;
  for (auto _ : state) {
    engine::ScopeBuilder builder;
    for (int i = 0; i < kFiles; ++i)
      builder.Make<RowRepository>([i](engine::Scope&) { return std::make_unique<RowRepository>(i); })
          .As<ILoadableRepository>();
    auto scope = builder.Build();
    LoadableRepositoryManager manager(*scope, typeResolver);
    const engine::Task<> load = manager.LoadRepositories(false);
    // The stopwatch covers the step alone and is read before the sleep. The sleep leaves the
    // processor to other threads, but still counts in the benchmark's real time.
    while (!load.IsFinished()) {
      const engine::Stopwatch frame;
      frames.Step(0.001);
      longestFrame = std::max(longestFrame, frame.Milliseconds());
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    load.Result();
    state.PauseTiming();
    scope.reset();
    state.ResumeTiming();
  }
  state.counters["longest frame, ms"] = longestFrame;
}

// Real time, because the processor time of the main thread would miss both its sleeps and work on
// other threads.
BENCHMARK(BareParse)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(ReadOnOneThread)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(LoadRepositories)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace

}  // namespace core
