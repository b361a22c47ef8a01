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

// Brings components up and down: calls what Component.h promises, in that order. Objects that are destroyed while
// callbacks run are kept in memory until the last of them has returned, so that lists of plain pointers stay good.
class ComponentLife {
 public:
  ComponentLife() = default;
  ComponentLife(const ComponentLife&) = delete;
  ComponentLife& operator=(const ComponentLife&) = delete;
  ~ComponentLife();

  // Called after each change that may begin or end activity: of an object's own flag or its parent, of a component's
  // flag.
  void Refresh(SceneObject& object);
  void Refresh(Component& component);
  // The roots of a new scene, as one tree.
  void BringUpRoots(std::span<const std::unique_ptr<SceneObject>> roots);
  // A new component of an active object.
  void Added(Component& component) { BringUp(std::array{&component}); }

  void Destroy(RefTarget& target);
  void DestroyAll(const std::vector<std::unique_ptr<SceneObject>>& roots);
  void DestroyLater(const RefTarget& target) { _doomed.emplace_back(&target); }

  // The frame's steps.
  void Start();
  void Update();
  void LateUpdate();
  void DestroyDoomed();

  // Calls f; an exception is logged with the component's class and object. False when there was one.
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
  // For callbacks to several components. The list may hold some that aren't created yet: these are left out.
  template <class F>
  void CallAll(std::span<Component* const> components, const char* callback, F f) {
    const Callbacks running(*this);
    for (Component* component : components)
      if (IsAlive(*component)) Call(*component, callback, [&] { f(*component); });
  }

 private:
  // While one of these lives, nothing is freed.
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
