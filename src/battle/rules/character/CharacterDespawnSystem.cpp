/*
 * Carries out requests on the server to remove characters: detaches the player in the battle
 * session at once, then queues the destruction of the request, the character and its weapons.
 */
#include "battle/rules/character/CharacterDespawnSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterRequests.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Entity;

void CharacterDespawnSystem::Describe(engine::TypeBuilder<CharacterDespawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterDespawnSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}
void CharacterDespawnSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession);
}

void CharacterDespawnSystem::OnCreate() {
  _requests = NewQuery().All<CharacterDespawnRequest>();
}

void CharacterDespawnSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_requests, [&](Entity entity) {
    const CharacterDespawnRequest request = *world.Get<CharacterDespawnRequest>(entity);
    // A PlayerId of -1 means that there is no player to detach.
    if (request.PlayerId != -1) _battleSession->SetPlayerEntity(request.PlayerId, {});
    // Destroying the request keeps it from being carried out again. Destruction waits in the
    // command buffer, so the character's list of weapons can still be read below.
    Commands().Destroy(entity);
    Commands().Destroy(request.PlayerEntity);
    if (const auto* weapons = world.Get<WeaponsList>(request.PlayerEntity))
      for (const WeaponEntry& weapon : *weapons) Commands().Destroy(weapon.Entity);
  });
}

}  // namespace battle
