/*
 * Turns hits into deaths on the server, after prediction. Each update consumes the DamageEvent
 * entities; a hit that kills at once marks a living player as dead, both in the battle session and
 * on the target entity, and records who did it and with what. The session comes from InjectFrom,
 * which has to run before the first update.
 */
#include "battle/damage/BareDamageSystem.h"

#include "battle/character/CharacterState.h"
#include "battle/damage/DamageEvent.h"
#include "battle/damage/DamageState.h"
#include "battle/session/BattleSession.h"
#include "engine/base/Numeric.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

void BareDamageSystem::Describe(engine::TypeBuilder<BareDamageSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void BareDamageSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void BareDamageSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
}

void BareDamageSystem::OnCreate() {
  _hits = NewQuery().All<DamageEvent>();
}

void BareDamageSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_hits, [&](Entity entity) {
    // Copied, because the next line destroys the entity that holds it.
    const DamageEvent hit = *world.Get<DamageEvent>(entity);
    // Comes before the checks, so that ignored hits are removed too and aren't met again in the
    // next update.
    world.Destroy(entity);
    const auto* playerId = world.Get<net::PlayerId>(hit.Target);
    // Targets without a player id are ignored. One that is dead already keeps the DamageLastHit it
    // has.
    if (!hit.DamageData.InstantKill || !playerId || world.Has<IsDeadState>(hit.Target)) return;
    // Seconds times ticks per second. For example, 2.5 seconds at 30 ticks give 75, so a hit in
    // tick 1000 is tracked up to tick 1075.
    const float trackedTicks = _battleSession->GameplayConstantsData().DamageSetting.LastHitKillTrackingDuration *
                               static_cast<float>(net::GlobalGameTimeProvider(world).GetGameTime().TickRate());
    _battleSession->SetPlayerIsDead(playerId->Value, true);
    world.Add(hit.Target, DamageLastHit{.Assaulter = hit.Assaulter,
                                        .AssaultingItemId = hit.AssaultingItemId,
                                        .DamageTick = hit.Tick,
                                        .TrackableDamageLastTick =
                                            hit.Tick + static_cast<uint32_t>(engine::TruncToInt32(trackedTicks))});
    world.Add(hit.Target, IsDeadState());
  });
}

}  // namespace battle
