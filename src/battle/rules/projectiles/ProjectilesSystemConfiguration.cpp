/*
 * Registers the config variables of the projectile systems and reads them with their limits
 * applied. RegisterConfigVars must run first, because the getters use the pointers it fills
 * without checking them. The values are read anew on each call.
 */
#include "battle/rules/projectiles/ProjectilesSystemConfiguration.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"

namespace battle::ProjectilesSystemConfiguration {

namespace {

core::ConfigVar* _debugLog;
core::ConfigVar* _debugLogVerbosity;
core::ConfigVar* _checkHitDeviation;
core::ConfigVar* _sampleStepTime;
core::ConfigVar* _maxSamplesPerUpdate;

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_debugLog, {"projectile.debug_log", "false", "Enable debug logging for projectiles system"});
  vars.RegisterConfigVar(_debugLogVerbosity, {"projectile.debug_log_verbosity", "0", "Log verbosity"});
  vars.RegisterConfigVar(_checkHitDeviation,
                         {"projectile.check_hit_deviation", "false", "Enable report of hit deviation of projectile"});
  vars.RegisterConfigVar(_sampleStepTime,
                         {"projectile.sample_step_time", "0.01", "Time of projectile simulation step"});
  vars.RegisterConfigVar(_maxSamplesPerUpdate, {"projectile.max_samples_per_update", "10",
                                                "Maximum samples that can be made per one update. To prevent huge perf "
                                                "drops during lags or low fps"});
}

bool IsDebugLogEnabled() {
  return _debugLog->BoolValue();
}
bool IsDetailed() {
  // Needs the debug log as well, and exactly the value 2: a verbosity of 3 doesn't count as
  // detailed.
  return IsDebugLogEnabled() && _debugLogVerbosity->IntValue() == static_cast<int32_t>(Verbosity::Detailed);
}
bool ChecksHitDeviation() {
  return _checkHitDeviation->BoolValue();
}
float SampleStepTime() {
  const float seconds = _sampleStepTime->FloatValue();
  // The update system divides by the step and subtracts it in a loop, which would never end with a
  // step of 0.
  return seconds > 0 ? seconds : 0.01f;
}
int32_t MaxSamplesPerUpdate() {
  // With 0 samples the update system would skip all the time that is due, and bullets would stand
  // still.
  return std::max(_maxSamplesPerUpdate->IntValue(), 1);
}

}  // namespace battle::ProjectilesSystemConfiguration
