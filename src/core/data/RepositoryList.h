#pragma once

#include "core/data/LoadableRepository.h"
#include "engine/scope/ScopeBuilder.h"

namespace core {

// Adds the repositories of all libraries to a scope. Each library has a function that adds its own repositories. For a
// new file, write a repository class and add it there:
//
//   core::RepositoryList repositories(builder);
//   core::RegisterRepositories(repositories);
//   items::RegisterRepositories(repositories);
class RepositoryList {
 public:
  explicit RepositoryList(engine::ScopeBuilder& builder) : _builder(builder) {}

  // `Interfaces` are the interfaces under which services request the repository.
  template <class Repository, class... Interfaces>
  void Add() {
    auto registration = _builder.Single<Repository>();
    registration.template As<ILoadableRepository>();
    (registration.template As<Interfaces>(), ...);
  }

 private:
  engine::ScopeBuilder& _builder;
};

void RegisterRepositories(RepositoryList& repositories);

}  // namespace core
