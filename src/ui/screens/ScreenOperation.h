#pragma once

#include "engine/tasks/Task.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace ui {

class ButtonController;
class UiManager;

// Runs an operation for a screen: the player's input is locked until the answer arrives, and the button (may be null)
// shows a sign of the wait. If the operation is refused, or the answer can never arrive, tells the player the reason
// and returns with Success set to false.
//
//   auto operation = std::make_shared<items::TakeItemsFromMailboxLetterOperationRequest>();
//   auto answer = co_await ExecuteForScreen(*_uiManager, *_processor, operation);
//   if (!answer.Success) co_return;
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteForScreen(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController* button = nullptr);
// Waits in the same way for an operation that a manager has started.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteForScreen(
    UiManager& uiManager, engine::Task<items::IItemsOperationProcessor::OperationResult> operation,
    const ButtonController* button = nullptr);
// Runs an operation without locking the input: only the button waits.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteBesideOthers(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController& button);
// Like ExecuteForScreen, but the caller tells the player why the operation was refused.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteWithoutMessage(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController* button = nullptr);
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteWithoutMessage(
    UiManager& uiManager, engine::Task<items::IItemsOperationProcessor::OperationResult> operation,
    const ButtonController* button = nullptr);
// For an operation that a manager has started, and for screens that show the wait in their own way.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteBesideOthers(
    UiManager& uiManager, engine::Task<items::IItemsOperationProcessor::OperationResult> operation);

}  // namespace ui
