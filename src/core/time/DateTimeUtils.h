#pragma once

#include "engine/base/Time.h"

// The clock of the meta game: the device's clock, corrected by the meta server's time at the last login.
namespace core::DateTimeUtils {

engine::UtcTime UtcNow();
void SetDeltaUtc(engine::UtcTime serverUtc);

}  // namespace core::DateTimeUtils
