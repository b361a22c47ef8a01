/*
 * Logs state switches outside the StateMachine template, whose header then needs no logger. `from`
 * is empty without a current state.
 */
#include "core/utils/StateMachine.h"

#include "engine/log/Log.h"

namespace core::detail {

static const engine::Logger kLog = engine::Logger::Get("Core.Utils.StateMachine");

void LogStateSwitch(std::string_view machine, std::string_view from, std::string_view to) {
  kLog.Debug("{Name} switching state {CurrentState} -> {NestState}", machine, from, to);
}

}  // namespace core::detail
