#pragma once

#include <cstdint>
#include <forward_list>
#include <span>
#include <vector>

#include "engine/scene/ComponentMemory.h"
#include "engine/scene/Ref.h"
#include "engine/tasks/TaskOwner.h"
#include "engine/types/TypeInfo.h"

namespace engine {

class AnyTask;
class ConvertContext;
class SceneObject;
class Transform;
struct ComponentClass;

// Marks for component classes. A class adds them in its Describe function:
//
//   t.Base<Component>().Mark(Steps::kUpdate).Mark(Requires::kSiblings, {&Animator::StaticType()});
struct Steps {
  static constexpr std::string_view kUpdate = "Update";          // OnUpdate is called
  static constexpr std::string_view kLateUpdate = "LateUpdate";  // OnLateUpdate is called
};
struct Requires {
  static constexpr std::string_view kSiblings = "RequiresSiblings";  // components that its object must have, too
  static constexpr std::string_view kOnePerObject = "OnePerObject";
};

// A part of a scene object: its look, its sound or its behaviour. The described fields come from templates and are
// copied with the object; other fields start with their constructor's values.
//
// The callbacks of a component, in order: OnFieldsSet - OnCreate - OnEnable - OnStart - steps - OnDisable - OnDestroy.
// Every callback may disable, deactivate, create or destroy anything, even its own component. An exception is logged
// and only ends that callback. Coroutines that are members end with the component.
class Component : public RefTarget, public TaskOwner {
 public:
  ENGINE_TYPE(Component)
  Component();
  ~Component() override;
  static void* operator new(size_t size) { return ComponentMemory::Take(size); }
  static void operator delete(void* memory, size_t size) { ComponentMemory::Give(memory, size); }

  SceneObject& Object() const { return *_object; }
  SceneObject* Parent() const;  // the parent of the component's object
  Transform& GetTransform() const;

  // Another component of the same object, by class or interface; null when there is none. SceneObject searches further.
  template <class T>
  T* Find() const {
    return static_cast<T*>(FindSibling(T::StaticType()));
  }

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool enabled);
  // Whether the component is enabled, and its object is active in the hierarchy.
  bool IsActiveAndEnabled() const;
  // Stops or resumes only OnUpdate and OnLateUpdate, without calling other callbacks.
  bool IsTicking() const { return _isTicking; }
  void SetTicking(bool ticking) { _isTicking = ticking; }

  // Makes a running coroutine also end when the object is deactivated (not when only the component is disabled). On an
  // inactive object it ends at once. Returns the task: task.Stop() ends it.
  template <class Task>
  Task StartRoutine(Task task) {
    KeepRoutine(task);
    return task;
  }
  void StopRoutines();

  // --- Callbacks

  // Called when all fields of the tree are set and all references resolved, on every component, even in prototypes and
  // inactive objects. For values derived from fields, such as parsed ids. An exception destroys the object.
  virtual void OnFieldsSet() {}
  // Called once, when the object is active in the hierarchy for the first time, even if the component is disabled.
  // Parents come first. A component that throws an exception stays disabled.
  virtual void OnCreate() {}
  // Called when the component becomes enabled and active in the hierarchy, and when that ends. All components of a new
  // tree are created before the first is enabled.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Called once, before the first step.
  virtual void OnStart() {}
  // Called in every frame while the component is enabled, ticking and active, if the class is marked for that step. In
  // OnLateUpdate, the bones are posed and the camera is at its final position.
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  // Called once, only after OnCreate. The component is already disabled then.
  virtual void OnDestroy() {}
  // Called when the process is about to end; IsQuitting() is true from here on.
  virtual void OnQuit() {}

  virtual void OnRectChanged() {}      // the size of the object's rectangle has changed
  virtual void OnParentChanged() {}    // the object, or one above, has another parent
  virtual void OnChildrenChanged() {}  // children were added, removed or reordered
  virtual void OnAnimated() {}         // an animation clip has changed the component's fields
  virtual void OnIkPass(int layer) { static_cast<void>(layer); }
  // Called when the frame's root motion should be applied. Return false to let the animator move the object.
  virtual bool OnRootMotion() { return false; }

  // Adds this component's part of the simulation to the object's entity.
  virtual void Convert(ConvertContext& context) { static_cast<void>(context); }

 private:
  friend class ComponentLife;
  friend class ComponentSteps;
  friend class SceneObject;
  friend class TreeCopy;

  void KeepRoutine(const AnyTask& task);
  void* FindSibling(const TypeInfo& type) const;

  SceneObject* _object = nullptr;
  const ComponentClass* _class = nullptr;
  uint32_t _wokenIn = 0;  // the pass of the steps in which the component was last enabled
  bool _isEnabled = true;
  bool _isTicking = true;
  bool _isCreated = false;
  bool _isOn = false;  // true between OnEnable and OnDisable
  bool _isStarted = false;
  bool _isDestroyed = false;  // OnDestroy was called, or wasn't necessary
  bool _isListed = false;     // ComponentSteps has the component
  std::forward_list<AnyTask> _routines;
};

}  // namespace engine
