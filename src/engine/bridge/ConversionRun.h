#pragma once

#include <unordered_map>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;
class World;

// Objects that are converted together, so that their components can name each other's entities: first add them all,
// which makes the entities, then have the components converted.
class ConversionRun {
 public:
  explicit ConversionRun(World& world) : _world(world) {}

  // The object's entity. One that was added before is left as it is.
  Entity AddTree(SceneObject& root);
  Entity AddAlone(SceneObject& object, Entity parent = {});
  void ConvertComponents() const;

  Entity EntityOf(const SceneObject* object) const;

 private:
  struct Part {
    Ref<SceneObject> object;
    Entity entity;
  };

  void AddBelow(SceneObject& object, Entity entity, Entity root);
  void Convert(SceneObject& object, Entity entity) const;

  World& _world;
  std::vector<Part> _parts;
  std::unordered_map<int32_t, Entity> _entities;  // by SceneObject::InstanceId
};

}  // namespace engine
