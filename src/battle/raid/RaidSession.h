#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/rules/accounts/ISessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "battle/rules/session/BattleOperations.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Event.h"
#include "engine/tasks/TaskOwner.h"
#include "meta/shops/ShopTemplateData.h"
#include "net/time/GameTime.h"

namespace core {
class EventManager;
}

namespace battle {

// The session of a raid on its battle server: the players, the data of their accounts, and the results of the raid for
// each player.
//
// Reports to the meta services may still be under way when the raid's world ends. Call LeaveWorld before the world
// ends, and keep the session until IsReported returns true.
class RaidSession final : public engine::TaskOwner, private core::IOperationSender {
 public:
  // All services except World and OperationSender have to outlive the session.
  struct Services {
    engine::World& World;
    core::IOperationSender& OperationSender;
    core::EventManager& EventManager;
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // with all repositories loaded
    const core::TypeResolver& TypeResolver;
    meta::IAuthServiceSender& AuthServiceSender;
  };

  RaidSession(const Services& services, net::ISessionServer::Configuration configuration);
  ~RaidSession() override;

  const net::ISessionServer::Configuration& Configuration() const { return _configuration; }
  const core::JsonAbstractionSerializer& Serializer() const { return _serializer; }
  battle::BattleSession& BattleSession() { return *_battleSession; }
  ISessionAccountEquipmentRepository& Equipments() { return *_equipments; }
  SessionAccountQuestRepository& Quests() { return _quests; }
  SessionAccountNotificationRepository& Notifications() { return _notifications; }
  SessionAccountMetaManager& AccountMetaManager() { return *_accountMetaManager; }
  ISceneObjectManager& SceneObjectManager() { return *_sceneObjectManager; }

  // Events with the player's id and account. PlayerDisconnected is also raised when the player has come
  // back over another connection already.
  using PlayerEvent = engine::Event<int32_t, const core::UniqueId&>;
  PlayerEvent PlayerConnected;
  PlayerEvent PlayerDisconnected;
  PlayerEvent PlayerCompletedSession;  // the player's result was reported

  // Writes to the log what a player has done, and how many are still in the raid.
  void Tell(int32_t playerId, std::string_view deed) const;

  // --- Results. Every player gets one.

  struct PlayerResult {
    int32_t PlayerId = -1;
    // Both as they were when the result was made. The player gets no message if one of them is null.
    engine::Entity PlayerEntity;
    engine::Entity PlayerConnection;
    BattleFinishedMessage Message;  // the data of the meta services is added later
    meta::AccountFinishedSessionParameter Parameter;
  };

  // False when the player already has a result. After true, the caller has to call Report.
  bool TryBeginResult(int32_t playerId) { return _playersWithResult.Add(playerId); }
  bool HasResult(int32_t playerId) const { return _playersWithResult.Has(playerId); }
  // Whether a player has left the raid with the items of that account.
  bool HasEscaped(const core::UniqueId& accountId) const { return _escapedAccounts.Has(accountId); }
  // Reports the result to the meta services, and sends their answer to the player. Then forgets the account's items;
  // players who have escaped are removed from the session together with their items.
  void Report(PlayerResult result);
  // Tells the meta services that the session is over, once all results are reported. Further calls do nothing.
  engine::Task<> Finish();

  // From now on, players get no more messages.
  void LeaveWorld() { _operationSender = nullptr; }
  bool IsReported() const;

 private:
  void Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr& receiver) override;
  engine::Task<> ReportResult(PlayerResult result);
  engine::Task<> FinishAfterReports();

  const net::ISessionServer::Configuration _configuration;
  const core::JsonAbstractionSerializer _serializer;
  core::EventManager& _eventManager;
  core::IOperationSender* _operationSender;
  items::IdProvider _idProvider;
  const net::GlobalGameTimeProvider _globalGameTimeProvider;
  const meta::PricelistTemplateData _pricelist;
  SessionAccountQuestRepository _quests;
  SessionAccountNotificationRepository _notifications;
  std::optional<battle::BattleSession> _battleSession;
  std::optional<battle::SceneObjectManager> _sceneObjectManager;
  std::unique_ptr<ISessionAccountEquipmentRepository> _equipments;
  std::optional<SessionAccountMetaManager> _accountMetaManager;
  engine::OrderedSet<int32_t> _playersWithResult;
  engine::OrderedSet<core::UniqueId> _escapedAccounts;
  std::vector<engine::Task<>> _finishedBattleResultReports;
  engine::Task<> _finishing;
};

}  // namespace battle
