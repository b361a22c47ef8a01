/*
 * Checks how game state reaches animators and how animator states and clips act back on the game.
 * Most tests play the small controller and figure defined here as JSON. Values go from property
 * lists on an entity into the animator, states change weights and tags when they are entered, and
 * clip events call methods on a recording component. Time moves only when a test steps the app,
 * the world or the animator itself, so blends can be checked at exact moments. Tests that create a
 * world dispose of it at the end.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/rules/character/FireBlocking.h"
#include "battle/rules/world/SceneObjectAnimation.h"
#include "battle/stage/animation/AnimationEventExtensions.h"
#include "battle/stage/animation/AnimationSystems.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/animation/AnimatorStateBehaviours.h"
#include "battle/stage/animation/ArmsAimingAnimator.h"
#include "battle/stage/animation/IKWeightAnimator.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/Register.h"
#include "engine/entity/SystemRegistry.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeBuilder.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

using engine::Animator;
using engine::DynamicList;
using engine::IkGoal;
using Utils::StringToHash;

namespace {

// Layer 0 is Base and layer 1 is Arms. Run names a layer Legs that doesn't exist, to provoke the
// warning, and has one weight entry without a name. Idle and Run switch without a blend, while the
// ways between Idle and Ready take 0.5 s, which the fire blocking test needs to look into the
// middle of a transition.
constexpr const char* kController = R"({"format": 1, "type": "AnimatorController",
  "parameters": {"Type": 0, "Angle": 0.0, "IsCalm": false, "Go": "trigger"}, "layers": [
  { "name": "Base", "start": "Idle", "states": [
    {"name": "Idle", "behaviours": [{"type": "TagsContainer"}, {"type": "Tags", "_tags": ["Calm", "Free"]}]},
    {"name": "Ready", "behaviours": [{"type": "Tags", "_tags": ["EnableFireBlocking"]}]},
    {"name": "Run", "behaviours": [
      {"type": "SetIKWeight", "_ikGoal": "LeftHand", "_positionWeight": 1, "_rotationWeight": 0.5, "_duration": 2},
      {"type": "SetLayerWeight", "_layerName": "Arms", "_weight": 0.5, "_duration": 1},
      {"type": "SetLayerWeight", "_layerName": "Legs"}, {"type": "SetLayerWeight"}]} ],
    "transitions": [{"from": "Idle", "to": "Run", "when": ["Go"]}, {"from": "Run", "to": "Idle", "when": ["IsCalm"]},
      {"from": "Idle", "to": "Ready", "when": ["Type == 1"], "duration": 0.5},
      {"from": "Ready", "to": "Idle", "when": ["Type == 0"], "duration": 0.5}] },
  { "name": "Arms", "states": [{"name": "Free"}] } ]})";

constexpr const char* kFigure = R"({"format": 1, "objects": [{"name": "Figure", "components": [
  {"id": "animator", "type": "Animator", "controller": {"asset": "Controller"}}, {"type": "IKWeightAnimator"},
  {"type": "AnimatorLinkAuthoring", "_animator": {"ref": "animator"}},
  {"type": "ArmsAimingAnimator", "_animator": {"ref": "animator"}, "_aimingAnglePropertyName": "Angle",
    "_aimReference": {"ref": "eyes"}}],
  "children": [{"id": "eyes", "name": "Eyes", "transform": {"position": [0, 1, 0]}}]}]})";

// Writes down each call with its argument, so a test can compare what was called and in what order
// with one string.
class Ear final : public engine::Component {
 public:
  ENGINE_TYPE(Ear)
  void Step(int foot) { heard += std::to_string(foot) + ' '; }
  void Sound(const std::string& name) { heard += name + ' '; }
  void Blink() { heard += "blink "; }

  std::string heard;
};
// Clip events find their methods by these names, so a method that isn't listed here can't be
// called by an event.
void Ear::Describe(engine::TypeBuilder<Ear>& t) {
  t.Base<engine::Component>();
  t.Method("Step", &Ear::Step);
  t.Method("Sound", &Ear::Sound);
  t.Method("Blink", &Ear::Blink);
}

// The log capture is declared before the app, so it is already listening when the app starts and
// still there when the app is torn down.
struct AnimationTest : testing::Test {
  AnimationTest() {
    engine::RegisterBridgeTypes(engine::TypeRegistry::Shared());
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    app.Assets().AddFile("Controller", kController);
    app.Assets().AddFile("Figure", kFigure);
    figure = Instantiate(app.LoadTemplate("Figure"));
    animator = figure->Find<Animator>();
  }
  // The path includes the layer, as in "Base.Run"; the bare name of a state has a different hash.
  bool IsIn(const char* state) const { return animator->CurrentState(0).path == StringToHash(state); }

  engine::LogCapture log;
  engine::HeadlessApp app;
  engine::SceneObject* figure = nullptr;
  Animator* animator = nullptr;
};

}  // namespace

TEST_F(AnimationTest, AnimatorsGetThePropertyListsInEveryUpdate) {
  engine::SystemRegistry systems;
  engine::RegisterBridgeSystems(systems);
  systems.Add<AnimationUpdateSystemGroup, CopyAnimatorPropertiesSystem>();
  engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Client, systems);
  // The conversion turns the figure's AnimatorLinkAuthoring into the one entity with an
  // AnimatorLink that the query below finds.
  engine::Conversion::ConvertEach(std::array{figure}, world);
  const engine::EntityQuery linked = world.NewQuery().All<AnimatorLink>();
  ASSERT_EQ(linked.Count(), 1);
  const engine::Entity entity = linked.First();
  // The world copies the lists into the animator first, and the app then plays it, so a trigger
  // takes effect within the same frame.
  const auto frame = [&] {
    world.Update(0.02);
    app.Step();
  };
  world.Add(entity, DynamicList<AnimatorIntProperty>{{StringToHash("Type"), 2}});
  // Angle is listed twice, and the later entry wins: the animator ends with 30.
  world.Add(entity, DynamicList<AnimatorFloatProperty>{{StringToHash("Angle"), 1}, {StringToHash("Angle"), 30}});
  world.Add(entity, DynamicList<AnimatorTriggerProperty>{{StringToHash("Go")}});
  world.Add(entity, DynamicList<AnimatorLayerWeight>{{1, 0.25f}});
  frame();
  EXPECT_EQ(animator->GetInt(StringToHash("Type")), 2);
  EXPECT_EQ(animator->GetFloat(StringToHash("Angle")), 30);
  EXPECT_NEAR(animator->LayerWeight(1), 0.25f, 0.01f);  // the next state goes on from this weight
  EXPECT_TRUE(IsIn("Base.Run"));

  // Each update sets the trigger again, until its entry resets it.
  const auto calmDown = [&] {
    animator->SetBool(StringToHash("IsCalm"), true);
    // Evaluates the animator alone. A whole frame would also run the world, which would set Go
    // again from the list still on the entity.
    animator->Evaluate(0.02f);
    animator->SetBool(StringToHash("IsCalm"), false);
    EXPECT_TRUE(IsIn("Base.Idle"));
  };
  calmDown();
  frame();
  EXPECT_TRUE(IsIn("Base.Run"));
  calmDown();
  animator->SetTrigger(StringToHash("Go"));
  // With true as its second value the entry clears the trigger instead of setting it, so the Go
  // set just before is lost and the figure stays in Idle.
  world.Add(entity, DynamicList<AnimatorTriggerProperty>{{StringToHash("Go"), true}});
  frame();
  EXPECT_TRUE(IsIn("Base.Idle"));

  // Properties that the lists no longer name keep their values.
  world.Add(entity, DynamicList<AnimatorFloatProperty>());
  // The copying system needs the full set of lists. With the integer list gone, even the Go
  // trigger in the other list isn't passed on.
  world.Remove<DynamicList<AnimatorIntProperty>>(entity);
  world.Add(entity, DynamicList<AnimatorTriggerProperty>{{StringToHash("Go")}});
  frame();
  EXPECT_EQ(animator->GetFloat(StringToHash("Angle")), 30);
  EXPECT_TRUE(IsIn("Base.Idle")) << "an animator with a missing list is left alone";
  world.Dispose();
}

TEST_F(AnimationTest, StatesBlendWeights) {
  auto& weights = *figure->Find<IKWeightAnimator>();
  EXPECT_EQ(weights.GetIKPositionWeight(IkGoal::LeftHand), 0);
  // With no weights to change, the component switches itself off after an update. A new request
  // switches it on again.
  app.Step(0.1);
  EXPECT_FALSE(weights.IsEnabled());
  animator->SetTrigger(StringToHash("Go"));
  // Enters Run without letting time pass, so the next step covers exactly 0.5 s of the blend. That
  // is a quarter of its 2 s: position 1 * 0.25 = 0.25 and rotation 0.5 * 0.25 = 0.125.
  animator->Evaluate(0);
  app.Step(0.5);
  EXPECT_FLOAT_EQ(weights.GetIKPositionWeight(IkGoal::LeftHand), 0.25f);
  EXPECT_FLOAT_EQ(weights.GetIKRotationWeight(IkGoal::LeftHand), 0.125f);
  EXPECT_LT(animator->LayerWeight(1), 1);
  EXPECT_GT(animator->LayerWeight(1), 0.5f);
  animator->SetBool(StringToHash("IsCalm"), true);  // leaving the state doesn't stop the change of weights
  // Together with the step before, this makes 2 s, the full length of the hand's blend. The
  // layer's blend of 1 s is over too and stays at its goal of 0.5.
  app.Step(1.5);
  EXPECT_EQ(weights.GetIKPositionWeight(IkGoal::LeftHand), 1);
  EXPECT_EQ(animator->LayerWeight(1), 0.5f);
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Layer Legs not found. Triggered in layer: 0"), 1);
  app.Step(0.1);
  EXPECT_FALSE(weights.IsEnabled());

  // New weights begin from the present weights, and at once.
  weights.SetIKWeight(IkGoal::LeftHand, 0, 0, 1);
  app.Step(0.5);
  // Half of the way from 1 to 0 has left the weight at 0.5. The new blend starts there, and half
  // of its way to 1 gives 0.75.
  weights.SetIKWeight(IkGoal::LeftHand, 1, 1, 1);
  app.Step(0.5);
  EXPECT_FLOAT_EQ(weights.GetIKPositionWeight(IkGoal::LeftHand), 0.75f);
  // A negative duration means no blend: the next update sets the full weight, however short it is.
  weights.SetIKWeight(IkGoal::LeftHand, 0.3f, 0.2f, -1);
  app.Step(0.01);
  EXPECT_EQ(weights.GetIKPositionWeight(IkGoal::LeftHand), 0.3f);
}

TEST_F(AnimationTest, FireCanBeBlockedInStatesThatSaySo) {
  engine::World& world = engine::Worlds::Create("Raid", engine::WorldKind::Client, engine::SystemRegistry());
  auto& system = world.Add(std::make_unique<FireBlockedActivationSystem>());
  const engine::Entity character = world.Create(FireBlockedUpdateSystem::Cache());
  Utils::LinkAnimatorToEntity(*animator, character, world);
  // The animator has to move before the system runs, since the system reads the state that the
  // animator has reached.
  const auto isActiveAfter = [&](float seconds) {
    animator->Evaluate(seconds);
    system.Update();
    return world.Get<FireBlockedUpdateSystem::Cache>(character)->IsFireBlockingActive;
  };
  EXPECT_FALSE(isActiveAfter(0.1f));
  // The container is a behaviour of Idle, yet it holds the tags of whichever states are playing,
  // so this one reference serves for the whole test.
  const auto& tags = *animator->GetBehaviour<TagsContainer>();
  EXPECT_TRUE(tags.ContainsTag(StringToHash("Free")));
  EXPECT_FALSE(tags.ContainsTag(StringToHash("EnableFireBlocking")));

  animator->SetInt(StringToHash("Type"), 1);
  // After 0.3 s of the 0.5 s blend the tag of Ready is already there, but blocking waits for the
  // end of the transition. On the way back it likewise stays active at 0.3 s and ends by 0.6 s.
  EXPECT_FALSE(isActiveAfter(0.3f)) << "the figure still raises the weapon";
  EXPECT_TRUE(tags.ContainsTag(StringToHash("EnableFireBlocking")));
  EXPECT_TRUE(isActiveAfter(0.3f));
  EXPECT_FALSE(tags.ContainsTag(StringToHash("Free")));
  animator->SetInt(StringToHash("Type"), 0);
  EXPECT_TRUE(isActiveAfter(0.3f));
  EXPECT_FALSE(isActiveAfter(0.3f));
  world.Dispose();
}

TEST_F(AnimationTest, ArmsRiseToTheTarget) {
  constexpr engine::Vec3 kEyes = {0, 1, 0}, kBehind = {0, 1, -1};
  struct Case {
    engine::Vec3 target, camera, barrel;
    float angle;
  };
  // In the last case the target, at z = 0.5, is nearer than the barrel at z = 1. The arms then aim
  // 10 m further along the line from the camera, at {0, 0, 10.5}. Seen from the eyes at height 1
  // that is 1 down and 10.5 ahead, about -5.4 degrees.
  const float beyond = std::atan2(-1.0f, 10.5f) * 57.29578f;  // to a point 10 m past the target, as the player sees it
  auto& aiming = *figure->Find<ArmsAimingAnimator>();
  const auto angle = [&] {
    app.Step();
    return animator->GetFloat(StringToHash("Angle"));
  };
  aiming.SetAimTarget({0, 6, 5}, kBehind, kEyes);
  EXPECT_EQ(angle(), 0) << "the aim is off at first";
  aiming.SetAimingEnabled(true);
  // The angle is taken at the eyes from height and forward distance: 5 up and 5 ahead give 45.
  // Moving the target 3 m sideways doesn't change it. A target exactly at the eyes has no
  // direction and gives 0.
  for (const Case& each :
       {Case{{0, 1, 5}, kBehind, kEyes, 0}, Case{{0, 6, 5}, kBehind, kEyes, 45}, Case{{3, 6, 5}, kBehind, kEyes, 45},
        Case{{0, 1 - 5 / std::sqrt(3.0f), 5}, kBehind, kEyes, -30}, Case{kEyes, kBehind, kEyes, 0},
        Case{{0, 0, 0.5f}, {0, 0, -1}, {0, 1, 1}, beyond}}) {
    aiming.SetAimTarget(each.target, each.camera, each.barrel);
    EXPECT_NEAR(angle(), each.angle, 0.01f);
  }
}

TEST_F(AnimationTest, RotationAnimatorTurnsItsObject) {
  app.Assets().AddFile("Fan", R"({"format": 1, "objects": [{"name": "Fan", "transform": {"rotation": [0, 0, 90]},
    "components": [{"type": "RotationAnimator", "_yForceDirection": 90, "_speedMultiplier": 2}]}]})");
  const engine::SceneObject& fan = *Instantiate(app.LoadTemplate("Fan"));
  const engine::Vec3 up = fan.GetTransform().Up();
  // Half a second at 90 degrees per second, doubled, is a quarter turn. The fan lies on its side,
  // so a turn about its own up axis brings its front to point at the sky; a turn about the world's
  // would leave it level.
  app.Step(0.5);
  EXPECT_LT(Distance(fan.GetTransform().Up(), up), 0.001f);
  EXPECT_LT(Distance(fan.GetTransform().Forward(), engine::Vec3::Up()), 0.001f);
}

TEST_F(AnimationTest, ClipEventsPassTheArgumentOfTheirMethod) {
  using ArgumentType = AnimationEventExtensions::ArgumentType;
  // The registry is shared by the whole process and another test adds Ear as well, so adding a
  // type again has to be harmless.
  engine::TypeRegistry::Shared().Add<Ear>();
  app.Assets().AddFile("Ear", R"({"format": 1, "objects": [{"name": "Ear", "components": [{"type": "Ear"}]}]})");
  engine::SceneObject& object = *Instantiate(app.LoadTemplate("Ear"));
  std::string& heard = object.Find<Ear>()->heard;
  // The event carries a number, a fraction and a text at once. The parameter of the method found
  // on the object decides which is passed. Blink takes none and Nothing doesn't exist, so both
  // have no argument type, and only the heard text tells them apart.
  engine::ClipEvent event{.intValue = 3, .floatValue = 0.5f, .text = "bang"};
  for (const auto& [function, type, text] : {std::tuple{"Step", std::optional(ArgumentType::Int), "3 "},
                                             std::tuple{"Sound", std::optional(ArgumentType::Text), "bang "},
                                             std::tuple{"Blink", std::optional<ArgumentType>(), "blink "},
                                             std::tuple{"Nothing", std::optional<ArgumentType>(), ""}}) {
    event.function = function;
    EXPECT_EQ(AnimationEventExtensions::GetArgumentType(event, object.Components()), type);
    AnimationEventExtensions::FireEvent(event, object, type);
    EXPECT_EQ(std::exchange(heard, ""), text);
  }
}

TEST_F(AnimationTest, StatesOfObjectsRaiseEachEventOnce) {
  engine::TypeRegistry::Shared().Add<Ear>();
  app.Assets().AddFile("Opens", R"({"format": 1, "type": "Clip", "wrap": "Hold", "length": 2,
    "events": [{"time": 0.5, "function": "Step", "int": 1}, {"time": 1.5, "function": "Step", "int": 2}]})");
  app.Assets().AddFile("Turns", R"({"format": 1, "type": "Clip", "wrap": "Loop", "length": 1,
    "events": [{"time": 0.5, "function": "Step", "int": 3}]})");
  app.Assets().AddFile("Hatch", R"({"format": 1, "objects": [{"name": "Hatch", "components": [{"type": "Ear"},
    {"id": "clips", "type": "ClipPlayer", "clips": [{"asset": "Opens"}, {"asset": "Turns"}]},
    {"type": "SceneObjectAnimationController", "_animation": {"ref": "clips"}, "_statesSettings": [
      {"StateId": 1, "Clip": {"asset": "Opens"}}, {"StateId": 2, "Clip": {"asset": "Turns"}}, {"StateId": 3}]}]}]})");
  const engine::SceneObject& hatch = *Instantiate(app.LoadTemplate("Hatch"));
  auto& controller = *hatch.Find<SceneObjectAnimationController>();
  std::string& heard = hatch.Find<Ear>()->heard;
  engine::LogCapture log;
  // Three calls each log an error: setting a time before there is a state, the unknown state 7,
  // and state 3, which has no clip.
  controller.SetCurrentTime(1, false);
  for (const int unknown : {7, 3}) controller.SetCurrentState(unknown);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "(stateId="), 3);
  // An event at exactly the new time is raised. Going back to 0.2 doesn't arm it again, so 0.6 is
  // silent, but a forced jump to 0.1 does, and the move to 2 raises both events. The looping clip
  // raises its event once a round, at 0.5 and again at 1.5.
  struct {
    int state;
    float time;
    bool forceSync;
    const char* heard;
  } const steps[] = {{1, 0.4f, false, ""},   {1, 0.5f, false, "1 "}, {1, 0.2f, false, ""},
                     {1, 0.6f, false, ""},   {1, 0.1f, true, ""},    {1, 2, false, "1 2 "},
                     {2, 0.6f, false, "3 "}, {2, 1.2f, false, ""},   {2, 1.6f, false, "3 "}};
  for (const auto& step : steps) {
    // The state is set before every time, even when it is unchanged. That must not restart the
    // clip, or events that were already raised would be heard twice.
    controller.SetCurrentState(step.state);
    controller.SetCurrentTime(step.time, step.forceSync);
    EXPECT_EQ(std::exchange(heard, ""), step.heard) << step.state << ' ' << step.time;
  }
}

}  // namespace battle
