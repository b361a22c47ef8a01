/*
 * Plays the effects of weapons without a raid: sounds, muzzle flashes, shells and barrel smoke.
 * Take creates the weapon's entity and links it to its model, a test then changes the weapon's
 * state, and Frame advances the clock, updates the two effect systems and plays back deferred
 * commands. The results are read from the sound system through Listen, from the objects pool
 * through CountShown and from the world through Shells. Shots and actions are dated one tick ahead
 * because Frame moves the clock before the systems look.
 */
#include <gtest/gtest.h>

#include "battle/raid/Register.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/weapons/WeaponFxSystem.h"
#include "battle/rules/weapons/WeaponModules.h"
#include "battle/stage/effects/VisualFxLodGroup.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "core/events/EventManager.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/data/GameplayConstantsData.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/Register.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {
namespace {

using core::UniqueId;
using Sounds = std::vector<std::string>;

const UniqueId kRifle = *UniqueId::Parse("17e00000-0000-4000-8000-000000000005");
const UniqueId kPistol = *UniqueId::Parse("17e00000-0000-4000-8000-000000000020");
const UniqueId kKnife = *UniqueId::Parse("17e00000-0000-4000-8000-000000000047");

// The packaged weapons as a player holds them, without the player.
class WeaponFxTest : public testing::Test, ISoundSystemVisitor {
 protected:
  explicit WeaponFxTest(engine::WorldKind kind = engine::WorldKind::Client)
      : world(engine::Worlds::Create("Raid", kind, Systems())) {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    for (const auto registerTypes :
         {core::RegisterTypes, items::RegisterTypes, meta::RegisterTypes, battle::RegisterTypes})
      registerTypes(engine::TypeRegistry::Shared());
    repositories.emplace();
    session.emplace(true, world, *repositories->GetRepository<items::IItemTemplatesRepository>(), channel.Processor(),
                    events);
    sounds.Initialize();
    world.SetSingle(net::GlobalGameTime());
    Time().SetTickRate(30);
    // Starting well above zero leaves room for ticks in the past, such as the 90 in
    // ShotIsShownOnce.
    Time().Tick = Time().PredictedTick = 100;
    engine::ScopeBuilder builder;
    builder.Instance(pool);
    builder.Instance(*repositories->GetRepository<items::IGameplayConstantsDataRepository>())
        .As<items::IGameplayConstantsDataRepository>();
    scope = builder.Build();
    // Frame updates them in this order, the initialization first.
    systems = {&world.GetOrCreate<WeaponFxInitSystem>(), &world.GetOrCreate<WeaponFxSystem>()};
    world.Inject(*scope);
  }
  ~WeaponFxTest() override {
    // The session uses the world, so it goes first. The world is held by reference, and no member
    // would dispose of it.
    session.reset();
    world.Dispose();
  }

  static engine::SystemRegistry Systems() {
    engine::SystemRegistry systems;
    engine::RegisterBridgeSystems(systems);
    return systems;
  }
  net::GameTime& Time() { return world.Single<net::GlobalGameTime>()->Time; }
  void Take(const UniqueId& templateId, const char* address) {
    model = Instantiate(app.LoadTemplate(address));
    model->Find<TrackableSoundEventsPlayer>()->SetSoundSystem(sounds);
    const items::ItemPtr item = session->ItemsManager().Create(templateId);
    weapon = world.Create(WeaponInterpolatedState(), WeaponPredictedState{.AmmoInClip = 5}, Weapon(),
                          UsableItem{.ItemId = item->Id()}, ItemLink{item},
                          WeaponAttributesState{.ShotSoundMaxDistanceMultiplier = 1});
    LinkCompanion(weapon, *model, TransformationCopyType::SceneObjectToEntity, world);
    // The first frame lets the systems get to know the weapon, and Listen throws away what sounded
    // meanwhile, so a test starts in silence.
    Frame();
    Listen();
  }
  void Frame(uint32_t ticks = 1) {
    // Adds to PredictedTick, then copies the sum to Tick, so the two stay equal.
    Time().Tick = Time().PredictedTick += ticks;
    for (engine::System* system : systems) system->Update();
    // The systems are updated by hand, so the commands deferred to these two points have to be
    // played by hand as well.
    for (const auto point : {engine::Point::EndInitialization, engine::Point::EndSimulation})
      world.Commands(point).Play();
  }
  void Shoot() {
    // The tick that Frame is about to reach: after Take the clock stands at 101, so the first shot
    // is dated 102.
    world.Get<WeaponInterpolatedState>(weapon)->FireTick = Time().Tick + 1;
    Frame();
  }
  // The sounds since the last call.
  Sounds Listen() {
    // The return below moves from the vector, which leaves its content unspecified.
    _heard.clear();
    sounds.Visit(*this);
    // Stopped sounds aren't visited again, so the next call doesn't report them a second time.
    sounds.StopAll();
    return std::move(_heard);
  }
  // Instances that have left the pool and haven't come back: its size less the free ones.
  uint32_t CountShown(const char* effect) {
    const engine::SceneObject& prototype = app.LoadTemplate(effect).Root();
    return pool.GetPoolSize(prototype) - pool.GetFreeInstancesCount(prototype);
  }
  // Shells are told by their velocity, which the weapon's own entity doesn't have.
  std::vector<engine::Entity> Shells() {
    return engine::EntityQuery(world.NewQuery().All<engine::Velocity>()).ToList();
  }

  engine::HeadlessApp app;
  std::optional<ProgramRepositories> repositories;
  engine::World& world;
  net::OperationChannel channel{world};
  core::EventManager events;
  std::optional<BattleSession> session;
  ServerSoundSystem sounds;
  ObjectsPool pool;
  std::unique_ptr<engine::Scope> scope;
  std::vector<engine::System*> systems;
  engine::SceneObject* model = nullptr;
  engine::Entity weapon;

 private:
  void VisitPlayingEvent(core::Handle, const SoundEvent& soundEvent, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, engine::Vec3, float, float) override {
    _heard.push_back(soundEvent.Object().Name());
  }
  Sounds _heard;
};

struct ServerWeaponFxTest : WeaponFxTest {
  ServerWeaponFxTest() : WeaponFxTest(engine::WorldKind::Server) {}
};

}  // namespace

TEST_F(WeaponFxTest, WeaponsSoundDifferent) {
  const std::tuple<UniqueId, const char*, const char*> cases[] = {
      {kRifle, "Items/PatrolRifle", "Shot"}, {kPistol, "Items/Pistol", "PistolShot"}, {kKnife, "Items/Knife", "Swing"}};
  for (const auto& [id, address, sound] : cases) {
    Take(id, address);
    Shoot();
    EXPECT_EQ(Listen(), Sounds{sound});
    // Otherwise the systems would go on with this weapon beside the next one.
    world.Destroy(weapon);
  }
}

TEST_F(WeaponFxTest, ShotIsShownOnce) {
  Take(kRifle, "Items/PatrolRifle");
  Shoot();
  EXPECT_EQ(CountShown("Effects/MuzzleFlash"), 1u);
  ASSERT_EQ(Shells().size(), 1u);
  const engine::Velocity velocity = *world.Get<engine::Velocity>(Shells()[0]);
  EXPECT_GT(velocity.linear.x, 0.5f) << "shells fly to the right of the weapon";
  EXPECT_GT(engine::Length(velocity.angular), 0.5f);
  // The server has corrected the prediction, and the client plays the same shot again.
  auto& state = *world.Get<WeaponInterpolatedState>(weapon);
  // The shot was at tick 102. At 103 the weapon seems to have fired at 90, and at 104 the old tick
  // is back; it must be recognised as already shown.
  const uint32_t fireTick = std::exchange(state.FireTick, 90);
  Frame();
  state.FireTick = fireTick;
  Frame();
  // Covers the time since Take, so a repeated shot would be heard twice.
  EXPECT_EQ(Listen(), Sounds{"Shot"});
  EXPECT_EQ(CountShown("Effects/MuzzleFlash"), 1u);
  EXPECT_EQ(Shells().size(), 1u);
}

TEST_F(WeaponFxTest, TheBarrelSmokesOnceUntilTheNextShot) {
  Take(kRifle, "Items/PatrolRifle");
  Shoot();
  // At 30 ticks a second the smoke comes two seconds after the shot: not yet after 59 frames, but
  // after 60.
  for (int i = 0; i < 59; ++i) Frame();
  EXPECT_EQ(CountShown("Effects/BarrelSmoke"), 0u);
  Frame();
  const uint32_t smoke = CountShown("Effects/BarrelSmoke");
  EXPECT_TRUE(smoke == 1 || smoke == 2) << smoke;
  // Longer than the two seconds the first smoke took, so a second one would have begun by the end.
  for (int i = 0; i < 70; ++i) Frame();
  EXPECT_EQ(CountShown("Effects/BarrelSmoke"), smoke);
  Shoot();
  EXPECT_EQ(CountShown("Effects/BarrelSmoke"), 0u);
}

TEST_F(WeaponFxTest, FarAwayLessIsShown) {
  Take(kRifle, "Items/PatrolRifle");
  auto& visual = *model->Find<WeaponVisual>();
  visual.SetVisualFxLodGroup(VisualFxLodGroup::LodTwo);
  Shoot();
  EXPECT_EQ(CountShown("Effects/MuzzleFlash"), 1u);
  EXPECT_TRUE(Shells().empty());
  visual.SetVisualFxLodGroup(VisualFxLodGroup::Culled);
  Shoot();
  // The first flash is still out, so a count of one means that the culled shot added none.
  EXPECT_EQ(CountShown("Effects/MuzzleFlash"), 1u);
  EXPECT_EQ(Listen(), (Sounds{"Shot", "Shot"}));
}

TEST_F(WeaponFxTest, OperatingAWeaponSounds) {
  Take(kRifle, "Items/PatrolRifle");
  auto& state = *world.Get<WeaponInterpolatedState>(weapon);
  auto& predicted = *world.Get<WeaponPredictedState>(weapon);
  const auto act = [&](Weapon::Action action) {
    state.SetAction(action, Time().Tick + 1);
    // More than one frame, so that an action that sounds again in the next frame is noticed.
    for (int i = 0; i < 3; ++i) Frame();
    return Listen();
  };
  EXPECT_EQ(act(Weapon::Action::Charge), Sounds{"Charge"});
  EXPECT_EQ(act(Weapon::Action::ReloadWithAmmoCharged), Sounds{"Reload"});
  EXPECT_EQ(act(Weapon::Action::ReloadMagazineWithSingleCartridge), Sounds());
  for (const auto& [mode, sound] : {std::pair(Weapon::GripMode::AimDownSight, "GoInAdsMode"),
                                    std::pair(Weapon::GripMode::Aiming, "GoOutAdsMode")}) {
    state.GripMode = mode;
    Frame();
    EXPECT_EQ(Listen(), Sounds{sound});
  }
  // Five cartridges are in the clip, so the pull makes no click.
  predicted.FireStartTick = Time().Tick + 1;
  Frame();
  EXPECT_EQ(Listen(), Sounds());
  // The trigger is still held from the same FireStartTick when the clip runs dry.
  predicted.AmmoInClip = 0;
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(Listen(), Sounds{"NoAmmoShot"}) << "a held trigger clicks only once";

  // A new id belongs to no known template; that it is set is enough for the silenced sound.
  world.Add(weapon, WeaponModulesChangedEvent{.SilencerTemplateId = UniqueId::New()});
  Shoot();
  EXPECT_EQ(Listen(), Sounds{"SilencedShot"});
  EXPECT_FALSE(world.Has<WeaponModulesChangedEvent>(weapon));
}

TEST_F(ServerWeaponFxTest, ServersOnlyPlaySounds) {
  Take(kRifle, "Items/PatrolRifle");
  Shoot();
  EXPECT_EQ(Listen(), Sounds{"Shot"});
  // A size of zero means that no flash was ever made, not just that none is out.
  EXPECT_EQ(pool.GetPoolSize(app.LoadTemplate("Effects/MuzzleFlash").Root()), 0u);
  EXPECT_TRUE(Shells().empty());
}

}  // namespace battle
