#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace engine {
class Animator;
class World;
}  // namespace engine

namespace battle {

// Puts into the hands of figures what their characters hold, and has their arms hold it as it needs to be held.
class HeldItemVisuals {
 public:
  HeldItemVisuals() = default;
  HeldItemVisuals(const HeldItemVisuals&) = delete;
  HeldItemVisuals& operator=(const HeldItemVisuals&) = delete;
  ~HeldItemVisuals();

  // Once a frame for each figure that is there.
  void Update(engine::World& world, engine::Entity character, engine::Animator& animator);
  // Forgets those whose characters are gone.
  void Clean(const engine::World& world);

 private:
  struct HeldItem {
    engine::Entity Character;
    core::UniqueId ItemId;
    bool IsReloading = false;
    engine::InstanceLoad Load;
    engine::Ref<engine::SceneObject> Object;  // null until it is loaded, and for what can't be seen
  };

  std::vector<HeldItem> _items;
};

}  // namespace battle
