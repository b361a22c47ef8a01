/*
 * Passes questions about a component's surroundings on to its object, which must be set by then,
 * and keeps the enabled flag and the routines that end with the object's activity.
 */
#include "engine/scene/Component.h"

#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneHost.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Component::Describe(TypeBuilder<Component>& t) {
  t.Nothing();
}

Component::Component() = default;
Component::~Component() = default;

SceneObject* Component::Parent() const {
  return _object->Parent();
}

Transform& Component::GetTransform() const {
  return _object->GetTransform();
}

void* Component::FindSibling(const TypeInfo& type) const {
  return _object->FindPart(type);
}

bool Component::IsActiveAndEnabled() const {
  return _isEnabled && _object->IsActiveInHierarchy();
}

void Component::SetEnabled(bool enabled) {
  if (enabled == _isEnabled) return;
  _isEnabled = enabled;
  // Before OnCreate only the flag changes; ComponentLife::BringUp reads it once the component is
  // created.
  if (_isCreated) SceneHost::Current().Life().Refresh(*this);
}

void Component::KeepRoutine(const AnyTask& task) {
  if (!_object->IsActiveInHierarchy()) return task.Stop();
  _routines.remove_if([](const AnyTask& routine) { return routine.IsFinished(); });
  if (!task.IsFinished()) _routines.push_front(task);
}

void Component::StopRoutines() {
  // The list is emptied first, so a routine that starts another while it stops doesn't change the
  // list being walked.
  for (const AnyTask& routine : std::exchange(_routines, {})) routine.Stop();
}

}  // namespace engine
