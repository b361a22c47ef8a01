/*
 * Checks the sound system that a server runs without playing audio: how long sounds last, how
 * places in its pool are reused, and which sounds a listener would hear. The fixture takes sound
 * events from a JSON template, starts them, and moves time by stepping the app and then updating
 * the system. Results are read by visiting the system, either with a small visitor that turns the
 * playing sounds into text or with the listener that collects audible ones.
 */
#include <gtest/gtest.h>

#include "battle/stage/Register.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/SoundEventsOwner.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"

namespace battle {
namespace {

// Sounds of 0.6 s. Their mean level is the level of the recording, about 0.1.
constexpr const char* kSounds = R"({"format": 1, "objects": [{"name": "Sounds", "children": [
  {"name": "Shot", "components": [{"type": "AudioSource", "minDistance": 5, "maxDistance": 100},
    {"type": "SoundEvent", "_category": 2, "_clips": [{"asset": "Audio/Shot.sound"}]}]},
  {"name": "Step", "components": [{"type": "AudioSource", "minDistance": 5, "maxDistance": 100},
    {"type": "SoundEvent", "_category": 1, "_clips": [{"asset": "Audio/Shot.sound"}]}]},
  {"name": "Alarm", "components": [{"type": "AudioSource", "loop": true},
    {"type": "SoundEvent", "_clips": [{"asset": "Audio/Shot.sound"}]}]},
  {"name": "Creak", "components": [{"type": "AudioSource"},
    {"type": "SoundEvent", "_clips": [{"asset": "Audio/Shot.sound"}], "_randomLoop": true, "_repeatCount": 2}]},
  {"name": "Nothing", "components": [{"type": "AudioSource"}, {"type": "SoundEvent"}]}]}]})";

class ServerSoundTest : public testing::Test {
 protected:
  ServerSoundTest() {
    RegisterStageTypes(engine::TypeRegistry::Shared());
    app.Assets().AddFile("Sounds", kSounds);
    app.Step();
    // The events are used straight from the loaded template, and no instance of it is made.
    root = &app.LoadTemplate("Sounds").Root();
    sounds.Initialize();
  }

  const SoundEvent& Event(const char* name) { return *root->FindChild(name)->Find<SoundEvent>(); }
  core::Handle Play(const char* name, float delay = 0) {
    return sounds.Play(Event(name), delay, {0, 0, 10}, {}, {}, nullptr);
  }
  // The app's time has to move first, so that the update sees the new time and starts or ends
  // sounds by it.
  void Step(double seconds) {
    app.Step(seconds);
    sounds.Update();
  }
  // The playing sounds, by their places in the pool.
  std::string Playing() { return PlayingOn(sounds); }
  // Each sound gives its pool index and its whole z, so "1@10 " is the second place with a sound
  // at z = 10. Sounds still waiting for their delay don't appear.
  static std::string PlayingOn(const ISoundSystem& sounds) {
    struct Listener final : ISoundSystemVisitor {
      void VisitPlayingEvent(core::Handle soundHandle, const SoundEvent&, const SoundOverrideParameters&,
                             const TrackableSoundEventsPlayer*, engine::Vec3 position, float, float) override {
        text += std::to_string(soundHandle.Index) + "@" + std::to_string(static_cast<int>(position.z)) + " ";
      }
      std::string text;
    } listener;
    sounds.Visit(listener);
    return listener.text;
  }

  engine::HeadlessApp app;
  engine::LogCapture log;
  const engine::SceneObject* root = nullptr;
  ServerSoundSystem sounds;
};

}  // namespace

TEST_F(ServerSoundTest, SoundsTakeTheirTime) {
  engine::SceneObject& cart = engine::CreateObject("Cart");
  sounds.Play(Event("Shot"), cart.GetTransform());
  Play("Shot", 0.3f);
  const core::Handle alarm = Play("Alarm");
  Play("Creak");
  Play("Nothing");
  cart.GetTransform().SetPosition({0, 0, 4});
  // Place 0 has followed the cart to z = 4, place 1 waits for its delay, and the event without
  // clips isn't playing.
  EXPECT_EQ(Playing(), "0@4 2@10 3@10 ");

  sounds.Update();
  SoundEventsOwner listener;
  sounds.Visit(listener);
  Step(0.1);
  // Nothing has begun or ended since the visit 0.1 s ago. At 0.4 s the delayed shot has begun, and
  // the listener has something new to fetch.
  EXPECT_FALSE(sounds.HasChanges(listener));
  Step(0.3);
  EXPECT_TRUE(sounds.HasChanges(listener));
  EXPECT_EQ(Playing(), "0@4 1@10 2@10 3@10 ");
  Step(0.3);
  // At 0.7 s the first shot of 0.6 s is over. The delayed one lasts until 0.3 + 0.6 = 0.9 s and
  // the creak until 2 x 0.6 = 1.2 s, so at 1.4 s only the looping alarm is left.
  EXPECT_EQ(Playing(), "1@10 2@10 3@10 ");
  Step(0.7);
  EXPECT_EQ(Playing(), "2@10 ");
  sounds.Stop(alarm);
  EXPECT_EQ(Playing(), "");
}

TEST_F(ServerSoundTest, NewSoundsTakeThePlaceOfOldOnes) {
  constexpr int kSourcesCount = 150;
  const core::Handle alarm = Play("Alarm");
  const core::Handle first = Play("Shot", 0.1f);
  // The alarm has place 0 and the delayed shot place 1, so these 148 fill the pool of 150 and the
  // next sound must replace another. The alarm is older but loops, and is passed over.
  for (int i = 2; i < kSourcesCount; ++i) Play("Shot");
  const core::Handle next = Play("Shot");
  EXPECT_EQ(next.Index, first.Index) << "newer sounds are spared though they end earlier";
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Reuse sound idx: 1"), 1);
  sounds.Stop(first);
  EXPECT_TRUE(Playing().starts_with("0@10 1@10 2@10 "))
      << "the first sound's handle doesn't stop the sound in its place";

  sounds.StopAll();
  // With looping sounds in every place none can be replaced, so Play returns a null handle and
  // warns.
  for (int i = 0; i < kSourcesCount; ++i) Play("Alarm");
  EXPECT_EQ(Play("Shot"), core::Handle::Null);
  EXPECT_EQ(log.Count(engine::LogLevel::Warn, "Can't allocate new sound source for: Shot"), 1);
  // This handle comes from before StopAll. It names place 0, but must not stop the newer alarm
  // there, so the pool stays full.
  sounds.Stop(alarm);
  EXPECT_EQ(Play("Shot"), core::Handle::Null);
}

TEST_F(ServerSoundTest, ObjectsOutliveTheSoundSystemOfTheirWorld) {
  auto& player = engine::CreateObject("Door").AddComponent<TrackableSoundEventsPlayer>();
  auto ended = std::make_unique<ServerSoundSystem>();
  ended->Initialize();
  player.SetSoundSystem(*ended);
  EXPECT_EQ(&player.TrackableSoundSystem(), ended.get());
  const core::Handle alarm = player.Play(Event("Alarm"), {}, {}, {});
  // The player still refers to this system after its end, and the calls below must do nothing
  // instead of reaching into it or another system.
  ended.reset();

  SoundSystem::Initialize(std::make_unique<ServerSoundSystem>());
  // Both systems give out equal handles, so a Stop that went to the process's system by mistake
  // would silence this alarm.
  EXPECT_EQ(SoundSystem::Instance().Play(Event("Alarm"), {0, 0, 5}, {}, {}), alarm)
      << "each system counts from the beginning";
  player.Stop(alarm);
  player.Play(Event("Shot"), {}, {}, {});
  EXPECT_EQ(PlayingOn(SoundSystem::Instance()), "0@5 ") << "the process's own sounds go on alone";
  // The process-wide system isn't a member of the fixture, so it has to be shut down here or it
  // would outlast the test.
  SoundSystem::Shutdown();
}

TEST_F(ServerSoundTest, ListenersGetAudibleSounds) {
  engine::SceneObject& object = engine::CreateObject("Players");
  auto& me = object.AddComponent<TrackableSoundEventsPlayer>();
  auto& other = object.AddComponent<TrackableSoundEventsPlayer>();
  me.OwnerId = 1;
  other.OwnerId = 2;
  for (TrackableSoundEventsPlayer* player : {&me, &other}) {
    player->SetSoundSystem(sounds);
    // The nearer shot is played last and replaces the one at 40 m for the listener. Otherwise that
    // one would be heard too when distance doesn't count.
    for (const float distance : {40, 20}) player->Play(Event("Shot"), {0, 0, distance}, {}, {});
    player->Play(Event("Step"), {0, 0, 20}, {}, {});
  }
  // Sounds without a player are listed under owner 0, and there each one counts, even of the same
  // kind.
  for (const float distance : {6, 30, 60}) sounds.Play(Event("Shot"), {0, 0, distance}, {});

  SoundEventsOwner listener;
  listener.OwnerId = 1;
  const auto listen = [&](float sensitivity, std::vector<int32_t> ignored) {
    // The level of a shot 20 m away.
    const float level = Event("Shot").CalculatePowerLevelAtDistance(1, 20, 100);
    // The threshold lies just under the level at 20 m, so a shot at that distance passes with a
    // sensitivity of 1 and one at 30 m doesn't.
    listener.InitializeFrom(level - 0.01f, sensitivity, engine::Logger::Get("Test"), std::move(ignored));
    // The same listener is used for all three calls, so the sounds collected before have to be
    // removed first.
    listener.CleanUpSoundEvents();
    sounds.Visit(listener);
    std::string heard;
    for (const auto& [ownerId, collection] : listener.SoundEvents())
      for (const SoundEventData& sound : collection->SoundEvents())
        heard += std::to_string(ownerId) + ":" + std::to_string(static_cast<int>(sound.Position.z)) + " ";
    return heard;
  };
  // The listener's own sounds, those of owner 1, are left out. The other player's shot and step
  // are of different kinds, so both are heard.
  EXPECT_EQ(listen(1, {}), "0:6 2:20 2:20 ");
  // Category 1 is that of the step, so one sound of the other player remains. The doubled
  // sensitivity brings in the shot at 30 m, but not the one at 60 m.
  EXPECT_EQ(listen(2, {1}), "0:6 0:30 2:20 ") << "only the last sound of each kind is heard of a player";
  EXPECT_EQ(listen(0, {1}), "0:6 0:30 0:60 2:20 ") << "with a sensitivity of 0 the distance doesn't count";
}

}  // namespace battle
