#pragma once

#include <cstdint>

#include "core/events/GameEventArgs.h"
#include "core/values/DataRecords.h"

namespace battle {

// An environmental condition, such as rain, begins on the map. Raised on the server and then on each client.
class EnvironmentalConditionStartEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(EnvironmentalConditionStartEventArgs)
  core::UniqueId Id;  // of this occurrence
  core::UniqueId ConditionTemplateId;
  uint32_t StartTick = 0;
  float DegradationDuration = 0;  // seconds until the condition has its full strength
  core::Vector3Data Position;     // of the condition's visual effect
  core::Vector3Data Rotation;     // degrees
};

}  // namespace battle
