/*
 * Checks how a clip player moves bones, sets fields and calls methods as time passes. Make turns
 * clip fragments into files, builds an object around them and keeps pointers to its parts. Tests
 * then start a clip by name or set its state by hand, step the app, and compare positions with the
 * calls the listener wrote down. The listener's text is never cleared here, so it holds all calls
 * since the last Make.
 */
#include <gtest/gtest.h>

#include "Listener.h"
#include "engine/anim/CallByName.h"
#include "engine/anim/ClipPlayer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"

namespace engine {

namespace {

struct ClipTest : testing::Test {
  ClipTest() { RegisterTestTypes(); }

  // Creates an object with a listener, a player of the given clips, and a bone as its child.
  void Make(std::initializer_list<std::pair<std::string, std::string>> clips) {
    std::string list;
    for (const auto& [address, text] : clips) {
      app.Assets().AddFile(address, R"({"format": 1, "type": "Clip", )" + text + "}");
      list += (list.empty() ? "" : ", ") + (R"({"asset": ")" + address + "\"}");
    }
    // A fresh address for each call lets one test build several objects with different clips.
    const std::string address = "Lift" + std::to_string(++made);
    // Tip sits 1 above Bone, so its world position also shows that children follow the animated
    // bone.
    app.Assets().AddFile(address, R"({"format": 1, "objects": [{"name": "Lift", "components": [
      {"type": "Listener"}, {"type": "ClipPlayer", "clips": [)" +
                                      list + R"(]}],
      "children": [{"name": "Bone", "children": [{"name": "Tip", "transform": {"position": [0, 1, 0]}}]}]}]})");
    lift = Instantiate(app.LoadTemplate(address));
    player = lift->Find<ClipPlayer>();
    listener = lift->Find<Listener>();
  }

  HeadlessApp app;
  int made = 0;
  SceneObject* lift = nullptr;
  ClipPlayer* player = nullptr;
  Listener* listener = nullptr;
};

// The events lie close to both ends, so a short step across the end shows how each wrap mode goes
// on. The text has no outer braces, which lets a test append further fields.
constexpr const char* kMove =
    R"("length": 1, "poses": [{"target": "Bone", "position": [[0, [0, 0, 0]], [1, [2, 0, 0]]]}],
  "events": [{"time": 0.05, "function": "OnStep", "int": 1}, {"time": 0.95, "function": "OnSound", "text": "clank"}])";

}  // namespace

TEST_F(ClipTest, SamplesPosesWithoutEventsWhileDisabled) {
  Make({{"Clips/Move", kMove}});
  player->SetEnabled(false);
  // A clip is known by the last part of its address. Its state is switched on by hand, as Play
  // isn't called.
  ClipPlayer::State& state = *player->Find("Move");
  state.time = 0.25;
  state.enabled = true;
  player->Sample();
  // A quarter of the way from 0 to 2 is 0.5. The event at 0.05 lies before that time but isn't
  // raised, since sampling only poses.
  EXPECT_EQ(lift->FindChild("Tip")->Position(), Vec3(0.5f, 1, 0));
  app.Step(1);
  EXPECT_EQ(lift->FindChild("Tip")->Position(), Vec3(0.5f, 1, 0));
  EXPECT_EQ(listener->heard, "");
}

TEST_F(ClipTest, PlaysByItsWrapMode) {
  struct Case {
    const char* wrap;
    double time;
    std::string heard;  // calls of the clip in the 0.2 s after `time`
    float x;
    bool isPlaying;
  };
  // From 0.9 to 1.1 s, Loop passes 0.95, starts again and passes 0.05, ending at 0.1 with x = 0.2.
  // PingPong turns at 1 and passes 0.95 a second time, ending at 0.9 with x = 1.8. Once and Hold
  // both stay at 2, but only Hold still counts as playing.
  const Case cases[] = {{"Loop", 0.9, "clank step1 ", 0.2f, true},
                        {"Once", 0.9, "clank ", 2, false},
                        {"Hold", 0.9, "clank ", 2, true},
                        {"PingPong", 0.9, "clank clank ", 1.8f, true},
                        {"Loop", 0, "step1 ", 0.4f, true}};
  for (const Case& each : cases) {
    SCOPED_TRACE(each.wrap);
    std::string text = kMove;
    text.append(R"(, "wrap": ")").append(each.wrap).append("\"");
    Make({{std::string("Clips/") + each.wrap, text}});
    player->Play(each.wrap);
    player->Find(each.wrap)->time = each.time;
    app.Step(0.2);
    EXPECT_EQ(listener->heard, each.heard);
    EXPECT_NEAR(lift->FindChild("Bone")->Position().x, each.x, 1e-5f);
    EXPECT_EQ(player->IsPlaying(), each.isPlaying);
  }
}

TEST_F(ClipTest, SetsFieldsAndFlagsAndRaisesEventsOnce) {
  Make({{"Clips/Glow", R"("fields": [
      {"component": "Listener", "field": "glow", "curves": [{"keys": [[0, 0], [1, 8]]}]},
      {"component": "Listener", "field": "color.g", "curves": [{"keys": [[0, 0.5]]}]},
      {"component": "Listener", "field": "isOn", "curves": [{"keys": [[0, 0], [1, 1]]}]}],
    "flags": [{"target": "Bone", "keys": [[0, true], [0.5, false]]}])"}});
  player->Play("Glow");
  app.Step(0.25);
  // A quarter of the way from 0 to 8. Only the green channel has a curve, so the other channels
  // keep their 1.
  EXPECT_EQ(listener->glow, 2);
  EXPECT_EQ(listener->color, (Color{1, 0.5f, 1, 1}));
  EXPECT_FALSE(listener->isOn);
  // Three fields of the component changed in this step, yet it is told only once.
  EXPECT_EQ(listener->animated, 1);
  EXPECT_TRUE(lift->FindChild("Bone")->IsActiveSelf());
  app.Step(0.5);
  // A bool follows a curve of numbers: 0.25 read as false above, 0.75 reads as true.
  EXPECT_TRUE(listener->isOn);
  EXPECT_FALSE(lift->FindChild("Bone")->IsActiveSelf());
}

TEST_F(ClipTest, PlaysOneClipAtATimeAndTheDefaultWhenEnabled) {
  Make({{"Clips/A", kMove}, {"Clips/B", R"("length": 1)"}});
  lift->SetActive(false);
  player->SetDefaultClip(player->Find("A")->clip);
  // The second round shows that the clip starts from the beginning: going on from 0.5 s would put
  // the bone at 2, not 1.
  for (int round = 0; round < 2; ++round) {
    lift->SetActive(true);
    app.Step(0.5);
    EXPECT_TRUE(player->IsPlaying("A"));
    EXPECT_EQ(lift->FindChild("Bone")->Position().x, 1);
    lift->SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
  }
  lift->SetActive(true);
  EXPECT_TRUE(player->Play("B"));
  EXPECT_FALSE(player->IsPlaying("A"));
  // An unknown name fails without stopping the clip that plays.
  EXPECT_FALSE(player->Play("C"));
  EXPECT_TRUE(player->IsPlaying("B"));
  app.Step(0.5);
  EXPECT_EQ(lift->FindChild("Bone")->Position().x, 1);  // the stopped clip A no longer moves the bone
}

TEST_F(ClipTest, UnhandledEventsAreAnErrorOnce) {
  Make({{"Clips/Lonely", R"("wrap": "Loop", "length": 0.1, "events": [{"time": 0, "function": "OnNothing"}])"}});
  // Created after Make, so only messages from playing count.
  const LogCapture log;
  player->Play("Lonely");
  app.Step(0.5);
  // The clip loops every 0.1 s and raises its event several times, but the missing method is
  // reported once.
  EXPECT_EQ(log.Count(LogLevel::Error), 1);

  EXPECT_TRUE(CallByName(*lift, "OnStep", 5));
  // The argument doesn't keep a method from being called that makes no use of it.
  EXPECT_TRUE(CallByName(*lift, "OnBlink", 5));
  EXPECT_FALSE(CallByName(*lift, "OnNothing"));
  EXPECT_EQ(listener->heard, "step5 blink ");
}

}  // namespace engine
