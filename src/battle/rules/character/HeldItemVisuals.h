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

// The item that the character works with, else the item in its hands. Null when its hands are empty.
const items::Item* FindHeldItem(engine::World& world, engine::Entity character);
// Puts a model into a figure's right hand. False when the figure has no right hand.
bool PutInHand(engine::SceneObject& model, const engine::SceneObject& figure);

// Shows items in the hands of figures, as their characters hold them.
class HeldItemVisuals {
 public:
  // Call it once a frame for each character with a figure.
  void Update(engine::World& world, engine::Entity character, const engine::SceneObject& figure);
  // The model of a held item. Null when the character doesn't hold the item, or the model isn't loaded yet.
  engine::SceneObject* Find(const engine::World& world, engine::Entity character, const core::UniqueId& itemId) const;
  // Removes the models of characters that are gone.
  void Clean(engine::World& world);

 private:
  struct HeldItem {
    engine::Entity Character;
    core::UniqueId ItemId;
    engine::Entity Visual;  // its companion is the model in the hand; null for an item without a model
    bool IsInHand = false;
  };

  std::vector<HeldItem> _items;
};

}  // namespace battle
