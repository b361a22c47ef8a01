#pragma once

#include "engine/base/Time.h"

// The clock of the meta game: that of the device, corrected by what the meta server said at the last login.
namespace core::DateTimeUtils {

engine::UtcTime UtcNow();
void SetDeltaUtc(engine::UtcTime serverUtc);

}  // namespace core::DateTimeUtils
