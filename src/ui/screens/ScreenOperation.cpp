#include "ui/screens/ScreenOperation.h"

#include "items/operations/processing/ItemOperationResponses.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using OperationResult = items::IItemsOperationProcessor::OperationResult;

static engine::Task<OperationResult> Execute(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                             items::ItemOperationPtr operation, InputLock lock, bool showError) {
  OperationResult result;
  try {
    result = co_await processor.ExecuteAsync(operation);
  } catch (const engine::TaskCancelled&) {
    // An operation that waited behind a refused one never gets an answer.
  }
  lock = {};
  result.Success = result.Success && !items::IsRefusal(result.Response.get());
  if (!result.Success && showError) uiManager.ShowMessageBox(result.ErrorInfo, true);
  co_return result;
}

engine::Task<OperationResult> ExecuteForScreen(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                               items::ItemOperationPtr operation, const ButtonController* button) {
  return Execute(uiManager, processor, std::move(operation), InputLock(&uiManager, button), true);
}

engine::Task<OperationResult> ExecuteBesideOthers(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                                  items::ItemOperationPtr operation, const ButtonController& button) {
  return Execute(uiManager, processor, std::move(operation), InputLock(button), true);
}

engine::Task<OperationResult> ExecuteWithoutMessage(UiManager& uiManager, items::IItemsOperationProcessor& processor,
                                                    items::ItemOperationPtr operation, const ButtonController* button) {
  return Execute(uiManager, processor, std::move(operation), InputLock(&uiManager, button), false);
}

}  // namespace ui
