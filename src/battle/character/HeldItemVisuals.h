#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

namespace engine {
class Animator;
class SceneObject;
class World;
}  // namespace engine
namespace items {
class Item;
}

namespace battle {

// Has a figure's arms hold that item (may be null), aimed down by that many degrees.
void SetArms(engine::Animator& animator, const items::Item* item, float pitch);
// Puts a model into a figure's right hand. False when it has none.
bool PutInHand(engine::SceneObject& model, const engine::SceneObject& figure);

// Puts into the hands of figures what their characters hold, and has their arms hold it as it needs to be held.
class HeldItemVisuals {
 public:
  // Once a frame for each figure that is there.
  void Update(engine::World& world, engine::Entity character, engine::Animator& animator);
  // Null when the character doesn't hold it, or its model isn't there yet.
  engine::SceneObject* Find(const engine::World& world, engine::Entity character, const core::UniqueId& itemId) const;
  // Forgets those whose characters are gone.
  void Clean(engine::World& world);

 private:
  struct HeldItem {
    engine::Entity Character;
    core::UniqueId ItemId;
    bool IsReloading = false;
    engine::Entity Visual;  // its companion is in the hand; null for what can't be seen
    bool IsInHand = false;
  };

  std::vector<HeldItem> _items;
};

}  // namespace battle
