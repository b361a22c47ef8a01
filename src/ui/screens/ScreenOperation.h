#pragma once

#include "engine/tasks/Task.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace ui {

class ButtonController;
class UiManager;

// Runs an operation for a screen: until its answer is there the player can do nothing else, and the button, if any,
// shows that it is at work. When it is refused, or will never be answered, the player is told why, and Success is
// false.
//
//   auto operation = std::make_shared<items::TakeItemsFromMailboxLetterOperationRequest>();
//   auto answer = co_await ExecuteForScreen(*_uiManager, *_processor, operation);
//   if (!answer.Success) co_return;
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteForScreen(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController* button = nullptr);
// The same for one that a manager has begun.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteForScreen(
    UiManager& uiManager, engine::Task<items::IItemsOperationProcessor::OperationResult> operation,
    const ButtonController* button = nullptr);
// The same without stopping the player: only the button waits.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteBesideOthers(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController& button);
// As ExecuteForScreen, for those who tell the player themselves why it was refused.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteWithoutMessage(
    UiManager& uiManager, items::IItemsOperationProcessor& processor, items::ItemOperationPtr operation,
    const ButtonController* button = nullptr);
// The same for one that a manager has begun, and for screens that show in their own way that they wait.
engine::Task<items::IItemsOperationProcessor::OperationResult> ExecuteBesideOthers(
    UiManager& uiManager, engine::Task<items::IItemsOperationProcessor::OperationResult> operation);

}  // namespace ui
