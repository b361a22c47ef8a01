#pragma once

#include "battle/rules/input/SprintSettings.h"
#include "battle/rules/items/ItemUpdates.h"
#include "battle/rules/weapons/AutoShoot.h"
#include "items/operations/processing/ItemsOperationReceiver.h"

namespace battle {

// Takes, as long as it lives, what players send from raids and the shelter alike: operations on items, questions about
// them, and settings of their characters.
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
