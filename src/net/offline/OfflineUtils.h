#pragma once

#include <cstdint>

#include "core/random/RandomUtils.h"
#include "engine/tasks/FrameWaits.h"

namespace net::OfflineUtils {

// Simulates the response time of a service: up to 49 milliseconds more than the base.
inline engine::Task<> RandomDelay(int32_t baseMilliseconds, engine::CancelToken cancellationToken = {}) {
  return engine::Delay(baseMilliseconds + core::RandomUtils::Next(50), std::move(cancellationToken));
}

}  // namespace net::OfflineUtils
