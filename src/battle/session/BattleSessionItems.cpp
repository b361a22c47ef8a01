/*
 * Answers what item operations ask about players, equipment and loot, from the session's player
 * records. Callers come with a connection, a player id or an item id; the lookups resolve it to a
 * player and read the answer from there. When nobody is found, those that return pointers,
 * optionals, ids or spans come back empty. The distance also needs the scene object manager, which
 * finds the entity of an item.
 */
#include "battle/session/BattleSession.h"
#include "battle/world/ISceneObjectManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/base/Error.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "items/equipment/Equipment.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/time/GameTime.h"

// What operations on items ask of a session.
namespace battle {

using core::ConnectionIdPtr;
using core::UniqueId;
using engine::Entity;

static core::ConfigVar* _lootAliveCharacters;

// Has to run before CanPlayerLootVictim, which reads the setting through the pointer that is
// filled here.
void BattleSession::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_lootAliveCharacters, {"character.loot_alive_characters", "false",
                                                "Let players take things from characters that are alive"});
}

uint32_t BattleSession::GetSessionTick() const {
  return _globalGameTimeProvider ? _globalGameTimeProvider->GetGameTime().Tick : 0;
}

BattleSession::Player* BattleSession::FindPlayer(const ConnectionIdPtr& connection) const {
  // No connection means the local player on a client; the authoritative side has no such player
  // and gets null. With _localPlayerId 3, an empty connection finds player 3 on a client.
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
  throw engine::NotSupported("Accounts have no context in a session");
}

items::Mailbox* BattleSession::GetMailbox() const {
  throw engine::NotSupported("Can't get mailbox in session");
}

UniqueId BattleSession::GetCharacterItemId(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? player->CharacterItemId : UniqueId::Empty;
}

// The span looks into the player's own list and copies nothing, so it mustn't be kept beyond
// changes to that list.
std::span<items::Item* const> BattleSession::GetPlayerAccountItems(int32_t playerId) const {
  const Player* player = FindPlayer(playerId);
  return player ? std::span<items::Item* const>(player->Items) : std::span<items::Item* const>();
}

items::ItemsUsedCache& BattleSession::GetPlayerItemsUsedCache(int32_t playerId) const {
  Player* player = FindPlayer(playerId);
  // The result is a reference, so an unknown id can't be answered with null as in the lookups
  // around it.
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

bool BattleSession::HasStartedContinuousOperation(const ConnectionIdPtr& connection) const {
  return !FindPlayer(connection);
}

bool BattleSession::HasStartedContinuousOperation(const ConnectionIdPtr& connection, int32_t) const {
  return !FindPlayer(connection);
}

items::Equipment* BattleSession::FindEquipment(const UniqueId& id) const {
  const Player* found =
      Find([&](const Player& player) { return player.Equipment() && player.Equipment()->Id() == id; });
  return found ? found->Equipment() : nullptr;
}

// The equipment's own id counts as well as the ids of what it contains, so the caller may pass
// either.
items::Equipment* BattleSession::FindEquipmentContainingItem(const UniqueId& itemId) const {
  const Player* found = Find([&](const Player& player) {
    const items::Equipment* equipment = player.Equipment();
    return equipment && (equipment->Id() == itemId || equipment->ContainsItem(itemId));
  });
  return found ? found->Equipment() : nullptr;
}

std::optional<int32_t> BattleSession::FindPlayerIdByEquipment(const items::Equipment& equipment) const {
  // Compares addresses, not ids: a copy of the equipment finds nobody.
  const Player* found = Find([&](const Player& player) { return player.Equipment() == &equipment; });
  return found ? std::optional(found->Id) : std::nullopt;
}

std::optional<int32_t> BattleSession::FindOwnerPlayerId(const UniqueId& itemId) const {
  const Player* found = Find([&](const Player& player) {
    // The character item counts only while the player has an entity; things in the equipment count
    // without one.
    return (player.Entity && player.CharacterItemId == itemId) ||
           (player.Equipment() && player.Equipment()->ContainsItem(itemId));
  });
  return found ? std::optional(found->Id) : std::nullopt;
}

// Gives -1 when the distance can't be told, which a caller has to check before comparing with a
// range, as -1 is below any reach. Positions (0, 0, 0) and (3, 0, 4) give 5.
float BattleSession::CalculateDistanceToItem(int32_t playerId, const UniqueId& itemId) const {
  if (!_sceneObjectManager) return -1;
  const Entity character = _sceneObjectManager->FindItemEntity(GetCharacterItemId(playerId));
  const items::Equipment* equipment = FindEquipment(itemId);  // stands for the body of its wearer
  const std::optional<int32_t> wearer = equipment ? FindPlayerIdByEquipment(*equipment) : std::nullopt;
  // FindEquipment matches the equipment's own id only, so an item inside it is looked up by its
  // own entity.
  const Entity target = _sceneObjectManager->FindItemEntity(wearer ? GetCharacterItemId(*wearer) : itemId);
  if (!_entityManager.Has<engine::Position>(character) || !_entityManager.Has<engine::Position>(target)) return -1;
  return engine::Distance(PoseOf(_entityManager, character).position, PoseOf(_entityManager, target).position);
}

bool BattleSession::CanPlayerLootVictim(int32_t playerId, int32_t anotherPlayerId) const {
  // When exactly one of the two is dead, the answer is true and the setting isn't read. When both
  // are in the same state the setting decides, so two living players get false with its registered
  // default.
  return IsPlayerIsDead(playerId) != IsPlayerIsDead(anotherPlayerId) || _lootAliveCharacters->BoolValue();
}

}  // namespace battle
