/*
 * Keeps deactivated scene objects as a stack, which is used up before the template is copied
 * again.
 */
#include "ui/framework/GrowOnlyBehaviourPool.h"

#include "core/utils/CheckUtils.h"
#include "engine/types/TypeBuilder.h"
#include "ui/controllers/WidgetPooledFactory.h"

namespace ui {

void GrowOnlyBehaviourPool::Describe(engine::TypeBuilder<GrowOnlyBehaviourPool>& t) {
  t.Field("_template", &GrowOnlyBehaviourPool::_template);
}

void GrowOnlyBehaviourPool::SetTemplate(engine::AssetRef<engine::Template> prototype) {
  if (prototype == _template) return;
  // These are the free instances only. Those in use have to come back through Destroy before the
  // template changes, or they would later be handed out as copies of the new one.
  for (const auto& object : _objects) engine::Destroy(object.Get());
  _objects.clear();
  _template = std::move(prototype);
}

engine::SceneObject& GrowOnlyBehaviourPool::Instantiate(engine::SceneObject& parent, bool* isNew) {
  if (isNew) *isNew = false;
  while (!_objects.empty()) {
    engine::SceneObject* object = _objects.back().Get();
    _objects.pop_back();
    if (!object) continue;  // went with a former parent
    object->SetParent(&parent, false);
    object->SetLastSibling();
    object->SetActive(true);
    return *object;
  }
  if (isNew) *isNew = true;
  core::CheckUtils::ReferenceExistOrThrow(_template, "_template", parent.Name());
  engine::SceneObject* object = engine::Instantiate(*_template, &parent);
  // Services go in before the activation, so that a template stored inactive has them when it
  // becomes active.
  if (_container) InjectScreen(*_container, *object);
  object->SetActive(true);
  return *object;
}

// The object stays below its parent and can end with it, which is why Instantiate skips dead
// references. Hand it back once for each use: a second entry would give one object to two users.
void GrowOnlyBehaviourPool::Destroy(engine::SceneObject& instance) {
  instance.SetActive(false);
  _objects.emplace_back(&instance);
}

}  // namespace ui
