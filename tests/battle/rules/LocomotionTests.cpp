/*
 * Runs the movement systems in a simulated server against one character and checks where it ends
 * up, how fast it moves and which phase and pose it reports. The fixture builds a floor and the
 * character and lets the bench settle. A typical test then writes wishes into LocomotionInput,
 * runs some frames and reads back LocomotionState and Position. Inputs stay in force from frame to
 * frame, so a test that wants a single press resets the field itself. The last test needs no
 * world: it calls LocomotionExtensions directly with chosen ticks.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/locomotion/CharacterMovementSettings.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/locomotion/LocomotionRules.h"
#include "battle/rules/locomotion/MovementSystems.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Replicas.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "net/Register.h"
#include "net/time/GameTime.h"

namespace battle {
namespace {

using engine::Vec3;

// A server's character on a floor. It follows its LocomotionInput.
class LocomotionTest : public testing::Test {
 protected:
  // The expectations below are worked out from these settings, above all the speed of 4, the
  // capsule radius of 0.35, the jump height of 1 and the rung distance of 0.3. Changing one of
  // them shifts the results of several tests.
  LocomotionTest() {
    world.SetSingle(net::GlobalGameTime());
    world.SetSingle(engine::LagCompensation{.server = 8});
    // The box is 1 high and centred at -0.5, so the floor's upper face lies at y = 0 and heights
    // in the tests are heights above the floor.
    AddBox({0, -0.5f, 0}, {60, 1, 60});
    LocomotionPoseSettings poses;
    for (auto& pose : poses.Poses)
      pose = {.ColliderHeight = 1.8f,
              .ColliderRadius = 0.35f,
              .ColliderCenter = {0, 0.9f, 0},
              .FreeData = {4, 15},
              .StrafeData = {4, 15}};
    // This has to be the crouching pose, because the crouch test expects a collider lower than
    // 1.3. Each centre is half its height, 0.6 for 1.2 and 0.9 for 1.8, which keeps the collider's
    // bottom at the character's own position in both poses.
    poses.Poses[1].ColliderHeight = 1.2f;
    poses.Poses[1].ColliderCenter = {0, 0.6f, 0};
    // The character collides with category 1, the one AddBox gives to its boxes.
    const engine::CollisionFilter filter{.belongsTo = 2, .collidesWith = 1};
    character = world.Create(engine::Position(), engine::Rotation(), LocomotionState(), LocomotionImpactState(),
                             LadderLocomotionData(), MoveResult(), MovementRequest(), engine::Predicted());
    world.Add(character,
              LocomotionInput{.MoveSpeed = 1, .JumpHeightModifier = 1, .DesiredMoveType = LocomotionMoveType::Strafe});
    world.Add(character, LocomotionSettings{.MoveSpeedThreshold = 0.001f,
                                            .GroundFriction = 13,
                                            .GroundAcceleration = 15,
                                            .AirFriction = 1,
                                            .AirAcceleration = 0.5f,
                                            .MinHeightToFall = 0.3f,
                                            .JumpAscentHeight = 1,
                                            .JumpAscentDuration = 0.2f,
                                            .JumpSpeedMultiplier = 1.25f,
                                            .LandingTouchDuration = 0.05f,
                                            .LandingFullDuration = 0.4f,
                                            .LadderClimbingPointsHeightDelta = 0.3f});
    world.Add(character, poses);
    world.Add(character, MovablePhysicalBody{.Gravity = {0, -9.81f, 0},
                                             .Mass = 80,
                                             .GroundDescentFactor = 1,
                                             .SkinWidth = 0.02f,
                                             .ContactTolerance = 0.1f,
                                             .MaxSlope = 0.8f,
                                             .MaxMovementSpeed = 40,
                                             .MaxIterations = 10,
                                             .CollisionFilter = filter});
    world.Add(character, engine::Collider::Capsule({}, filter));
    world.Add(character, engine::InPhysics());
    bench.AddClient();
    // These frames let the character come to rest on the floor before a test gives its first
    // input.
    bench.Frames(20);
  }

  // Static, because it runs in the initializer of bench, before the fixture's other members exist.
  static engine::BenchGame Game() {
    return {.addSystems = [](engine::SystemRegistry& r) {
      engine::RegisterPhysicsSystems(r);
      net::RegisterSystems(r);
      r.Add<MovementSystemGroup, LocomotionStateResolveSystem, LocomotionUpdateSystem, MovementCollisionsResolveSystem,
            LocomotionLateStateResolveSystem>();
    }};
  }
  void AddBox(Vec3 center, Vec3 size) {
    world.Create(engine::Position{center}, engine::Collider::Box({.size = size}, {.belongsTo = 1}),
                 engine::InPhysics());
  }
  // Another character, who stands still.
  engine::Entity AddSomebody(Vec3 place) {
    // End points at 0.35 and 1.45 with a radius of 0.35 make a capsule from 0 to 1.8, as tall as
    // the standing character. The entity gets no LocomotionState; a test that needs it to be
    // climbing adds one.
    return world.Create(engine::Position{place}, IsCharacterTag(), engine::InPhysics(),
                        engine::Collider::Capsule({{0, 0.35f, 0}, {0, 1.45f, 0}, 0.35f},
                                                  {.belongsTo = CollisionCategory::kCharacters}));
  }
  // State and Input return references into the world, so writing through them changes the
  // character, while Position returns a copy. All three dereference the component pointer
  // unchecked and rely on the constructor having added the component.
  LocomotionState& State() { return *world.Get<LocomotionState>(character); }
  LocomotionInput& Input() { return *world.Get<LocomotionInput>(character); }
  Vec3 Position() { return world.Get<engine::Position>(character)->value; }

  // The order matters: members are initialized from top to bottom, and world refers to the server
  // inside bench.
  engine::SimulationBench bench{Game()};
  engine::World& world = bench.Server().GetWorld();
  engine::Entity character;
};

TEST_F(LocomotionTest, CharactersWalkWhereTheyLookAndStop) {
  Input().LookYaw = 90;
  Input().InputVelocity = {0, 1};
  // One second at full speed would cover 4, so the bound of 3 leaves room for speeding up. The yaw
  // of 90 turns forward input into movement along x, which is why z has to stay at 0.
  bench.Frames(60);
  EXPECT_NEAR(Length(State().CurrentVelocity), 4, 0.1f);
  EXPECT_GT(Position().x, 3);
  EXPECT_NEAR(Position().z, 0, 0.01f);
  // The animator's velocity is relative to the look direction, so movement along the world's x
  // appears here as forward, which is y.
  EXPECT_NEAR(State().AnimatorLocalVelocity.y, 4, 0.2f);
  Input().InputVelocity = {};
  bench.Frames(40);
  // Compared exactly: the character has to come to a complete rest, not just become very slow.
  EXPECT_EQ(State().CurrentVelocity, Vec3());
  EXPECT_EQ(State().Phase, LocomotionPhase::OnGround);

  // The wall is 1 thick and centred 2 ahead, so its near face is 1.5 away and the capsule's radius
  // leaves 1.15 to walk. Raising the centre by 1 puts the bottom of the wall, which is 2 high, on
  // the floor.
  AddBox(Position() + Vec3{2, 1, 0}, {1, 2, 4});
  Input().InputVelocity = {0, 1};
  const float start = Position().x;
  bench.Frames(120);
  EXPECT_NEAR(Position().x, start + 1.5f - 0.35f, 0.1f) << "a wall stops the character";
}

TEST_F(LocomotionTest, LivingCharactersBlockEachOtherUnlessBothAreBots) {
  const engine::Entity other = AddSomebody({0, 0, 3});
  const auto walk = [&] {
    // Each walk starts again from the origin, so the results can be compared. Components that are
    // added or removed between the walks carry over to the next one.
    world.Get<engine::Position>(character)->value = {};
    Input().InputVelocity = {0, 1};
    bench.Frames(240);
    return Position().z;
  };
  // Two radii of 0.35 touch when the centres are 0.7 apart, at z = 2.3. The expected 2.2 is lower
  // by 0.1, the same amount as the fixture's ContactTolerance.
  EXPECT_NEAR(walk(), 2.2f, 0.05f);
  world.Add(other, CharacterBotOwner());
  EXPECT_NEAR(walk(), 2.2f, 0.05f);
  world.Add(character, CharacterBotOwner());
  EXPECT_GT(walk(), 4) << "two bots would block a door for ever";
  // The walker stops being a bot first, so that the last walk depends on the other's death and not
  // on the rule for two bots.
  world.Remove<CharacterBotOwner>(character);
  world.Add(other, IsDeadState());
  EXPECT_GT(walk(), 10);
}

TEST_F(LocomotionTest, JumpsRiseFallAndLand) {
  Input().InputVelocity = {0, 1};
  bench.Frames(30);
  Input().DesiredAction = LocomotionAction::Jump;
  bench.Frame();
  // The request lasts a single frame, so it can't ask for another jump on landing.
  Input().DesiredAction = LocomotionAction::None;
  EXPECT_EQ(State().Phase, LocomotionPhase::Jump);
  Input().InputVelocity = {0, -1};  // too late: characters can't steer in the air
  // Only changes of phase are recorded, so the list shows their order no matter how many frames
  // each one lasts. The limit of 150 frames ends the loop if the character doesn't land.
  std::vector<LocomotionPhase> phases = {LocomotionPhase::Jump};
  float highest = 0;
  const float start = Position().z;
  for (int i = 0; i < 150 && phases.back() != LocomotionPhase::OnGround; ++i) {
    bench.Frame();
    highest = std::max(highest, Position().y);
    if (phases.back() != State().Phase) phases.push_back(State().Phase);
  }
  EXPECT_EQ(phases, (std::vector{LocomotionPhase::Jump, LocomotionPhase::InAir, LocomotionPhase::Landing,
                                 LocomotionPhase::OnGround}));
  EXPECT_GT(highest, 0.9f);
  // The input has pointed backwards since take-off, so a gain of more than 1 shows that the speed
  // of the run was kept in the air.
  EXPECT_GT(Position().z, start + 1);
}

TEST_F(LocomotionTest, CrouchingCharacterStandsUpOnlyWithRoom) {
  Input().DesiredPose = LocomotionPose::Crouch;
  bench.Frame();
  EXPECT_EQ(State().Pose, LocomotionPose::Crouch);
  // The slab spans y from 1.4 to 1.8: the crouching collider of 1.2 fits below it, the standing
  // one of 1.8 doesn't. It is added after the crouch because it would overlap a standing
  // character.
  AddBox({0, 1.6f, 0}, {2, 0.4f, 2});
  bench.Frame();
  Input().DesiredPose = LocomotionPose::Stand;
  bench.Frames(10);
  EXPECT_EQ(State().Pose, LocomotionPose::Crouch);
  EXPECT_LT(world.Get<engine::Collider>(character)->LocalBounds().max.y, 1.3f);
  // DesiredPose is still Stand. Walking out from under the slab, whose edge is 1 away, has to be
  // enough for the character to rise without a new request.
  Input().InputVelocity = {1, 0};
  bench.Frames(120);
  EXPECT_EQ(State().Pose, LocomotionPose::Stand);
}

TEST_F(LocomotionTest, MovingGroundCarriesCharacters) {
  const engine::Collider floor = engine::Collider::Box({.size = {4, 0.4f, 4}}, {.belongsTo = 1});
  const engine::Entity lift =
      world.Create(engine::Position{{0, 0.2f, 0}}, engine::Rotation(), engine::WorldMatrix(), engine::Velocity());
  PhysicsBodyFactory::CreateKinematicBody(lift, world, floor);
  // The platform's top is at 0.4, so the character drops the last 0.05 and has 30 frames to
  // settle.
  world.Get<engine::Position>(character)->value = {0, 0.45f, 0};
  bench.Frames(30);
  // Each velocity is held for 60 frames, one simulated second, so the ride should cover just that
  // vector. The lift isn't put back in between: its centre rises from 0.2 to about 1.2 and sinks
  // to about 0.4, which keeps it clear of the floor.
  for (const Vec3 velocity : {Vec3{1, 0, 0}, Vec3{0, 1, 0}, Vec3{0, -0.8f, 0}}) {
    const Vec3 start = Position();
    world.Get<engine::Velocity>(lift)->linear = velocity;
    bench.Frames(60);
    EXPECT_LT(Distance(Position(), start + velocity), 0.15f) << Position().x << ' ' << Position().y;
  }
}

TEST_F(LocomotionTest, CharactersClimbLadders) {
  const float top = 3;
  Ladder ladder;
  ladder.Bottom.AttachPoint.position = {3, 0.1f, 0};
  ladder.Upper.DetachPoint.position = {4, top, 0};
  ladder.Upper.FinishZoneHeight = top - 0.5f;
  const engine::Entity entity = world.Create(ladder);
  *world.Get<LadderLocomotionData>(character) = {.LadderEntity = entity, .StartPositionY = 0.1f};
  Input().DesiredPose = LocomotionPose::ClimbLadder;
  Input().DesiredAction = LocomotionAction::ClimbLadder;
  bench.Frames(3);
  ASSERT_EQ(State().Phase, LocomotionPhase::ClimbLadder);
  EXPECT_EQ(State().Pose, LocomotionPose::ClimbLadder);
  Input().InputVelocity = {0, 1};
  bench.Frames(10);
  // The input may end between two rungs. The frames without input give the character time to
  // finish the step.
  Input().InputVelocity = {};
  bench.Frames(30);
  // Rungs are counted from the attach height of 0.1 in steps of 0.3, the
  // LadderClimbingPointsHeightDelta of the fixture. A height of 0.7, for example, gives 2.
  const float rungs = (Position().y - 0.1f) / 0.3f;
  EXPECT_GT(rungs, 1);
  EXPECT_NEAR(rungs, std::round(rungs), 0.01f) << "the character stands on a rung";

  const float before = Position().y;
  // The other is put exactly where the climber is, so the capsules overlap completely, and
  // climbing on has to work all the same.
  const engine::Entity other = AddSomebody(Position());
  bench.Frames(3);
  Input().InputVelocity = {0, 1};
  bench.Frames(10);
  EXPECT_GT(Position().y, before + 0.1f) << "two who got on in the same moment can part";
  world.Destroy(other);
  // The impact is set to end 5 ticks ahead, and the climb goes on for 8 frames with the upward
  // input still held.
  world.Get<LocomotionImpactState>(character)->TickEnded = world.Tick() + 5;
  bench.Frames(8);
  EXPECT_EQ(State().Pose, LocomotionPose::ClimbLadder) << "pushes don't throw a character off the ladder";
  // This platform spans x from 3.5 to 8.5 and its top is at 2.95, just below the detach point at
  // (4, 3, 0). An x above 3.5 at the end therefore means that the character got off onto it.
  AddBox({6, top - 0.55f, 0}, {5, 1, 2});
  Input().DesiredAction = LocomotionAction::None;
  Input().InputVelocity = {0, 1};
  bench.Frames(90);
  EXPECT_EQ(State().Pose, LocomotionPose::Stand);
  EXPECT_GT(Position().x, 3.5f);
}

TEST_F(LocomotionTest, ClimbersStopAboveEachOtherButComeDownToWhoStandsBelow) {
  Ladder ladder;
  ladder.Bottom.AttachPoint.position = ladder.Bottom.DetachPoint.position = {3, 0.1f, 0};
  ladder.Bottom.FinishZoneHeight = 0.1f;
  ladder.Upper.FinishZoneHeight = 9;
  *world.Get<LadderLocomotionData>(character) = {.LadderEntity = world.Create(ladder), .StartPositionY = 0.1f};
  Input().DesiredPose = LocomotionPose::ClimbLadder;
  Input().DesiredAction = LocomotionAction::ClimbLadder;
  Input().InputVelocity = {0, 1};
  bench.Frames(60);
  // The other's capsule reaches up to 1.8, so a climber held up by it stays near that height; the
  // bound of 1.7 leaves some tolerance.
  const engine::Entity other = AddSomebody({3.1f, 0, 0});
  world.Add(other, LocomotionState{.Phase = LocomotionPhase::ClimbLadder});
  Input().DesiredAction = LocomotionAction::None;
  Input().InputVelocity = {0, -1};
  bench.Frames(90);
  EXPECT_GT(Position().y, 1.7f);
  // Only the phase changes; the other keeps its place. With the downward input still held, the
  // climber now gets to the bottom and stands.
  world.Get<LocomotionState>(other)->Phase = LocomotionPhase::OnGround;
  bench.Frames(90);
  EXPECT_EQ(State().Pose, LocomotionPose::Stand);
}

// Uses the packaged figure, which has the animations for getting on ladders and off them.
TEST_F(LocomotionTest, CharactersClimbOverTheEdge) {
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  RegisterRulesTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  LinkCompanion(character, *Instantiate(app.LoadTemplate("Characters/Humanoid")),
                TransformationCopyType::EntityToSceneObject, world);
  LocomotionSettings& settings = *world.Get<LocomotionSettings>(character);
  // Half a second is 30 frames, so the 35 frames below outlast getting on.
  settings.StartClimbLadderDurationTop = settings.FinishClimbLadderDurationTop = 0.5f;
  Ladder ladder;
  ladder.Upper = {.AnimStartPoint = {{0, 3, 1.05f}, {}}, .AttachPoint = {{0, 2.66f, 0}, {}}, .FinishZoneHeight = 2.66f};
  // The box's top is at y = 3 and its edge at z = 0.4. The animation's start point lies on top,
  // 0.65 behind the edge, and the attach point is in front of the edge and 0.34 lower.
  AddBox({0, 1.5f, 2.4f}, {4, 3, 4});
  *world.Get<LadderLocomotionData>(character) = {
      .LadderEntity = world.Create(ladder), .CurrentZone = LadderZone::Upper, .StartPositionY = 2.66f};
  Input().DesiredPose = LocomotionPose::ClimbLadder;
  Input().DesiredAction = LocomotionAction::ClimbLadder;
  bench.Frame();
  EXPECT_EQ(Position(), ladder.Upper.AnimStartPoint.position);
  Input().DesiredAction = LocomotionAction::None;
  bench.Frames(35);
  ASSERT_EQ(State().Phase, LocomotionPhase::ClimbLadder);
  EXPECT_LT(Distance(Position(), ladder.Upper.AttachPoint.position), 0.002f);

  Input().InputVelocity = {0, 1};
  float highestBeforeTheEdge = 0;
  for (int i = 0; i < 60 && State().Phase != LocomotionPhase::OnGround; ++i) {
    const Vec3 before = Position();
    bench.Frame();
    EXPECT_LT(Distance(before, Position()), 0.1f) << "the character moves on without a jump";
    // With a radius of 0.35 the capsule reaches the edge at z = 0.4 once its centre passes 0.05.
    // The value is overwritten each frame, so it ends as the last height before that point: the
    // character must have risen above 2.8 before it moves over the edge.
    if (Position().z < 0.4f - 0.35f) highestBeforeTheEdge = Position().y;
  }
  EXPECT_GT(highestBeforeTheEdge, 2.8f);
  EXPECT_NEAR(Position().z, 1.05f, 0.05f);
  EXPECT_EQ(State().Phase, LocomotionPhase::OnGround);
}

TEST_F(LocomotionTest, MovesAsTheAssetsSay) {
  engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
  RegisterRulesTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  engine::LogCapture log;
  // This asset covers three cases at once: a speed threshold of 0, a second entry for Crouch and
  // no entry for ClimbLadder.
  app.Assets().AddFile("High", R"({"format": 1, "type": "LocomotionSettingsAsset", "_jumpAscentHeight": 2,
    "_moveSpeedThreshold": 0, "_poseSettings": [{"Pose": "Crouch", "Settings": {"ColliderHeight": 1}},
      {"Pose": "Stand", "Settings": {"ColliderHeight": 1.8, "ColliderRadius": 0.35, "ColliderCenter": [0, 0.9, 0]}},
      {"Pose": "Crouch", "Settings": {"ColliderHeight": 9}}]})");
  // Without an entry for Stand, this asset has to be refused with an error, and the settings from
  // High stay in force.
  app.Assets().AddFile("Crouched", R"({"format": 1, "type": "LocomotionSettingsAsset", "_jumpAscentHeight": 9,
    "_poseSettings": [{"Pose": "Crouch", "Settings": {"ColliderHeight": 1}}]})");
  const auto wear = [&](const std::string& settings) {
    app.Assets().AddFile(settings + "Figure", R"({"format": 1, "objects": [{"name": "Figure", "components": [
      {"type": "CharacterMovementSettings", "_locomotionSettings": {"asset": ")" +
                                                  settings + "\"}}]}]}");
    Instantiate(app.LoadTemplate(settings + "Figure"))->Find<CharacterMovementSettings>()->ApplyTo(world, character);
  };
  wear("High");
  // The asset says 0, yet the character must end up with 0.001.
  EXPECT_EQ(world.Get<LocomotionSettings>(character)->MoveSpeedThreshold, 0.001f);
  const auto& poses = *world.Get<LocomotionPoseSettings>(character);
  EXPECT_EQ(poses.Get(LocomotionPose::Crouch).ColliderHeight, 1) << "the first entry for a pose counts";
  EXPECT_EQ(poses.Get(LocomotionPose::ClimbLadder).ColliderHeight, 1.8f) << "a pose without an entry is like Stand";
  wear("Crouched");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "pose"), 1);

  bench.Frame();
  Input().DesiredAction = LocomotionAction::Jump;
  float highest = 0;
  for (int i = 0; i < 40; ++i) {
    bench.Frame();
    highest = std::max(highest, Position().y);
  }
  // The range fits the 2 from High and excludes both the fixture's 1 and the 9 from the refused
  // asset.
  EXPECT_NEAR(highest, 2, 0.5f);
}

TEST(LocomotionRulesTest, PushesAddUpAndFade) {
  LocomotionImpactState impact;
  LocomotionExtensions::AddImpact(impact, {1, 0}, 4, 10, 100, 110);
  // At tick 105 the first push, which runs from 100 to 110, has 5 of its 10 ticks left, so its 4
  // has shrunk to 2. Those 5 ticks are added to the new end: 115 + 5 = 120.
  LocomotionExtensions::AddImpact(impact, {0, 1}, 2, 10, 105, 115);
  EXPECT_EQ(impact.ImpactLocalVelocity, (engine::Vec2{2, 2})) << "half of the first push is left";
  EXPECT_EQ(impact.TickEnded, 120u);
  // Tick 103 lies before the 105 of the previous push, so no time has passed for what is already
  // there: nothing fades, and 1 is added to x.
  LocomotionExtensions::AddImpact(impact, {1, 0}, 1, 10, 103, 113);
  EXPECT_EQ(impact.ImpactLocalVelocity, (engine::Vec2{3, 2})) << "the third push is reported late";
  LocomotionExtensions::AddImpact(impact, {1, 0}, 0, 0, 103, 103);
  EXPECT_EQ(impact.Deceleration, 10) << "a push without force lets the others fade";
  // Slowing by 10 for 0.1 seconds takes 1 off the 3 and leaves 2, so the first call returns true.
  // A further 0.3 seconds would take off 3, more than is left, and the second call returns false.
  impact = {.ImpactLocalVelocity = {0, 3}, .Deceleration = 10};
  EXPECT_TRUE(LocomotionExtensions::Decelerate(impact, 0.1f));
  EXPECT_NEAR(impact.ImpactLocalVelocity.y, 2, 1e-5f);
  EXPECT_FALSE(LocomotionExtensions::Decelerate(impact, 0.3f));
}

}  // namespace
}  // namespace battle
