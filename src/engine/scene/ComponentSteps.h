#pragma once

#include <cstdint>
#include <vector>

namespace engine {

class Component;

// Calls OnStart, OnUpdate and OnLateUpdate, in the order in which components were first enabled. Components of classes
// without such steps cost no time.
class ComponentSteps {
 public:
  // Call it for each component that becomes enabled.
  void Add(Component& component);
  // Removes destroyed components. Don't call it during the steps.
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
