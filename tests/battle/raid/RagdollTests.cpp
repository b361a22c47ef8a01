/*
 * Lets a dead character's figure fall as a ragdoll and checks that it comes to rest, wakes, loses
 * limbs and gets up again. The fixture builds a client world with the ragdoll systems, a floor and
 * one living character. Tests then call Die, let time pass with Run, and look at bone positions,
 * components and the number of bodies in physics. A frame raises the tick and runs the world, the
 * app and the late update in that order. Die, Figure and At need a figure that is already linked.
 * The last test checks hit directions without a world.
 */
#include "battle/raid/Register.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/dissect/BodyDissection.h"
#include "battle/rules/ragdoll/CharacterRagdollImpactSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollInitSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollLateUpdate.h"
#include "battle/rules/ragdoll/CharacterRagdollSpawnSystem.h"
#include "battle/rules/ragdoll/CharacterRagdollUpdateSystem.h"
#include "battle/rules/ragdoll/RagdollSystems.h"
#include "battle/rules/ragdoll/RagdollUtils.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battletest/ProgramRepositories.h"
#include "core/Register.h"
#include "core/config/ConfigVarManager.h"
#include "engine/anim/Animator.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "items/Register.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/Register.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;
using engine::Vec3;

// Replaces the game's group, which asks the network for the time. Here a frame is a tick.
class AfterPredictionSystemGroup final : public engine::SystemGroup {
 public:
  // The macro has to declare Describe, as the class body holds no other declaration for the
  // definition below.
  ENGINE_TYPE(AfterPredictionSystemGroup)
};
void AfterPredictionSystemGroup::Describe(engine::TypeBuilder<AfterPredictionSystemGroup>& t) {
  t.Base<engine::SystemGroup>();
}

// The program's own figure and ragdoll, on a floor.
struct RagdollTest : testing::Test {
  static constexpr int kTickRate = 60;

  explicit RagdollTest(const char* slowAsset = "") {
    // Comes before a figure is asked for, so that an asset named here stays pending until a test
    // decides on it.
    app.Assets().Hold(slowAsset);
    engine::TypeRegistry& types = engine::TypeRegistry::Shared();
    for (const auto registerTypes : {engine::RegisterBridgeTypes, core::RegisterTypes, items::RegisterTypes,
                                     meta::RegisterTypes, battle::RegisterTypes})
      registerTypes(types);
    // The repositories read their data while they are constructed, so the types have to be
    // registered by now.
    repositories.emplace();
    battle::RegisterConfigVars(configVars);
    engine::SystemRegistry systems;
    systems.Add<engine::FixedStepGroup, AfterPredictionSystemGroup, CharacterRagdollSystemGroup>();
    systems.Add<CharacterRagdollInitSystem, CharacterRagdollSpawnSystem, CharacterRagdollImpactSystem,
                CharacterRagdollUpdateSystem, CharacterRagdollRollbackSystem, CharacterRagdollCollisionSystem>();
    engine::RegisterPhysicsSystems(systems);
    engine::RegisterBridgeSystems(systems);
    world = &engine::Worlds::Create("Raid", engine::WorldKind::Client, systems);
    world->Initialization().Append(world->GetOrCreate<HybridCompanionSystem>());
    engine::ScopeBuilder builder;
    builder.Instance(*repositories->GetRepository<items::IItemTemplatesRepository>());
    builder.Instance(*repositories->GetRepository<items::IGameplayConstantsDataRepository>());
    scope = builder.Build();
    world->Inject(*scope);
    net::GameTime time;
    time.SetTickRate(kTickRate);
    world->SetSingle(net::GlobalGameTime{time});
    DamageSystemConfigurator::ApplyConfiguration(*world);
    // The box is 1 high and centred at -0.5, so its top is the plane y = 0, from which the tests
    // measure bone heights. It reaches 20 to each side and so also carries the character that a
    // test puts at x = 8.
    world->Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                  engine::Collider::Box({.size = {40, 1, 40}}, {.belongsTo = 1}));
    lateUpdate.emplace(*world);
    lateUpdate->Start();

    character = CreateCharacter({});
    RequestFigure();
    // At 60 ticks a second these are 12 frames, in which the figure is loaded and linked.
    // AddHitColliders needs it, because Figure dereferences the companion.
    Run(0.2f);
    AddHitColliders(*world, character, Figure());
  }
  // The world is held by a plain pointer, so it is disposed of by hand. This body runs before the
  // members are destroyed, so the scope and the repositories that were injected into the world
  // still exist.
  ~RagdollTest() override { world->Dispose(); }

  Entity CreateCharacter(Vec3 position) {
    const auto id = core::UniqueId::Parse("b4149a55-0e3a-4349-9486-2fc327726860").value();
    const items::Item& human = repositories->GetRepository<items::IItemTemplatesRepository>()->GetData(id);
    const Entity created =
        world->Create(engine::Position{position}, engine::Rotation(), CharacterBase{.TemplateId = id},
                      CharacterSettings{human.GetComponent<items::CharacterComponent>()->SettingsData()},
                      net::PlayerId{7}, HealthState(), PhysicsImpacts(), ItemLink{std::make_shared<items::Item>()});
    // The tests of lost limbs cut off part 1 and expect the left arm to go.
    world->Add(created, BodyPartsList{{.Id = 0}, {.Id = 1}, {.Id = 2}, {.Id = 3}, {.Id = 4}, {.Id = 5}});
    return created;
  }
  // Works on the character member. A test that wants a figure for another character has to assign
  // the member first.
  void RequestFigure() {
    world->Add(character,
               HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, "Characters/Humanoid"});
  }
  void Frame() {
    net::GameTime& time = world->Single<net::GlobalGameTime>()->Time;
    time.InterpolationTick = ++time.Tick;
    world->Update(1.0 / kTickRate);
    app.Step(1.0 / kTickRate);
    lateUpdate->LateTick();
  }
  void Run(float seconds) {
    // The product is cut to a whole number: 0.2 s give 12 frames, and 14.5f / kTickRate gives 14,
    // where the extra half keeps a rounding error from costing a frame.
    for (int i = 0; i < static_cast<int>(seconds * kTickRate); ++i) {
      // The flag follows IsDeadState from frame to frame, so the animator also learns of a death
      // that is taken back. Before the link exists there is no figure to tell.
      if (world->Has<HybridCompanionLink>(character))
        Figure().Find<engine::Animator>()->SetBool(engine::AnimHash("Death"), world->Has<IsDeadState>(character));
      Frame();
    }
  }
  // Gives the character a death at the current tick, whatever tick the caller passed. HealthState
  // gets the same tick, which stands for a confirmed death; one test sets it back to 0 to have the
  // death undone.
  void Die(IsDeadState death = {}) {
    death.RagdollEnabled = true;
    death.Tick = world->Single<net::GlobalGameTime>()->Time.Tick;
    world->Get<HealthState>(character)->DeathTick = death.Tick;
    world->Add(character, death);
    auto& animator = *Figure().Find<engine::Animator>();
    // Set before the trigger, so that the animation that the trigger starts can depend on the
    // side.
    animator.SetInt(engine::AnimHash("ImpactSide"), static_cast<int32_t>(death.ImpactSide));
    animator.SetTrigger(engine::AnimHash("DeathTrigger"));
  }
  engine::SceneObject& Figure() const { return *FindCompanion(*world, character); }
  bool IsRagdoll() const { return world->Has<AnimatorExclude>(character); }
  // Counts the bones that take part in physics now: 13 while the ragdoll is awake and 0 once it
  // rests, although the ragdoll entity still exists then.
  int CountBodies() const {
    return engine::EntityQuery(world->NewQuery().All<RagdollBoneLink, engine::InPhysics>()).Count();
  }
  Vec3 At(std::string_view bone) const { return Figure().FindChild(bone)->Position(); }

  engine::LogCapture log;
  core::ConfigVarManager configVars;
  std::optional<ProgramRepositories> repositories;
  engine::HeadlessApp app;
  std::unique_ptr<engine::Scope> scope;
  engine::World* world = nullptr;
  std::optional<CharacterRagdollLateUpdate> lateUpdate;
  Entity character;
};

TEST_F(RagdollTest, FallsAndComesToRestAndGetsUpAgainWhenWoken) {
  Die();
  Run(0.3f);
  EXPECT_FALSE(IsRagdoll()) << "the death animation comes before the ragdoll";
  Run(3);
  EXPECT_TRUE(IsRagdoll());
  EXPECT_TRUE(world->Has<InteractiveObject>(character));
  EXPECT_TRUE(world->Has<RagdollDisabledTag>(character));
  EXPECT_EQ(CountBodies(), 0);
  // The floor is at y = 0. More than 0.02 means that a bone didn't sink in, and less than 0.3 that
  // the body lies flat.
  for (const char* bone : {"Hips", "Spine", "Head", "LowerArm_L", "LowerArm_R", "Foot_L", "Foot_R"}) {
    EXPECT_GT(At(bone).y, 0.02f) << bone;
    EXPECT_LT(At(bone).y, 0.3f) << bone;
  }

  // Kept in a local, because the link goes away with the character and the last check still needs
  // the entity.
  const Entity ragdoll = world->Get<RagdollInstanceLink>(character)->Entity;
  // The command is recorded for the end of the simulation, so frames have to run before the bodies
  // are back.
  RagdollUtils::WakeUpRagdoll(world->Commands(engine::Point::EndSimulation), character, ragdoll);
  Run(0.1f);
  EXPECT_EQ(CountBodies(), 13);
  Run(5);
  EXPECT_EQ(CountBodies(), 0);

  world->Destroy(character);
  Frame();
  Frame();
  EXPECT_FALSE(world->Exists(ragdoll));
}

TEST_F(RagdollTest, CanBeSearchedAlsoWhenItSlidesTillTimeIsUp) {
  Die({.EnableRagdollInstantly = true});
  const engine::EntityQuery bones = world->NewQuery().All<RagdollBoneLink, engine::InPhysics>();
  for (int i = 0; i < 11 * kTickRate; ++i) {
    Frame();
    // Pushing the bones after each of the 660 frames keeps them from coming to rest, so the
    // ragdoll has to be stopped by its time limit, within 11 s. From then on the query finds no
    // bones and the push does nothing.
    Each(bones, [this](Entity bone) { world->Get<engine::Velocity>(bone)->linear = {0.4f, 0, 0}; });
  }
  EXPECT_EQ(CountBodies(), 0);
  EXPECT_TRUE(world->Has<InteractiveObject>(character));
}

TEST_F(RagdollTest, FallsAwayFromTheShot) {
  // The shot hits the front at a height of 1.3 and pushes towards -z, so the head has to end up
  // behind the starting point. It is noted before the death, so that the ragdoll finds it on
  // starting.
  world->Get<PhysicsImpacts>(character)->Add({.ImpactImpulse = {0, 0, -100}, .HitPosition = {0, 1.3f, 0.15f}});
  Die({.EnableRagdollInstantly = true});
  Run(3);
  EXPECT_LT(At("Head").z, -0.5f);
  EXPECT_LT(At("Head").y, 0.3f);
}

TEST_F(RagdollTest, LiesWhereItDiedForThoseWhoComeLater) {
  // The helpers read this member, so from here on they mean the second character.
  character = CreateCharacter({8, 0, 3});
  world->Get<HealthState>(character)->DeathTick = 1;
  world->Add(character, IsDeadState{.DeathPosition = {8, 0, 3}, .IsSpawnedDead = true, .Tick = 1});
  Run(0.2f);
  RequestFigure();  // figures are made one after the other
  Run(1);
  ASSERT_TRUE(IsRagdoll());
  EXPECT_LT(Distance(At("Hips"), Vec3{8, 0, 3}), 1.5f);
}

TEST_F(RagdollTest, LosesItsLimbs) {
  const auto shoulder = [this] { return Distance(At("Spine"), At("UpperArm_L")); };
  const float whole = shoulder();
  // The joint is marked as cut before the death, so the ragdoll has to start without it.
  FindBodyPart(*world->Get<BodyPartsList>(character), 1)->DismemberedJointTypes = BodyPartJointType::ToBodyConnection;
  Die({.IsSpawnedDead = true});
  Run(1.5f);
  EXPECT_GT(shoulder(), whole + 0.1f);
  EXPECT_NEAR(Distance(At("UpperArm_L"), At("LowerArm_L")), 0.27f, 0.03f) << "the cut-off arm doesn't fall apart";
  // The distance measured on the left shoulder also serves for the right one, as the figure is
  // symmetrical.
  EXPECT_NEAR(Distance(At("Spine"), At("UpperArm_R")), whole, 0.03f);
  const engine::EntityQuery colliders = world->NewQuery().All<BodyPartLink, engine::InPhysics>();
  Each(colliders, [this](Entity collider) { EXPECT_NE(world->Get<BodyPartLink>(collider)->Id, 1); });
  // Keeps the loop above from passing just because there were no colliders to look at.
  EXPECT_FALSE(colliders.IsEmpty());
}

TEST_F(RagdollTest, LosesLimbsCutOffAfterDeath) {
  const auto shoulder = [this] { return Distance(At("Spine"), At("UpperArm_L")); };
  const float whole = shoulder();
  Die({.EnableRagdollInstantly = true});
  Run(5);
  // The bodies have left physics here, so the arm can come off only if the cut sets the ragdoll
  // moving again.
  ASSERT_EQ(CountBodies(), 0);
  DissectUtils::DestroyBodyPartJoints(*world, world->Commands(engine::Point::EndSimulation), character,
                                      {{1, BodyPartJointType::ToBodyConnection}});
  Run(2);
  EXPECT_GT(shoulder(), whole + 0.1f);
  EXPECT_NEAR(Distance(At("Spine"), At("UpperArm_R")), whole, 0.03f);
}

TEST_F(RagdollTest, TakesOverWhenTheDeathAnimationHitsAnObstacle) {
  // The box spans 0 to 1.5 in height and 0.3 to 0.8 in z, so it stands right in front of the
  // character, who falls forward when hit from the back.
  world->Create(engine::Position{{0, 0.75f, 0.55f}}, engine::InPhysics(),
                engine::Collider::Box({.size = {2, 1.5f, 0.5f}}, {.belongsTo = 1}));
  Die({.ImpactSide = IsDeadState::AnimationSide::FromBack});
  Run(0.5f);
  EXPECT_TRUE(IsRagdoll());
}

TEST_F(RagdollTest, GetsUpWhenItsDeathIsNotConfirmed) {
  const Vec3 head = At("Head");
  Die({.EnableRagdollInstantly = true});
  world->Get<HealthState>(character)->DeathTick = 0;
  // After 14 frames the unconfirmed death still holds, and after 60 more it has to be undone. The
  // wait for a confirmation must therefore end between these two points.
  Run(14.5f / kTickRate);
  EXPECT_TRUE(IsRagdoll());
  EXPECT_LT(At("Head").y, head.y - 0.05f);
  Run(1);
  EXPECT_FALSE(IsRagdoll());
  EXPECT_FALSE(world->Has<IsDeadState>(character));
  EXPECT_EQ(CountBodies(), 0);
  EXPECT_LT(Distance(At("Head"), head), 0.05f);
}

struct LateRagdollTest : RagdollTest {
  static constexpr const char* kRagdoll = "Characters/HumanoidRagdoll";
  // The name is a static constant, so it can be passed to the base before this object's own part
  // exists.
  LateRagdollTest() : RagdollTest(kRagdoll) {}
};

TEST_F(LateRagdollTest, MissingRagdollFallsBackToTheAnimation) {
  Die();
  Run(1);
  EXPECT_TRUE(world->Get<IsDeadState>(character)->RagdollEnabled) << "the ragdoll may still come";
  app.FailLoad(kRagdoll);
  Run(0.2f);
  EXPECT_FALSE(world->Get<IsDeadState>(character)->RagdollEnabled) << log.Text();
}

TEST(RagdollUtils, KnowsFromWhichSideAHitCame) {
  using Side = IsDeadState::AnimationSide;
  // The character faces +x. A hit from +z then lies at a yaw of 0 - 90 = -90, which is the left.
  // Without a direction the front is taken, while a direction straight down gives the back.
  const engine::Quat toTheRight = engine::Quat::Euler(0, 90, 0);
  EXPECT_EQ(RagdollUtils::GetImpactSideFromDirection({}, toTheRight), Side::FromFront);
  EXPECT_EQ(RagdollUtils::GetImpactSideFromDirection({1, 0.5f, 0}, toTheRight), Side::FromFront);
  EXPECT_EQ(RagdollUtils::GetImpactSideFromDirection({0, 0, 1}, toTheRight), Side::FromLeft);
  EXPECT_EQ(RagdollUtils::GetImpactSideFromDirection({0, -1, 0}, toTheRight), Side::FromBack);
  // The borders belong to the sides: 44.9 is still the front but 45 is the right, and -135 is the
  // left.
  const std::pair<float, Side> yaws[] = {{44.9f, Side::FromFront}, {45, Side::FromRight},  {135, Side::FromRight},
                                         {180, Side::FromBack},    {-135, Side::FromLeft}, {-45, Side::FromLeft}};
  for (const auto& [yaw, side] : yaws) EXPECT_EQ(RagdollUtils::GetImpactSideFromYaw(yaw), side) << yaw;
}

}  // namespace battle
