
/*
 * Checks how NPC messages and popup notifications take turns on one banner: which text is visible,
 * how long it stays, and what becomes of those still waiting. The fixture instantiates the shared
 * controllers from a template, and its texts carry numbers that come back through Shown and
 * ReadAll. Time passes in Run, which steps the app and then the event queue. A published event
 * therefore needs an update before it has an effect, whereas a direct ShowMessage on an idle
 * banner is visible at once.
 */
#include "ScreenFixture.h"
#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/events/GameEvents.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/scene/Scenes.h"
#include "engine/testing/LogCapture.h"
#include "engine/ui/Canvas.h"
#include "meta/guidance/GuidanceEvents.h"
#include "meta/notifications/BattleSessionNotification.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"
#include "metatest/TestAccountContext.h"
#include "ui/SharedControllers.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/screens/UiManager.h"
#include "ui/voices/NpcMessageController.h"
#include "ui/voices/PopupMessageController.h"
#include "ui/voices/PopupNotificationController.h"

namespace ui {

class VoicesTest : public ScreenTest {
 protected:
  // The scope is built once manager and people are ready, then injected into both controllers
  // before InitializeFrom prepares the banner. The callback counts into hintsSkipped, where the
  // first test sees the effect of the first tap.
  VoicesTest() {
    people.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                          core::JsonAbstractionSerializer::Form::DesignData));
    people.Load(R"([{"Id": "b1050000-0000-4000-8000-000000000001", "AtlasName": "UI/Portraits", "AvatarName": "Trader",
                     "LocalizedName": {"TableReference": "People", "TableEntryReference": 10004}}])");
    InjectScreen(*scope, manager.Object());
    engine::SceneObject& screen =
        *engine::Instantiate(app.LoadTemplate("UI/Screens/SharedControllers"), &manager.BaseCanvas().Object());
    banner = screen.FindBelow<NpcMessageController>();
    popups = screen.FindBelow<PopupNotificationController>();
    engine::ScopeBuilder b(scope.get());
    b.Instance(manager);
    b.Instance(people).As<meta::INpcBioDataRepository>();
    screen.FindBelow<SharedControllers>()->RegisterInstances(b, SharedControllers::RegistrationMode::Default);
    services = b.Build();
    services->Inject(*banner);
    services->Inject(*popups);
    banner->InitializeFrom([this] { hintsSkipped++; });
  }

  // Advances in steps of 0.05 seconds, so Run(0.1) makes two. The app moves before the events are
  // delivered, so what an event handler starts gets its first frame in the next step.
  void Run(double seconds) {
    for (double time = 0; time < seconds; time += 0.05) {
      app.Step(0.05);
      events.Update();
    }
  }
  static engine::LocalizedString Text(int64_t id) { return {"Nowhere", id}; }
  // The number of the visible text, 0 without a text.
  int Shown() const {
    // The test's own texts are recognised by the table Nowhere, and other localized texts below
    // the banner are passed over. A visible banner without a test text gives -1, which keeps it
    // apart from a hidden one.
    if (!banner->IsVisible()) return 0;
    for (const auto* text : banner->Object().FindAllBelow<engine::LocalizedText>())
      if (const_cast<engine::LocalizedText*>(text)->GetString().Table() == "Nowhere")
        return static_cast<int>(const_cast<engine::LocalizedText*>(text)->GetString().Entry().id);
    return -1;
  }
  // The numbers of the texts from now on, in the order in which they appear.
  std::string ReadAll() {
    // Samples the banner every 0.05 seconds and adds a number when it differs from the previous
    // one: 1, 1, 2 gives "1 2 ", so a text that directly follows itself counts once. The loop ends
    // when the banner is hidden, so a message that waits for a tap would keep it running.
    std::string read;
    for (int last = 0; Shown(); Run(0.05))
      if (last != Shown()) read += std::to_string(last = Shown()) + " ";
    return read;
  }
  meta::MessageFromNpcEventArgs Words(int64_t id) const {
    meta::MessageFromNpcEventArgs words;
    words.SenderId = people.GetAllData().front()->Id;
    words.Message = {"Nowhere", id};
    return words;
  }

  UiManager& manager = Show<UiManager>("UI/UIBaseSystems");
  meta::NpcBioDataRepository people;
  NpcMessageController* banner;
  PopupNotificationController* popups;
  // Declared after manager and people, so the scope in which they are registered is destroyed
  // before them.
  std::unique_ptr<engine::Scope> services;
  int hintsSkipped = 0;
};

TEST_F(VoicesTest, QuestsWaitUntilTheirWordsAreRead) {
  std::string opened;
  events.Subscribe<meta::OpenUrlButtonScriptingEventArgsArgs>([&](const auto& e) { opened += e.Url; }, this);
  auto buttons = std::make_shared<meta::ButtonScriptingEventsConfiguration>();
  buttons->_onClose.push_back(std::make_shared<meta::OpenUrlButtonScriptingEventArgsArgs>("next"));
  meta::MessageFromNpcEventArgs words = Words(1);
  words.ShowOkButton = true;
  words.ButtonScriptingEventsConfiguration = buttons;
  events.Publish(words);
  events.Publish(words);
  Run(0.1);
  ASSERT_EQ(Shown(), 1);
  EXPECT_EQ(banner->Object().FindBelow<engine::Label>()->Text(), "Mara Venn");
  ButtonController& ok = *banner->Object().FindBelow<ButtonController>();
  ok.Click();
  // Far longer than a message without a button lasts, so it is the OK button that keeps the text
  // here.
  Run(10);
  EXPECT_EQ(hintsSkipped, 1) << "the first tap only shows the whole text";
  ASSERT_EQ(Shown(), 1);
  ok.Click();
  Run(0.1);
  EXPECT_EQ(Shown(), 1) << "the text fades out";
  EXPECT_EQ(opened, "");
  // A tap during the fade hides the text without another frame. The close event has arrived after
  // the following Update.
  ok.Click();
  events.Update();
  EXPECT_EQ(Shown(), 0) << "equal messages aren't repeated";
  EXPECT_EQ(opened, "next");
}

TEST_F(VoicesTest, PriorityDecidesOnTheNextMessage) {
  struct Case {
    std::vector<int> priorities;  // priorities of the messages 2, 3, ..., which come while message 1 is visible
    const char* order;
  };
  // The order isn't a plain sort by priority: with {5, 0, 0} message 4 overtakes message 3
  // although both have 0, and with {0, 5} message 3 stays behind message 2 despite its higher
  // number.
  for (const Case& c : {Case{{0, 0, 0}, "1 2 3 4 "}, Case{{5, 0, 3}, "1 2 4 3 "}, Case{{0, 5}, "1 2 3 "},
                        Case{{5, 0, 0}, "1 2 4 3 "}}) {
    banner->ShowMessage(Text(1), 0.1f, 0);
    for (int id = 2; const int priority : c.priorities) banner->ShowMessage(Text(id++), 0.1f, priority);
    EXPECT_EQ(ReadAll(), c.order);
    Run(0.2);
  }
}

TEST_F(VoicesTest, AnswersDontWaitBehindReports) {
  for (const int id : {1, 2}) banner->ShowMessage(Text(id), 0.1f, 0);
  // The answer takes the place of message 1, which is already visible. Message 1 then returns
  // ahead of 2, so an interruption doesn't cost it its turn.
  banner->ShowMessage(Text(3), 0.1f, NpcMessageController::kAnswer);
  banner->ShowMessage(Text(4), 0.1f, 0);
  EXPECT_EQ(ReadAll(), "3 1 2 4 ");
}

TEST_F(VoicesTest, MessagesThatAreOverDontComeAgain) {
  for (const int id : {1, 2, 3}) banner->ShowMessage(Text(id), 0.1f, 0);
  banner->Withdraw(Text(2));
  banner->ShowMessage(Text(4), 0.1f, NpcMessageController::kAnswer);
  Run(0.1);
  ASSERT_EQ(Shown(), 4);
  // Message 4 has been visible for the 0.1 seconds it asked for, so hiding the banner finishes it.
  // Message 1 was interrupted early and comes back.
  banner->SetWaiting(true);
  EXPECT_EQ(Shown(), 0);
  banner->SetWaiting(false);
  EXPECT_EQ(ReadAll(), "1 3 ");
}

TEST_F(VoicesTest, MessagesBehindABoxKeepTheirTime) {
  manager.ShowMessageBox(battle::MessageBoxConfiguration(), {});
  banner->ShowMessage(Text(1), -1, 0);
  Run(12);
  engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
  Run(3);
  EXPECT_EQ(Shown(), 1);
  EXPECT_TRUE(banner->Object().IsActiveInHierarchy());
  Run(4);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(VoicesTest, AnAnswerStaysWhenThePlayerAsksAgain) {
  const auto ask = [&] { banner->ShowMessage(Text(1), -1, NpcMessageController::kAnswer); };
  ask();
  Run(4.35);  // it begins to disappear
  ask();
  // Without a restart by the second request the text would be gone by now, 7.85 seconds after the
  // first. The alpha of 1 shows that the fade was undone as well.
  Run(3.5);
  EXPECT_EQ(Shown(), 1);
  EXPECT_EQ(banner->Object().FindBelow<engine::CanvasGroup>()->Alpha(), 1);
  Run(1);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(VoicesTest, MessagesGoAfterTheirTime) {
  banner->ShowMessage(Text(1), -1, 0);
  banner->ShowMessage(Text(1), -1, 0);
  Run(4.1);
  EXPECT_EQ(Shown(), 1);
  Run(0.6);
  EXPECT_EQ(Shown(), 0) << "an equal message isn't shown again";

  // A message behind a modal box waits until the box is closed.
  banner->ShowMessage(Text(2), 1, 0);
  // Message 2 is visible for 0.3 seconds before the box and 0.6 after it, 0.9 of its 1 second. The
  // 5 seconds behind the box don't count.
  Run(0.3);
  MessageBox& box = manager.ShowMessageBox(battle::MessageBoxConfiguration(), {}, false, {}, false, {});
  Run(5);
  box.ConfirmButton().Click();
  Run(0.6);
  EXPECT_EQ(Shown(), 2);
  Run(1.5);
  EXPECT_EQ(Shown(), 0);

  banner->ShowMessage(Text(3), 9, 0);
  banner->ShowMessage(Text(4), 9, 0);
  // Must remove the waiting message 4 along with the visible 3, or 4 would move up and be shown.
  // Afterwards the same text is accepted as new.
  events.Publish(core::CleanMessagesFromNpc());
  Run(0.1);
  EXPECT_EQ(Shown(), 0);
  banner->ShowMessage(Text(4), 9, 0);
  EXPECT_EQ(Shown(), 4);
  banner->Shutdown();
  EXPECT_EQ(Shown(), 0);
}

TEST_F(VoicesTest, MessagesThatHadToWaitAreStillRead) {
  banner->ShowMessage(Text(1), 1, 0);
  Run(0.5);
  banner->SetWaiting(true);
  banner->ShowMessage(Text(1), 1, 0);
  banner->ShowMessage(Text(2), 0.1f, 0);
  Run(5);
  EXPECT_EQ(Shown(), 0);
  banner->SetWaiting(false);
  EXPECT_EQ(ReadAll(), "1 2 ");
}

TEST_F(VoicesTest, StrangersAreNotHeard) {
  engine::LogCapture log;
  meta::MessageFromNpcEventArgs words = Words(1);
  words.SenderId = core::UniqueId::New();
  events.Publish(words);
  events.Update();
  banner->ShowMessage(words.SenderId, Text(2), 1, 0);
  EXPECT_EQ(Shown(), 0);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "whose message is dropped"), 2) << log.Text();
  // An empty sender id isn't looked up like an unknown one: the message is shown and no error is
  // expected.
  banner->ShowMessage(core::UniqueId::Empty, Text(2), 1, 0);
  EXPECT_EQ(Shown(), 2);
}

TEST_F(VoicesTest, PopupsAreRepeatedOnlyWhenAskedTo) {
  const auto show = [&](int id, bool check) {
    const float duration = popups->ShowMessage(Text(id), 0.1f, check);
    const std::string read = ReadAll();
    Run(0.1);
    return std::to_string(duration > 0) + " " + read;
  };
  // The check compares with the last popup shown with the check. That stays 1 while 1 and 2 are
  // shown without it, so a checked 1 is refused; a checked 2 replaces it, and then 1 may come
  // again.
  EXPECT_EQ(show(1, true), "1 1 ");
  EXPECT_EQ(show(1, true), "0 ");
  EXPECT_EQ(show(1, false), "1 1 ");
  EXPECT_EQ(show(2, false), "1 2 ");
  EXPECT_EQ(show(1, true), "0 ") << "popups shown without the check don't count";
  EXPECT_EQ(show(2, true), "1 2 ");
  EXPECT_EQ(show(1, true), "1 1 ");
}

TEST_F(VoicesTest, TheServersNotificationsAreToldOnce) {
  const auto make = [](int64_t id, bool isPinned) {
    auto data = std::make_shared<meta::BattleSessionNotification>();
    data->Text = {"Nowhere", id};
    data->IsPinned = isPinned;
    return std::vector{meta::Notification::Create(data, false)};
  };
  banner->ListenAhead();
  popups->InitializeFrom(make(1, false));
  EXPECT_EQ(Shown(), 0) << "messages wait until the player is ready";
  banner->InitializeFrom();
  // The second initialization must not tell its notification, so 2 is missing from what is read
  // next.
  popups->InitializeFrom(make(2, false));
  EXPECT_EQ(ReadAll(), "1 ");
  events.Publish(meta::NewNotificationsEventArgs(make(3, true)));
  Run(600);
  EXPECT_EQ(Shown(), 3) << "a pinned message stays until the player closes it";
  banner->Object().FindBelow<NpcMessageView>()->Close();
  Run(0.4);
  EXPECT_EQ(Shown(), 0);
  popups->Shutdown();
  events.Publish(meta::NewNotificationsEventArgs(make(4, false)));
  Run(0.1);
  EXPECT_EQ(Shown(), 0);
}

TEST_F(VoicesTest, OnlySomePlacesHaveActionsOnItems) {
  EXPECT_TRUE(services->TryGet<NpcMessageController>());
  EXPECT_FALSE(services->TryGet<ItemActionListController>());
}

TEST_F(VoicesTest, StripsShowTextsOfBothKinds) {
  auto& strip = Show<PopupMessageController>("UI/PopupMessage");
  strip.InitializeFrom(engine::LocalizedString("UI_Main", "CONFIRM"), 3, meta::PopupNotificationColor::Warning, 1);
  EXPECT_EQ(strip.Text(), "OK");
  const engine::Color warning = strip.Object().FindBelow<engine::Label>()->GetColor();
  strip.InitializeFrom(std::string("Plain"), 3, meta::PopupNotificationColor::Neutral, 0);
  Run(0.1);
  EXPECT_EQ(strip.Text(), "Plain");
  EXPECT_NE(strip.Object().FindBelow<engine::Label>()->GetColor(), warning);
}

}  // namespace ui
