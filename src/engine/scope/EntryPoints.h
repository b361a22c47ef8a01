#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {

// What a scope calls on its entry points, each as far as the service implements it. Order and times: ScopeBuilder.h.

class IInitializable {
 public:
  virtual ~IInitializable() = default;
  virtual void Initialize() = 0;  // all entry points are constructed
};

class IStartable {
 public:
  virtual ~IStartable() = default;
  virtual void Start() = 0;  // all entry points are initialized
};

class ITickable {
 public:
  virtual ~ITickable() = default;
  virtual void Tick() = 0;  // once a frame, before the entity worlds
};

class ILateTickable {
 public:
  virtual ~ILateTickable() = default;
  virtual void LateTick() = 0;  // once a frame, after them
};

// Called on every owned service, entry point or not, when the scope is disposed.
class IDisposable {
 public:
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};

class Scope;

// An object that lives outside of scopes (an entity system, a tree node, a screen) and is given services by one.
class IInjectable {
 public:
  ENGINE_INTERFACE(IInjectable)
  virtual void InjectFrom(Scope& scope) = 0;
};

}  // namespace engine
