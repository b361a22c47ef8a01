#pragma once

#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

namespace meta {

// A mission of the account on the global map; each kind is a class of its own.
class BaseMissionData {
 public:
  ENGINE_TYPE(BaseMissionData)
  virtual ~BaseMissionData() = 0;

  core::UniqueId Id;
  core::UniqueId TemplateId;
  engine::UtcTime CreatedAtUtc;
  std::optional<engine::UtcTime> StartedAtUtc;
  std::optional<engine::UtcTime> WillBeDoneAtUtc;
  std::string MapName;  // of the raid that it comes from
};

}  // namespace meta
