/*
 * Builds the battle session of a raid and brings the players' results to the meta services. Report
 * starts a task for each result, which waits for the answer, sends the player the full message,
 * forgets the account's data and announces that the player is done. Finish waits for these tasks
 * and then reports the end of the session. The list of report tasks ties the two together, and
 * IsReported reads it to see whether something is still running.
 */
#include "battle/raid/RaidSession.h"

#include "battle/rules/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GameConfiguration.h"
#include "engine/log/Log.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/equipment/EquipmentUtils.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("RaidSession");

RaidSession::RaidSession(const Services& services, net::ISessionServer::Configuration configuration)
    : _configuration(std::move(configuration)),
      _serializer(services.TypeResolver),
      _eventManager(services.EventManager),
      _operationSender(&services.OperationSender),
      _globalGameTimeProvider(services.World),
      _pricelist(meta::ShoppingManagerUtils::FindOrCreateSessionPriceList(
          *services.LoadableRepositoryManager.GetRepository<meta::IShopTemplateDataRepository>())),
      _quests(*services.LoadableRepositoryManager.GetRepository<meta::IQuestDataRepository>()) {
  const core::ILoadableRepositoryManager& repositories = services.LoadableRepositoryManager;
  const auto& itemTemplates = *repositories.GetRepository<items::IItemTemplatesRepository>();
  const auto& equipmentSettings = *repositories.GetRepository<items::IEquipmentSettingsRepository>();
  const auto& constants = repositories.GetRepository<items::IGameplayConstantsDataRepository>()->GetData();

  core::IOperationSender& operationSender = *this;
  // The scene object manager needs the battle session and the session's InitializeFrom needs the
  // manager, so the session is created first and initialized in a second step.
  _battleSession.emplace(true, services.World, itemTemplates, operationSender, services.EventManager);
  _sceneObjectManager.emplace(*_battleSession);
  _battleSession->InitializeFrom(services.LoadableRepositoryManager, constants, *_sceneObjectManager,
                                 &_globalGameTimeProvider);
  _battleSession->SetPlayersCountConfiguration(_configuration.SessionInfo.PlayersCount);
  if (core::GameConfiguration::IsDemo())
    _equipments = std::make_unique<DemoOfflineSessionAccountEquipmentRepository>(*_battleSession, itemTemplates,
                                                                                 equipmentSettings, _serializer);
  else
    _equipments = std::make_unique<SessionAccountEquipmentRepository>(_battleSession->ItemsManager(), equipmentSettings,
                                                                      _idProvider);
  // Comes after the choice of the equipment repository, which it takes, and before the
  // subscription below, whose handler uses this manager.
  _accountMetaManager.emplace(services.AuthServiceSender, _quests, _notifications, *_equipments,
                              _battleSession->ItemsManager(), constants.ShopSettings, _pricelist, _serializer);
  _eventManager.Subscribe<meta::ItemsBoughtEventArgs>(
      [this](const auto& e) { _accountMetaManager->HandleItemsBought(e.AccountId, e.BoughtItemIds); }, this);
  kLog.Info("Set session configuration (configuration=({configuration}))", _configuration);
}

// The subscription ends first and then the tasks, because both the handler and a waiting
// ReportResult use members that are about to be destroyed.
RaidSession::~RaidSession() {
  _eventManager.UnsubscribeByKey(this);
  EndTasks();
}

void RaidSession::Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr& receiver) {
  // The battle session sends its operations through this object, and without a sender they are
  // dropped.
  if (_operationSender) _operationSender->Send(operation, receiver);
}

void RaidSession::Tell(int32_t playerId, std::string_view deed) const {
  const std::vector<int32_t> players = _battleSession->GetHumanPlayerIds(BattleSession::Statuses::Normal);
  // The status alone isn't enough: an escaped player keeps Normal until ReportResult is nearly
  // done. If four players have Normal and one of them already has a result, three are left.
  const auto left = std::ranges::count_if(players, [this](int32_t id) { return !HasResult(id); });
  const meta::Account* account = _battleSession->GetPlayerAccount(playerId);
  kLog.Info("Player {PlayerId} ({Nickname}) {Deed} (players in the raid: {Count})", playerId,
            account ? account->GetNickname() : std::string(), deed, left);
}

void RaidSession::Report(PlayerResult result) {
  using enum meta::FinishedBattleResult;
  // Has to come before the next step, which moves the result into the task.
  Tell(result.PlayerId, result.Message.Result == Escaped ? "got out"
                        : result.Message.Result == Died  ? "died"
                                                         : "is lost");
  _finishedBattleResultReports.push_back(ReportResult(std::move(result)));
}

engine::Task<> RaidSession::ReportResult(PlayerResult result) {
  // Copied out because Parameter is moved away on the next line, while the cleanup after the wait
  // still needs the id.
  const core::UniqueId accountId = result.Parameter.AccountId;
  const auto answer = _accountMetaManager->AccountFinishedSession(std::move(result.Parameter));
  try {
    result.Message.UpdateExperienceResult = co_await answer;
  } catch (const std::exception& exception) {  // the raid is over for this player all the same
    kLog.Error(exception, "The result of a player couldn't be reported (playerId={playerId})", result.PlayerId);
  }
  // Tells this message apart from the first one, which was sent before there was a result.
  result.Message.ResultDataExists = true;
  if (result.PlayerEntity && result.PlayerConnection)
    Send(result.Message, net::RpcConnectionId::Of(result.PlayerConnection));
  else if (result.Message.Result != meta::FinishedBattleResult::Escaped)
    kLog.Info(
        "Can't send BattleFinishedMessage at ReportPlayerLostMatch for player "
        "(maybe leave session;playerId={playerId};playerEntity={playerEntity};playerConnection={playerConnection})",
        result.PlayerId, result.PlayerEntity.index, result.PlayerConnection.index);

  // Runs after a failed report too. It has to wait until the answer is there, not just until the
  // request is sent.
  _equipments->ForgetEquipmentFor(accountId);
  _quests.ForgetActiveQuestsFor(accountId);
  _notifications.ForgetNotificationsFor(accountId);
  // Only an escaped player is removed here together with the equipment's items; for a dead or lost
  // player both stay. The items go first, because the equipment is found through the player.
  if (result.Message.Result == meta::FinishedBattleResult::Escaped) {
    if (const items::Equipment* equipment = _battleSession->GetPlayerEquipment(result.PlayerId)) {
      items::EquipmentUtils::Erase(*equipment, _battleSession->ItemsManager());
      kLog.Info("Removed equipment {EquipmentId} from items manager", equipment->Id());
    }
    _battleSession->SetPlayerStatus(result.PlayerId, BattleSession::Statuses::Escaped);
    _battleSession->RemovePlayer(result.PlayerId);
    _escapedAccounts.Add(accountId);
  }
  // Raised last, so listeners find the account's data already forgotten and an escaped player
  // already removed.
  PlayerCompletedSession.Raise(result.PlayerId, accountId);
}

engine::Task<> RaidSession::Finish() {
  // The first call starts the work and later calls get the same task, so the end of the session is
  // reported once.
  if (!_finishing) _finishing = FinishAfterReports();
  return _finishing;
}

engine::Task<> RaidSession::FinishAfterReports() {
  for (size_t i = 0; i < _finishedBattleResultReports.size(); ++i) {  // reports may be added meanwhile
    // Holds its own copy of the task, because a report added during the wait can make the vector
    // move its elements, and a reference into it would dangle.
    const engine::Task<> report = _finishedBattleResultReports[i];
    co_await report;
  }
  const engine::Task<> finished = _accountMetaManager->SessionFinished(_configuration.SessionId);
  co_await finished;
  kLog.Info("The session is over (SessionId={SessionId})", _configuration.SessionId);
}

// Also true when there are no reports and Finish was never called, so it says that nothing is
// pending, not that the raid is over.
bool RaidSession::IsReported() const {
  return std::ranges::all_of(_finishedBattleResultReports, &engine::AnyTask::IsFinished) &&
         (!_finishing || _finishing.IsFinished());
}

}  // namespace battle
