#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {

// Interfaces of entry points, whose functions a scope calls. ScopeBuilder.h describes the order.

class IInitializable {
 public:
  virtual ~IInitializable() = default;
  virtual void Initialize() = 0;  // called when all entry points are constructed
};

class IStartable {
 public:
  virtual ~IStartable() = default;
  virtual void Start() = 0;  // called when all entry points are initialized
};

class ITickable {
 public:
  virtual ~ITickable() = default;
  virtual void Tick() = 0;  // called once a frame, before the entity worlds
};

class ILateTickable {
 public:
  virtual ~ILateTickable() = default;
  virtual void LateTick() = 0;  // called once a frame, after the entity worlds
};

// Called on every owned service when the scope is disposed, even if it is no entry point.
class IDisposable {
 public:
  virtual ~IDisposable() = default;
  virtual void Dispose() = 0;
};

class Scope;

// An object outside of scopes (an entity system, a tree node, a screen) that gets its services from a scope.
class IInjectable {
 public:
  ENGINE_INTERFACE(IInjectable)
  virtual void InjectFrom(Scope& scope) = 0;
};

}  // namespace engine
