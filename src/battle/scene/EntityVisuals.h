#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace engine {
class World;
}

namespace battle {

// Scene objects that show entities, each of which stands where its entity is and ends with it. Whoever has them updates
// them once a frame.
class EntityVisuals {
 public:
  struct Visual {
    engine::Entity Entity;
    engine::InstanceLoad Load;
    engine::Ref<engine::SceneObject> Object;  // null until it is loaded
  };

  EntityVisuals() = default;
  EntityVisuals(const EntityVisuals&) = delete;
  EntityVisuals& operator=(const EntityVisuals&) = delete;
  ~EntityVisuals() { Clear(); }

  // Called with each object when it is there; may be empty.
  std::function<void(engine::SceneObject&)> OnLoaded;

  // From the template at that address. An entity has one at most.
  void Show(engine::Entity entity, std::string_view address);
  void Hide(engine::Entity entity);
  void Clear();
  void Update(engine::World& world);

  const std::vector<Visual>& All() const { return _visuals; }

 private:
  std::vector<Visual> _visuals;
};

}  // namespace battle
