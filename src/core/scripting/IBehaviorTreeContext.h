#pragma once

#include <typeinfo>

namespace engine {
class Random;
}

namespace core {

class AbstractNode;

// What surrounds a running behaviour tree. Lives longer than the tree.
class IBehaviorTreeContext {
 public:
  virtual ~IBehaviorTreeContext() = default;

  virtual float GetTickRate() const = 0;  // updates a second
  // Seconds of real time; whatever a node times, it times by this.
  virtual float GetTimeSinceStartup() const = 0;
  virtual engine::Random& GetRandomizer() = 0;
  // The service that was offered to nodes as exactly a T, null when there is none. Ask for design data as const.
  template <class T>
  T* GetInstance() const {
    return static_cast<T*>(FindInstance(typeid(T)));
  }
  // Called on each node before its OnInitialize: a node that is an engine::IInjectable gets its services here.
  virtual void InitializeDependencies(AbstractNode& node) = 0;

 protected:
  virtual void* FindInstance(const std::type_info& type) const = 0;
};

}  // namespace core
