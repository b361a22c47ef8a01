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

// Instances of a template, made as they are needed and kept for the next time: cells, tiles, rows. Described, its
// template is set in that of the screen:
//
//   "_tiles": {"_template": {"asset": "UI/Items/SlotTile"}}
class GrowOnlyBehaviourPool {
 public:
  ENGINE_RECORD(GrowOnlyBehaviourPool)
  GrowOnlyBehaviourPool() = default;
  explicit GrowOnlyBehaviourPool(engine::AssetRef<engine::Template> prototype) : _template(std::move(prototype)) {}

  // Others of a former template end with this.
  void SetTemplate(engine::AssetRef<engine::Template> prototype);
  // Gives new instances their services. Without it they get none.
  void SetContainer(engine::Scope& container) { _container = &container; }

  // The last child of the parent, active. Free ones come as they were left.
  template <class T>
  T& Instantiate(engine::SceneObject& parent) {
    return *Instantiate(parent).template FindBelow<T>();
  }
  // The same for parts that are known by their object only. New ones may need to be set up once.
  engine::SceneObject& Instantiate(engine::SceneObject& parent, bool* isNew = nullptr);
  // Makes the first ones ahead, below that object. They still count as new when they are needed.
  void WarmUp(engine::SceneObject& parent, int32_t count);
  // Deactivates it.
  void Destroy(engine::SceneObject& instance);

 private:
  engine::SceneObject& Create(engine::SceneObject& parent) const;

  engine::AssetRef<engine::Template> _template;
  engine::Scope* _container = nullptr;
  std::vector<engine::Ref<engine::SceneObject>> _objects;  // those that are free
  size_t _unusedCount = 0;                                 // the first of them, which nobody has had yet
};

}  // namespace ui
