/*
 * Keeps the lists of components to start and to step, and walks them. Disabled components stay
 * listed and are skipped, so they keep their place when they are enabled again.
 */
#include "engine/scene/ComponentSteps.h"

#include "engine/scene/ComponentClass.h"
#include "engine/scene/ComponentLife.h"

namespace engine {

void ComponentSteps::Add(Component& component) {
  component._wokenIn = _pass;
  if (!component._isStarted) _toStart.push_back(&component);
  if (component._isListed) return;
  component._isListed = true;
  if (component._class->updates) _updates.push_back(&component);
  if (component._class->updatesLate) _lateUpdates.push_back(&component);
}

void ComponentSteps::Tidy() {
  for (List* list : {&_toStart, &_updates, &_lateUpdates})
    std::erase_if(*list, [](const Component* component) { return component->_isDestroyed; });
}

// Callbacks may enable more components: the lists only grow while they are walked.
void ComponentSteps::Start() {
  // Components that are enabled during the walk wait for the next call. An entry that is off now
  // is dropped, as Add queues it again; one queued twice is caught by _isStarted.
  const size_t count = _toStart.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *_toStart[i];
    if (!component._isOn || component._isStarted) continue;
    component._isStarted = true;
    ComponentLife::Call(component, "OnStart", [&] { component.OnStart(); });
  }
  _toStart.erase(_toStart.begin(), _toStart.begin() + static_cast<ptrdiff_t>(count));
}

template <class F>
void ComponentSteps::Run(List& list, const char* callback, F call) {
  // If _pass was 1, this walk is pass 2. A component that a callback switches off and on again
  // gets _wokenIn 2 and is skipped until the next walk; one enabled earlier has 1 and is called.
  ++_pass;
  const size_t count = list.size();
  for (size_t i = 0; i < count; ++i) {
    Component& component = *list[i];
    if (component._isOn && component._isTicking && component._isStarted && component._wokenIn != _pass)
      ComponentLife::Call(component, callback, [&] { call(component); });
  }
  ++_pass;
}

void ComponentSteps::Update() {
  Run(_updates, "OnUpdate", [](Component& component) { component.OnUpdate(); });
}

void ComponentSteps::LateUpdate() {
  Run(_lateUpdates, "OnLateUpdate", [](Component& component) { component.OnLateUpdate(); });
}

}  // namespace engine
