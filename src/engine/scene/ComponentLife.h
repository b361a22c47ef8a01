#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "engine/scene/ComponentSteps.h"
#include "engine/scene/Ref.h"

namespace engine {

class Component;
class SceneObject;

// Calls the callbacks of components in the order that Component.h describes. Objects that are destroyed during a
// callback stay in memory until all callbacks have returned, so that pointers to them stay valid.
class ComponentLife {
 public:
  ComponentLife() = default;
  ComponentLife(const ComponentLife&) = delete;
  ComponentLife& operator=(const ComponentLife&) = delete;
  ~ComponentLife();

  // Called after each change that may affect the activity: of an object's active flag or its parent, or of a
  // component's enabled flag.
  void Refresh(SceneObject& object);
  void Refresh(Component& component);
  // Activates the roots of a new scene as a single tree.
  void BringUpRoots(std::span<const std::unique_ptr<SceneObject>> roots);
  // Call it for a new component of an active object.
  void Added(Component& component) { BringUp(std::array{&component}); }

  void Destroy(RefTarget& target);
  void DestroyAll(const std::vector<std::unique_ptr<SceneObject>>& roots);
  void DestroyLater(const RefTarget& target) { _doomed.emplace_back(&target); }

  // The steps of a frame.
  void Start();
  void Update();
  void LateUpdate();
  void DestroyDoomed();

  // Calls f. An exception is logged with the component's class and object; then returns false.
  template <class F>
  static bool Call(const Component& component, const char* callback, F f) {
    try {
      f();
      return true;
    } catch (...) {
      LogFailure(component, callback);
      return false;
    }
  }
  // Calls f for several components. Skips components that aren't created yet.
  template <class F>
  void CallAll(std::span<Component* const> components, const char* callback, F f) {
    const Callbacks running(*this);
    for (Component* component : components)
      if (IsAlive(*component)) Call(*component, callback, [&] { f(*component); });
  }

 private:
  // While such an object exists, no destroyed object is freed.
  class Callbacks {
   public:
    explicit Callbacks(ComponentLife& life) : _life(life) { ++_life._running; }
    Callbacks(const Callbacks&) = delete;
    Callbacks& operator=(const Callbacks&) = delete;
    ~Callbacks() {
      if (--_life._running == 0 && !_life._graves.empty()) _life.Free();
    }

   private:
    ComponentLife& _life;
  };

  static void LogFailure(const Component& component, const char* callback);
  static bool IsAlive(const Component& component);
  static void MarkActive(SceneObject& object, bool active, std::vector<Component*>& changed);
  void BringUp(std::span<Component* const> components);
  void TakeDown(std::span<Component* const> components);
  void Disable(Component& component);
  void End(Component& component);
  void End(SceneObject& object);
  void Bury(std::unique_ptr<RefTarget> target);
  void Free();

  ComponentSteps _steps;
  std::vector<AnyRef> _doomed;
  std::vector<std::unique_ptr<RefTarget>> _graves;
  int _running = 0;
};

}  // namespace engine
