#pragma once

#include <string_view>

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// The game's system groups, in the order in which they run in a tick. Groups that refresh the time update
// GlobalGameTime before their members run, in worlds that have it.
namespace net {

// Marks systems and groups that are disabled in the shelter: t.Mark(net::kDisableInShelter).
inline constexpr std::string_view kDisableInShelter = "DisableInShelter";
// Marks systems and groups whose run time battle servers report.
inline constexpr std::string_view kPerformanceMeter = "PerformanceMeter";

// Handles received remote calls, before anything else in the tick. Its derived groups are for clients or servers only.
class RpcCommandHandleSystemGroup : public engine::SystemGroup {
 public:
  ENGINE_TYPE(RpcCommandHandleSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class ClientRpcCommandHandleSystemGroup final : public RpcCommandHandleSystemGroup {
 public:
  ENGINE_TYPE(ClientRpcCommandHandleSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class ServerRpcCommandHandleSystemGroup final : public RpcCommandHandleSystemGroup {
 public:
  ENGINE_TYPE(ServerRpcCommandHandleSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// On clients: collects the player's input before it is sent to the server. Refreshes the time.
class InputSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(InputSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// Prepares data that other systems use during the tick.
class ContextPreparationGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ContextPreparationGroup)
  static void Place(engine::SystemPlace& p);
};
// On clients, new replicas exist from here on.
class AfterGhostSpawnGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AfterGhostSpawnGroup)
  static void Place(engine::SystemPlace& p);
};
// Refreshes the time.
class BeforePredictionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(BeforePredictionSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};
// The rules that clients predict: runs on a client once for each predicted tick, on a server once in each tick.
// Refreshes the time before each run.
class PredictionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(PredictionSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};
// Applies changes that the physics of this tick needs.
class BeforeFixedStepSimulationEntityCommandBufferSystem final : public engine::CommandPoint {
 public:
  ENGINE_TYPE(BeforeFixedStepSimulationEntityCommandBufferSystem)
  static void Place(engine::SystemPlace& p);
};

// Reads the bodies after the physics step.
class BroadphaseBusySystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(BroadphaseBusySystemGroup)
  static void Place(engine::SystemPlace& p);
};
// Rules without prediction. Refreshes the time.
class AfterPredictionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AfterPredictionSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

}  // namespace net
