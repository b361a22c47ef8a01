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

// Somebody who asks to go into the battle.
struct PlayerConnectionInfo {
  core::UniqueId AccountId;
  core::UniqueId CharacterPlatformId;  // the template of the character
  engine::Entity ConnectionEntity;
  int32_t PlayerId = -1;  // -1 when there is no id for him
};

// Lets players into a session, and back into it: whoever still has a character gets that one. The caller has made sure
// who it is. A new player waits for a place to spawn, and then for the answer from the caller; one who comes back is
// answered at once.
class SessionConnectionManager {
 public:
  struct Services {
    battle::BattleSession& BattleSession;
    ISessionAccountEquipmentRepository& Equipments;
    core::OperationProcessor& OperationProcessor;
    ServerSessionNotificationManager* NotificationManager = nullptr;
    // The shelter has none of these.
    SessionAccountQuestRepository* Quests = nullptr;
    ServerSessionQuestManager* QuestManager = nullptr;
    SessionAccountNotificationRepository* Notifications = nullptr;
    SessionAccountMetaManager* AccountMetaManager = nullptr;
  };

  explicit SessionConnectionManager(const Services& services) : _services(services) {}

  // False when he is refused, which is logged; then nothing has happened. Changes of the world go into the buffer.
  bool TryPlayerConnection(const PlayerConnectionInfo& info, engine::CommandBuffer& commandBuffer,
                           const IServerGameMode& gameMode, engine::World& world);
  // Tells a player of a raid all that he needs. Those who come back are told at once.
  void SendGoInBattleResponse(int32_t playerId, engine::Entity connection, const IServerGameMode& gameMode);
  // For the shelter's one player, of whom the meta services say nothing.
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

// Tells a client who has come back what on the map is for his player.
namespace ClientEntitiesActivationReconnectionUtils {

void ActivateClientRelatedEntitiesOnReconnection(engine::World& world, int32_t playerId, engine::Entity connection,
                                                 engine::CommandBuffer& commandBuffer);

}  // namespace ClientEntitiesActivationReconnectionUtils
}  // namespace battle
