/*
 * A component that logs its own callbacks to one list for all probes, so that a test can check
 * their order across objects. Take returns the list and empties it.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

// Records the callbacks that it gets, as "create A" for the object A.
class Probe : public Component {
 public:
  ENGINE_TYPE(Probe)

  static std::vector<std::string> Take() { return std::exchange(calls, {}); }

  void OnCreate() override { Tell("create"); }
  void OnEnable() override { Tell("enable"); }
  void OnStart() override { Tell("start"); }
  void OnUpdate() override { Tell("update"); }
  void OnLateUpdate() override { Tell("late"); }
  void OnDisable() override { Tell("disable"); }
  void OnDestroy() override { Tell("destroy"); }
  void OnParentChanged() override { Tell("parent"); }
  void OnChildrenChanged() override { Tell("children"); }

  // Runs after the callback is recorded, so the entry is kept even if this throws, destroys
  // objects or adds others.
  std::function<void(const std::string& callback)> onCall;

 private:
  void Tell(const std::string& callback) {
    calls.push_back(callback + ' ' + Object().Name());
    if (onCall) onCall(callback);
  }

  static inline std::vector<std::string> calls;
};

}  // namespace engine
