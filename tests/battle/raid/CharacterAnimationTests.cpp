/*
 * Checks how a character's components turn into parameters for its animator. The world is built by
 * hand with two animation systems that the tests update directly, in place of running whole
 * frames. A test changes the character's or weapon's components, updates the systems and reads the
 * property lists on the character entity. For hits, the impact system runs first and leaves its
 * decision in ImpactAnimationState, which the writer then turns into a trigger. Ticks are set by
 * hand, because most rules here compare the tick of an event with that of an earlier one.
 */
#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/rules/animation/CharacterAnimation.h"
#include "battle/rules/animation/CharacterImpactAnimation.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterAnimationSettingsData.h"
#include "battle/rules/character/ImpactAnimation.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "meta/Register.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

// Tests the parameters that characters give to the animators of their figures.
namespace battle {

using engine::DynamicList;
using engine::Entity;
using Action = CharacterBase::Action;

struct CharacterAnimationTest : testing::Test {
  CharacterAnimationTest() {
    engine::TypeRegistry& types = engine::TypeRegistry::Shared();
    for (const auto registerTypes : {engine::RegisterBridgeTypes, core::RegisterTypes, items::RegisterTypes,
                                     meta::RegisterTypes, battle::RegisterTypes})
      registerTypes(types);
    // The repositories are made after the types are registered, and before the scope, which hands
    // the animation settings to the systems.
    repositories.emplace();
    battle::RegisterConfigVars(configVars);
    engine::ScopeBuilder builder;
    builder.Instance(*repositories->GetRepository<ICharacterAnimationSettingsDataRepository>());
    scope = builder.Build();
    engine::SystemRegistry systems;
    systems.Add<engine::FixedStepGroup>();
    engine::RegisterPhysicsSystems(systems);
    world = &engine::Worlds::Create("Raid", engine::WorldKind::Plain, systems);
    impacts = &world->Add(std::make_unique<CharacterImpactAnimationUpdateSystem>());
    writer = &world->Add(std::make_unique<CharacterAnimationUpdateSystem>());
    // Injection comes after both systems are added, so that both can take what they need from the
    // scope.
    world->Inject(*scope);
    net::GameTime time;
    time.SetTickRate(30);
    // Most tests give actions ticks far below 1000. Those ticks are compared with each other, so
    // only their order matters there.
    time.Tick = 1000;
    world->SetSingle(net::GlobalGameTime{time});
    ids.Init();
    character = world->Create(IsCharacterTag(), LocomotionState(), LadderLocomotionData(), CharacterState(),
                              CharacterSettings(), AimingState(), engine::Position(), engine::Rotation());
    world->Get<CharacterState>(character)->ControlModeType = ControlModeType::ThirdPerson;
    // An empty link means empty hands. A test that needs a weapon fills it in.
    world->Add(character, WeaponLink());
    world->Add(character, AnimatorLink());
    world->Add(character, DynamicList<AnimatorIntProperty>());
    world->Add(character, DynamicList<AnimatorFloatProperty>());
    world->Add(character, DynamicList<AnimatorBoolProperty>());
    world->Add(character, DynamicList<AnimatorTriggerProperty>());
    world->Add(character, DynamicList<AnimatorLayerWeight>());
  }
  ~CharacterAnimationTest() override { world->Dispose(); }

  // The triggers that the next update sets.
  std::vector<int32_t> Triggers() {
    // Each call is one update of the writer, so calling it twice shows whether a trigger is
    // repeated. Some tests call it only for the update and drop the result.
    writer->Update();
    std::vector<int32_t> triggers;
    // Entries that reset a trigger are in the same list and are left out here.
    for (const auto& each : *world->Get<DynamicList<AnimatorTriggerProperty>>(character))
      if (!each.Reset) triggers.push_back(each.PropertyId);
    return triggers;
  }
  // The value that the animator takes: the last entry for the id.
  template <class Property>
  auto ValueOf(int32_t id) {
    // An id without an entry gives the zero value of its type, such as 0 or false.
    decltype(Property::Value) value{};
    for (const auto& each : *world->Get<DynamicList<Property>>(character))
      if (each.PropertyId == id) value = each.Value;
    return value;
  }

  core::ConfigVarManager configVars;
  std::optional<ProgramRepositories> repositories;
  engine::HeadlessApp app;
  std::unique_ptr<engine::Scope> scope;
  engine::World* world = nullptr;
  CharacterImpactAnimationUpdateSystem* impacts = nullptr;
  CharacterAnimationUpdateSystem* writer = nullptr;
  AnimatorParameterIds ids;
  Entity character;
};

TEST_F(CharacterAnimationTest, StartsEachActionOnce) {
  const Entity weapon =
      world->Create(WeaponTypeInfo{.HandleAnimationType = 2}, UsableItemState(), WeaponInterpolatedState());
  world->Get<WeaponLink>(character)->Value = weapon;
  CharacterState& state = *world->Get<CharacterState>(character);
  // Character and weapon have separate actions, but their ticks are compared with each other: the
  // attack at tick 10 is ignored because the character took the weapon at tick 10, and the one at
  // 11 counts.
  auto& weaponState = *world->Get<WeaponInterpolatedState>(weapon);
  const std::vector<int32_t> none;

  state.SetAction(Action::TakeEquipment, 10, 1);
  EXPECT_EQ(Triggers(), std::vector{ids.TakeEquipment});
  weaponState.SetAction(Weapon::Action::Attack, 10);
  EXPECT_EQ(Triggers(), none) << "an action counts only if it is later than the last";
  weaponState.SetAction(Weapon::Action::Attack, 11);
  EXPECT_EQ(Triggers(), std::vector{ids.Attack});
  weaponState.SetAction(Weapon::Action::Reload, 20);
  EXPECT_EQ(Triggers(), std::vector{ids.Reload});
  // The reload of tick 20 is still the current action, but it has been handled, so a second update
  // sets nothing.
  EXPECT_EQ(Triggers(), none);
  // Both kinds of reload share one trigger. The bool tells the animator which one it is.
  weaponState.SetAction(Weapon::Action::ReloadWithAmmoCharged, 30);
  EXPECT_EQ(Triggers(), std::vector{ids.Reload});
  EXPECT_TRUE(ValueOf<AnimatorBoolProperty>(ids.IsAmmoCharged));

  // With empty hands, the animator still has to know which item is put away.
  state.SetAction(Action::RemoveEquipment, 40, 1);
  state.NextActiveEquipmentId = core::UniqueId::Parse("b4149a55-0e3a-4349-9486-2fc327726860").value();
  // The link is emptied, yet the weapon's 2 is still expected. Clearing the id below turns the
  // value into -1, so it follows the id and isn't left over from the weapon.
  world->Get<WeaponLink>(character)->Value = {};
  EXPECT_EQ(Triggers(), std::vector{ids.RemoveEquipment});
  EXPECT_EQ(ValueOf<AnimatorIntProperty>(ids.WeaponHandleType), 2);
  state.NextActiveEquipmentId = {};
  Triggers();
  EXPECT_EQ(ValueOf<AnimatorIntProperty>(ids.WeaponHandleType), -1);

  state.ControlModeType = ControlModeType::FirstPerson;
  state.SetAction(Action::ThrowTake, 50, 1);
  EXPECT_EQ(Triggers(), std::vector{ids.TakeEquipment});
  EXPECT_EQ(ValueOf<AnimatorIntProperty>(ids.AimingType), 0) << "a throwable isn't aimed while it is taken";
  state.SetAction(Action::BeforeContinuousOperation, 60, 1);
  EXPECT_EQ(Triggers(), std::vector{ids.InteractionStart});

  LocomotionState& locomotion = *world->Get<LocomotionState>(character);
  locomotion.Phase = LocomotionPhase::ClimbLadder;
  // Tick 70 is later than the last action at 60. The later start at 71 sets nothing, because the
  // character is already on the ladder by then.
  locomotion.PhaseStartTick = 70;
  EXPECT_EQ(Triggers(), std::vector{ids.LadderStart}) << "a character that is first seen on a ladder starts to climb";
  locomotion.PhaseStartTick = 71;
  EXPECT_EQ(Triggers(), none);
}

TEST_F(CharacterAnimationTest, DiesOnce) {
  // Deaths at most 15 ticks apart count as one, so that a predicted death and its confirmation
  // play a single animation.
  world->SetSingle(DamageSystemSettings{.PredictedDeathConfirmationTicks = 15});
  const std::vector<int32_t> none;
  world->Add(character, IsDeadState{.RagdollEnabled = true, .Tick = 100});
  EXPECT_EQ(Triggers(), none) << "the animation of death waits for the ragdoll";
  // The tick is still 100. The update that had to wait didn't use the death up, so the trigger
  // comes as soon as the ragdoll is there.
  world->Get<IsDeadState>(character)->RagdollSpawned = true;
  EXPECT_EQ(Triggers(), std::vector{ids.DeathTrigger});
  // 115 is exactly 15 ticks after 100 and still belongs to the same death, so the limit itself is
  // included.
  world->Get<IsDeadState>(character)->Tick = 115;
  EXPECT_EQ(Triggers(), none) << "the server only confirms the death that was shown";
  // 131 is 16 ticks after 115 and 31 after 100, so it is a new death whichever of them it is
  // compared with.
  world->Get<IsDeadState>(character)->Tick = 131;
  EXPECT_EQ(Triggers(), std::vector{ids.DeathTrigger});
  EXPECT_FALSE(ValueOf<AnimatorBoolProperty>(ids.IsDead));
  // A character that enters the world dead has no death to play. It gets the lasting bool and no
  // trigger, although tick 200 is 69 past the last death.
  world->Add(character, IsDeadState{.IsSpawnedDead = true, .Tick = 200});
  EXPECT_EQ(Triggers(), none);
  EXPECT_TRUE(ValueOf<AnimatorBoolProperty>(ids.IsDead));
}

TEST_F(CharacterAnimationTest, FlinchesWhenItIsHit) {
  engine::AssetHandle<ImpactAnimationSettingsAsset> settings =
      engine::Load<ImpactAnimationSettingsAsset>("Characters/HumanoidImpacts");
  settings.Wait();
  ASSERT_TRUE(settings.IsSucceeded());
  // The box reaches 0.12 from its middle along z and 0.2 along x, so the hits below lie on its
  // front, back, left and right faces.
  const Entity chest = world->Create(engine::Position{{0, 1.3f, 0}}, engine::Rotation(),
                                     engine::Collider::Box({.size = {0.4f, 0.4f, 0.24f}}, {}));
  world->Add(character, ImpactAnimationSettings{settings.Result()});
  world->Add(character, ImpactAnimationState());
  world->Add(character, net::PlayerId{1});
  world->Add(character, DamageLastHit{.HitBoxEntity = chest});
  // This refers to the world's own clock, so writing to it moves the time that the systems see.
  uint32_t& tick = world->Single<net::GlobalGameTime>()->Time.Tick;
  const auto sideOf = [&](uint32_t hitTick, engine::Vec3 direction, engine::Vec3 position) {
    auto& hit = *world->Get<DamageLastHit>(character);
    hit.HitTick = tick = hitTick;
    hit.Direction = direction;
    hit.HitPosition = position;
    impacts->Update();
    const auto& state = *world->Get<ImpactAnimationState>(character);
    // The side counts only while a reaction starts. A 0 therefore means that the hit caused none,
    // whatever side is stored.
    return state.DoStartAnimation ? state.DamageSide : 0;
  };
  // The direction is the way the hit travels, so a hit from ahead points along -z and lands on the
  // +z face.
  EXPECT_EQ(sideOf(2000, {0, 0, -1}, {0, 1.3f, 0.12f}), 1) << "a hit from ahead";
  EXPECT_EQ(Triggers(), std::vector{ids.Damage});
  EXPECT_EQ(sideOf(2005, {0, 0, 1}, {0, 1.3f, -0.12f}), 0) << "too soon after the last reaction";
  // The clock still stands at 2005, and another update doesn't turn the refused hit into a
  // reaction.
  impacts->Update();
  EXPECT_EQ(Triggers(), std::vector<int32_t>());
  EXPECT_EQ(sideOf(2100, {0, 0, 1}, {0, 1.3f, -0.12f}), 2) << "a hit from behind";
  EXPECT_EQ(sideOf(2200, {1, 0, 0}, {-0.2f, 1.3f, 0}), 3) << "a hit from the left";
  EXPECT_EQ(sideOf(2300, {-1, 0, 0}, {0.2f, 1.3f, 0}), 4) << "a hit from the right";

  // A client gets its reactions from the server. A reaction that comes too soon after the last is only delayed.
  auto& state = *world->Get<ImpactAnimationState>(character);
  // The last reaction began at 2300. This one is held at 2312, 12 ticks later, and starts at 2320,
  // 20 ticks later.
  state.TriggerDamage(5, 2310);
  tick = 2312;
  impacts->Update();
  EXPECT_FALSE(state.DoStartAnimation);
  tick = 2320;
  impacts->Update();
  EXPECT_TRUE(state.DoStartAnimation);
  // The flag is up for a single update, which keeps the writer from starting the same reaction
  // twice.
  impacts->Update();
  EXPECT_FALSE(state.DoStartAnimation);
}

}  // namespace battle
