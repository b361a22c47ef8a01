#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/assets/AssetService.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"

namespace engine {
class Scope;
}

namespace ui {

// Instances of a template, such as cells, tiles or rows. Instances are made when they are needed, and kept for the next
// time. A described field, whose template is set in the template of the screen:
//
//   "_tiles": {"_template": {"asset": "UI/Items/SlotTile"}}
class GrowOnlyBehaviourPool {
 public:
  ENGINE_RECORD(GrowOnlyBehaviourPool)
  GrowOnlyBehaviourPool() = default;
  explicit GrowOnlyBehaviourPool(engine::AssetRef<engine::Template> prototype) : _template(std::move(prototype)) {}

  // Destroys the instances of the previous template, if that was another one.
  void SetTemplate(engine::AssetRef<engine::Template> prototype);
  // Provides the services for new instances. Without this call, instances get no services.
  void SetContainer(engine::Scope& container) { _container = &container; }

  // Returns an active instance as the last child of the parent. Reused instances keep their former state.
  template <class T>
  T& Instantiate(engine::SceneObject& parent) {
    return *Instantiate(parent).template FindBelow<T>();
  }
  // Returns the instance's object, for templates without a main component. Sets `isNew` if the instance was never used.
  engine::SceneObject& Instantiate(engine::SceneObject& parent, bool* isNew = nullptr);
  // Makes `count` instances ahead, below that object. They count as new when they are first used.
  void WarmUp(engine::SceneObject& parent, int32_t count);
  // Deactivates the instance, and keeps it for the next time.
  void Destroy(engine::SceneObject& instance);

 private:
  engine::SceneObject& Create(engine::SceneObject& parent) const;

  engine::AssetRef<engine::Template> _template;
  engine::Scope* _container = nullptr;
  std::vector<engine::Ref<engine::SceneObject>> _objects;  // the free instances
  size_t _unusedCount = 0;                                 // the free instances that were never used; they come first
};

}  // namespace ui
