#pragma once

#include <cstdint>
#include <optional>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "items/model/Item.h"

namespace core {
class OperationProcessor;
}
namespace engine {
class CommandBuffer;
class World;
}  // namespace engine
namespace items {
class Equipment;
}
namespace meta {
struct AccountDto;
struct AccountNotifications;
struct QuestInfo;
}  // namespace meta

namespace battle {

class BattleSession;
class ISessionAccountEquipmentRepository;
class IServerGameMode;
class ServerSessionNotificationManager;
class ServerSessionQuestManager;
class SessionAccountMetaManager;
class SessionAccountNotificationRepository;
class SessionAccountQuestRepository;

// A player who asks to enter the battle.
struct PlayerConnectionInfo {
  core::UniqueId AccountId;
  core::UniqueId CharacterPlatformId;  // the template of the character
  engine::Entity ConnectionEntity;
  int32_t PlayerId = -1;  // -1: no id yet
};

// Lets players into a session, or back into it with the character that they still have. The caller has verified the
// account. A new player waits for a spawn point, and then for the caller's SendGoInBattleResponse; a player who returns
// gets that answer at once.
class SessionConnectionManager {
 public:
  struct Services {
    battle::BattleSession& BattleSession;
    ISessionAccountEquipmentRepository& Equipments;
    core::OperationProcessor& OperationProcessor;
    ServerSessionNotificationManager* NotificationManager = nullptr;
    // The following ones are null in the shelter.
    SessionAccountQuestRepository* Quests = nullptr;
    ServerSessionQuestManager* QuestManager = nullptr;
    SessionAccountNotificationRepository* Notifications = nullptr;
    SessionAccountMetaManager* AccountMetaManager = nullptr;
  };

  explicit SessionConnectionManager(const Services& services) : _services(services) {}

  // False when the player is refused: nothing has changed then, except for the log. World changes go into the buffer.
  bool TryPlayerConnection(const PlayerConnectionInfo& info, engine::CommandBuffer& commandBuffer,
                           const IServerGameMode& gameMode, engine::World& world);
  // Sends a player of a raid the state of the session. Players who return get it automatically.
  void SendGoInBattleResponse(int32_t playerId, engine::Entity connection, const IServerGameMode& gameMode);
  // For the shelter's only player, for whom the meta services are not asked.
  void DoThinServerConnection(const PlayerConnectionInfo& info, engine::CommandBuffer& commandBuffer,
                              const meta::AccountDto& account, items::Equipment& equipment);

 private:
  void AddNewPlayer(const PlayerConnectionInfo& info, engine::CommandBuffer& commandBuffer,
                    const meta::AccountDto& account, items::Equipment& equipment, const meta::QuestInfo* quests,
                    const meta::AccountNotifications& notifications, items::ItemPtr sessionCurrencies);
  void InitReconnection(const PlayerConnectionInfo& info, engine::Entity character,
                        engine::CommandBuffer& commandBuffer, const IServerGameMode& gameMode, engine::World& world);

  const Services _services;
};

// Tells a client that has reconnected which objects of the map its player can use.
namespace ClientEntitiesActivationReconnectionUtils {

void ActivateClientRelatedEntitiesOnReconnection(engine::World& world, int32_t playerId, engine::Entity connection,
                                                 engine::CommandBuffer& commandBuffer);

}  // namespace ClientEntitiesActivationReconnectionUtils
}  // namespace battle
