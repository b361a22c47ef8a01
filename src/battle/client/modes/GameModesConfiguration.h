#pragma once

namespace core {
class ConfigVarManager;
}

namespace battle {

// Config variables for all game modes.
namespace GameModesConfiguration {

void RegisterConfigVars(core::ConfigVarManager& vars);

bool IsDemonstration();
bool IsPerformanceTest();

}  // namespace GameModesConfiguration
}  // namespace battle
