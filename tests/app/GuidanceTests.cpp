/*
 * Checks how a raid guides the player: the look of exits, the ways drawn to them, the marks on the
 * map and the markers of items. The fixture runs client and server together and keeps a timed
 * exit, still closed, in a field that the tests share. Tests send notifications through the
 * client's event manager or change entities directly, step the host, and then read the components,
 * the waypoint system or the scene. Listeners are subscribed with the test as their key and refer
 * to its local variables, so they are removed before the test ends.
 */
#include "GameEntryFixture.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/zones/ExitZones.h"
#include "battle/rules/zones/Highlights.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "items/model/IItemsManager.h"
#include "meta/guidance/GuidanceNotifications.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/notifications/ShowPopupNotificationEventArgs.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/HighlightZoneMarkerManager.h"
#include "ui/guidance/WaypointDirectionHintsController.h"

namespace app {

using engine::Entity;

// The template that a zone marker has when its exit is open; the next one is for a closed exit.
// Look() is compared with both.
static const core::UniqueId kOpenLook = *core::UniqueId::Parse("e8170000-0000-4000-8000-000000000002");
static const core::UniqueId kClosedLook = *core::UniqueId::Parse("e8170000-0000-4000-8000-000000000003");

// A raid on a map with gates that open after a minute.
class GuidanceTest : public GameEntryTest {
 protected:
  void SetUp() override {
    Start({"--client_server"}, "Scenes/Depot.scene");
    // The gate is searched for again on each check until there is one. Session() dereferences what
    // it finds, and thanks to the order of the condition it is asked only after a gate exists.
    ASSERT_TRUE(StepUntil([&] { return (gate = FindGate()) && Session().GetPlayerEntity(1); })) << log.Text();
    for (int i = 0; i < 20; ++i) host.Step(0.05);
  }
  engine::World& World() { return Client().World(); }
  const battle::BattleSession& Session() { return *battle::BattleSessionAccessPoint::Find(World()); }
  // The player's exit that opens by time.
  Entity FindGate() {
    // An exit that has opened gets the active tag and drops out of this query. That's why SetUp
    // keeps the entity instead of searching again later. Without a match the result is an empty
    // entity, which counts as false in SetUp.
    const auto gates = engine::EntityQuery(World()
                                               .NewQuery()
                                               .All<battle::ExitZoneAssignedTag, battle::ExitZoneActivateByTimer>()
                                               .None<battle::ExitZoneActiveTag>())
                           .ToList();
    return gates.empty() ? Entity() : gates.front();
  }
  // Wraps the data in a new notification each time, so a test can keep the data, change a field
  // such as Active, and send it again. The five frames, a quarter of a second, give the client
  // time to react.
  void Send(std::shared_ptr<core::INotificationData> data) {
    Client().EventManager().Publish(
        meta::NewNotificationsEventArgs({meta::Notification::Create(std::move(data), false)}));
    for (int i = 0; i < 5; ++i) host.Step(0.05);
  }
  // The way names its exit by the zone's number and not by the entity. What it displays is left to
  // the caller, who sets the configuration before sending.
  std::shared_ptr<meta::WaypointNotification> MakeWayTo(Entity exit) {
    auto way = std::make_shared<meta::WaypointNotification>();
    way->SceneObjectId = std::make_shared<meta::SceneObjectId>(
        meta::SceneObjectId{.ObjectType = meta::SceneObjectType::ExitZone,
                            .ExitZone = {.ExitZoneId = World().Get<battle::ExitZone>(exit)->ExitZoneId}});
    way->Active = true;
    return way;
  }
  const core::UniqueId& Look() { return World().Get<battle::HighlightZoneMarker>(gate)->HighlightTemplateId; }

  Entity gate;
};

TEST_F(GuidanceTest, ExitsTellWhyTheyAreClosedAndLookOpenWhenTheyAre) {
  EXPECT_EQ(Look(), kClosedLook);
  EXPECT_TRUE(StepUntil([] { return engine::FindInScenes<ui::RadiusToScale>(); }));
  std::string opensIn;
  Client().EventManager().Subscribe<meta::ShowPopupNotificationEventArgs>(
      [&](const meta::ShowPopupNotificationEventArgs& e) {
        // Pop-ups without a "time" variable are passed over, so the text stays empty until the
        // exit's own message comes.
        if (const auto* time = e.Variables.Find("time"))
          opensIn = dynamic_cast<const engine::StringVariable&>(**time).Get();
      },
      this);
  engine::World& server = Server()->World();
  const engine::Vec3 place = PoseOf(World(), gate).position;
  // The player is moved in the server's world, to the place that the gate has in the client's
  // world. The pop-up then has to reach the client.
  server.Get<engine::Position>(battle::BattleSessionAccessPoint::Find(server)->GetPlayerEntity(1))->value = place;
  EXPECT_TRUE(StepUntil([&] { return !opensIn.empty(); }));
  const auto* timer = World().Single<battle::BattleSessionTimer>();
  // The gate opens 60 seconds into the raid. If the timer has run for 12 seconds, 48 are left; a
  // text such as 00:48 without its first three characters gives 48 too. One second of difference
  // is allowed, as the text is a little older than the timer.
  const int left = 60 - static_cast<int>(timer->Duration - timer->TimeLeft);
  EXPECT_NEAR(std::stoi(opensIn.substr(3)), left, 1) << opensIn << " of the first minute";
  ui::HighlightRequesterController* mark = nullptr;
  // Forgets the previous result and looks for the mark whose index equals the gate's zone number,
  // so null means that it isn't there yet.
  const auto findMark = [&] {
    mark = nullptr;
    for (ui::HighlightRequesterController* any : engine::FindAllInScenes<ui::HighlightRequesterController>())
      if (any->Index() == World().Get<battle::ExitZone>(gate)->ExitZoneId) mark = any;
    return mark;
  };
  ASSERT_TRUE(StepUntil(findMark)) << "the map numbers exits as their doors do";
  mark->Request();
  EXPECT_TRUE(StepUntil([&] { return Look() == kOpenLook; }));
  const auto* way = World().Find<ui::HighlightWaypointUpdateSystem>();
  // The way must vanish before it may come back. Without this wait, the next one could be content
  // with the way that was there before.
  EXPECT_TRUE(StepUntil([&] { return !way->GetActiveWaypointHighlight(); }));
  EXPECT_TRUE(StepUntil([&] { return way->GetActiveWaypointHighlight(); })) << "the player is led on";
  Client().EventManager().UnsubscribeByKey(this);
}

TEST_F(GuidanceTest, WaysLeaveTheExitAsItIs) {
  const auto way = MakeWayTo(gate);
  way->HighlightConfiguration = {.DisplayRoute = true, .DisplayZoneMarker = true, .HighlightRadius = 5};
  Send(way);
  // The same way is sent twice on purpose: a repetition must neither log an error nor need a
  // second withdrawal.
  Send(way);
  EXPECT_TRUE(World().Has<battle::HighlightWaypoint>(gate));
  // While the way is shown, the exit's own look gives place to it, and the marker has no template.
  EXPECT_TRUE(Look().IsEmpty());
  // The tag is added by hand, so the gate counts as open without the wait of a minute. When the
  // way is withdrawn, the marker must take the look that fits now, not the one it had before the
  // way.
  World().Add(gate, battle::ExitZoneActiveTag());
  way->Active = false;
  Send(way);
  EXPECT_FALSE(World().Has<battle::HighlightWaypoint>(gate));
  EXPECT_EQ(Look(), kOpenLook) << "the exit has opened in the meantime";
  // The way asked for a radius of 5, which must not stay behind.
  EXPECT_EQ(World().Get<battle::HighlightZoneMarker>(gate)->HighlightRadius, 2);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't set waypoint"), 0);
}

TEST_F(GuidanceTest, AChosenMarkDrawsTheWayThere) {
  // Unlike the gate, this exit is open already. The map needs at least one such exit, as the first
  // is taken without a check.
  const Entity exit =
      engine::EntityQuery(World().NewQuery().All<battle::ExitZoneAssignedTag, battle::ExitZoneActiveTag>())
          .ToList()
          .front();
  const auto quest = MakeWayTo(exit);
  quest->HighlightConfiguration.DisplayRoute = true;
  Send(quest);
  const auto* way = World().Find<ui::HighlightWaypointUpdateSystem>();
  const auto isLedToExit = [&] {
    const auto* active = way->GetActiveWaypointHighlight();
    return active && active->DestinationEntity == exit;
  };
  ASSERT_TRUE(StepUntil(isLedToExit)) << log.Text();
  ui::HighlightRequesterController* mark = nullptr;
  ASSERT_TRUE(StepUntil([&] { return mark = engine::FindInScenes<ui::HighlightRequesterController>(); }));
  // Tells by distance whether the way ends at the mark: its last corner must be less than 3 units
  // away. A way without corners doesn't count.
  const auto isLed = [&] {
    const auto* active = way->GetActiveWaypointHighlight();
    return active && !active->Corners.empty() && Distance(active->Corners.back(), mark->Position()) < 3;
  };
  // The mark must be somewhere else than the quest's exit, or the later wait for the same
  // condition would prove nothing.
  EXPECT_FALSE(isLed());
  EXPECT_TRUE(engine::FindInScenes<ui::WaypointDirectionHintsController>()) << "its arrows tell where to turn";
  std::optional<engine::Vec3> target;  // the target that the compass shows
  // An inactive highlight empties the target, so the end of the test can tell a hidden compass
  // target from an old position.
  Client().EventManager().Subscribe<ui::WaypointHighlightChangedEventArgs>(
      [&](const auto& e) { target = e.IsActive ? std::optional(e.Position) : std::nullopt; }, this);
  ui::HighlightSelectedMarkerManager map(Client().EventManager());
  map.ToggleMarkerSelection(*mark);
  ASSERT_TRUE(StepUntil(isLed)) << log.Text();
  ASSERT_TRUE(target);
  const engine::Vec3 next = *target + engine::Vec3{2, 0, 0};
  // The destination itself is moved by 2 units, without a new choice, and the compass has to be
  // told the new place.
  World().Get<engine::Position>(way->GetActiveWaypointHighlight()->DestinationEntity)->value += {2, 0, 0};
  EXPECT_TRUE(StepUntil([&] { return target && Distance(*target, next) < 0.01f; })) << "the target follows the mark";
  // The second toggle of the same mark takes the choice back.
  map.ToggleMarkerSelection(*mark);
  EXPECT_TRUE(StepUntil(isLedToExit)) << "without a choice of the player, the quest's way is shown again";
  // With neither a choice nor a quest, no way is left, and the compass must lose its target as
  // well.
  quest->Active = false;
  Send(quest);
  EXPECT_TRUE(StepUntil([&] { return !way->GetActiveWaypointHighlight() && !target; }));
  Client().EventManager().UnsubscribeByKey(this);
}

TEST_F(GuidanceTest, MarksWaitForTheirItems) {
  const items::ItemPtr item = Session().ItemsManager().Create(kOpenLook);
  const auto mark = std::make_shared<meta::ItemAttentionMarkerNotification>(item->Id());
  mark->Active = true;
  Send(mark);
  // The item exists, but no entity in the world carries it, so there is no place for a marker yet.
  EXPECT_FALSE(engine::FindObject("SelectedNavigationMarker"));
  const Entity thing = World().Create(engine::Position{{1, 2, 3}}, battle::ItemId{item->Id()}, battle::ItemLink{item});
  EXPECT_TRUE(StepUntil([] { return engine::FindObject("SelectedNavigationMarker"); }));
  // The notification is still active and the test still holds the item; the loss of the entity
  // alone must remove the marker.
  World().Destroy(thing);
  EXPECT_TRUE(StepUntil([] { return !engine::FindObject("SelectedNavigationMarker"); }));
}

}  // namespace app
