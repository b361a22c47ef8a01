#pragma once

#include <cstdint>

#include "core/random/RandomUtils.h"
#include "engine/tasks/FrameWaits.h"

namespace net::OfflineUtils {

// How long a service that isn't there would take to answer: up to 49 milliseconds more than the base.
inline engine::Task<> RandomDelay(int32_t baseMilliseconds, engine::CancelToken cancellationToken = {}) {
  return engine::Delay(baseMilliseconds + core::RandomUtils::Next(50), std::move(cancellationToken));
}

}  // namespace net::OfflineUtils
