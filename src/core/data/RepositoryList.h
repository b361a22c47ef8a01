#pragma once

#include <string>
#include <string_view>

#include "core/data/LoadableRepository.h"
#include "engine/base/OrderedMap.h"
#include "engine/scope/ScopeBuilder.h"

namespace core {

// Puts the repositories of all libraries into a scope. Each library has a function that adds its own; to give a file
// its rows, write the repository and add it there, nothing else:
//
//   core::RepositoryList repositories(builder);
//   core::RegisterRepositories(repositories);
//   items::RegisterRepositories(repositories);
//   repositories.AddRest();
class RepositoryList {
 public:
  explicit RepositoryList(engine::ScopeBuilder& builder) : _builder(builder) {}

  // Name the interfaces under which services ask for it.
  template <class Repository, class... Interfaces>
  void Add() {
    auto registration = _builder.Single<Repository>();
    registration.template As<ILoadableRepository>();
    (registration.template As<Interfaces>(), ...);
    _files.Add(std::string(Repository().FilePath()));
  }
  // The files of the program that nobody reads yet: only their form is checked.
  void AddRest();

 private:
  engine::ScopeBuilder& _builder;
  engine::OrderedSet<std::string> _files;
};

void RegisterRepositories(RepositoryList& repositories);

}  // namespace core
