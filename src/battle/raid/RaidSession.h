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

// The session of a raid on its battle server: the players, what their accounts have brought along, and how it ended for
// them.
//
// Results may still be on their way to the meta services when the raid's world ends. Whoever ends the world calls
// LeaveWorld before, and keeps the session until IsReported.
class RaidSession final : public engine::TaskOwner, private core::IOperationSender {
 public:
  // All of them but the first two have to outlive the session.
  struct Services {
    engine::World& World;
    core::IOperationSender& OperationSender;
    core::EventManager& EventManager;
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // loaded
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

  // Each with the player's id and account. The second one is also raised for connections over which nobody came.
  using PlayerEvent = engine::Event<int32_t, const core::UniqueId&>;
  PlayerEvent PlayerConnected;
  PlayerEvent PlayerDisconnected;
  PlayerEvent PlayerCompletedSession;  // the result was reported

  // --- Results. Every player has one.

  struct PlayerResult {
    int32_t PlayerId = -1;
    // Both as the result was made. The player is told unless one of them is null.
    engine::Entity PlayerEntity;
    engine::Entity PlayerConnection;
    BattleFinishedMessage Message;  // what comes from the meta services is added
    meta::AccountFinishedSessionParameter Parameter;
  };

  // False when there is one already. Whoever gets true reports it.
  bool TryBeginResult(int32_t playerId) { return _playersWithResult.Add(playerId); }
  bool HasResult(int32_t playerId) const { return _playersWithResult.Has(playerId); }
  // Whether somebody has left the session with the things of that account. Nothing else tells it then.
  bool HasEscaped(const core::UniqueId& accountId) const { return _escapedAccounts.Has(accountId); }
  // Tells the meta services, and with their answer the player. The account's things are forgotten then; one who has
  // escaped leaves the session with his.
  void Report(PlayerResult result);
  // Tells the meta services that the session is over, once all results are reported. A second call changes nothing.
  engine::Task<> Finish();

  // From now on nobody is told anything.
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
