/*
 * Places the game's system groups in the engine's tick and keeps GlobalGameTime in step with the
 * network while they run. The Place functions choose the kinds of worlds and the order among
 * neighbours, which they name by strings, so a renamed group must be changed in those strings too.
 * The OnUpdate overrides write the time first and then call UpdateMembers, so that members read
 * current values. Prediction replaces the tick for its own runs, and the group after it puts the
 * server tick back.
 */
#include "net/world/SystemGroups.h"

#include "engine/entity/TickRate.h"
#include "engine/entity/World.h"
#include "engine/replication/Net.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"

namespace net {

using engine::WorldKind;

namespace {

// Thin clients count as clients in each group that is placed through this function or OnBothSides.
void OnClients(engine::SystemPlace& p) {
  p.On(WorldKind::Client, WorldKind::ThinClient);
}
void OnBothSides(engine::SystemPlace& p) {
  p.On(WorldKind::Client, WorldKind::ThinClient, WorldKind::Server);
}

// Leaves the predicted tick, its duration and the final-tick flag alone; they keep the values of
// the last prediction run.
void ReadTicks(const engine::World& world, GameTime& time) {
  time.Tick = world.Net().ServerTick();
  time.InterpolationTick = world.Net().InterpolationTick();
  time.TickDuration = world.Time().delta;
}

// Does nothing in a world without GlobalGameTime; the calling groups still update their members.
void RefreshTicksAndRate(engine::World& world) {
  auto* global = world.Single<GlobalGameTime>();
  if (!global) return;
  ReadTicks(world, global->Time);
  const engine::TickRate* rate = world.Single<engine::TickRate>();
  // A world without a TickRate singleton uses a default TickRate. Resolved() is applied in both
  // cases before the simulation rate is read.
  global->Time.SetTickRate((rate ? *rate : engine::TickRate()).Resolved().simulation);
}

}  // namespace

void RpcCommandHandleSystemGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("SimulationGroup"));
}
void ClientRpcCommandHandleSystemGroup::Place(engine::SystemPlace& p) {
  OnClients(p.In("SimulationGroup"));
}
void ServerRpcCommandHandleSystemGroup::Place(engine::SystemPlace& p) {
  p.In("SimulationGroup").On(WorldKind::Server);
}
void InputSystemGroup::Place(engine::SystemPlace& p) {
  OnClients(p.In("InputGroup"));
}
void ContextPreparationGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("ReplicaGroup").Before("AfterGhostSpawnGroup"));
}
void AfterGhostSpawnGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("ReplicaGroup").Before("PredictionGroup"));
}
// Lies between two neighbours, so its time refresh comes after AfterGhostSpawnGroup and before the
// first prediction run.
void BeforePredictionSystemGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("ReplicaGroup").After("AfterGhostSpawnGroup").Before("PredictionGroup"));
}
void PredictionSystemGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("PredictionGroup"));
}
// Comes after the whole PredictionGroup, so commands recorded during prediction can be applied
// here.
void BeforeFixedStepSimulationEntityCommandBufferSystem::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("ReplicaGroup").After("PredictionGroup"));
}
void BroadphaseBusySystemGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("SimulationGroup").After("FixedStepGroup").Before("AfterPredictionSystemGroup"));
}
// Needs both After rules: the members run when replication with its prediction and the fixed steps
// are done, but before transforms are updated.
void AfterPredictionSystemGroup::Place(engine::SystemPlace& p) {
  OnBothSides(p.In("SimulationGroup").After("ReplicaGroup").After("FixedStepGroup").Before("TransformGroup"));
}

void InputSystemGroup::OnUpdate() {
  RefreshTicksAndRate(GetWorld());
  UpdateMembers();
}

// Servers have no InputSystemGroup, so among these groups this is the one that sets their tick
// rate.
void BeforePredictionSystemGroup::OnUpdate() {
  RefreshTicksAndRate(GetWorld());
  UpdateMembers();
}

// Runs once for each predicted tick, so the time is written anew before each run of the members.
void PredictionSystemGroup::OnUpdate() {
  if (auto* global = GetWorld().Single<GlobalGameTime>()) {
    GameTime& time = global->Time;
    // Tick and PredictedTick are equal while prediction runs. Afterwards Tick returns to the
    // server tick, while PredictedTick stays at the last predicted one.
    time.Tick = time.PredictedTick = GetWorld().Net().PredictingTick();
    time.TickDuration = time.PredictedTickDuration = GetWorld().Time().delta;
    time.IsFinalPredictionTick = GetWorld().Net().IsFinalTick();
  }
  UpdateMembers();
}

void AfterPredictionSystemGroup::OnUpdate() {
  // Undoes the tick and duration that prediction wrote. The tick rate needs no refresh, as
  // prediction does not change it.
  if (auto* global = GetWorld().Single<GlobalGameTime>()) ReadTicks(GetWorld(), global->Time);
  UpdateMembers();
}

void RpcCommandHandleSystemGroup::Describe(engine::TypeBuilder<RpcCommandHandleSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void ClientRpcCommandHandleSystemGroup::Describe(engine::TypeBuilder<ClientRpcCommandHandleSystemGroup>& t) {
  t.Base<RpcCommandHandleSystemGroup>();
}
void ServerRpcCommandHandleSystemGroup::Describe(engine::TypeBuilder<ServerRpcCommandHandleSystemGroup>& t) {
  t.Base<RpcCommandHandleSystemGroup>();
}
void InputSystemGroup::Describe(engine::TypeBuilder<InputSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void ContextPreparationGroup::Describe(engine::TypeBuilder<ContextPreparationGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AfterGhostSpawnGroup::Describe(engine::TypeBuilder<AfterGhostSpawnGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void BeforePredictionSystemGroup::Describe(engine::TypeBuilder<BeforePredictionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void PredictionSystemGroup::Describe(engine::TypeBuilder<PredictionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void BeforeFixedStepSimulationEntityCommandBufferSystem::Describe(
    engine::TypeBuilder<BeforeFixedStepSimulationEntityCommandBufferSystem>& t) {
  t.Base<engine::CommandPoint>();
}
void BroadphaseBusySystemGroup::Describe(engine::TypeBuilder<BroadphaseBusySystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AfterPredictionSystemGroup::Describe(engine::TypeBuilder<AfterPredictionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}

}  // namespace net
