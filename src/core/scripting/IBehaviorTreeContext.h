#pragma once

#include <typeinfo>

namespace engine {
class Random;
}

namespace core {

class AbstractNode;

// Connects a running behaviour tree with its surroundings. Has to outlive the tree.
class IBehaviorTreeContext {
 public:
  virtual ~IBehaviorTreeContext() = default;

  virtual float GetTickRate() const = 0;  // updates per second
  // Seconds in real time. Nodes use this clock for all durations.
  virtual float GetTimeSinceStartup() const = 0;
  virtual engine::Random& GetRandomizer() = 0;
  // The service that was registered for nodes as exactly T; null when there is none. Use a const T for design data.
  template <class T>
  T* GetInstance() const {
    return static_cast<T*>(FindInstance(typeid(T)));
  }
  // Called for each node before OnInitialize: injects services into nodes that are an engine::IInjectable.
  virtual void InitializeDependencies(AbstractNode& node) = 0;

 protected:
  virtual void* FindInstance(const std::type_info& type) const = 0;
};

}  // namespace core
