/*
 * Fetches the texts of all repository files at once, parses them on worker threads, and then lists
 * the repositories for lookup by type. LoadRepositories decides whether a load is needed and keeps
 * it in _task, so that concurrent callers share it. LoadAll runs the stages in order: Fetch,
 * Readers::Start, then Register. The list and both counters change in these coroutines, not in the
 * parsing code. Find and GetProgress read them, also while a load is running.
 */
#include "core/data/LoadableRepositoryManager.h"

#include <algorithm>
#include <shared_mutex>
#include <string>
#include <utility>

#include "core/data/UnreadableFile.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Clock.h"
#include "engine/base/Encoding.h"
#include "engine/log/Log.h"
#include "engine/log/ReadableName.h"
#include "engine/scope/Scope.h"
#include "engine/tasks/Workers.h"

namespace core {

namespace {

const engine::Logger kLog = engine::Logger::Get("LoadableRepositoryManager");
const engine::Logger kLoaderLog = engine::Logger::Get("DataRepositoryLoader");

std::string NameOf(const ILoadableRepository& repository) {
  return engine::SimpleClassName(typeid(repository));
}

}  // namespace

// Parses repositories on other threads. These can't be stopped, so Close waits for them, and they never write into a
// repository that is gone.
class LoadableRepositoryManager::Readers {
 public:
  // The task holds its own shared pointer to Readers, because it may still run after the manager
  // is destroyed and needs the mutex and the flag.
  static engine::Task<> Start(std::shared_ptr<Readers> readers, ILoadableRepository& repository, Text text) {
    return engine::RunLong(std::string(repository.FilePath()),
                           [readers = std::move(readers), &repository, text = std::move(text)] {
                             // Parses share this lock, so they run side by side, while Close needs
                             // it alone and therefore waits for them. A parse that gets the lock
                             // after Close sees _isClosed and leaves the repository, which may be
                             // gone, untouched.
                             const std::shared_lock reading(readers->_mutex);
                             if (!readers->_isClosed) Read(repository, text->Text());
                           });
  }
  void Close() {
    const std::lock_guard allAreDone(_mutex);
    _isClosed = true;
  }

 private:
  static void Read(ILoadableRepository& repository, std::string_view text) {
    const engine::Stopwatch stopwatch;
    const engine::Sha256::Digest digest = engine::Sha256::Of(engine::BytesOf(text));
    if (!repository.Load(text, ILoadableRepository::Hash(digest.begin(), digest.end()))) {
      kLoaderLog.Error("Repository {RepositoryType} was loaded unsuccessfully (file={FilePath})", NameOf(repository),
                       repository.FilePath());
    } else {
      kLoaderLog.Info("{RepoName} finished parsing in {Time} ms", NameOf(repository), stopwatch.WholeMilliseconds());
    }
  }

  std::shared_mutex _mutex;
  bool _isClosed = false;
};

LoadableRepositoryManager::LoadableRepositoryManager(engine::Scope& parentScope, const TypeResolver& typeResolver)
    : _parentScope(parentScope), _typeResolver(typeResolver), _readers(std::make_shared<Readers>()) {}

LoadableRepositoryManager::~LoadableRepositoryManager() {
  EndTasks();
  Dispose();
}

void LoadableRepositoryManager::Dispose() {
  _readers->Close();
}

// Example: two callers ask for a reload during a load. Both wait for it; the first to resume
// starts a new load, and the second finds _task unfinished and waits for that one instead of
// starting another.
engine::Task<> LoadableRepositoryManager::LoadRepositories(bool reloadRepositories) {
  if (_task && !_task.IsFinished()) {
    // Waits on a copy, because another caller may replace _task meanwhile.
    const engine::Task<> underWay = _task;
    co_await underWay;
    if (!reloadRepositories) co_return;
  } else if (_task.State() == engine::TaskState::Done && !reloadRepositories) {
    co_return;
  }
  // Another caller that waited may have started the loading already.
  if (_task.IsFinished()) _task = LoadAll();
  const engine::Task<> load = _task;
  co_await load;
}

engine::Task<> LoadableRepositoryManager::LoadAll() {
  const engine::Stopwatch stopwatch;
  const std::vector<ILoadableRepository*> repositories = _parentScope.GetAll<ILoadableRepository>();
  _loadedRepositoriesCount = 0;
  _repositoriesToLoadCount = repositories.size();

  std::vector<engine::Task<Text>> fetches;
  for (ILoadableRepository* repository : repositories) fetches.push_back(Fetch(*repository));
  co_await engine::WhenAll(fetches);

  std::vector<engine::Task<>> parseTasks;
  for (size_t i = 0; i < repositories.size(); ++i)
    parseTasks.push_back(Readers::Start(_readers, *repositories[i], fetches[i].Result()));
  fetches.clear();
  // Waits in list order, so the count can lag behind: if the third file is parsed first, it stays
  // 0 until the first is done. A repository whose Load returned false is registered and counted
  // too.
  for (size_t i = 0; i < repositories.size(); ++i) {
    co_await parseTasks[i];
    Register(*repositories[i]);
    ++_loadedRepositoriesCount;
  }
  kLog.Info("{Method} finished in {Time} ms", "LoadRepositories", stopwatch.WholeMilliseconds());
}

engine::Task<LoadableRepositoryManager::Text> LoadableRepositoryManager::Fetch(ILoadableRepository& repository) {
  const engine::Stopwatch stopwatch;
  // Must come before the parse, since Load reads with this serializer.
  repository.InitializeFrom(JsonAbstractionSerializer(_typeResolver, JsonAbstractionSerializer::Form::DesignData));
  const std::string path = "Repositories/" + std::string(repository.FilePath());
  auto file = engine::Load<engine::TextAsset>(path);
  co_await file.Finished();
  if (!file.IsSucceeded()) throw UnreadableFile(path);
  kLoaderLog.Info("{RepoName} was fetched in {Time} ms", NameOf(repository), stopwatch.WholeMilliseconds());
  co_return file.Result();
}

// A reload passes the same object again, which changes nothing. A different object with the same
// class and file name is rejected with an error, and the earlier one stays.
void LoadableRepositoryManager::Register(ILoadableRepository& repository) {
  const auto isSame = [&](const ILoadableRepository* other) {
    return typeid(*other) == typeid(repository) && other->FilePath() == repository.FilePath();
  };
  const auto known = std::ranges::find_if(_loadedRepositories, isSame);
  if (known == _loadedRepositories.end()) {
    _loadedRepositories.push_back(&repository);
  } else if (*known != &repository) {
    kLog.Error("Can't add repository {RepositoryType}", NameOf(repository));
  }
}

std::optional<Progress> LoadableRepositoryManager::GetProgress() const {
  // Covers the time before the first load and a scope without repositories; otherwise 3 of 12
  // files give Progress{3, 12}.
  if (_repositoriesToLoadCount == 0) return std::nullopt;
  return Progress{static_cast<float>(_loadedRepositoriesCount), static_cast<float>(_repositoriesToLoadCount)};
}

// The cast returns a T* as void*, which GetRepository turns back into the same T*. With several
// base classes that address can differ from the one in the list, so the list's pointer can't be
// returned directly.
void* LoadableRepositoryManager::Find(const std::type_info& type, void* (*cast)(ILoadableRepository&)) const {
  for (auto repository = _loadedRepositories.rbegin(); repository != _loadedRepositories.rend(); ++repository)
    if (void* found = cast(**repository)) return found;
  if (_task && _task.IsFinished()) {
    kLog.Error("Unknown repository type (Type={Type})", engine::ReadableName(type.name()));
  } else {
    kLog.Error("You must load repositories before get data");
  }
  return nullptr;
}

bool DataRepositoriesAccessPoint::HasManager() const {
  static const engine::Logger kLog = engine::Logger::Get("DataRepositoriesAccessPoint");
  if (!_loadableRepositoryManager) kLog.Error("Created from default constructor");
  return _loadableRepositoryManager;
}

}  // namespace core
