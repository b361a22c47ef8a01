/*
 * Waits for item operations on behalf of screens and settles whether they succeeded. The public
 * functions differ in what their InputLock covers and in whether a failure is shown. Each hands
 * its lock to Await, which holds it during the wait, ends it, checks the response for a refusal
 * and then opens the message box if one is wanted.
 */
#include "ui/screens/ScreenOperation.h"

#include <utility>

#include "items/operations/processing/ItemOperationResponses.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using OperationResult = items::IItemsOperationProcessor::OperationResult;

static engine::Task<OperationResult> Await(UiManager& uiManager, engine::Task<OperationResult> operation,
                                           InputLock lock, bool showError = true) {
  OperationResult result;
  try {
    result = co_await operation;
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  // Ended by hand, before the message box opens and the caller goes on. As a parameter of the
  // coroutine, the lock could otherwise last as long as the coroutine's frame.
  lock = {};
  const bool isRefused = items::IsRefusal(result.Response.get());
  // Both sources must agree: a result with Success true still counts as failed if its response is
  // a refusal.
  result.Success = result.Success && !isRefused;
  // The reason of a refusal can be in the response alone.
  if (isRefused && result.ErrorInfo.ErrorCode == items::ErrorCodes::None)
    result.ErrorInfo = result.Response->GetErrorInfo();
  if (!result.Success && showError) uiManager.ShowMessageBox(result.ErrorInfo, true);
  co_return result;
}

engine::Task<OperationResult> ExecuteForScreen(UiManager& uiManager, engine::Task<OperationResult> operation,
                                               const ButtonController* button) {
  return Await(uiManager, std::move(operation), InputLock(&uiManager, button));
}

engine::Task<OperationResult> ExecuteForScreen(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                               items::ItemOperationPtr operation, const ButtonController* button) {
  InputLock lock(&uiManager, button);  // locked first: the operation's callbacks may run at once
  return Await(uiManager, processor.ExecuteAsync(operation), std::move(lock));
}

engine::Task<OperationResult> ExecuteBesideOthers(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                                  items::ItemOperationPtr operation, const ButtonController& button) {
  // Made from the button alone, without the UiManager, so the other controls stay usable.
  InputLock lock(button);
  return Await(uiManager, processor.ExecuteAsync(operation), std::move(lock));
}

engine::Task<OperationResult> ExecuteWithoutMessage(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                                    items::ItemOperationPtr operation, const ButtonController* button) {
  InputLock lock(&uiManager, button);
  return Await(uiManager, processor.ExecuteAsync(operation), std::move(lock), false);
}

engine::Task<OperationResult> ExecuteWithoutMessage(UiManager& uiManager, engine::Task<OperationResult> operation,
                                                    const ButtonController* button) {
  // With showError false, the reason still reaches the caller in the result's ErrorInfo.
  return Await(uiManager, std::move(operation), InputLock(&uiManager, button), false);
}

engine::Task<OperationResult> ExecuteBesideOthers(UiManager& uiManager, engine::Task<OperationResult> operation) {
  // The empty lock holds nothing; the wait only adds the check for a refusal and the message.
  return Await(uiManager, std::move(operation), InputLock());
}

}  // namespace ui
