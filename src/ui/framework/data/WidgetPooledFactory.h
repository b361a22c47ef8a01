#pragma once

#include <cstdint>

#include "battle/stage/scene/ObjectsPool.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/Template.h"

namespace engine {
class Scope;
}

namespace ui {

// A part of a screen that only exists while the screen is open. A described field, which the screen's template sets.
struct Widget {
  ENGINE_RECORD(Widget)
  engine::AssetRef<engine::Template> _template;
  engine::Ref<engine::SceneObject> _placement;  // the instance lies below this object, in the same place
  engine::Ref<engine::SceneObject> Instance;

  // Returns null if there is no instance. Logs an error if the instance lacks the component.
  template <class T>
  T* TryGetComponent() const {
    if (!Instance) return nullptr;
    T* component = Instance->template Find<T>();
    if (!component) LogMissing(T::StaticType());
    return component;
  }

 private:
  static void LogMissing(const engine::TypeInfo& component);
};

// Creates the widgets for all screens of a place, and keeps them in the place's ObjectsPool for the next time. States
// of the client whose screens have widgets register the factory and the pool in their scope.
class WidgetPooledFactory final {
 public:
  // Templates without a PoolableObjectConfiguration get `preparedCount` instances.
  explicit WidgetPooledFactory(engine::Scope& container, uint32_t preparedCount = 1);

  void Warmup(const engine::Template& widget);
  // Returns null, and logs an error, if the pool has no instance.
  engine::SceneObject* Create(const engine::Template& widget, engine::SceneObject& placement);
  static void Deconstruct(engine::SceneObject& instance) { battle::ObjectsPool::DestroyObject(instance); }

 private:
  engine::Scope& _container;
  battle::ObjectsPool& _pool;
  const uint32_t _preparedCount;
};

// Gives all components of a screen their services, also the inactive components.
void InjectScreen(engine::Scope& scope, const engine::SceneObject& screen);

}  // namespace ui
