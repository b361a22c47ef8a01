#pragma once

#include "battle/rules/input/AutoShoot.h"
#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/items/ItemUpdates.h"
#include "items/operations/processing/ItemsOperationReceiver.h"

namespace battle {

// Receives the operations that players send both from raids and from the shelter, as long as it lives: operations on
// items, requests for items, and settings of characters.
class PlayerOperationHandlers {
 public:
  PlayerOperationHandlers(BattleSession& battleSession, core::OperationProcessor& operationProcessor);
  ~PlayerOperationHandlers();

 private:
  core::OperationProcessor& _operationProcessor;
  items::ItemsOperationReceiver _itemsOperationReceiver;
  ItemUpdateRequestHandler _itemUpdateRequestHandler;
  AutoShootToggleRequestHandler _autoShootToggleRequestHandler;
  SprintSettingsRequestHandler _sprintSettingsRequestHandler;
};

}  // namespace battle
