/*
 * Brings a client with its own server into raids and checks how the screens behave there, from
 * allocations, mouse and touch to loot views and what remains afterwards. Input comes from
 * simulated devices on host, from buttons clicked in code or from operations given to the client's
 * item processor. Time passes only through steps, so a test either waits for a condition or takes
 * a fixed number of them, such as 100 steps of 0.05 s for five seconds. Bots are switched off in
 * each test.
 */
#include <vector>

#include "GameEntryFixture.h"
#include "RaidScreens.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "engine/entity/Transforms.h"
#include "engine/input/Cursor.h"
#include "engine/testing/Allocations.h"
#include "engine/ui/PointerEvents.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/hud/CharacterTabsController.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InGameMenuController.h"
#include "ui/hud/InteractionProgressButtonController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/screens/UiManager.h"
#include "ui/shelter/ShelterHudView.h"

namespace app {

class RaidScreenTest : public GameEntryTest {
 protected:
  // Goes from the shelter to the Depot by pressing the buttons.
  bool EnterRaid() {
    // Clicks the buttons of that name below the screen directly, without a pointer, so it doesn't
    // matter what covers them.
    const auto click = [](const engine::Component& screen, std::string_view name) {
      for (const ui::ButtonController* button : screen.Object().FindAllBelow<ui::ButtonController>())
        if (button->Object().Name() == name) button->Click();
    };
    if (!StepUntil([] { return engine::FindInScenes<ui::ShelterHudView>(); })) return false;
    click(*engine::FindInScenes<ui::ShelterHudView>(), "Play");
    const ui::GlobalMapLocationInformationController* depot = nullptr;
    // Sets depot as a side effect and returns it as the condition: it stays null, and the wait
    // goes on, until the map shows the location.
    const auto findDepot = [&depot] {
      for (const auto* location : engine::FindAllInScenes<ui::GlobalMapLocationInformationController>())
        if (location->GetMapName() == "Depot") depot = location;
      return depot;
    };
    if (!StepUntil(findDepot)) return false;
    depot->Object().FindBelow<ui::ButtonController>()->Click();
    return StepUntil(IsInRaid);
  }
  // In the Depot without guards. True once the player has a character.
  bool BeginRaidAlone() {
    Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
    // The session can be missing at first, and the character can come later than the screen, so
    // both are awaited.
    return StepUntil([this] {
      const auto* session = battle::BattleSessionAccessPoint::Find(Client().World());
      return session && session->GetPlayerEntity(1) && IsInRaid();
    });
  }
};

// Steps the screens without the world, whose allocations would count, too.
TEST_F(RaidScreenTest, TakeNoMemoryWhileNothingHappens) {
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  // Ten seconds let the beginning of the raid settle, with its loading screen and first messages.
  for (int i = 0; i < 200; ++i) host.Step(0.05);
  const RaidScreens screens;
  // Lets the screens do their first work, which may allocate, before the counting begins.
  for (int i = 0; i < 100; ++i) screens.Step();
  const size_t before = engine::AllocationCount();
  for (int i = 0; i < 40; ++i) screens.Step();
  // The limit is exactly zero: one allocation in one of the 40 steps fails the test.
  EXPECT_EQ(engine::AllocationCount() - before, 0u);
}

TEST_F(RaidScreenTest, GiveTheMouseBackWhereverItPoints) {
  host.Devices().SetPresent(engine::InputDevice::Mouse, true);
  host.Devices().SetPresent(engine::InputDevice::Keyboard, true);
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  const auto isLocked = [] { return engine::Cursor::Current().IsLocked(); };
  ASSERT_TRUE(StepUntil(isLocked));
  for (int i = 0; i < 40; ++i) host.Step(0.05);  // the loading screen fades out
  Press("<Keyboard>/i");
  EXPECT_FALSE(isLocked());
  // The mouse moves while the tabs are still open, so closing them puts a button of the HUD under
  // a pointer that is at rest.
  host.Devices().MoveMouse({1785, 818}, {});  // points at the place where the HUD's button for quests will appear
  Press("<Keyboard>/escape");
  // Makes sure that the pointer really is over a part of the screen; otherwise the lock below
  // would prove nothing.
  EXPECT_TRUE(engine::IsPointerOverUi());
  EXPECT_TRUE(isLocked());
}

TEST_F(RaidScreenTest, TakeTheirQuestionsAlong) {
  host.Devices().SetPresent(engine::InputDevice::Keyboard, true);
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  for (int i = 0; i < 100; ++i) host.Step(0.05);  // the loading screen fades out
  Press("<Keyboard>/i");
  items::Item& item = *Client().Account().GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::Handgun);
  // Both dialogs are hidden at this point, so the search has to include inactive objects.
  auto& split = *engine::FindInScenes<ui::SplitItemController>(engine::Search::All);
  split.InitializeFrom(item, 5, {}, {}, false);
  auto& purchase = *engine::FindInScenes<ui::ItemMessageBoxController>(engine::Search::All);
  int cancelled = 0;
  purchase.InitializeFrom(ui::ItemMessageBoxController::Purpose::Buy, item, 5, "", {}, [&] { ++cancelled; });
  purchase.SetVisible(true);
  // The key that opened the tabs now closes them, and the two open questions have to go with them.
  Press("<Keyboard>/i");
  EXPECT_FALSE(split.IsVisible() || purchase.IsVisible());
  // The callback has to run exactly once: with 0 the caller would wait on, with 2 it would be
  // answered twice.
  EXPECT_EQ(cancelled, 1) << "the merchant's list waits for an answer";
}

TEST_F(RaidScreenTest, LetAFingerStopARepair) {
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  engine::World& world = Server()->World();
  engine::Entity character;
  ASSERT_TRUE(StepUntil([&] {
    // With bots switched off the player is the only one visited. Until the character exists, the
    // entity has no body parts and the wait goes on.
    battle::BattleSessionAccessPoint::Find(world)->TraversePlayers(
        [&](const battle::BattleSession::Player& player) { character = player.Entity; });
    return world.Has<battle::BodyPartsList>(character);
  })) << log.Text();
  // Lowers the health on the server, so that there is something to repair when the key is pressed.
  for (battle::BodyPart& part : *world.Get<battle::BodyPartsList>(character)) part.State.SetHealth(5, 100);
  for (int i = 0; i < 100; ++i) host.Step(0.05);  // the loading screen fades out
  // Press and release get a step each, so that the game sees them as two changes.
  for (const bool isDown : {true, false}) {
    host.Key("<Keyboard>/y", isDown);
    host.Step(0.05);
  }
  const engine::SceneObject* cross = nullptr;
  // The cross may exist before it is shown, so only one that is active in the hierarchy counts.
  ASSERT_TRUE(StepUntil([&] {
    for (const auto* progress : engine::FindAllInScenes<ui::InteractionProgressButtonController>())
      if (const engine::SceneObject* found = progress->Object().FindChild("Cancel"))
        if (found->IsActiveInHierarchy()) cross = found;
    return cross;
  })) << log.Text();
  const engine::Vec3 place = cross->GetTransform().Position();
  host.Touch(0).Down(place.x, place.y);
  // Holds the finger down for half a second, like a real tap, instead of lifting it within the
  // same step.
  for (int i = 0; i < 10; ++i) host.Step(0.05);
  host.Touch(0).Up();
  EXPECT_TRUE(HasLogged("Request cancel operation")) << log.Text();
  // The touch has to cancel the repair only and must not open the menu as well.
  EXPECT_FALSE(engine::FindInScenes<ui::InGameMenuController>(engine::Search::All)->IsVisible());
}

TEST_F(RaidScreenTest, LetFingersFireTurnAndTakeAnotherWeapon) {
  Start({"--client_server"}, "Scenes/Depot.scene",
        {{"ai.spawn_enabled", "false"}, {"input.force_touch_scheme", "true"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  for (int i = 0; i < 100; ++i) host.Step(0.05);  // the loading screen fades out
  const auto placeOf = [](std::string_view name) {
    return engine::FindInScenes<ui::InGameHudController>()->Object().FindChild(name)->GetTransform().Position();
  };
  const battle::GameplayActions& actions = Client().CurrentScope().Get<battle::InputManager>().InputActions().Gameplay;

  const engine::Vec3 fire = placeOf("RightFire");
  host.Touch(0).Down(fire.x, fire.y);
  host.Step(0.05);
  // The same finger moves 20 to the right without being lifted, so Fire1 has to stay pressed while
  // Look gets a positive x.
  host.Touch(0).Move(fire.x + 20, fire.y);
  host.Step(0.05);
  EXPECT_TRUE(battle::GetButton(actions.Fire1));
  EXPECT_GT(actions.Look.Vector().x, 0);
  host.Touch(0).Up();
  // The release needs a step of its own, or the next touch of finger 0 could be taken for the same
  // one.
  host.Step(0.05);

  const engine::Vec3 handgun = placeOf("Handgun");
  host.Touch(0).Down(handgun.x, handgun.y);
  host.Step(0.05);
  // Read while the finger is still down, since the button counts as pressed only that long.
  EXPECT_TRUE(battle::GetButton(actions.EquipSlot3));
  host.Touch(0).Up();
}

// The player looks into one bag while an answer is on its way: the exchange of another bag is done again.
TEST_F(RaidScreenTest, ShowTheBagThatIsDroppedWhileAnotherIsOpen) {
  ASSERT_TRUE(BeginRaidAlone()) << log.Text();
  const battle::BattleSession& server = *battle::BattleSessionAccessPoint::Find(Server()->World());
  engine::World& world = Client().World();
  const battle::BattleSession& client = *battle::BattleSessionAccessPoint::Find(world);
  // Both bags come from the same template, so only their ids tell them apart.
  const core::UniqueId backpack = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000009");
  const engine::Vec3 place = PoseOf(Server()->World(), server.GetPlayerEntity(1)).position;
  std::vector<core::UniqueId> bags;
  for (const float side : {-0.5f, 0.5f}) {
    bags.push_back(server.ItemsManager().Create(backpack)->Id());
    Server()->World().Create(
        battle::DroppedItemSpawnRequest{.ItemId = bags.back(), .Position = place + engine::Vec3{side, 0.1f, 0}});
    // The client's own entity of the bag is needed below, and it appears only after the server's
    // message.
    ASSERT_TRUE(StepUntil([&] { return client.SceneObjectManager().FindItemEntity(bags.back()); })) << log.Text();
  }
  // Starts the search as the player would, by an interaction on the client's entity of the first
  // bag.
  world.Add(
      client.SceneObjectManager().FindItemEntity(bags[0]),
      battle::Interaction{
          .CharacterEntity = client.GetPlayerEntity(1), .PlayerId = 1, .Action = battle::InteractionAction::kInspect});
  const auto countViews = [&] { return log.Count(engine::LogLevel::Info, "Show container looting view"); };
  ASSERT_TRUE(StepUntil([&] { return countViews() == 1; })) << log.Text();
  const items::Equipment& worn = *client.GetPlayerEquipment(1);
  const core::UniqueId old = worn.GetItemFromSlot(items::EquipmentSlotType::Backpack)->Id();
  for (int i = 0; i < 100; ++i) host.Step(0.05);  // the first bag has been searched
  // The client swaps the worn backpack for the second bag while the first one is open; the old
  // backpack then lies on the ground.
  EXPECT_TRUE(
      client.ItemsOperationProcessor().Execute(std::make_shared<items::SwapItemsOperation>(bags[1], old, true)));
  for (int i = 0; i < 20; ++i) host.Step(0.05);
  EXPECT_TRUE(worn.ContainsItem(bags[1])) << log.Text();
  // Once for the first bag and once for the dropped one. Repeating the exchange must not add a
  // third view.
  EXPECT_EQ(countViews(), 2);
}

// The player reaches for a thing that somebody else has just taken, and looks into a bag at once: the server's refusal
// also drops the search.
TEST_F(RaidScreenTest, SearchAgainAfterARefusal) {
  ASSERT_TRUE(BeginRaidAlone()) << log.Text();
  const battle::BattleSession& server = *battle::BattleSessionAccessPoint::Find(Server()->World());
  const battle::BattleSession& client = *battle::BattleSessionAccessPoint::Find(Client().World());
  std::vector<items::Item*> things;
  for (const char* templateId : {"17e00000-0000-4000-8000-000000000009", "17e00000-0000-4000-8000-000000000003"}) {
    const core::UniqueId id = server.ItemsManager().Create(*core::UniqueId::Parse(templateId))->Id();
    Server()->World().Create(battle::DroppedItemSpawnRequest{
        .ItemId = id, .Position = PoseOf(Server()->World(), server.GetPlayerEntity(1)).position});
    ASSERT_TRUE(StepUntil([&] { return client.SceneObjectManager().FindItemEntity(id); })) << log.Text();
    // Keeps the client's items, not the server's, so things[1] can still be used after the server
    // has erased its own.
    things.push_back(client.ItemsManager().Find(id));
  }
  server.ItemsManager().Erase(things[1]->Id());
  const items::Item& backpack = *client.GetPlayerEquipment(1)->GetItemFromSlot(items::EquipmentSlotType::Backpack);
  // The client still knows the thing and accepts the operation in advance; only the server can
  // refuse it.
  EXPECT_TRUE(client.ItemsOperationProcessor().Execute(
      std::make_shared<items::AddItemOperation>(things[1]->Id(), backpack.Id())));
  // No step lies between the two actions, so the search is already under way when the refusal
  // arrives.
  engine::FindInScenes<ui::CharacterTabsController>()->ShowLootingView(*things[0], true);
  for (int i = 0; i < 100; ++i) host.Step(0.05);
  // Proves that the refusal has really happened, without which the last check would say nothing
  // about it.
  EXPECT_TRUE(HasLogged("reverting pending operations"));
  EXPECT_TRUE(things[0]->Container()->IsInspected()) << log.Text();
}

TEST_F(RaidScreenTest, LeaveNothingBehindWhenTheRaidIsOver) {
  Start({"--client_server"}, "Scenes/Logo.scene",
        {{"battle.game_mode.main_time_phase_duration", "2"}, {"ai.spawn_enabled", "false"}});
  std::vector<size_t> objects;  // numbers of screen objects at the beginning of each raid
  std::vector<int64_t> memory;  // numbers of live allocations
  for (int raid = 0; raid < 5; ++raid) {
    ASSERT_TRUE(StepUntilHome()) << log.Text();
    // The wait for the result below must not be met by the message of the raid before.
    log.Clear();
    ASSERT_TRUE(EnterRaid()) << log.Text();
    // Drops assets that are no longer used, so that the counts hold only what is still kept.
    engine::UnloadUnusedAssets();
    objects.push_back(engine::FindInScenes<ui::UiManager>()->Object().FindAllBelow<engine::Transform>().size());
    memory.push_back(engine::LiveAllocationCount());
    ASSERT_TRUE(StepUntil([&] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
    EXPECT_FALSE(HasLogged("UnsubscribeKeysCount mismatch")) << log.Text();
  }
  // Compares the fifth raid with the third, because the first two may still fill caches that then
  // stay. The number of objects has to match exactly.
  EXPECT_EQ(objects[4], objects[2]);
  // Allows 3 percent either way: with 100000 live allocations in the third raid, the fifth may
  // have 97000 to 103000.
  EXPECT_NEAR(static_cast<double>(memory[4]) / static_cast<double>(memory[2]), 1, 0.03)
      << "loot differs a little between raids";
}

}  // namespace app
