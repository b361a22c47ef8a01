/*
 * Drives a sound system without a real client: sounds are started through handles, time is stepped
 * by hand, and a visitor reports what is playing. The fixture registers types and settings, limits
 * the system to three sources and loads one shot sound, and its tests share that system. Most
 * tests play, stop or step and then compare the visitor's record. The ambient sounds are checked
 * on the engine's own audio sources instead, and enabled objects go through the global sound
 * system. Time moves only in steps, so what needs an update shows only after one.
 */
#include <gtest/gtest.h>

#include "battle/rules/Register.h"
#include "battle/stage/sound/BaseSoundSystem.h"
#include "battle/stage/sound/PlaySoundEvent.h"
#include "battle/stage/sound/SoundEvent.h"
#include "core/config/ConfigVarManager.h"
#include "engine/audio/AudioListener.h"
#include "engine/scene/Scenes.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

// Collects one visit. Heard gets the index of each playing sound in visiting order, while the
// other fields are overwritten on each call, so they describe only the sound visited last.
struct Listener final : ISoundSystemVisitor {
  void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent&, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, engine::Vec3 position, float volume,
                         float maxDistance) override {
    Heard.push_back(soundHandle.Index);
    Position = position;
    Volume = volume;
    MaxDistance = maxDistance;
  }
  std::vector<int32_t> Heard;
  engine::Vec3 Position;
  float Volume = 0, MaxDistance = 0;
};

// The client's sound system, with three sources.
class SoundSystemTest : public testing::Test {
 protected:
  // The settings must be registered before one can be looked up by name, and the source limit is
  // set before Initialize so that the system starts with it.
  SoundSystemTest() {
    RegisterRulesTypes(engine::TypeRegistry::Shared());
    BaseSoundSystem::RegisterConfigVars(vars);
    vars.Get("sound.max_sound_source_count")->SetValue("3");
    app.Step();
    shot = app.LoadTemplate("Audio/BattleSounds").Root().FindChild("Shot")->Find<SoundEvent>();
    sounds.Initialize();
  }
  // Shuts the system down while the app and the settings still exist. The member order helps too:
  // sounds is declared last and so is destroyed first.
  ~SoundSystemTest() override { sounds.Shutdown(); }

  // Places the shot on the z axis, so distance is also how far it is from the origin.
  core::Handle Shoot(float distance, const SoundOverrideParameters& parameters = {}) {
    return sounds.Play(*shot, {0, 0, distance}, {}, parameters);
  }
  // Uses a fresh listener for each visit, so nothing from an earlier one remains in Heard.
  Listener Listen() {
    Listener listener;
    sounds.Visit(listener);
    return listener;
  }
  // The scene moves on first and the sound system is updated after it, so Update sees the state
  // after the step.
  void Step(double seconds) {
    app.Step(seconds);
    sounds.Update();
  }

  core::ConfigVarManager vars;
  engine::HeadlessApp app;
  const SoundEvent* shot = nullptr;
  BaseSoundSystem sounds;
};

TEST_F(SoundSystemTest, NewSoundsTakeThePlaceOfOldDistantOnes) {
  const core::Handle first = Shoot(2);
  Shoot(60);
  const core::Handle third = Shoot(30);
  // All three sources are taken, so this shot reuses index 0 and the next one index 1. The shot at
  // 30 keeps index 2.
  EXPECT_EQ(Shoot(1).Index, 0);
  EXPECT_EQ(Shoot(1).Index, 1);
  // The handle still has index 0, but that source now plays a newer shot, so the index alone must
  // not decide what is stopped.
  sounds.Stop(first);
  EXPECT_EQ(Listen().Heard, (std::vector<int32_t>{0, 1, 2}))
      << "the first sound's handle doesn't stop the sound in its place";
  sounds.Stop(third);
  // Stopping the same handle again changes nothing, and sources 0 and 1 play on. The freed source
  // 2 is the one that the next shot gets.
  sounds.Stop(third);
  EXPECT_EQ(Listen().Heard, (std::vector<int32_t>{0, 1}));
  EXPECT_EQ(Shoot(1).Index, 2);
  // A tenth of a second is too short for any of the three shots to end. After five more seconds
  // all have ended by themselves.
  Step(0.1);
  EXPECT_EQ(Listen().Heard.size(), 3u);
  Step(5);
  Step(0.1);
  EXPECT_TRUE(Listen().Heard.empty());
}

TEST_F(SoundSystemTest, SettingsOfAPlayedSoundDontAffectTheNext) {
  // Each value is multiplied by its scale: 0.5 * 0.5 gives the volume 0.25, and 3 * 2 gives the
  // distance 6.
  Shoot(1, {.Volume = 0.5f, .VolumeScale = 0.5f, .MaxDistance = 3, .MaxDistanceScale = 2});
  EXPECT_EQ(Listen().Volume, 0.25f);
  EXPECT_EQ(Listen().MaxDistance, 6);
  sounds.StopAll();
  // Played without parameters, the shot must report its own values, 1 and 120, with nothing left
  // over from the shot before.
  Shoot(1);
  EXPECT_EQ(Listen().Volume, 1);
  EXPECT_EQ(Listen().MaxDistance, 120);
}

TEST_F(SoundSystemTest, SoundsFollowTheirParentAndEndWithIt) {
  engine::SceneObject& parent = engine::CreateObject("Engine");
  sounds.Play(*shot, parent.GetTransform());
  // No step follows the move, so the visit has to report the parent's present position and not one
  // stored at the last update.
  parent.GetTransform().SetPosition({0, 0, 7});
  EXPECT_EQ(Listen().Position, (engine::Vec3{0, 0, 7}));
  // The source goes with its parent at once. Visiting before the next update must cope with the
  // lost source and report nothing.
  engine::DestroyNow(&parent);
  EXPECT_TRUE(Listen().Heard.empty());
  Step(0.1);
  // Three shots fill all sources, which works only if the lost one is replaced.
  for (int i = 0; i < 3; ++i) Shoot(3);
  EXPECT_EQ(Listen().Heard.size(), 3u) << "a destroyed source is made anew";
  EXPECT_EQ(Listen().Position, (engine::Vec3{0, 0, 3}));
}

TEST_F(SoundSystemTest, OnlyTheNearestAmbientSoundsAreHeard) {
  const engine::SceneObject& prototypes = app.LoadTemplate("Audio/AmbientSounds").Root();
  // At most 2 play at a time, heard up to 9 m away.
  const SoundEvent& hum = *prototypes.FindChild("Hum")->Find<SoundEvent>();
  auto& ears = engine::CreateObject("Ears").AddComponent<engine::AudioListener>();
  sounds.SetAudioListener(&ears);
  // The places of the sounds that play while the listener is at z.
  const auto placesAt = [&](float z) {
    // Moves the listener and steps once, since the choice of audible sounds is made anew in the
    // update.
    ears.GetTransform().SetPosition({0, 0, z});
    Step(0.1);
    std::vector<float> places;
    // Looks at the engine's sources and not at a visit, so it sees what really plays. The result
    // is sorted because the order of the sources doesn't matter here.
    for (const auto* source : engine::FindAllInScenes<engine::AudioSource>())
      if (source->IsPlaying()) places.push_back(source->Object().Position().z);
    std::ranges::sort(places);
    return places;
  };
  using Places = std::vector<float>;
  const core::Handle first = sounds.Play(hum, {0, 0, 0}, {});
  for (const float z : {4.0f, 6.0f, 30.0f}) sounds.Play(hum, {0, 0, z}, {});
  // From -2 the sounds are 2, 6, 8 and 32 m away, so three are in range and the nearest two win.
  EXPECT_EQ(placesAt(-2), (Places{0, 4}));
  // From 6 the sound at 6 is nearest, but the one at 0 is still only 6 m away and keeps its place.
  EXPECT_EQ(placesAt(6), (Places{0, 4})) << "playing sounds go on as long as they are in range";
  EXPECT_EQ(placesAt(9), (Places{4, 6})) << "a sound 9 m away is out of range";
  // Only the sound at 30 is in range, because the next one is 24 m away. Back at 0 the two nearest
  // are chosen again.
  EXPECT_EQ(placesAt(30), (Places{30}));
  EXPECT_EQ(placesAt(0), (Places{0, 4}));
  sounds.Stop(first);
  // The second stop must not end another sound. With the first gone, the sound at 6 moves up
  // beside the one at 4.
  sounds.Stop(first);
  EXPECT_EQ(placesAt(0), (Places{4, 6}));
  EXPECT_FALSE(sounds.HasChanges(Listener())) << "ambient sounds don't count as changes";
  sounds.StopAll();
  EXPECT_EQ(placesAt(0), Places());

  // The event belongs to a copy of the prototype, so it can be destroyed without touching the
  // loaded template.
  engine::SceneObject* lamp = engine::Instantiate(hum.Object());
  sounds.Play(*lamp->Find<SoundEvent>(), {0, 0, 1}, {});
  EXPECT_EQ(placesAt(0), Places{1});
  engine::DestroyNow(lamp);
  EXPECT_EQ(placesAt(0), Places()) << "a sound ends with the object that it belongs to";
}

TEST_F(SoundSystemTest, ObjectsPlayWhenTheyAreEnabled) {
  // Installs a global system beside the fixture's own. The component plays through this one, so
  // the checks below visit it, and it must be shut down at the end lest it stay for later tests.
  SoundSystem::Initialize(std::make_unique<BaseSoundSystem>());
  app.Assets().AddFile("Siren", R"({ "format": 1, "objects": [ { "name": "Siren", "components": [
      {"type": "PlaySoundEvent", "_playOnEnable": true, "_overrideMaxDistance": true, "_maxDistanceOverride": 8,
        "_soundEvents": [{"asset": "Audio/AmbientSounds", "ref": "wind"}, {"asset": "Audio/Footsteps", "ref": "wood"}]} ] } ] })");
  auto& siren = *Instantiate(app.LoadTemplate("Siren"))->Find<PlaySoundEvent>();
  const auto listen = [] {
    Listener listener;
    SoundSystem::Instance().Visit(listener);
    return listener;
  };
  EXPECT_TRUE(listen().Heard.empty());
  // Instantiating alone plays nothing; the component starts its sound in the first step.
  app.Step();
  EXPECT_EQ(listen().Heard.size(), 1u);
  EXPECT_EQ(listen().MaxDistance, 8);
  siren.SetEnabled(false);
  EXPECT_TRUE(listen().Heard.empty()) << "a disabled object stops its endless sound";
  // An explicit Play works even while the component is disabled. Enabling it then adds the
  // automatic sound, which makes two.
  siren.Play(1);
  siren.SetEnabled(true);
  EXPECT_EQ(listen().Heard.size(), 2u);
  engine::LogCapture log(engine::LogLevel::Error);
  // There are two events, so index 2 is just past the end. It must be reported as an error that
  // names the index and the count.
  siren.Play(2);
  EXPECT_NE(log.Text().find("eventIndex=2, soundEvents.Length=2"), std::string::npos);
  SoundSystem::Shutdown();
}

TEST_F(SoundSystemTest, DistanceMakesSoundsQuiet) {
  app.Assets().AddFile("Quiet", R"({ "format": 1, "objects": [
      {"name": "Logarithmic", "components": [{"type": "AudioSource", "minDistance": 2, "maxDistance": 100},
        {"type": "SoundEvent"}], "children": [
      {"name": "Linear", "components": [{"type": "AudioSource", "rollOff": "Linear", "minDistance": 1, "maxDistance": 11},
        {"type": "SoundEvent", "_clips": [{"asset": "Audio/Hum.sound"}]}]}]} ] })");
  const engine::SceneObject& root = app.LoadTemplate("Quiet").Root();
  const SoundEvent& logarithmic = *root.Find<SoundEvent>();
  const SoundEvent& linear = *root.Child(0).Find<SoundEvent>();
  // Logarithmic roll-off divides the minimum distance by the distance: 2 / 8 = 0.25.
  EXPECT_EQ(logarithmic.CalculateVolumeAtDistance(1, 8, 100), 0.25f);
  // At the minimum distance the volume isn't lowered yet, so 0.5 comes back unchanged.
  EXPECT_EQ(linear.CalculateVolumeAtDistance(0.5f, 1, 20), 0.5f);
  // Linear roll-off falls from 1 at 1 m to 0 at 11 m, so at 6 m it is (11 - 6) / (11 - 1) = 0.5.
  EXPECT_EQ(linear.CalculateVolumeAtDistance(1, 6, 20), 0.5f);
  EXPECT_EQ(linear.CalculateVolumeAtDistance(1, 12, 20), 0);
  // The distance passed last also limits the sound: 6 m is beyond 5 m, although the source itself
  // reaches 11 m.
  EXPECT_EQ(linear.CalculateVolumeAtDistance(1, 6, 5), 0);
  EXPECT_NEAR(linear.CalculatePowerLevelAtDistance(1, 1, 20), 10 * std::log10(linear.ClipRms()), 0.001f);
  // Volume 0 has no finite logarithm, so the level ends at the floor of -80.
  EXPECT_EQ(linear.CalculatePowerLevelAtDistance(0, 1, 20), -80);
  EXPECT_EQ(logarithmic.CalculatePowerLevelAtDistance(1, 1, 20), -80) << "a sound without clips has no level";
}

TEST_F(SoundSystemTest, MixerVolumesFadeToTheSetValues) {
  using enum AudioMixerController::ChannelId;
  AudioMixerController& mixer = *sounds.AudioMixer();
  const engine::AudioMixerGroup& effects = *shot->SourceSetup().Group();
  mixer.SetMute(Sfx, true, 0);
  for (int i = 0; i < 5; ++i) Step(0.1);
  EXPECT_EQ(effects.Gain(), 0);
  // The volume set during the mute is kept for later, while GetVolume goes on reporting silence.
  mixer.SetVolume(Sfx, -20, 0);
  EXPECT_EQ(mixer.GetVolume(Sfx), AudioMixerController::kSilenceVolumeDb);
  mixer.SetMute(Sfx, false, 1);
  Step(0.1);
  Step(0.1);
  // Unmuting fades over one second. After 0.2 seconds the gain must still be below its goal, which
  // is 10^(-20/20) = 0.1 for -20 dB.
  EXPECT_LT(effects.Gain(), 0.09f);
  Step(1);
  EXPECT_FLOAT_EQ(effects.Gain(), 0.1f);
  // A normalized volume as small as 0.001 already counts as silence.
  mixer.SetNormalizedVolume(Sfx, 0.001f, 0);
  EXPECT_EQ(mixer.GetVolume(Sfx), AudioMixerController::kSilenceVolumeDb);
  // Values above 1 don't amplify: 2 ends at the full gain of 1.
  mixer.SetNormalizedVolume(Sfx, 2, 0);
  Step(0.1);
  Step(0.1);
  EXPECT_EQ(effects.Gain(), 1);
}

}  // namespace
}  // namespace battle
