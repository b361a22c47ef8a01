/*
 * Runs the client's part of a raid from the request to join up to the result. OnCreate builds the
 * session with its managers and registers for two server messages. An accepted join sets up game
 * mode, player, quests and prices, and only then tells the server that the client is ready; the
 * same path runs again after a reconnect, so its steps replace what an earlier join left. A
 * finished message is passed to the listeners at once, or held while the death camera runs and
 * released by OnUpdate. OnDestroy withdraws what was published and registered.
 */
#include "battle/raid/ClientBattleStateSystem.h"

#include <algorithm>

#include "battle/raid/LocalPlayer.h"
#include "battle/raid/spawn/HandlePlayerSpawnSystem.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/state/AttributesHolders.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/CommandPoint.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/ItemEvents.h"
#include "items/model/ItemUtils.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/skills/SkillUtils.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("ClientBattleStateSystem");

// Statistics are created only when the message has result data, so a reader has to test for them
// first.
BattleResults ResultsFrom(const BattleFinishedMessage& message) {
  BattleResults results;
  results.Result = message.Result;
  results.EarnedExperience = message.EarnedExperience;
  results.UpdateExperienceResult = message.UpdateExperienceResult;
  results.ResultDataExists = message.ResultDataExists;
  results.KillerInfo = message.KillerInfo;
  if (message.ResultDataExists) results.Statistics.emplace().InitializeFrom(message.Statistics);
  return results;
}

// Adds up the quantities of the gathered items that have a currency component; two stacks of 300
// and 200 give 500, and other items add nothing.
int32_t MoneyIn(const items::Equipment& equipment) {
  std::vector<items::Item*> carried;
  equipment.GatherItems(carried, true);
  int32_t money = 0;
  for (const items::Item* item : carried)
    if (item->GetComponent<items::CurrencyComponent>()) money += items::ItemUtils::GetQuantity(*item);
  return money;
}

// Calling an empty std::function throws, and each listener may be empty, so the results go through
// this test.
void Report(const std::function<void(const BattleResults&)>& listener, const BattleResults& results) {
  if (listener) listener(results);
}

}  // namespace

void ClientBattleStateSystem::Describe(engine::TypeBuilder<ClientBattleStateSystem>& t) {
  t.Base<engine::System>();
}
void ClientBattleStateSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client).ByHand();
}

ClientBattleStateSystem::ClientBattleStateSystem(const Services& services, Listeners listeners)
    : _services(services), _listeners(std::move(listeners)) {}
ClientBattleStateSystem::~ClientBattleStateSystem() = default;

void ClientBattleStateSystem::OnCreate() {
  engine::World& world = GetWorld();
  core::OperationProcessor& processor = _services.OperationProcessor;
  const core::ILoadableRepositoryManager& repositories = _services.LoadableRepositoryManager;
  const auto& itemTemplates = *repositories.GetRepository<items::IItemTemplatesRepository>();
  const auto& constants = repositories.GetRepository<items::IGameplayConstantsDataRepository>()->GetData();

  _globalGameTimeProvider.emplace(world);
  _battleSession.emplace(false, world, itemTemplates, processor, _services.EventManager, net::RpcConnectionId::Of({}));
  // The session and the scene object manager need each other: the manager is built on the session,
  // which gets the manager only when it is initialized. Hence the session is made in two steps.
  _sceneObjectManager.emplace(*_battleSession);
  _battleSession->InitializeFrom(_services.LoadableRepositoryManager, constants, *_sceneObjectManager,
                                 &*_globalGameTimeProvider);
  _sessionQuestManager.emplace(*_battleSession, processor, _services.EventManager, _services.AnalyticManager,
                               itemTemplates);
  processor.RegisterOperationHandler<GoInBattleResponse>(*this);
  processor.RegisterOperationHandler<BattleFinishedMessage>(*this);
  _itemHandlers.emplace(*_battleSession, *repositories.GetRepository<items::IEquipmentSettingsRepository>(),
                        _services.EventManager, processor);
  _itemsOperationReceiver.emplace(processor, _battleSession->ItemsOperationProcessor());
  _itemsOperationReceiver->Subscribe();
  _sessionPriceManager.emplace(_battleSession->ItemsManager(), constants.ShopSettings, _services.Serializer);
  // Set last, so that whoever finds the session here finds it initialized. The pointer leads into
  // this system's own member, which is why OnDestroy has to clear it.
  world.SetSingle(BattleSessionAccessPoint{&*_battleSession});
}

void ClientBattleStateSystem::OnDestroy() {
  // The handler subscribed on joining captures this system and must not outlive it.
  _services.EventManager.UnsubscribeByKey(this);
  // There is no game mode if the server never let the player in.
  if (_gameMode) _gameMode->Shutdown();
  GetWorld().SetSingle(BattleSessionAccessPoint());
  _services.PlayerAccount.RemoveEquipment();  // the equipment is destroyed with the session
  // From here on the parts go in the reverse order of their creation, as the later ones were built
  // on the earlier. The session itself stays until the system's destructor.
  _itemsOperationReceiver.reset();
  _itemHandlers.reset();
  _services.OperationProcessor.UnregisterOperationHandler<BattleFinishedMessage>(*this);
  _services.OperationProcessor.UnregisterOperationHandler<GoInBattleResponse>(*this);
  _sessionQuestManager.reset();
}

void ClientBattleStateSystem::OnUpdate() {
  // The timer runs only while results are held. It has to fall below zero: with a duration of 3
  // and steps of 0.5 it stands at exactly 0 after six updates, and the seventh reports. The
  // exchange empties the held results before the listener is called, so they are reported once.
  if (_delayedBattleResults && (_delayedBattleResultsTimer -= GetWorld().Time().delta) < 0)
    Report(_listeners.OnBattleFinished, *std::exchange(_delayedBattleResults, std::nullopt));
  _battleSession->ItemsOperationProcessor().Update(GetWorld().Time().delta);
}

void ClientBattleStateSystem::GoInBattle() const {
  GoInBattleRequest request;
  request.AccountId = _services.PlayerAccount.GetId();
  _services.OperationProcessor.Send(request, nullptr);
}

void ClientBattleStateSystem::AbortItemOperations() {
  // The same empty connection id that the session was created with.
  _battleSession->ItemsOperationProcessor().Abort(net::RpcConnectionId::Of({}));
}

// --- Joining the raid

void ClientBattleStateSystem::HandleOperation(const GoInBattleResponse& response, const core::ConnectionIdPtr& sender) {
  // An id of -1 means that the player wasn't let in; the session, the equipment and the game mode
  // then stay as they are.
  if (response.PlayerId == -1) {
    // With a reason, the raid has only ended for the player, who learns why.
    const bool isError = response.Refusal == RaidRefusal::Unknown;
    if (isError) kLog.Error("Received invalid player id");
    // Called for each refusal, with or without a reason; only the one without is logged as an
    // error.
    if (_listeners.OnGoInBattleResponseFailed) _listeners.OnGoInBattleResponseFailed(response);
    if (isError) kLog.Error("Can't handle GoInBattleResponse");
    return;
  }
  kLog.Info("Received GoInBattleResponse (PlayerId={PlayerId};EquipmentId={EquipmentId})", response.PlayerId,
            response.EquipmentDto.Id);
  IClientGameMode::Change(_gameMode, response.GameModeType, GetWorld(), _services.OperationProcessor,
                          _services.EventManager);
  // The id is still -1 only at the first join, so a reconnect doesn't count as another session.
  // This must come before AddLocalPlayer, which sets the id.
  if (_playerId == -1) _services.PlayerAccount.Counters().AddToValue(items::CounterType::SessionNumber, 1);
  AddLocalPlayer(response, net::RpcConnectionId::EntityOf(sender));
  SetPlayerQuests(response);

  // After a reconnect the earlier subscription still exists; a second one beside it would request
  // each dropped item twice.
  _services.EventManager.UnsubscribeByKey(this);
  _services.EventManager.Subscribe<items::SpawnItemEventArgs>(
      [this](const items::SpawnItemEventArgs& eventArgs) {
        DroppedItemUtils::RequestDroppedItemSpawn(GetWorld().Commands(engine::Point::EndSimulation), *_battleSession,
                                                  eventArgs);
      },
      this);
  // Also published when the response has no notifications, then with an empty set.
  _services.EventManager.Publish(
      meta::InitialSessionNotificationsEventArgs(response.Notifications.value_or(meta::AccountNotifications())));
  // Sent last, when the player, the quests and the subscription for dropped items are in place.
  engine::Call(GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
}

void ClientBattleStateSystem::AddLocalPlayer(const GoInBattleResponse& response, Entity connection) {
  // When the player reconnects, the old character item still refers to the equipment that is replaced here.
  if (const BattleSession::Player* former = _battleSession->FindPlayer(_playerId))
    _battleSession->ItemsManager().Erase(former->CharacterItemId);
  // Only now may the id change, since the lookup above needs the former one.
  _playerId = response.PlayerId;
  _services.PlayerAccount.RemoveEquipment();  // after a reconnect this is the session's old equipment
  // Qualified because this method hides the free function of the same name. The call also provides
  // the equipment, which is read right below.
  battle::AddLocalPlayer(*_battleSession, _services.PlayerAccount, response, connection, _equipment);
  // With skills that the server doesn't know, the character would run and carry more here than there.
  if (_listeners.IsAccountKept && !_listeners.IsAccountKept())
    _battleSession->GetPlayerAccount(_playerId)->MetaForceUpdateSkills(meta::SkillUtils::GetDefaultSkillsDto());
  // Kept from the first join. Whoever starts with 100, reconnects with 250 and escapes with 400
  // has brought home 300, not 150.
  if (!_moneyAtStart) _moneyAtStart = MoneyIn(*_equipment);
  _services.PlayerAccount.SetItemsProvider(_battleSession->GetPlayerItemsProvider(_playerId));
  _sessionPriceManager->InitializeFrom(response.Pricelist.value_or(meta::SessionPricelistDto()));

  // The account item below gets a pointer to this provider's attribute host. Moving the unique_ptr
  // into the player at the end leaves the provider at its address, so the pointer stays valid.
  auto attributes = std::make_unique<CharacterAttributesDataProvider>(*_battleSession, _playerId);
  items::AccountInfo account{.AccountLevel = _services.PlayerAccount.GetLevel(),
                             .Counters = &_services.PlayerAccount.GetCounters(),
                             .AttributeHost = &attributes->GetAttributeHost()};
  // Only the ids of active quests are needed here; without quests in the response the list stays
  // empty.
  if (response.AccountQuests)
    for (const meta::QuestStateCompressed& quest : response.AccountQuests->ActiveQuests)
      account.ActiveQuestIds.push_back(quest.DataId);
  BattleSession::Player& player = *_battleSession->FindPlayer(_playerId);
  player.AccountItem = items::ItemUtils::CreateFakeAccountItem(account, &_battleSession->GameplayConstantsData(),
                                                               _battleSession->ItemsManager());
  attributes->InitializeAttributeHostWithGlobals();
  player.Attributes = std::move(attributes);
}

void ClientBattleStateSystem::SetPlayerQuests(const GoInBattleResponse& response) {
  const auto& quests = *_services.LoadableRepositoryManager.GetRepository<meta::IQuestDataRepository>();
  // A response without quests still reaches the manager, as an empty set.
  _sessionQuestManager->SetPlayerQuests(
      meta::QuestInfoFactory::CreateFromDto(response.AccountQuests.value_or(meta::AccountQuests()), quests));
}

// --- End of the raid

void ClientBattleStateSystem::HandleOperation(const BattleFinishedMessage& message, const core::ConnectionIdPtr&) {
  kLog.Info("BattleFinishedMessage has been received (Result={Result};ResultDataExists={ResultDataExists})",
            message.Result, message.ResultDataExists);
  // The message can come twice, first without result data and later with it, so each branch below
  // has to cope with what the other has left.
  BattleResults results = ResultsFrom(message);
  // With no listener to ask, the account counts as kept.
  results.IsKept = !_listeners.IsAccountKept || _listeners.IsAccountKept();
  // Only an escape brings money home, and a loss counts as 0: from 500 to 800 gives 300, from 500
  // to 200 gives 0. The equipment is null if the player never came in.
  if (results.Result == meta::FinishedBattleResult::Escaped && _equipment)
    results.MoneyBroughtHome = std::max(0, MoneyIn(*_equipment) - _moneyAtStart.value_or(0));
  if (message.ResultDataExists) {
    // Done before the listeners are called, so that they already see the new experience and skills
    // in the account.
    if (results.IsKept) UpdateAccount(message);
    Report(_listeners.OnBattleResultsReceived, results);
    // While the death camera still runs, the complete results take the place of the held ones and
    // the timer goes on. They then arrive through OnBattleFinished, and OnBattleResults isn't
    // called for them.
    if (_delayedBattleResults)
      _delayedBattleResults = results;
    else
      Report(_listeners.OnBattleResults, results);
  } else if (results.Result == meta::FinishedBattleResult::Died && GetDeathCameraDuration() > 0) {
    // Held so that the player sees the dead character first; a duration of 0 goes to the branch
    // below and reports at once.
    _delayedBattleResults = results;
    _delayedBattleResultsTimer = GetDeathCameraDuration();
  } else {
    Report(_listeners.OnBattleFinished, results);
  }
  kLog.Info("BattleFinishedMessage has been handled");
}

// Gives 0, which means no waiting, when the world has no spawn system or that system has no
// duration.
float ClientBattleStateSystem::GetDeathCameraDuration() const {
  const auto* spawns = GetWorld().Find<HandlePlayerSpawnSystem>();
  return spawns ? spawns->GetDeathCameraDuration().value_or(0) : 0;
}

void ClientBattleStateSystem::UpdateAccount(const BattleFinishedMessage& message) {
  // Without this part neither skills nor experience change. The new skills may also be missing on
  // their own, and then only the experience is updated.
  if (!message.UpdateExperienceResult) return kLog.Error("Received null UpdateExperienceResult");
  if (message.UpdateExperienceResult->NewSkills)
    _services.PlayerAccount.UpdateSkills(*message.UpdateExperienceResult->NewSkills);
  _services.PlayerAccount.UpdateExperience(message.UpdateExperienceResult->NewExperience);
}

}  // namespace battle
