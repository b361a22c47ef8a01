#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/base/Time.h"
#include "meta/maps/MapSettingsData.h"

namespace meta {

// A map that the global map shows, and whether the player may go there.
struct GlobalMapLocation {
  enum class Status : int32_t { Available = 0, Locked = 1, Unknown = 2 };

  std::shared_ptr<const MapSettingsData> Settings;  // never null
  Status CurrentStatus = Status::Locked;
  std::optional<engine::UtcTime> UnlockTime;  // when it is expected to open; absent when that isn't known
};
void Describe(engine::TypeBuilder<GlobalMapLocation::Status>& t);

}  // namespace meta
