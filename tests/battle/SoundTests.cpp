/*
 * Plays shots through a sound system limited to three sources and checks which source a new sound
 * gets, how the parameters of one play combine, and how the mixer's mute and volume settings work
 * together. The fixture sets the limit before Initialize(), and Step() advances the app before it
 * updates the sounds. Visit() reports the playing sounds to a Listener.
 */
#include <gtest/gtest.h>

#include "battle/Register.h"
#include "battle/sound/BaseSoundSystem.h"
#include "battle/sound/BattleSounds.h"
#include "core/config/ConfigVarManager.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

struct Listener final : ISoundSystemVisitor {
  void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent&, const SoundOverrideParameters&,
                         const TrackableSoundEventsPlayer*, engine::Vec3, float volume, float maxDistance) override {
    Heard.push_back(soundHandle.Index);
    Volume = volume;
    MaxDistance = maxDistance;
  }
  std::vector<int32_t> Heard;
  float Volume = 0, MaxDistance = 0;
};

// The client's sound system, with three sources.
class SoundSystemTest : public testing::Test {
 protected:
  SoundSystemTest() {
    RegisterTypes(engine::TypeRegistry::Shared());
    BaseSoundSystem::RegisterConfigVars(vars);
    vars.Get("sound.max_sound_source_count")->SetValue("3");
    app.Step();
    all = app.LoadTemplate("Audio/BattleSounds").Root().Find<BattleSounds>();
    sounds.Initialize();
  }
  ~SoundSystemTest() override { sounds.Shutdown(); }

  core::Handle Shoot(float distance, const SoundOverrideParameters& parameters = {}) {
    return sounds.Play(*all->Shot.Get(), {0, 0, distance}, {}, parameters);
  }
  Listener Listen() {
    Listener listener;
    sounds.Visit(listener);
    return listener;
  }
  void Step(double seconds) {
    app.Step(seconds);
    sounds.Update();
  }

  core::ConfigVarManager vars;
  engine::HeadlessApp app;
  const BattleSounds* all = nullptr;
  BaseSoundSystem sounds;
};

TEST_F(SoundSystemTest, NewSoundsTakeThePlaceOfOldDistantOnes) {
  const core::Handle first = Shoot(2);
  Shoot(60);
  const core::Handle third = Shoot(30);
  EXPECT_EQ(Shoot(1).Index, 0);
  EXPECT_EQ(Shoot(1).Index, 1);
  // Index 0 has gone to a newer sound, so the old handle must not stop it: a handle stands for one
  // play, not for a source.
  sounds.Stop(first);
  EXPECT_EQ(Listen().Heard, (std::vector<int32_t>{0, 1, 2})) << "that one has ended long ago";
  sounds.Stop(third);
  sounds.Stop(third);
  EXPECT_EQ(Listen().Heard, (std::vector<int32_t>{0, 1}));
  EXPECT_EQ(Shoot(1).Index, 2);
  Step(0.1);
  EXPECT_EQ(Listen().Heard.size(), 3u);
  Step(5);
  Step(0.1);
  EXPECT_TRUE(Listen().Heard.empty());
}

TEST_F(SoundSystemTest, OnePlayDiffersFromTheNext) {
  // Scales multiply the overrides: 0.5 * 0.5 = 0.25 for the volume and 3 * 2 = 6 for the distance.
  Shoot(1, {.Volume = 0.5f, .VolumeScale = 0.5f, .MaxDistance = 3, .MaxDistanceScale = 2});
  EXPECT_EQ(Listen().Volume, 0.25f);
  EXPECT_EQ(Listen().MaxDistance, 6);
  sounds.StopAll();
  Shoot(1);
  EXPECT_EQ(Listen().Volume, 1);
  EXPECT_EQ(Listen().MaxDistance, 120);
}

TEST_F(SoundSystemTest, VolumesGlideToWhatIsSetAlsoBeforeTheMixerIsThere) {
  using enum AudioMixerController::ChannelId;
  AudioMixerController& mixer = *sounds.AudioMixer();
  const engine::AudioMixerGroup& effects = *all->Shot.Get()->SourceSetup().Group();
  mixer.SetMute(Sfx, true, 0);
  for (int i = 0; i < 5; ++i) Step(0.1);
  EXPECT_EQ(effects.Gain(), 0);
  // While muted, GetVolume() reports silence, but the -20 dB are kept. After unmuting with a fade
  // of 1 second the gain is still below 0.09 at 0.2 seconds and then settles at 10^(-20/20) = 0.1.
  mixer.SetVolume(Sfx, -20, 0);
  EXPECT_EQ(mixer.GetVolume(Sfx), AudioMixerController::kSilenceVolumeDb);
  mixer.SetMute(Sfx, false, 1);
  Step(0.1);
  Step(0.1);
  EXPECT_LT(effects.Gain(), 0.09f);
  Step(1);
  EXPECT_FLOAT_EQ(effects.Gain(), 0.1f);
  mixer.SetNormalizedVolume(Sfx, 0.001f, 0);
  EXPECT_EQ(mixer.GetVolume(Sfx), AudioMixerController::kSilenceVolumeDb);
  // A normalized volume above 1 ends up as a gain of 1, not 2.
  mixer.SetNormalizedVolume(Sfx, 2, 0);
  Step(0.1);
  Step(0.1);
  EXPECT_EQ(effects.Gain(), 1);
}

}  // namespace
}  // namespace battle
