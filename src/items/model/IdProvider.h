#pragma once

#include "core/values/UniqueId.h"

namespace items {

// Makes the ids of new items.
class IIdProvider {
 public:
  virtual ~IIdProvider() = default;
  virtual core::UniqueId GetNextId() = 0;
};

// Makes random ids.
class IdProvider final : public IIdProvider {
 public:
  core::UniqueId GetNextId() override { return core::UniqueId::New(); }
};

}  // namespace items
