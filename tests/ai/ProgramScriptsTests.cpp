/*
 * Runs the shipped map scripts together in one session and checks that they all finish. The test
 * prepares a player and the session's clocks, adds the scripts to the map, publishes the two
 * events that announce the player, and then plays frames. The log is the measure of success.
 */
#include <set>

#include "ai/Register.h"
#include "battle/rules/modes/BattleSessionTimer.h"
#include "battle/rules/session/SessionEvents.h"
#include "battletest/SessionScripting.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"

namespace ai {

// Registers the nodes that call bots.
struct AiTypes {
  AiTypes() { RegisterTypes(engine::TypeRegistry::Shared()); }
};

// The map scripts that the program ships with.
class ProgramScriptsTest : private AiTypes, public battle::SessionScriptingTest {
 protected:
  // Base classes are constructed in the order in which they are listed, so the bot nodes are
  // registered before SessionScriptingTest receives the texts.
  ProgramScriptsTest() : SessionScriptingTest(battle::DesignTexts::OfProgram()) {}
};

TEST_F(ProgramScriptsTest, RunToTheirEnd) {
  session.AddPlayer(7);
  session.battle->EntityManager().SetSingle(battle::BattleSessionTimer());
  session.battle->EntityManager().SetSingle(net::GlobalGameTime());
  session.battle->SetPlayerConnection(7, session.battle->EntityManager().Create());
  notifications.SetInitialNotificationsForPlayer(7, {});
  // These scripts wait for events that only happen on their maps.
  const std::set<std::string> waiting = {"Alarm",       "PlaceHint",  "RefineryClock",
                                         "ThreeValves", "ValveNoise", "WorksDoor"};
  // A script that waits for an event of its own map must be named above, or the count of finished
  // scripts falls short.
  for (const auto& script : scope->Get<core::IGameBehaviorScriptDataRepository>().GetAllData())
    if (!waiting.contains(script->Name)) session.map.Scripts.push_back({.Script = script->Id});
  events.Publish(battle::CharacterSpawnedEventArgs(7));
  events.Publish(meta::ReadyForBattleEventArgs(7));
  for (int i = 0; i < 2000; ++i) Frame();
  const int count = static_cast<int>(session.map.Scripts.size());
  // An exact count: a script that hangs fails the test.
  EXPECT_EQ(Logged("Script finished successfully"), count);
  EXPECT_EQ(Failed(""), 0);
  EXPECT_GT(transport.sentCount, 0) << "the scripts notify the player";
}

}  // namespace ai
