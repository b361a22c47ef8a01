#pragma once

#include <cstdint>

#include "battle/stage/scene/ObjectsPool.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"

namespace engine {
class Scope;
}

namespace ui {

// A part of a screen that is there only while the screen is open: described, it is set in the screen's template.
struct Widget {
  ENGINE_RECORD(Widget)
  engine::AssetRef<engine::Template> _template;
  engine::Ref<engine::SceneObject> _placement;  // it lies below this, in the same place
  engine::Ref<engine::SceneObject> Instance;

  // Null without an instance, too. An instance without the component is an error in the log.
  template <class T>
  T* TryGetComponent() const {
    if (!Instance) return nullptr;
    T* component = Instance.Get()->template Find<T>();
    if (!component) LogMissing(T::StaticType());
    return component;
  }

 private:
  static void LogMissing(const engine::TypeInfo& component);
};

// Makes the widgets of all screens of a place, and keeps them in its ObjectsPool for the next time. States of the
// client whose screens have widgets register both in their scope.
class WidgetPooledFactory final {
 public:
  // Templates without a PoolableObjectConfiguration get `preparedCount` instances.
  explicit WidgetPooledFactory(engine::Scope& container, uint32_t preparedCount = 1);

  void Warmup(const engine::Template& widget);
  // Null, and an error in the log, when there is none to be had.
  engine::SceneObject* Create(const engine::Template& widget, engine::SceneObject& placement);
  static void Deconstruct(engine::SceneObject& instance) { battle::ObjectsPool::DestroyObject(instance); }

 private:
  engine::Scope& _container;
  battle::ObjectsPool& _pool;
  const uint32_t _preparedCount;
};

// Gives all components of a screen what they need, also those that are inactive.
void InjectScreen(engine::Scope& scope, const engine::SceneObject& screen);

}  // namespace ui
