#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

namespace engine {
class SceneObject;
class World;
}  // namespace engine
namespace items {
class Item;
}

namespace battle {

// What a character works with, else what it has in its hands. Null for nothing.
const items::Item* FindHeldItem(engine::World& world, engine::Entity character);
// Puts a model into a figure's right hand. False when it has none.
bool PutInHand(engine::SceneObject& model, const engine::SceneObject& figure);

// Puts into the hands of figures what their characters hold.
class HeldItemVisuals {
 public:
  // Once a frame for each figure that is there.
  void Update(engine::World& world, engine::Entity character, const engine::SceneObject& figure);
  // Null when the character doesn't hold it, or its model isn't there yet.
  engine::SceneObject* Find(const engine::World& world, engine::Entity character, const core::UniqueId& itemId) const;
  // Forgets those whose characters are gone.
  void Clean(engine::World& world);

 private:
  struct HeldItem {
    engine::Entity Character;
    core::UniqueId ItemId;
    engine::Entity Visual;  // its companion is in the hand; null for what can't be seen
    bool IsInHand = false;
  };

  std::vector<HeldItem> _items;
};

}  // namespace battle
