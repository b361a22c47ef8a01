/*
 * Connects the handlers of player operations to one operation processor: construction subscribes
 * the receiver and registers the handler of item updates, and destruction takes that handler off
 * again.
 */
#include "battle/rules/items/PlayerOperationHandlers.h"

namespace battle {

PlayerOperationHandlers::PlayerOperationHandlers(BattleSession& battleSession,
                                                 core::OperationProcessor& operationProcessor)
    : _operationProcessor(operationProcessor),
      _itemsOperationReceiver(operationProcessor, battleSession.ItemsOperationProcessor()),
      _itemUpdateRequestHandler(battleSession, operationProcessor),
      _autoShootToggleRequestHandler(battleSession, operationProcessor),
      _sprintSettingsRequestHandler(battleSession, operationProcessor) {
  _itemsOperationReceiver.Subscribe();
  _operationProcessor.RegisterOperationHandler(_itemUpdateRequestHandler);
}

PlayerOperationHandlers::~PlayerOperationHandlers() {
  // Members are destroyed only after this body, so the processor drops its handler while that
  // still exists.
  _operationProcessor.UnregisterOperationHandler(_itemUpdateRequestHandler);
}

}  // namespace battle
