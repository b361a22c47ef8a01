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

// Marks by which a component class tells in its Describe function what it takes part in:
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

// A part of a scene object: what it looks like, sounds like, does. The described fields come from templates and are
// copied with the object; everything else starts as constructed.
//
// The life of a component: OnFieldsSet - OnCreate - OnEnable - OnStart - steps - OnDisable - OnDestroy. Every callback
// may disable, deactivate, create or destroy anything, this very component included. One that throws is logged and
// costs only itself. Coroutines that are members end with the component.
class Component : public RefTarget, public TaskOwner {
 public:
  ENGINE_TYPE(Component)
  Component();
  ~Component() override;
  static void* operator new(size_t size) { return ComponentMemory::Take(size); }
  static void operator delete(void* memory, size_t size) { ComponentMemory::Give(memory, size); }

  SceneObject& Object() const { return *_object; }
  SceneObject* Parent() const;  // of its object
  Transform& GetTransform() const;

  // On the same object, by class or interface; null when there is none. SceneObject searches further.
  template <class T>
  T* Find() const {
    return static_cast<T*>(FindSibling(T::StaticType()));
  }

  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool enabled);
  // Enabled on an object that is active in the hierarchy.
  bool IsActiveAndEnabled() const;
  // Stops or resumes only the frame and late steps, and raises nothing.
  bool IsTicking() const { return _isTicking; }
  void SetTicking(bool ticking) { _isTicking = ticking; }

  // Takes over a running coroutine that also has to end when the object is deactivated (not when only the component is
  // disabled). On an inactive object it ends at once. Gives the task back: task.Stop() ends it.
  template <class Task>
  Task StartRoutine(Task task) {
    KeepRoutine(task);
    return task;
  }
  void StopRoutines();

  // --- Callbacks

  // All fields of the tree are set and its references resolved. Called on every component, in prototypes and inactive
  // objects, too: for what is derived from fields, such as parsed ids. An exception costs the object.
  virtual void OnFieldsSet() {}
  // Once, when its object is active in the hierarchy for the first time, even if the component is disabled. Parents
  // first. A component that throws here stays disabled.
  virtual void OnCreate() {}
  // Enabled, and active in the hierarchy: both begin or one ends. All components of a new tree are created before the
  // first is enabled.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Once, before its first step.
  virtual void OnStart() {}
  // Every frame while enabled, ticking and active, for classes with the mark of Steps. Late steps see posed bones and
  // the final camera.
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  // Once, only after OnCreate, and always disabled by then.
  virtual void OnDestroy() {}
  // The process is about to end; from here on IsQuitting() is true.
  virtual void OnQuit() {}

  virtual void OnRectChanged() {}      // the size of the object's rectangle
  virtual void OnParentChanged() {}    // the object's, or one above
  virtual void OnChildrenChanged() {}  // added, removed or in another order
  virtual void OnAnimated() {}         // a clip wrote to its fields
  virtual void OnIkPass(int layer) { static_cast<void>(layer); }
  // The frame's root motion is to be applied. Answer false to have the animator move the object.
  virtual bool OnRootMotion() { return false; }

  // Adds to an entity what this component is in the simulation.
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
  uint32_t _wokenIn = 0;  // the pass of the steps in which it was enabled last
  bool _isEnabled = true;
  bool _isTicking = true;
  bool _isCreated = false;
  bool _isOn = false;  // between OnEnable and OnDisable
  bool _isStarted = false;
  bool _isDestroyed = false;  // OnDestroy was called, or would have been
  bool _isListed = false;     // by ComponentSteps
  std::forward_list<AnyTask> _routines;
};

}  // namespace engine
