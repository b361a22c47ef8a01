/*
 * Hands the LOD groups of newly appeared characters and dropped items to the culling manager. Each
 * entity is marked when it is first seen, so its scene objects are searched only once.
 */
#include "battle/rules/world/EntityCullingSystem.h"

#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/stage/culling/ScriptableCullingManager.h"
#include "battle/stage/culling/ScriptableLodGroup.h"
#include "engine/entity/World.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using Visual = engine::Ref<engine::Transform>;

namespace {

struct IsWatched {};

}  // namespace

void EntityCullingSystem::Describe(engine::TypeBuilder<EntityCullingSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void EntityCullingSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client);
  p.NeedsServices();
}

void EntityCullingSystem::InjectFrom(engine::Scope& scope) {
  // May be null. OnUpdate then returns before it marks anything.
  _scriptableCullingManager = scope.TryGet<IScriptableCullingManager>();
}

void EntityCullingSystem::OnCreate() {
  _newVisuals = NewQuery().All<Visual>().Any<IsCharacterTag, DroppedItem>().None<IsWatched>();
}

void EntityCullingSystem::OnUpdate() {
  if (!_scriptableCullingManager) return;
  Each(_newVisuals, [this](engine::Entity entity) {
    // Marked before the checks below, so that entities without a transform and the player's own
    // character aren't examined again in every update. LOD groups added below the visual later
    // aren't picked up.
    GetWorld().Add(entity, IsWatched());
    const engine::Transform* visual = GetWorld().Get<Visual>(entity)->Get();
    if (!visual || IsOwnCharacter(entity)) return;
    for (auto* behaviour : visual->Object().FindAllBelow<ScriptableLodGroupBehaviour>())
      _scriptableCullingManager->AddLodGroupBehaviour(*behaviour);
  });
}

// The player's own character isn't culled: it is always near.
bool EntityCullingSystem::IsOwnCharacter(engine::Entity entity) const {
  // Dropped items without a PlayerId give false and are therefore registered. The answer is also
  // false while there is no LocalPlayerId.
  const auto* player = GetWorld().Get<net::PlayerId>(entity);
  const auto* localPlayer = GetWorld().Single<net::LocalPlayerId>();
  return player && localPlayer && player->Value == localPlayer->Value;
}

}  // namespace battle
