/*
 * Tests tweens, sequences, the SequencePlayer component and the easing curves by stepping a
 * headless app through frames of chosen length. A tween reads its variable through a getter and
 * writes it through a setter, so the tests can compare plain floats after each step. Callbacks
 * append words to a string, which shows both whether and in what order they ran. Most durations
 * are picked so that a step ends half way or exactly at the end of a tween.
 */
#include <gtest/gtest.h>

#include "engine/scenetest/HeadlessApp.h"
#include "engine/tasks/Workers.h"
#include "engine/testing/Allocations.h"
#include "engine/testing/LogCapture.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/tween/TransformTweens.h"

namespace engine {

namespace {

// Gives every test its own app, a value to change and a log of callbacks. Tweens and callbacks
// refer to these members, so nothing may step the app after the fixture is gone.
struct TweenTest : testing::Test {
  // A linear tween from the variable's present value, so that frames are easy to count.
  Tween To(float& changed, float to, float seconds) {
    return TweenTo<float>(
               nullptr, [&changed] { return changed; }, [&changed](float v) { changed = v; }, to, seconds)
        .SetEase(Ease::Linear);
  }

  HeadlessApp app;
  float value = 0;
  std::string calls;
};

}  // namespace

TEST_F(TweenTest, SequencesRunAllThatAFramePassesInOrder) {
  // Starts from a clean state and plays a sequence of 0.75 seconds: a tween of 0.5, a wait of 0.25
  // and then the call. The call writes "early" if it runs before the tween has written its end
  // value.
  const auto begin = [&] {
    value = 0;
    calls.clear();
    return Sequence()
        .Append(To(value, 1, 0.5f))
        .Wait(0.25f)
        .Call([&] { calls += value == 1 ? "call" : "early"; })
        .Play();
  };
  begin();
  app.Step(0.25);
  EXPECT_EQ(value, 0.5f);
  app.Step(0.25);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(calls, "");
  app.Step(0.25);
  EXPECT_EQ(calls, "call");

  begin();
  // One long frame passes the tween, the wait and the call together. The tween's end value must be
  // written before the call runs.
  app.Step(1);
  EXPECT_EQ(calls, "call");

  Sequence killed = begin();
  app.Step(0.25);
  killed.Kill();
  app.Step(1);
  EXPECT_EQ(value, 0.5f);
  EXPECT_EQ(calls, "");
  EXPECT_FALSE(killed.IsActive());
}

TEST_F(TweenTest, LaterStepsBeginWhereEarlierOnesEnd) {
  float other = 0;
  Sequence sequence;
  // Join starts its tween together with the one before it, so other runs from 0 to 2 seconds. The
  // next Append begins after the longer of the two, at 2, and ends at 3.
  sequence.Append(To(value, 8, 1)).Join(To(other, 4, 2)).Append(To(value, 0, 1));
  EXPECT_EQ(sequence.Duration(), 3);
  sequence.Play();
  app.Step(2.5);
  // At 2.5 seconds the last tween is half way from 8 to 0. It gives 4 only if its start is read
  // when its turn comes, since value was 0 when the sequence was built.
  EXPECT_EQ(value, 4);
  EXPECT_EQ(other, 4);
}

TEST_F(TweenTest, LoopsDelaysAndRealTime) {
  struct Case {
    const char* name;
    std::function<void(Tween&)> set;
    std::vector<float> values;  // expected values after each quarter of a second
  };
  // Without delay or loops the tween reaches 1 after two steps. Restart jumps back to 0 at the end
  // of the first round, so the second step shows 0 instead of 1. Yoyo runs back in its second
  // round and stays at 0, and -1 loops without end.
  const Case cases[] = {
      {"plain", [](Tween&) {}, {0.5f, 1, 1}},
      {"delay", [](Tween& t) { t.SetDelay(0.25f); }, {0, 0.5f, 1}},
      {"restart", [](Tween& t) { t.SetLoops(2); }, {0.5f, 0, 0.5f, 1, 1}},
      {"yoyo", [](Tween& t) { t.SetLoops(2, Loop::Yoyo); }, {0.5f, 1, 0.5f, 0, 0}},
      {"endless", [](Tween& t) { t.SetLoops(-1, Loop::Yoyo); }, {0.5f, 1, 0.5f, 0, 0.5f, 1}},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.name);
    value = 0;
    Tween tween = To(value, 1, 0.5f);
    each.set(tween);
    std::vector<float> values;
    for (size_t i = 0; i < each.values.size(); ++i) {
      app.Step(0.25);
      values.push_back(value);
    }
    EXPECT_EQ(values, each.values);
    // Without this, the endless tween would go on writing to value after its case.
    tween.Kill();
  }

  value = 0;
  // With a time scale of 0 the ordinary tween stands still, while the one set to real time reaches
  // its half in a quarter of a second. The scale is set back because FrameClock is shared beyond
  // this test.
  FrameClock::Get().SetTimeScale(0);
  float real = 0;
  To(value, 1, 0.5f);
  To(real, 1, 0.5f).SetRealTime();
  app.Step(0.25);
  FrameClock::Get().SetTimeScale(1);
  EXPECT_EQ(value, 0);
  EXPECT_EQ(real, 0.5f);
}

TEST_F(TweenTest, FromWritesAtOnceAndTheStartIsReadAtTheFirstStep) {
  TweenTo<int>(
      nullptr, [&] { return static_cast<int>(value); }, [&](int v) { value = static_cast<float>(v); }, 20, 1)
      .From(10)
      .SetEase(Ease::Linear);
  EXPECT_EQ(value, 10);
  app.Step(0.5);
  // Half way from 10 to 20, not from the 0 that value held before From.
  EXPECT_EQ(value, 15);
  // Lets the first tween end, so that it no longer writes to value in the part below.
  app.Step(1);

  PostToMain([&] { To(value, 0, 1); });
  app.Step(0.5);  // a tween made in this frame begins in the next frame
  // The new tween has not read its start yet, so it takes 100 from here, and half a second later
  // it is half way to 0.
  value = 100;
  app.Step(0.5);
  EXPECT_EQ(value, 50);
}

TEST_F(TweenTest, CompletingCallsKillingDoesNot) {
  Tween completed = To(value, 1, 5).OnDone([&] { calls += "done "; });
  completed.Complete();
  EXPECT_EQ(value, 1);
  EXPECT_EQ(calls, "done ");
  completed.Restart();  // no effect: a completed tween is gone
  app.Step(1);
  EXPECT_EQ(value, 1);

  Tween killed = To(value, 5, 1).OnDone([&] { calls += "killed"; });
  app.Step(0.25);
  killed.Kill();
  // A quarter of the way from 1 to 5 is 2. Killing leaves the value there and does not run OnDone,
  // whereas Complete above jumped to the end and ran it.
  EXPECT_EQ(value, 2);
  After(0.5f, [&] { calls += "after"; });
  app.Step(0.25);
  EXPECT_EQ(calls, "done ");
  app.Step(0.25);
  EXPECT_EQ(calls, "done after");
}

TEST_F(TweenTest, EndsWithItsOwner) {
  SceneObject& owner = CreateObject("Owner");
  TweenTo<float>(
      &owner, [&] { return value; }, [&](float v) { value = v; }, 4, 1)
      .SetEase(Ease::Linear)
      .OnDone([&] { calls += "done"; });
  // The owner dies after 0.25 seconds, before the call is due at 0.5, so both the tween and this
  // sequence must end silently. Value stays at 1, a quarter of the way to 4.
  Sequence(&owner).Wait(0.5f).Call([&] { calls += "called"; }).Play();
  app.Step(0.25);
  DestroyNow(&owner);
  app.Step(1);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(calls, "");

  SceneObject& other = CreateObject("Other");
  // The sequence itself has no owner, only the tween inside it does. KillAll for that owner must
  // reach the tween there, too.
  Sequence()
      .Append(TweenTo<float>(
          &other, [&] { return value; }, [&](float v) { value = v; }, 4, 1))
      .Play();
  KillAll(&other);
  app.Step(1);
  EXPECT_EQ(value, 1);
}

TEST_F(TweenTest, MovesAndScalesObjects) {
  SceneObject& parent = CreateObject("Parent");
  parent.GetTransform().SetLocalPosition({0, 10, 0});
  Transform& transform = CreateObject("Child", &parent).GetTransform();
  // The target is a world position. Under a parent at height 10 it is (8, 0, 0) in local terms, so
  // half way the local position is (4, 0, 0).
  MoveTo(transform, {8, 10, 0}, 1).SetEase(Ease::Linear);
  ScaleTo(transform, {3, 1, 1}, 1).From({1, 1, 1}).SetEase(Ease::Linear);
  app.Step(0.5);
  EXPECT_EQ(transform.LocalPosition(), (Vec3{4, 0, 0}));
  EXPECT_EQ(transform.LocalScale(), (Vec3{2, 1, 1}));
}

// A callback may change the very sequence that runs it.
TEST_F(TweenTest, CallbacksMayKillRestartAndAdd) {
  Sequence killed;
  // The first call ends the sequence in the middle of a frame, and the second must not run
  // although it is due in the same frame.
  killed.Call([&] { killed.Kill(); }).Call([&] { calls += "too late"; }).Play();
  app.Step();
  EXPECT_EQ(calls, "");

  Sequence again;
  again.Wait(0.5f)
      .Call([&] {
        calls += "round ";
        // After the first round the text is 6 characters long and the sequence restarts; after the
        // second it is 12 and the sequence ends. The four steps leave time for further rounds,
        // which must not come.
        if (calls.size() < 10) again.Restart();
      })
      .Play();
  for (int i = 0; i < 4; ++i) app.Step(0.5);
  EXPECT_EQ(calls, "round round ");

  // The inner timer is made while the outer one runs, so it counts its 0.1 seconds from the next
  // frame.
  After(0.1f, [&] { After(0.1f, [&] { calls += "inner"; }); });
  app.Step(0.1);
  app.Step(0.1);
  EXPECT_EQ(calls, "round round inner");
}

TEST_F(TweenTest, KeptTweensPlayBothWays) {
  Sequence door;
  // Keep() lets the sequence live on after its end, so that it can be played again in either
  // direction.
  door.Append(To(value, 1, 0.5f)).Call([&] { calls += "open "; }).Keep().OnDone([&] { calls += "end "; });
  door.Play();
  app.Step(1);
  EXPECT_FALSE(door.IsPlaying());
  door.PlayBackwards();
  app.Step(0.25);
  EXPECT_EQ(value, 0.5f);
  app.Step(0.25);
  EXPECT_EQ(value, 0);
  // Playing backwards does not run the call in the middle again, but OnDone runs at the start as
  // it does at the end. Playing forwards once more runs both.
  EXPECT_EQ(calls, "open end end ");
  door.Play();
  app.Step(1);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(calls, "open end end open end ");
  door.Rewind();
  app.Step(1);
  EXPECT_EQ(value, 0);
}

TEST_F(TweenTest, PlayersFollowTheirTemplate) {
  app.Assets().AddFile("Banner", R"({"format": 1, "objects": [{"id": "banner", "components": [
    {"id": "player", "type": "SequencePlayer", "steps": [
      {"target": {"ref": "banner"}, "field": "scale", "from": [1, 1, 1], "to": [3, 1, 1], "duration": 1, "ease": "Linear"},
      {"duration": 5},
      {"target": {"ref": "banner"}, "field": "position", "to": [0, 8, 0], "duration": 1, "ease": "Linear"}]}]}]})");
  SceneObject& banner = *Instantiate(app.LoadTemplate("Banner"));
  SequencePlayer& player = *banner.Find<SequencePlayer>();
  player.Finished().Add(&player, [&] { calls += "end "; });
  player.FinishedBackwards().Add(&player, [&] { calls += "start "; });
  // Steps count from 0, so this shortens the pause of 5 seconds to nothing, and the total of 7
  // becomes 2.
  player.SetStepLength(1, 0);
  EXPECT_EQ(player.Duration(), 2);

  player.Play();
  app.Step(0.5);
  EXPECT_EQ(banner.GetTransform().LocalScale().x, 2);
  app.Step(1);
  EXPECT_EQ(banner.Position().y, 4);
  app.Step(1);
  EXPECT_EQ(banner.Position().y, 8);
  EXPECT_EQ(calls, "end ");

  // Going back 1.5 seconds from the end at 2 arrives at 0.5. The position step is undone down to
  // the value it started from, and the scale step is half way.
  player.PlayBackwards();
  app.Step(1.5);
  EXPECT_EQ(banner.Position().y, 0);
  EXPECT_EQ(banner.GetTransform().LocalScale().x, 2);
  // Completing goes to the end that the player is heading for. Here that is the start, so the
  // scale becomes 1 and FinishedBackwards fires.
  player.Complete();
  EXPECT_EQ(banner.GetTransform().LocalScale().x, 1);
  EXPECT_EQ(calls, "end start ");
}

TEST_F(TweenTest, PlayersWithoutStepsFinishAllTheSame) {
  auto& player = CreateObject("Empty").AddComponent<SequencePlayer>();
  player.Finished().Add(&player, [&] { calls += "end "; });
  for (int i = 0; i < 2; ++i) {
    player.Play();
    app.Step();
    app.Step();
  }
  EXPECT_EQ(calls, "end end ");
}

TEST_F(TweenTest, PlayersMoveFieldsOfAllKinds) {
  struct Case {
    const char* step;
    const char* shown;  // expected value half way
  };
  // A half-way value of null marks steps that must be refused: a colour with only two numbers, and
  // a field that the light does not have. A switch from false to true already shows true at the
  // half.
  const Case cases[] = {
      {R"("field": "intensity", "from": 0, "to": 4)", "intensity=2"},
      {R"("field": "color", "from": "#000000FF", "to": [1, 1, 1, 1])", "color={r=0.5 g=0.5 b=0.5 a=1.0}"},
      {R"("field": "castsShadows", "from": false, "to": true)", "castsShadows=true"},
      {R"("field": "color", "to": [1, 1])", nullptr},
      {R"("field": "colour", "to": 1)", nullptr},
  };
  int made = 0;
  for (const Case& each : cases) {
    SCOPED_TRACE(each.step);
    const std::string address = "Lamp" + std::to_string(++made);
    app.Assets().AddFile(address, R"({"format": 1, "objects": [{"components": [{"id": "light", "type": "Light"},
      {"type": "SequencePlayer", "steps": [{"duration": 1, "ease": "Linear", "target": {"ref": "light"}, )" +
                                      std::string(each.step) + "}]}]}]}");
    SceneObject& lamp = *Instantiate(app.LoadTemplate(address));
    // The capture begins after the template is loaded, so only errors from playing and stepping
    // count. A refused step logs exactly one and leaves the object in place.
    const LogCapture log;
    lamp.Find<SequencePlayer>()->Play();
    app.Step(0.5);
    EXPECT_EQ(log.Count(LogLevel::Error), each.shown ? 0 : 1);
    const std::string tree = DumpTree(lamp);
    EXPECT_NE(tree.find(each.shown ? each.shown : "Light"), std::string::npos) << tree;
  }
}

TEST_F(TweenTest, SteadyFramesTakeNothingFromTheHeap) {
  std::vector<float> values(50);
  for (float& each : values) To(each, 1, 0.5f).SetLoops(-1, Loop::Yoyo);
  Sequence().Append(To(value, 1, 0.1f)).Wait(0.1f).Call([] {}).SetLoops(-1).Play();
  SceneObject& figure = *Instantiate(app.LoadTemplate("Characters/Humanoid"));
  // A few frames run first, so that allocations made on starting do not count. The 100 frames
  // after that must make none.
  for (int i = 0; i < 3; ++i) app.Step();
  const size_t before = AllocationCount();
  for (int i = 0; i < 100; ++i) app.Step();
  EXPECT_EQ(AllocationCount() - before, 0u);
  EXPECT_NE(figure.FindChild("Head")->Position(), Vec3());
}

TEST(Ease, StartsAndEndsExactlyAndIsSymmetric) {
  // InOutBounce is taken as the last curve; one added behind it in the enum would not be tested.
  // The two ends are compared exactly, since a tween must stop on its target and not just near it.
  for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i) {
    const auto ease = static_cast<Ease>(i);
    EXPECT_EQ(Eased(ease, 0), 0);
    EXPECT_EQ(Eased(ease, 1), 1);
  }
  // The expected numbers follow from the formulas: 0.5 squared is 0.25, its mirror is 1 - 0.25, 8
  // * 0.25^4 is 0.03125, and the sine of 30 degrees is 0.5. OutBounce touches 1 for the first time
  // at 1 / 2.75.
  EXPECT_FLOAT_EQ(Eased(Ease::InQuad, 0.5f), 0.25f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
  EXPECT_FLOAT_EQ(Eased(Ease::InOutQuart, 0.25f), 0.03125f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutSine, 1 / 3.0f), 0.5f);
  EXPECT_FLOAT_EQ(Eased(Ease::OutBounce, 1 / 2.75f), 1);
  EXPECT_FLOAT_EQ(Eased(Ease::InOutBounce, 0.5f), 0.5f);
}

}  // namespace engine
