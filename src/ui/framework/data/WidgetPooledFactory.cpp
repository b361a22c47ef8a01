/*
 * Gets widget instances from the pool of the scope and fits them into their place on a screen.
 * Create prepares the pool for the template through Warmup, spawns an instance below the placement
 * and stretches it over its parent. Warmup gives the pool the function that makes instances, so
 * services are injected while an instance is made and not in Create.
 */
#include "ui/framework/data/WidgetPooledFactory.h"

#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("WidgetPooledFactory");

void Widget::Describe(engine::TypeBuilder<Widget>& t) {
  t.Field("_template", &Widget::_template);
  t.Field("_placement", &Widget::_placement);
}

void Widget::LogMissing(const engine::TypeInfo& component) {
  kLog.Error("Can't create widget with component (Component={Component})", component.Name());
}

WidgetPooledFactory::WidgetPooledFactory(engine::Scope& container, uint32_t preparedCount)
    : _container(container), _pool(container.Get<battle::ObjectsPool>()), _preparedCount(preparedCount) {}

void WidgetPooledFactory::Warmup(const engine::Template& widget) {
  _pool.PrepareWithCountFallback(
      widget.Root(),
      [this](const engine::SceneObject& prototype, engine::SceneObject& parent) {
        engine::SceneObject* instance = engine::Instantiate(prototype, &parent);
        // Has to happen here: Create doesn't inject, so an instance that skips this step would be
        // spawned without its services.
        if (instance) InjectScreen(_container, *instance);
        return instance;
      },
      _preparedCount);
}

engine::SceneObject* WidgetPooledFactory::Create(const engine::Template& widget, engine::SceneObject& placement) {
  Warmup(widget);
  // A null from the pool is passed on to the caller after the error is logged, and the resizing is
  // skipped.
  engine::SceneObject* instance = _pool.Spawn(widget.Root(), placement);
  if (!instance) kLog.Error("The pool has no free instances of {Template}", widget.Root().Name());
  // The pool lies outside of the user interface, where a widget's rectangle loses its size and place.
  if (auto* rect = instance ? engine::RectTransform::Of(*instance) : nullptr) rect->FillParent();
  return instance;
}

void InjectScreen(engine::Scope& scope, const engine::SceneObject& screen) {
  for (engine::IInjectable* part : screen.FindAllBelow<engine::IInjectable>()) scope.Inject(*part);
}

}  // namespace ui
