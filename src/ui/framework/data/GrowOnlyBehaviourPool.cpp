/*
 * Hands out template instances from a stack of free ones, and creates an instance only when the
 * stack has none left alive. Returned instances are deactivated and pushed on top, so the latest
 * is reused first.
 */
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

#include "core/utils/CheckUtils.h"
#include "engine/types/TypeBuilder.h"
#include "ui/framework/data/WidgetPooledFactory.h"

namespace ui {

void GrowOnlyBehaviourPool::Describe(engine::TypeBuilder<GrowOnlyBehaviourPool>& t) {
  t.Field("_template", &GrowOnlyBehaviourPool::_template);
}

void GrowOnlyBehaviourPool::SetTemplate(engine::AssetRef<engine::Template> prototype) {
  if (prototype == _template) return;
  for (const auto& object : _objects) engine::Destroy(object.Get());
  _objects.clear();
  _unusedCount = 0;
  _template = std::move(prototype);
}

engine::SceneObject& GrowOnlyBehaviourPool::Instantiate(engine::SceneObject& parent, bool* isNew) {
  if (isNew) *isNew = false;
  while (!_objects.empty()) {
    engine::SceneObject* object = _objects.back().Get();
    _objects.pop_back();
    // After the pop, the size is the index of the popped entry. With 3 unused entries below 1
    // used, the first pop gives 3 < 3, so used; the next gives 2 < 3, so new.
    const bool isUnused = _objects.size() < _unusedCount;
    // Counted before the null check, since destroyed entries leave the list too.
    if (isUnused) --_unusedCount;
    if (!object) continue;  // the object was destroyed with a former parent
    if (isNew) *isNew = isUnused;
    object->SetParent(&parent, false);
    object->SetLastSibling();
    object->SetActive(true);
    return *object;
  }
  if (isNew) *isNew = true;
  engine::SceneObject& object = Create(parent);
  object.SetActive(true);
  return object;
}

engine::SceneObject& GrowOnlyBehaviourPool::Create(engine::SceneObject& parent) const {
  // Throws before the template is dereferenced below, naming the parent to help find the faulty
  // screen.
  core::CheckUtils::ReferenceExistOrThrow(_template, "_template", parent.Name());
  engine::SceneObject& object = *engine::Instantiate(*_template, &parent);
  if (_container) InjectScreen(*_container, object);
  return object;
}

void GrowOnlyBehaviourPool::WarmUp(engine::SceneObject& parent, int32_t count) {
  for (; count > 0; --count) {
    Destroy(Create(parent));
    ++_unusedCount;
  }
}

void GrowOnlyBehaviourPool::Destroy(engine::SceneObject& instance) {
  instance.SetActive(false);
  _objects.emplace_back(&instance);
}

}  // namespace ui
