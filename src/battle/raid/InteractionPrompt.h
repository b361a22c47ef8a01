#pragma once

#include <cstdint>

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

// Tells the player what can be done with what is before the character, and does it when it is chosen: on the screen, or
// with a key. Who is busy with a thing is offered to let it be.
class InteractionPrompt {
 public:
  // Ends before them.
  struct Services {
    engine::World& World;
    const battle::BattleSession& BattleSession;
    battle::InputManager& InputManager;
    InGameUiController& Screen;
  };
  explicit InteractionPrompt(const Services& services);

  // Once a frame.
  void Update();

 private:
  // Null when there is nothing.
  items::ItemOperationPtr FindItemToTake(engine::Entity object) const;
  items::ItemOperationPtr FindWayToTake(const items::Item& item) const;

  const Services _services;
  engine::EntityQuery _characters;
  engine::Subscription _clicks;
  bool _isClicked = false;
};

}  // namespace battle
