#pragma once

#include <cstdint>
#include <optional>

#include "engine/types/TypeInfo.h"

namespace core {
class PerformanceCounter;
}

namespace battle {

// How alert a bot is.
enum class AiAlertStateId : int32_t { Calm = 0, Alert = 1, Fight = 2 };
void Describe(engine::TypeBuilder<AiAlertStateId>& t);

// Manages the AI of a session's bots.
class IAIAgentsManager {
 public:
  virtual ~IAIAgentsManager() = default;

  // Returns nothing for players who are not bots.
  virtual std::optional<AiAlertStateId> TryGetAlertState(int32_t playerId) const = 0;
  // Records the milliseconds of AI work since the last call.
  virtual void RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) = 0;
};

// The influence maps, by which bots judge the places around them.
class IInfluenceMapManager {
 public:
  virtual ~IInfluenceMapManager() = default;

  virtual void RecordPerformanceValues(core::PerformanceCounter& counter, float deltaTime) = 0;
};

// For sessions without bots.
class NullAIAgentsManager final : public IAIAgentsManager {
 public:
  std::optional<AiAlertStateId> TryGetAlertState(int32_t) const override { return {}; }
  void RecordPerformanceValues(core::PerformanceCounter&, float) override {}
};
class NullInfluenceMapManager final : public IInfluenceMapManager {
 public:
  void RecordPerformanceValues(core::PerformanceCounter&, float) override {}
};

}  // namespace battle
