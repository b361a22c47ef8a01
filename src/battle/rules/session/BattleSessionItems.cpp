/*
 * Answers questions about items and the players who hold them during a session, such as whose
 * equipment contains an item or how far it lies from a character. A connection, player id or item
 * id is first resolved to a Player record, and the answer is then read from that record or from
 * components in the world. Many lookups report a miss as null, an empty value or -1, which callers
 * have to check, while a few throw instead.
 */
#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/CollisionWorld.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/time/GameTime.h"
#include "net/world/TransformUtils.h"

// BattleSession's part for operations on items.
namespace battle {

using core::ConnectionIdPtr;
using core::UniqueId;
using engine::Entity;

// Without a time provider the result is 0, so a caller can't tell a missing clock from the first
// tick.
uint32_t BattleSession::GetSessionTick() const {
  return _globalGameTimeProvider ? _globalGameTimeProvider->GetGameTime().Tick : 0;
}

// A null connection means the local player on a client. On the authoritative side it means nobody,
// so the result there is null. The lookups by connection below inherit this rule.
BattleSession::Player* BattleSession::FindPlayer(const ConnectionIdPtr& connection) const {
  if (!connection) return _isAuthoritative ? nullptr : FindPlayer(_localPlayerId);
  return FindPlayer(FindPlayerIdByConnection(net::RpcConnectionId::EntityOf(connection)));
}

std::optional<int32_t> BattleSession::FindPlayerIdByConnectionId(const ConnectionIdPtr& connection) const {
  const Player* player = FindPlayer(connection);
  return player ? std::optional(player->Id) : std::nullopt;
}

meta::Account* BattleSession::GetAccount(const ConnectionIdPtr& connection) const {
  Player* player = FindPlayer(connection);
  return player ? &player->Account : nullptr;
}

meta::AccountContext* BattleSession::GetAccountContext(const ConnectionIdPtr&) const {
  throw engine::NotImplemented("Waiting for implementation");
}

items::Mailbox* BattleSession::GetMailbox() const {
  throw engine::NotSupported("Can't get mailbox in session");
}

UniqueId BattleSession::GetCharacterItemId(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->CharacterItemId : UniqueId::Empty;
}

std::vector<items::Item*> BattleSession::GetPlayerAccountItems(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->GatherItems() : std::vector<items::Item*>();
}

// Throws for an unknown player, unlike its neighbours, because a reference can't express a miss.
items::ItemsUsedCache& BattleSession::GetPlayerItemsUsedCache(int32_t playerId) const {
  Player* player = FindPlayer(playerId);
  if (!player) throw engine::Argument("Nobody has this id", "playerId");
  return player->ItemsUsedCache;
}

items::IItemStatusProvider* BattleSession::GetItemStatusProvider(const ConnectionIdPtr& connection) const {
  const Player* player = FindPlayer(connection);
  return player ? player->ItemStatuses.get() : nullptr;
}

items::IItemStatusProvider* BattleSession::GetItemStatusProvider(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->ItemStatuses.get() : nullptr;
}

items::IItemsContainer* BattleSession::GetSessionCurrencies(const ConnectionIdPtr& connection) const {
  const Player* player = FindPlayer(connection);
  return player ? player->SessionCurrenciesContainer() : nullptr;
}

items::IAttributesDataProvider* BattleSession::GetPlayerAttributesDataProvider(
    const ConnectionIdPtr& connection) const {
  const Player* player = FindPlayer(connection);
  return player ? player->Attributes.get() : nullptr;
}

items::IHealthDataProvider* BattleSession::GetPlayerHealthDataProvider(const ConnectionIdPtr& connection) const {
  const Player* player = FindPlayer(connection);
  return player ? player->CharacterHealth.get() : nullptr;
}

// Needs equipment, health and attributes, and gives null if one is missing. Each call replaces the
// player's previous scheduler, so use the result at once and don't keep it across another call for
// the same player.
items::RepairScheduler* BattleSession::GetPlayerRepairScheduler(const ConnectionIdPtr& connection) const {
  Player* player = FindPlayer(connection);
  if (!player || !player->Equipment() || !player->CharacterHealth || !player->Attributes) return nullptr;
  // Made anew each time: the providers that the scheduler refers to may have been replaced.
  return &player->RepairScheduler.emplace(_gameplayConstantsData->RepairSettings, *player->ItemsProvider,
                                          *player->CharacterHealth, player->Attributes->GetAttributeHost(),
                                          _itemsManager);
}

// An unknown player counts as showing the operation. For a known one, both components must exist,
// isMeant must accept the state, and the character must be performing the operation or be in the
// action right after it.
bool BattleSession::ShowsContinuousOperation(const ConnectionIdPtr& connection,
                                             engine::FunctionRef<bool(const ContinuousOperationState&)> isMeant) const {
  const Player* player = FindPlayer(connection);
  if (!player) return true;
  const auto* operation = _world.Get<ContinuousOperationState>(player->Entity);
  const auto* character = _world.Get<CharacterState>(player->Entity);
  return operation && character && isMeant(*operation) &&
         (character->Action == CharacterBase::Action::PerformingContinuousOperation ||
          character->Action == CharacterBase::Action::AfterContinuousOperation);
}

// Accepts whichever operation is running, but insists on IsActive, which the overload with an id
// doesn't look at. With OperationId 7, IsActive false and the action AfterContinuousOperation,
// this one gives false and the other gives true for 7.
bool BattleSession::HasStartedContinuousOperation(const ConnectionIdPtr& connection) const {
  return ShowsContinuousOperation(connection, [](const ContinuousOperationState& state) { return state.IsActive; });
}

bool BattleSession::HasStartedContinuousOperation(const ConnectionIdPtr& connection, int32_t operationId) const {
  return ShowsContinuousOperation(
      connection, [=](const ContinuousOperationState& state) { return state.OperationId == operationId; });
}

// Matches the id of the equipment itself, not of things inside it. CalculateDistanceToItem relies
// on that to tell a body from a single item.
items::Equipment* BattleSession::FindEquipment(const UniqueId& id) const {
  const Player* found =
      Find([&](const Player& player) { return player.Equipment() && player.Equipment()->Id() == id; });
  return found ? found->Equipment() : nullptr;
}

items::Equipment* BattleSession::FindEquipmentContainingItem(const UniqueId& itemId) const {
  const Player* found = Find([&](const Player& player) {
    const items::Equipment* equipment = player.Equipment();
    return equipment && (equipment->Id() == itemId || equipment->ContainsItem(itemId));
  });
  return found ? found->Equipment() : nullptr;
}

// Compares addresses, so pass the session's own object: a copy with the same id finds nobody.
std::optional<int32_t> BattleSession::FindPlayerIdByEquipment(const items::Equipment& equipment) const {
  const Player* found = Find([&](const Player& player) { return player.Equipment() == &equipment; });
  return found ? std::optional(found->Id) : std::nullopt;
}

// A character's own item counts as owned only while the player has an entity. Contents of the
// equipment count either way.
std::optional<int32_t> BattleSession::FindOwnerPlayerId(const UniqueId& itemId) const {
  const Player* found = Find([&](const Player& player) {
    return (player.Entity && player.CharacterItemId == itemId) ||
           (player.Equipment() && player.Equipment()->ContainsItem(itemId));
  });
  return found ? std::optional(found->Id) : std::nullopt;
}

// Gives the distance between the player's character and the item, or -1 if it can't be measured or
// the loot isn't meant for this player. Check for a negative result before comparing with a range,
// as -1 would pass a "less than" test.
float BattleSession::CalculateDistanceToItem(int32_t playerId, const UniqueId& itemId) const {
  if (!_sceneObjectManager) return -1;
  const Entity character = _sceneObjectManager->FindItemEntity(GetCharacterItemId(playerId));
  UniqueId targetId = itemId;
  float maxRange = _gameplayConstantsData->InteractionSettings.ItemsLootingMaxRange;
  if (const items::Equipment* equipment = FindEquipment(itemId)) {  // means the body of its wearer
    // The dereference holds because FindEquipment has just taken this equipment from a player, so
    // the search by address finds one too.
    targetId = GetCharacterItemId(*FindPlayerIdByEquipment(*equipment));
    maxRange = _gameplayConstantsData->InteractionSettings.CharacterLootingMaxRange;
  }
  const Entity target = _sceneObjectManager->FindItemEntity(targetId);
  if (!_world.Has<engine::Position>(character) || !net::TransformUtils::HasPlace(_world, target)) return -1;
  // A target without the AvailableFor list is open to everybody. With the list, the player has to
  // be in it.
  const auto* players = _world.Get<engine::DynamicList<AvailableFor>>(target);
  if (players && AvailableFor::GetIndexOfPlayer(*players, playerId) == -1) return -1;  // other players' loot

  const engine::Vec3 from = PoseOf(_world, character).position;
  const engine::Pose to = PoseOf(_world, target);
  // Large objects should be reachable from their edge, so the distance to the usable collider is
  // preferred to the one to the origin. If the origin is 2 away and the collider reaches 0.5
  // towards the character, the result is 1.5.
  const auto* link = _world.Get<InteractionColliderLink>(target);
  const auto* collider = link ? _world.Get<engine::Collider>(link->Value) : nullptr;
  constexpr engine::CollisionFilter kReach{.belongsTo = CollisionCategory::kQueries,
                                           .collidesWith = CollisionCategory::kUsable};
  engine::CollisionHit hit;
  // The collider is queried in the target's local space, hence the inverse transform of the
  // character's position. The hit's fraction serves as the distance here. With no hit within
  // maxRange, or a negative fraction, the distance to the origin is returned instead, so a result
  // can exceed maxRange.
  if (collider && *collider &&
      engine::DistanceTo(*collider, engine::InverseTransformPoint(to, from), maxRange, kReach, hit) &&
      hit.fraction >= 0)
    return hit.fraction;
  return engine::Distance(from, to.position);
}

// False also covers an item that has no DroppedItem component, so it doesn't prove that the item
// still lies on the ground.
bool BattleSession::IsPickedUpByClient(const UniqueId& itemId) const {
  if (!_sceneObjectManager) return false;
  const auto* dropped = _world.Get<DroppedItem>(_sceneObjectManager->FindItemEntity(itemId));
  return dropped && dropped->IsPickedUpByClient();
}

// Normally a living player may loot a dead one. When looting of living characters is enabled, the
// state of both players stops mattering, so a dead looter passes as well.
bool BattleSession::CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const {
  const bool isBody = !IsPlayerIsDead(playerId) && IsPlayerIsDead(anotherPlayerId);
  return isBody || CharacterUtils::IsLootAliveCharactersEnabled();
}

}  // namespace battle
