#pragma once

#include <optional>
#include <string>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "engine/types/TypeInfo.h"

namespace meta {

// A mission of an account on the global map. Each kind of mission is a derived class.
class BaseMissionData {
 public:
  ENGINE_TYPE(BaseMissionData)
  virtual ~BaseMissionData() = 0;

  core::UniqueId Id;
  core::UniqueId TemplateId;
  engine::UtcTime CreatedAtUtc;
  std::optional<engine::UtcTime> StartedAtUtc;
  std::optional<engine::UtcTime> WillBeDoneAtUtc;
  std::string MapName;  // the map of the raid that has caused the mission
};

}  // namespace meta
