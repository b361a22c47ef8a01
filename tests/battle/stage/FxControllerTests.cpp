/*
 * Plays the sounds, clips and visuals of one machine through their controllers, which address them
 * by index. Its sound player is connected to a sound system owned by the fixture, and the fixture
 * itself visits that system to list the names of what is playing. Door height stands for clip
 * time, since the door moves evenly between 0 and 2 in one second. One controller drives others,
 * as when a clip's event starts a sound or an item state starts both a clip and a sound.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/effects/AnimationFxController.h"
#include "battle/stage/effects/EffectStateAnimation.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/InteractiveObjectVisualController.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

// An object with a door clip, a humming loop, a click, a lamp and an effect that appears by a clip.
constexpr const char* kMachine = R"({"format": 1, "objects": [{"name": "Machine", "components": [
  {"id": "sounds", "type": "TrackableSoundEventsPlayer"},
  {"id": "soundFx", "type": "SoundFxController", "_soundEventsPlayer": {"ref": "sounds"}, "_sounds": [
    {"Event": {"asset": "Audio/AmbientSounds", "ref": "wind"}, "AttachToOwner": true, "StopOnDeath": true},
    {"Event": {"asset": "Audio/Footsteps", "ref": "wood"}}]},
  {"id": "clips", "type": "ClipPlayer", "playAutomatically": false, "clips": [{"asset": "Close"}], "clip": {"asset": "Open"}},
  {"id": "clipFx", "type": "AnimationFxController", "_animation": {"ref": "clips"},
    "_animationFx": [{"Clip": {"asset": "Open"}}, {"Clip": {"asset": "Close"}}]},
  {"type": "InteractiveObjectVisualController", "_soundFxController": {"ref": "soundFx"},
    "_animationFxController": {"ref": "clipFx"}, "_visualStates": [
    {"VisualStateId": 1, "Duration": 0.5, "PlayAnimation": true, "PlayVisualFx": true, "PlaySoundFx": true, "SoundFxIndex": 1}]},
  {"type": "VisualFxController", "_visuals": [
    {"Visual": {"ref": "lamp"}, "StopOnDeath": true, "AlwaysIdentityOrientation": true}, {"Visual": {"ref": "smoke"}}]}],
  "children": [{"name": "Door"}, {"id": "lamp", "name": "Lamp", "active": false}, {"id": "smoke", "name": "Smoke", "components": [
    {"id": "fades", "type": "ClipPlayer", "playAutomatically": false, "clips": [{"asset": "Open"}, {"asset": "Close"}]},
    {"type": "EffectStateAnimation", "_animation": {"ref": "fades"}, "_enableAnimationName": "Open",
      "_disableAnimationName": "Close", "_destroyAfterDisableAnimation": true}]}]}]})";

// Inherits the visitor privately, as only Listen hands the fixture to the sound system.
class FxControllerTest : public testing::Test, ISoundSystemVisitor {
 protected:
  FxControllerTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    // At 0.5 seconds the clip calls for sound 1, the wood step. The door is then halfway, at
    // height 1.
    app.Assets().AddFile("Open", R"({"format": 1, "type": "Clip", "wrap": "Once", "length": 1,
      "events": [{"time": 0.5, "function": "OnAnimationPlaySound", "int": 1}],
      "poses": [{"target": "Door", "position": [[0, [0, 0, 0]], [1, [0, 2, 0]]]}]})");
    app.Assets().AddFile("Close", R"({"format": 1, "type": "Clip", "wrap": "Once", "length": 1,
      "poses": [{"target": "Door", "position": [[0, [0, 2, 0]], [1, [0, 0, 0]]]}]})");
    app.Assets().AddFile("Machine", kMachine);
    // The system is ready before the machine's player is connected to it. Without that connection
    // Listen couldn't hear the machine.
    system.Initialize();
    machine = Instantiate(app.LoadTemplate("Machine"));
    machine->Find<TrackableSoundEventsPlayer>()->SetSoundSystem(system);
  }
  std::vector<std::string> Listen() {
    // The names pile up over visits, so the list is emptied before each one.
    _heard.clear();
    system.Visit(*this);
    return _heard;
  }

  engine::HeadlessApp app;
  ServerSoundSystem system;
  engine::SceneObject* machine = nullptr;

 private:
  void VisitPlayingEvent(core::Handle, const SoundEvent& soundEvent, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, engine::Vec3, float, float) override {
    _heard.push_back(soundEvent.Object().Name());
  }
  std::vector<std::string> _heard;
};

}  // namespace

TEST_F(FxControllerTest, LoopsSoundOnceHoweverOftenTheyStart) {
  using Sounds = std::vector<std::string>;
  auto& sounds = *machine->Find<SoundFxController>();
  // The endless wind starts once, while the short wood step may overlap itself.
  for (const int index : {0, 0, 1, 1}) sounds.Play(index);
  EXPECT_EQ(Listen(), (Sounds{"Wind", "Wood", "Wood"}));
  for (const int index : {0, 1}) sounds.Stop(index);
  EXPECT_EQ(Listen(), (Sounds{"Wood", "Wood"})) << "sounds that end by themselves aren't cut off";
  // ForceStop also ends a sound that would end by itself, but just one of the two wood steps.
  sounds.ForceStop(1);
  sounds.Play(0);
  EXPECT_EQ(Listen(), (Sounds{"Wind", "Wood"}));
  // Only the wind is marked StopOnDeath, so the wood step plays on.
  sounds.StopOnDeath();
  EXPECT_EQ(Listen(), Sounds{"Wood"});
  sounds.Play(0);
  // Disabling ends the wind and makes the next Play do nothing, while the wood step isn't cut off.
  sounds.SetEnabled(false);
  sounds.Play(0);
  EXPECT_EQ(Listen(), Sounds{"Wood"});

  engine::LogCapture log;
  // Two sounds are listed, so -1 and 2 lie just outside the valid indexes on either side.
  for (const int index : {-1, 2}) sounds.Play(index);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find sound with index"), 2);
}

TEST_F(FxControllerTest, ClipsPlayByNumberAndSoundByTheirEvents) {
  auto& animations = *machine->Find<AnimationFxController>();
  const engine::Transform& door = machine->FindChild("Door")->GetTransform();
  animations.Play(0);
  // A quarter of a second is before the clip's event. After half a second more the clip is at
  // 0.75, past the event, with the door near 1.5.
  app.Step(0.25);
  EXPECT_TRUE(Listen().empty());
  app.Step(0.5);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Wood"});
  EXPECT_NEAR(door.LocalPosition().y, 1.5f, 0.1f);
  animations.Stop(1);
  EXPECT_FALSE(machine->Find<engine::ClipPlayer>()->IsPlaying()) << "any number stops all clips";

  animations.SetAnimationTime(1, 1);
  EXPECT_NEAR(door.LocalPosition().y, 1.5f, 0.1f) << "the time can be set only for the default clip";
  // A time past the end is held at the clip's length of 1, which leaves the door fully open at 2.
  animations.SetAnimationTime(0, 5);
  EXPECT_EQ(door.LocalPosition().y, 2);
  animations.SetAnimationTime(0, 0.5f);
  EXPECT_EQ(door.LocalPosition().y, 1);
}

TEST_F(FxControllerTest, StatesOfItemsAreShownAsIfTheVisualHadBeenThere) {
  auto& states = *machine->Find<InteractiveObjectVisualController>();
  const engine::Transform& door = machine->FindChild("Door")->GetTransform();
  engine::LogCapture log;
  // The state began 0.75 seconds ago: the clip is entered there, with the door at 2 * 0.75 = 1.5,
  // and the state's Duration of 0.5 is already over.
  states.SetVisualStateId(1, 0.75f);
  EXPECT_EQ(door.LocalPosition().y, 1.5f);
  EXPECT_TRUE(Listen().empty()) << "the sound had ended before";
  // Only 0.25 seconds have passed now, so the door goes back to 0.5 and the sound is played.
  states.SetVisualStateId(1, 0.25f);
  EXPECT_EQ(door.LocalPosition().y, 0.5f);
  EXPECT_EQ(Listen(), std::vector<std::string>{"Wood"});
  // The state asks for a visual effect, but its controller has no reference to a visual
  // controller. Each of the two calls logs this and still does the rest.
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't play visual fx due missing"), 2);
  states.SetVisualStateId(9, 0);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find visual state"), 1);
}

TEST_F(FxControllerTest, VisualsAppearAndVanish) {
  auto& visuals = *machine->Find<VisualFxController>();
  const engine::SceneObject& lamp = *machine->FindChild("Lamp");
  engine::SceneObject& smoke = *machine->FindChild("Smoke");
  // Turned before the lamp appears: a lamp that followed its parent would have a y of about 0.7
  // instead of 0.
  machine->GetTransform().SetRotation(engine::Quat::Euler(0, 90, 0));
  visuals.Play(0);
  EXPECT_TRUE(lamp.IsActiveInHierarchy());
  EXPECT_NEAR(lamp.GetTransform().Rotation().y, 0, 1e-5f);
  visuals.StopOnDeath();
  EXPECT_FALSE(lamp.IsActiveInHierarchy());
  // Indexes outside the two listed visuals must do no harm.
  for (const int unknown : {-1, 7}) visuals.Play(unknown);

  auto& fades = *smoke.Find<engine::ClipPlayer>();
  visuals.Play(1);
  EXPECT_TRUE(fades.IsPlaying("Open"));
  // Stopping this visual plays its closing clip instead of hiding it at once.
  visuals.Stop(1);
  EXPECT_TRUE(fades.IsPlaying("Close"));
}

TEST_F(FxControllerTest, EffectsReturnToTheirPoolWhenTheyHaveFaded) {
  ObjectsPool pool;
  const engine::SceneObject& prototype = *app.LoadTemplate("Machine").Root().FindChild("Smoke");
  // The pool holds one instance and Spawn takes it, so a free count of 1 later means that it has
  // come back.
  pool.Prepare(prototype, 1);
  auto& smoke = *pool.Spawn(prototype, engine::Pose())->Find<EffectStateAnimation>();
  const auto isBack = [&](double seconds) {
    // Steps of 0.25 are exact in binary, so the number of steps is certain: 0.5 seconds take two
    // and 2 seconds eight.
    for (double time = 0; time < seconds; time += 0.25) app.Step(0.25);
    return pool.GetFreeInstancesCount(prototype) == 1;
  };
  smoke.SetState(true);
  // The opening clip lasts one second and is long over, but its end must not return the effect.
  EXPECT_FALSE(isBack(2));
  smoke.SetState(false);
  // Half of the one-second closing clip is still to come. The next 1.5 seconds take it past its
  // end.
  EXPECT_FALSE(isBack(0.5));
  EXPECT_TRUE(isBack(1.5));
  // The returned instance is back in its initial state and so ready for the next use.
  EXPECT_EQ(smoke.CurrentState(), EffectStateAnimation::State::None);
}

}  // namespace battle
