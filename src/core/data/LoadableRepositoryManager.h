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

  // The repository of that class or interface; if there are several, the last registered one. Null, with an error in
  // the log, when there is none or nothing is loaded yet. Store the result: each call searches all repositories.
  template <class T>
  T* GetRepository() const {
    return static_cast<T*>(Find(typeid(T), [](ILoadableRepository& repository) -> void* {  //
      return dynamic_cast<T*>(&repository);
    }));
  }
  // Loads all repositories. Later calls wait for the first load, and only load again with `reloadRepositories`. The
  // task fails when a file is missing; the next call then starts again. A file with wrong content is only logged, and
  // its repository stays unchanged.
  virtual engine::Task<> LoadRepositories(bool reloadRepositories) = 0;
  // The number of loaded files in the current or last load; nothing before the first load.
  virtual std::optional<Progress> GetProgress() const = 0;

 protected:
  virtual void* Find(const std::type_info& type, void* (*cast)(ILoadableRepository&)) const = 0;
};

// Loads all repositories that the scope and its parents have registered as ILoadableRepository: requests all files at
// once, and reads each on a thread of its own. Main thread only.
class LoadableRepositoryManager final : public ILoadableRepositoryManager,
                                        public engine::IDisposable,
                                        public engine::TaskOwner {
 public:
  LoadableRepositoryManager(engine::Scope& parentScope, const TypeResolver& typeResolver);
  ~LoadableRepositoryManager() override;

  engine::Task<> LoadRepositories(bool reloadRepositories) override;
  std::optional<Progress> GetProgress() const override;
  // Waits until no file is being read.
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

// Singleton of an entity world, by which its systems find the repositories.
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
  bool HasManager() const;  // logs an error when there is none

  const ILoadableRepositoryManager* _loadableRepositoryManager = nullptr;
};

}  // namespace core
