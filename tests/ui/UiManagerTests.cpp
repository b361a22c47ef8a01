/*
 * Tests the UI manager and the managers that feed it: message boxes, modal screens, overlays,
 * hints, scripted element states and input locks. Callbacks and events append words to one shared
 * string, so a single comparison checks what happened, how often and in which order. Run advances
 * frames and delivers queued events together. Managers that need their own Tick are ticked by the
 * tests in between. Many cases concern the time in which a box fades out or several requests wait
 * for each other.
 */
#include "NoNotifications.h"
#include "ScreenFixture.h"
#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/messages/QuestNotification.h"
#include "meta/session/SessionEvents.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/controllers/StockControllers.h"
#include "ui/screens/HintBoxManager.h"
#include "ui/screens/MessageBoxManager.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

class UiManagerTest : public ScreenTest {
 protected:
  UiManagerTest() {
    InjectScreen(*scope, manager.Object());
    // Recorded in the same string as the button callbacks, which shows whether the manager reports
    // the end only after the last popup.
    events.Subscribe<AllPopupMessageClosedEventArgs>([this](const auto&) { calls += "all closed "; }, this);
  }

  // Each frame is followed by an update of the events, since published events may wait for it.
  // Run(0.2) makes four such rounds.
  void Run(double seconds) {
    for (double time = 0; time < seconds; time += 0.05) {
      app.Step(0.05);
      events.Update();
    }
  }
  // Null if no box is open. With several boxes the tests rely on getting the one in front.
  static MessageBox* Front() { return engine::FindInScenes<MessageBox>(); }

  UiManager& manager = Show<UiManager>("UI/UIBaseSystems");
  std::string calls;
};

TEST_F(UiManagerTest, TheLatestMessageBoxIsInFront) {
  battle::MessageBoxConfiguration first, second;
  first.Message = {"UI_Main", "CONNECT"};
  manager.ShowMessageBox(first, [this] { calls += "first "; });
  Run(0.5);
  MessageBox* box = Front();
  ASSERT_TRUE(box);
  // No cancel argument was given, so the box offers only the confirm button.
  EXPECT_FALSE(box->CancelButton().IsVisible());
  manager.ShowMessageBox(second, {}, true, [this] { calls += "cancelled "; });
  MessageBox* other = Front();
  ASSERT_NE(other, box) << "the second box is in front of the first";
  other->CancelButton().Click();
  // The second click comes while the box is already closing and must not call the callback again.
  other->CancelButton().Click();
  Run(1);
  EXPECT_EQ(calls, "cancelled ");
  // With the second box closed, the first is in front again. It still blocks the input of the base
  // canvas, and "all closed" isn't reported yet.
  ASSERT_EQ(Front(), box);
  EXPECT_FALSE(manager.BaseCanvas().ReceivesInput());
  box->ConfirmButton().Click();
  Run(1);
  EXPECT_EQ(calls, "cancelled first all closed ");
  EXPECT_FALSE(Front());
  EXPECT_TRUE(manager.BaseCanvas().ReceivesInput());
}

TEST_F(UiManagerTest, KeysPressTheButtonsOfTheBoxInFront) {
  struct Case {
    const char* key;
    bool canCancel;
    const char* calls;
  };
  // Enter confirms and Escape cancels. Without a cancel button, Escape confirms instead, so a box
  // can always be closed with that key.
  for (const Case& c : {Case{"<Keyboard>/enter", true, "confirmed "}, Case{"<Keyboard>/escape", true, "cancelled "},
                        Case{"<Keyboard>/escape", false, "confirmed "}}) {
    // The previous round ends with "all closed ", which would otherwise spoil the comparison.
    calls.clear();
    manager.ShowMessageBox(
        battle::MessageBoxConfiguration(), [this] { calls += "confirmed "; }, c.canCancel,
        [this] { calls += "cancelled "; });
    Run(0.5);
    app.Key(c.key, true);
    Run(0.2);
    app.Key(c.key, false);
    EXPECT_EQ(calls, c.calls) << c.key;
    EXPECT_TRUE(manager.BaseCanvas().ReceivesInput()) << "input is possible while the background fades out";
    // Lets the box finish closing before the next round opens another.
    Run(0.5);
  }
}

TEST_F(UiManagerTest, AWaitingButtonKeepsItsKeyFromTheOthers) {
  manager.ShowMessageBox(
      battle::MessageBoxConfiguration(), [this] { calls += "confirmed "; }, true);
  Run(0.5);
  // The cancel button is busy and can't act, but it still owns Escape. The key must not pass on to
  // the confirm button, which would confirm what the player meant to cancel.
  Front()->CancelButton().SetOperationInProgress(true);
  app.Key("<Keyboard>/escape", true);
  Run(0.5);
  EXPECT_EQ(calls, "");
}

TEST_F(UiManagerTest, ConfirmedLinkIsPublishedAsAnEvent) {
  battle::MessageBoxConfiguration configuration;
  configuration.OpenUrlOnConfirmClick = true;
  configuration.OpenUrlOnConfirm = "https://duskhaul.example/news";
  events.Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>([this](const auto& e) { calls += e.Url; }, this);
  // An empty callback is allowed. The link is opened through the event, not by the box itself.
  manager.ShowMessageBox(configuration, {});
  Front()->ConfirmButton().Click();
  Run(0.5);
  EXPECT_EQ(calls, configuration.OpenUrlOnConfirm + "all closed ");
}

TEST_F(UiManagerTest, ButtonsOfScriptsAreShownAndPublishTheirEvents) {
  auto buttons = std::make_shared<meta::ButtonScriptingEventsConfiguration>();
  // The texts take the place of links and only mark the order in which the events are published.
  for (const char* address : {"first ", "second "})
    buttons->_onCancel.push_back(std::make_shared<meta::OpenUrlButtonScriptingEventArgsArgs>(address));
  battle::MessageBoxConfiguration configuration;
  configuration.OnButtonClickEvents = buttons;
  configuration.DisableClosingByConfirmOrCancelClick = true;
  events.Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>([this](const auto& e) { calls += e.Url; }, this);
  // Cancelling isn't requested here, yet the cancel button must appear because the configuration
  // has events for it.
  MessageBox& box = manager.ShowMessageBox(configuration, [this] { calls += "confirmed "; }, false, {}, false, {});
  ASSERT_TRUE(box.CancelButton().IsVisible());
  EXPECT_FALSE(box.CloseButton().IsVisible());
  box.CancelButton().Click();
  Run(1);
  // One click publishes both events in the order of the list. The box stays open, so "all closed "
  // is missing.
  EXPECT_EQ(calls, "first second ");
  box.ConfirmButton().Click();
  Run(1);
  EXPECT_EQ(calls, "first second confirmed ");
  ASSERT_TRUE(box.IsVisible()) << "the box stays until its owner closes it";
  // Buttons don't close this box, so the owner has to. Only then is the end reported.
  box.CloseManually();
  Run(1);
  EXPECT_EQ(calls, "first second confirmed all closed ");
}

TEST_F(UiManagerTest, BoxesAreUsedAgainAsNew) {
  // Sets a message, a picture and a guideline. The next message uses the same box and must show
  // none of them.
  battle::MessageBoxConfiguration special;
  special.Message = {"UI_Main", "CONNECT"};
  special.SpriteName = "Rifle";
  special.SpriteAtlasName = "UI/Items/SlotIcons";
  special.GuideConfirmButton = true;
  MessageBox& box = manager.ShowMessageBox(special, {}, false, {}, false, {});
  EXPECT_TRUE(box.ConfirmButton().GetGuidelineVisible());
  ASSERT_TRUE(box.Object().FindBelow<AssetImageController>()->IsVisible());
  const std::string text = box.Object().FindBelow<engine::LocalizedText>()->Find<engine::Label>()->Text();
  EXPECT_FALSE(text.empty());
  // A button that is pressed while its box closes doesn't hide the next message.
  box.AutoCloseAt(engine::UtcTime::Min());
  // The closing time lies in the past, so the box begins to close now and the click below falls
  // into its fade.
  Run(0.1);
  box.ConfirmButton().Click();
  Run(1);
  ASSERT_FALSE(Front());
  manager.ShowMessageBox(std::string("Plain"), {}, false, {}, false, 0, 0);
  // The same object is used again, not a new one, which makes leftovers of the first message
  // possible.
  ASSERT_EQ(Front(), &box);
  // Long enough for the late click to take effect if it were still pending. The new message must
  // stay visible.
  Run(1);
  EXPECT_TRUE(box.IsVisible());
  EXPECT_FALSE(box.ConfirmButton().GetGuidelineVisible());
  EXPECT_FALSE(box.Object().FindBelow<AssetImageController>()->IsVisible());
  EXPECT_EQ(box.Object().FindBelow<engine::LocalizedText>()->Find<engine::Label>()->Text(), "Plain");
}

TEST_F(UiManagerTest, ScreensReturnToTheirPlacesOneAfterTheOther) {
  // The screen is stretched across its parent with a width 40 less than the parent's, and it sits
  // 30 above the middle. These values show whether its place is restored exactly.
  app.Assets().AddFile("Screen", R"({"format": 1, "objects": [{"name": "Screen", "active": false,
      "rect": {"anchorMin": [0, 0.5], "anchorMax": [1, 0.5], "position": [0, 30], "size": [-40, 200]},
      "components": [{"type": "BaseView", "id": "view"}, {"type": "EmptyController", "_view": {"ref": "view"}}]}]})");
  const auto make = [&]() -> EmptyController& {
    auto& screen = *engine::Instantiate(app.LoadTemplate("Screen"), &manager.BaseCanvas().Object());
    return *screen.Find<EmptyController>();
  };
  EmptyController &covered = make(), &front = make(), &overlay = make();
  const auto rect = [](EmptyController& screen) { return engine::RectTransform::Of(screen.Object()); };
  manager.ShowModal(covered, 0.5f, true);
  // Showing the screen as a modal must not change its size relative to the parent.
  EXPECT_EQ(rect(covered)->SizeDelta(), engine::Vec2(-40, 200));
  manager.ShowModal(front, 0.5f);
  // Moves the screen away as an animation might. On its return it must be at (0, 30) again, not
  // here.
  rect(front)->SetAnchoredPosition({0, -500});
  // Hides the covered modal while the other is still open, so the modal canvas has to stay.
  covered.SetVisible(false);
  Run(0.2);
  EXPECT_TRUE(manager.IsModalCanvasVisible());
  // An overlay takes the place of the modals without closing them. When it is hidden, the front
  // modal comes back and "all closed" isn't reported.
  manager.ShowOverlay(overlay);
  EXPECT_FALSE(manager.IsModalCanvasVisible());
  EXPECT_TRUE(manager.BaseCanvas().ReceivesInput());
  overlay.SetVisible(false);
  Run(0.2);
  EXPECT_TRUE(front.Object().IsActiveInHierarchy());
  EXPECT_EQ(calls, "");
  // Now both modals are hidden and wait for their return. One frame brings back the front one, the
  // next frames the covered one, and the end is reported once for both.
  front.SetVisible(false);
  app.Step();
  EXPECT_EQ(rect(front)->AnchoredPosition(), engine::Vec2(0, 30));
  EXPECT_EQ(front.Object().Parent(), &manager.BaseCanvas().Object());
  EXPECT_NE(covered.Object().Parent(), &manager.BaseCanvas().Object()) << "only a single screen returns in a frame";
  Run(0.1);
  EXPECT_EQ(covered.Object().Parent(), &manager.BaseCanvas().Object());
  EXPECT_EQ(calls, "all closed ");
  // The overlay can be shown again after it has returned.
  manager.ShowOverlay(overlay);
  EXPECT_TRUE(overlay.Object().IsActiveInHierarchy());
}

TEST_F(UiManagerTest, ReportsWaitBehindAMessageBox) {
  app.Assets().AddFile("Report", R"({"format": 1, "objects": [{"active": false, "rect": {},
      "components": [{"type": "BaseView", "id": "view"}, {"type": "EmptyController", "_view": {"ref": "view"}}]}]})");
  auto& report =
      *engine::Instantiate(app.LoadTemplate("Report"), &manager.BaseCanvas().Object())->Find<EmptyController>();
  manager.ShowMessageBox(battle::MessageBoxConfiguration(), {});
  // The report is requested while the box is open, so it stays hidden until the box has closed.
  manager.ShowOverlay(report);
  Run(0.5);
  ASSERT_TRUE(Front() && Front()->Object().IsActiveInHierarchy());
  EXPECT_FALSE(report.Object().IsActiveInHierarchy());
  Front()->ConfirmButton().Click();
  Run(0.5);
  EXPECT_TRUE(report.Object().IsActiveInHierarchy());
  report.SetVisible(false);
  Run(0.5);
  EXPECT_EQ(report.Object().Parent(), &manager.BaseCanvas().Object());
}

// --- Messages in a queue

TEST_F(UiManagerTest, QuestsSpeakOneAfterTheOtherOnceThePlayerIsThere) {
  struct Notifications final : meta::IClientNotificationManager {
    const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
    // Keeps only the ids of the latest call, since assign replaces the earlier ones.
    void MarkNotificationsAsRead(std::span<const core::UniqueId> ids) override { read.assign(ids.begin(), ids.end()); }
    std::vector<core::UniqueId> read;
  } notifications;
  MessageBoxManager messages(events, manager, notifications);
  HintBoxManager hints(events, manager);
  events.Subscribe<ShowHintBoxEventArgs>([this](const auto& e) { calls += e.IsLast ? "last hint " : "hint "; }, this);
  // Run(0.05) is a single frame, so both managers are ticked once per frame, after its events have
  // been delivered.
  const auto run = [&](double seconds) {
    for (double time = 0; time < seconds; time += 0.05) {
      Run(0.05);
      messages.Tick();
      hints.Tick();
    }
  };
  // Takes the request by value to set its delay and its restriction before it is published, so one
  // lambda serves messages and hints.
  const auto publish = [this]<class T>(T request, float delay, bool onlyAtHome = false) {
    request.DelayBeforeDisplay = delay;
    request.DisableInBattleSession = onlyAtHome;
    events.Publish(std::move(request));
  };
  // One message and three hints: one with a delay of 5 s, one that isn't meant for battle sessions
  // and one without a delay.
  publish(meta::ShowQuestMessageBoxEventArgs(), 0);
  publish(meta::ShowQuestHintBoxEventArgs(), 5);
  publish(meta::ShowQuestHintBoxEventArgs(), 0, true);
  publish(meta::ShowQuestHintBoxEventArgs(), 0);
  run(6);
  EXPECT_FALSE(Front()) << "messages wait until the player is ready";
  events.Publish(meta::ReadyForBattleEventArgs());
  run(6);
  ASSERT_TRUE(Front());
  EXPECT_EQ(calls, "") << "hints wait until the message is closed";
  Front()->ConfirmButton().Click();
  // Two seconds are enough for both remaining hints, although one has a delay of 5 s. Its delay
  // therefore doesn't begin only when the message closes. The second is marked as the last, since
  // the restricted hint no longer follows.
  run(2);
  EXPECT_EQ(calls, "hint last hint all closed ") << "hints for the shelter are dropped in a raid";

  // Messages from the meta side don't wait.
  auto wiped = std::make_shared<meta::ShowMessageBoxNotification>();
  wiped->Message = {"UI_Main", 1};
  const meta::Notification notification = meta::Notification::Create(wiped, false);
  events.Publish(meta::NewNotificationsEventArgs({notification}));
  // Uses Run, which ticks neither manager, so the box has to come from the event itself.
  Run(0.1);
  ASSERT_TRUE(Front());
  Front()->ConfirmButton().Click();
  Run(1);
  // The notification is marked as read once the player has dealt with its box.
  EXPECT_EQ(notifications.read, std::vector{notification.Id});
}

TEST_F(UiManagerTest, PlayersCanCloseAllThatQuestsSay) {
  NoNotifications notifications;
  MessageBoxManager messages(events, manager, notifications);
  HintBoxManager hints(events, manager);
  auto& hint = Show<HintBoxController>("UI/HintBox");
  hint.Object().SetParent(&manager.BaseCanvas().Object());
  // Shows requested hints as modals, which is the part that a screen would play. Without it, the
  // hint manager's event would have no effect.
  const auto show = [&](const auto& e) {
    hint.ShowHint(e.Message, e.Configuration);
    manager.ShowModal(hint);
  };
  events.Subscribe<ShowHintBoxEventArgs>(show, this);
  events.Publish(meta::ReadyForBattleEventArgs(0, true));
  // Publishes one request, lets it appear and holds Escape for a second. The string must then be
  // exactly "all closed ", so nothing that a quest shows can trap the player.
  const auto expectEnd = [&](auto request, const char* what) {
    calls.clear();
    events.Publish(std::move(request));
    // Delivers the request first, so that the managers know of it when they are ticked.
    Run(0.1);
    messages.Tick();
    hints.Tick();
    Run(1);
    app.Key("<Keyboard>/escape", true);
    Run(1);
    app.Key("<Keyboard>/escape", false);
    EXPECT_EQ(calls, "all closed ") << what;
  };
  meta::ShowQuestMessageBoxEventArgs message;
  // On its own, this setting would leave a message that no button closes.
  message.Configuration.DisableClosingByConfirmOrCancelClick = true;
  expectEnd(message, "message whose buttons don't close it");
  expectEnd(meta::ShowQuestHintBoxEventArgs(), "hint without time and button");
  // The hint is closed by now, so the search has to include inactive objects.
  const auto* button = hint.Object().FindBelow<ButtonController>(engine::Search::All);
  EXPECT_NE(button->Object().FindBelow<engine::Label>(engine::Search::All)->Text(), "") << "the hint has a button now";
  meta::ShowQuestHintBoxEventArgs pause;
  // Neither text nor time nor button: the player would see nothing and still have to be able to go
  // on.
  pause.Configuration.IsEmpty = true;
  expectEnd(pause, "empty hint without time");
}

TEST_F(UiManagerTest, HintsGoByTheirTimeOrTheirButton) {
  auto& hint = Show<HintBoxController>("UI/HintBox");
  hint.Object().SetParent(&manager.BaseCanvas().Object());
  struct Case {
    HintBoxController::Configuration configuration;
    bool isVisibleBefore, isVisibleAfter;  // before and after 3.5 s
  };
  // The checks come after about 2.3 s and 3.8 s. A hint with a button ignores its duration of 3 s
  // and waits for the click. The hint with text and 2 s is still visible at 2.3 s, so its duration
  // isn't its whole time on the screen.
  for (const Case& c : {Case{{.IsEmpty = true, .Duration = 3}, true, false},
                        Case{{.Duration = 3, .ShowButton = true}, true, true}, Case{{.Duration = 2}, true, false}}) {
    calls.clear();
    HintBoxController::Configuration configuration = c.configuration;
    configuration.CloseCallback = [this] { calls += "closed "; };
    hint.ShowHint({"UI_Main", "CONNECT"}, configuration);
    manager.ShowModal(hint);
    EXPECT_EQ(hint.Object().FindBelow<ButtonController>()->GetGuidelineVisible(), configuration.ShowButton);
    Run(2.3);
    EXPECT_EQ(hint.IsVisible(), c.isVisibleBefore);
    Run(1.5);
    EXPECT_EQ(hint.IsVisible(), c.isVisibleAfter);
    if (c.isVisibleAfter) hint.Object().FindBelow<ButtonController>()->Click();
    Run(1);
    // The hint's own callback comes before the general report, and each comes once, whether time
    // or a click ended the hint.
    EXPECT_EQ(calls, "closed all closed ");
  }
}

TEST_F(UiManagerTest, ScriptsChangeElementsOfScreens) {
  app.Assets().AddFile("Element", R"({"format": 1, "objects": [{"name": "Element", "rect": {}, "components": [
      {"type": "BaseView", "id": "view"}, {"type": "UiElementComponent", "_view": {"ref": "view"}, "_id": 7}]}]})");
  UiElementsManager elements(events, manager);
  const auto make = [&]() -> UiElementComponent& {
    return *engine::Instantiate(app.LoadTemplate("Element"), &manager.BaseCanvas().Object())
                ->Find<UiElementComponent>();
  };
  // Ticks the elements after each frame, because a held state is restored there and not at the
  // moment it is changed.
  const auto run = [&](double seconds) {
    for (double time = 0; time < seconds; time += 0.05) {
      Run(0.05);
      elements.Tick();
    }
  };
  // Changes the visibility of the elements with the id 7, which is the id in the template above.
  const auto publish = [&](bool isVisible, bool isHeld, bool duringPopups) {
    meta::ChangeUiElementStateEventArgs change;
    change.UiElements = {7};
    change.OverrideElementVisible = true;
    change.ElementVisible = isVisible;
    change.HoldStateRequired = isHeld;
    change.ActiveDuringPopups = duringPopups;
    change.DelayAfterLastPopupClosed = 2;
    events.Publish(std::move(change));
    run(0.1);
  };
  // Both changes are published before an element exists. The second replaces the first, so a new
  // element starts hidden.
  publish(true, false, false);
  publish(false, true, false);
  UiElementComponent& element = make();
  EXPECT_FALSE(element.View()->IsVisible()) << "the latest change also holds for elements that appear later";
  element.View()->SetVisible(true);
  run(0.1);
  EXPECT_FALSE(element.View()->IsVisible()) << "the held state is restored";
  // Replaces the held change by one that isn't held. The element is shown once and may be changed
  // freely afterwards.
  publish(true, false, false);
  EXPECT_EQ(elements.TryGetVisible(7), &element);
  element.View()->SetVisible(false);
  run(0.1);
  EXPECT_FALSE(element.View()->IsVisible()) << "a state that isn't held can be changed";

  // This change holds only while popups are open and for 2 s after the last one. The element was
  // hidden before and goes back to that.
  publish(true, false, true);
  manager.ShowMessageBox(battle::MessageBoxConfiguration(), {});
  run(3);
  Front()->ConfirmButton().Click();
  // The box needs some time to close and the delay of 2 s starts after that, so the element is
  // still visible 2 s after the click. After 3.5 s it is hidden.
  run(2);
  EXPECT_TRUE(element.View()->IsVisible());
  run(1.5);
  EXPECT_FALSE(element.View()->IsVisible());

  element.View()->SetVisible(true);
  // Two elements share the id now. When the first is hidden, the lookup has to return the other
  // one.
  UiElementComponent& later = make();
  element.View()->SetVisible(false);
  EXPECT_EQ(elements.TryGetVisible(7), &later);
  // Taken before the element is destroyed, to show that its removal counts as a change for those
  // who compare versions.
  const int64_t version = elements.CurrentVersion();
  engine::DestroyNow(&later.Object());
  EXPECT_TRUE(elements.HasChanged(version));
  EXPECT_FALSE(elements.TryGetVisible(7));
}

TEST_F(UiManagerTest, TemplatesShowMessagesWithoutCode) {
  // The button calls the helper by reference and method name, so the template alone defines the
  // message and its buttons.
  app.Assets().AddFile("Panel", R"({"format": 1, "objects": [{"name": "Panel", "rect": {}, "components": [
      {"type": "ShowMessageBoxHelper", "id": "ask",
       "_messageConfiguration": {"Message": {"table": "UI_Main", "key": "CONNECT"}, "ShowCancelButton": true}},
      {"type": "Button", "onClick": [{"ref": "ask", "call": "ShowMessage"}]}]}]})");
  auto& button = Show<engine::Button>("Panel");
  button.Click();
  EXPECT_FALSE(Front()) << "without a manager above it, the button shows no message";
  // The helper has to find the manager through its parents at each click, since the object moves
  // after its first use.
  button.Object().SetParent(&manager.BaseCanvas().Object());
  button.Click();
  ASSERT_TRUE(Front());
  EXPECT_TRUE(Front()->CancelButton().IsVisible());
}

TEST_F(UiManagerTest, InputReturnsWhenAllLocksAreReleased) {
  const auto isEnabled = [this] { return manager.BaseCanvas().ReceivesInput(); };
  // Two locks from different sources: a direct call and an event, which takes effect with the
  // update below.
  manager.SetInputEnabled(false);
  events.Publish([] {
    meta::SetInputEnabledEventArgs disable;
    disable.Enabled = false;
    return disable;
  }());
  events.Update();
  // Releases one of the two locks, so input stays off until the second release.
  manager.SetInputEnabled(true);
  EXPECT_FALSE(isEnabled());
  manager.SetInputEnabled(true);
  EXPECT_TRUE(isEnabled());
  // No lock is left to release. If this counted, the number of locks would fall to -1, the next
  // lock would bring it to 0 and input would wrongly stay on.
  manager.SetInputEnabled(true);
  manager.SetInputEnabled(false);
  EXPECT_FALSE(isEnabled()) << "a release without a lock doesn't count";
}

}  // namespace ui
