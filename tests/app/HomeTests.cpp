/*
 * Checks life in the shelter with an offline account: the character's clothes and weapons, screens
 * and keys, the merchant's hours, letters and notes, and linked logins. Many tests start with
 * ComeHome, while others stop right after the login, so that letters arrive or hours pass before
 * the shelter is entered. They then publish events, open modules or change the account's items,
 * let frames pass, and read the scene, the worlds or the log. The log also shows progress, so it
 * is cleared before a stage that is repeated.
 */
#include <algorithm>

#include "GameEntryFixture.h"
#include "app/client/ClientShelterState.h"
#include "app/client/LoginManager.h"
#include "battle/client/home/MatchmakingEvents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/events/EventManager.h"
#include "core/prefs/AccountPreferences.h"
#include "core/time/DateTimeUtils.h"
#include "engine/device/NullDevice.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Transforms.h"
#include "engine/input/Devices.h"
#include "engine/math/Vector.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Label.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/LoginEvents.h"
#include "meta/mailbox/MailboxManagerUtils.h"
#include "meta/shelter/ShelterNotifications.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "ui/globalmap/GlobalMapEvents.h"
#include "ui/globalmap/GlobalMapFakeController.h"
#include "ui/mailbox/MailboxController.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/market/SellMarketController.h"
#include "ui/notifications/HudNotificationsController.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/screens/UiEvents.h"
#include "ui/shelter/ModulesUiController.h"
#include "ui/shelter/ShelterEvents.h"

namespace app {

using items::EquipmentSlotType;

// ComeHome or LogIn has to come first, as the other helpers need a running client. SendLetter also
// needs the player to be logged in, because it addresses the letter by account id.
class HomeTest : public GameEntryTest {
 protected:
  // The settings are handed to the start, so they are in force before the login. A failed
  // assertion leaves this function but not the test that called it.
  void ComeHome(const Settings& settings = {}) {
    Start({"--client"}, "Scenes/Logo.scene", settings);
    ASSERT_TRUE(StepUntilHome()) << log.Text();
  }
  // The player has new letters, and isn't at home yet.
  net::OfflineMetaServer& LogIn(int lettersCount) {
    // The wait below clicks nothing, so the terms are accepted in advance.
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    Start({"--client"});
    // An expectation is used because ASSERT_TRUE can't stand in a function that returns a value.
    EXPECT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
    auto& metaServer = entry->RootScope().Get<net::OfflineMetaServer>();
    for (int i = 0; i < lettersCount; ++i) SendLetter(metaServer);
    return metaServer;
  }
  void SendLetter(net::OfflineMetaServer& metaServer) const {
    // One text object serves for both texts of the letter, as no test here reads its words.
    const auto text = std::make_shared<items::StringRewardText>();
    metaServer.SendLetter(Client().AccountId(), {{}, items::MailboxUtils::CreateEternalLetter(text, text)});
  }
  // Frames last 0.05 seconds, so 20 of them make one second.
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) host.Step(0.05);
  }
  // Each hour is one long step and then a second of short frames, in which the world can react to
  // the new time. Hours are passed one by one, so that something due in between isn't jumped over
  // in a single step.
  void PassHours(int hours) {
    for (int i = 0; i < hours; ++i) {
      host.Step(3600);
      Wait(20);
    }
  }
  // The merchant's character; no entity while the merchant is away.
  engine::Entity Merchant() const {
    const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(Client().World());
    engine::Entity merchant;
    // Player 0 is the user's own character, so another player with an entity is taken for the
    // merchant. Callers ask again each time, since she comes and goes.
    session.TraversePlayers([&](const battle::BattleSession::Player& player) {
      if (player.Entity && player.Entity != session.GetPlayerEntity(0)) merchant = player.Entity;
    });
    return merchant;
  }
};

TEST_F(HomeTest, FigureWearsThePlayersNewHelmet) {
  ComeHome();
  engine::World& world = Client().World();
  const engine::Entity character = battle::BattleSessionAccessPoint::Find(world)->GetPlayerEntity(0);
  const auto* clothes = battle::FindCompanion(world, character)->Find<battle::EquipmentVisualController>();
  const auto helmet = [&] { return clothes->GetAttachedVisualFromSlot(EquipmentSlotType::Helmet); };
  // Without a bare head at the start, the wait at the end would prove nothing.
  ASSERT_FALSE(helmet());

  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  // The helmet is changed while a module is open; the figure has to show it once the module is
  // closed.
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Mailbox});
  Wait(20);
  items::Equipment& equipment = *Client().Account().GetEquipment();
  items::IItemsContainer& stash = *Client().Account().GetInventory();
  const int32_t slot = equipment.GetSlotTypeIndex(EquipmentSlotType::Helmet);
  items::Item* inStash = nullptr;
  // The loop doesn't stop at the first match, so the last item that fits the slot is taken.
  for (items::Item& item : stash.GetItems(true))
    if (equipment.CanEquipItem(item, slot)) inStash = &item;
  ASSERT_TRUE(inStash);
  // The item is removed through its own parent, which needn't be the stash itself. The returned
  // pointer holds it while it lies in no container.
  const items::ItemPtr taken = inStash->Parent()->Container()->RemoveItem(inStash->Id());
  ASSERT_TRUE(equipment.EquipItem(*taken, slot));
  // The test changes the equipment directly, without a screen, so it announces the change itself.
  Client().EventManager().Publish(items::ContainerChangedEventArgs(equipment.Id()));
  Wait(20);
  modules.CloseShelterModule();
  EXPECT_TRUE(StepUntil(helmet)) << log.Text();
}

TEST_F(HomeTest, TheCharacterPutsWeaponsAway) {
  ComeHome();
  items::Equipment& equipment = *Client().Account().GetEquipment();
  const items::Item* weapon = equipment.GetItemFromSlot(EquipmentSlotType::Handgun);
  ASSERT_TRUE(weapon);
  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Mailbox});
  Wait(20);
  // Only messages written after this point count, so the check at the end concerns the removed
  // weapon and not the start of the game.
  log.Clear();
  ASSERT_TRUE(equipment.RemoveItem(*weapon));
  Client().EventManager().Publish(items::ContainerChangedEventArgs(equipment.Id()));
  Wait(20);
  modules.CloseShelterModule();
  // Two seconds give the character time to react to the empty slot before the log is read.
  Wait(40);
  EXPECT_FALSE(HasLogged("Unhandled operation")) << log.Text();
}

TEST_F(HomeTest, EscapeClosesTheScreenInFrontOnly) {
  ComeHome();
  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Mailbox});
  Wait(20);
  auto& reward = *engine::FindInScenes<ui::LevelUpAndQuestCompletedController>(engine::Search::All);
  // In the first round the reward screen lies in front, so Escape must leave the module open. In
  // the second it is hidden, and the same key closes the module. The tab bar's expected state
  // therefore equals isCovered both times.
  for (const bool isCovered : {true, false}) {
    reward.SetVisible(isCovered);
    Wait(20);
    Press("<Keyboard>/escape");
    EXPECT_EQ(modules.IsTabBarVisible(), isCovered);
  }
  modules.EnterShelterModule({.TabName = meta::ShelterTabId::Market});
  Wait(40);
  EXPECT_TRUE(modules.IsTabBarVisible());
  Press("<Keyboard>/escape");
  EXPECT_FALSE(modules.IsTabBarVisible()) << "the market closes with the same key";
}

TEST_F(HomeTest, TheMarketTellsThatNobodyBuysOffline) {
  ComeHome();
  engine::FindInScenes<ui::ModulesUiController>(engine::Search::All)
      ->EnterShelterModule({.TabName = meta::ShelterTabId::Market});
  Wait(40);
  auto& selling = *engine::FindInScenes<ui::SellMarketController>(engine::Search::All);
  // The selling screen is shown directly, without a press on its tab.
  selling.SetVisible(true);
  Wait(20);
  // Hidden labels are left out, so the text must really be on the screen.
  const auto labels = selling.Object().FindAllBelow<engine::Label>(engine::Search::Active);
  EXPECT_TRUE(std::ranges::any_of(
      labels, [](const auto* label) { return label->Text().find("nobody buys") != std::string::npos; }));
}

TEST_F(HomeTest, KeysOpenInventoryAndQuestsWhileNothingElseIsOpen) {
  ComeHome();
  std::vector<meta::ShelterTabId> opened;
  // Records which modules are asked for, not which are visible. The listener refers to a local
  // vector and is removed before that goes out of scope.
  Client().EventManager().Subscribe<ui::EnterShelterModuleEventArgs>(
      [&](const auto& e) { opened.push_back(e.TabData.TabName); }, this);
  Client().EventManager().Publish(ui::GlobalMapOpenedEventArgs());
  ASSERT_TRUE(StepUntil([] { return engine::FindInScenes<ui::GlobalMapFakeController>(); }));
  Wait(20);
  // The map is open at first, so "i" does nothing and Escape closes the map. Then "o" opens the
  // orders, the next "i" is ignored because they are open, Escape closes them, and the last "i"
  // opens the inventory. That leaves two requests: Orders, then Inventory.
  for (const char* key :
       {"<Keyboard>/i", "<Keyboard>/escape", "<Keyboard>/o", "<Keyboard>/i", "<Keyboard>/escape", "<Keyboard>/i"}) {
    Press(key);
    Wait(20);
  }
  Client().EventManager().UnsubscribeByKey(this);
  EXPECT_EQ(opened, (std::vector{meta::ShelterTabId::Orders, meta::ShelterTabId::Inventory}));
}

TEST_F(HomeTest, ScreensOpenAgainAfterACancelledSearch) {
  ComeHome();
  const auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  core::EventManager& events = Client().EventManager();
  // Asks for the mailbox by event and tells half a second later whether it has opened. The same
  // request is made during the search and after it, so only the search can explain the difference.
  const auto openLetters = [&] {
    events.Publish(ui::EnterShelterModuleEventArgs({.TabName = meta::ShelterTabId::Mailbox}));
    Wait(10);
    return modules.IsTabBarVisible();
  };
  // From here until the cancellation a search for a battle is running, and requests for modules
  // must be refused.
  events.Publish(battle::ToBattleButtonClickedEventArgs("Yard"));
  EXPECT_FALSE(openLetters());
  events.Publish(battle::CancelToBattleButtonClickedEventArgs());
  Wait(10);
  EXPECT_TRUE(openLetters());
}

TEST_F(HomeTest, TheScreenStaysAwakeForGamepads) {
  ComeHome();
  const auto& device = dynamic_cast<const engine::NullDevice&>(engine::IDevice::Current());
  // The stick's value is sent once per round and then 40 seconds pass. A resting stick must let
  // the device sleep, while one that is held must keep it awake without any new movement.
  for (const float pushed : {0.0f, 1.0f}) {
    engine::InputDevices::Current().Find("<Gamepad>/leftStick")->Send({0, pushed});
    for (int seconds = 0; seconds < 40; ++seconds) host.Step(1);
    EXPECT_EQ(device.IsSleepAllowed(), pushed == 0);
  }
}

TEST_F(HomeTest, TheMerchantLeavesWhenHerShopCloses) {
  ComeHome();
  ASSERT_TRUE(StepUntil([&] { return Merchant(); })) << log.Text();
  // Looks the merchant up on each call, so it may be used only while she has an entity.
  const auto place = [&] { return PoseOf(Client().World(), Merchant()).position; };
  // Her place is remembered after two seconds, when she has had time to settle at the table.
  Wait(40);
  const engine::Vec3 table = place();
  // After 21 hours she must still be at the table, and one hour later she must leave, so the shop
  // closes within the 22nd hour.
  PassHours(21);
  EXPECT_LT(Distance(place(), table), 0.1f) << "the shop is still open";
  PassHours(1);
  const engine::Vec3 behindTheCurtain = {4.4f, 0, -4.4f};
  // She has to walk there, so the test waits for her to come within 0.2 units of the spot.
  EXPECT_TRUE(StepUntil([&] { return Distance(place(), behindTheCurtain) < 0.2f; })) << place().x << log.Text();
}

TEST_F(HomeTest, TheMerchantComesWhenHerShopOpens) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  Start({"--client"});
  ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  // The hours pass after the login but before the shelter is entered, so the player arrives when
  // the shop has already closed.
  PassHours(22);
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  // Five seconds are enough for her to turn up if she were coming, which gives her absence a
  // meaning.
  Wait(100);
  EXPECT_FALSE(Merchant()) << "the shop is closed";
  // With the 22 hours from before this makes 24, so the next day's opening is reached.
  PassHours(2);
  EXPECT_TRUE(StepUntil([&] { return Merchant(); })) << log.Text();
}

TEST_F(HomeTest, ScreensPauseTheWorldOrHideTheCharacter) {
  ComeHome();
  Wait(20);
  const engine::Entity character = battle::BattleSessionAccessPoint::Find(Client().World())->GetPlayerEntity(0);
  const engine::SceneObject& figure = *battle::FindCompanion(Client().World(), character);
  // Counts the renderers that are really drawn: the component must be enabled, and its object
  // active along with its parents.
  const auto countVisible = [&] {
    return std::ranges::count_if(figure.FindAllBelow<engine::Renderer>(), [](const engine::Renderer* renderer) {
      return renderer->IsEnabled() && renderer->Object().IsActiveInHierarchy();
    });
  };
  const auto areRunning = [] {  // for the client's world, and for the shelter's own
    // There is one entry per world, so a comparison with a vector of two also proves that exactly
    // two worlds exist.
    std::vector<bool> result;
    for (engine::World* world : engine::Worlds::All()) result.push_back(world->Simulation().IsEnabled());
    return result;
  };
  const auto visible = countVisible();
  EXPECT_GT(visible, 1) << "the character wears clothes";
  auto& modules = *engine::FindInScenes<ui::ModulesUiController>(engine::Search::All);
  // The inventory pauses both worlds and leaves the character visible. The building screen does
  // the opposite: the worlds run on and no renderer of the character is shown. After each screen
  // both must be as they were, or the second round would start from a wrong state.
  for (const meta::ShelterTabId tab : {meta::ShelterTabId::Inventory, meta::ShelterTabId::Build}) {
    const bool showsModules = tab == meta::ShelterTabId::Build;
    modules.EnterShelterModule({.TabName = tab});
    Wait(20);
    EXPECT_EQ(areRunning(), std::vector<bool>(2, showsModules));
    EXPECT_EQ(countVisible(), showsModules ? 0 : visible);
    modules.CloseShelterModule();
    Wait(20);
    EXPECT_EQ(countVisible(), visible);
    EXPECT_EQ(areRunning(), std::vector<bool>(2, true));
  }
}

// The second player finds the scene already loaded.
TEST_F(HomeTest, TwoPlayersOfOneProcessAreBothAtHome) {
  core::AccountPreferences::Shared().AcceptTermsAndPolicy();
  Start({"--client", "--num_clients", "2"});
  // Both logins must be complete before either client changes its state, so the messages are
  // counted instead of merely looked for.
  ASSERT_TRUE(StepUntil([this] { return log.Count(engine::LogLevel::Info, "is logged in") == 2; })) << log.Text();
  for (const auto& loop : entry->GameLoops()) {
    auto& client = dynamic_cast<ClientGameLoop&>(*loop);
    // The state is set directly, past the lobby, and no frame passes between the two clients, so
    // both enter the shelter at the same time.
    client.SetState(std::make_unique<ClientShelterState>(client));
  }
  EXPECT_TRUE(StepUntil([this] { return log.Count(engine::LogLevel::Info, "is at home") == 2; })) << log.Text();
}

TEST_F(HomeTest, NotificationsOpenTheirLetter) {
  // The letters are sent before the player comes home, so the mailbox has them from the start.
  net::OfflineMetaServer& metaServer = LogIn(3);
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  const auto notification = std::make_shared<meta::MailboxNotification>();
  const auto& mailbox = engine::FindInScenes<ui::MailboxController>(engine::Search::All)->View();
  std::vector<core::UniqueId> letters;
  for (const items::Letter& letter : metaServer.GetAccountContext(Client().AccountId())->Mailbox())
    letters.push_back(letter.Id);
  // The account may hold letters of its own, so at least three are asked for. The one at index 1
  // then has a neighbour on either side.
  ASSERT_GE(letters.size(), 3u);
  // Opening simply the first or the last letter would fail here.
  notification->LetterId = letters[1];
  Client().EventManager().Publish(ui::NotificationClickedEvent(notification));
  Wait(20);
  // Exactly one letter may be open, so the others are checked for being closed too.
  for (const core::UniqueId& id : letters) EXPECT_EQ(mailbox.FindLetterView(id)->IsOpened(), id == letters[1]);
}

// The notes in the shelter. Of several letters, there is one note.
TEST_F(HomeTest, NewsAreToldOnce) {
  net::OfflineMetaServer& metaServer = LogIn(2);
  const auto building = std::make_shared<meta::BuildShelterModuleNotification>();
  // Ten minutes are far more than the 40 seconds that listen() watches, so the module can't be
  // finished in the meantime and nothing may be told about it.
  building->DeliveryTimeUtc = core::DateTimeUtils::UtcNow() + engine::Duration::FromMinutes(10);
  metaServer.GetAccountContext(Client().AccountId())->AddNotification(meta::Notification::Create(building, false));

  // The text of the note on show, or an empty string while there is no feed or no active label in
  // it.
  const auto note = []() -> std::string {
    const auto* feed = engine::FindInScenes<ui::HudNotificationsController>();
    const auto* label = feed ? feed->Object().FindBelow<engine::Label>(engine::Search::Active) : nullptr;
    return label ? label->Text() : "";
  };
  // Watches the notes for 800 frames, which is 40 seconds, and lists their texts in order. A text
  // is added when it differs from the last one in the list, so a note that stays on for many
  // frames is listed once.
  const auto listen = [&] {
    std::vector<std::string> told;
    for (int i = 0; i < 800; ++i) {
      Wait(1);
      if (const std::string now = note(); !now.empty() && (told.empty() || told.back() != now)) told.push_back(now);
    }
    return told;
  };
  const std::string letters = "Something waits in your letters";
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(listen(), std::vector{letters}) << "the module is still being built";

  log.Clear();
  // A fresh state brings the player home again without a new login, so what has been told must be
  // remembered outside the state.
  Client().SetState(std::make_unique<ClientShelterState>(Client()));
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_EQ(listen(), std::vector<std::string>()) << "the player has come back and knows everything";

  // A letter that arrives later is news again, even though its note has the same words as the
  // first.
  SendLetter(metaServer);
  ASSERT_TRUE(StepUntil([&] { return note() == letters; }));
  // The note is a button as well, and a click on it has to lead to the mailbox.
  engine::FindInScenes<ui::HudNotificationsController>()
      ->Object()
      .FindBelow<ui::ButtonController>(engine::Search::Active)
      ->Click();
  Wait(20);
  EXPECT_TRUE(engine::FindInScenes<ui::MailboxController>());
}

TEST_F(HomeTest, LinkedPlayersFindTheirAccountAgain) {
  // With this setting the offline Facebook login behaves as if the player had cancelled it, so the
  // first attempt below fails.
  ComeHome({{"offline.facebook_manager.user_cancel_login", "true"}});
  const core::UniqueId accountId = Client().AccountId();
  using enum core::ExternalLoginProvider;
  meta::ConnectExternalLoginProviderClickedEventArgs clicked;
  clicked.ExternalLoginProvider = Facebook;
  // The link has to be in two places: in the account, and in the preferences, where the next login
  // finds its way. After the cancelled attempt both must still say None.
  const auto isLinked = [&] {
    return Client().Account().ExternalLoginProvider == Facebook &&
           core::AccountPreferences::Shared().GetLoginType() == Facebook;
  };
  Client().EventManager().Publish(clicked);
  EXPECT_TRUE(StepUntil([&] { return HasLogged("Failed to login on Facebook"); })) << log.Text();
  EXPECT_EQ(Client().Account().ExternalLoginProvider, None) << "the login was cancelled";
  EXPECT_EQ(core::AccountPreferences::Shared().GetLoginType(), None) << "the login was cancelled";
  // The setting is changed while the game runs, so the same click now succeeds.
  configuration->ConfigVars().Get("offline.facebook_manager.user_cancel_login")->SetValue("false");
  Client().EventManager().Publish(clicked);
  EXPECT_TRUE(StepUntil(isLinked)) << log.Text();

  // Without this, the messages of the first login could be taken for those of the new one.
  log.Clear();
  Client().CurrentScope().Get<LoginManager>().Relogin();
  ASSERT_TRUE(StepUntilHome()) << log.Text();
  EXPECT_TRUE(HasLogged("Trying to Login with Facebook"));
  // The login through Facebook must lead to the same account, not to a new one.
  EXPECT_EQ(Client().AccountId(), accountId);

  log.Clear();
  Client().CurrentScope().Get<LoginManager>().Relogin();
  ASSERT_TRUE(StepUntil([] { return !Message().empty(); })) << log.Text();
  // This time the player cancels the question that appears during the login. The game must recover
  // from that and still bring the player home.
  engine::FindInScenes<ui::MessageBox>()->CancelButton().Click();
  EXPECT_TRUE(StepUntilHome()) << "the lobby asks again\n" << log.Text();
}

}  // namespace app
