/*
 * Adds one shared offset to the device's clock. SetDeltaUtc measures from the uncorrected clock,
 * so repeated calls replace the offset.
 */
#include "core/time/DateTimeUtils.h"

#include <atomic>

#include "engine/base/Clock.h"

namespace core {

namespace {

std::atomic<engine::Duration> _deltaUtc;

}

engine::UtcTime DateTimeUtils::UtcNow() {
  return engine::UtcNow() + _deltaUtc.load();
}

void DateTimeUtils::SetDeltaUtc(engine::UtcTime serverUtc) {
  _deltaUtc = serverUtc - engine::UtcNow();
}

}  // namespace core
