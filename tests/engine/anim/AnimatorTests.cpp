/*
 * Runs controllers written as JSON on a small figure and checks states, transitions, blending,
 * layers, limbs and callbacks. The fixture registers the test types and adds three clips, then
 * each test calls Make before it touches the figure. Time moves either through the whole app with
 * Step or through the animator alone with Evaluate. Results are read from the bone's x and from
 * the listener's text. The clips hold the bone at 0, 4 and 8, so x tells which clip, or which mix
 * of them, is applied.
 */
#include <gtest/gtest.h>

#include "Listener.h"
#include "engine/anim/Animator.h"
#include "engine/math/Vector.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"

namespace engine {

namespace {

// Arm_L has no transform of its own, so the shoulder sits at the figure's position. The two arm
// parts are about 0.3 long each, and the elbow's z of 0.01 keeps the arm from being quite
// straight.
constexpr const char* kFigure = R"({"format": 1, "objects": [{"name": "Figure", "components": [
  {"type": "Listener"}, {"type": "Animator", "controller": {"asset": "Controller"}}],
  "children": [{"name": "Bone"}, {"name": "Other"},
    {"name": "Arm_L", "children": [{"name": "Elbow_L", "transform": {"position": [0.3, 0, 0.01]},
      "children": [{"name": "Hand_L", "transform": {"position": [0.3, 0, -0.01]}}]}]}]}]})";

// A clip that keeps a bone at the given x, and calls OnStep with that x in the middle of the clip.
std::string Still(int x, const char* more = "") {
  const std::string at = std::to_string(x);
  // `more` goes in as raw JSON before the closing brace, so it has to begin with a comma.
  return R"({"format": 1, "type": "Clip", "length": 1, "wrap": "Loop", "poses": [{"target": "Bone", "position": [[0, [)" +
         at + R"(, 0, 0]]]}], "events": [{"time": 0.5, "function": "OnStep", "int": )" + at + "}]" + more + "}";
}

struct AnimatorTest : testing::Test {
  AnimatorTest() {
    RegisterTestTypes();
    app.Assets().AddFile("Idle", Still(0));
    app.Assets().AddFile("Run", Still(4));
    app.Assets().AddFile("Busy", Still(8));
  }

  // Takes the inside of the parameters object and of the layers array, without their brackets.
  // Both files are added before the template is loaded, as the figure refers to the controller. A
  // second call doesn't remove the earlier figure; it only points the members at the new one.
  void Make(std::string_view parameters, const std::string& layers) {
    app.Assets().AddFile("Controller", R"({"format": 1, "type": "AnimatorController", "parameters": {)" +
                                           std::string(parameters) + R"(}, "layers": [)" + layers + "]}");
    app.Assets().AddFile("Figure", kFigure);
    figure = Instantiate(app.LoadTemplate("Figure"));
    animator = figure->Find<Animator>();
    listener = figure->Find<Listener>();
  }
  float BoneX() const { return figure->FindChild("Bone")->GetTransform().LocalPosition().x; }
  // Empties the record as well, so each check sees only the calls since the last one.
  std::string Heard() { return std::exchange(listener->heard, ""); }

  HeadlessApp app;
  // Null until Make has run. The fixture never deletes these objects.
  SceneObject* figure = nullptr;
  Animator* animator = nullptr;
  Listener* listener = nullptr;
};

// An open fragment: the caller puts a brace before it, then adds transitions and the closing
// brace. Notes write "+text" on entering a state and "-text" on leaving it. Run has no note and no
// tag, so only its steps are heard.
constexpr const char* kStates = R"("name": "Base", "start": "Idle", "states": [
  {"name": "Idle", "tag": "Calm", "clip": "Idle", "behaviours": [{"type": "Note", "text": "idle"}]},
  {"name": "Busy", "tag": "Busy", "clip": "Busy", "behaviours": [{"type": "Note", "text": "busy"}]},
  {"name": "Run", "clip": "Run"}])";

}  // namespace

TEST(AnimHash, IsTheUsualCrc) {
  // This is the published check value of CRC-32 for these nine digits. Its top bit is set, hence
  // the cast to a negative int32_t.
  EXPECT_EQ(AnimHash("123456789"), static_cast<int32_t>(0xCBF43926));
  EXPECT_EQ(AnimHash(""), 0);
}

TEST_F(AnimatorTest, BothStatesCountDuringATransition) {
  Make(R"("Reload": "trigger", "IsArmed": false)", std::string("{") + kStates + R"(, "transitions": [
    {"from": "*", "to": "Busy", "when": ["Reload", "IsArmed"], "duration": 0.5}]})");
  // The transition needs both conditions. The trigger therefore waits through the first step, in
  // which only Idle is entered, and is used once IsArmed is true.
  animator->SetTrigger(AnimHash("Reload"));
  app.Step(0.25);
  EXPECT_EQ(Heard(), "+idle ");
  animator->SetBool(AnimHash("IsArmed"), true);
  app.Step(0.25);
  // Idle reaches 0.5 s here and still raises its event while it fades out.
  EXPECT_EQ(Heard(), "+busy step0 ");
  EXPECT_EQ(animator->TransitionDuration(0), 0.5f);
  // Until the transition is over, the state being left counts as the current one.
  EXPECT_EQ(animator->CurrentState(0).tag, AnimHash("Calm"));
  // 0.25 of 0.5 s have passed, so the bone is halfway between 0 and 8.
  EXPECT_EQ(BoneX(), 4);
  app.Step(0.25);
  // Busy has now run for 0.25 + 0.25 s, which brings its event before Idle's exit.
  EXPECT_EQ(Heard(), "step8 -idle ");
  EXPECT_EQ(animator->TransitionDuration(0), 0);
  EXPECT_EQ(animator->CurrentState(0).path, AnimHash("Base.Busy"));
  EXPECT_EQ(BoneX(), 8);
  app.Step(1);  // the trigger is used up, and "any state" never leads into the current state
  EXPECT_EQ(animator->CurrentState(0).tag, AnimHash("Busy"));
}

TEST_F(AnimatorTest, LongStepsPassThroughAllStatesThatFit) {
  Make(R"("Go": "trigger")", std::string("{") + kStates + R"(, "transitions": [
    {"from": "Idle", "to": "Busy", "when": ["Go"], "duration": 0.25},
    {"from": "Busy", "to": "Run", "exitTime": 1, "duration": 0.25},
    {"from": "Run", "to": "Run", "when": ["Go"]}]})");
  animator->SetTrigger(AnimHash("Go"));
  // One call has to play everything in order. Busy starts at 0 and Run at 1 s, when Busy reaches
  // its exit time, so Run has played 9 rounds of 1 s at the end. Had the used trigger fired Run's
  // transition to itself, that time would have started again.
  animator->Evaluate(10);
  // Run loops and repeats its step, so only the beginning of the record is compared.
  EXPECT_EQ(Heard().substr(0, 38), "+idle +busy -idle step8 -busy step4 st");
  EXPECT_EQ(animator->CurrentState(0).path, AnimHash("Base.Run"));
  EXPECT_NEAR(animator->CurrentState(0).normalizedTime, 9, 1e-4);
  EXPECT_EQ(BoneX(), 4);
}

TEST_F(AnimatorTest, StatesThatLeadIntoEachOtherAtOnceDontHang) {
  // Neither transition has a condition, an exit time or a duration, so both could follow each
  // other forever without time passing. The test asks only that Step returns and that something
  // was heard, not which state is left at the end.
  Make("", std::string("{") + kStates +
               R"(, "transitions": [{"from": "Idle", "to": "Busy"}, {"from": "Busy", "to": "Idle"}]})");
  app.Step(1);
  EXPECT_FALSE(Heard().empty());
}

TEST_F(AnimatorTest, ConditionsCompareParametersOfTheirKind) {
  struct Case {
    const char* condition;
    bool holds;
  };
  // Names may contain spaces, and the operator needs none around it: the last case compares 30
  // with -5.
  const Case cases[] = {{"IsArmed", true},    {"!IsArmed", false},       {"Type == 2", true},
                        {"Type != 2", false}, {"Type > 2", false},       {"Aiming Angle > 29", true},
                        {"Type <= 2", true},  {"Aiming Angle<-5", false}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.condition);
    // Each condition gets an app of its own, so no parameter or state carries over from the case
    // before.
    HeadlessApp own;
    own.Assets().AddFile("Idle", Still(0));
    own.Assets().AddFile("Busy", Still(8));
    own.Assets().AddFile("Run", Still(4));
    // The transition names no state to come from and is still taken from the start state. The
    // parameters start at false and 0, so cases such as "Type == 2" hold only if the setters below
    // worked.
    own.Assets().AddFile("Controller", std::string(R"({"format": 1, "type": "AnimatorController", "parameters":
      {"IsArmed": false, "Type": 0, "Aiming Angle": 0.0}, "layers": [{)") +
                                           kStates + R"(, "transitions": [{"to": "Run", "when": [")" + each.condition +
                                           R"("]}]}]})");
    own.Assets().AddFile("Figure", kFigure);
    Animator& tested = *Instantiate(own.LoadTemplate("Figure"))->Find<Animator>();
    tested.SetBool(AnimHash("IsArmed"), true);
    tested.SetInt(AnimHash("Type"), 2);
    tested.SetFloat(AnimHash("Type"), 7);  // "Type" is an int parameter: a float is ignored
    tested.SetFloat(AnimHash("Aiming Angle"), 30);
    // Setting a parameter the controller doesn't have must do no harm.
    tested.SetFloat(AnimHash("Unknown"), 30);
    tested.Evaluate(0.1f);
    EXPECT_EQ(tested.CurrentState(0).path == AnimHash("Base.Run"), each.holds);
  }
}

TEST_F(AnimatorTest, BlendsByParameters) {
  Make(R"("Speed": 0.0, "X": 0.0, "Y": 0.0)", R"({"name": "Base", "states": [{"name": "Move",
    "blend": {"by": "Speed", "clips": [[0, "Idle"], [1, "Run"], [3, "Busy"]]}}]},
    {"name": "Flat", "weight": 0, "states": [{"name": "Move",
      "blend": {"by": ["X", "Y"], "clips": [[0, 0, "Idle"], [1, 0, "Run"], [0, 1, "Busy"]]}}]})");
  // The clips sit at speeds 0, 1 and 3. A speed of 2 is halfway between the last two and gives (4
  // + 8) / 2 = 6; speeds outside 0..3 take the nearest clip.
  for (const auto& [speed, x] : {std::pair(0.5f, 2.0f), {1.0f, 4.0f}, {2.0f, 6.0f}, {9.0f, 8.0f}, {-1.0f, 0.0f}}) {
    animator->SetFloat(AnimHash("Speed"), speed);
    animator->Evaluate(0.1f);
    EXPECT_FLOAT_EQ(BoneX(), x) << speed;
  }
  // With a weight of 0 this layer had no effect so far; at 1 it replaces the base layer's pose.
  animator->SetLayerWeight(animator->LayerIndex("Flat"), 1);
  animator->SetFloat(AnimHash("Y"), 0.25f);
  animator->Evaluate(0.1f);
  // At (0, 0.25) Idle weighs 0.75 and Busy 0.25, so x is 0.25 * 8 = 2.
  EXPECT_FLOAT_EQ(BoneX(), 2);
  EXPECT_EQ(animator->LayerIndex("Nothing"), -1);
}

TEST_F(AnimatorTest, LayersOverrideAddAndKeepToTheirMask) {
  app.Assets().AddFile("Both", R"({"format": 1, "type": "Clip", "poses": [
    {"target": "Bone", "position": [[0, [10, 0, 0]]]}, {"target": "Other", "position": [[0, [10, 0, 0]]]}]})");
  app.Assets().AddFile("Nod", R"({"format": 1, "type": "Clip", "wrap": "Hold", "poses": [
    {"target": "Bone", "position": [[0, [5, 0, 0]], [1, [6, 0, 0]]], "rotation": [[0, [0, 10, 0]], [1, [0, 40, 0]]]}]})");
  Make("", R"({"name": "Base", "states": [{"name": "A", "clip": "Run"}]},
    {"name": "Half", "weight": 0.5, "mask": ["Bone"], "states": [{"name": "A", "clip": "Both"}]},
    {"name": "Add", "additive": true, "states": [{"name": "A", "clip": "Nod"}]})");
  animator->Evaluate(1);
  // Half the weight between 4 and 10 gives 7. The additive layer then adds its clip's change since
  // the first key, 6 - 5 = 1, not the value 6 itself.
  EXPECT_FLOAT_EQ(BoneX(), 7 + 1);
  // The clip moves Other to 10, but the mask names only Bone.
  EXPECT_EQ(figure->FindChild("Other")->Position(), Vec3());
  // Additive as well: 40 - 10 = 30 degrees.
  EXPECT_NEAR(figure->FindChild("Bone")->GetTransform().EulerDegrees().y, 30, 1e-3f);
}

TEST_F(AnimatorTest, LeadsALimbToItsGoal) {
  Make("",
       R"({"name": "Base", "ik": true, "states": [{"name": "A", "clip": "Idle"}]}, {"name": "Second", "states": []})");
  // Moves and turns the figure so that mixing up local and world space would miss the goals.
  figure->GetTransform().SetPose({5, 0, 5}, Quat::Euler(0, 30, 0));
  const Transform& hand = figure->FindChild("Hand_L")->GetTransform();
  listener->goalWeight = 1;
  // All goals are within reach, from an almost folded arm at 0.05 to an almost straight one at
  // 0.5999.
  for (const Vec3 way : {Vec3(0.2f, 0.3f, 0.1f), Vec3(-0.4f, 0, 0), Vec3(0, -0.05f, 0), Vec3(0, 0, 0.5999f)}) {
    listener->goal = figure->Position() + way;
    app.Step();
    EXPECT_LT(Distance(hand.Position(), listener->goal), 0.001f) << way.ToString();
    // The hand's rotation is a world rotation too: it stays the same although the figure is turned
    // by 30 degrees.
    EXPECT_LT(Angle(hand.Rotation(), Quat::Euler(0, 90, 0)), 0.1f);
  }
  listener->goal = figure->Position() + Vec3(0, 0, 4);  // the goal is out of reach: the arm stretches as far as it can
  app.Step();
  EXPECT_NEAR(Distance(hand.Position(), figure->Position()), 0.6f, 0.001f);
  // The callback gets the layer's index. Two calls in a row with 0 show that the second layer,
  // which doesn't ask for ik, is passed over.
  EXPECT_EQ(Heard().substr(0, 8), "ik0 ik0 ");
}

TEST_F(AnimatorTest, RootMotionMovesTheObjectUnlessItIsTaken) {
  // Poses without a target move the object itself. The loop ends where the next round starts, so a
  // full round must count as 2 forward, not as a return to 0.
  app.Assets().AddFile("Walk", R"({"format": 1, "type": "Clip", "wrap": "Loop", "poses": [
    {"position": [[0, [0, 0, 0]], [1, [0, 0, 2]]], "rotation": [[0, [0, 0, 0]], [1, [0, 90, 0]]]}]})");
  Make("", R"({"name": "Base", "states": [{"name": "A", "clip": "Walk"}]})");
  animator->Evaluate(1);
  EXPECT_NEAR(figure->Position().z, 2, 1e-4f);
  animator->Evaluate(1);  // the figure looks to the right by now
  EXPECT_LT(Distance(figure->Position(), Vec3(2, 0, 2)), 1e-3f);
  listener->takesMotion = true;
  animator->Evaluate(1);
  EXPECT_LT(Distance(figure->Position(), Vec3(2, 0, 2)), 1e-3f);
  // The motion is still reported when the listener takes it. It stays +2 along z although the
  // figure has turned, so it is relative to the figure.
  EXPECT_NEAR(animator->DeltaPosition().z, 2, 1e-4f);
}

TEST_F(AnimatorTest, RebindsAndStartsAnewWithItsObject) {
  Make(R"("Go": false)",
       std::string("{") + kStates + R"(, "transitions": [{"from": "Idle", "to": "Busy", "when": ["Go"]}]})");
  // Has to come before the first Evaluate: this is the pose the bone returns to when the figure is
  // switched off.
  figure->FindChild("Bone")->GetTransform().SetLocalPosition({1, 2, 3});
  animator->SetBool(AnimHash("Go"), true);
  animator->Evaluate(0.1f);
  EXPECT_EQ(BoneX(), 8);
  // Without a duration, the whole change of state happens within one call.
  EXPECT_EQ(Heard(), "+idle +busy -idle ");
  figure->SetActive(false);
  EXPECT_EQ(figure->FindChild("Bone")->Position(), Vec3(1, 2, 3));
  EXPECT_EQ(Heard(), "-busy ");
  figure->SetActive(true);
  // Parameters outlive the switch, but states don't: the path is 0 until the next evaluation
  // enters the start state.
  EXPECT_TRUE(animator->GetBool(AnimHash("Go")));
  EXPECT_EQ(animator->CurrentState(0).path, 0);
}

TEST_F(AnimatorTest, CallbacksMayResetTheAnimatorThatCallsThem) {
  app.Assets().AddFile("Blink", R"({"format": 1, "type": "Clip", "length": 1, "wrap": "Loop",
    "events": [{"time": 0.5, "function": "OnBlink"}]})");
  Make("", R"({"name": "Base", "states": [
      {"name": "A", "clip": "Idle", "behaviours": [{"type": "Note", "text": "a"}]}, {"name": "B", "clip": "Blink"}],
    "transitions": [{"from": "A", "to": "B", "exitTime": 1, "duration": 1}]})");
  animator->Evaluate(5);
  // B starts to fade in at 1 s, so at 1.5 s both Idle's second step and B's blink are due. The
  // blink resets the animator in the middle of the call: A is left and the remaining 3.5 s are
  // dropped, or another blink would follow at 2.5 s.
  EXPECT_EQ(Heard(), "+a step0 step0 blink -a ");
  animator->Evaluate(0.25f);
  EXPECT_EQ(Heard(), "+a ");
}

TEST_F(AnimatorTest, OverridesExchangeClipsAndKeepTheState) {
  Make("", R"({"name": "Base", "states": [{"name": "A", "clip": "Run"}]})");
  animator->Evaluate(0.5f);
  AssetHandle<Clip> busy = Load<Clip>("Busy");
  busy.Wait();
  // Keyed by the name of the clip to replace, here the one that state A plays.
  animator->SetClipOverrides({{"Run", busy.Result()}});
  animator->Evaluate(0.25f);
  EXPECT_EQ(BoneX(), 8);
  // 0.5 + 0.25: the exchange didn't restart the state.
  EXPECT_EQ(animator->CurrentState(0).normalizedTime, 0.75);
  animator->SetClipOverrides({});
  // Applies the pose without moving time on, which is enough to bring the original clip back.
  animator->Evaluate(0);
  EXPECT_EQ(BoneX(), 4);
}

TEST_F(AnimatorTest, OnceBehavioursActOncePerVisit) {
  Make(R"("Go": "trigger")", R"({"name": "Base", "states": [
      {"name": "A", "behaviours": [{"type": "LateNote", "delay": 0.5}]},
      {"name": "B", "behaviours": [{"type": "LateNote", "event": "Exit"}]}],
    "transitions": [{"from": "A", "to": "B", "when": ["Go"]}, {"from": "B", "to": "A", "when": ["Go"]}]})");
  app.Step(0.25);
  animator->SetTrigger(AnimHash("Go"));
  app.Step(0.5);  // state A is left before its behaviour's delay is over
  EXPECT_EQ(Heard(), "");
  animator->SetTrigger(AnimHash("Go"));
  app.Step(0.25);
  // This call comes from B, whose behaviour waits for its exit.
  EXPECT_EQ(Heard(), "late ");
  app.Step(0.25);
  app.Step(5);
  // The new visit to A counts its delay from zero again, and 5 more seconds bring no second call.
  EXPECT_EQ(Heard(), "late ");
  // Behaviours are found by their base type too.
  EXPECT_NE(animator->GetBehaviour<OnceBehaviour>(), nullptr);
}

TEST_F(AnimatorTest, RestsWhileUnseen) {
  struct Case {
    AnimatorCulling mode;
    bool isSeen, isHeadless;
    float x;
    const char* heard;
  };
  // Out of view, AlwaysAnimate still moves bones but skips the ik callback, CullUpdateTransforms
  // only raises events, and CullCompletely does nothing. A headless figure counts as seen, so a
  // server gets its full animation.
  const Case cases[] = {{AnimatorCulling::AlwaysAnimate, false, false, 4, "step4 "},
                        {AnimatorCulling::CullUpdateTransforms, false, false, 0, "step4 "},
                        {AnimatorCulling::CullCompletely, false, false, 0, ""},
                        {AnimatorCulling::CullCompletely, true, false, 4, "step4 ik0 "},
                        {AnimatorCulling::CullCompletely, false, true, 4, "step4 ik0 "}};
  for (const Case& each : cases) {
    Make("", R"({"name": "Base", "ik": true, "states": [{"name": "A", "clip": "Run"}]})");
    // The shape sits on a child, so the animator has to look for it below its own object.
    figure->FindChild("Bone")->AddComponent<Shape>().isSeen = each.isSeen;
    figure->SetHeadless(each.isHeadless);
    animator->SetCullingMode(each.mode);
    app.Step(0.75);
    EXPECT_EQ(BoneX(), each.x);
    EXPECT_EQ(Heard(), each.heard);
  }
}

TEST_F(AnimatorTest, FaultsInItsFileAreErrorsAndLeaveTheRest) {
  // Created before Make, so that errors from loading are captured as well.
  const LogCapture log;
  Make("", R"({"name": "Base", "states": [{"name": "A", "clip": "Run", "spead": 2}, {"name": "B", "clip": "Missing"}],
    "transitions": [{"from": "A", "to": "C"}, {"from": "A", "to": "B", "when": ["Unknown"]}]})");
  animator->Evaluate(0.1f);
  // State A plays on despite its unknown field and its transition to a state that doesn't exist.
  EXPECT_EQ(BoneX(), 4);
  for (const char* text : {"spead", "no clip Missing", "no state C", "no parameter Unknown"})
    EXPECT_EQ(log.Count(LogLevel::Error, text), 1) << text << '\n' << log.Text();
}

}  // namespace engine
