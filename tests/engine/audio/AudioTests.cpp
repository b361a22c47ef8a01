/*
 * Tests sound without a real sound device: loudness by distance, playback time, the choice of
 * voices, mixer groups and the reading of clips. Time moves by the seconds handed to app.Step(),
 * so positions in a sound can be worked out exactly. Sources keep their time on their own;
 * HearingTest adds a NullAudioDevice whose Voices() show what the latest step gave it to play. The
 * mixer and clip tests load small files written by hand.
 */
#include "engine/assets/PackedContent.h"
#include "engine/audio/AudioHost.h"
#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/NullAudioDevice.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/serial/Bytes.h"
#include "engine/testing/Allocations.h"

namespace engine {
namespace {

AssetRef<AudioClip> Silence(float seconds) {
  // One channel at 1000 samples a second makes a sample last a millisecond, so Silence(2) has 2000
  // of them.
  return std::make_shared<const AudioClip>(1, 1000, std::vector<int16_t>(static_cast<size_t>(seconds * 1000)));
}

TEST(AudioSource, GetsQuieterWithTheDistance) {
  const HeadlessApp app;
  auto& source = CreateObject("Source").AddComponent<AudioSource>();
  source.SetSpatialBlend(1);
  // The curve falls from 1 at the source to 0.5 at the maximum distance; it is used by the
  // RollOff::Custom case alone.
  source.SetCurve(SourceCurve::RollOff, Curve::Linear(0, 1, 1, 0.5f));
  // Linear falls from the minimum to the maximum distance: (11 - 6) / (11 - 1) = 0.5. Logarithmic
  // is the minimum over the distance, 2 / 8 = 0.25, and is cut to 0 past the maximum. Closer than
  // the minimum the gain stays 1. The case with both limits at 5 has a range of zero length, which
  // must give 0 and not a division by zero.
  const struct {
    RollOff mode;
    float min, max, distance, gain;
  } cases[] = {
      {RollOff::Linear, 1, 11, 6, 0.5f},         {RollOff::Linear, 1, 11, 0.5f, 1},
      {RollOff::Linear, 1, 11, 12, 0},           {RollOff::Linear, 5, 5, 5.25f, 0},
      {RollOff::Logarithmic, 2, 100, 8, 0.25f},  {RollOff::Logarithmic, 2, 100, 2, 1},
      {RollOff::Logarithmic, 2, 100, 100.5f, 0}, {RollOff::Custom, 0, 10, 10, 0.5f},
  };
  for (const auto& [mode, min, max, distance, gain] : cases) {
    source.SetRollOff(mode);
    source.SetMinDistance(min);
    source.SetMaxDistance(max);
    EXPECT_FLOAT_EQ(source.GainAt(distance), gain) << static_cast<int>(mode) << " at " << distance;
  }
  source.SetSpatialBlend(0.5f);
  source.SetVolume(0.5f);
  // So far away the spatial half is silent and the other half ignores the distance: 0.5 of the
  // blend times 0.5 of the volume is 0.25.
  EXPECT_FLOAT_EQ(source.GainAt(1000), 0.25f);
}

TEST(AudioSource, KeepsTimeWithoutADevice) {
  HeadlessApp app;
  app.Step();
  auto& source = CreateObject("Source").AddComponent<AudioSource>();
  source.SetClip(Silence(2));
  source.PlayDelayed(1);
  EXPECT_TRUE(source.IsPlaying());
  // Half of the delay has passed: the source already counts as playing, but its time stands at 0.
  app.Step(0.5);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_EQ(source.Time(), 0);
  // 2 seconds since the call, less 1 of delay, put the sound at 1.
  app.Step(1.5);
  EXPECT_FLOAT_EQ(source.Time(), 1);
  // At double pitch, half a second of sound takes a quarter of a second.
  source.SetPitch(2);
  app.Step(0.25);
  EXPECT_FLOAT_EQ(source.Time(), 1.5f);
  EXPECT_TRUE(source.IsPlaying());
  // Another 0.25 * 2 brings the time from 1.5 to 2, exactly the clip's length, and that already
  // ends it.
  app.Step(0.25);
  EXPECT_FALSE(source.IsPlaying());

  source.SetPitch(1);
  source.SetTime(1.5f);
  source.SetLooping(true);
  source.Play();
  // From 1.5 the sound runs to 3, which is 1 second into the second round of a 2 second clip.
  app.Step(1.5);
  EXPECT_TRUE(source.IsPlaying());
  EXPECT_FLOAT_EQ(source.Time(), 1);
  source.SetLooping(false);  // the sound ends with this round
  // The time goes to 1.9, still inside the round; the next step passes 2 and ends the sound.
  app.Step(0.9);
  EXPECT_TRUE(source.IsPlaying());
  app.Step(0.2);
  EXPECT_FALSE(source.IsPlaying());

  source.Play();
  source.SetEnabled(false);
  EXPECT_FALSE(source.IsPlaying());
}

class HearingTest : public testing::Test {
 protected:
  // The default of 10 seconds is longer than the time that passes in the tests that use it, so no
  // sound ends there by itself.
  AudioSource& Add(Vec3 place, float seconds = 10) {
    auto& source = CreateObject("Source").AddComponent<AudioSource>();
    source.GetTransform().SetPosition(place);
    source.SetSpatialBlend(1);
    source.SetClip(Silence(seconds));
    source.Play();
    return source;
  }

  HeadlessApp app;
  NullAudioDevice device{true};
};

TEST_F(HearingTest, ComesFromItsPlace) {
  auto& listener = CreateObject("Listener").AddComponent<AudioListener>();
  listener.GetTransform().SetPose({10, 0, 0}, Quat::Euler(0, 90, 0));
  Add({10, 0, 4});  // to the left of the listener, which looks along x
  app.Step();
  ASSERT_EQ(device.Voices().size(), 1u);
  const Voice& voice = device.Voices()[0];
  EXPECT_NEAR(voice.direction.x, -1, 1e-5f);
  // With the default roll-off the gain is 1 over the distance, here 1 / 4.
  EXPECT_FLOAT_EQ(voice.gain, 0.25f);
  // Without an enabled listener, sounds are heard from the origin with no turn. The source at (10,
  // 0, 4) is sqrt(116) away, which gives the x below.
  listener.SetEnabled(false);
  app.Step();
  EXPECT_NEAR(device.Voices()[0].direction.x, 10 / std::sqrt(116.0f), 1e-5f);
}

TEST_F(HearingTest, EndsByItselfOrAtOnce) {
  AudioSource& stopped = Add({1, 0, 0}, 1);
  Add({2, 0, 0}, 1);
  AudioSource& late = Add({3, 0, 0}, 1);
  // Replaces the start made by Add(), so this sound has no voice until its delay is over.
  late.PlayDelayed(0.5f);
  app.Step(0.1);
  EXPECT_EQ(device.Voices().size(), 2u);
  // A stopped sound loses its voice at the next step, without the extra moment that a sound gets
  // when it ends by itself.
  stopped.Stop();
  app.Step(0.1);
  EXPECT_EQ(device.Voices().size(), 1u);
  // 0.6 seconds have passed in all, so the delay of 0.5 is over and the late sound joins the one
  // that goes on.
  app.Step(0.4);
  ASSERT_EQ(device.Voices().size(), 2u);
  EXPECT_EQ(device.Voices()[1].time, 0);  // a delayed sound begins at its start, however long the frame was
  // The device may be a little behind, so a voice is kept a moment longer than its sound.
  app.Step(0.45);
  EXPECT_EQ(device.Voices().size(), 2u);
  // At 1.65 seconds the first sound is long over. The late one, begun at 0.6, is only 0.05 past
  // its end and keeps its voice for now.
  app.Step(0.6);
  EXPECT_EQ(device.Voices().size(), 1u);
  app.Step(0.6);
  EXPECT_TRUE(device.Voices().empty());
}

TEST_F(HearingTest, LeavesOutTheLeastAudible) {
  std::vector<AudioSource*> sources;
  for (int i = 0; i < 300; ++i) sources.push_back(&Add({0, 0, static_cast<float>(i + 1)}));
  // The farthest source gets a voice through its priority. The other voices go to the nearest, at
  // distances 1 to 255, so the quietest of them has a gain of 1 / 255.
  sources[299]->SetPriority(0);
  app.Step();
  ASSERT_EQ(device.Voices().size(), IAudioDevice::kMostVoices);
  float quietest = 1;
  for (const Voice& voice : device.Voices())
    if (voice.priority > 0) quietest = std::min(quietest, voice.gain);
  EXPECT_FLOAT_EQ(quietest, 1 / 255.0f);
  EXPECT_TRUE(sources[298]->IsPlaying());
  // A source that was too quiet for a voice goes on in its middle when it gets one.
  sources[298]->SetPriority(1);
  app.Step(2);
  // No other source has priority 1, so this finds the voice of sources[298].
  const auto voice = std::ranges::find(device.Voices(), 1, &Voice::priority);
  ASSERT_NE(voice, device.Voices().end());
  // The first step of 0.02 counts as well, although the source had no voice in it.
  EXPECT_NEAR(voice->time, 2.02f, 0.001f);
}

TEST_F(HearingTest, SteadyFramesTakeNothingFromTheHeap) {
  for (int i = 0; i < 100; ++i) Add({0, 0, static_cast<float>(i)});
  // The first steps may still allocate while buffers grow to the size that 100 voices need, so
  // counting starts after them.
  app.Step();
  app.Step();
  const size_t before = AllocationCount();
  for (int i = 0; i < 10; ++i) app.Step();
  EXPECT_EQ(AllocationCount() - before, 0u);
  EXPECT_EQ(device.Voices().size(), 100u);
}

TEST(AudioMixer, MultipliesVolumes) {
  HeadlessApp app;
  app.Assets().AddFile("Main.mixer", R"({"format": 1, "type": "AudioMixer", "groups": [
      {"path": "Master", "exposed": "All"}, {"path": "Master/Sfx", "volume": -13.86, "exposed": "SfxVolume"},
      {"path": "Master/Sfx/Steps", "volume": -6.02}, {"path": "Master/Ui"}]})");
  AssetHandle<AudioMixerGroup> group = Load<AudioMixerGroup>("Main.mixer[Steps]");
  AssetHandle<AudioMixer> loaded = Load<AudioMixer>("Main.mixer");
  group.Wait();
  loaded.Wait();
  ASSERT_TRUE(group.IsSucceeded() && loaded.IsSucceeded());
  const AudioMixer& mixer = *loaded.Result();

  // A group is found by a part of its path: "Master" is in all four, "Sfx" in its own path and in
  // that of Steps.
  EXPECT_EQ(mixer.FindGroups("Master").size(), 4u);
  const auto sfx = mixer.FindGroups("Sfx");
  ASSERT_EQ(sfx.size(), 2u);
  // Decibels become gains by 10^(dB / 20) and multiply along the path: -13.86 gives 0.203, and
  // Steps, with -6.02 or about 0.5 of its own, ends at 0.1014.
  EXPECT_NEAR(sfx[0]->Gain(), 0.203f, 0.0005f);
  EXPECT_NEAR(group.Result()->Gain(), 0.1014f, 0.0005f);
  EXPECT_EQ(group.Result()->Path(), "Master/Sfx/Steps");

  float volume = 1;
  // Volumes are set by their exposed name, not by the group's name. Groups that expose nothing
  // must not be found by an empty name either.
  EXPECT_FALSE(mixer.SetFloat("Steps", 0));
  EXPECT_FALSE(mixer.GetFloat("", volume));
  EXPECT_TRUE(mixer.SetFloat("All", -80));
  EXPECT_TRUE(mixer.GetFloat("All", volume));
  EXPECT_EQ(volume, -80);
  // -80 counts as full silence: by the formula it would leave a gain of 0.0001. Set on Master, it
  // reaches Steps through the product of the path, even in a handle loaded separately.
  EXPECT_EQ(group.Result()->Gain(), 0);
}

TEST(AudioClip, ReadsSamplesOnDemand) {
  HeadlessApp app;
  ByteWriter w;
  // 3 frames at 1000 a second last 0.003 seconds, and 2 channels make them 6 samples.
  SoundHeader{.channels = 2, .rate = 1000, .frames = 3, .meanLevel = 0.5f}.Write(w);
  for (int16_t sample : {1, 2, 3, 4, 5, 6}) w.I16(sample);
  const std::string file(w.Bytes().begin(), w.Bytes().end());
  app.Assets().AddFile("Shot.sound", file);
  // One byte short, so the header is whole but the last sample isn't.
  app.Assets().AddFile("Cut.sound", file.substr(0, file.size() - 1));

  AssetHandle<AudioClip> headers[] = {Load<AudioClip>("Shot.sound"), Load<AudioClip>("Cut.sound")};
  for (auto& each : headers) each.Wait();
  EXPECT_FLOAT_EQ(headers[0].Result()->Length(), 0.003f);
  EXPECT_EQ(headers[0].Result()->MeanLevel(), 0.5f);
  EXPECT_EQ(headers[0].Result()->Samples()[5], 6);
  // Without a device the cut file still loads, and the damage shows as empty samples when they are
  // asked for.
  EXPECT_TRUE(headers[1].Result()->Samples().empty());
  // Gives up the loaded clip, so that the load below reads the file again.
  headers[1].Release();

  // With a device present the samples are needed at loading, so the same cut file now fails there.
  const NullAudioDevice device(true);
  AssetHandle<AudioClip> cut = Load<AudioClip>("Cut.sound");
  cut.Wait();
  EXPECT_FALSE(cut.IsSucceeded());
}

}  // namespace
}  // namespace engine
