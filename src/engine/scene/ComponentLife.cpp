/*
 * Leads components through their callbacks and delays the freeing of what is destroyed. A change
 * of activity first marks the affected subtree and gathers its components, and only then runs
 * callbacks, so the first of them already sees the new state everywhere. Destruction disables the
 * target, ends it, detaches it and moves it to _graves, which Free empties when the last Callbacks
 * guard goes. The state flags are set before the callback they belong to, so that a nested call
 * from inside it finds the step already done.
 */
#include "engine/scene/ComponentLife.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/Task.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Scene");

}  // namespace

ComponentLife::~ComponentLife() {
  Free();
}

// Call it only inside a catch block, as Call does: it logs the current exception.
void ComponentLife::LogFailure(const Component& component, const char* callback) {
  kLog.Error(std::current_exception(), "{Class}.{Callback} failed on {Object}", component.GetType().Name(), callback,
             component.Object().Path());
}

bool ComponentLife::IsAlive(const Component& component) {
  return component._isCreated && !component._isDestroyed;
}

// --- Activation

void ComponentLife::MarkActive(SceneObject& object, bool active, std::vector<Component*>& changed) {
  object._isActive = active;
  for (const auto& component : object._components) changed.push_back(component.get());
  // A child that is switched off itself stays inactive under an active parent, so its whole
  // subtree is left out. Parents enter the list before their children, which gives OnCreate its
  // order.
  for (const auto& child : object._children)
    if (child->_isActiveSelf && child->_isActive != active) MarkActive(*child, active, changed);
}

void ComponentLife::Refresh(SceneObject& object) {
  const bool active = object._isActiveSelf && !object._isDying && (!object._parent || object._parent->_isActive);
  if (active == object._isActive) return;
  std::vector<Component*> changed;
  MarkActive(object, active, changed);
  if (active) {
    BringUp(changed);
  } else {
    TakeDown(changed);
  }
}

void ComponentLife::BringUpRoots(std::span<const std::unique_ptr<SceneObject>> roots) {
  std::vector<Component*> changed;
  for (const auto& root : roots)
    if (root->_isActiveSelf) MarkActive(*root, true, changed);
  BringUp(changed);
}

void ComponentLife::BringUp(std::span<Component* const> components) {
  const Callbacks running(*this);
  for (Component* component : components) {
    // An earlier OnCreate may have created, destroyed or deactivated this one. If its object is
    // inactive now, it stays uncreated until the next activation.
    if (component->_isCreated || component->_isDestroyed || !component->_object->_isActive) continue;
    component->_isCreated = true;
    if (!Call(*component, "OnCreate", [&] { component->OnCreate(); })) component->_isEnabled = false;
  }
  // A second loop, so that no OnEnable called from here comes before the OnCreate of a later
  // component in the list.
  for (Component* component : components) Refresh(*component);
}

void ComponentLife::TakeDown(std::span<Component* const> components) {
  const Callbacks running(*this);
  for (Component* component : components) {
    // An earlier callback may have activated the object again.
    if (component->_object->_isActive) continue;
    Disable(*component);
    // Also necessary for components that were already disabled, because routines depend only on
    // the object's activity.
    component->StopRoutines();
  }
}

void ComponentLife::Refresh(Component& component) {
  if (!IsAlive(component)) return;
  if (!component.IsActiveAndEnabled()) return Disable(component);
  if (component._isOn) return;
  const Callbacks running(*this);
  component._isOn = true;
  // Added before OnEnable runs, so the component precedes those that its own OnEnable enables.
  _steps.Add(component);
  Call(component, "OnEnable", [&] { component.OnEnable(); });
}

void ComponentLife::Disable(Component& component) {
  if (!component._isOn) return;
  const Callbacks running(*this);
  component._isOn = false;
  Call(component, "OnDisable", [&] { component.OnDisable(); });
}

// --- Destruction

void ComponentLife::End(Component& component) {
  const bool wasCreated = component._isCreated && !component._isDestroyed;
  // Set even if OnCreate never ran: BringUp then skips the component, and it gets no OnDestroy
  // either.
  component._isDestroyed = true;
  if (wasCreated) Call(component, "OnDestroy", [&] { component.OnDestroy(); });
}

void ComponentLife::End(SceneObject& object) {
  object._isDestroyed = true;
  // Callbacks may take components and living children out, so only ended ones are passed.
  for (size_t i = 0; i < object._components.size();) {
    Component& component = *object._components[i];
    if (component._isDestroyed) {
      ++i;
    } else {
      End(component);
    }
  }
  for (size_t i = 0; i < object._children.size();) {
    SceneObject& child = *object._children[i];
    if (child._isDestroyed) {
      ++i;
    } else {
      End(child);
    }
  }
}

void ComponentLife::Destroy(RefTarget& target) {
  const Callbacks running(*this);
  if (auto* object = dynamic_cast<SceneObject*>(&target)) {
    if (object->_isDying || object->_isDestroyed) return;
    if (object->IsPrototype()) return kLog.Error("{Object} is a prototype: its template ends it", object->Path());
    object->_isDying = true;
    Refresh(*object);
    End(*object);
    SceneObject* parent = object->_parent;
    Bury(object->Detach());
    SceneObject::TellChildrenChanged(parent);
  } else {
    auto& component = static_cast<Component&>(target);
    if (component._isDestroyed) return;
    if (&component == component._object->_transform)
      return kLog.Error("The transform of {Object} can't be destroyed alone", component._object->Path());
    Disable(component);
    End(component);
    Bury(component._object->Detach(component));
  }
}

void ComponentLife::DestroyAll(const std::vector<std::unique_ptr<SceneObject>>& roots) {
  // The loop ends only because Destroy takes the last root out of this same list. The guard spans
  // all roots, so none is freed before the last one has ended.
  const Callbacks running(*this);
  while (!roots.empty()) Destroy(*roots.back());
}

void ComponentLife::DestroyDoomed() {
  const Callbacks running(*this);
  // The index stays valid when the vector grows, and additions are handled in the same call. A
  // target that was queued twice is already marked the second time, and Destroy returns at once.
  for (size_t i = 0; i < _doomed.size(); ++i)  // callbacks may add more
    if (RefTarget* target = _doomed[i].Target()) Destroy(*target);
  _doomed.clear();
}

void ComponentLife::Bury(std::unique_ptr<RefTarget> target) {
  if (auto* object = dynamic_cast<SceneObject*>(target.get())) {
    object->Visit([](SceneObject& each) {
      for (const auto& component : each._components) component->EndTasks();
      return true;
    });
  } else {
    static_cast<Component&>(*target).EndTasks();
  }
  _graves.push_back(std::move(target));
}

void ComponentLife::Free() {
  // The steps hold plain pointers and read _isDestroyed through them, so they must drop the dead
  // components before the memory goes.
  _steps.Tidy();
  while (!_graves.empty()) std::exchange(_graves, {}).clear();  // destructors may release more
}

// --- The frame's steps

void ComponentLife::Start() {
  // The guard also protects the lists of the steps: without it, a Destroy in a callback could
  // reach Free, and Tidy would shorten a list during the walk.
  const Callbacks running(*this);
  _steps.Start();
}
void ComponentLife::Update() {
  const Callbacks running(*this);
  _steps.Update();
}
void ComponentLife::LateUpdate() {
  const Callbacks running(*this);
  _steps.LateUpdate();
}

}  // namespace engine
