/*
 * Checks the progress of quests during a raid, on the server and on the player's client. Events
 * such as kills, uses of objects and the start of a session go to the server's quest manager,
 * which advances the quests, requests objects on the map, stores notifications and sends changes
 * to the client's manager. The fixture holds one quest twice, as quest for the server and seen for
 * the client, so that tests can compare both sides. Events take effect when they are processed,
 * through Run or by hand through ProcessEvents. FinalizeQuestsForSessionEnd then turns the result
 * of the raid into a report.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ClientSessionQuestManager.h"
#include "battle/rules/session/PlaceItemRequestHandler.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RunningRaid.h"
#include "engine/replication/RemoteCall.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/serial/TypeNames.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/PlaceItemOperation.h"
#include "meta/events/TrustedEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "net/account/AccountManager.h"
#include "net/rpc/OperationChannel.h"
#include "net/world/InjectionExtensions.h"
#include "net/world/PlayerComponents.h"
#include "tests/battle/client/QuietAnalytics.h"

namespace battle {

using core::UniqueId;
using meta::CharacterType;
using meta::QuestPtr;

namespace {

// The quests that single tests load later have this id too, so FindData gives them the quest that
// was loaded last.
const UniqueId kQuestData = *UniqueId::Parse("00000000-0000-0000-0000-000000000001");

// The objectives are two kills, a lever, a window that only the client knows of, and the way out.
constexpr const char* kQuests = R"([{"Id": "00000000-0000-0000-0000-000000000001", "Stages": [
  {"ParentStageIndex": -1, "Objectives": [{"$type": "@KillObjective", "Data": {"TargetProgress": 2}}]},
  {"ParentStageIndex": -1, "Objectives": [
    {"$type": "@InteractWithActiveObjectOnSceneObjective", "ObjectId": 7},
    {"$type": "@PlaceItemObjective", "DestinationObjectId": 8}]},
  {"ParentStageIndex": -1, "Objectives": [{"$type": "@UiWindowInteractObjective", "WindowId": 3}]},
  {"ParentStageIndex": -1, "Objectives": [{"$type": "@LeaveSessionAliveObjective"}]}]}])";

// The account manager needs a sender for its calls. This one drops them, so no test waits for an
// answer from a service.
struct NoMetaServices final : meta::IMetaServiceSender {
  void Enqueue(meta::HttpCall) override {}
};

// A raid with a player, and a quest that the server and the player's client know.
class SessionQuestTest : public RunningRaidTest {
 protected:
  // The repository gets its serializer before it loads anything. Both quests are made from one
  // state, so they share an id and the server's messages can find seen. The server's manager works
  // on the same object as quest, which lets a test read the progress directly. No manager knows
  // seen until a test makes one and hands it over.
  SessionQuestTest() : player(Join()), playerId(player.playerIds.at(0)) {
    data.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(data.Load(engine::WithTypeIds(std::string(kQuests))));
    const meta::QuestStateCompressed state =
        meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(kQuestData));
    quest = meta::QuestFactory::CreateQuestFrom(state, data);
    seen = meta::QuestFactory::CreateQuestFrom(state, data);
    questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
    clientSession.InitializeFrom(*repositories, session->GameplayConstantsData(), sceneObjects, nullptr);
    clientSession.SetLocalPlayerId(playerId);
    // The client's session gets the account id that the raid's session has for this player, so
    // both sides mean the same account.
    meta::AccountDto account;
    account.AccountId = AccountId();
    clientSession.SetNewPlayerData(playerId, account, {.AccountId = AccountId()});
  }

  UniqueId AccountId() { return raid->BattleSession().GetPlayerAccount(playerId)->GetId(); }
  // Only publishes the kill; it counts once the events are processed. The tests use 99 for the
  // other side, a number without quests of its own.
  void Kill(int32_t killer, int32_t victim) {
    events.Publish(
        meta::KillEventArgs(killer, CharacterType::Talven, victim, CharacterType::Hoarder, {}, UniqueId(), 5, 0));
  }
  int StageOf(const QuestPtr& of) const { return of->GetCurrentProgress().CurrentStageIndex; }
  template <class Request>
  std::vector<Request> TakeRequests() {
    // Each request is a component on an entity. The requests are copied first, and the entities
    // are destroyed after the loop, so that the query doesn't change while it is walked. The next
    // call therefore finds only requests made since this one.
    std::vector<Request> requests;
    const engine::EntityQuery query = World().NewQuery().All<Request>();
    Each(query, [&](engine::Entity entity) { requests.push_back(*World().Get<Request>(entity)); });
    World().DestroyAll(query);
    return requests;
  }

  Player& player;
  const int32_t playerId;
  meta::QuestDataRepository data;
  QuestPtr quest;
  QuestPtr seen;  // the client's quest
  core::EventManager clientEvents;
  core::NullOperationSender nobody;
  NoMetaServices noMetaServices;
  // The members from here on refer to earlier ones: the account manager to noMetaServices and
  // clientEvents, analytics to the account manager, and the client's session to nobody and
  // clientEvents. Keep the order, which also makes the users go before what they use.
  net::AccountManager accountManager{*repositories->GetRepository<items::IEquipmentSettingsRepository>(),
                                     noMetaServices, metaServices, clientEvents, [] {}};
  QuietAnalytics analytics{accountManager};
  BattleSession clientSession{false, player.client.GetWorld(),
                              *repositories->GetRepository<items::IItemTemplatesRepository>(), nobody, clientEvents};
};

}  // namespace

TEST_F(SessionQuestTest, TheServerCountsAndTellsTheClient) {
  // Made before the run, so that it receives the first progress while it still has no quest to
  // apply it to.
  ClientSessionQuestManager client(clientSession, player.channel.Processor(), clientEvents, analytics.Manager,
                                   *repositories->GetRepository<items::IItemTemplatesRepository>());
  // Here the player is the victim, which doesn't count. Of these two kills only the second does,
  // and the progress is 1 of 2.
  Kill(99, playerId);
  Kill(playerId, 99);
  Run(10);
  EXPECT_EQ(quest->GetObjective(0, 0)->Progress(), 1);
  client.SetPlayerQuests({.ActiveQuests = {seen}});
  EXPECT_EQ(seen->GetObjective(0, 0)->Progress(), 1) << "the client makes up for progress that came before its quest";

  // The second kill that counts reaches the target of 2, and both sides go from stage 0 to stage
  // 1.
  Kill(playerId, 99);
  Run(10);
  EXPECT_EQ(StageOf(quest), 1);
  EXPECT_EQ(StageOf(seen), 1);
  const std::vector<meta::Notification> told = notificationManager->GetNotifications(playerId).Notifications;
  const auto isCompletedObjective = [](const meta::Notification& notification) {
    const auto* about = engine::As<meta::QuestNotification>(notification.Data.get());
    return about && about->Type == meta::QuestNotificationType::ObjectiveCompleted;
  };
  // The kill that brought the progress to 1 may not be told as a completion, so there is one such
  // notification and not two.
  EXPECT_EQ(std::ranges::count_if(told, isCompletedObjective), 1);

  QuestProgressUpdatedMessage unknown;
  // A state whose id the client doesn't know is logged as an error, once, and changes none of its
  // quests.
  unknown.ChangedQuests.emplace_back().Id = UniqueId::New();
  channel->Processor().Send(unknown, nullptr);
  Run(10);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find quest"), 1);
}

TEST_F(SessionQuestTest, QuestStagesActivateTheirObjectsOnTheMap) {
  const auto countNotifications = [&] { return notificationManager->GetNotifications(playerId).Notifications.size(); };
  const size_t notifications = countNotifications();
  raid->BattleSession().SetPlayerConnection(playerId, {});  // what the player has thrown still kills others
  // Events and changes are handled by hand instead of with Run, so that the requests are still in
  // the world when the test takes them. The check in the second round shows that 1 of 2 kills
  // activates nothing yet.
  for (int kill = 0; kill < 2; ++kill) {
    EXPECT_TRUE(TakeRequests<ActivateObjectOnSceneRequest>().empty());
    Kill(playerId, 99);
    events.ProcessEvents(0);
    questManager->FlushChanges();
  }
  EXPECT_GT(countNotifications(), notifications) << "the player hears of it at home if he doesn't come back";
  const auto activations = TakeRequests<ActivateObjectOnSceneRequest>();
  // Stage 1 has two objectives with an object on the map: 7 is to be used, and 8 is to receive an
  // item. Both are activated, but only 8 becomes a destination, for objective 1 of the stage.
  ASSERT_EQ(activations.size(), 2u);
  EXPECT_EQ(activations[0].ObjectId, 7);
  EXPECT_EQ(activations[1].ObjectId, 8);
  const auto destinations = TakeRequests<InitializePlaceItemDestinationRequest>();
  ASSERT_EQ(destinations.size(), 1u);
  EXPECT_EQ(destinations[0].DestinationObjectId, 8);
  EXPECT_EQ(destinations[0].Data.ObjectiveIndex, 1);

  // An object that the player can already use isn't assigned again.
  World().Create(ActiveObjectOnScene{.Id = 8}, engine::DynamicList<AvailableFor>{{playerId}});
  // Using object 7 completes its objective and makes the manager go through the stage again, where
  // 8 is still open. No activation is requested because the player can already use 8, but its
  // destination is requested a second time. Whatever handles that request must therefore cope with
  // repeats.
  events.Publish(meta::ActiveObjectOnSceneInteractionEventArgs(playerId, 7, 0));
  events.ProcessEvents(0);
  questManager->FlushChanges();
  EXPECT_TRUE(TakeRequests<ActivateObjectOnSceneRequest>().empty());
  EXPECT_EQ(TakeRequests<InitializePlaceItemDestinationRequest>().size(), 1u);
}

TEST_F(SessionQuestTest, PlayersPlaceQuestItemsAtTheirDestination) {
  using Destinations = engine::DynamicList<PlaceItemDestination>;
  struct Answers final : core::GenericOperationHandler<PlaceItemResponse> {
    std::vector<bool> confirmed;
    void HandleOperation(const PlaceItemResponse& response, const core::ConnectionIdPtr&) override {
      confirmed.push_back(response.Confirmed);
    }
  } answers;
  // The handler is a local object and the player's channel outlives it, so it has to be
  // unregistered before the test ends.
  player.channel.Processor().RegisterOperationHandler(answers);
  PlaceItemRequestHandler handler(channel->Processor(), raid->BattleSession(), events, *questManager);
  // The handler is offered in a scope below the raid's and injected into the world from there, so
  // that the world's systems can reach it when a player uses an object.
  engine::ScopeBuilder builder(raidScope.get());
  builder.Instance(handler);
  const std::unique_ptr<engine::Scope> services = builder.Build();
  net::InjectInWorld(*services, World());
  engine::World& clientWorld = player.client.GetWorld();
  clientWorld.SetSingle(net::LocalPlayerId{playerId});
  // Server and client have separate entities for the object, and messages name it by its id 8. The
  // server's list of players starts empty, and the player is added when the two kills below open
  // stage 1.
  const engine::Entity box = World().Create(ActiveObjectOnScene{.Id = 8}, engine::DynamicList<AvailableFor>());
  const engine::Entity seenBox = clientWorld.Create(ActiveObjectOnScene{.Id = 8});

  for (int kill = 0; kill < 2; ++kill) Kill(playerId, 99);
  Run(20);
  EXPECT_EQ(World().Get<engine::DynamicList<AvailableFor>>(box)->Count(), 1);
  ASSERT_TRUE(World().Has<Destinations>(box));
  ASSERT_TRUE(clientWorld.Has<Destinations>(seenBox));
  EXPECT_EQ(World().Get<Destinations>(box)->Count(), 1) << "a destination is added once, however often it is asked for";

  // Whoever has placed a part of the items can place the rest. A slow client hears of both at once.
  const engine::Entity connection = raid->BattleSession().GetPlayerConnection(playerId);
  // The client gets both commands within the same run and has to apply them in the order of
  // sending. If the deactivation won, the client would lack a destination that is still open on
  // the server.
  engine::Call(World(), PlaceItemDestinationDeactivationCommand{8, quest->Id, 1, 1}, engine::To(connection));
  engine::Call(World(), PlaceItemDestinationActivationCommand{8, quest->Id, 1, 1}, engine::To(connection));
  Run(10);
  EXPECT_TRUE(clientWorld.Has<Destinations>(seenBox));

  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(playerId);
  std::vector<items::Item*> carried;
  equipment.GatherItems(carried, true);
  // The operation's own rule picks the items, so a refusal further down can't come from an item
  // that may not be placed.
  const auto item = std::ranges::find_if(
      carried, [&](const auto* i) { return items::PlaceItemOperation::CanItemBePlaced(nullptr, *i, equipment); });
  ASSERT_NE(item, carried.end());
  // The test keeps the id, because the item leaves the equipment later and its pointer shouldn't
  // be used after that.
  const UniqueId itemId = (*item)->Id();
  // The second item may not lie inside the first. It would leave the equipment along with it, and
  // the check that it stays behind would fail.
  const auto another = std::find_if(std::next(item), carried.end(), [&](const auto* i) {
    return items::PlaceItemOperation::CanItemBePlaced(nullptr, *i, equipment) && i->Parent() != *item;
  });
  ASSERT_NE(another, carried.end());
  const UniqueId anotherId = (*another)->Id();

  // Using the object alone places no items, and the quest has to ask for the item.
  World().Add(box, Interaction{.PlayerId = playerId});
  PlaceItemRequest request;
  // The quest asks for object 8. The rest of the request fits, so the wrong destination is enough
  // for a refusal, and the items stay with the player.
  request.DestinationObjectId = 9;
  request.QuestId = quest->Id;
  request.StageIndex = 1;
  request.ObjectiveIndex = 1;
  request.DesiredItemsToPlace = {{itemId, 1}, {anotherId, 1}};
  player.channel.Processor().Send(request, nullptr);
  Run(20);
  EXPECT_EQ(answers.confirmed, std::vector{false});
  EXPECT_TRUE(equipment.FindItem(itemId));

  // Now the request goes first and the use of the object follows, the reverse of the attempt
  // above. Together they place the item. Of the two items asked for, the first in the list is
  // taken.
  request.DestinationObjectId = 8;
  player.channel.Processor().Send(request, nullptr);
  Run(20);
  World().Add(box, Interaction{.PlayerId = playerId});
  Run(20);
  EXPECT_EQ(answers.confirmed, (std::vector{false, true}));
  EXPECT_FALSE(equipment.FindItem(itemId));
  EXPECT_TRUE(equipment.FindItem(anotherId)) << "the quest takes a single item";
  EXPECT_TRUE(quest->GetObjective(1, 1)->IsCompleted());
  // Once the objective is complete, the destination has to disappear from the object on both
  // sides, or the client would go on offering it.
  EXPECT_FALSE(World().Has<Destinations>(box));
  EXPECT_FALSE(clientWorld.Has<Destinations>(seenBox));
  player.channel.Processor().UnregisterOperationHandler(answers);
}

TEST_F(SessionQuestTest, ClientsAdvanceWindowObjectivesThemselves) {
  ClientSessionQuestManager client(clientSession, player.channel.Processor(), clientEvents, analytics.Manager,
                                   *repositories->GetRepository<items::IItemTemplatesRepository>());
  client.SetPlayerQuests({.ActiveQuests = {seen}});
  // Brings seen to stage 2, the one with the window. The server's quest stays at stage 0, which
  // the end of the test relies on.
  for (int stage = 0; stage < 2; ++stage) seen->GetStage(stage)->SkipProgress();
  int updates = 0;
  int notifications = 0;
  clientEvents.Subscribe<meta::QuestUpdatedEventArgs>([&](const auto&) { ++updates; }, this);
  clientEvents.Subscribe<meta::NewNotificationsEventArgs>([&](const auto&) { ++notifications; }, this);
  // The server takes no part in this. Opening window 3 completes stage 2 on the client, which goes
  // on to stage 3 with one update and one notification.
  clientEvents.Publish(meta::UiWindowInteractEventArgs(3, meta::UiWindowInteractionType::Open));
  clientEvents.ProcessEvents(0);
  EXPECT_EQ(StageOf(seen), 3);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(notifications, 1);

  // The server's progress replaces the client's.
  QuestProgressUpdatedMessage message;
  // The server's quest has made no progress, so seen falls back from stage 3 to stage 0. The
  // client's own step doesn't survive a message from the server.
  message.ChangedQuests = meta::QuestFactory::CreateStatesFrom(std::vector{quest});
  channel->Processor().Send(message, nullptr);
  Run(10);
  EXPECT_EQ(StageOf(seen), 0);
}

// The program's quest "The depot" asks the player to reach that map, and to get out of it.
TEST_F(SessionQuestTest, SomeQuestsBelongToAMap) {
  const auto& program = *repositories->GetRepository<meta::IQuestDataRepository>();
  const meta::QuestData& depot = program.GetData(*UniqueId::Parse("9de50000-0000-4000-8000-000000000006"));
  // Each round starts with a new quest, so no progress carries over. On map 4 the first stage
  // stays open, and the escape completes nothing. On map 7 the start of the session moves the
  // quest from stage 0 to 1, and the escape completes it. The comparison yields 0 or 1, which is
  // just the expected stage.
  for (const int32_t mapId : {4, 7}) {
    quest =
        meta::QuestFactory::CreateQuestFrom(meta::QuestFactory::CreateQuestCompressedInInitialState(depot), program);
    questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
    events.Publish(meta::StartedSessionEventArgs(playerId, mapId));
    events.ProcessEvents(0);
    EXPECT_EQ(StageOf(quest), mapId == 7);
    questManager->FinalizeQuestsForSessionEnd(playerId, meta::FinishedBattleResult::Escaped);
    EXPECT_EQ(quest->IsCompleted(), mapId == 7);
  }
}

// The program's quest "Loose change" asks the player to use the vending machine of the depot.
TEST_F(SessionQuestTest, UsingAMachineCounts) {
  const auto& program = *repositories->GetRepository<meta::IQuestDataRepository>();
  quest = meta::QuestFactory::CreateQuestFrom(meta::QuestFactory::CreateQuestCompressedInInitialState(program.GetData(
                                                  *UniqueId::Parse("9de50000-0000-4000-8000-000000000010"))),
                                              program);
  questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
  for (const char* machine : {"17e00000-0000-4000-8000-000000000180", "17e00000-0000-4000-8000-000000000182"}) {
    // Checked before each use, so the second round shows that the first machine didn't count. The
    // last check shows that the second one did.
    EXPECT_EQ(StageOf(quest), 0);
    // The event carries only an id, so the item is made by the raid's own items manager and held
    // until the event has been processed.
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(*UniqueId::Parse(machine));
    events.Publish(meta::InteractWithItemEventArgs(playerId, item->Id()));
    events.ProcessEvents(0);
  }
  EXPECT_EQ(StageOf(quest), 1);
}

// The program's quest "Both hands full" asks the player to bring out two pieces in a single raid.
TEST_F(SessionQuestTest, ExtractionObjectivesCompleteAtHome) {
  const UniqueId scrap = *UniqueId::Parse("17e00000-0000-4000-8000-000000000002");
  const auto& program = *repositories->GetRepository<meta::IQuestDataRepository>();
  const meta::QuestData& bothHands = program.GetData(*UniqueId::Parse("9de50000-0000-4000-8000-000000000008"));
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(playerId);
  items::Item& backpack = *equipment.GetItemFromSlot(equipment.GetSlotTypeIndex(items::EquipmentSlotType::Backpack));
  // One piece isn't enough, two are worth nothing when the signal is lost, and two count after an
  // escape. The loop itself takes nothing out of the backpack between the rounds, so keep the row
  // with a single piece first.
  const struct {
    int pieces;
    meta::FinishedBattleResult result;
    bool isDone;
  } raids[] = {{1, meta::FinishedBattleResult::Escaped, false},
               {2, meta::FinishedBattleResult::LostSignal, false},
               {2, meta::FinishedBattleResult::Escaped, true}};
  for (const auto& [pieces, result, isDone] : raids) {
    quest = meta::QuestFactory::CreateQuestFrom(meta::QuestFactory::CreateQuestCompressedInInitialState(bothHands),
                                                program);
    questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
    events.Publish(meta::StartedSessionEventArgs(playerId, 7));
    events.ProcessEvents(0);
    for (int i = 0; i < pieces; ++i)
      ASSERT_TRUE(backpack.Container()->AddItem(*raid->BattleSession().ItemsManager().Create(scrap)));
    // The pieces were put straight into the container, and the test announces the change itself.
    // Even with both pieces in the backpack the quest must stay open until the raid ends.
    events.Publish(items::ContainerChangedEventArgs(backpack.Id()));
    events.ProcessEvents(0);
    EXPECT_FALSE(quest->IsCompleted()) << "the player is still in the raid";

    const auto report = questManager->FinalizeQuestsForSessionEnd(playerId, result);
    // The quest at home is built anew from the report. This shows that the result is in the report
    // itself and not just in the object that the raid worked on.
    const QuestPtr atHome = meta::QuestFactory::CreateQuestFrom(report.at(0), program);
    using enum meta::QuestManagerUtils::UpdateQuestProgressResult;
    EXPECT_EQ(meta::QuestManagerUtils::UpdateQuestProgress(*atHome, nullptr, nullptr).Result,
              isDone ? ReadyToGiveReward : Active);
    // The objective is fulfilled whole or not at all. A raid with one piece reports 0 and not a
    // part, so pieces from different raids don't add up.
    EXPECT_EQ(atHome->GetObjective(0, 0)->Progress(), isDone ? 1000 : 0) << "grams";
    Run(1);
  }
}

// What the first stage collects only counts after the raid.
TEST_F(SessionQuestTest, SkippedStagesStayBehind) {
  // Replaces the fixture's quest, which has the same id. The kill belongs to stage 1 while stage 0
  // is still unfulfilled. It counts because stage 0 can be skipped, and the quest moves on to
  // stage 2.
  EXPECT_TRUE(data.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-0000-000000000001", "Stages": [
    {"ParentStageIndex": -1, "CanBeSkipped": true, "Objectives": [{"$type": "@ObtainItemObjective"}]},
    {"ParentStageIndex": -1, "Objectives": [{"$type": "@KillObjective"}]},
    {"ParentStageIndex": -1, "Objectives": [{"$type": "@LeaveSessionAliveObjective"}]}]}])")));
  quest = meta::QuestFactory::CreateQuestFrom(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(kQuestData)), data);
  questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
  events.Publish(meta::StartedSessionEventArgs(playerId, 7));
  Kill(playerId, 99);
  events.ProcessEvents(0);
  EXPECT_EQ(StageOf(quest), 2);
}

TEST_F(SessionQuestTest, LaterStagesKnowTheMap) {
  // The start of the session is published once, when the stage with the map isn't current yet. The
  // first kill completes stage 1, and the second counts for stage 2 only if map 7 was remembered
  // until then.
  EXPECT_TRUE(data.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-0000-000000000001", "Stages": [
    {"ParentStageIndex": -1}, {"ParentStageIndex": 0, "Objectives": [{"$type": "@KillObjective"}]},
    {"ParentStageIndex": 0, "Objectives": [
      {"$type": "@KillObjective", "Modifiers": [{"$type": "@OnMapModifier", "MapId": 7}]}]}]}])")));
  quest = meta::QuestFactory::CreateQuestFrom(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(kQuestData)), data);
  questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
  events.Publish(meta::StartedSessionEventArgs(playerId, 7));
  for (int kill = 0; kill < 2; ++kill) Kill(playerId, 99);
  events.ProcessEvents(0);
  EXPECT_TRUE(quest->IsCompleted());
}

// The quest only counts what happens at its location, where no raid begins. Its first stage was fulfilled in an earlier
// raid.
TEST_F(SessionQuestTest, StagesStayFulfilledInLaterRaids) {
  EXPECT_TRUE(data.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-0000-000000000001",
    "Modifiers": [{"$type": "@OnLocationModifier", "LocationId": 5}], "Stages": [
      {"ParentStageIndex": -1, "Objectives": [{"$type": "@ObtainItemObjective"}]},
      {"ParentStageIndex": -1, "Objectives": [{"$type": "@KillObjective"}]}]}])")));
  quest = meta::QuestFactory::CreateQuestFrom(
      meta::QuestFactory::CreateQuestCompressedInInitialState(*data.FindData(kQuestData)), data);
  // Done before the manager gets the quest, as if it came from an earlier raid. The start of the
  // session may not judge this stage again: the player isn't at location 5 yet and obtains no item
  // here, so the stage would stay open and hold up the kill.
  quest->GetStage(0)->ForceComplete();
  questManager->SetPlayerQuests(playerId, {.ActiveQuests = {quest}});
  events.Publish(meta::StartedSessionEventArgs(playerId, 7));
  // Has to be published before the kill, which counts only while the player is at location 5.
  events.Publish(meta::LocationInteractionEventArgs(playerId, 5, meta::LocationInteractionType::Enter));
  Kill(playerId, 99);
  events.ProcessEvents(0);
  EXPECT_TRUE(quest->IsCompleted());
}

TEST_F(SessionQuestTest, QuestReportDependsOnTheRaidResult) {
  // Leaves stage 3, the way out, as the one open stage, so the result of the raid alone decides.
  for (int stage = 0; stage < 3; ++stage) quest->GetStage(stage)->ForceComplete();
  // Died comes first because an escape completes the quest, and both rounds use the same one. The
  // quest is in the report either way, with a progress of 0 for Died and 1 for Escaped.
  for (const auto result : {meta::FinishedBattleResult::Died, meta::FinishedBattleResult::Escaped}) {
    const auto report = questManager->FinalizeQuestsForSessionEnd(playerId, result);
    ASSERT_EQ(report.size(), 1u);
    EXPECT_EQ(report[0].Stages[3].Objectives[0].Progress, result == meta::FinishedBattleResult::Escaped);
  }
  // A player whom the manager doesn't know has an empty list of quests, and asking for it isn't an
  // error.
  EXPECT_TRUE(questManager->GetPlayerActiveQuests(99).empty());
  EXPECT_FALSE(questManager->HasPlayerActiveQuests(99));
}

}  // namespace battle
