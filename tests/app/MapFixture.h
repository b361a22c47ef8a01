/*
 * Runs a raid on one map with the client and the server in the same process, and gives tests short
 * ways to act on it and to look at it. SetUp starts the scene and steps the host until player 1
 * and the expected bots exist, which the other helpers rely on. State is read from the server's
 * world. Items and look angles are written to both worlds, while position, immortality and
 * interactions are written to the server's only. Screen helpers search the loaded scenes instead.
 * Changes take effect as the host steps, so a test usually acts, then calls Pass or StepUntil,
 * then checks.
 */
#pragma once

#include <cmath>
#include <numbers>

#include "GameEntryFixture.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/spawn/SpawnBotEvents.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/rules/zones/ExitZones.h"
#include "core/events/EventManager.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/ui/Graphics.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/model/IItemsManager.h"
#include "ui/controllers/ButtonController.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/InGameHudController.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/voices/NpcMessageController.h"

namespace app {

using engine::Entity;
using engine::Vec3;

// Starts a map for a single player, with as many bots as in the first raid.
class MapTest : public GameEntryTest {
 protected:
  // The scene name is kept as a pointer, so pass a string literal or other text that outlives the
  // test.
  MapTest(const char* scene, int botsCount) : _scene(scene), _botsCount(botsCount) {}
  // A failed wait is fatal here, so the test's body doesn't run without a player. The bot count
  // must match exactly.
  void SetUp() override {
    Start({"--client_server"}, _scene);
    ASSERT_TRUE(StepUntil([&] {
      // Session() dereferences the result of Find, so this wait has to look for the session itself
      // and accept that there is none yet.
      const auto* session = battle::BattleSessionAccessPoint::Find(World());
      return session && session->GetPlayerEntity(1) && CountBots() == _botsCount;
    })) << log.Text();
  }
  engine::World& World() { return Server()->World(); }
  const battle::BattleSession& Session() { return *battle::BattleSessionAccessPoint::Find(World()); }
  Entity Player() { return Session().GetPlayerEntity(1); }
  float Health() { return World().Get<battle::HealthState>(Player())->Health; }
  // Each body part has its own flag, so all of them must be set.
  void MakePlayerImmortal() {
    for (battle::BodyPart& part : *World().Get<battle::BodyPartsList>(Player())) part.IsImmortal = true;
  }
  // Writes the server's position directly, with no walking in between.
  void Bring(Vec3 place) { World().Get<engine::Position>(Player())->value = place; }
  int CountBots() { return engine::EntityQuery(World().NewQuery().All<battle::CharacterBotOwner>()).Count(); }
  // Whether the player can leave through this exit now.
  bool IsOpen(int32_t exitZoneId) {
    // Two things must agree: the exit's own entity carries the active tag, and the player's list
    // holds an assignment for this exit whose conditions are met. An exit without an assignment
    // counts as closed.
    const Entity exit = Session().SceneObjectManager().FindExitZoneEntity(false, exitZoneId, 1);
    const auto* assignment = battle::PlayerExitZoneAssigment::Find(
        World().Get<engine::DynamicList<battle::PlayerExitZoneAssigment>>(Player()), exit);
    return World().Has<battle::ExitZoneActiveTag>(exit) && assignment && assignment->ConditionsAreMet;
  }
  // Creates an item on both sides, and puts it where `put` says.
  template <class Put>
  items::ItemPtr Give(const char* templateNumber, Put put) {
    // One id serves both worlds, so that client and server mean the same item. The template number
    // needs three digits, such as "003", to complete the last group of the id.
    const core::UniqueId id = core::UniqueId::New();
    for (engine::World* world : {&Client().World(), &World()}) {
      const battle::BattleSession& session = *battle::BattleSessionAccessPoint::Find(*world);
      const items::ItemPtr thing = session.ItemsManager().Create(
          id, *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000" + std::string(templateNumber)));
      EXPECT_TRUE(put(*session.GetPlayerEquipment(1), *thing));
    }
    // Published after both sides hold the item, so that server code listening for changes of the
    // equipment finds it in place.
    Server()->EventManager().Publish(items::ContainerChangedEventArgs(Session().GetPlayerEquipment(1)->Id()));
    // The returned item is the server's, not the client's.
    return Session().ItemsManager().Find(id)->shared_from_this();
  }
  // Puts the item into a container that the player wears.
  items::ItemPtr Give(const char* templateNumber) {
    return Give(templateNumber, [](items::Equipment& equipment, items::Item& thing) {
      // any_of stops at the first worn container that accepts the item, so it's added once. If
      // none accepts it, the result is false and the expectation in the other Give fails.
      return std::ranges::any_of(equipment.GetEquippedItems(), [&](const items::Equipment::EquippedItem& worn) {
        const auto& [slotIndex, item] = worn;
        return item.IsContainer() && item.Container()->AddItem(thing);
      });
    });
  }
  void Wear(const char* templateNumber, items::EquipmentSlotType slot) {
    Give(templateNumber, [&](items::Equipment& equipment, items::Item& thing) {
      return equipment.EquipItem(thing, equipment.GetSlotTypeIndex(slot));
    });
  }
  // Puts the interaction on the object directly, without the look and key press of a real player.
  // The point `from` must differ from the object's position, as the look direction is the
  // normalized difference.
  Entity Use(int32_t objectId, Vec3 from) {
    Bring(from);
    const Entity object = Session().SceneObjectManager().FindActiveObjectOnSceneEntity(objectId);
    World().Add(object, battle::Interaction{.CharacterEntity = Player(),
                                            .PlayerId = 1,
                                            .LookDirection = Normalize(PoseOf(World(), object).position - from),
                                            .Tick = World().Tick()});
    return object;
  }
  // Takes degrees. Previous and current commands get the same angles in both worlds, so no turn is
  // left between them.
  void Look(float yaw, float pitch) {
    for (engine::World* world : {&Client().World(), &World()}) {
      const Entity player = battle::BattleSessionAccessPoint::Find(*world)->GetPlayerEntity(1);
      auto& commands = *world->Get<battle::CharacterCommands>(player);
      commands.CurrentCommands.LookYaw = commands.PrevCommands.LookYaw = yaw;
      commands.CurrentCommands.LookPitch = commands.PrevCommands.LookPitch = pitch;
    }
  }
  // Turns the player's character to a point.
  void LookAt(Vec3 point) {
    // Measured from 1.6 above the character's position, at eye height, and not from its feet.
    const Vec3 way = point - (PoseOf(World(), Player()).position + Vec3{0, 1.6f, 0});
    const float degrees = 180 / std::numbers::pi_v<float>;
    // Yaw 0 looks along +z and 90 along +x. Pitch is negative upwards: a way of {0, 1, 1} gives
    // yaw 0 and pitch -45.
    Look(std::atan2(way.x, way.z) * degrees, -std::atan2(way.y, std::hypot(way.x, way.z)) * degrees);
  }
  // The actions offered for the object in front of the player.
  static ui::InteractiveObjectActionsListController& Actions() {
    return *engine::FindInScenes<ui::InGameHudController>()
                ->Object()
                .FindBelow<ui::InteractiveObjectActionsListController>();
  }
  // Compares the whole text, and skips labels that are inactive.
  static bool IsSaid(const engine::Component& screen, std::string_view text) {
    const auto labels = screen.Object().FindAllBelow<engine::Label>(engine::Search::Active);
    return std::ranges::any_of(labels, [&](const engine::Label* label) { return label->Text() == text; });
  }
  // Whether the raid tells the player this now.
  static bool IsMessage(std::string_view text) {
    const auto* message = engine::FindInScenes<ui::NpcMessageController>();
    return message && IsSaid(*message, text);
  }
  // Steps of 0.05 seconds, rounded up: Pass(0.12f) makes three steps.
  void Pass(float seconds) {
    for (float time = 0; time < seconds; time += 0.05f) host.Step(0.05);
  }
  // Steps the host until an active button of this name appears, so a screen may still be opening
  // when this is called. Returns false if none appeared. If several match, the last one found is
  // clicked.
  bool Click(std::string_view name) {
    const ui::ButtonController* found = nullptr;
    const auto find = [&] {
      for (const ui::ButtonController* button : engine::FindAllInScenes<ui::ButtonController>())
        if (button->Object().Name() == name && button->Object().IsActiveInHierarchy()) found = button;
      return found;
    };
    if (StepUntil(find)) found->Click();
    return found;
  }
  // Adds a bot of a spawn point, even if the point waits for players with more raids. Returns the bot's character.
  Entity Call(int spawnPoint, int preset, Vec3 place) {
    // Both numbers must be single digits, as they fill the last place of the id.
    const auto id = [](const char* start, int number) {
      return *core::UniqueId::Parse(start + std::string("-0000-4000-8000-00000000000") + std::to_string(number));
    };
    const engine::EntityQuery bots = World().NewQuery().All<battle::CharacterBotOwner>();
    // Remembered before the event, since the new bot is recognized as the one that isn't in this
    // list.
    const std::vector<Entity> others = bots.ToList();
    ai::SpawnBotEventArgs event;
    event.BotSpawnPointId = id("b07a0600", spawnPoint);
    event.BotPresetId = id("b07a0500", preset);
    event.OverridePosition = core::Vector3Data{place.x, place.y, place.z};
    Server()->EventManager().Publish(event);
    EXPECT_TRUE(StepUntil([&] { return bots.Count() > static_cast<int>(others.size()); })) << log.Text();
    for (const Entity bot : bots.ToList())
      if (std::ranges::find(others, bot) == others.end()) return bot;
    // An empty entity, after the failed expectation above, if no bot came.
    return {};
  }
  // Counts on the server, strictly within a distance of 1. An item must be both dropped and
  // pickable.
  int CountItemsNear(Vec3 place) {
    int count = 0;
    Each(World().NewQuery().All<battle::DroppedItem, battle::Pickable>(),
         [&](Entity item) { count += Distance(PoseOf(World(), item).position, place) < 1; });
    return count;
  }

 private:
  const char* _scene;
  int _botsCount;
};

}  // namespace app
