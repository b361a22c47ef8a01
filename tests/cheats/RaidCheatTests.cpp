/*
 * Checks that the cheating switch in the config decides whether cheat operations take effect. The
 * raid test sends self-damage through a player's channel while a ServerCheatManager runs, once
 * started with the switch off and once with it on, and compares the health. The other test drives
 * CheatingManager without a raid: a counting processor shows what gets through, and test frames
 * move the time that a wipe has to wait for.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/Health.h"
#include "battletest/RunningRaid.h"
#include "cheats/AccountCheatOperations.h"
#include "cheats/CheatingManager.h"
#include "cheats/Register.h"
#include "cheats/ServerCheatManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/testing/TestFrames.h"
#include "net/rpc/OperationChannel.h"
#include "tests/items/operations/IdleProcessor.h"

namespace cheats {

namespace {

void SetEnabled(core::ConfigVarManager& vars, bool value) {
  vars.Load(value ? "cheating.enabled=true" : "cheating.enabled=false");
}

class RaidCheatTest : public battle::RunningRaidTest {
 protected:
  RaidCheatTest() {
    cheats::RegisterTypes(engine::TypeRegistry::Shared());
    cheats::RegisterConfigVars(configVars);
    settings.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    // Two body parts at 5 damage each make up the loss of 10 that the raid test expects.
    EXPECT_TRUE(settings.Load(R"({"SelfHarmCheatSettings": {"TargetBodyPartIds": [1, 2], "Direction": {"Forward": 1},
        "DamageSettings": {"Damage": 5, "MinDamage": 5, "IgnoreArmor": true, "IsMeleeDamage": true}}})"));
  }
  float HealthOf(const battle::Player& player) { return World().Get<battle::HealthState>(CharacterOf(player))->Health; }

  BattleSessionCheatsSettingsDataRepository settings;
};

// Reports success without calling the result callback, so the count alone shows that an operation
// arrived.
struct CountingProcessor final : items::IdleProcessor {
  int executed = 0;
  bool Execute(const items::ItemOperationPtr&, ResultCallback, const core::ConnectionIdPtr&) override {
    ++executed;
    return true;
  }
};

}  // namespace

TEST_F(RaidCheatTest, OnlyServersWithCheatsLetPlayersHurtThemselves) {
  battle::Player& player = Join();
  const float before = HealthOf(player);
  for (const bool isEnabled : {false, true}) {
    SetEnabled(configVars, isEnabled);
    ServerCheatManager manager(settings, channel->Processor(), raid->BattleSession());
    manager.Start();
    // The first round must still refuse the operation, which fails if the manager reads the switch
    // again when an operation arrives.
    SetEnabled(configVars, true);  // too late: the server has started
    player.channel.Processor().Send(ApplySelfDamage(), nullptr);
    Run(30);
    EXPECT_EQ(HealthOf(player), isEnabled ? before - 10 : before);
    // The log spans both rounds: the first adds the one error, and the second must leave the count
    // at 1.
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "Unhandled operation type"), 1)
        << "only the server without cheats refuses the operation";
  }
}

TEST(CheatingManagerTest, WipesWaitForAnOldLogin) {
  engine::TestFrames frames;
  core::ConfigVarManager configVars;
  cheats::RegisterConfigVars(configVars);
  struct FreshLogin final : meta::IAuthServiceSender {
    engine::UtcTime time = engine::UtcNow();
    std::string token;
    bool IsLoggedIn() const override { return true; }
    void ResetLogin() override {}
    const std::string& GetLastToken() const override { return token; }
    engine::UtcTime GetLastTokenUpdatedAtUtc() const override { return time; }
    engine::Task<meta::LoginResponse> Login(meta::LoginRequest) override { co_return {}; }
    engine::Task<> LoginAsSessionServer(std::string) override { co_return; }
    void Enqueue(meta::HttpCall) override {}
  } login;
  CountingProcessor processor;
  const CheatOperationDataRepository catalogue;
  CheatingManager manager(catalogue, processor, login);
  const auto wipe = std::make_shared<InvokePartialWipeCheatOperationRequest>();

  SetEnabled(configVars, false);
  EXPECT_TRUE(manager.GetAllCheats().empty());
  manager.ExecuteCheatOperation(std::make_shared<MaxEverythingCheatOperationRequest>(), {}, nullptr);
  EXPECT_EQ(processor.executed, 0);

  SetEnabled(configVars, true);
  frames.Step(30);
  manager.ExecuteCheatOperation(wipe, {}, nullptr);
  // 30 and 90 make 120, and the wipe still waits; a further 1.5 makes 121.5, and it has run. The
  // frames of 0 add no time to these sums.
  frames.Step(90);
  frames.Step(0);
  EXPECT_EQ(processor.executed, 0);
  frames.Step(1.5);
  frames.Step(0);
  EXPECT_EQ(processor.executed, 1);
  // The login is old enough by now, so this wipe reaches the processor without another frame.
  manager.ExecuteCheatOperation(wipe, {}, nullptr);
  EXPECT_EQ(processor.executed, 2);
}

}  // namespace cheats
