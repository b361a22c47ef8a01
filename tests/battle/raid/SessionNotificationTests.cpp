/*
 * Checks how notifications travel from scripts and the session on the server to the events of a
 * player's client. Script nodes read a shared blackboard and add notifications to the server's
 * manager, the raid carries them over the player's channel, and the client's manager keeps them
 * and publishes them once the player is ready for battle. Tests that look at the client publish
 * the initial notifications and the readiness on clientEvents, and let Exchange move the rest
 * across. The player already has two notifications on the server when a test starts, so expected
 * counts are those two plus what the test adds.
 */
#include "battle/raid/RaidSession.h"
#include "battle/raid/scripting/MarkerNodes.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/scripting/NotificationNodes.h"
#include "battle/rules/session/ClientSessionNotificationManager.h"
#include "battle/rules/session/ServerSessionNotificationManager.h"
#include "battle/rules/sound/PlaySoundEventNode.h"
#include "battletest/RunningRaid.h"
#include "core/events/GameEvents.h"
#include "core/scripting/BlackboardData.h"
#include "meta/notifications/BattleSessionNotification.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/SoundEventNotification.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {

using core::NodeState;
using core::UniqueId;
using meta::Notification;

namespace {

const core::PlayerPropertyParam kHumans{{core::PlayerSelectionType::AnyHumanPlayer}};

// A raid with a player, and scripts that belong to the player.
class SessionNotificationTest : public RunningRaidTest {
 protected:
  // The player joins first, since playerId and the client's channel come from this player. Nodes
  // get the notification manager and the property ids from the context, and the owner from the
  // blackboard entry under ids.OwnerPlayerId; a node that needs the owner can't succeed without
  // that entry.
  SessionNotificationTest() : player(Join()), playerId(player.playerIds.at(0)) {
    context.RegisterInstance(&*notificationManager);
    context.RegisterInstance(&std::as_const(ids));
    blackboard.Add(ids.OwnerPlayerId, std::make_shared<core::IntegerProperty>(playerId));
    blackboard.Add(notificationIdProperty, std::make_shared<core::UniqueIdProperty>());
    clientEvents.Subscribe<meta::NewNotificationsEventArgs>(
        [this](const meta::NewNotificationsEventArgs& eventArgs) { shown.push_back(eventArgs); }, this);
  }

  // Two steps are needed. The run carries messages over the channel, and the second call delivers
  // the client's events, which belong to this fixture and not to the raid. Without it, shown would
  // stay as it was.
  void Exchange() {
    Run(20);
    clientEvents.ProcessEvents(0);
  }
  // Takes the node over and hands it back, so that a test can make, start and update it in one
  // expression. Variables that the node refers to are added to the blackboard before this.
  template <class Node>
  std::unique_ptr<Node> Initialized(std::unique_ptr<Node> node) {
    node->InitializeFrom(context, blackboard);
    return node;
  }
  std::vector<Notification> OnServer() { return notificationManager->GetNotifications(playerId).Notifications; }
  // Refers to the value in the blackboard itself, so a test can both set the id that a node will
  // find and read the id that a node has left.
  UniqueId& SentId() { return blackboard.Get<core::UniqueIdProperty>(notificationIdProperty)->Value; }

  Player& player;
  const int32_t playerId;
  const core::BlackboardRuntimePropertyIds ids{.OwnerPlayerId = UniqueId::New(), .AiPlayerId = UniqueId::New()};
  const UniqueId notificationIdProperty = UniqueId::New();
  core::Blackboard blackboard;
  SessionServerScriptingContext context{*raidScope, raid->BattleSession(), events};
  core::EventManager clientEvents;
  ClientSessionNotificationManager client{player.channel.Processor(), clientEvents};
  std::vector<meta::NewNotificationsEventArgs> shown;
};

}  // namespace

TEST_F(SessionNotificationTest, NotificationsWaitForTheCharacter) {
  const Notification first = Notification::Create(std::make_shared<meta::BattleSessionNotification>(), false);
  const Notification second = Notification::Create(std::make_shared<meta::BattleSessionNotification>(), true);
  const Notification third = Notification::Create(std::make_shared<meta::BattleSessionNotification>(), false);
  EXPECT_FALSE(client.GetNotifications());
  clientEvents.Publish(meta::InitialSessionNotificationsEventArgs({{first}}));
  clientEvents.ProcessEvents(0);
  notificationManager->AddNotifications(playerId, {{second}});
  Exchange();
  EXPECT_TRUE(shown.empty());

  // Until this event the client holds back first, which came with the initial set, and second,
  // which came over the channel. Then each notification is published in an event of its own, in
  // the order of arrival.
  clientEvents.Publish(meta::ReadyForBattleEventArgs(playerId));
  clientEvents.ProcessEvents(0);
  notificationManager->AddNotifications(playerId, {{third}});
  Exchange();
  ASSERT_EQ(shown.size(), 3u);
  const std::array expected{first.Id, second.Id, third.Id};
  for (size_t i = 0; i < shown.size(); ++i) {
    ASSERT_EQ(shown[i].Notifications.size(), 1u);
    EXPECT_EQ(shown[i].Notifications[0].Id, expected[i]);
    EXPECT_EQ(shown[i].ClearMessages, i == 0);
  }
  // The client counts first, second and third. The server never had first, and it passed second on
  // without keeping it, as that one was created with true. The account's two and third make 2 + 1
  // = 3 there.
  EXPECT_EQ(client.GetNotifications()->Notifications.size(), 3u);
  EXPECT_EQ(OnServer().back().Id, third.Id);
  EXPECT_EQ(OnServer().size(), 3u) << "two notifications came with the account, and the second isn't kept";

  // Reading goes the other way, from the client to the server. After the exchange both lists have
  // lost third and fall from 3 to 2.
  client.MarkNotificationsAsRead({{third.Id}});
  Exchange();
  EXPECT_EQ(client.GetNotifications()->Notifications.size(), 2u);
  EXPECT_EQ(OnServer().size(), 2u);
}

TEST_F(SessionNotificationTest, ReportRemovesNotificationsOfTheRaid) {
  using enum meta::QuestNotificationType;
  const UniqueId quest = UniqueId::New();
  const Notification message = Notification::Create(std::make_shared<meta::BattleSessionNotification>(), false);
  const Notification changed =
      Notification::Create(std::make_shared<meta::QuestNotification>(quest, quest, ObjectiveChanged), false);
  const Notification completed =
      Notification::Create(std::make_shared<meta::QuestNotification>(quest, quest, Completed), false);
  notificationManager->AddNotifications(playerId, {{message, changed, completed}});
  meta::AccountFinishedSessionParameter report;
  notificationManager->AccountFinishedSession(playerId, report);
  // The account's two and the three added here, 2 + 3 = 5. The list of removed ids names message
  // and changed but not completed, so the news of a completed quest outlives the raid.
  EXPECT_EQ(report.Notifications.Notifications.size(), 5u);
  EXPECT_EQ(report.RemovedNotifications, (std::vector{message.Id, changed.Id}));
  // Finishing the session also empties the manager for this player, so the report has to take
  // everything it needs in that one call.
  EXPECT_FALSE(notificationManager->HasNotificationsForPlayer(playerId));
}

TEST_F(SessionNotificationTest, ScriptsReplaceAndWithdrawNotifications) {
  const Notification older = Notification::Create(std::make_shared<meta::BattleSessionNotification>(), false);
  notificationManager->AddNotifications(playerId, {{older}});
  // An id that is already in the property counts as the node's previous notification. The first
  // Update replaces older and writes its own id here, and the second replaces the first: 2 + 1 + 2
  // sent - 2 replaced = 3.
  SentId() = older.Id;
  const auto message = std::make_shared<meta::BattleSessionNotification>();
  const auto send = Initialized(SendNotificationNode::Make(
      {.PlayerParam = kHumans, .Notification = message, .OutputNotificationIdPropertyId = notificationIdProperty}));
  for (int i = 0; i < 2; ++i) EXPECT_EQ(send->Update(), NodeState::Success);
  ASSERT_EQ(OnServer().size(), 3u);
  EXPECT_EQ(OnServer()[2].Id, SentId());
  // The notification holds the very object of the node's data and no copy, so a change to that
  // object would also change what was sent.
  EXPECT_EQ(OnServer()[2].Data, message);

  // Withdraws the notification whose id the property holds, here that of the second send, and
  // leaves the account's two.
  MarkAsReadNotificationNodeData withdrawal{.PlayerParam = kHumans};
  withdrawal.NotificationIdParam._data = {.UseValueFromBlackboard = true, .PropertyId = notificationIdProperty};
  EXPECT_EQ(Initialized(MarkAsReadNotificationNode::Make(withdrawal))->Update(), NodeState::Success);
  EXPECT_EQ(OnServer().size(), 2u);

  // Sends a notification to the owner of the script, in the older way.
  const auto sendToOwner = Initialized(
      SendNotificationNode::Make({.ReceiverType = AbstractSendNotificationNode::ReceiverType::HumanScriptOwner,
                                  .PlayerParam = {{core::PlayerSelectionType::SpecificPlayer}},
                                  .Notification = message}));
  // No property takes the id here, so the node itself remembers what it sent. The second Update
  // replaces the first notification, and the count is 2 + 1 = 3 instead of 4.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(sendToOwner->Update(), NodeState::Success);
  EXPECT_EQ(OnServer().size(), 3u);
  EXPECT_EQ(Initialized(SendNotificationNode::Make({.PlayerParam = kHumans}))->Update(), NodeState::Failure);
}

TEST_F(SessionNotificationTest, ScriptsSwitchMarksOnAndOff) {
  const UniqueId isActive = UniqueId::New(), location = UniqueId::New();
  blackboard.Add(isActive, std::make_shared<core::BooleanProperty>(true));
  blackboard.Add(location, std::make_shared<core::LocationIdProperty>(3));
  // A parameter has two sources. With variable the value is looked up in the blackboard under an
  // id, so a test can change it between updates; with constant the parameter carries the value
  // itself.
  const auto variable = [](const UniqueId& id) {
    core::BlackboardPropertyParam<> param;
    param._data = {.UseValueFromBlackboard = true, .PropertyId = id};
    return param;
  };
  const auto constant = [](std::shared_ptr<meta::SceneObjectId> id) {
    core::BlackboardPropertyParam<> param;
    param._data.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(std::move(id));
    return param;
  };
  const size_t before = OnServer().size();

  ActivateAttentionMarkerNodeData gate;
  gate.ObjectOnSceneParam = constant(std::make_shared<meta::SceneObjectId>(
      meta::SceneObjectId{.ObjectType = meta::SceneObjectType::ExitZone, .ExitZone = {.ExitZoneId = 1}}));
  gate.ActiveParam = variable(isActive);
  gate.PlayerParam = kHumans;
  ActivateLocationAttentionMarkerNodeData place;
  place.LocationIdParam = variable(location);
  place.ActiveParam = variable(isActive);
  place.ReceiverType = AbstractSendNotificationNode::ReceiverType::HumanScriptOwner;
  const auto gateNode = Initialized(ActivateAttentionMarkerNode::Make(gate));
  const auto placeNode = Initialized(ActivateLocationAttentionMarkerNode::Make(place));
  // The initial set is empty, so the client ends up with the two marks alone. The gate's mark
  // comes first because its node is updated first.
  clientEvents.Publish(meta::InitialSessionNotificationsEventArgs({}));
  clientEvents.Publish(meta::ReadyForBattleEventArgs(playerId));
  // The first round sends active marks, and the second replaces them with inactive ones.
  // ActiveParam is read again at each Update, but the location isn't: it changes to 4 after the
  // first round, and the second mark still names 3. Otherwise a mark would be switched off at the
  // wrong place.
  for (const bool value : {true, false}) {
    blackboard.Get<core::BooleanProperty>(isActive)->Value = value;
    EXPECT_EQ(gateNode->Update(), NodeState::Success);
    EXPECT_EQ(placeNode->Update(), NodeState::Success);
    blackboard.Get<core::LocationIdProperty>(location)->Value = 4;
    Exchange();
  }
  ASSERT_EQ(OnServer().size(), before + 2) << "each node keeps only its last notification";
  ASSERT_EQ(client.GetNotifications()->Notifications.size(), 2u);
  const auto* gateMark =
      engine::As<meta::AttentionMarkerNotification>(client.GetNotifications()->Notifications[0].Data.get());
  const auto* placeMark =
      engine::As<meta::LocationAttentionMarkerNotification>(client.GetNotifications()->Notifications[1].Data.get());
  ASSERT_TRUE(gateMark && placeMark);
  EXPECT_FALSE(gateMark->Active || placeMark->Active);
  EXPECT_EQ(gateMark->SceneObjectId->ExitZone.ExitZoneId, 1);
  EXPECT_EQ(placeMark->LocationId, 3) << "the node keeps the location of its first start";

  place.ReceiverType = AbstractSendNotificationNode::ReceiverType::Nobody;
  EXPECT_EQ(Initialized(ActivateLocationAttentionMarkerNode::Make(place))->Update(), NodeState::Failure);
}

// A description of an item belongs to the design data, which all raids share.
TEST_F(SessionNotificationTest, ScriptsLeadToItemsThatTheyOnlyDescribe) {
  const auto described = std::make_shared<meta::SceneObjectId>(
      meta::SceneObjectId{.ObjectType = meta::SceneObjectType::Item, .Nearest = true});
  ActivateWaypointNodeData way;
  way.ObjectOnSceneParam._data.PropertyValue = std::make_shared<meta::SceneObjectIdProperty>(described);
  way.PlayerParam = kHumans;
  EXPECT_EQ(Initialized(ActivateWaypointNode::Make(way))->Update(), NodeState::Error)
      << "only a player can have a nearest item";
  // PlayerIdParam names the player whose nearest item is sought, while PlayerParam only says who
  // is told. The first node had a receiver but nobody to measure from.
  way.PlayerIdParam._data = {.UseValueFromBlackboard = true, .PropertyId = ids.OwnerPlayerId};
  const auto node = Initialized(ActivateWaypointNode::Make(way));
  ASSERT_EQ(node->Update(), NodeState::Success);
  // The vector from OnServer is gone after this statement. The object lives on because the
  // manager's notification shares it, so sent is good until that notification is replaced or
  // removed.
  const auto* sent = engine::As<meta::WaypointNotification>(OnServer().back().Data.get());
  ASSERT_TRUE(sent);
  // The node has to write the id of the found item into a copy, and described must stay as empty
  // as it was.
  EXPECT_FALSE(sent->SceneObjectId->ItemId.IsEmpty());
  EXPECT_TRUE(described->ItemId.IsEmpty());
}

TEST_F(SessionNotificationTest, ScriptsReachTheEventsOfClients) {
  int cleaned = 0;
  clientEvents.Subscribe<core::CleanMessagesFromNpc>([&](const auto&) { ++cleaned; }, this);
  clientEvents.Publish(meta::InitialSessionNotificationsEventArgs({}));
  clientEvents.Publish(meta::ReadyForBattleEventArgs(playerId));
  EXPECT_EQ(Initialized(CleanMessagesFromNpcNode::Make({kHumans}))->Update(), NodeState::Success);
  Exchange();
  EXPECT_EQ(cleaned, 1);
  // The request to clean messages reaches the client as an event but isn't kept on the server, so
  // the account's two remain.
  EXPECT_EQ(OnServer().size(), 2u);

  // This blackboard has no entry for the owner. The result is Error, unlike the Failure of a node
  // whose receiver is Nobody.
  core::Blackboard nobodys;
  const auto node = CleanMessagesFromNpcNode::Make({kHumans});
  node->InitializeFrom(context, nobodys);
  EXPECT_EQ(node->Update(), NodeState::Error) << "the script has no owner";
}

TEST_F(SessionNotificationTest, ScriptsPlaySoundsOfTheMap) {
  clientEvents.Publish(meta::InitialSessionNotificationsEventArgs({}));
  clientEvents.Publish(meta::ReadyForBattleEventArgs(playerId));
  PlaySoundEventNodeData data{.SoundEventId = 5,
                              .ReceiverType = AbstractSendNotificationNode::ReceiverType::AllHumanPlayers};
  data.ActiveParam._data.PropertyValue = std::make_shared<core::BooleanProperty>(true);
  data.DelayParam._data.PropertyValue = std::make_shared<core::FloatProperty>(0.51f);
  data.PositionParam._data.PropertyValue = std::make_shared<core::Vector3Property>(core::Vector3Data{1, 2, 3});
  const auto node = Initialized(PlaySoundEventNode::Make(data));
  // The time is set before Update, which computes the start tick. A delay of 0.51 s at 30 ticks a
  // second is 15.3 ticks, rounded up to 16, so the sound starts at 1000 + 16 = 1016. Both updates
  // see tick 1000, as the raid doesn't run between them.
  net::GameTime& time = World().Single<net::GlobalGameTime>()->Time;
  time.Tick = 1000;
  time.TickDuration = 1 / 30.0f;
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_EQ(node->Update(), NodeState::Success);
  EXPECT_EQ(OnServer().size(), 3u) << "the second notification replaces the first";
  shown.clear();
  Exchange();
  ASSERT_FALSE(shown.empty());
  const auto* sound = engine::As<meta::SoundEventNotification>(shown.back().Notifications.back().Data.get());
  ASSERT_TRUE(sound);
  EXPECT_EQ(sound->SoundEventId, 5);
  // The data sets no volume, so this is the value that a node sends by default.
  EXPECT_EQ(sound->Volume, 1);
  EXPECT_TRUE(sound->Active);
  EXPECT_EQ(sound->TickStarted, 1016u);
  EXPECT_EQ(sound->Position, (core::Vector3Data{1, 2, 3}));

  data.ReceiverType = AbstractSendNotificationNode::ReceiverType::Nobody;
  EXPECT_EQ(Initialized(PlaySoundEventNode::Make(data))->Update(), NodeState::Failure);
}

}  // namespace battle
