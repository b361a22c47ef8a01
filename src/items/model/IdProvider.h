#pragma once

#include "core/values/UniqueId.h"

namespace items {

// Where ids of new items come from.
class IIdProvider {
 public:
  virtual ~IIdProvider() = default;
  virtual core::UniqueId GetNextId() = 0;
};

// New random ids.
class IdProvider final : public IIdProvider {
 public:
  core::UniqueId GetNextId() override { return core::UniqueId::New(); }
};

}  // namespace items
