/*
 * Turns spawn and despawn requests into characters on the server. Each request is an entity that
 * is destroyed as it is handled, so it counts once. A spawn makes the character, tells the session
 * which entity belongs to the player, links the item and equipment, and only then publishes the
 * event. If the player has a connection, that is pointed at the character last. Despawns are
 * handled after the spawns of the same update.
 */
#include "battle/spawn/BareSpawns.h"

#include "battle/character/AimingState.h"
#include "battle/character/CharacterRequests.h"
#include "battle/character/CharacterState.h"
#include "battle/character/ContinuousOperationState.h"
#include "battle/input/SprintSettings.h"
#include "battle/items/ItemEntityComponents.h"
#include "battle/session/BattleSession.h"
#include "battle/session/SessionEvents.h"
#include "battle/spawn/SpawnPoints.h"
#include "battle/weapons/AutoShoot.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/replication/Connection.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

void BareCharacterSpawnSystem::Describe(engine::TypeBuilder<BareCharacterSpawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void BareCharacterSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

void BareCharacterSpawnSystem::InjectFrom(engine::Scope& scope) {
  // Raw pointers, not owned: both services have to outlive the updates of this system.
  _battleSession = &scope.Get<BattleSession>();
  _eventManager = &scope.Get<core::EventManager>();
}

void BareCharacterSpawnSystem::OnCreate() {
  _requests = NewQuery().All<CharacterSpawnRequest>();
  _despawns = NewQuery().All<CharacterDespawnRequest>();
}

// The character is an item, too, and wears the equipment of its player.
void BareCharacterSpawnSystem::LinkItems(Entity character, const CharacterSpawnRequest& wish) {
  const items::ItemPtr item = _battleSession->ItemsManager().Create(wish.TemplateId);
  // Without an item the character still spawns, but it gets no equipment access either.
  if (!item) return;
  _battleSession->FindPlayer(wish.PlayerId)->CharacterItemId = item->Id();
  GetWorld().Add(character, ItemId{item->Id()});
  GetWorld().Add(character, ItemLink{item});
  // A player may have no equipment; then the component is left out rather than added with an empty
  // id.
  if (const items::Equipment* equipment = _battleSession->GetPlayerEquipment(wish.PlayerId))
    GetWorld().Add(character, EquipmentAccess{equipment->Id()});
}

void BareCharacterSpawnSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_requests, [&](Entity request) {
    // A copy, since the request that holds the component is destroyed on the next line and the
    // wish is needed to the end.
    const CharacterSpawnRequest wish = *world.Get<CharacterSpawnRequest>(request);
    world.Destroy(request);
    const Entity character = world.Create(engine::Position{wish.Position}, engine::Rotation{wish.Rotation},
                                          net::PlayerId{wish.PlayerId}, net::PlayerConnection{wish.ConnectionEntity},
                                          CharacterBase(), CharacterState(), CharacterPredictedState(), AimingState(),
                                          ContinuousOperationState(), SprintSettings(), AutoShootActiveSetting());
    _battleSession->SetPlayerEntity(wish.PlayerId, character);
    LinkItems(character, wish);
    // After SetPlayerEntity and LinkItems, so that whoever handles the event finds the entity in
    // the session and the item on it.
    _eventManager->Publish(CharacterSpawnedEventArgs(wish.PlayerId));
    // A null connection is allowed: the character is complete by now, and only the connection's
    // own components are skipped.
    if (!wish.ConnectionEntity) return;
    world.Add(wish.ConnectionEntity, engine::CommandTarget{character});
    world.Add(wish.ConnectionEntity, engine::ConnectionPosition{wish.Position, wish.Rotation, {}});
  });
  Each(_despawns, [&](Entity request) {
    // The entity is read out of the request, so the request has to go second.
    world.Destroy(world.Get<CharacterDespawnRequest>(request)->PlayerEntity);
    world.Destroy(request);
  });
}

}  // namespace battle
