/*
 * Removes entities some time after their death, on the server. Dead characters tagged for it get a
 * despawn request once their body is at rest, and other entities with DestroyOnDeathTag are
 * destroyed directly. Both ways measure the age from the tick in IsDeadState and record their
 * changes as commands.
 */
#include "battle/rules/damage/DeathCleanUp.h"

#include "battle/rules/ragdoll/RagdollComponents.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/CharacterSettings.h"
#include "engine/bridge/Conversion.h"
#include "engine/types/TypeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

void DeathReactionAuthoring::Describe(engine::TypeBuilder<DeathReactionAuthoring>& t) {
  t.Base<engine::Component>().Mark(engine::Requires::kOnePerObject);
  t.Field("_destroyOnDeath", &DeathReactionAuthoring::_destroyOnDeath);
  t.Field("_deathDuration", &DeathReactionAuthoring::_deathDuration);
}
// A duration has no effect here without the tag, because the query asks for the tag. Zero or less
// adds no DeathDuration, and the entity then goes as soon as it is found dead.
void DeathReactionAuthoring::Convert(engine::ConvertContext& context) {
  if (_destroyOnDeath) context.Add(DestroyOnDeathTag());
  if (_deathDuration > 0) context.Add(DeathDuration{_deathDuration});
}

void DeathCleanUpServerSystem::Describe(engine::TypeBuilder<DeathCleanUpServerSystem>& t) {
  t.Base<engine::System>();
}
void DeathCleanUpServerSystem::Place(engine::SystemPlace& p) {
  p.In("HandleDeathPhaseSystemGroup").After("HandleDeathServerSystem");
  p.On(engine::WorldKind::Server).Requires<net::GlobalGameTime>();
}

void DeathCleanUpServerSystem::OnCreate() {
  _bodies = NewQuery().All<CharacterSettings, IsDeadState, net::PlayerId, OptimizeDeadBodyTag>();
  _others = NewQuery().All<DestroyOnDeathTag, IsDeadState>();
}

void DeathCleanUpServerSystem::OnUpdate() {
  // The weapon in hand falls, and the raid reports the death, while the character still exists.
  constexpr float kShortestStay = 1;  // seconds
  const engine::World& world = GetWorld();
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  Each(_bodies, [&](Entity character) {
    const items::CharacterSettingsData& settings = world.Get<CharacterSettings>(character)->Value;
    const IsDeadState& dead = *world.Get<IsDeadState>(character);
    const float age = time.DurationSinceTick(dead.Tick);
    // With a ragdoll the body rests once the ragdoll is disabled, whatever the delay. Otherwise
    // the delay counts: at 5 seconds, an age of 4.9 is too early. Characters spawned dead rest at
    // once, but still stay for the shortest time.
    const bool isAtRest = dead.RagdollEnabled ? world.Has<RagdollDisabledTag>(character)
                                              : dead.IsSpawnedDead || age >= settings.DespawnAfterDeathDelay;
    if (isAtRest && age >= kShortestStay)
      Commands().Add(Commands().Create(),
                     CharacterDespawnRequest{world.Get<net::PlayerId>(character)->Value, character});
  });
  Each(_others, [&](Entity entity) {
    const auto* duration = world.Get<DeathDuration>(entity);
    // At exactly the duration the entity still stays.
    if (!duration || time.DurationSinceTick(world.Get<IsDeadState>(entity)->Tick) > duration->Value)
      Commands().Destroy(entity);
  });
}

}  // namespace battle
