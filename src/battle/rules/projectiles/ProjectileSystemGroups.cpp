/*
 * Sets the order in which projectiles are updated within a tick. Messages are handled first, then
 * the process group runs its systems between two command points, one at its start and one at its
 * end. The places name other groups and systems by strings, so a renamed type must be changed here
 * as well.
 */
#include "battle/rules/projectiles/ProjectileSystemGroups.h"

#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace battle {

void ProjectilesSimulationSystemGroup::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").Before("ProcessDamageSystemGroup");
}
void ProjectileMessageProcessSystemGroup::Place(engine::SystemPlace& p) {
  // What the messages change is in place before bullets are processed in the same tick.
  p.In("ProjectilesSimulationSystemGroup").Before("ProjectileProcessSystemGroup");
}
void ProjectileProcessSystemGroup::Place(engine::SystemPlace& p) {
  p.In("ProjectilesSimulationSystemGroup");
}
void BeginProjectileProcessEntityCommandBufferSystem::Place(engine::SystemPlace& p) {
  // Requests recorded earlier become entities here, before ProjectileSpawnSystem looks for them.
  p.In("ProjectileProcessSystemGroup").First();
}
void ProjectileApplyEffectSystemGroup::Place(engine::SystemPlace& p) {
  // Effects come after the update, so they work with this tick's state of the projectiles.
  p.In("ProjectileProcessSystemGroup").After("ProjectileUpdateSystem").On(engine::WorldKind::Server);
}
void EndProjectileProcessEntityCommandBufferSystem::Place(engine::SystemPlace& p) {
  // Other systems of the group don't see a new bullet in the update that makes it.
  p.In("ProjectileProcessSystemGroup").Last();
}

void ProjectilesSimulationSystemGroup::Describe(engine::TypeBuilder<ProjectilesSimulationSystemGroup>& t) {
  t.Base<engine::SystemGroup>().Mark(net::kDisableInShelter).Mark(net::kPerformanceMeter);
}
void ProjectileMessageProcessSystemGroup::Describe(engine::TypeBuilder<ProjectileMessageProcessSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void ProjectileProcessSystemGroup::Describe(engine::TypeBuilder<ProjectileProcessSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void BeginProjectileProcessEntityCommandBufferSystem::Describe(
    engine::TypeBuilder<BeginProjectileProcessEntityCommandBufferSystem>& t) {
  t.Base<engine::CommandPoint>();
}
void ProjectileApplyEffectSystemGroup::Describe(engine::TypeBuilder<ProjectileApplyEffectSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}
void EndProjectileProcessEntityCommandBufferSystem::Describe(
    engine::TypeBuilder<EndProjectileProcessEntityCommandBufferSystem>& t) {
  t.Base<engine::CommandPoint>();
}

}  // namespace battle
