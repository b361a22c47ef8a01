#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// The groups for bots in a server's tick: they collect data, decide and act, in this order.
namespace ai {

// Makes new bots, at the start of a frame.
class AiInitializationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiInitializationSystemGroup)
  static void Place(engine::SystemPlace& p);
};

class AiSimulationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiSimulationSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class AiDataCollectingSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiDataCollectingSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class AiDecisionMakingSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiDecisionMakingSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class AiEndSimulationSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiEndSimulationSystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Applies the changes that the systems of these groups have recorded.
class EndAiSimulationCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(EndAiSimulationCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

// Systems that handle the tick's hits for bots.
class AiHandleDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiHandleDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};

}  // namespace ai
