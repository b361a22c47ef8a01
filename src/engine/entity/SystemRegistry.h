#pragma once

#include <memory>
#include <vector>

#include "engine/entity/System.h"

namespace engine {

// The systems of new worlds. Each library has a function that adds its systems in a fixed order; systems run in that
// order unless their places say otherwise:
//
//   void RegisterDoorSystems(engine::SystemRegistry& r) { r.Add<DoorInteractionSystem, DoorRotatingSystem>(); }
class SystemRegistry {
 public:
  struct Entry {
    const TypeInfo* type;
    std::unique_ptr<System> (*create)();
    void (*place)(SystemPlace&);
  };

  // The registry of the program.
  static SystemRegistry& Shared();

  // A system that was already added keeps its position.
  template <class... T>
  void Add() {
    (Add({&T::StaticType(), []() -> std::unique_ptr<System> { return std::make_unique<T>(); }, &T::Place}), ...);
  }
  const std::vector<Entry>& Entries() const { return _entries; }

 private:
  void Add(const Entry& entry);

  std::vector<Entry> _entries;
};

}  // namespace engine
