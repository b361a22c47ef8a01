#pragma once

#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "engine/entity/Worlds.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace items {
class Item;
}

namespace battle {

class BattleSession;
class InGameUiController;
class InputManager;

// Shows the player the actions for the object in front of the character, and does the one that the player chooses, on
// the screen or with a key. While the character is busy with an object, the player can end that.
class InteractionPrompt {
 public:
  // Has to be destroyed before its services.
  struct Services {
    engine::World& World;
    const battle::BattleSession& BattleSession;
    battle::InputManager& InputManager;
    InGameUiController& Screen;
  };
  explicit InteractionPrompt(const Services& services);

  // Call it once a frame.
  void Update();

 private:
  // Both return null when the player can't take an item.
  items::ItemOperationPtr FindItemToTake(engine::Entity object) const;
  items::ItemOperationPtr FindWayToTake(const items::Item& item) const;

  const Services _services;
  engine::EntityQuery _characters;
  engine::Subscription _clicks;
  bool _isClicked = false;
};

}  // namespace battle
