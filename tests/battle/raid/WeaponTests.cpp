/*
 * Drives the weapons of a running raid as a player would: a test presses buttons through the
 * client's commands, lets the raid run a number of ticks and reads the components of the weapon in
 * hand. Sixty ticks are one second, and the tests measure their runs against the timings of the
 * weapons. Items are looked up through the raid's battle session, so a test can compare a weapon's
 * components with the magazine or stack behind them.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/attributes/CharacterAttributesFromEquipmentManager.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/character/SwappedItemsListeners.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/projectiles/GhostProjectile.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/ConeOfFire.h"
#include "battle/rules/weapons/Magazines.h"
#include "battle/rules/weapons/MeleeWeapons.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battletest/RunningRaid.h"
#include "core/config/ConfigVarManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "engine/replication/Net.h"
#include "engine/serial/TypeNames.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "net/rpc/OperationChannel.h"

namespace battle {
namespace {

using engine::Entity;

// A player with the equipment of a new account: a loaded rifle, and another magazine in the rig.
class WeaponTest : public RunningRaidTest {
 protected:
  WeaponTest() {
    World().SetSingle(engine::LagCompensation());
    // The ground: a box 1 m thick with its centre at -0.5, so its top lies at height 0.
    World().Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                   engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    player = &Join();
    character = CharacterOf(*player);
    engine::World& client = player->client.GetWorld();
    // Commands go to the client's own copy of the character, since an entity of the server's world
    // means nothing in the client's.
    client.Add(player->client.Connection(), engine::CommandTarget{player->client.CopyOf(character)});
    Press(0);
    Run(10);
    requests = World().NewQuery().All<ProjectileSpawnRequest>();
  }
  // Replaces the buttons as a whole. They stay pressed during the following Run calls until the
  // next Press, so continuous fire takes one call.
  void Press(uint32_t buttons, int32_t actionIndex = 0) {
    UserCommands commands;
    commands.Buttons.SetAll(buttons);
    commands.ActionIndex = actionIndex;
    player->client.Command(commands);
  }
  // Holds the button for five ticks and releases it for five. These ten ticks count when a test
  // measures time after a click.
  void Click(uint32_t button, int32_t actionIndex = 0) {
    Press(button, actionIndex);
    Run(5);
    Press(0);
    Run(5);
  }
  Entity Held() { return World().Get<WeaponLink>(character)->Value; }
  // Looks up the weapon in hand at each call, so it needs a held weapon, and after a switch it
  // reads the new one.
  template <class T>
  const T& Of() {
    return *World().Get<T>(Held());
  }
  int32_t Ammo() { return Of<WeaponPredictedState>().AmmoInClip; }
  const items::Equipment& Equipment() { return *raid->BattleSession().GetPlayerEquipment(player->playerIds[0]); }
  items::Item& ItemIn(items::EquipmentSlotType slot) { return *Equipment().GetItemFromSlot(slot); }

  Player* player = nullptr;
  Entity character;
  engine::EntityQuery requests;
};

TEST_F(WeaponTest, ARifleIsFiredUntilItIsEmptyAndReloadedFromTheRig) {
  ASSERT_TRUE(Held()) << log.Text();
  EXPECT_EQ(Of<UsableItem>().ItemId, ItemIn(items::EquipmentSlotType::PrimaryWeapon).Id());
  ASSERT_EQ(Ammo(), 30);
  const core::UniqueId magazineId = Of<WeaponPredictedState>().MagazineId;
  Click(Buttons::Reload);
  EXPECT_EQ(Of<WeaponPredictedState>().MagazineId, magazineId) << "the other magazine doesn't hold more";
  Press(Buttons::Fire);
  Run(60);
  EXPECT_NEAR(Ammo(), 30 - 10, 2) << "the rifle fires eleven shots a second";
  // With the 60 ticks before, this makes 3.5 s; thirty shots at eleven a second take about 2.7 s.
  Run(150);
  EXPECT_EQ(Ammo(), 0);
  EXPECT_EQ(Of<WeaponInterpolatedState>().Action, Weapon::Action::WaitForTriggerRelease);
  EXPECT_EQ(
      raid->BattleSession().ItemsManager().Find(magazineId)->GetComponent<items::MagazineComponent>()->CartridgesLeft(),
      0);
  // The empty rifle waits for this release before it can be reloaded.
  Press(0);
  Run(5);
  Click(Buttons::Reload);
  // The new magazine counts from early in the reload, while the action still runs.
  EXPECT_EQ(Ammo(), 30);
  EXPECT_TRUE(IsReloading(Of<WeaponInterpolatedState>().Action));
  EXPECT_NE(Of<WeaponPredictedState>().MagazineId, magazineId);
  EXPECT_TRUE(ItemIn(items::EquipmentSlotType::AssaultVest).Container()->ContainsItem(magazineId));
  Run(200);
  EXPECT_EQ(Of<WeaponInterpolatedState>().Action, Weapon::Action::Idle);
  Click(Buttons::Fire);
  EXPECT_LT(Ammo(), 30);
}

TEST_F(WeaponTest, ShotsKickTheAimAndSpreadUntilItSettles) {
  const AimingState& aiming = *World().Get<AimingState>(character);
  Run(60);
  const float steady = Of<ConeOfFire>().Value;
  EXPECT_EQ(aiming.OffsetPitch, 0);
  Press(Buttons::Fire);
  Run(8);
  const float kick = aiming.OffsetPitch;
  EXPECT_LT(kick, 0) << "recoil lifts the aim";
  EXPECT_GT(Of<ConeOfFire>().Value, steady);
  Press(0);
  // Three seconds must bring both values back exactly, not just nearly.
  Run(180);
  EXPECT_EQ(aiming.OffsetPitch, 0);
  EXPECT_EQ(Of<ConeOfFire>().Value, steady);
  Press(Buttons::Fire);
  Run(8);
  EXPECT_EQ(aiming.OffsetPitch, kick) << "recoil is the same for each pull of the trigger";
}

TEST_F(WeaponTest, AWeaponChangesItsUserOnlyAsLongAsItIsInHand) {
  const core::JsonAbstractionSerializer json(types, core::JsonAbstractionSerializer::Form::DesignData);
  // The pistol gets a component that overwrites an attribute of its user with 40; aimingTakes
  // shows the effect through the duration multiplier that depends on it.
  ItemIn(items::EquipmentSlotType::Handgun)
      .AddComponent(json.DeserializeObject<std::unique_ptr<items::AbstractItemComponent>>(engine::WithTypeIds(R"(
        {"$type": "@AttributeModifierComponent", "_data": {"AttributeSourceModificationList": [{"ActivationType": 2,
          "AttributeModificationSource": {"$type": "@AttributeModificationsSource", "AttributeModifiers":
            [{"$type": "@AttributeOverwriteModifier", "AttributeId": 34, "Value": 40, "Priority": 1}]}}]}})")));  // ergonomics
  const auto aimingTakes = [&] { return World().Get<CharacterAttributesState>(character)->EnterAdsDurationMultiplier; };
  const float withRifle = aimingTakes();
  Click(Buttons::SelectEquipSlot, static_cast<int32_t>(EquipSlotActionIndex::HandgunWeaponSlot));
  Run(60);
  EXPECT_LT(aimingTakes(), withRifle);
  Click(Buttons::SelectEquipSlot, static_cast<int32_t>(EquipSlotActionIndex::PrimaryWeaponSlot));
  Run(60);
  EXPECT_EQ(aimingTakes(), withRifle);
}

TEST_F(WeaponTest, ASilencerMakesShotsQuieter) {
  constexpr const char* kSilencer = "17e00000-0000-4000-8000-000000000171";
  const auto range = [&] { return Of<WeaponAttributesState>().ShotSoundMaxDistanceMultiplier; };
  ASSERT_EQ(range(), 1);
  configVars.Get("weapons.fix_doubled_attributes_enabled")->SetValue("true");  // as in the game's configuration
  // Listens from Start on, so it has to run before the events below are published.
  CharacterAttributesFromEquipmentManager attributes(raid->BattleSession(), events);
  attributes.Start();
  const items::ItemPtr silencer = raid->BattleSession().ItemsManager().Create(*core::UniqueId::Parse(kSilencer));
  items::Item& rifle = ItemIn(items::EquipmentSlotType::PrimaryWeapon);
  ASSERT_TRUE(rifle.Container()->AddItem(*silencer));
  events.Publish(items::ContainerChangedEventArgs(rifle.Id()));
  Run(10);
  EXPECT_FLOAT_EQ(range(), 0.25f);
  rifle.Container()->RemoveItem(*silencer);
  events.Publish(items::ContainerChangedEventArgs(rifle.Id()));
  Run(10);
  EXPECT_EQ(range(), 1);
}

TEST_F(WeaponTest, SwappedRifleIsInHandAtOnce) {
  EquipJustSwappedWeaponListener listener(events, raid->BattleSession());
  listener.Start();
  items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(player->playerIds[0]);
  // The shared pointers keep both rifles alive while no slot or container holds them.
  const items::ItemPtr former = ItemIn(items::EquipmentSlotType::PrimaryWeapon).shared_from_this();
  const items::ItemPtr next = raid->BattleSession().ItemsManager().Create(former->TemplateId());
  const int32_t slot = equipment.GetSlotIndexForItem(former->Id());
  equipment.RemoveItemFromSlot(slot);
  ASSERT_TRUE(ItemIn(items::EquipmentSlotType::Backpack).Container()->AddItem(*former));
  ASSERT_TRUE(equipment.ReturnItem(*next, slot));
  // Names the player, the item that came in and the one that went out. No button is pressed, so
  // the listener has to bring the new rifle into the hand.
  events.Publish(items::ItemsSwapEvent(player->playerIds[0], next->Id(), former->Id()));
  Run(60);
  EXPECT_EQ(Of<UsableItem>().ItemId, next->Id());
}

TEST_F(WeaponTest, RecoilDoesntReturnAfterManualCorrection) {
  const AimingState& aiming = *World().Get<AimingState>(character);
  Press(Buttons::Fire);
  Run(8);
  ASSERT_LT(aiming.OffsetPitch, 0);
  UserCommands commands;
  // Fire stays pressed while the look turns down against the recoil, which gave a negative pitch.
  commands.Buttons.SetAll(Buttons::Fire);
  commands.LookPitch = 5;
  player->client.Command(commands);
  bool wasReset = false;
  // Looks at the flag after each tick and stops at the first sight of it, since it need not stay
  // set.
  for (int i = 0; i < 12 && !wasReset; ++i) {
    Run(1);
    wasReset = aiming.ResetOffsetPitch;
  }
  EXPECT_TRUE(wasReset);
}

TEST_F(WeaponTest, FastWeaponsFireSeveralShotsATickButNotWithoutEnd) {
  auto& characteristics = *World().Get<WeaponCharacteristics>(Held());
  // 200 shots a second are more than three a tick, so one tick has to fire several. In 7 ticks
  // that would be about 23; the tolerance covers a late start.
  characteristics.ShotDuration = 0.005f;
  Press(Buttons::Fire);
  Run(7);
  Press(0);
  Run(5);
  EXPECT_NEAR(Ammo(), 30 - 20, 6);
  // So short that a tick would hold a practically endless number of shots; the empty magazine has
  // to end the firing.
  World().Get<WeaponCharacteristics>(Held())->ShotDuration = 1e-30f;
  Press(Buttons::Fire);
  Run(20);
  EXPECT_EQ(Ammo(), 0);
}

TEST_F(WeaponTest, WeaponUsesAMagazineThatArrivesLate) {
  const core::UniqueId magazineId = Of<WeaponPredictedState>().MagazineId;
  items::IItemsManager& items = raid->BattleSession().ItemsManager();
  const core::UniqueId laterId = core::UniqueId::New();
  // No item has this id yet, as if the weapon had come before its magazine.
  World().Get<WeaponPredictedState>(Held())->MagazineId = laterId;
  engine::System& system = *World().Find<WeaponMagazineUpdateSystem>();
  // Three updates, but the error is to be logged once.
  for (int i = 0; i < 3; ++i) system.Update();
  EXPECT_TRUE(Of<CartridgesList>().IsEmpty());
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find magazine"), 1);
  const items::ItemPtr later = items.Create(laterId, items.Find(magazineId)->TemplateId());
  later->GetComponent<items::MagazineComponent>()->SetCartridgesCountLeft(5);
  system.Update();
  EXPECT_TRUE(Of<MagazineCache>().MagazineItem) << log.Text();
}

TEST_F(WeaponTest, EachShotLowersTheWorthOfTheMagazine) {
  items::Item& magazine = *raid->BattleSession().ItemsManager().Find(Of<WeaponPredictedState>().MagazineId);
  magazine.AddComponent(std::make_unique<items::CommodityComponent>());
  Press(Buttons::Fire);
  Run(30);
  EXPECT_FALSE(magazine.HasComponent<items::CommodityComponent>()) << "the price was that of a full one";
}

TEST(ConeOfFire, IsAsNarrowAsItCanBeUntilTheAttributesAreKnown) {
  ConeOfFire cone;
  const ConeOfFireSettings settings{{.MinAngle = 0.5f, .MaxAngle = 4}, {.MinAngle = 0.5f, .MaxAngle = 4}};
  // The empty braces stand for attributes that haven't arrived; the angle must fall back to
  // MinAngle, not to zero.
  UpdateConeOfFire(cone, settings, {}, {}, {}, 0, {});
  EXPECT_EQ(cone.Value, 0.5f);
}

TEST_F(WeaponTest, TheDeadFireNoMore) {
  Press(Buttons::Fire);
  Run(20);
  const Entity weapon = Held();
  World().Add(character, IsDeadState());
  // Lets a shot that is already under way finish before the count is taken.
  Run(10);
  const int32_t left = World().Get<WeaponPredictedState>(weapon)->AmmoInClip;
  // Leaves enough for the next second, in which a living player would fire about eleven; an
  // unchanged count then can't come from an empty magazine.
  ASSERT_GT(left, 10);
  Run(60);
  EXPECT_EQ(World().Get<WeaponPredictedState>(weapon)->AmmoInClip, left);
}

TEST_F(WeaponTest, OneShotForEachPullOfThePistolsTrigger) {
  constexpr int32_t kHandgun = static_cast<int32_t>(EquipSlotActionIndex::HandgunWeaponSlot);
  Click(Buttons::SelectEquipSlot, kHandgun);
  Press(Buttons::Fire);
  Run(30);
  EXPECT_TRUE(!Held() || Of<WeaponInterpolatedState>().FireTick == 0) << "the pistol isn't in the hand yet";
  Press(0);
  Run(60);
  ASSERT_EQ(Of<UsableItem>().ItemId, ItemIn(items::EquipmentSlotType::Handgun).Id());
  const int32_t loaded = Ammo();
  // Held for a second, yet one cartridge is gone; the next shot needs the release and the new
  // click below.
  Press(Buttons::Fire);
  Run(60);
  EXPECT_EQ(Ammo(), loaded - 1);
  Press(0);
  Run(5);
  Click(Buttons::Fire);
  EXPECT_EQ(Ammo(), loaded - 2);
  Run(20);
  Click(Buttons::SelectEquipSlot, kHandgun);
  Run(60);
  EXPECT_FALSE(Held()) << "the same key puts the pistol away";
}

TEST_F(WeaponTest, KnifeSwingHurtsANearTargetOnce) {
  Player& other = Join();
  const Entity victim = CharacterOf(other);
  // Both boxes belong to body part 2 and a swing may meet both, so the damage would be doubled if
  // each were counted.
  for (const float height : {0.9f, 1.3f}) {
    const Entity arm = AddHitCollider(
        World(), victim,
        engine::Collider::Box({.center = {0, height, 0}, .size = engine::Vec3::One() * 0.3f}, kHitBoxes));
    World().Add(arm, BodyPartLink{.Id = 2});
  }
  const auto health = [&] {
    return std::ranges::find(*World().Get<BodyPartsList>(victim), 2, &BodyPart::Id)->State.Health;
  };
  const auto standAt = [&](float distance) {
    World().Get<engine::Position>(victim)->value =
        World().Get<engine::Position>(character)->value + engine::Vec3{0, 0, distance};
    Run(10);
  };
  Click(Buttons::SelectEquipSlot, static_cast<int32_t>(EquipSlotActionIndex::MeleeWeaponSlot));
  Run(80);
  ASSERT_TRUE(World().Has<MeleeWeaponCharacteristics>(Held())) << log.Text();
  const float before = health();
  standAt(3);
  Click(Buttons::Fire);
  Run(60);
  EXPECT_EQ(health(), before) << "the target is too far away";
  standAt(1.2f);
  Click(Buttons::Fire);
  Run(60);
  EXPECT_NEAR(before - health(), Of<MeleeWeaponCharacteristics>().DamageData.Damage, 0.1f);
}

TEST_F(WeaponTest, LooseCartridgesGoIntoTheMagazineOneByOne) {
  items::IItemsContainer& rig = *ItemIn(items::EquipmentSlotType::AssaultVest).Container();
  rig.RemoveAllItems();
  Press(Buttons::Fire);
  Run(30);
  Press(0);
  Run(10);
  const int32_t left = Ammo();
  const core::UniqueId magazineId = Of<WeaponPredictedState>().MagazineId;
  // Three cartridges will be added, so the magazine needs room for them: 27 + 3 = 30.
  ASSERT_LT(left, 28);
  Click(Buttons::Reload);
  EXPECT_EQ(Of<WeaponInterpolatedState>().Action, Weapon::Action::ReloadMagazineWithSingleCartridge) << log.Text();
  EXPECT_EQ(Ammo(), left);
  // Ten ticks of the click and these 56 are 1.1 s: two cartridges are in after 0.9 s, the third
  // would follow at 1.35 s.
  Run(56);  // cartridges from the backpack take 0.45 s each
  EXPECT_EQ(Ammo(), left + 2);
  Click(Buttons::Fire);
  Run(120);
  EXPECT_EQ(Ammo(), left + 3) << "a cartridge on its way still reaches the magazine";
  EXPECT_EQ(Of<WeaponInterpolatedState>().Action, Weapon::Action::Idle);
  EXPECT_EQ(Of<WeaponPredictedState>().MagazineId, magazineId);
}

TEST_F(WeaponTest, FireDuringAReloadDoesntCutTheNextOneShort) {
  Press(Buttons::Fire);
  Run(30);
  Click(0);
  Click(Buttons::Reload);
  Click(Buttons::Fire);  // during the reload
  Run(200);
  // An empty rig makes the second reload use single cartridges, whose number shows how long it has
  // run.
  ItemIn(items::EquipmentSlotType::AssaultVest).Container()->RemoveAllItems();
  Press(Buttons::Fire);
  Run(30);
  Click(0);
  const int32_t left = Ammo();
  Click(Buttons::Reload);
  // With the click these are 94 ticks or 1.57 s: three cartridges need 1.35 s, a fourth 1.8 s. A
  // fire command remembered from the first reload would end this one sooner.
  Run(84);  // single cartridges take 0.45 s each
  EXPECT_EQ(Ammo(), left + 3);
}

TEST_F(WeaponTest, ARifleThatIsPutAwayDuringItsReloadReloadsOnlyOnce) {
  // Kept as an entity, because Held no longer leads to the rifle once it is put away.
  const Entity rifle = Held();
  const auto action = [&] { return World().Get<WeaponInterpolatedState>(rifle)->Action; };
  Click(Buttons::Fire);
  Run(10);
  Click(Buttons::Reload);
  *World().Get<ContinuousOperationState>(character) = {
      .StartTick = World().Tick(), .OverallDuration = 10, .IsActive = true};
  // The operation lasts 10 s, so the rifle stays away for the rest of the test while its reload
  // goes on.
  Run(30);
  ASSERT_TRUE(IsReloading(action()) && !World().Get<UsableItem>(rifle)->IsActive);
  Run(200);
  // Watched over 100 ticks, since a reload that starts again would not show at every moment.
  for (int i = 0; i < 10; ++i) {
    EXPECT_EQ(action(), Weapon::Action::Idle);
    Run(10);
  }
}

TEST_F(WeaponTest, AMagazineThatIsTakenOutOrPutInByHandReloadsTheRifle) {
  items::Item& rifle = ItemIn(items::EquipmentSlotType::PrimaryWeapon);
  const items::ItemPtr magazine = WeaponUtils::FindMagazine(rifle)->shared_from_this();
  // First the magazine is taken out, which leaves 0, then put back, which gives 30. Both start a
  // reload without a button or an event from the test.
  for (const int32_t loaded : {0, 30}) {
    if (loaded == 0)
      rifle.Container()->RemoveItem(*magazine);
    else
      ASSERT_TRUE(rifle.Container()->AddItem(*magazine));
    Run(5);
    EXPECT_EQ(Ammo(), loaded);
    EXPECT_TRUE(IsReloading(Of<WeaponInterpolatedState>().Action));
    Run(300);
    EXPECT_EQ(Of<WeaponInterpolatedState>().Action, Weapon::Action::Idle);
  }
}

TEST_F(WeaponTest, GrenadesOfTheRigFlyAndTheRifleComesBack) {
  const core::UniqueId rifle = Of<UsableItem>().ItemId;
  const core::UniqueId grenades = World().Get<CharacterState>(character)->ActiveThrowableId;
  ASSERT_FALSE(grenades.IsEmpty()) << log.Text();
  const engine::EntityQuery thrown = World().NewQuery().All<GhostProjectile>();
  // The count expected after each throw, so the rig starts with two grenades.
  for (int left = 1; left >= 0; --left) {
    Click(Buttons::FastThrow);
    EXPECT_FALSE(Held());
    Run(60);
    EXPECT_EQ(thrown.Count(), 1);
    EXPECT_GT(World().Get<engine::Position>(thrown.First())->value.z, 1) << "the grenade flies ahead";
    Run(70);
    EXPECT_EQ(Of<UsableItem>().ItemId, rifle);
    const items::Item* stack = raid->BattleSession().ItemsManager().Find(grenades);
    // The stack may be gone after its last grenade, so a missing item counts as zero.
    EXPECT_EQ(stack ? stack->GetComponent<items::StackableComponent>()->Quantity : 0, left);
    Run(120);
    EXPECT_EQ(thrown.Count(), 0) << "the grenade has gone off";
  }
  Click(Buttons::FastThrow);
  EXPECT_TRUE(Held()) << "there is no grenade left";
}

TEST_F(WeaponTest, GrenadesDontBeginBehindAWallAtTheShoulder) {
  const engine::Vec3 place = World().Get<engine::Position>(character)->value;
  // The wall is 0.2 thick with its centre 0.5 to the side, so its near face is at 0.4; a grenade
  // that starts beyond that would be inside or behind it.
  World().Create(engine::Position{place + engine::Vec3{0.5f, 1.5f, 0}}, engine::InPhysics(),
                 engine::Collider::Box({.size = {0.2f, 5, 20}}, {.belongsTo = 1}));
  Press(Buttons::FastThrow);
  const engine::EntityQuery thrown = World().NewQuery().All<GhostProjectile>();
  // Stops in the tick in which the grenade appears, before it has gone off.
  for (int i = 0; i < 120 && thrown.Count() == 0; ++i) Run(1);
  ASSERT_EQ(thrown.Count(), 1);
  EXPECT_LT(World().Get<GhostProjectile>(thrown.First())->StartPosition.x, place.x + 0.4f);
}

TEST_F(WeaponTest, ThrowOfADisconnectedPlayerSendsNoMessages) {
  struct Listener final : core::GenericOperationHandler<items::ItemUsedOperation> {
    int count = 0;
    void HandleOperation(const items::ItemUsedOperation&, const core::ConnectionIdPtr&) override { ++count; }
  } listener;
  Player& other = Join();
  // The message would go to other players, so it is counted on the channel of one who stays
  // connected.
  other.channel.Processor().RegisterOperationHandler(listener);
  Press(Buttons::FastThrow);
  Run(5);
  const engine::EntityQuery thrown = World().NewQuery().All<GhostProjectile>();
  // The throw has begun but the grenade is still in the hand, so the disconnection falls between
  // the two.
  ASSERT_EQ(thrown.Count(), 0);
  player->client.GetWorld().Net().Disconnect(player->client.Connection());
  Run(70);
  EXPECT_EQ(thrown.Count(), 1) << "the grenade has left the hand";
  EXPECT_EQ(listener.count, 0);
  // The listener is a local and would otherwise be destroyed while still registered.
  other.channel.Processor().UnregisterOperationHandler(listener);
}

}  // namespace
}  // namespace battle
