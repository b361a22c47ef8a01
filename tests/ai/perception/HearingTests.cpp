/*
 * Checks when a bot begins to hear a sound, first on the sensor alone and then through the
 * server's sound system with packaged sounds. In the fuller tests a sound is played at a position,
 * the hearing system works out tick by tick whether it has reached the bot, and the bot's turn
 * exposes the new sounds in its SoundEventList. Listen drives that loop and keeps advancing one
 * shared tick counter, so later calls continue where earlier ones stopped.
 */
#include "ai/navigation/AreaUtils.h"
#include "ai/perception/AiSoundHandleSystem.h"
#include "aitest/AgentFixture.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "battle/stage/sound/SoundEvent.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "net/world/PlayerComponents.h"

namespace ai {

using engine::Vec3;

TEST(SoundSensor, ReportsAContinuousSoundOnce) {
  SoundSensor sensor;
  const core::Handle sound{1, 1};
  const auto hears = [&](uint32_t tick) {
    // Tick 14 plays the part of a pause: the sound isn't offered to the sensor, yet the cleanup
    // still runs and drops it.
    const bool isNew = tick != 14 && sensor.IsSoundArrivedEars({.Handle = sound}, -1, 340, tick, 1 / 30.0f) &&
                       sensor.SetSoundIsHearing(sound, tick);
    sensor.CleanupHearingState(tick);
    return isNew;
  };
  std::vector<uint32_t> heard;
  for (uint32_t tick = 10; tick < 18; ++tick)
    if (hears(tick)) heard.push_back(tick);
  // The sound is first met at tick 10 and arrives at 11; ticks 12 and 13 are repeats. After the
  // gap at 14 it has to start over, met at 15 and reported at 16.
  EXPECT_EQ(heard, (std::vector<uint32_t>{11, 16}));
}

// Sounds at the places where they are made, and a bot at the origin.
class HearingTest : public AgentTest {
 protected:
  HearingTest() {
    std::string text = kSettings;
    // The text goes in before the last two characters of the base settings, so its leading comma
    // continues the members already there and the closing part stays at the end.
    text.insert(text.size() - 2, R"(, "GuardAreaSettings": {"OutOfAreaSoundsHearingSensitivity": 0.1},
      "CalmStateSettings": {"HearingSettings": {"HearingSensitivity": 1}})");
    EXPECT_TRUE(settings.Load(text));
    const core::JsonAbstractionSerializer designData(types, core::JsonAbstractionSerializer::Form::DesignData);
    constants.InitializeFrom(designData);
    // At 30 ticks a second, sound covers 340 / 30, about 11.3 m, in a tick. The expected delays
    // below follow from this.
    EXPECT_TRUE(constants.Load(R"({"AISettings": {"SpeedOfSoundPropagation": 340}, "SoundSettings":
      {"FootstepsSoundBaseCategoryId": 1, "SprintFootstepsSoundEventId": 4, "WalkFootstepsSoundEventId": 2}})"));
    soundSettings.InitializeFrom(designData);
    EXPECT_TRUE(soundSettings.Load(engine::ReadText(engine::PackagedFolder(), "Repositories/sounds.json").value()));
    sounds.Initialize();
    // Builds on the AI scope and adds what the sound systems ask for, so the hearing system gets
    // the very objects the tests play sounds through.
    engine::ScopeBuilder builder(aiScope.get());
    builder.Instance(sounds).As<battle::ISoundSystem>();
    builder.Instance(constants).As<items::IGameplayConstantsDataRepository>();
    builder.Instance(soundSettings).As<battle::ISoundSettingsDataRepository>();
    soundScope = builder.Build();
    agent = &AddAgent(1);
    navmesh.isInitialized = true;
  }

  // The sounds that the bot begins to hear, each with the number of ticks that it took.
  std::vector<std::pair<int32_t, uint32_t>> Listen(uint32_t ticksBetweenTurns = 1) {
    auto& hearing = World().GetOrCreate<AiSoundHandleSystem>();
    hearing.Inject(*soundScope);
    std::vector<std::pair<int32_t, uint32_t>> heard;
    uint32_t i = 0;
    // The hook refers to locals of this method, which is why it is replaced before returning.
    Thinker::think = [&](AIAgent& thinking) {
      for (const SoundEventData& sound : thinking.SoundEventList) heard.emplace_back(sound.SoundId, i);
    };
    for (; i < 20; ++i) {
      SetTick(++tick);
      // Hearing goes before the bots' turn, so a sound that arrives in this tick can be noticed in
      // the same tick.
      hearing.Update();
      if (i % ticksBetweenTurns == 0) Update(tick);
    }
    Thinker::think = [](AIAgent&) {};
    return heard;
  }
  static const battle::TrackableSoundEventsPlayer& Player(int32_t ownerId) {
    auto& player = engine::CreateObject("Player").AddComponent<battle::TrackableSoundEventsPlayer>();
    player.OwnerId = ownerId;
    return player;
  }
  void SetTick(uint32_t value) {
    net::GlobalGameTime time;
    // The rate has to be set first, because the duration is copied from the interval that depends
    // on it.
    time.Time.SetTickRate(30);
    time.Time.TickDuration = time.Time.TickInterval;
    time.Time.Tick = tick = value;
    World().SetSingle(time);
  }

  // Members are destroyed in reverse order, so the scope goes before the sound system and
  // repositories it was built with.
  engine::HeadlessApp app;
  battle::ServerSoundSystem sounds;
  items::GameplayConstantsDataRepository constants;
  battle::SoundSettingsDataRepository soundSettings;
  std::unique_ptr<engine::Scope> soundScope;
  AIAgent* agent = nullptr;
  uint32_t tick = 100;
};

TEST_F(HearingTest, BotsHearSoundsInRangeExceptTheirOwn) {
  const engine::SceneObject& all = app.LoadTemplate("Audio/BattleSounds").Root();
  const auto& shotSound = *all.FindChild("Shot")->Find<battle::SoundEvent>();
  const auto& explosion = *all.FindChild("Explosion")->Find<battle::SoundEvent>();
  using Heard = std::vector<std::pair<int32_t, uint32_t>>;
  const core::Handle shot = sounds.Play(shotSound, {0, 0, 40}, {}, {}, &Player(7));
  // The bot's own shot is the closest of them and must still be missing from the result.
  sounds.Play(shotSound, {0, 0, 1}, {}, {}, &Player(agent->PlayerId));
  sounds.Play(shotSound, {0, 0, 121}, {}, {}, &Player(7));
  // The same shot with its reach halved, which makes 70 m too far.
  sounds.Play(shotSound, {0, 0, 70}, {}, {.MaxDistanceScale = 0.5f}, &Player(7));
  AddPlayer(2);
  // The footstep's id depends on how its owner moves: sprinting turns it into event 4, where
  // walking would give 2.
  session->SetPlayerEntity(2, World().Create(AICharacterInfo{.LocomotionMode = battle::LocomotionMode::Sprint}));
  const auto& footstep = *app.LoadTemplate("Audio/Footsteps").Root().FindBelow<battle::SoundEvent>();
  sounds.Play(footstep, {0, 0, 20}, {}, {}, &Player(2));
  // 20 m take 20 / 340 * 30 = 1.8 ticks, heard at 2, and 40 m take 3.5, heard at 4.
  EXPECT_EQ(Listen(), (Heard{{4, 2}, {10, 4}}));
  sounds.Stop(shot);
  EXPECT_EQ(Listen(), Heard());

  // The shot at 35 m lies outside the box, which ends at 30, and the sensitivity of 0.1 there
  // silences it although one at 40 m was heard before. The explosion at 29 m is inside and takes
  // 2.6 ticks, so 3.
  agent->GuardAreaEntity = World().Create(AreaBoxesList{{.Extents = {30, 5, 30}}});
  sounds.Play(shotSound, {0, 0, 35}, {}, {}, &Player(7));
  sounds.Play(explosion, {0, 0, 29}, {}, {}, &Player(7));
  EXPECT_EQ(Listen(), (Heard{{11, 3}}));
  sounds.Play(explosion, {0, 0, 29}, {}, {}, &Player(7));
  // The sound arrives at 3 as before, but the bot's turns are at 0, 5, 10 and 15.
  EXPECT_EQ(Listen(5), (Heard{{11, 5}})) << "a bot among many hears at its next turn";
}

}  // namespace ai
