#pragma once

#include <unordered_map>
#include <vector>

#include "engine/entity/Entity.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;
class World;

// Converts several objects together, so that their components can refer to each other's entities: first add all
// objects, which makes the entities, then call ConvertComponents.
class ConversionRun {
 public:
  explicit ConversionRun(World& world) : _world(world) {}

  // Returns the object's entity. An object that was added before stays unchanged.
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
