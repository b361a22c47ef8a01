#include "ui/screens/ScreenOperation.h"

#include "items/operations/processing/ItemOperationResponses.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using OperationResult = items::IItemsOperationProcessor::OperationResult;

engine::Task<OperationResult> ExecuteForScreen(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                               items::ItemOperationPtr operation, const ButtonController* button) {
  return ExecuteForScreen(uiManager, processor.ExecuteAsync(operation), button);
}

engine::Task<OperationResult> ExecuteForScreen(UiManager& uiManager, engine::Task<OperationResult> operation,
                                               const ButtonController* button) {
  OperationResult result;
  try {
    const InputLock lock(&uiManager, button);
    result = co_await operation;
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  result.Success = result.Success && !items::IsRefusal(result.Response.get());
  if (!result.Success) uiManager.ShowMessageBox(result.ErrorInfo, true);
  co_return result;
}

}  // namespace ui
