#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class Component;

// Calls OnStart, OnUpdate and OnLateUpdate, in the order in which components were first enabled. A component costs
// nothing per frame when its class takes part in no step.
class ComponentSteps {
 public:
  // Called for each component that gets enabled.
  void Add(Component& component);
  // Drops the components that are destroyed; not while steps run.
  void Tidy();

  void Start();
  void Update();
  void LateUpdate();

 private:
  using List = std::vector<Component*>;

  template <class F>
  void Run(List& list, const char* callback, F call);

  List _toStart;
  List _updates;
  List _lateUpdates;
  uint32_t _pass = 1;
};

}  // namespace engine
