#pragma once

#include <cstdint>

#include "core/values/Handle.h"
#include "engine/math/Types.h"

namespace battle {

// A sound that a listener hears.
struct SoundEventData {
  int32_t OwnerId = 0;  // the player who makes the sound; 0: none
  core::Handle Handle;
  int32_t SoundId = 0;
  int32_t Category = 0;
  engine::Vec3 Position;
  float PowerLevel = 0;   // decibels, at the listener
  float MaxDistance = 0;  // metres

  bool IsValid() const { return Handle.IsValid(); }
  bool HasOwner() const { return OwnerId != 0; }
  friend bool operator==(const SoundEventData& a, const SoundEventData& b) { return a.Handle == b.Handle; }
};

}  // namespace battle
