#pragma once

#include <cstdint>

namespace core {
class ConfigVarManager;
}

// The config variables that several projectile systems read.
namespace battle::ProjectilesSystemConfiguration {

enum class Verbosity : int32_t { Quiet = 0, Normal = 1, Detailed = 2 };

void RegisterConfigVars(core::ConfigVarManager& vars);

bool IsDebugLogEnabled();
bool IsDetailed();  // whether the log has each update of each projectile
bool ChecksHitDeviation();
float SampleStepTime();  // seconds, above 0
int32_t MaxSamplesPerUpdate();

}  // namespace battle::ProjectilesSystemConfiguration
