/*
 * Keeps the last known damage of a character on a client: each update visits the remote damage
 * events and copies them to the state of their targets.
 */
#include "battle/rules/damage/HealthLocalState.h"

#include "battle/rules/damage/DamageMessages.h"
#include "engine/entity/World.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void HealthLocalStateUpdateSystem::Describe(engine::TypeBuilder<HealthLocalStateUpdateSystem>& t) {
  t.Base<engine::System>();
}
void HealthLocalStateUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDamageSystemGroup").After("EndProcessDamageEntityCommandBufferSystem").On(engine::WorldKind::Client);
}

void HealthLocalStateUpdateSystem::OnCreate() {
  _events = NewQuery().All<RemoteDamageEvent>();
}

void HealthLocalStateUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_events, [&](engine::Entity entity) {
    const RemoteDamageEvent& event = *world.Get<RemoteDamageEvent>(entity);
    // Targets without the state are skipped. The whole state is replaced, so if one target has
    // several events, the last one visited stays.
    if (auto* state = world.Get<HealthLocalState>(event.Target))
      *state = {.Assaulter = event.Assaulter, .DamageTick = event.Tick, .DamageDirection = event.Direction};
  });
}

}  // namespace battle
