/*
 * Keeps two switches for game modes as config variables that default to false. RegisterConfigVars
 * has to run before either query, because the queries dereference the file's pointers without a
 * check.
 */
#include "battle/client/modes/GameModesConfiguration.h"

#include "core/config/ConfigVarManager.h"

namespace battle::GameModesConfiguration {

namespace {

// Null until RegisterConfigVars hands them to the manager to be filled in.
core::ConfigVar* _demonstration;
core::ConfigVar* _performanceTest;

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_demonstration, {"battle.game_mode.demonstration", "false",
                                          "Set to true if you want enable demonstration mode for game mode"});
  vars.RegisterConfigVar(_performanceTest, {"battle.game_mode.performance_test", "false",
                                            "Set to true if you want enable performance_test mode for game mode"});
}

bool IsDemonstration() {
  return _demonstration->BoolValue();
}

bool IsPerformanceTest() {
  return _performanceTest->BoolValue();
}

}  // namespace battle::GameModesConfiguration
