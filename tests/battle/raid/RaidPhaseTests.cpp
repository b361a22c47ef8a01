/*
 * Runs the server's raid mode with phases of a few seconds and checks their order, the end of the
 * raid and what a client learns about the time. Settings are made first, then Begin builds the
 * mode from them, and Run steps world, channel, mode and events together. Phase changes come back
 * through the event manager into one list. The last test puts a client's manager on the same event
 * manager and feeds its mode through a second channel.
 */
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/modes/ClientGameModes.h"
#include "battle/rules/modes/GameModeEvents.h"
#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/modes/ServerRaidGameMode.h"
#include "battle/rules/session/BattleSession.h"
#include "battletest/RaidFixture.h"
#include "core/config/ConfigVarManager.h"
#include "meta/maps/MapSettingsData.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"

namespace battle {

using Phase = GameModePhase;
using Statuses = BattleSession::Statuses;

namespace {

class RaidPhaseTest : public RaidTest {
 protected:
  // Main time of 3 s, extra time of 2 s and shutdown of 1 s make a raid of 6 s. The timer must
  // already be set when the main time is announced, so the handler reads it at once.
  RaidPhaseTest() {
    World().SetSingle(net::GlobalGameTime());
    map.MainTimePhaseDuration = 3;
    map.ExtraTimePhaseDuration = 2;
    Set("shutdown_phase_duration", "1");
    events.Subscribe<GameModePhaseChangedEventArgs>(
        [this](const GameModePhaseChangedEventArgs& eventArgs) {
          phases.push_back(eventArgs.Phase);
          if (eventArgs.Phase == Phase::MainTime) EXPECT_GT(TimeLeft(), 0) << "scripts would take this for the end";
        },
        this);
  }

  void Set(const std::string& name, const std::string& value) {
    configVars.Get("battle.game_mode." + name)->SetValue(value);
  }
  // The mode is built here and not in the constructor, so a test can still change config values
  // with Set before.
  void Begin() {
    mode.emplace(map, events, true);
    mode->InitializeFrom(World(), &*session, &channel->Processor());
    Run(0.1f);
  }
  void Run(float seconds) {
    // Seconds become frames at 60 a second: Run(0.5f) makes 30 steps.
    for (int frame = 0; frame < seconds * 60; ++frame) {
      bench->Frame();
      channel->Update();
      mode->Update();
      events.ProcessEvents(0);
    }
  }
  float TimeLeft() { return World().Single<BattleSessionTimer>()->TimeLeft; }

  meta::MapSettingsData map;
  std::optional<ServerRaidGameMode> mode;
  std::vector<Phase> phases;
};

struct CountingUi final : IInGameUiController {
  int countdowns = 0;
  void StartSessionCountdown() override { ++countdowns; }
};

}  // namespace

TEST_F(RaidPhaseTest, PhasesFollowInOrder) {
  Begin();
  Run(5);
  EXPECT_EQ(mode->GameModePhase(), Phase::WaitForPlayers);
  EXPECT_EQ(mode->GetModeDuration(), 0 + 3 + 2 + 1);
  // Five seconds of waiting haven't moved the raid on, a player does. The countdown takes no time
  // here, so 0.5 s later about 2.5 of the 3 s are left.
  session->AddPlayer(1);
  Run(0.5f);
  EXPECT_EQ(mode->GameModePhase(), Phase::MainTime);
  EXPECT_NEAR(TimeLeft(), 2.5f, 0.1f);
  EXPECT_TRUE(mode->CanConnectNewPlayers());
  Run(3);
  EXPECT_EQ(mode->GameModePhase(), Phase::ExtraTime);
  EXPECT_TRUE(mode->IsMainPhaseStarted());
  EXPECT_FALSE(mode->CanConnectNewPlayers());
  EXPECT_TRUE(mode->CanConnectPlayers()) << "players of this raid may come back";
  // This leads to 5.5 s after the player came, inside the shutdown, which lasts from 5 to 6.
  Run(2);
  EXPECT_TRUE(mode->IsAborted());
  EXPECT_FALSE(mode->CanConnectPlayers());
  EXPECT_EQ(TimeLeft(), 0);
  EXPECT_EQ(phases,
            (std::vector{Phase::WaitForPlayers, Phase::Countdown, Phase::MainTime, Phase::ExtraTime, Phase::Shutdown}));
}

TEST_F(RaidPhaseTest, RaidEndsWhenAllResultsAreReported) {
  Begin();
  session->AddPlayer(1);
  mode->Abort();
  mode->Abort();
  EXPECT_EQ(log.Count(engine::LogLevel::Info, "reason=Raid aborted"), 1);
  engine::TaskSource<> reported;
  mode->SetHandleSessionFinishedTask(reported.GetTask());
  // The shutdown of 1 s is over by then, but the mode waits for the task. The player's lost signal
  // below doesn't replace it.
  Run(1.5f);
  EXPECT_FALSE(mode->IsFinished());
  session->SetPlayerStatus(1, Statuses::LostSignal);
  Run(0.1f);
  EXPECT_FALSE(mode->IsFinished());
  reported.Set();
  Run(0.1f);
  EXPECT_TRUE(mode->IsFinished());
}

TEST_F(RaidPhaseTest, ClientsKnowHowMuchTimeIsLeft) {
  Set("countdown_phase_duration", "1");
  Set("main_time_phase_duration", "9.5");
  Begin();
  engine::World& clientWorld = bench->AddClient().GetWorld();
  clientWorld.SetSingle(net::GlobalGameTime());
  net::OperationChannel clientChannel(clientWorld);
  CountingUi ui;
  GameModeManager manager(clientWorld, events, ui);
  manager.Start();
  EXPECT_EQ(manager.GetSecondsToSessionEnds(), -1);
  const auto clientMode = IClientGameMode::Create(GameMode::Raid);
  clientMode->InitializeFrom(clientWorld, clientChannel.Processor());
  events.Publish(GameModeAssignedEventArgs(clientMode));
  const auto run = [&](float seconds) {
    for (float left = seconds; left > 0; left -= 0.1f) {
      Run(0.1f);
      clientChannel.Update();
    }
  };
  run(1);
  EXPECT_EQ(ui.countdowns, 1);
  EXPECT_EQ(manager.GetSessionDurationSeconds(), 0);

  // A client that is ready before the main time begins is told again when it does.
  Each(World().NewQuery().All<engine::ConnectionStream>(),
       [&](engine::Entity connection) { session->SetPlayerConnection(1, connection); });
  run(0.5f);
  mode->HandlePlayerReadyForBattle(1);
  ASSERT_EQ(mode->GameModePhase(), Phase::Countdown);
  // About 1 s of countdown and 2 s of main time have passed since the player came. Some 7.5 of the
  // 9.5 s are left and given as 7, while the whole duration is given as 10.
  run(2.5f);
  EXPECT_EQ(manager.GetSessionDurationSeconds(), 10);
  EXPECT_EQ(manager.GetSecondsToSessionEnds(), 7);
  manager.Dispose();
  EXPECT_FALSE(manager.IsTimeLimitedSession());
}

}  // namespace battle
