#pragma once

#include <string>
#include <string_view>

#include "core/data/LoadableRepository.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/ScopeBuilder.h"

namespace core {

// Adds the repositories of all libraries to a scope. Each library has a function that adds its own repositories. For a
// new file, write a repository class and add it there:
//
//   core::RepositoryList repositories(builder);
//   core::RegisterRepositories(repositories);
//   items::RegisterRepositories(repositories);
//   repositories.AddRest();
class RepositoryList {
 public:
  explicit RepositoryList(engine::ScopeBuilder& builder) : _builder(builder) {}

  // `Interfaces` are the interfaces under which services request the repository.
  template <class Repository, class... Interfaces>
  void Add() {
    auto registration = _builder.Single<Repository>();
    registration.template As<ILoadableRepository>();
    (registration.template As<Interfaces>(), ...);
    _files.Add(std::string(Repository().FilePath()));
  }
  // Adds the files that no code uses yet: only their syntax is checked.
  void AddRest();

 private:
  engine::ScopeBuilder& _builder;
  engine::OrderedSet<std::string> _files;
};

void RegisterRepositories(RepositoryList& repositories);

}  // namespace core
