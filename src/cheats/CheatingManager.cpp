/*
 * Turns a chosen cheat into an operation and passes it to the operation processor, provided that
 * cheats are enabled in this process. Most operations go straight through, but a partial wipe may
 * first wait in a task. RegisterConfigVars has to run before anything asks IsEnabled, since both
 * use one variable shared by all managers.
 */
#include "cheats/CheatingManager.h"

#include "cheats/AccountCheatOperations.h"
#include "core/config/ConfigVarManager.h"
#include "core/time/DateTimeUtils.h"
#include "engine/tasks/FrameWaits.h"
#include "meta/api/IAuthServiceSender.h"

namespace cheats {

using ResultCallback = items::IItemsOperationProcessor::ResultCallback;

namespace {

// Null until RegisterConfigVars has run, and IsEnabled dereferences it without a check.
core::ConfigVar* _enabled;

// A wipe waits until the login is this old, because the client logs in anew for it.
const engine::Duration kMinTokenAge = engine::Duration::FromSeconds(121);

}  // namespace

void CheatingManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_enabled, {"cheating.enabled", "false", "Cheats won't work if this is false"});
}

bool CheatingManager::IsEnabled() {
  return _enabled->BoolValue();
}

CheatingManager::CheatingManager(const ICheatOperationDataRepository& cheatOperationDataRepository,
                                 items::IItemsOperationProcessor& itemsOperationProcessor,
                                 const meta::IAuthServiceSender& authServiceSender)
    : _cheatOperationDataRepository(cheatOperationDataRepository),
      _itemsOperationProcessor(itemsOperationProcessor),
      _authServiceSender(authServiceSender) {}

const ICheatOperationDataRepository::Rows& CheatingManager::GetAllCheats() const {
  // Static, so that the returned reference stays valid after the call.
  static const ICheatOperationDataRepository::Rows none;
  return IsEnabled() ? _cheatOperationDataRepository.GetAllData() : none;
}

void CheatingManager::ExecuteCheatOperation(const CheatOperationData& cheatOperationData, ResultCallback resultCallback,
                                            const core::ConnectionIdPtr& receiver) {
  // The entry's Cheat must not be null here. The operation is created even when cheats are
  // disabled; the other overload then drops it.
  ExecuteCheatOperation(cheatOperationData.CreateCheatOperation(), std::move(resultCallback), receiver);
}

void CheatingManager::ExecuteCheatOperation(CheatOperationPtr operation, ResultCallback resultCallback,
                                            const core::ConnectionIdPtr& receiver) {
  if (!IsEnabled()) return;
  if (engine::As<InvokePartialWipeCheatOperationRequest>(operation.get())) {
    const engine::Duration age = core::DateTimeUtils::UtcNow() - _authServiceSender.GetLastTokenUpdatedAtUtc();
    // With a login 100 s old, the wait is 121 - 100 = 21 s, passed on as 21000 ms. At exactly 121
    // s the wipe runs at once.
    if (age < kMinTokenAge) {
      ExecuteLater((kMinTokenAge - age).Milliseconds(), std::move(operation), std::move(resultCallback), receiver);
      return;
    }
  }
  _itemsOperationProcessor.Execute(operation, std::move(resultCallback), receiver);
}

// Takes its arguments by value because they must outlive the caller, which returns during the
// delay.
engine::Task<> CheatingManager::ExecuteLater(double milliseconds, CheatOperationPtr operation,
                                             ResultCallback resultCallback, core::ConnectionIdPtr receiver) {
  co_await engine::Delay(milliseconds);
  // Neither the setting nor the age of the login is checked again after the delay.
  _itemsOperationProcessor.Execute(operation, std::move(resultCallback), receiver);
}

}  // namespace cheats
