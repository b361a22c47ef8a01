#pragma once

#include <memory>
#include <optional>
#include <typeinfo>
#include <vector>

#include "core/data/LoadableRepository.h"
#include "core/time/Progress.h"
#include "engine/assets/Asset.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {
class Scope;
}

namespace core {

class ILoadableRepositoryManager {
 public:
  virtual ~ILoadableRepositoryManager() = default;

  // The repository of that class or interface; of several, the one registered last. Null, and an error in the log,
  // when there is none or nothing is loaded yet. Searches all of them: keep what it gives.
  template <class T>
  T* GetRepository() const {
    return static_cast<T*>(Find(typeid(T), [](ILoadableRepository& repository) -> void* {  //
      return dynamic_cast<T*>(&repository);
    }));
  }
  // Loads all repositories once: later calls wait for that, and load nothing again unless told to. Fails when a file
  // can't be had; the next call then begins anew. A file whose content is wrong is only logged, its repository keeps
  // what it had.
  virtual engine::Task<> LoadRepositories(bool reloadRepositories) = 0;
  // Files done in the load under way or the last one; nothing before the first.
  virtual std::optional<Progress> GetProgress() const = 0;

 protected:
  virtual void* Find(const std::type_info& type, void* (*cast)(ILoadableRepository&)) const = 0;
};

// Loads what the scope and its parents have registered as ILoadableRepository: all files are fetched at once, then each
// is read on a thread of its own. Main thread only.
class LoadableRepositoryManager final : public ILoadableRepositoryManager,
                                        public engine::IDisposable,
                                        public engine::TaskOwner {
 public:
  LoadableRepositoryManager(engine::Scope& parentScope, const TypeResolver& typeResolver);
  ~LoadableRepositoryManager() override;

  engine::Task<> LoadRepositories(bool reloadRepositories) override;
  std::optional<Progress> GetProgress() const override;
  // Waits for the files that are being read.
  void Dispose() override;

 protected:
  void* Find(const std::type_info& type, void* (*cast)(ILoadableRepository&)) const override;

 private:
  class Readers;
  using Text = engine::AssetRef<engine::TextAsset>;

  engine::Task<> LoadAll();
  engine::Task<Text> Fetch(ILoadableRepository& repository);
  void Register(ILoadableRepository& repository);

  engine::Scope& _parentScope;
  const TypeResolver& _typeResolver;
  const std::shared_ptr<Readers> _readers;
  std::vector<ILoadableRepository*> _loadedRepositories;
  engine::Task<> _task;  // the last load
  size_t _loadedRepositoriesCount = 0;
  size_t _repositoriesToLoadCount = 0;
};

// How the systems of an entity world reach the repositories: a singleton of that world.
class DataRepositoriesAccessPoint {
 public:
  DataRepositoriesAccessPoint() = default;
  explicit DataRepositoriesAccessPoint(const ILoadableRepositoryManager& loadableRepositoryManager)
      : _loadableRepositoryManager(&loadableRepositoryManager) {}

  template <class T>
  T* GetDataRepository() const {
    return HasManager() ? _loadableRepositoryManager->GetRepository<T>() : nullptr;
  }

 private:
  bool HasManager() const;  // logged when not

  const ILoadableRepositoryManager* _loadableRepositoryManager = nullptr;
};

}  // namespace core
