#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/base/Time.h"
#include "meta/maps/MapSettingsData.h"

namespace meta {

// A map on the global map, and whether the player can go there.
struct GlobalMapLocation {
  enum class Status : int32_t { Available = 0, Locked = 1, Unknown = 2 };

  std::shared_ptr<const MapSettingsData> Settings;  // never null
  Status CurrentStatus = Status::Locked;
  std::optional<engine::UtcTime> UnlockTime;  // expected; absent when unknown
};
void Describe(engine::TypeBuilder<GlobalMapLocation::Status>& t);

}  // namespace meta
