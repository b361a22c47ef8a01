#pragma once

#include <string_view>

#include "engine/entity/CommandPoint.h"
#include "engine/entity/SystemGroup.h"

// The game's groups, in the order in which they run in a tick. Those that say so refresh GlobalGameTime before their
// members run, in worlds that have it.
namespace net {

// Mark of systems and groups that have nothing to do in the shelter: t.Mark(net::kDisableInShelter).
inline constexpr std::string_view kDisableInShelter = "DisableInShelter";
// Mark of those whose time battle servers report.
inline constexpr std::string_view kPerformanceMeter = "PerformanceMeter";

// What came from the other side, before anything else of the tick. The derived ones are on one side only.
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

// Clients: what the player does, about to leave for the server. Refreshes the time.
class InputSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(InputSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

// What others lean on during the tick.
class ContextPreparationGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(ContextPreparationGroup)
  static void Place(engine::SystemPlace& p);
};
// Clients have their copies of new replicas by now.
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
// The rules that clients play ahead: on a client once for each tick that it plays, on a server once. Refreshes the
// time each time.
class PredictionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(PredictionSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};
// Changes that the physics of this tick shall see.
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
// All that isn't predicted. Refreshes the time.
class AfterPredictionSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AfterPredictionSystemGroup)
  static void Place(engine::SystemPlace& p);

 private:
  void OnUpdate() override;
};

}  // namespace net
