/*
 * Puts one player behind a slow, lossy link and checks that cartridges are neither lost nor
 * doubled while he fires, reloads and handles the weapon's items. Take equips server and client
 * alike, Click and Act send input or start item operations from the client, and Play moves time on
 * while it counts the shots seen on the server. A test has to call Take first and then let time
 * pass through Play rather than Wait, or shots go uncounted. The final balance sets cartridges
 * left plus shots fired against the cartridges at the start.
 */
#include <random>

#include "WorkOnItemsFixture.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/control/InputReadback.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/state/WeaponState.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "items/operations/cartridges/LoadCartridgesContinuousOperation.h"
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

static const UniqueId kShotgun = *UniqueId::Parse("ad6b79b6-b846-4002-ae96-e5c1fafdec4c");
static const UniqueId kTube = *UniqueId::Parse("06f3b9bf-ccf0-43d2-b13a-e87ecbc1ce4c");
static const UniqueId kShell = *UniqueId::Parse("0fe1d7af-096a-4780-9072-7bf75edf550e");

// A player with a bad connection, who fires and reloads a weapon, and meanwhile loads, unloads and moves it by hand.
class WeaponsInUseTest : public WorkOnItemsTest {
 protected:
  // The base class has already joined the worker when this body runs, so the character and its
  // copy on the client can be looked up here.
  WeaponsInUseTest() : WorkOnItemsTest({.tickRate = 30, .roundTripMs = 100, .spreadMs = 20, .loss = 0.05f}) {
    engine::World& client = worker.player.client.GetWorld();
    const Entity copy = worker.player.client.CopyOf(CharacterOf(worker.player));
    // Both worlds get the same ground, so that client and server move the character over the same
    // surface. The box is 1 high with its centre at -0.5, which puts its top at height 0.
    for (engine::World* side : {&World(), &client}) {
      side->SetSingle(engine::LagCompensation());
      side->Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                   engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    }
    client.SetSingle(net::GlobalGameTime());
    client.Add(copy, engine::CommandRing<InputReadback>());
    client.Add(copy, RecoilTakeover());
    client.Add(copy, net::UnderPlayerControlTag());
    client.Add(worker.player.client.Connection(), engine::CommandTarget{copy});
  }

  // The count applies to stackable items and is ignored for others. The item is made on the server
  // alone; the client learns of it when Take copies the equipment.
  items::ItemPtr Create(const UniqueId& templateId, int32_t count = 1) {
    const items::ItemPtr item = raid->BattleSession().ItemsManager().Create(templateId);
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->SetQuantity(count);
    return item;
  }
  // Holds the button for the given time, then releases it with an empty command. The release still
  // has to travel to the server, so time must pass after the call as well.
  void Click(uint32_t button, float seconds = 0.1f, int32_t actionIndex = 0) {
    UserCommands commands;
    commands.Buttons.SetAll(button);
    commands.ActionIndex = actionIndex;
    worker.player.client.Command(commands);
    Play(seconds);
    worker.player.client.Command(UserCommands());
  }
  // Lets time pass, and counts the weapon's shots.
  void Play(float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) {
      // 0.017 s times 60 is 1.02, which Wait cuts to a single step. Looking after each step
      // matters because FireTick tells of the latest shot alone: two shots between two looks would
      // count as one.
      Wait(0.017f);
      const Entity entity = FindWeapon(*World().Get<WeaponsList>(CharacterOf(worker.player)), weapon).Entity;
      const auto* state = World().Get<WeaponInterpolatedState>(entity);
      // Without a state to read, nothing is counted in this step. FireTick keeps its value between
      // shots, so a shot counts once, when the tick has passed the last one seen.
      if (state && state->FireTick > lastFireTick) {
        lastFireTick = state->FireTick;
        lastPellets = state->FireProjectilesCount;
        ++shots;
      }
    }
  }
  // Gives the player the weapon with an empty magazine, and forty cartridges in an otherwise empty bag.
  void Take(const UniqueId& gun, const UniqueId& magazine, const UniqueId& cartridge) {
    const items::ItemPtr item = Create(gun);
    // Play looks the weapon up by this id, so it is set before any time passes.
    weapon = item->Id();
    ammunition = cartridge;
    EXPECT_TRUE(item->Container()->AddItem(*Create(magazine)));
    items::Equipment& equipment = worker.onServer;
    const int32_t slot = equipment.GetSlotTypeIndex(items::EquipmentSlotType::PrimaryWeapon);
    equipment.RemoveItemFromSlot(slot);
    Bag(equipment).RemoveAllItems();
    EXPECT_TRUE(equipment.EquipItem(*item, slot));
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Bag(equipment).AddItem(*Create(cartridge, 20)));
    BattleSession& client = worker.client.session;
    // The changes above were made on the server alone, so the client's equipment is dropped and
    // built anew from the server's.
    client.RemovePlayerEquipment(client.GetLocalPlayerId());
    worker.client.Equip(equipment);
    client.GetItemStatusProvider(client.GetLocalPlayerId())->SetIsInspected(Bag(equipment).OwnerId(), true);
    shots = 0;
    Play(1);
    Select();
    Play(2);
  }
  // Adds loose cartridges and those inside magazines, which are plain data there and not items, so
  // CountIn misses them. It reads the server's items: 34 loose and 5 loaded give 39.
  int32_t CountCartridges() {
    items::EquipmentContainerAdapter all(nullptr, worker.onServer);
    int32_t count = CountIn(all, ammunition);
    for (const items::Item& item : all.GetItems(true))
      if (const auto* magazine = item.GetComponent<items::MagazineComponent>())
        for (const auto& loaded : magazine->GetCartridgesData()) count += loaded.Id == ammunition ? loaded.Count : 0;
    return count;
  }
  // Reads the server world's weapon state, not the magazine item that CountCartridges looks into.
  // The weapon must be in the character's WeaponsList, as the result is used unchecked.
  int32_t CountLoaded() {
    return World()
        .Get<WeaponPredictedState>(FindWeapon(*World().Get<WeaponsList>(CharacterOf(worker.player)), weapon).Entity)
        ->AmmoInClip;
  }

  void Select() {
    Click(Buttons::SelectEquipSlot, 0.1f, static_cast<int32_t>(EquipSlotActionIndex::PrimaryWeaponSlot));
  }
  // Starts a random action. The weapon comes back into the hand before long.
  void Act() {
    // Choices rest on the client's view, which may lag behind the server. An operation may thus be
    // refused, and the result of Start is dropped on purpose: a refusal must not upset the balance
    // either.
    const items::Equipment& known = *worker.client.equipment;
    const int32_t slot = known.GetSlotTypeIndex(items::EquipmentSlotType::PrimaryWeapon);
    const bool isActive = World().Get<CharacterState>(CharacterOf(worker.player))->ActiveEquipmentId == weapon;
    const auto start = [&](const auto& operation) { worker.Start(operation); };
    const auto action = random() % 8;
    // Actions 4 to 7 need the weapon in hand. Without it they turn into 0, which equips or selects
    // it: a 6 with the weapon in the bag becomes an EquipItemOperation, not a shot.
    switch (isActive || action < 4 ? action : 0) {
      case 0:
        if (!known.GetItemFromSlot(slot))
          return start(std::make_shared<items::EquipItemOperation>(weapon, known.Id(), slot));
        return Select();
      case 1:
        for (const items::Item* item : Bag(known).GetItems(false).ToList())
          if (item->TemplateId() == ammunition)
            return start(std::make_shared<items::LoadCartridgesContinuousOperation>(item->Id(), weapon));
        return;
      case 2:
        return start(std::make_shared<items::UnloadCartridgesContinuousOperation>(weapon));
      case 3:
        return start(std::make_shared<items::AddItemOperation>(weapon, Bag(known).OwnerId()));
      case 4:
      case 5:
        return Click(Buttons::Reload);
      default:
        // Holds the trigger for 0.05 to 1 s, as random() % 20 gives 0 to 19.
        return Click(Buttons::Fire, 0.05f * static_cast<float>(1 + random() % 20));
    }
  }

  // Pauses last from 0 to 1.18 s (59 times 0.02), so that a new action often cuts into one still
  // running.
  void ActAtRandom() {
    const int32_t count = CountCartridges();
    for (int i = 0; i < 100; ++i) {
      Act();
      Play(0.02f * static_cast<float>(random() % 60));
    }
    // Work still under way has to end and reach both sides before the items are compared.
    Play(30);
    EXPECT_EQ(CountCartridges() + shots, count);
    ExpectSameItems("in the end");
    // Without a single shot the balance above would prove little.
    EXPECT_GT(shots, 0);
  }

  // The fixed seed repeats the same sequence in each run, and each test starts it anew with its
  // own fixture.
  std::mt19937 random{3};
  UniqueId weapon, ammunition;
  uint32_t lastFireTick = 0;
  int32_t shots = 0, lastPellets = 0;
};

TEST_F(WeaponsInUseTest, TheTriggerEndsTheLoadingOfAShotgun) {
  Take(kShotgun, kTube, kShell);
  Click(Buttons::Reload);
  Play(2.6f);
  EXPECT_EQ(CountLoaded(), 2);
  // This pull stops the reload and doesn't fire; the next one does.
  Click(Buttons::Fire);
  Play(1.5f);
  EXPECT_EQ(CountLoaded(), 3) << "the cartridge in hand is still loaded";
  EXPECT_EQ(shots, 0);
  Click(Buttons::Fire);
  Play(1);
  EXPECT_EQ(shots, 1);
  EXPECT_EQ(lastPellets, 8);
  // Three cartridges less one shot leave two, so this reload adds three. Of the forty at the
  // start, 39 remain.
  Click(Buttons::Reload);
  Play(5);
  EXPECT_EQ(CountLoaded(), 5);
  EXPECT_EQ(CountCartridges(), 39);
}

TEST_F(WeaponsInUseTest, NoCartridgeOfAShotgunIsLostOrDoubled) {
  Take(kShotgun, kTube, kShell);
  ActAtRandom();
}

// The rifle takes a magazine, where the shotgun above is filled cartridge by cartridge, so the
// same random actions go through other reloading rules.
TEST_F(WeaponsInUseTest, NoCartridgeOfARifleIsLostOrDoubled) {
  Take(TemplateId("005"), TemplateId("004"), TemplateId("003"));
  ActAtRandom();
}

}  // namespace battle
