/*
 * Registers the bots' system groups and sets their places in the server's tick. Inside
 * AiSimulationSystemGroup, collecting runs before deciding, the end group after it, and the
 * command point last. Parents and neighbours are named by strings, which the compiler doesn't
 * check, so a renamed group has to be renamed here too.
 */
#include "ai/agents/AiSystemGroups.h"

#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::SystemPlace;
using engine::WorldKind;

void AiInitializationSystemGroup::Describe(engine::TypeBuilder<AiInitializationSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AiInitializationSystemGroup::Place(SystemPlace& p) {
  p.In("InitializationGroup").On(WorldKind::Server);
}

void AiSimulationSystemGroup::Describe(engine::TypeBuilder<AiSimulationSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kPerformanceMeter);
}
void AiSimulationSystemGroup::Place(SystemPlace& p) {
  // The groups nested in this one inherit its place between these two neighbours.
  p.In("SimulationGroup").After("BroadphaseBusySystemGroup").Before("AfterPredictionSystemGroup").On(WorldKind::Server);
}

void AiDataCollectingSystemGroup::Describe(engine::TypeBuilder<AiDataCollectingSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AiDataCollectingSystemGroup::Place(SystemPlace& p) {
  p.In("AiSimulationSystemGroup").Before("AiDecisionMakingSystemGroup").On(WorldKind::Server);
}

void AiDecisionMakingSystemGroup::Describe(engine::TypeBuilder<AiDecisionMakingSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AiDecisionMakingSystemGroup::Place(SystemPlace& p) {
  // Names no neighbour: its order comes from Before in the collecting group and After in the end
  // group, so both are needed.
  p.In("AiSimulationSystemGroup").On(WorldKind::Server);
}

void AiEndSimulationSystemGroup::Describe(engine::TypeBuilder<AiEndSimulationSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void AiEndSimulationSystemGroup::Place(SystemPlace& p) {
  p.In("AiSimulationSystemGroup").After("AiDecisionMakingSystemGroup").On(WorldKind::Server);
}

void EndAiSimulationCommandBufferSystem::Describe(engine::TypeBuilder<EndAiSimulationCommandBufferSystem>& t) {
  t.Base<engine::CommandPoint>();
}
void EndAiSimulationCommandBufferSystem::Place(SystemPlace& p) {
  // Being last, it applies recorded changes after the three inner groups have run; until then,
  // their systems don't see them.
  p.In("AiSimulationSystemGroup").Last().On(WorldKind::Server);
}

void AiHandleDamageSystemGroup::Describe(engine::TypeBuilder<AiHandleDamageSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter);
}
void AiHandleDamageSystemGroup::Place(SystemPlace& p) {
  // Belongs to the damage groups, not to AiSimulationSystemGroup, and has to wait for the phase
  // group there.
  p.In("HandleDamageSystemGroup").After("HandleDamagePhaseSystemGroup").On(WorldKind::Server);
}

}  // namespace ai
