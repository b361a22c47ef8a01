#pragma once

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// When bots have their time in the tick of a server: they look around, decide and act, in this order.
namespace ai {

// New ones, at the start of a frame.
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
// The changes that all of them leave behind.
class EndAiSimulationCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(EndAiSimulationCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

// What bots make of the tick's hits.
class AiHandleDamageSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AiHandleDamageSystemGroup)
  static void Place(engine::SystemPlace& p);
};

}  // namespace ai
