/*
 * Follows notifications from their creation to their removal, on the client and on the account.
 * The fixture connects a LobbyNotificationManager to a sender that holds its requests and to an
 * event manager, and moves time by hand, so a test decides when an answer arrives. Notifications
 * enter through Initialize or an answer, and are shown through events that the fixture records.
 * The remaining tests cover alerts, the serialized form, comparison, the tabs that notifications
 * lead to, and removal from an account.
 */
#include <deque>

#include <gtest/gtest.h>

#include "core/serial/Serializer.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/testing/TestFrames.h"
#include "engine/types/TypeRegistry.h"
#include "meta/Register.h"
#include "meta/account/AccountCountersResetNotification.h"
#include "meta/api/NotificationsApi.h"
#include "meta/api/ServiceSenders.h"
#include "meta/events/TrustedEvents.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyNotificationManager.h"
#include "meta/lobby/NotificationUtils.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/NotificationManagerUtils.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/ShopNotifications.h"
#include "metatest/TestAccountContext.h"

namespace meta {

using core::UniqueId;

namespace {

// Two calls with the same letter id give two notifications with separate data objects about one
// letter, which the alert test relies on.
Notification LetterNotification(const UniqueId& letterId = UniqueId::New()) {
  auto data = std::make_shared<MailboxNotification>();
  data->LetterId = letterId;
  return Notification::Create(std::move(data), false);
}

// Keeps requests until the test answers them.
class TestSender final : public IMetaServiceSender {
 public:
  // Requests wait here in the order they were sent; Answer takes the oldest one.
  std::deque<HttpCall> Calls;

  void AnswerNotifications(std::vector<Notification> notifications) {
    GetNotificationsResponse response;
    response.Notifications.emplace().Notifications = std::move(notifications);
    Answer<GetNotificationsRequest>(response);
  }
  // The caller has to name the request type, since it can't be deduced from its nested Response. A
  // failed assertion leaves only this method, not the test, and leaves the call in the queue.
  template <class Request>
  void Answer(typename Request::Response response) {
    ASSERT_FALSE(Calls.empty());
    ASSERT_TRUE(dynamic_cast<const Request*>(Calls.front().Request.get()));
    // The call leaves the queue before its callback runs, because the callback may send the next
    // request and so change the queue.
    const HttpCall call = std::move(Calls.front());
    Calls.pop_front();
    call.Callback(response);
  }

 protected:
  void Enqueue(HttpCall call) override { Calls.push_back(std::move(call)); }
};

// Records the id of each notification in the order it is announced. Repeats are kept, so comparing
// the whole list also catches a notification that was shown twice.
class ClientNotificationsTest : public testing::Test {
 protected:
  ClientNotificationsTest() {
    events.Subscribe<NewNotificationsEventArgs>(
        [this](const NewNotificationsEventArgs& eventArgs) {
          for (const Notification& notification : eventArgs.Notifications) shown.push_back(notification.Id);
        },
        this);
  }
  // Time moves first, so that Tick sees the new time, and events come last, so that those queued
  // during Tick reach their subscribers in the same frame.
  void Frame(double seconds = 1.0 / 60) {
    frames.Step(seconds);
    notifications.Tick();
    events.ProcessEvents(0);
  }

  const engine::TemporaryFolder folder;
  engine::TestFrames frames;
  TestSender sender;
  core::EventManager events;
  // Holds on to the sender and the events, so it must be declared after them: members are built in
  // this order and destroyed in reverse.
  LobbyNotificationManager notifications{sender, events};
  std::vector<UniqueId> shown;
};

using LobbyNotificationManagerTest = ClientNotificationsTest;
using AlertNotificationManagerTest = ClientNotificationsTest;

}  // namespace

TEST_F(LobbyNotificationManagerTest, AsksEveryMinuteAndShowsEachOnce) {
  // Even an hour causes no request before Initialize was called.
  Frame(3600);
  EXPECT_TRUE(sender.Calls.empty()) << "the player hasn't entered the shelter yet";
  const Notification first = LetterNotification(), second = LetterNotification();
  notifications.Initialize({{first}});
  Frame(59);
  EXPECT_TRUE(sender.Calls.empty());
  EXPECT_EQ(shown, std::vector{first.Id});

  // 59 + 1 seconds complete the minute since Initialize.
  Frame(1);
  ASSERT_EQ(sender.Calls.size(), 1u);
  // The answer repeats the first notification, which is already known, so only the second is added
  // to the shown ones.
  sender.AnswerNotifications({first, second});
  Frame();
  EXPECT_EQ(shown, (std::vector{first.Id, second.Id}));
  // With the short frame before it, this makes a little over 58 seconds since the last request,
  // still less than 60.
  Frame(58);
  EXPECT_TRUE(sender.Calls.empty()) << "the next request waits for its minute, however fast the answer was";
  // A forced update doesn't wait for the rest of the minute.
  events.Publish(core::ForceUpdateNotificationsEventArgs());
  Frame();
  ASSERT_EQ(sender.Calls.size(), 1u);

  // A failed answer must neither drop the two stored notifications nor cause a new request right
  // away.
  GetNotificationsResponse failed;
  failed.ErrorInfo.emplace();
  sender.Answer<GetNotificationsRequest>(failed);
  Frame(5);
  EXPECT_TRUE(sender.Calls.empty());
  EXPECT_EQ(notifications.GetNotifications()->Notifications.size(), 2u);
}

TEST_F(LobbyNotificationManagerTest, AsksAgainForNewsThatCameMeanwhile) {
  notifications.Initialize({});
  // The first update sends a request. The other two arrive while it is unanswered and together
  // lead to a single further request, not to two.
  for (int i = 0; i < 3; ++i) {
    events.Publish(core::ForceUpdateNotificationsEventArgs());
    Frame();
  }
  const Notification first = LetterNotification(), second = LetterNotification();
  // This answer may have been put together before the later updates, so it can't settle them; the
  // manager has to ask once more.
  sender.AnswerNotifications({first});
  Frame();
  ASSERT_EQ(sender.Calls.size(), 1u);
  sender.AnswerNotifications({first, second});
  Frame();
  EXPECT_EQ(shown, (std::vector{first.Id, second.Id}));
  // The second request was sent after the last update, so its answer leaves nothing to ask for.
  EXPECT_TRUE(sender.Calls.empty());
}

TEST_F(LobbyNotificationManagerTest, ReadNotificationsReturnOnlyWhenStillStored) {
  const Notification letter = LetterNotification();
  notifications.Initialize({{letter}});
  std::vector<const core::INotificationData*> reactions;
  events.Subscribe<ReactOnNotificationEventArgs>(
      [&](const ReactOnNotificationEventArgs& eventArgs) { reactions.push_back(eventArgs.NotificationData.get()); },
      this);
  // The report is sent at once, without a frame. The unknown id matches no stored notification and
  // so causes no reaction.
  notifications.MarkNotificationsAsRead(std::vector{letter.Id, UniqueId::New()});
  // The report is taken out of the queue and stays unanswered for now, which leaves the next
  // request for notifications at the front, where AnswerNotifications expects it.
  const HttpCall report = std::move(sender.Calls.front());
  sender.Calls.pop_front();
  Frame(60);
  EXPECT_EQ(reactions, std::vector{letter.Data.get()});
  // The answer still contains the letter, as the report hasn't been confirmed. The manager must
  // not bring back what the player has already read.
  sender.AnswerNotifications({letter});
  Frame();
  EXPECT_TRUE(notifications.GetNotifications()->Notifications.empty());

  // Once the report has failed, the letter counts as unread again, so the next answer that
  // contains it puts it back.
  MarkNotificationsAsReadResponse failed;
  failed.ErrorInfo.emplace();
  report.Callback(failed);
  Frame(60);
  sender.AnswerNotifications({letter});
  Frame();
  EXPECT_EQ(notifications.GetNotifications()->Notifications.size(), 1u);
}

TEST_F(LobbyNotificationManagerTest, HoldsNotificationsBackUntilDue) {
  const auto build = std::make_shared<BuildShelterModuleNotification>();
  // Due ten seconds from now; the frames below reach that moment with 9 + 1 seconds.
  build->DeliveryTimeUtc = engine::UtcNow() + 10.0;
  const Notification delayed = Notification::Create(build, false);
  int outdated = 0;
  // This kind is turned into an event of its own and isn't stored, which is why the list below is
  // empty although two notifications were passed in.
  events.Subscribe<ContentUpdateRequiredNotification::Event>([&](const auto&) { ++outdated; }, this);
  notifications.Initialize(
      {{delayed, Notification::Create(std::make_shared<ContentUpdateRequiredNotification>(), false)}});
  Frame(9);
  EXPECT_EQ(outdated, 1);
  EXPECT_TRUE(sender.Calls.empty());
  EXPECT_TRUE(notifications.GetNotifications()->Notifications.empty());

  // The delivery time is reached and the manager asks at once, long before the minute is over.
  Frame(1);
  ASSERT_EQ(sender.Calls.size(), 1u);
  Frame();
  EXPECT_EQ(shown, std::vector{delayed.Id}) << "a notification that is due doesn't wait for the answer";
  sender.AnswerNotifications({delayed});
  Frame();
  EXPECT_EQ(shown, std::vector{delayed.Id}) << "a shown notification isn't shown again";
  EXPECT_EQ(notifications.GetNotifications()->Notifications.size(), 1u);
}

TEST_F(AlertNotificationManagerTest, AlertsLastUntilTheyWereViewed) {
  AlertNotificationManager alerts(events, notifications);
  int changes = 0;
  // The last argument has the callback run once immediately, so the count starts at 1 before there
  // is an alert.
  alerts.Subscribe([&] { ++changes; }, this, true);
  EXPECT_EQ(changes, 1);

  const UniqueId letterId = UniqueId::New();
  const Notification letter = LetterNotification(letterId);
  // Three alerts, of which the first two are about the same letter.
  events.Publish(NewNotificationsEventArgs({letter, LetterNotification(letterId), LetterNotification()}));
  SendNotificationEventArgs sent;
  sent.NotificationData = std::make_shared<ShelterTabNotification>();
  events.Publish(sent);
  events.ProcessEvents(0);
  // One call on subscribing, one for the whole batch of three letters and one for the tab: 1 + 1 +
  // 1 = 3.
  EXPECT_EQ(changes, 3);
  EXPECT_TRUE(alerts.HasAlert(letter.Data));
  EXPECT_FALSE(alerts.HasAlert(LetterNotification(letterId).Data)) << "alerts are compared by identity, not by content";
  EXPECT_TRUE(alerts.HasAlert<ShelterTabNotification>(ShelterTabId::Inventory));
  EXPECT_FALSE(alerts.HasAlert<ShelterTabNotification>(ShelterTabId::Shop));
  // The first two alerts share letterId, so the search passes them over and finds the third, at
  // index 2. Alerts keep the order in which they arrived.
  EXPECT_EQ(alerts.TryGetAlert<MailboxNotification>([&](const auto& data) { return data.LetterId != letterId; }),
            alerts.GetAllAlerts<MailboxNotification>()[2]);
  // GetAllAlerts goes by the exact type, so the common interface finds nothing, while
  // GetAllAlertsWithInterface finds the three letters and the tab.
  EXPECT_EQ(alerts.GetAllAlerts<core::INotificationData>().size(), 0u);
  EXPECT_EQ(alerts.GetAllAlertsWithInterface<core::INotificationData>().size(), 4u);

  // Ends both alerts about this letter, so a second attempt finds none. The two notifications are
  // reported as read in a single request.
  EXPECT_TRUE(alerts.DeactivateAlert<MailboxNotification>(letterId));
  EXPECT_FALSE(alerts.DeactivateAlert<MailboxNotification>(letterId));
  ASSERT_EQ(sender.Calls.size(), 1u);
  EXPECT_EQ(dynamic_cast<const MarkNotificationsAsReadRequest&>(*sender.Calls[0].Request).NotificationIds.size(), 2u);
  ClearNotificationEventArgs cleared;
  cleared.NotificationData = std::make_shared<ShelterTabNotification>();
  events.Publish(cleared);
  events.ProcessEvents(0);
  // Two more calls since the count was 3: one for the letters and one for the cleared tab. The
  // attempt that found nothing adds none.
  EXPECT_EQ(changes, 5);
  EXPECT_FALSE(alerts.HasAlert<ShelterTabNotification>());
  EXPECT_TRUE(alerts.HasAlert<MailboxNotification>());

  alerts.UnsubscribeByKey(this);
  // The alert does become active again, but the callback was removed by its key and the count
  // stays at 5.
  alerts.ActivateAlert(letter.Data);
  events.ProcessEvents(0);
  EXPECT_EQ(changes, 5);
}

// Clients and battle servers of different versions identify the kinds of notifications by these numbers.
TEST(Notification, TravelsWithTheNumberOfItsKind) {
  RegisterTypes(engine::TypeRegistry::Shared());
  using Bytes = std::vector<uint8_t>;
  const core::MessagePackSerializer serializer;
  const auto exit = std::make_shared<ExitZoneAttentionMarkerNotification>(true, 300);
  exit->Active = true;
  // Each case pairs the data with the bytes that the serialized notification must end with. When a
  // case fails after a change to a type, the change breaks the exchange with programs that still
  // use the old form.
  const std::pair<std::shared_ptr<const core::INotificationData>, Bytes> cases[] = {
      {std::make_shared<ContentUpdateRequiredNotification>(), {0x92, 0xd2, 0, 0, 0, 12, 0x90}},
      {std::make_shared<AccountCountersResetNotification>(), {0x92, 0xd2, 0, 0, 0, 11, 0x91, 0xc0}},
      {exit, {0x92, 0xd2, 0, 0, 0,    5, 0x95, 0xc3, 0x93, 0xca, 0,    0,    0, 0,   0xca,
              0,    0,    0, 0, 0xca, 0, 0,    0,    0,    0xc2, 0xc3, 0xcd, 1, 0x2c}},
      {std::make_shared<MailboxNotification>(), {0xc0}},  // is never sent, since it only matters in the shelter
  };
  for (const auto& [data, expected] : cases) {
    const Notification notification = Notification::Create(data, true);
    const Bytes bytes = serializer.Serialize(notification);
    // Only the end is compared, because the bytes before it include an id that differs in each
    // run.
    EXPECT_EQ(Bytes(bytes.end() - static_cast<ptrdiff_t>(expected.size()), bytes.end()), expected);
    Notification read;
    ASSERT_TRUE(serializer.Deserialize(bytes, read));
    EXPECT_EQ(read.Id, notification.Id);
    // The case with a single expected byte stands for data that isn't sent: the notification
    // arrives with its id but without data.
    EXPECT_EQ(read.Data != nullptr, expected.size() > 1);
    // Create was given true, yet the flag isn't set on the receiving side.
    EXPECT_FALSE(read.SendOnly);
  }
}

// A marker is the same whether it is switched on or off.
TEST(Notification, GuidanceIsComparedByItsTarget) {
  const auto marker = [](SceneObjectId id) {
    AttentionMarkerNotification notification;
    notification.SceneObjectId = std::make_shared<SceneObjectId>(std::move(id));
    return notification;
  };
  const SceneObjectId location{.ObjectType = SceneObjectType::Location, .LocationId = 3};
  AttentionMarkerNotification active = marker(location);
  active.Active = true;
  WaypointNotification way;
  // Points to the very same target object, so only the different kind can make the comparison
  // below fail.
  way.SceneObjectId = active.SceneObjectId;
  const AttentionMarkerNotification nowhere;
  EXPECT_TRUE(active.Equals(marker(location)));
  EXPECT_FALSE(active.Equals(marker({.ObjectType = SceneObjectType::Location, .LocationId = 4})));
  EXPECT_FALSE(active.Equals(way));
  // Without a target there is nothing to compare, so such a marker doesn't even equal itself. Code
  // that searches with Equals won't find it.
  EXPECT_FALSE(nowhere.Equals(nowhere));

  using Exit = ExitZoneAttentionMarkerNotification;
  EXPECT_TRUE(Exit(true, 1).Equals(Exit(true, 2))) << "the id of the nearest exit doesn't matter";
  EXPECT_TRUE(Exit(true, 1).Equals(Exit(false, 1)));
  // The ids are ignored only if both sides have true. Here one has false, so 1 and 2 differ, while
  // 1 and 1 above were equal.
  EXPECT_FALSE(Exit(true, 1).Equals(Exit(false, 2)));
}

TEST(NotificationUtils, LeadToTheTabsOfTheShelter) {
  const auto craft = std::make_shared<CraftNotification>();
  craft->ModuleFoundationId = kTestFoundation;
  const auto& blocks = TestDesignData::Get().Blocks;
  // The tab isn't part of the notification: the foundation id leads to a block in the design data,
  // and its LinkedTab is the result.
  const std::optional<TabData> workshop = NotificationUtils::GetTabData(*craft, blocks);
  ASSERT_TRUE(workshop);
  EXPECT_EQ(workshop->TabName, blocks.TryGetDataByFoundationId(kTestFoundation)->LinkedTab);
  // The foundation must be listed exactly once, neither missing nor repeated.
  EXPECT_EQ(std::ranges::count(workshop->ModuleUniqueIds, kTestFoundation), 1);
  EXPECT_FALSE(NotificationUtils::GetTabData(BuildShelterModuleNotification(), blocks)) << "the module is unknown";
  EXPECT_EQ(NotificationUtils::GetTabData(UnlockShopNotification(), blocks)->TabName, ShelterTabId::Shop);
  EXPECT_EQ(NotificationUtils::GetTabData(*LetterNotification().Data, blocks)->TabName, ShelterTabId::Mailbox);
  EXPECT_FALSE(NotificationUtils::GetTabData(ShelterTabNotification(), blocks));
}

TEST(NotificationManagerUtils, RemoveNotificationsOfFinishedWork) {
  TestAccount account;
  const auto context = account.MakeContext();
  // Has to come before the event below is processed, as this subscription is what removes the
  // notifications.
  NotificationManagerUtils::SubscribeToEvents(account.Events, *context);
  const auto craft = std::make_shared<CraftNotification>();
  craft->CraftRecipeDataId = TestRecipe(0);
  const auto build = std::make_shared<BuildShelterModuleNotification>();
  build->ShelterModuleFoundationId = kTestFoundation;
  const Notification read = LetterNotification(), kept = LetterNotification();
  for (const Notification& notification :
       {read, Notification::Create(craft, false), kept, Notification::Create(build, false)})
    context->AddNotification(notification);

  // One event removes notifications in three ways: by their own id, by the recipe of a craft and
  // by the foundation of a module. CraftBenchesIds is matched with CraftRecipeDataId, so it takes
  // recipe ids.
  core::RemoveNotificationsEventArgs done;
  done.NotificationIds = {read.Id};
  done.CraftBenchesIds = {TestRecipe(0)};
  done.ShelterModuleFoundationIds = {kTestFoundation};
  account.Events.Publish(done);
  account.Events.ProcessEvents();
  ASSERT_EQ(account.Notifications.Notifications.size(), 1u);
  // The second letter matches none of the three lists and stays, although it is of the same kind
  // as the removed one.
  EXPECT_EQ(account.Notifications.Notifications[0].Id, kept.Id);
}

}  // namespace meta
