/*
 * Offers design data that is loaded in full by the constructor, so LoadRepositories has nothing
 * left to do and finishes at once.
 */
#pragma once

#include <memory>
#include <vector>

#include "core/data/LoadableRepositoryManager.h"
#include "core/serial/TypeResolver.h"

namespace battle {

// The part of the program's own design data that raids need.
class ProgramRepositories final : public core::ILoadableRepositoryManager {
 public:
  ProgramRepositories();
  ~ProgramRepositories() override;
  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  void* Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const override;

 private:
  template <class Repository>
  void Add();

  // Add builds the serializer of each repository on this; declared first, it is destroyed after
  // the repositories.
  const core::TypeResolver _types;
  std::vector<std::unique_ptr<core::ILoadableRepository>> _repositories;
};

}  // namespace battle
